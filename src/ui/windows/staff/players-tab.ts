// The players online, and what the staff can do to each.
import { realClock } from "../../../core/clock";
import { translate } from "../../../core/text";
import { maxNameInputLength } from "../../../game/rules/characters/names";
import { subs } from "../../../net/codes";
import { touchFirst } from "../../account/fields";
import { actionButton, makeElement } from "../../kit/elements";
import { formInput, makeGroup, onEnter } from "../shared/form-window";
import { type GmAnswer, type GmMenu, gmButton, gmInput } from "./menu";
import { type GmPlayerRow, gmRankNames, readSpot } from "./staff-records";

/**
 * Draws the online players with a search over their names, and runs the staff's actions on them.
 * drawPlayers takes the whole list from the menu and rebuilds the visible rows at each change of
 * the search. Kick and rename first ask through askBox, and their Question sends the request;
 * summon and go send theirs at once. Kick, rename and summon end in report, which shows the
 * outcome and, given a delay, has the list read again.
 */
const longestReason = 200;
/** By then the server's list has followed. */
const kickDelay = 800;
const renameDelay = 300;

/**
 * act gets the trimmed values in the order of fields, so a question must destructure them in that
 * same order. Its result decides whether the box closes.
 */
interface Question {
  readonly title: string;
  readonly fields: readonly (readonly [placeholder: string, longest: number, required: boolean])[];
  readonly confirm: string;
  /** True when it has worked. */
  act(values: string[]): Promise<boolean>;
}

/** Asks under a player's row, in place of any other question. */
function askBox(menu: GmMenu, block: HTMLElement, { title, fields, confirm, act }: Question): void {
  block.parentElement?.querySelector(".gmask")?.remove();
  const inputs = fields.map(([placeholder, longest]) => formInput(placeholder, longest, "gmin wide"));
  async function submit(): Promise<void> {
    const values = inputs.map(({ value }) => value.trim());
    // Only required fields hold the request back; an optional one goes on as an empty string.
    if (fields.some(([, , required], i) => required && values[i] === ""))
      return menu.note(translate("ใส่ค่าให้ครบก่อน"), true);
    button.disabled = true;
    // When act gives false the box stays with its text, and the button works again for another
    // try.
    if (await act(values)) box.remove();
    button.disabled = false;
  }
  const button = actionButton(confirm, () => void submit(), "danger");
  const cancel = actionButton(translate("ยกเลิก"), () => box.remove(), "ghost");
  const box = makeGroup(
    "gmask",
    makeElement("b", null, title),
    ...inputs,
    makeGroup("gmacts", cancel, button),
  );
  for (const input of inputs) {
    // Enter goes through the button because click() does nothing on a disabled one, so a second
    // Enter can't send the request twice while the first is under way.
    onEnter(input, () => button.click());
    input.addEventListener("keydown", ({ key }) => key === "Escape" && box.remove());
  }
  block.append(box);
  box.scrollIntoView({ block: "nearest" });
  if (!touchFirst()) inputs[0]?.focus();
}

/** Tells how it went; with a delay, a success has the list read again. */
function report(menu: GmMenu, reply: GmAnswer, success: string, delay?: number): boolean {
  if (reply.ret !== 1) {
    menu.refuse(reply);
    return false;
  }
  menu.note(success);
  if (delay !== undefined) {
    // The timer is tied to the menu's scope: once that ends, the timer is cleared and can't start
    // a load afterwards.
    const timer = realClock.setTimeout(() => void menu.load(), delay);
    menu.scope.add(() => realClock.clearTimeout(timer));
  }
  return true;
}

const kickQuestion = (menu: GmMenu, name: string): Question => ({
  title: translate("เตะ {name} ออกจากเกม", { name }),
  fields: [[translate("เหตุผล (ไม่บังคับ: ผู้เล่นจะเห็นข้อความนี้)"), longestReason, false]],
  confirm: translate("เตะ"),
  async act([reason = ""]) {
    const done = reason
      ? translate("เตะ {name} ออกแล้ว (เหตุผล: {reason})", { name, reason })
      : translate("เตะ {name} ออกแล้ว", { name });
    return report(menu, await menu.op(subs.gmTool.kick, name, "", reason), done, kickDelay);
  },
});

const renameQuestion = (menu: GmMenu, old: string): Question => ({
  title: translate("เปลี่ยนชื่อตัวละคร {name}", { name: old }),
  fields: [
    [translate("ชื่อใหม่ (2-16 ตัว)"), maxNameInputLength, true],
    [translate("เหตุผล (ไม่บังคับ)"), longestReason, false],
  ],
  confirm: translate("เปลี่ยนชื่อ"),
  // The old name says whom to rename, and the new one goes as the argument.
  async act([name = "", reason = ""]) {
    const done = translate("เปลี่ยนชื่อ {old} เป็น {name} แล้ว", { old, name });
    return report(menu, await menu.op(subs.gmTool.rename, old, name, reason), done, renameDelay);
  },
});

