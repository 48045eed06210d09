// Writes to the page only what differs from what it shows: the HUD is told the same things many times a second.
import { withoutMarks } from "./thai-words";

export function showText(element: HTMLElement, text: string): void {
  const { textContent: shown } = element;
  if (shown === text || withoutMarks(shown) === text) return;
  const { firstChild } = element;
  // A text that only changes is laid out more quickly than a new one.
  if (firstChild instanceof Text && element.childNodes.length === 1) firstChild.data = text;
  else element.textContent = text;
}

export function showTitle(element: HTMLElement, title: string): void {
  if (element.title !== title) element.title = title;
}

export function showIf(shown: boolean, ...elements: HTMLElement[]): void {
  for (const element of elements) if (element.hidden === shown) element.hidden = !shown;
}

/** Changes a picture of `makeImage`; the address is compared as it was given, not as the browser completes it. */
export function showSource(image: HTMLImageElement, source: string): void {
  if (image.getAttribute("src") === source) return;
  image.setAttribute("src", source);
  // Browsers keep the old picture until the new one has come: somebody else's face beside the new name.
  if (!image.complete) image.classList.add("missing");
}

/** Sets a style variable such as "--p". */
export function setVariable(element: HTMLElement, name: string, value: string): void {
  if (element.style.getPropertyValue(name) !== value) element.style.setProperty(name, value);
}

export function setAttribute(element: HTMLElement, name: string, value: string): void {
  if (element.getAttribute(name) !== value) element.setAttribute(name, value);
}
