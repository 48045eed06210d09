// Bars and numbers that the HUD's regions share.
import { clamp } from "../../core/numbers";
import { makeElement, makeWordImage } from "../kit/elements";
import { setVariable, showIf, showText } from "../kit/show";
import { skinImage } from "../kit/skin";

/** A bar that grows with what it measures. It fills from the right, beside its number. */
export interface Bar {
  readonly root: HTMLElement;
  readonly cap: HTMLElement;
  readonly fill: HTMLElement;
  readonly number: HTMLElement;
  readonly ko: boolean;
  /** What it shows; bars are told the same in most frames. */
  readonly shown: { value: number; max: number; length: number };
}

function makeBar(className: string, ko: boolean): Bar {
  const root = makeElement("div", className);
  const cap = makeElement("div", "tcap");
  const fill = makeElement("div", "tfill");
  const plate = makeElement("div", "mhp4");
  const number = makeElement("div", "tnum");
  if (ko) plate.append(makeElement("i", null, "KO"));
  root.append(makeElement("div", "mhp1"), makeElement("div", "mhp2"), makeElement("div", "mhp3"));
  root.append(cap, fill, makeElement("div", "hp3"), plate, number);
  return { root, cap, fill, number, ko, shown: { value: 0, max: -1, length: 0 } };
}

export const hpBar = (): Bar => makeBar("tbar", false);

/** The gauge whose end knocks somebody down. */
export const koBar = (className: string): Bar => makeBar(`tbar ko ${className}`, true);

/** Shows value of max in a bar that is length px long. */
export function setBar(bar: Bar, value: number, max: number, length: number): void {
  const { shown } = bar;
  if (shown.value === value && shown.max === max && shown.length === length) return;
  Object.assign(shown, { value, max, length });
  const width = max > 0 ? Math.round((length * clamp(value, 0, max)) / max) : 0;
  setVariable(bar.root, "--L", `${length}px`);
  setVariable(bar.fill, "--w", `${width}px`);
  bar.root.classList.toggle("empty", width === 0);
  bar.root.classList.toggle("unknown", false);
  showIf(value >= max && max > 0, bar.cap);
  const dead = max > 0 && value <= 0 && !bar.ko;
  const figures = dead ? "dead" : `${Math.max(0, Math.round(value))}/${Math.round(max)}`;
  showText(bar.number, figures);
  // Long numbers are written smaller, to stay on their plate.
  setVariable(bar.number, "--n", String(figures.length));
}

/** A bar whose measure isn't known: full, without a number. */
export function setFullBar(bar: Bar, length: number): void {
  bar.shown.max = -1;
  setVariable(bar.root, "--L", `${length}px`);
  setVariable(bar.fill, "--w", `${length}px`);
  bar.root.classList.toggle("empty", false);
  bar.root.classList.toggle("unknown", true);
  showIf(true, bar.cap);
  showText(bar.number, "");
}

/** Widths of the digit pictures 0 to 9. */
const hudDigitWidths = [12, 12, 13, 12, 13, 13, 13, 11, 11, 13] as const;
const digitStep = 11;

/** A picture for each digit at each place, made when it is first shown: numbers change all the time. */
export class DigitPictures {
  private readonly made = new Map<string, HTMLElement>();

  constructor(
    private readonly path: string,
    private readonly className?: string,
  ) {}

  at(place: number, digit: string): HTMLElement {
    const key = `${place}/${digit}`;
    let picture = this.made.get(key);
    if (!picture) {
      picture = makeWordImage(skinImage(`${this.path}${digit}`), digit, this.className);
      this.made.set(key, picture);
    }
    return picture;
  }
}

const hudDigits = new WeakMap<HTMLElement, DigitPictures>();

/** Writes a whole number in picture digits; its last digit stands at x, or its first one when x is fixed. */
export function imageDigits(holder: HTMLElement, value: number, x: number, fixed = false): void {
  const digits = String(Math.max(0, Math.floor(value)));
  if (holder.dataset["n"] === digits) return;
  holder.dataset["n"] = digits;
  holder.style.left = `${fixed ? x : x - digitStep * (digits.length - 1)}px`;
  const pictures = hudDigits.get(holder) ?? new DigitPictures("res/gamegui/number/g");
  hudDigits.set(holder, pictures);
  holder.replaceChildren(
    ...[...digits].map((digit, i) => {
      const image = pictures.at(i, digit);
      image.style.left = `${digitStep * i}px`;
      image.style.width = `${hudDigitWidths[Number(digit)]}px`;
      return image;
    }),
  );
}
