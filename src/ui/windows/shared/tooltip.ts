// The page's own tooltip, for what a browser's can't show, and for fingers, which can't hover.
import { realClock, type TimerId } from "../../../core/clock";
import { isTouchUi } from "../../../core/device";
import { onMenuPress } from "../../input/menu-press";
import { makeElement } from "../../kit/elements";
import "./item-card.css";

const watchEvery = 250;
const gap = 8;
const edge = 4;

let tip: HTMLElement | null = null;
let shownFor: HTMLElement | null = null;
let watch: TimerId | null = null;

/** Lines of text, the first of them in bold, and what follows them. */
export function showTooltip(element: HTMLElement, lines: readonly string[], ...more: readonly Node[]): void {
  if (!tip) {
    tip = makeElement("div", "pettip");
    document.body.append(tip);
  }
  const texts = lines.filter(Boolean).map((line, i) => makeElement("div", i === 0 ? "ptt" : "ptd", line));
  tip.replaceChildren(...texts, ...more);
  tip.hidden = false;
  shownFor = element;
  placeTip(tip, element.getBoundingClientRect());
  // An element that leaves the page under the pointer doesn't say so.
  realClock.clearInterval(watch);
  watch = realClock.setInterval(() => {
    if (!element.isConnected) hideTooltip(element);
  }, watchEvery);
}

function placeTip(box: HTMLElement, beside: DOMRect): void {
  const { offsetWidth: width, offsetHeight: height } = box;
  const right = beside.right + gap;
  const left = right + width <= innerWidth - edge ? right : Math.max(edge, beside.left - gap - width);
  box.style.left = `${left}px`;
  box.style.top = `${Math.max(edge, Math.min(beside.top, innerHeight - height - edge))}px`;
}

/** Does nothing when the tooltip is another element's by now. */
export function hideTooltip(element: HTMLElement): void {
  if (shownFor !== element) return;
  realClock.clearInterval(watch);
  watch = null;
  shownFor = null;
  if (tip) tip.hidden = true;
}

/** Shows a finger the title of what it rests on, until it touches something again: it can't hover. */
export function tellWhenHeld<T extends HTMLElement>(element: T): T {
  onMenuPress(element, () => tellTitle(element));
  return element;
}

/** For what isn't pressed itself: a finger needn't even rest. */
export function tellWhenTapped<T extends HTMLElement>(element: T): T {
  tellWhenHeld(element).addEventListener("click", ({ target }) => {
    if (target instanceof Element && !target.closest("button")) tellTitle(element);
  });
  return element;
}

function tellTitle(element: HTMLElement): void {
  if (!isTouchUi() || !element.title) return;
  showTooltip(element, element.title.split("\n"));
  addEventListener("pointerdown", () => hideTooltip(element), { capture: true, once: true });
}
