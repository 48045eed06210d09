// The rows that the settings pages are made of. Each change is saved at once, which draws the page again.
import { deviceInUse } from "../../../core/device";
import { clamp } from "../../../core/numbers";
import { Settings, type SettingsRecord, saveSettings } from "../../../core/settings";
import { makeButton, makeElement } from "../../kit/elements";
import type { PageHost } from "./context";

type KeysOf<T> = {
  [K in keyof SettingsRecord]-?: SettingsRecord[K] extends T ? K : never;
}[keyof SettingsRecord];
export type Choices<T> = readonly (readonly [value: T, shown: string])[];

const barSteps = 10;
const longText = 12;

export function group(className: string, ...children: (Node | string)[]): HTMLElement {
  const element = makeElement("div", className);
  element.append(...children);
  return element;
}

/** `key` lets it keep the focus when the page is drawn again. */
export function control(
  className: string,
  text: string,
  key: string,
  onClick: () => void,
): HTMLButtonElement {
  const button = makeButton(className, text);
  button.dataset["key"] = key;
  button.addEventListener("click", onClick);
  return button;
}

export const woodButton = (text: string, key: string, onClick: () => void): HTMLButtonElement =>
  control("smwood", text, key, onClick);

/** Letters; a longer one is written smaller, so that it keeps to its row. */
const longestHint = 20;
/** A key that does the same. Fingers and gamepads have none. */
const keyHint = /^(?:Ctrl\+\w|L Shift|Home|End|[A-Z])$/;

export function row(label: string, hint: string, ...controls: (Node | string)[]): HTMLElement {
  const shown = deviceInUse() !== "keys" && keyHint.test(hint) ? "" : hint;
  return group(
    "smrow",
    makeElement("span", "smlabel", label),
    makeElement("small", shown.length > longestHint ? "smhint long" : "smhint", shown),
    ...controls,
  );
}

export function checkBox(name: string, on: boolean): HTMLButtonElement {
  const box = makeButton(on ? "smcheck on" : "smcheck");
  box.dataset["key"] = name;
  box.setAttribute("role", "switch");
  box.setAttribute("aria-checked", String(on));
  box.setAttribute("aria-label", name);
  return box;
}

/** A switch for something that isn't one plain setting. Without `turn` it can't be changed. */
export function switchRow(
  label: string,
  on: boolean,
  hint: string,
  turn?: (on: boolean) => void,
): HTMLElement {
  const box = checkBox(label, on);
  const line = row(label, hint, box);
  box.disabled = !turn;
  line.classList.add(turn ? "click" : "off");
  line.addEventListener("click", () => turn?.(!on));
  return line;
}

export function store<K extends keyof SettingsRecord>(key: K, value: SettingsRecord[K]): void {
  Settings[key] = value;
  saveSettings();
}

export const check = (label: string, key: KeysOf<boolean>, hint = "", after?: () => void): HTMLElement =>
  switchRow(label, Settings[key], hint, (on) => {
    store(key, on);
    after?.();
  });

/** The arrows to both sides of something; an absent move is at its end. */
function arrows(
  label: string,
  middle: Node,
  back: (() => void) | null,
  on: (() => void) | null,
): HTMLElement {
  const arrow = (sign: string, side: string, move: (() => void) | null): HTMLElement => {
    const button = control(`smarrow ${side}`, sign, `${label} ${side}`, () => move?.());
    button.setAttribute("aria-label", `${label} ${sign}`);
    button.disabled = !move;
    return button;
  };
  return group("smstep", arrow("◀", "left", back), middle, arrow("▶", "right", on));
}

/** A value that isn't among the choices shows as the first. */
export function choiceRow<T>(
  label: string,
  choices: Choices<T>,
  value: T,
  choose: (value: T) => void,
  hint = "",
): HTMLElement {
  const place = Math.max(
    0,
    choices.findIndex(([choice]) => choice === value),
  );
  const moveTo = (other = choices[place]): (() => void) | null =>
    other && other !== choices[place] ? () => choose(other[0]) : null;
  const shown = choices[place]?.[1] ?? "";
  const text = makeElement("span", shown.length > longText ? "smvalue long" : "smvalue", shown);
  return row(label, hint, arrows(label, text, moveTo(choices[place - 1]), moveTo(choices[place + 1])));
}

export const stepper = <K extends keyof SettingsRecord>(
  label: string,
  key: K,
  choices: Choices<SettingsRecord[K]>,
  hint = "",
): HTMLElement => choiceRow(label, choices, Settings[key], (value) => store(key, value), hint);

/** Choices that are shown as they are, with a unit. */
export const plain = <const T extends string | number>(values: readonly T[], unit = ""): Choices<T> =>
  values.map((value) => [value, `${value}${unit}`]);

/** From 0 to 10; the setting holds `unit` times that. */
export function bar(label: string, key: KeysOf<number>, { unit = 1, least = 0 } = {}): HTMLElement {
  const value = clamp(Math.round(Settings[key] / unit), 0, barSteps);
  const set = (to: number) => (): void => store(key, unit * clamp(to, least, barSteps));
  const steps = Array.from({ length: barSteps }, (_, i) => {
    const n = i + 1;
    const step = control(n <= value ? "smtick on" : "smtick", "", `${label} ${n}`, set(n === value ? i : n));
    step.setAttribute("aria-label", `${label} ${n}`);
    step.tabIndex = -1;
    return step;
  });
  const ticks = arrows(label, group("smticks", ...steps), set(value - 1), set(value + 1));
  return row(label, "", makeElement("b", "smnumber", value), ticks);
}

/** Leads out of the settings. Without an action it is greyed. */
export function buttonRow(
  host: PageHost,
  label: string,
  hint: string,
  text: string,
  action: (() => void) | null,
): HTMLElement {
  const button = woodButton(text, label, () => {
    host.close();
    action?.();
  });
  button.disabled = !action;
  return row(label, hint, button);
}

export const infoRow = (label: string, value: Node | string): HTMLElement =>
  row(label, "", group("sminfo", value));
