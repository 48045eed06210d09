// Fingers and gamepads reach the game as the keys that it already understands.
import { ownValue } from "../../core/read";
import { Settings } from "../../core/settings";

/** Whoever hears these goes by the key's value, not by its code. */
const fakeKeyNames: Readonly<Record<string, string>> = {
  Space: " ",
  Enter: "Enter",
  Escape: "Escape",
  Tab: "Tab",
  ShiftLeft: "Shift",
};

/** The action's first key that needs neither the mouse nor Ctrl or Alt. */
export const firstPlainKey = (action: string): string | undefined =>
  ownValue(Settings.keys, action)?.find((code) => code && !code.startsWith("Mouse") && !code.includes("+"));

export function fakeKey(
  type: "keydown" | "keyup",
  code: string | undefined,
  target: Element = document.body,
): void {
  if (!code) return;
  const key = ownValue(fakeKeyNames, code) ?? "";
  // Sent to the window itself, it would reach its listeners in the order of their coming, capturing or not.
  target.dispatchEvent(new KeyboardEvent(type, { code, key, bubbles: true, cancelable: true }));
}

export function fakeKeyTap(code: string | undefined): void {
  fakeKey("keydown", code);
  fakeKey("keyup", code);
}
