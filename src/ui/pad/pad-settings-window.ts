// The window in which the player sets the gamepad up and gives its buttons their actions.
import { realClock } from "../../core/clock";
import { isPadDriving } from "../../core/device";
import type { Scope } from "../../core/scope";
import { Settings, saveSettings } from "../../core/settings";
import { translate } from "../../core/text";
import { classNames } from "../kit/class-names";
import { closeButton } from "../kit/close-button";
import { openDialog } from "../kit/dialog";
import { actionButton, checkRow, makeElement } from "../kit/elements";
import { makeGroup } from "../windows/shared/form-window";
import { redraw } from "../windows/shared/placing";
import type { GamepadInput } from "./gamepad-input";
import { rumble } from "./pads";
import {
  familyOfId,
  padActionList,
  padButtonGlyph,
  padButtons,
  padFamily,
  padFamilyNames,
  padMapNow,
} from "./tables";
import "./pad-settings-window.css";

type Switch = "padOn" | "padRumble" | "padInvertX" | "padInvertY";
type Stepped = "padDead" | "padCamSpeed" | "padGlyphs";

/** Milliseconds in which a second press switches the pad off. */
const askTime = 4000;

function keyed<T extends HTMLElement>(control: T, key: string): T {
  control.dataset["key"] = key;
  return control;
}

function padLine(pad: Gamepad | null): HTMLElement {
  if (!pad) return makeElement("p", "pdpad none", translate("ยังไม่พบจอย (กดปุ่มใดก็ได้บนจอย)"));
  const name = pad.id.replace(/\([^)]*(STANDARD GAMEPAD|Vendor:)[^)]*\)/g, "").trim() || pad.id;
  const mapping = translate(pad.mapping === "standard" ? "ปุ่มมาตรฐาน" : "ไม่มาตรฐาน");
  return makeElement("p", "pdpad", [name, mapping, padFamilyNames[padFamily(pad)]].join(" · "));
}

export class PadSettingsWindow {
  private readonly body = makeElement("div", classNames.windowBody);
  private scope: Scope | null = null;
  /** The button whose action waits for a press on the pad. */
  private waiting: number | null = null;
  private askOff = 0;

  constructor(private readonly pad: GamepadInput) {}

  show(): void {
    if (this.scope) return;
    const heading = makeElement("b", null, translate("จอย: ตั้งค่าและผังปุ่ม"));
    const close = closeButton(() => this.close());
    const box = makeGroup("pdwin panel", makeGroup(classNames.windowHead, heading, close), this.body);
    this.scope = openDialog({ className: "pdroot", box, heading, onLeave: () => this.close() }).scope;
    for (const type of ["gamepadconnected", "gamepaddisconnected"])
      this.scope.listen(window, type, () => this.render());
    this.render();
  }

  close(): void {
    this.scope?.dispose();
    this.scope = this.waiting = this.pad.capture = null;
  }

  render(): void {
    if (!this.scope) return;
    const { pad } = this.pad;
    const glyph = (index: number): string => padButtonGlyph(index, padFamily(pad));
    const note = translate(
      "สติ๊กซ้าย = เดิน · สติ๊กขวา = หมุนกล้อง / ซูม · ในหน้าต่าง: {ok} เลือก · {back} กลับ · ปุ่มลูกศร เลื่อน · {pointer} ตัวชี้บนจอ",
      { ok: glyph(padButtons.south), back: glyph(padButtons.east), pointer: glyph(padButtons.view) },
    );
    const restore = actionButton(translate("คืนค่าปุ่มเริ่มต้น"), () => this.store("padMap", {}), "pdreset");
    redraw(this.body, [
      padLine(pad),
      makeGroup("pdopts", makeGroup("", ...this.switches()), makeGroup("", ...this.steppers(pad))),
      makeElement("p", "pdnote", note),
      makeGroup("pdmap", ...padMapNow().map((action, index) => this.mapRow(index, action, glyph(index)))),
      keyed(restore, "restore"),
    ]);
  }

  /** With `swap`, that button gets the action which this one had. */
  private set(index: number, action: string, swap: number | null = null): void {
    const traded = swap === null ? {} : { [swap]: padMapNow()[index] };
    this.store("padMap", { ...Settings.padMap, ...traded, [index]: action });
  }

  private store<Key extends keyof typeof Settings>(key: Key, value: (typeof Settings)[Key]): void {
    Settings[key] = value;
    saveSettings();
    this.render();
  }

