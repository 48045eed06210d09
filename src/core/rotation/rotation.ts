// Lets a phone held upright show the page sideways. The first thing that the page loads: whoever reads a size,
// a point or a rectangle after it needs to know nothing of the turn.
import { realClock } from "../clock";
import { config } from "../config";
import { safeLocalStorage } from "../storage";
import { patchReadings, type RealSize } from "./rotation-patches";
import type { Turn } from "./rotation-rules";
import { restoreSheets, swapSheets } from "./rotation-sheets";

export type RotationChoice = "off" | "right" | "left";

const RotationAngles = { right: 90, left: -90 } as const;

/** The choice belongs to the device, not to the account. */
const rotationSetting = {
  get: (): string | null => safeLocalStorage.get("brm.rotate"),
  set: (choice: RotationChoice): boolean => safeLocalStorage.set("brm.rotate", choice),
};

/** The rotation last applied. */
const rotationState: Turn = { deg: 0, W: 0, H: 0 };

export function rotationChoice(): RotationChoice {
  const choice = rotationSetting.get();
  return choice === "right" || choice === "left" ? choice : "off";
}

/** Only a touch device in a browser may turn its page. */
export const canRotateScreen = (): boolean =>
  !config.nativeApp && (matchMedia("(pointer: coarse)").matches || navigator.maxTouchPoints >= 1);

export const isScreenTurned = (): boolean => rotationState.deg !== 0;

let real: RealSize | null = null;

/** Whether a field has the focus for which phones show their keyboard. */
const typing = (): boolean => document.activeElement?.matches("input, textarea, select") ?? false;

/** The view that the keyboard has left over, or null while there is none or the player has zoomed. */
function viewBesideKeyboard(): VisualViewport | null {
  const view = window.visualViewport;
  return view && typing() && Math.abs(view.scale - 1) < 0.01 ? view : null;
}

const bodyProperties = [
  "position",
  "left",
  "top",
  "width",
  "height",
  "transform-origin",
  "transform",
] as const;

function turnBody({ deg, W, H }: Turn): void {
  const { style } = document.body;
  if (deg === 0) {
    for (const property of bodyProperties) style.removeProperty(property);
    return;
  }
  style.position = "fixed";
  style.left = "0";
  style.top = "0";
  style.width = `${H}px`;
  style.height = `${W}px`;
  style.transformOrigin = "0 0";
  style.transform = deg === 90 ? `translate(${W}px, 0) rotate(90deg)` : `translate(0, ${H}px) rotate(-90deg)`;
}

/** Brings the page into the state that the choice and the device's posture ask for. */
function applyRotation(): void {
  if (!real) return;
  const realWidth = real.width();
  const realHeight = real.height();
  const view = viewBesideKeyboard();
  const W = view ? Math.round(view.width) : realWidth;
  const H = view ? Math.round(view.height) : realHeight;
  const { deg: oldDeg, W: oldW, H: oldH } = rotationState;
  // A keyboard may leave less height than width, and goes only after the field has lost the focus. But only turning the phone
  // changes the width.
  const underKeyboard = typing() || oldH < oldW;
  const upright = realHeight > realWidth || (oldDeg !== 0 && underKeyboard && realWidth === oldW);
  const choice = rotationChoice();
  const deg = choice !== "off" && upright && canRotateScreen() ? RotationAngles[choice] : 0;
  // The browser moves the view to where the field was before the page made room for the keyboard.
  if (deg !== 0 && view && view.offsetTop + view.offsetLeft > 0) document.documentElement.scrollIntoView();
  if (deg === oldDeg && (deg === 0 || (W === oldW && H === oldH))) return;

  Object.assign(rotationState, { deg, W, H });
  if (!document.body) return;
  document.documentElement.classList.toggle("turned", deg !== 0);
  turnBody(rotationState);
  if (deg === 0) restoreSheets();
  else if (oldDeg === 0) swapSheets();
  // Whoever lays something out measures again.
  window.dispatchEvent(new Event("resize"));
}

export function setRotation(choice: string): void {
  rotationSetting.set(choice === "right" || choice === "left" ? choice : "off");
  applyRotation();
}

declare global {
  interface Window {
    __rotate?: {
      apply: typeof applyRotation;
      set: typeof setRotation;
      get: typeof rotationChoice;
      readonly state: Turn;
    };
  }
}

function install(): void {
  real = patchReadings(rotationState);
  window.__rotate = {
    apply: applyRotation,
    set: setRotation,
    get: rotationChoice,
    get state() {
      return { ...rotationState };
    },
  };

  const applyAfter = (ms: number) => () => {
    realClock.setTimeout(applyRotation, ms);
  };
  const onResize = (event: Event): void => {
    if (event.isTrusted) applyRotation();
  };
  const afterKeyboard = applyAfter(300);
  const onFocus = (): void => {
    if (rotationState.deg !== 0) afterKeyboard();
  };
  window.addEventListener("resize", onResize, true);
  window.visualViewport?.addEventListener("resize", applyRotation);
  window.visualViewport?.addEventListener("scroll", applyRotation);
  window.addEventListener("orientationchange", applyAfter(50));
  screen.orientation?.addEventListener("change", applyAfter(50));
  document.addEventListener("focusin", onFocus, true);
  document.addEventListener("focusout", onFocus, true);

  if (document.body) applyRotation();
  else document.addEventListener("DOMContentLoaded", applyRotation);
}

// The local server and the tests load this file without a page.
if (typeof document !== "undefined") install();
