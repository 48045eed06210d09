// The few settings of the device that matter for touch play, at hand on every screen.
import { realClock } from "../../core/clock";
import { canRotateScreen, rotationChoice, setRotation } from "../../core/rotation/rotation";
import { Settings, type SettingsRecord, saveSettings } from "../../core/settings";
import { englishOn, type TextKey, translate } from "../../core/text";
import { actionButton, makeElement } from "../kit/elements";
import { closeLayer, crossButton, isLayerOpen, openLayer } from "./layers";

export interface SheetOptions {
  inGame(): boolean;
  hudLayout(): void;
}

type Choices<Value> = readonly (readonly [value: Value, label: string])[];

interface Stepper<Value> {
  readonly label: TextKey;
  readonly note?: TextKey | undefined;
  readonly choices: Choices<Value>;
  readonly value: Value;
  set(value: Value): void;
}

/** The browser takes a moment to say that the screen is full. */
const fullScreenSettles = 300;

const percents = (...values: number[]): Choices<number> => values.map((value) => [value, `${value} %`]);

function row(label: TextKey, note: TextKey | undefined, ...controls: HTMLElement[]): HTMLElement {
  const words = makeElement("div", "ts-l", translate(label));
  if (note) words.append(makeElement("small", null, translate(note)));
  const line = makeElement("div", "ts-row");
  line.append(words, ...controls);
  return line;
}

function stepperRow<Value>(
  { label, note, choices, value, set }: Stepper<Value>,
  redraw: () => void,
): HTMLElement {
  const at = Math.max(
    0,
    choices.findIndex(([choice]) => choice === value),
  );
  const arrow = (sign: string, step: number): HTMLElement => {
    const next = choices[at + step];
    const choose = (): void => {
      if (next) set(next[0]);
      redraw();
    };
    const button = actionButton(sign, choose, "ts-arrow");
    button.ariaLabel = `${translate(label)} ${sign}`;
    button.disabled = !next;
    return button;
  };
  return row(label, note, arrow("◀", -1), makeElement("span", "ts-val", choices[at]?.[1]), arrow("▶", 1));
}

// biome-ignore format: a setting a line
function stepperRows(redraw: () => void): HTMLElement[] {
  const [on, off] = englishOn ? ["On", "Off"] : ["เปิด", "ปิด"];
  const setting = <Key extends keyof SettingsRecord>(label: TextKey, key: Key, choices: Choices<SettingsRecord[Key]>, note?: TextKey): HTMLElement => {
    const set = (value: SettingsRecord[Key]): void => {
      Settings[key] = value;
      saveSettings();
    };
    return stepperRow({ label, note, choices, value: Settings[key], set }, redraw);
  };
  const rotation: Stepper<string> = {
    label: "หมุนจอในเกม",
    note: "ตอนถือโทรศัพท์แนวตั้ง · บันทึกในเครื่องนี้",
    choices: [["off", off], ["right", translate("หมุนขวา")], ["left", translate("หมุนซ้าย")]],
    value: rotationChoice(),
    set: setRotation,
  };
  return [
    setting("ปุ่มสัมผัส", "touch", [["auto", translate("อัตโนมัติ")], ["on", on], ["off", off]]),
    setting("เลย์เอาต์มือถือ", "touchLayout", [["compact", translate("กระชับ (ใหม่)")], ["classic", translate("คลาสสิก")]]),
    setting("ปุ่มสกิล", "touchSlots", [["auto", translate("ตามจอ")], [5, translate("5 ปุ่ม")], [10, translate("10 ปุ่ม")]], "บนแผงปุ่ม"),
    setting("จอยสติ๊ก", "touchStick", [["float", translate("ตามนิ้ว")], ["fixed", translate("ตายตัว")]]),
    setting("ขนาดปุ่ม", "touchSize", percents(80, 90, 100, 110, 120, 130)),
    setting("ความทึบปุ่ม", "touchAlpha", percents(40, 55, 70, 85, 100)),
    setting("กราฟิก", "lowPower", [[false, translate("ปกติ")], [true, translate("ประหยัดพลังงาน")]], "เล่นนาน แบตไม่ร้อน"),
    setting("ชื่อผู้เล่น", "tagRange", [["near", translate("ใกล้ 12 m")], ["mid", "24 m"], ["far", translate("ไกล 40 m")]]),
    ...(canRotateScreen() ? [stepperRow(rotation, redraw)] : []),
  ];
}

function fullScreenRow(redraw: () => void): HTMLElement {
  const toggle = async (): Promise<void> => {
    const change = document.fullscreenElement
      ? document.exitFullscreen()
      : document.documentElement.requestFullscreen();
    await change.catch(() => {});
    realClock.setTimeout(redraw, fullScreenSettles);
  };
  const text = translate(document.fullscreenElement ? "ออกจากเต็มจอ" : "เต็มจอ");
  return row("เต็มจอ", undefined, actionButton(text, toggle, "ts-go"));
}

function layoutRow({ hudLayout }: SheetOptions): HTMLElement {
  const arrange = (): void => {
    closeLayer("tsheet");
    hudLayout();
  };
  return row("จัดหน้าจอ", "ย้ายแถบต่างๆ บนจอ", actionButton(translate("จัดหน้าจอ"), arrange, "ts-go"));
}

export function TouchSettingsSheet(options: SheetOptions): void {
  if (isLayerOpen("tsheet")) return;
  const rows = makeElement("div", "ts-rows");
  const redraw = (): void => {
    const buttons = (): (HTMLElement | null)[] => [...rows.querySelectorAll("button")];
    const focused = buttons().indexOf(rows.querySelector(":focus"));
    rows.replaceChildren(
      ...stepperRows(redraw),
      ...(document.fullscreenEnabled ? [fullScreenRow(redraw)] : []),
      ...(options.inGame() ? [layoutRow(options)] : []),
    );
    buttons()[focused]?.focus({ preventScroll: true });
  };
  const head = makeElement("div", "ts-head");
  head.append(
    makeElement("b", null, translate("ตั้งค่าจอสัมผัส")),
    crossButton("ts-x", () => closeLayer("tsheet")),
  );
  const card = makeElement("div", "ts-card");
  card.append(head, rows);
  redraw();
  openLayer("tsheet", document.body, card);
}
