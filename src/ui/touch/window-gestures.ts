// A finger in a window that was made for a mouse: it holds to read or to carry, and drags to see what doesn't fit.
import { realClock, type TimerId } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { isTyping } from "../kit/key-stack";
import { panWindow, showUsedPart } from "../kit/tall-window";
import { buzz } from "./buzz";
import { pannable, showMoreShades } from "./more-shades";
import { spendTap } from "./taps";

/** A hold on these starts the drag that they have for the right mouse button. */
const dragSources = ".sidepanel button.skill, .tpad .cslot";
const holdSources = `.sidepanel .bcell, ${dragSources}`;
const holdTime = 350;
const moveSlop = 8;
/** By then the focus has reached the next field, if there is one. */
const focusSettles = 60;

interface Press {
  readonly down: PointerEvent;
  readonly window: HTMLElement | null;
  readonly source: HTMLElement | null;
  readonly timer: TimerId | null;
  lastY: number;
  state: "still" | "moved" | "held";
}

/** Tells an element that a mouse has come over it or left it, which shows or hides its tooltip. */
export function fakeHover(element: Element, over: boolean): void {
  element.dispatchEvent(new PointerEvent(over ? "pointerenter" : "pointerleave", { pointerType: "mouse" }));
}

function scrollsByItself(target: Element, window: Element): boolean {
  for (let part: Element | null = target; part && part !== window; part = part.parentElement)
    if (part.scrollHeight > part.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(part).overflowY))
      return true;
  return false;
}

function pan(window: HTMLElement, dy: number): void {
  panWindow(window, dy);
  showMoreShades(true);
}

/** A keyboard leaves half of the screen. */
function showTypedField(): void {
  const field = document.activeElement;
  if (!field || !isTouchUi() || !isTyping(field)) return;
  const { top, bottom } = field.getBoundingClientRect();
  if (top >= 0 && bottom <= innerHeight) return;
  const window = field.closest<HTMLElement>(pannable);
  if (window) pan(window, (innerHeight - top - bottom) / 2);
  else field.scrollIntoView({ block: "nearest" });
}

export class WindowGestures {
  private press: Press | null = null;
  private hovered: Element | null = null;

  constructor() {
    addEventListener("pointerdown", (event) => this.down(event), true);
    addEventListener("pointermove", (event) => this.move(event), true);
    addEventListener("pointerup", (event) => this.up(event), true);
    addEventListener("pointercancel", (event) => this.up(event), true);
    // A list that is too short to scroll would still have the browser take the finger away.
    addEventListener("touchmove", (event) => this.press && event.cancelable && event.preventDefault(), {
      passive: false,
    });
    // A pan that was right for another height could leave the window off the screen.
    addEventListener("resize", () => {
      // By then they have their new sizes.
      realClock.setTimeout(() => {
        for (const window of document.querySelectorAll<HTMLElement>(pannable)) showUsedPart(window);
        showTypedField();
      }, 0);
    });
    addEventListener("focusin", showTypedField);
    // Phones leave the page scrolled when their keyboard closes.
    addEventListener("focusout", ({ target }) => {
      if (!isTouchUi() || !isTyping(target)) return;
      realClock.setTimeout(() => {
        if (isTyping(document.activeElement)) return;
        scrollTo(0, 0);
        document.body.scrollTo(0, 0);
      }, focusSettles);
    });
  }

  private down(event: PointerEvent): void {
    const { target } = event;
    if (!event.isTrusted && target === document.body) this.unhover();
    if (!event.isTrusted || event.pointerType !== "touch" || !isTouchUi()) return;
    if (this.press || !(target instanceof Element)) return;
    if (!this.hovered?.contains(target)) this.unhover();
    if (isTyping(target)) return;
    const window = target.closest<HTMLElement>(pannable);
    // The finger turns something in it.
    if (window?.dataset["cranked"]) return;
    const source = target.closest<HTMLElement>(holdSources);
    if (!source && (!window || scrollsByItself(target, window))) return;
    const timer = source && realClock.setTimeout(() => this.lift(source), holdTime);
    this.press = { down: event, window, source, timer, lastY: event.clientY, state: "still" };
  }

  private lift(source: HTMLElement): void {
    buzz(12);
    source.classList.add("tlift");
    if (source.matches(dragSources)) return;
    fakeHover(source, true);
    this.hovered = source;
  }

  private unhover(): void {
    if (this.hovered) fakeHover(this.hovered, false);
    this.hovered = null;
  }

  private move(event: PointerEvent): void {
    const { press } = this;
    if (!event.isTrusted || event.pointerId !== press?.down.pointerId || press.state === "held") return;
    const { down, source } = press;
    const dy = event.clientY - press.lastY;
    press.lastY = event.clientY;
    if (press.state === "still") {
      if (Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY) < moveSlop) return;
      realClock.clearTimeout(press.timer);
      if (source && event.timeStamp - down.timeStamp >= holdTime) {
        press.state = "held";
        if (source.matches(dragSources)) pressRightButton(source, down);
        return;
      }
      press.state = "moved";
      source?.classList.remove("tlift");
      this.unhover();
    }
    event.stopImmediatePropagation();
    if (press.window) pan(press.window, dy);
  }

  private up(event: PointerEvent): void {
    const { press } = this;
    if (!event.isTrusted || event.pointerId !== press?.down.pointerId) return;
    const { down, source, timer, state } = press;
    this.press = null;
    realClock.clearTimeout(timer);
    source?.classList.remove("tlift");
    if (state !== "still" || (source && event.timeStamp - down.timeStamp >= holdTime)) spendTap();
  }
}

function pressRightButton(source: Element, { clientX, clientY, pointerId }: PointerEvent): void {
  const finger = { clientX, clientY, pointerId, pointerType: "touch", isPrimary: true };
  source.dispatchEvent(
    new PointerEvent("pointerdown", { ...finger, button: 2, buttons: 2, bubbles: true, cancelable: true }),
  );
}
