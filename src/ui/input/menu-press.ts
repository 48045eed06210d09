// What the right mouse button opens, a finger opens by holding still.
import { deviceInUse } from "../../core/device";
import { type TextKey, translate } from "../../core/text";

const holders = new WeakSet<Element>();

export function onMenuPress(element: HTMLElement, open: (event: MouseEvent) => void): void {
  holders.add(element);
  element.addEventListener("contextmenu", (event) => {
    event.preventDefault();
    open(event);
  });
}

/** The element's own, or that of what it lies in. */
export function menuHolder(element: Element | null): Element | null {
  let holder = element;
  while (holder && !holders.has(holder)) holder = holder.parentElement;
  return holder;
}

export const menuPressHint = (byMouse: TextKey, byFinger: TextKey): string =>
  translate(deviceInUse() === "fingers" ? byFinger : byMouse);
