// Founding a guild: its name, and an emblem from two parts.
import { translate } from "../../../../core/text";
import { guiSound } from "../../../kit/gui-sound";
import { placedImage, placedText } from "../../shared/placing";
import { pictureButton, textButton } from "../kit/controls";
import { textField } from "../kit/fields";
import type { Layer } from "../kit/npc-window";
import { registerPlaces as at, pickerStep } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { emblem, guildIconPart } from "./rows";

const partsOfAKind = 40;
const columns = 5;

export function register(window: GuildWindow, layer: Layer): void {
  layer.push(
    placedImage("guildwindow/register", at.sheet),
    ...emblem(window.icon, at.preview),
    textField(at.name, {
      value: window.newName,
      longest: 15,
      hint: "New guild name",
      onInput: (newName) => {
        window.newName = newName;
      },
    }),
    textButton(at.create, translate("สร้างกิลด์"), () => void create(window)),
    placedText(translate("เข้าร่วมกิลด์ได้เมื่อหัวหน้าหรือรองหัวหน้ากิลด์ส่งคำเชิญมา"), at.note, "ng-line wrap small"),
  );
  picker(window, layer, "b", 1);
  picker(window, layer, "a", 2);
}

/** Kind "a" is the emblem itself, "b" what lies behind it. */
function picker(window: GuildWindow, layer: Layer, kind: "a" | "b", rows: number): void {
  const [x, y] = kind === "a" ? at.emblems : at.backgrounds;
  const parts = { a: Math.floor(window.icon / 100), b: window.icon % 100 };
  const [size, page] = [rows * columns, `${kind}Page` as const];
  const pages = partsOfAKind / size;
  for (let i = 0; i < size; i++) {
    const n = window[page] * size + i + 1;
    const choose = (): void => {
      guiSound("click");
      const [a, b] = kind === "a" ? [n, parts.b] : [parts.a, n];
      window.icon = 100 * a + b;
      window.render();
    };
    const name = translate(kind === "a" ? "ลายที่ {n}" : "พื้นหลังที่ {n}", { n });
    const place = [x + (i % columns) * pickerStep, y + Math.floor(i / columns) * pickerStep, 60, 60] as const;
    const button = pictureButton(place, guildIconPart(kind, n), choose, name, null);
    button.classList.toggle("picked", parts[kind] === n);
    layer.push(button);
  }
  const turn = (step: number) => (): void => {
    guiSound("shuffle");
    window[page] = (window[page] + step + pages) % pages;
    window.render();
  };
  const below = y + rows * pickerStep + 8;
  layer.push(
    textButton([x + 60, below, 64, 40], "‹", turn(-1), translate("หน้าก่อน")),
    placedText(`${window[page] + 1}/${pages}`, [x + 124, below, 68, 40], "ng-line small"),
    textButton([x + 192, below, 64, 40], "›", turn(1), translate("หน้าถัดไป")),
  );
}

async function create(window: GuildWindow): Promise<void> {
  guiSound("beep");
  const name = window.newName.trim();
  if (!name) return window.notice(translate("ตั้งชื่อกิลด์ก่อน"));
  await window.act(async () => {
    const guild = await window.ctx.session.createGuild(name, window.icon);
    if (!guild) return window.notice(translate("สร้างไม่ได้ (ชื่อซ้ำหรือว่าง)"));
    window.guild = guild;
    window.tab = "members";
    window.notice(translate("สร้างกิลด์แล้ว"));
    window.options.onChange();
    await window.load();
  });
}
