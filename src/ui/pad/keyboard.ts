// A Thai and English keyboard on the screen, with which the gamepad types into one field.
import { Scope } from "../../core/scope";
import { language, translate } from "../../core/text";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement } from "../kit/elements";
import { showText } from "../kit/show";
import { distance, keyStepScore, lowest } from "./boxes";
import type { PadDirection, PadReading } from "./reading";
import { isTextField, padElementKey, type TextField } from "./selectors";
import { type PadFamily, padButtonGlyph, padButtons } from "./tables";
import {
  isCombiningMark,
  type KeyboardLanguage,
  oskDelete,
  oskSet,
  oskType,
  padKeyboardLayouts,
} from "./typing";
import "./keyboard.css";

export interface KeyboardOptions {
  family(): PadFamily;
  /** A name for a new character. */
  nameSuggest?(): Promise<string | null>;
  /** Gets the field when the player has confirmed it. */
  onClose(committed: TextField | null): void;
}

/** The language last switched to. */
let lastLang: KeyboardLanguage = language;

export function setInputMode(field: TextField, mode: string | null): void {
  if (mode === null) field.removeAttribute("inputmode");
  else field.setAttribute("inputmode", mode);
}

const labelOf = (field: TextField): string =>
  field.getAttribute("aria-label") || field.placeholder || field.title || translate("พิมพ์");

export class PadKeyboard {
  /** The key that the pad is on. */
  focus: HTMLElement | null = null;
  private readonly root = makeElement("div", classNames.padKeyboard);
  private readonly card = makeElement("div", "pk-card panel");
  private readonly mirror = makeElement("span");
  private lang: KeyboardLanguage;
  private shift = false;
  /** Ends the hold on the field. */
  private hold = new Scope();

  constructor(
    private field: TextField,
    private readonly options: KeyboardOptions,
  ) {
    const { root } = this;
    this.lang = field.type === "password" || field.id === "user" ? "en" : lastLang;
    root.addEventListener("pointerdown", (event) => {
      event.stopPropagation();
      if (event.target === root) this.close(false);
    });
    // A key that is clicked leaves the focus in the field.
    root.addEventListener("mousedown", (event) => event.preventDefault());
    root.append(this.card);
    document.body.append(root);
    this.take(field);
    this.draw();
  }

  frame(reading: PadReading, step: PadDirection | null): void {
    if (!this.followField()) {
      this.close(false);
      return;
    }
    const from = step && this.focus?.getBoundingClientRect();
    if (from) this.goTo((box) => keyStepScore(from, box, step));
    if (reading.isNew(padButtons.south)) this.focus?.click();
    if (!this.root.isConnected) return;
    if (reading.isNew(padButtons.west)) oskDelete(this.field);
    if (reading.isNew(padButtons.north)) oskType(this.field, " ");
    if (reading.isNew(padButtons.leftBumper)) this.switchShift();
    if (reading.isNew(padButtons.rightBumper)) this.switchLanguage();
    if (reading.isNew(padButtons.menu)) this.close(true);
    else if (reading.isNew(padButtons.east)) this.close(false);
    else this.showValue();
  }

  close(commit: boolean): void {
    this.root.remove();
    this.hold.dispose();
    this.options.onClose(commit ? this.field : null);
  }

  private take(field: TextField): void {
    this.hold.dispose();
    this.hold = new Scope();
    this.field = field;
    const inputmode = field.getAttribute("inputmode");
    // A phone's own keyboard stays closed.
    setInputMode(field, "none");
    this.hold.add(() => setInputMode(field, inputmode));
    this.hold.listen(field, "input", () => this.showValue());
  }

  /** A window that draws itself anew may bring a new field in place of ours. False when there is none any more. */
  private followField(): boolean {
    const { field } = this;
    if (field.getClientRects().length > 0) return true;
    const isHeir = (other: TextField): boolean =>
      padElementKey(other) === padElementKey(field) &&
      labelOf(other) === labelOf(field) &&
      other.getClientRects().length > 0;
    const heir = [...document.querySelectorAll("input, textarea")].filter(isTextField).find(isHeir);
    if (heir) this.take(heir);
    return heir !== undefined;
  }

