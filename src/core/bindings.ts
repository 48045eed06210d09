// Which action a key or a mouse button stands for, and what texts call that which does an action.
import { KeyNames } from "./key-tables";
import { Listeners } from "./listeners";
import { ownValue } from "./read";
import type { Undo } from "./scope";
import { Settings } from "./settings";
import { speakOfPad, speakOfTaps, translate } from "./text";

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

const codesOf = (action: string): readonly string[] => ownValue(Settings.keys, action) ?? [];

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

// By the device that was used last ----------------------------------------------------------------------------

/** Names the gamepad's button that does an action; empty without one. */
type PadNames = (action: string) => string;

/** While the pad is what the player used last. */
let padNames: PadNames | null = null;
let speaksByFingers = false;
const deviceChanges = new Listeners();

export function speakByPad(names: PadNames | null): void {
  padNames = names;
  speakOfPad(names?.("menu") ?? null);
  deviceChanges.call();
}

export function speakByFingers(on: boolean): void {
  if (document.body.classList.toggle("touch", on) === speaksByFingers) return;
  speaksByFingers = on;
  speakOfTaps(on);
  deviceChanges.call();
}

/** Whoever shows the name of a key for long shows it anew then. */
export const onDeviceChange = (fn: () => void): Undo => deviceChanges.add(fn);

export const deviceInUse = (): "pad" | "fingers" | "keys" =>
  padNames ? "pad" : document.body.classList.contains("touch") ? "fingers" : "keys";

/** What isn't here has a button that speaks for itself. */
const fingerNames: Readonly<Record<string, () => string>> = {
  move: () => translate("จอยซ้ายล่าง"),
  attack: () => translate("ปุ่มดาบไขว้"),
  target: () => translate("ปุ่มเป้า"),
  ally: () => translate("ปุ่มรูปคน"),
  item: () => translate("ปุ่มกระเป๋า"),
};

/** What no single binding says. */
const keyNames: Readonly<Record<string, () => string>> = {
  move: () => ["forward", "left", "back", "right"].map(actionKeyLabel).join(""),
  close: () => "Esc",
  escape: () => "Esc",
  say: () => "Enter",
};

/**
 * What the player presses for an action, or to "move" or to "close" something: "F", "Left Click", "the sword button", "A".
 * Empty for what only another device has a name for. Every text that names a key asks here.
 */
export function inputName(action: string): string {
  if (padNames) return padNames(action);
  if (deviceInUse() === "fingers") return ownValue(fingerNames, action)?.() ?? "";
  const key = ownValue(keyNames, action)?.() ?? actionKeyLabel(action);
  if (key !== "-") return key;
  if (!Object.hasOwn(Settings.keys, action)) return "";
  const button = codesOf(action).find(Boolean) ?? "";
  return button === "Mouse0" ? translate("คลิกซ้าย") : keyLabel(button);
}

/** What texts call the AUTO button, which bears its own name: a gamepad has another one in its place. */
export const autoButton = (): string => padNames?.("auto") || "AUTO";

/** Fills {attack} and the like. Brackets around one go with it where the player has no name for it. */
export const withInputNames = (text: string): string =>
  text
    .replace(/ \(\{(\w+)\}\)/g, (_, action: string) => bracketed(inputName(action)))
    .replace(/\{(\w+)\}/g, (_, action: string) => inputName(action));

const bracketed = (name: string): string => name && ` (${name})`;

/** Empty for whoever has none to press. */
function buttonOf(action: string): string {
  const name = deviceInUse() === "fingers" ? "" : inputName(action);
  return name === "-" ? "" : name;
}

/** "[F] " for the front of a button's title; nothing on touch screens. */
export function keyHint(action: string): string {
  const name = buttonOf(action);
  return name && `[${name}] `;
}

/** "Close (Esc)". Many texts end with the usual key: the player's own takes its place. */
export function withOwnKey(title: string, action: string): string {
  const name = buttonOf(action);
  return title.replace(/ \([^()]+\)$/, "") + bracketed(name);
}
