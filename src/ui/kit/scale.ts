// Sizes the HUD and the windows for the screen: --s for a design 1024 high, --sp for the side panel.
import { onSettingsChange, Settings } from "../../core/settings";
import { isTouchUi } from "./elements";

/** The two scales for a window of this size. */
export function uiScales(width: number, height: number, touch: boolean, own = 1): { s: number; sp: number } {
  const fit = height / 1024;
  return {
    s: own * (touch ? Math.min(0.331 + 0.0004 * height, width / 1420) : Math.min(fit, width / 1100)),
    sp: own * Math.min(fit, width / 450),
  };
}

export function applyUiScale(): void {
  const { s, sp } = uiScales(innerWidth, innerHeight, isTouchUi(), Settings.uiScale ?? 1);
  document.documentElement.style.setProperty("--s", String(s));
  document.documentElement.style.setProperty("--sp", String(sp));
}

/** Keeps the scale right for the page's life. */
export function keepUiScale(): void {
  applyUiScale();
  addEventListener("resize", applyUiScale);
  onSettingsChange(applyUiScale);
}
