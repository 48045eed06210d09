// Which action a key or a mouse button stands for.
import { KeyNames } from "./key-tables";
import { ownValue } from "./read";
import { Settings } from "./settings";

type KeyPress = Pick<KeyboardEvent, "code" | "ctrlKey" | "altKey">;
type ButtonPress = Pick<MouseEvent, "button">;

/** The binding code of a pressed key; a binding code passes through. Shift is never part of it. */
export function keyCode(event: KeyPress | string): string {
  if (typeof event === "string") return event;
  if (/^(Control|Alt)/.test(event.code)) return event.code;
  return `${event.ctrlKey ? "Ctrl+" : ""}${event.altKey ? "Alt+" : ""}${event.code}`;
}

export function actionForKey(event: KeyPress | string): string | null {
  const code = keyCode(event);
  if (!code) return null;
  return Object.keys(Settings.keys).find((action) => Settings.keys[action]?.includes(code)) ?? null;
}

/** The keys and buttons of an action, by their binding codes. */
export const codesOf = (action: string): readonly string[] => ownValue(Settings.keys, action) ?? [];

/** Whether a key of the action is among the held binding codes. */
export const actionHeld = (held: ReadonlySet<string>, action: string): boolean =>
  codesOf(action).some((code) => code !== "" && held.has(code));

export const mouseCode = (event: ButtonPress): string => `Mouse${event.button}`;

export const mouseBound = (event: ButtonPress, action: string): boolean =>
  codesOf(action).some(
    (code) => code === mouseCode(event) || (code === "MouseLR" && (event.button === 0 || event.button === 2)),
  );

/** The short label of a binding code: "Ctrl+A", "Num 5"; "-" for an unset one. */
export function keyLabel(code: string): string {
  if (!code) return "-";
  const [, held = "", key = ""] = /^((?:Ctrl\+)?(?:Alt\+)?)(.*)$/.exec(code) ?? [];
  return held + (ownValue(KeyNames, key) ?? key.replace(/^(Key|Digit)/, "").replace(/^Numpad/, "Num "));
}

/** The label of the action's first key; "-" without one. For the keyboard's own settings: texts use `inputName`. */
export const actionKeyLabel = (action: string): string =>
  keyLabel(codesOf(action).find((code) => code !== "" && !code.startsWith("Mouse")) ?? "");
