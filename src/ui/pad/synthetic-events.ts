// The events that a mouse would send, made for the gamepad.
import type { Undo } from "../../core/scope";
import { padPointerIds } from "../input/pad-pointers";

/** Style sheets show to it what they show to a hovering mouse. */
const hoverMark = "data-padhover";

const mouse = { pointerId: padPointerIds.focus, pointerType: "mouse", isPrimary: true } as const;

export function sendMouse(target: Element, types: readonly string[], how: PointerEventInit = {}): void {
  for (const type of types) {
    const bubbles = !/enter|leave/.test(type);
    // A click whose count is 0 would be taken for one by the keyboard, which has no press before it.
    const detail = type === "click" ? 1 : 0;
    target.dispatchEvent(new PointerEvent(type, { ...mouse, bubbles, cancelable: bubbles, detail, ...how }));
  }
}

export function syntheticClick(element: Element, clientX: number, clientY: number): void {
  const hit = document.elementFromPoint(clientX, clientY);
  const target = hit && element.contains(hit) ? hit : element;
  sendMouse(target, ["pointerdown", "mousedown"], { clientX, clientY, buttons: 1 });
  // The press may have drawn the control's inside anew.
  sendMouse(target.isConnected ? target : element, ["pointerup", "mouseup", "click"], { clientX, clientY });
}

/** Holds a button down until the returned function is called. */
export function pressByPad(button: Element): Undo {
  sendMouse(button, ["pointerdown"], { buttons: 1 });
  return () => sendMouse(button, ["pointerup", "click"]);
}

/** The element and those around it, from the inside out, as far as they don't hold the other one too. */
function apartFrom(element: Element | null, other: Element | null): Element[] {
  const chain: Element[] = [];
  for (let at = element; at && !at.contains(other); at = at.parentElement) chain.push(at);
  return chain;
}

export function moveHover(from: Element | null, to: Element | null, how: PointerEventInit = {}): void {
  if (from === to) return;
  for (const left of apartFrom(from, to)) {
    left.removeAttribute(hoverMark);
    sendMouse(left, ["pointerleave", "mouseleave"], how);
  }
  if (from) sendMouse(from, ["pointerout", "mouseout"], how);
  if (to) sendMouse(to, ["pointerover", "mouseover"], how);
  for (const entered of apartFrom(to, from).reverse()) {
    entered.setAttribute(hoverMark, "");
    sendMouse(entered, ["pointerenter", "mouseenter"], how);
  }
}
