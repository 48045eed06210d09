// Makes the page elements that everything else in the interface is built from.
import { keepAsking } from "../../core/assets/pictures";
import "../styles/base.css";

/** A new element; an empty class leaves the attribute out, an empty text is set. */
export function makeElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className?: string | null,
  text?: string | number | null,
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  if (text !== undefined && text !== null) element.textContent = String(text);
  return element;
}

/** A picture that leaves its place empty when its file is missing, and that can't be dragged out of the page. */
export function makeImage(source: string, className?: string | null): HTMLImageElement {
  const image = makeElement("img", className);
  image.alt = "";
  image.draggable = false;
  // Otherwise WebKit shows the words of a new window first, and its pictures up to a second later.
  image.decoding = "sync";
  image.addEventListener("error", () => image.classList.add("missing"));
  image.addEventListener("load", () => image.classList.remove("missing"));
  image.src = source;
  return keepAsking(image);
}

/** A picture with something written on it; the writing itself while its file is missing. */
export function makeWordImage(source: string, word: string, className?: string | null): HTMLElement {
  const holder = makeElement("span", className);
  const image = makeImage(source);
  image.addEventListener("error", () => {
    holder.textContent = word;
  });
  image.addEventListener("load", () => {
    if (image.parentNode !== holder) holder.replaceChildren(image);
  });
  holder.append(image);
  return holder;
}

/** A button that never sends a form. */
export function makeButton(className?: string | null, text?: string | number | null): HTMLButtonElement {
  const button = makeElement("button", className, text);
  button.type = "button";
  return button;
}

/** A button that does something. */
export function actionButton(text: string, onClick: () => void, className?: string): HTMLButtonElement {
  const button = makeButton(className, text);
  button.addEventListener("click", () => onClick());
  return button;
}

/** A check box with its words. */
export function checkRow(text: string, checked: boolean, onChange: (checked: boolean) => void): HTMLElement {
  const box = Object.assign(makeElement("input"), { type: "checkbox", checked });
  box.addEventListener("change", () => onChange(box.checked));
  const row = makeElement("label");
  row.append(box, text);
  return row;
}

/** An element of a drawing with its attributes. */
export function makeSvgElement<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Readonly<Record<string, string>> = {},
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS("http://www.w3.org/2000/svg", tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
  return element;
}

/**
 * Starts an element's entrance again although it already has the class. That lays the whole page out, so it isn't for what
 * happens with each blow.
 */
export function restartClass(element: HTMLElement, className: string): void {
  if (element.classList.contains(className)) {
    element.classList.remove(className);
    // Reading a size makes the browser notice that the class was gone.
    void element.offsetWidth;
  }
  element.classList.add(className);
}

/** The number at the end of a tutorial picture's name ("guide_12.jpg?v=3" gives 12), or null. */
export function guideNumberOf(name: string): number | null {
  const digits = /guide_(\d+)(?:\.\w+)?(?:\?.*)?$/i.exec(name)?.[1];
  return Number(digits) || null;
}
