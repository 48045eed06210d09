// The small things that all pages of the shop window are built from.

import { realClock } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { checkRow, makeButton, makeElement } from "../../kit/elements";

export type Part = Node | string | false | null | undefined;

/** An element with those of its parts that are there. */
export function group(className: string, ...parts: readonly Part[]): HTMLElement {
  const element = makeElement("div", className);
  element.append(...present(parts));
  return element;
}

export const present = <T>(parts: readonly (T | false | null | undefined | "")[]): T[] =>
  parts.filter((part): part is T => Boolean(part));

export const bold = (text: string, className?: string): HTMLElement => makeElement("b", className, text);
export const span = (className: string, text: string): HTMLElement => makeElement("span", className, text);
export const muted = (text: string): HTMLElement => span("muted small", text);
export const emptyNote = (text: string): HTMLElement => makeElement("p", "muted", text);

/** How long something still runs, after other facts. Its line may end before it, but not within. */
export const timeLeftNote = (time: string): string =>
  translate(" · เหลือ {time}", { time }).replace(/(?<!·) (?!·)/g, "\u00a0");

export const gilText = (amount: number): string => `${formatAmount(amount)} Gil`;
export const jilText = (amount: number): string => `${formatAmount(amount)} Jil`;

/** The key finds a control again after a redraw, so that it keeps the focus. */
export function keyed<T extends HTMLElement>(control: T, key: string): T {
  control.dataset["key"] = key;
  return control;
}

export function button(
  className: string,
  text: string,
  key: string,
  onPress: (self: HTMLButtonElement) => unknown,
): HTMLButtonElement {
  const self = keyed(makeButton(className, text), key);
  self.addEventListener("click", () => void onPress(self));
  return self;
}

export function disabledIf(isOff: boolean, control: HTMLButtonElement): HTMLButtonElement {
  control.disabled = isOff;
  return control;
}

export type Choice<T = string> = readonly [value: T, label: string];

/** Buttons of which one is on. Whoever takes the choice draws the row again. */
export const choiceButtons = <T>(
  className: string,
  choices: readonly Choice<T>[],
  chosen: T,
  choose: (value: T) => void,
): HTMLElement[] =>
  choices.map(([value, label]) => {
    const choice = button(
      value === chosen ? `${className} on` : className,
      label,
      `${className} ${value}`,
      () => choose(value),
    );
    choice.setAttribute("aria-pressed", String(value === chosen));
    return choice;
  });

export function dropDown(
  key: string,
  title: string,
  choices: readonly Choice[],
  chosen: string,
  choose: (value: string) => void,
): HTMLSelectElement {
  const select = keyed(makeElement("select", "ecsort"), key);
  select.append(
    ...choices.map(([value, label]) => Object.assign(makeElement("option", null, label), { value })),
  );
  Object.assign(select, { title, value: chosen });
  select.addEventListener("change", () => choose(select.value));
  return select;
}

export function tickBox(text: string, checked: boolean, onChange: (checked: boolean) => void): HTMLElement {
  const row = checkRow(text, checked, onChange);
  row.className = "ecmine";
  row.querySelector("input")?.setAttribute("data-key", text);
  return row;
}

export function numberField(
  key: string,
  title: string,
  [min, max]: readonly [number, number],
  value: number | null,
): HTMLInputElement {
  const field = keyed(makeElement("input", "ecnum"), key);
  return Object.assign(field, {
    type: "number",
    inputMode: "numeric",
    title,
    min: `${min}`,
    max: `${max}`,
    value: `${value ?? ""}`,
  });
}

/** The whole number in a field; the least where it holds none. */
export const wholeIn = (
  { value }: HTMLInputElement,
  least: number,
  most = Number.POSITIVE_INFINITY,
): number => clamp(Math.floor(Number(value)) || least, least, most);

export function later(scope: Scope, ms: number, fn: () => void): void {
  realClock.setTimeout(() => scope.disposed || fn(), ms);
}

/** Once the page has been laid out. */
export const bringIntoView = (element: HTMLElement): void =>
  void requestAnimationFrame(() => element.scrollIntoView({ block: "nearest" }));
