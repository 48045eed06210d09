// What a gamepad's buttons are called, and what they can be made to do in the game.
import { deviceInUse } from "../../core/device";
import { clamp } from "../../core/numbers";
import { ownValue } from "../../core/read";
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";

export type PadFamily = "xbox" | "ps" | "nin";

export const padButtonCount = 16;

/** By their places on the pad, whatever is printed on them. */
// biome-ignore format: a group a line
export const padButtons = {
  south: 0, east: 1, west: 2, north: 3,
  leftBumper: 4, rightBumper: 5,
  view: 8, menu: 9,
  up: 12, down: 13, left: 14, right: 15,
} as const;

export const padFamilyNames: Readonly<Record<PadFamily, string>> = {
  xbox: "Xbox",
  ps: "PlayStation",
  nin: "Nintendo",
};

/** In windows a button acts by its place, whatever it does in the game. */
const windowButtons: Readonly<Record<string, number>> = {
  choose: padButtons.south,
  close: padButtons.east,
  menu: padButtons.west,
  previous: padButtons.leftBumper,
  next: padButtons.rightBumper,
  pointer: padButtons.view,
};

/** The same for the keys that a mission's script reads by itself, by the numbers that they have there. */
// biome-ignore format: a group a line
const scriptKeyButtons: Readonly<Record<string, number>> = {
  273: padButtons.up, 274: padButtons.down, 275: padButtons.right, 276: padButtons.left,
  // A, S and D lie side by side.
  97: padButtons.west, 115: padButtons.north, 100: padButtons.east,
  // G throws a ball of water.
  103: padButtons.east,
  // Enter, Y and N, and the mouse's buttons.
  13: padButtons.south, 121: padButtons.south, 110: padButtons.east, 323: padButtons.south, 324: padButtons.east,
};

export const scriptKeysOf = (index: number): number[] =>
  Object.keys(scriptKeyButtons)
    .filter((key) => scriptKeyButtons[key] === index)
    .map(Number);

/** Menus of the character window that no button opens lie behind the bag, each a turn further. */
const menusBehindBag = ["skill", "quest"];

const leftStick = 10;
const rightStick = 11;

/** The first that matches a pad's id holds. */
const familyPatterns: readonly (readonly [PadFamily, RegExp])[] = [
  ["xbox", /xbox|xinput|045e/i],
  ["ps", /054c|playstation|dualshock|dualsense|wireless controller/i],
  ["nin", /057e|nintendo|switch|pro controller|joy-?con/i],
];

// biome-ignore format: a table
const padButtonGlyphs: Readonly<Record<PadFamily, readonly string[]>> = {
  xbox: ["A", "B", "X", "Y", "LB", "RB", "LT", "RT", "View",  "Menu",    "L3", "R3", "↑", "↓", "←", "→"],
  ps:   ["✕", "○", "□", "△", "L1", "R1", "L2", "R2", "Share", "Options", "L3", "R3", "↑", "↓", "←", "→"],
  nin:  ["B", "A", "Y", "X", "L",  "R",  "ZL", "ZR", "−",     "+",       "LS", "RS", "↑", "↓", "←", "→"],
};

export const familyOfId = (pad: Pick<Gamepad, "id"> | null): PadFamily =>
  familyPatterns.find(([, pattern]) => pattern.test(pad?.id ?? ""))?.[0] ?? "xbox";

export function padFamily(pad: Pick<Gamepad, "id"> | null): PadFamily {
  const chosen = Settings.padGlyphs;
  return chosen !== "auto" && Object.hasOwn(padFamilyNames, chosen) ? chosen : familyOfId(pad);
}

export const padButtonGlyph = (index: number, family: PadFamily): string =>
  padButtonGlyphs[family][index] ?? `#${index}`;

const withoutKeyForPad = (label: string): string =>
  deviceInUse() === "pad" ? label.replace(/ \(F\d\)$/, "") : label;

/** Each action with its label. */
export const padActionList = (): (readonly [action: string, label: string])[] => [
  ["attack", translate("โจมตี (ค้าง = ชาร์จ)")],
  ["talk", translate("คุย / ใช้")],
  ["target", translate("ศัตรูถัดไป")],
  ["ally", translate("เพื่อนถัดไป")],
  ["auto", translate("ออโต้")],
  ["page", translate("สลับแถบคำสั่ง")],
  ...Array.from({ length: 10 }, (_, i) => [`cmd${i}`, translate("ช่องคำสั่ง {n}", { n: i + 1 })] as const),
  ["item", withoutKeyForPad(translate("ไอเทม (F1)"))],
  ["skill", withoutKeyForPad(translate("สกิล (F2)"))],
  ["quest", withoutKeyForPad(translate("เควส (F3)"))],
  ["map", translate("แผนที่")],
  ["escape", translate("เมนูระบบ / ปิด")],
  ["camReset", translate("รีเซ็ตกล้อง")],
  ["chat", translate("แชท (พิมพ์ด้วยจอย)")],
  ["pointer", translate("ตัวชี้บนจอ")],
  ["none", translate("(ไม่ใช้)")],
];

// biome-ignore format: four buttons a line
const defaultPadMap: readonly string[] = [
  "attack", "talk",   "target", "auto",
  "ally",   "page",   "cmd4",   "cmd5",
  "map",    "escape", "item",   "camReset",
  "cmd0",   "cmd2",   "cmd3",   "cmd1",
];

/** The action of each button, with the player's own choices. */
export const padMapNow = (): string[] =>
  defaultPadMap.map((usual, index) => {
    const chosen = ownValue(Settings.padMap ?? {}, index);
    return typeof chosen === "string" ? chosen : usual;
  });

/** What texts call the pad's part that does something; empty where none does. */
export function padInputName(action: string, family: PadFamily): string {
  if (action === "move") return translate("สติ๊กซ้าย");
  const mapped = padMapNow().indexOf(action);
  const turns = mapped < 0 ? menusBehindBag.indexOf(action) + 1 : 0;
  const bag = padMapNow().indexOf("item");
  if (turns > 0 && bag >= 0) {
    const next = Array(turns).fill(padButtonGlyph(padButtons.rightBumper, family)).join(" ");
    return translate("{bag} แล้ว {next}", { bag: padButtonGlyph(bag, family), next });
  }
  const index = mapped >= 0 ? mapped : ownValue({ ...windowButtons, ...scriptKeyButtons }, action);
  if (index === undefined) return "";
  const glyph = padButtonGlyph(index, family);
  if (index === leftStick) return translate("{button} (กดสติ๊กซ้าย)", { button: glyph });
  return index === rightStick ? translate("{button} (กดสติ๊กขวา)", { button: glyph }) : glyph;
}

export const padDeadZone = (): number => clamp(Settings.padDead / 100, 0.05, 0.4);