async function goTo(menu: GmMenu, name: string): Promise<void> {
  const reply = await menu.op(subs.gmTool.goTo, name);
  if (reply.ret !== 1) return menu.refuse(reply, "ไปไม่ได้");
  const spot = readSpot(reply.json);
  menu.close();
  if (spot) menu.options.goto(spot);
}

/**
 * Without menu.admin the go button is all there is. A player in a mission has a town below 0 and
 * can't be visited, and one who isn't on the web can't be summoned.
 */
function actions(menu: GmMenu, { name, town, onWeb }: GmPlayerRow, block: HTMLElement): HTMLElement {
  const go = gmButton(`go ${name}`, translate("ไปหา"), () => void goTo(menu, name));
  go.disabled = town < 0;
  if (!menu.admin) return makeGroup("gmacts", go);
  const summon = gmButton(`summon ${name}`, translate("เรียกมา"), async () =>
    report(menu, await menu.op(subs.gmTool.summon, name), translate("เรียก {name} มาแล้ว", { name })),
  );
  summon.disabled = !onWeb;
  return makeGroup(
    "gmacts",
    go,
    summon,
    gmButton(`kick ${name}`, translate("เตะ"), () => askBox(menu, block, kickQuestion(menu, name)), "danger"),
    gmButton(`rename ${name}`, translate("เปลี่ยนชื่อ"), () => askBox(menu, block, renameQuestion(menu, name))),
  );
}

function detailLine(menu: GmMenu, row: GmPlayerRow, mine: GmPlayerRow | undefined): string {
  const { level, race, town, channel: c, mission: m } = row;
  const place =
    town >= 0
      ? translate("{town} · ช่อง {c}", { town: menu.townName(town), c })
      : translate("ภารกิจ M{m}", { m });
  // Two players in missions may both have a town below 0, so the test needs a real town. With our
  // own row at town 3, channel 2, another row at town 3, channel 2 is marked as near, and one at
  // channel 1 is not. If the list lacks our own row, nobody is marked.
  const isNear = !row.me && town >= 0 && mine?.town === town && mine.channel === c;
  return `Lv ${level} ${race} · ${place}${isNear ? translate(" · ที่เดียวกัน") : ""}${row.onWeb ? "" : " · Desktop"}`;
}

function playerRow(menu: GmMenu, row: GmPlayerRow, mine: GmPlayerRow | undefined): HTMLElement {
  const rank = gmRankNames[row.rank];
  const block = makeGroup("gmplayer");
  block.append(
    makeGroup(
      "gmrow",
      rank !== undefined && makeElement("span", `gmbadge ${rank.toLowerCase()}`, rank),
      makeElement("b", null, row.name),
      makeElement("span", "gmsub", detailLine(menu, row, mine)),
      row.hidden && makeElement("span", "gmtag", translate("หายตัว")),
      row.me ? makeElement("span", "gmtag", translate("(คุณ)")) : actions(menu, row, block),
    ),
  );
  return block;
}

export function drawPlayers(menu: GmMenu): HTMLElement[] {
  if (menu.whyNoList) return [makeElement("p", "gmnone", menu.whyNoList)];
  const search = gmInput("search", translate("ค้นหาชื่อตัวละคร"), maxNameInputLength);
  const count = makeElement("span", "gmsub");
  const list = makeGroup("gmlist");
  // Taken from the whole list, so that a search which hides our own row doesn't lose the marks for
  // nearby players.
  const mine = menu.list.find(({ me }) => me);

  function filter(): void {
    menu.query = search.value;
    const query = menu.query.trim().toLowerCase();
    const found = menu.list.filter(({ name }) => name.toLowerCase().includes(query));
    count.textContent =
      translate("ออนไลน์ {n} คน", { n: menu.list.length }) +
      (query ? translate(" · พบ {n}", { n: found.length }) : "") +
      (menu.admin ? "" : translate(" · (เรียกมา / เตะ / เปลี่ยนชื่อ: เฉพาะทีมงาน)"));
    // Fresh blocks replace the old ones, so a question that is open under a row goes away with the
    // next change of the search.
    list.replaceChildren(...found.map((row) => playerRow(menu, row, mine)));
    if (found.length === 0)
      list.append(makeElement("p", "gmnone", translate(query ? "ไม่พบผู้เล่นชื่อนี้" : "ไม่มีผู้เล่นออนไลน์")));
  }

  // The saved query must be put back before filter runs, since filter copies the field into
  // menu.query and would otherwise erase it.
  search.value = menu.query;
  search.addEventListener("input", filter);
  filter();
  const refresh = gmButton("refresh", translate("รีเฟรช"), () => void menu.load());
  return [makeGroup("gmrow head", search, count, refresh), list];
}
