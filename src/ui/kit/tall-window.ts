// On a phone a painted window is taller than the screen. It opens with what is used in view, and a finger drags it to the rest.
import { isTouchUi } from "../../core/device";
import { clamp } from "../../core/numbers";

/** From the top of what one came for down to the foot of its main button, in the window's own pixels. */
export type UsedPart = readonly [top: number, bottom: number];

const shadeHeight = 30;

const usedParts = new WeakMap<HTMLElement, UsedPart>();

/** What is painted of a window: some have a frame that reaches beyond it. */
export const paintedPart = (window: HTMLElement): Element => window.querySelector(".ng-bg, .pbg") ?? window;

/** Which line of the window stands at the screen's upper edge. Where not all of the part fits, its button does. */
export function firstLine([top, bottom]: UsedPart, [paintTop, paintBottom]: UsedPart, room: number): number {
  const spare = room - (paintBottom - paintTop);
  if (spare >= 0) return paintTop - spare / 2;
  return clamp(Math.max(top, bottom - room), paintTop, paintBottom - room);
}

/** To be called when it opens, and when it shows another page. */
export function showUsedPart(window: HTMLElement, part = usedParts.get(window)): void {
  window.style.removeProperty("--pany");
  if (!part) return;
  usedParts.set(window, part);
  const { top, height } = window.getBoundingClientRect();
  const scale = height / window.offsetHeight;
  if (!isTouchUi() || !(height > innerHeight)) return;
  const painted = paintedPart(window).getBoundingClientRect();
  const paint = [(painted.top - top) / scale, (painted.bottom - top) / scale] as const;
  window.style.setProperty("--pany", `${-scale * firstLine(part, paint, innerHeight / scale)}px`);
}

/** Leaves no gap between the window and an edge of the screen. */
export function panWindow(window: HTMLElement, dy: number): void {
  const { top, bottom, height } = paintedPart(window).getBoundingClientRect();
  const step = height > innerHeight ? Math.min(-top, Math.max(innerHeight - bottom, dy)) : 0;
  const before = Number.parseFloat(window.style.getPropertyValue("--pany")) || 0;
  if (step !== 0) window.style.setProperty("--pany", `${before + step}px`);
}

/** For an answer that may lie below the screen's edge, or under the shade there. */
export function showAnswer(window: HTMLElement, answer: Element): void {
  const below = answer.getBoundingClientRect().bottom + shadeHeight - innerHeight;
  if (isTouchUi() && below > 0) panWindow(window, -below);
}
