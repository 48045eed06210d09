// What the player has in hand. Texts, layouts and styles all go by it.
import { Listeners } from "./listeners";
import type { Undo } from "./scope";

/** Names the gamepad's button that does an action; empty without one. */
type PadNames = (action: string) => string;

let hasTouchUi = false;
/** While the pad is what the player used last. */
let padNames: PadNames | null = null;
const changes = new Listeners();

/** Whoever shows the name of a key for long shows it anew then. */
export const onDeviceChange = (fn: () => void): Undo => changes.add(fn);

/** True while the touch layout is on, also for whoever plays by gamepad there. */
export const isTouchUi = (): boolean => hasTouchUi;

export function setTouchUi(on: boolean): void {
  if (on === hasTouchUi) return;
  hasTouchUi = on;
  document.body.classList.toggle("touch", on);
  changes.call();
}

export const isPadDriving = (): boolean => padNames !== null;

/** Null when the player uses something else. */
export function setPadDriving(names: PadNames | null): void {
  padNames = names;
  document.documentElement.classList.toggle("pad-ui", names !== null);
  changes.call();
}

/** What was used last. */
export const deviceInUse = (): "pad" | "fingers" | "keys" =>
  padNames ? "pad" : hasTouchUi ? "fingers" : "keys";

/** The name of the gamepad's button for an action; empty without one, or without a pad. */
export const padButtonName = (action: string): string => padNames?.(action) ?? "";