  private switchShift(): void {
    this.shift = !this.shift;
    this.draw();
  }

  private switchLanguage(): void {
    lastLang = this.lang = this.lang === "th" ? "en" : "th";
    this.shift = false;
    this.draw();
  }

  private async takeRandomName(): Promise<void> {
    const name = await this.options.nameSuggest?.().catch(() => null);
    if (name && this.root.isConnected) oskSet(this.field, name);
  }

  private goTo(score: (box: DOMRect) => number): void {
    const key = lowest(this.card.querySelectorAll<HTMLElement>(".pk"), (other) =>
      score(other.getBoundingClientRect()),
    );
    if (!key) return;
    this.focus?.classList.remove("at");
    key.classList.add("at");
    this.focus = key;
  }

  private showValue(): void {
    const { type, value } = this.field;
    showText(this.mirror, type === "password" ? "•".repeat(value.length) : value);
  }

  /** The pad stays on the key that is nearest to where it was. */
  private draw(): void {
    const was = this.focus?.getBoundingClientRect();
    const view = makeElement("div", "pk-view");
    const line = makeElement("div");
    line.append(this.mirror, makeElement("i", "pk-caret"));
    view.append(line);
    const rows = padKeyboardLayouts[this.lang].map(([plain, shifted]) =>
      keyRow(
        "pk-row",
        [...(this.shift ? shifted : plain)].map((character) => this.characterKey(character)),
      ),
    );
    this.card.replaceChildren(
      makeElement("div", "pk-label", labelOf(this.field)),
      view,
      ...rows,
      keyRow("pk-row pk-last", this.lastKeys()),
      makeElement("div", "pk-hint", hintLine(this.options.family())),
    );
    this.showValue();
    this.goTo((box) => (was ? distance(was, box) : 0));
  }

  private characterKey(character: string): HTMLElement {
    const key = makeKey(isCombiningMark(character) ? "pk-mark" : "", character, () =>
      oskType(this.field, character),
    );
    key.dataset["ch"] = character;
    return key;
  }

  private lastKeys(): HTMLElement[] {
    const { shift, lang } = this;
    const offersName = this.field.id === "cname" && this.options.nameSuggest;
    return [
      makeKey(shift ? "pk-shift on" : "pk-shift", `⇧ ${translate(shift ? "ปกติ" : "ตัวพิมพ์")}`, () =>
        this.switchShift(),
      ),
      makeKey("pk-lang", lang === "th" ? "ไทย ⇄ EN" : "EN ⇄ ไทย", () => this.switchLanguage()),
      makeKey("pk-space", translate("เว้นวรรค"), () => oskType(this.field, " ")),
      makeKey("pk-del", translate("⌫ ลบ"), () => oskDelete(this.field)),
      ...(offersName ? [makeKey("pk-name", translate("สุ่มชื่อ"), () => void this.takeRandomName())] : []),
      makeKey("pk-ok gold", translate("✔ ตกลง"), () => this.close(true)),
    ];
  }
}

function makeKey(className: string, label: string, press: () => void): HTMLElement {
  const key = makeButton(`pk ${className}`.trim(), label);
  key.addEventListener("click", (event) => {
    event.stopPropagation();
    press();
  });
  return key;
}

function keyRow(className: string, keys: readonly HTMLElement[]): HTMLElement {
  const row = makeElement("div", className);
  row.append(...keys);
  return row;
}

function hintLine(family: PadFamily): string {
  const glyph = (button: keyof typeof padButtons): string => padButtonGlyph(padButtons[button], family);
  return translate(
    "{type} พิมพ์ · {del} ลบ · {space} เว้นวรรค · {shift} ตัวพิมพ์ · {lang} ภาษา · {ok} ตกลง · {close} ปิด",
    {
      type: glyph("south"),
      del: glyph("west"),
      space: glyph("north"),
      shift: glyph("leftBumper"),
      lang: glyph("rightBumper"),
      ok: glyph("menu"),
      close: glyph("east"),
    },
  );
}
