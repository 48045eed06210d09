// What surrounds the log-in form: notices, the server's medal, the version, the language and the website's pages.
import { config } from "../../core/config";
import { deviceInUse } from "../../core/device";
import { type Random, random, randomInt } from "../../core/random";
import { englishOn, setLanguage, translate } from "../../core/text";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { skinImage } from "../kit/skin";
import { offerSavedIds, type SavedIdsOptions } from "./saved-ids-list";
import { makeOutsideLink, sitePage } from "./site-pages";
import "./log-in-extras.css";

export interface LogInFormOptions extends SavedIdsOptions {
  /** The log-in screen. */
  readonly screen: HTMLElement;
  /** The tips of the guide. */
  readonly tips?: () => Promise<readonly string[]>;
}

const clientVersion = { version: "1.13", build: 14 } as const;
const mostTips = 12;
/** The first moment that a build stamp can mean; smaller numbers are no time. */
const firstStamp = 1_500_000_000_000;

const loginNotices = (): string[] => [
  translate('เล่นแบบทดลองแล้วอยากเก็บตัวละครไว้? กดปุ่ม "บัญชี" ในหน้าเลือกตัวละคร เพื่อผูกกับไอดีของคุณ'),
  ...(deviceInUse() === "keys" ? [translate("กด Tab เพื่อไปช่องถัดไป และกด Enter เพื่อเข้าสู่ระบบ")] : []),
  translate("หนึ่งไอดีมีตัวละครได้ 3 ตัว เผ่าละ 1 ตัว และใช้เงิน Gil ร่วมกัน"),
];

export function setUpLoginForm(options: LogInFormOptions): void {
  const { box, screen, tips } = options;
  offerSavedIds(options);
  const medal = makeImage(skinImage("login/login_server1_sm"), "lgmedal");
  medal.alt = `Server ${config.serverName}`;
  box.append(medal);
  screen.append(noticeButton(tips), makeElement("div", "lgver", versionLine()), linksRow());
}

/** Some of the lines, in a new order. */
function drawSome<T>(lines: readonly T[], most: number, source: Random = random): T[] {
  const left = [...lines];
  const drawn: T[] = [];
  while (left.length > 0 && drawn.length < most)
    drawn.push(...left.splice(randomInt(0, left.length - 1, source), 1));
  return drawn;
}

function noticeButton(tips: LogInFormOptions["tips"]): HTMLButtonElement {
  const button = makeButton("lgnotice");
  button.title = translate("ประกาศ: กดเพื่อดูข้อถัดไป");
  let lines = loginNotices();
  const line = makeElement("span", null, lines[0]);
  button.append(makeElement("b", null, translate("ประกาศ")), line);
  let index = 0;
  button.addEventListener("click", () => {
    index++;
    line.textContent = lines[index % lines.length] ?? "";
  });
  tips?.()
    .then((all) => {
      lines = [...lines, ...drawSome(all, mostTips)];
    })
    .catch(() => {});
  return button;
}

/** The day of a build stamp, or null when the stamp is no time. */
export function buildDay(stamp: string): string | null {
  const time = /^[0-9a-z]+$/i.test(stamp) ? new Date(Number.parseInt(stamp, 36)) : null;
  return time && time.getTime() > firstStamp ? time.toISOString().slice(0, 10) : null;
}

function versionLine(): string {
  const day = buildDay(config.buildStamp);
  const app = config.nativeApp ? translate(" · แอป {build}", { build: clientVersion.build }) : "";
  return `Brindlemoor v${clientVersion.version}${day ? ` · ${day}` : ""}${app}`;
}

function linksRow(): HTMLElement {
  const row = makeElement("nav", "lglinks");
  row.setAttribute("aria-label", translate("ลิงก์"));
  // In the language that it leads to, for somebody who can't read the present one.
  const switcher = makeButton("lglink lglang", englishOn ? "ภาษาไทย" : "English");
  switcher.title = englishOn ? "เปลี่ยนเป็นภาษาไทย" : "Switch to English";
  switcher.addEventListener("click", () => setLanguage(englishOn ? "th" : "en"));
  const pages = [
    ["news", translate("ข่าว")],
    ["guide", translate("คู่มือ")],
    ["rules", translate("กติกา")],
    ["terms", translate("ข้อตกลง")],
    ["privacy", translate("ความเป็นส่วนตัว")],
  ] as const;
  row.append(
    switcher,
    ...pages.map(([path, text]) => makeOutsideLink(sitePage(path, true), "lglink lgsite", text)),
  );
  return row;
}
