// Whether the game is played by touch, and how large its controls are on this screen.
import { clamp } from "../../core/numbers";
import { isScreenTurned } from "../../core/rotation/rotation";
import { Settings, saveSettings } from "../../core/settings";
import { setVariable } from "../kit/show";

export const coarsePointer = "(pointer: coarse)";
/** The narrowest screen on which ten slots leave room for the stick. */
const tenSlotWidth = 740;

export function touchModeOn(): boolean {
  if (Settings.touch === "on" || Settings.touch === "off") return Settings.touch === "on";
  return matchMedia(coarsePointer).matches;
}

export function fiveSlotBar(): boolean {
  if (Settings.touchSlots === 5 || Settings.touchSlots === 10) return Settings.touchSlots === 5;
  return !(innerWidth >= tenSlotWidth && innerWidth > innerHeight);
}

/** A page that is turned lies on its side, however much of its width the keyboard takes. */
export const isPortrait = (): boolean => !isScreenTurned() && innerHeight > innerWidth * 1.1;

/** Screen pixels for one unit of the stick and the pad. */
export const touchScale = (): number =>
  Number(document.documentElement.style.getPropertyValue("--ts")) || 0.7;

export function publishTouchVariables(): void {
  const height = innerHeight;
  const variables = {
    "--ts": (clamp(Math.min(height / 560, 0.53 + height / 2450), 0.62, 1) * Settings.touchSize) / 100,
    "--tz": height < 520 ? 1.45 : height < 700 ? 1.2 : 1,
    "--talpha": Settings.touchAlpha / 100,
  };
  for (const [name, value] of Object.entries(variables))
    setVariable(document.documentElement, name, String(value));
}

/** Settings made for a desk would heat a phone. They are lowered once, and the player may raise them again. */
export function tuneForPhone(): void {
  if (Settings.mobileTuned) return;
  Settings.mobileTuned = true;
  if (Settings.fps < 1 || Settings.fps > 60) Settings.fps = 60;
  Settings.nearby = Math.min(Settings.nearby, 20);
  if (Settings.quality !== "auto") {
    Settings.quality = Math.min(Settings.quality, 2);
    Settings.renderScale = Math.min(Settings.renderScale, 0.75);
  }
  saveSettings();
}