  private switches(): HTMLElement[] {
    const row = (key: Switch, text: string, onChange = (on: boolean) => this.store(key, on)): HTMLElement => {
      const label = checkRow(text, Settings[key] === true, onChange);
      label.firstElementChild?.setAttribute("data-key", key);
      return label;
    };
    const isAsking = realClock.now() < this.askOff;
    const use = row(
      "padOn",
      translate(isAsking ? "ใช้จอย (กดอีกครั้งเพื่อปิด: เปิดคืนได้ด้วยเมาส์หรือนิ้วเท่านั้น)" : "ใช้จอย"),
      (on) => this.switchPad(on),
    );
    // The pad can't switch itself on again, so its focus passes this one by.
    use.dataset["nopad"] = "";
    return [
      use,
      row("padRumble", translate("สั่น (โดนโจมตี / เลเวลอัป)"), (on) => {
        this.store("padRumble", on);
        rumble(0.6, 0.4, 200);
      }),
      row("padInvertX", translate("กล้อง: กลับด้านซ้าย/ขวา")),
      row("padInvertY", translate("กล้อง: กลับด้านซูม")),
    ];
  }

  private switchPad(on: boolean): void {
    const now = realClock.now();
    if (!on && isPadDriving() && now >= this.askOff) {
      this.askOff = now + askTime;
      realClock.setTimeout(() => this.endAsking(now + askTime), askTime);
      this.render();
      return;
    }
    this.askOff = 0;
    this.store("padOn", on);
    if (!on) this.pad.stop();
  }

  private endAsking(deadline: number): void {
    if (this.askOff !== deadline) return;
    this.askOff = 0;
    this.render();
  }

  private steppers(pad: Gamepad | null): HTMLElement[] {
    const auto = translate("ตามจอย ({family})", { family: padFamilyNames[familyOfId(pad)] });
    return [
      this.stepper(
        "padDead",
        translate("ระยะไม่ตอบสนองสติ๊ก"),
        [5, 10, 15, 20, 25, 30, 35, 40],
        (n) => `${n} %`,
      ),
      this.stepper("padCamSpeed", translate("ความเร็วกล้อง (สติ๊กขวา)"), [1, 2, 3, 4, 5, 6, 7, 8, 9, 10], String),
      this.stepper("padGlyphs", translate("ตัวอักษรปุ่ม"), ["auto", "xbox", "ps", "nin"], (family) =>
        family === "auto" ? auto : padFamilyNames[family],
      ),
    ];
  }

  private stepper<Key extends Stepped>(
    key: Key,
    label: string,
    choices: readonly [(typeof Settings)[Key], ...(typeof Settings)[Key][]],
    shown: (choice: (typeof Settings)[Key]) => string,
  ): HTMLElement {
    const place = Math.max(0, choices.indexOf(Settings[key]));
    const arrow = (sign: string, to: (typeof Settings)[Key] | undefined): HTMLElement => {
      const button = actionButton(sign, () => to !== undefined && this.store(key, to), "pdbtn");
      button.disabled = to === undefined;
      button.ariaLabel = `${label} ${sign}`;
      return keyed(button, key + sign);
    };
    const value = makeElement("b", null, shown(choices[place] ?? choices[0]));
    const name = makeElement("span", null, label);
    return makeGroup("pdrow", name, arrow("◀", choices[place - 1]), value, arrow("▶", choices[place + 1]));
  }

  private mapRow(index: number, action: string, glyph: string): HTMLElement {
    const list = keyed(makeElement("select"), `action ${index}`);
    list.ariaLabel = translate("ปุ่ม {button}", { button: glyph });
    list.append(
      ...padActionList().map(([value, label]) => new Option(label, value, false, value === action)),
    );
    list.addEventListener("change", () => this.set(index, list.value));
    const waits = this.waiting === index;
    const change = actionButton(translate(waits ? "กดปุ่มบนจอย…" : "เปลี่ยน"), () => this.learn(index), "pdbtn");
    change.title = translate("กดแล้วกดปุ่มบนจอยที่จะใช้ทำสิ่งนี้");
    const name = makeElement("kbd", null, glyph);
    return makeGroup(waits ? "pdrow wait" : "pdrow", name, list, keyed(change, `change ${index}`));
  }

  /** The next button that is pressed trades actions with this one. */
  private learn(index: number): void {
    this.waiting = index;
    this.pad.capture = (pressed) => {
      this.waiting = null;
      if (pressed === index) this.render();
      else this.set(pressed, padMapNow()[index] ?? "none", index);
    };
    this.render();
  }
}
