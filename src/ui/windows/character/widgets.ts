// The small things that every tab is built from. Each is put into its parent at a place of the geometry table.

import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import { makeButton, makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { digitGlyphs } from "../shared/digit-glyphs";
import { placeAt, placedImage } from "../shared/placing";
import { tellWhenHeld } from "../shared/tooltip";
import { type Control, pagerLayout, type Rect, type Spot } from "./geometry";

export const place = <T extends HTMLElement>(parent: Element, element: T, [x, y, w, h]: Rect | Spot): T =>
  parent.appendChild(placeAt(element, [x, y, w, h]));

/** A redraw makes every control anew; the one at the same place is the same control. */
export const placeKey = ({ style }: HTMLElement): string => `${style.left} ${style.top} ${style.width}`;

export const label = (parent: Element, at: Rect | Spot, text: string | number, className = ""): HTMLElement =>
  place(parent, makeElement("div", `plabel ${className}`, text), at);

/** A label whose letters get smaller for a long text, down to two thirds. */
export function fittedLabel(
  parent: Element,
  at: Spot,
  text: string,
  size: number,
  className = "",
): HTMLElement {
  const element = label(parent, at, text, className);
  const letterWidth = 0.6;
  const fitting = (at[2] ?? 0) / (letterWidth * text.replace(/\p{Mn}/gu, "").length);
  element.style.fontSize = `${clamp(fitting, (size * 2) / 3, size)}px`;
  element.title = text;
  return element;
}

export const picture = (
  parent: Element,
  [x, y, w, h]: Rect,
  path: string,
  className?: string,
): HTMLImageElement => parent.appendChild(placedImage(path, [x, y, w, h], className));

/** A button that shows nothing by itself. */
export function bareButton(parent: Element, at: Rect, className: string, name = ""): HTMLButtonElement {
  const button = place(parent, makeButton(`bare ${className}`), at);
  if (name) button.ariaLabel = name;
  return button;
}

/** A button over what the background shows, with a picture that lights up under the pointer. */
export function hot(
  parent: Element,
  at: Rect,
  image: string | null,
  title: string,
  onClick: () => void,
): HTMLButtonElement {
  const button = bareButton(parent, at, "hot", title);
  tellWhenHeld(button).title = title;
  if (image) button.append(makeImage(skinImage(image), "lit"));
  button.addEventListener("click", onClick);
  return button;
}

export const pictureOf = (control: Control): string => `gamewindow/${control[4]}`;

export const hotControl = (
  parent: Element,
  control: Control,
  title: string,
  onClick: () => void,
): HTMLButtonElement => hot(parent, control, `${pictureOf(control)}_h`, title, onClick);

/** There is nothing for it to do yet: it is pale, and a press tells why. */
export function unready(button: HTMLButtonElement): void {
  button.classList.add("unready");
  button.ariaDisabled = "true";
}

/** A button with a text of its own. */
export function textButton(text: string, onClick: () => void, className = ""): HTMLButtonElement {
  const button = makeButton(className, text);
  button.addEventListener("click", (event) => {
    event.stopPropagation();
    onClick();
  });
  return button;
}

/** How many points are left to spend. */
export function pointsBadge(parent: Element, at: Rect, path: string, points: number): void {
  picture(parent, at, path);
  label(parent, [at[0] + 10, at[1] + 4, at[2] - 20], points, "points");
}

/** One page of a list, which remembers where it was and stays within the list. */
export class Paging {
  page = 0;
  pages = 1;

  constructor(
    private readonly size: number,
    private readonly onTurn: () => void,
  ) {}

  rowsOf<T>(list: readonly T[]): T[] {
    this.pages = Math.max(1, Math.ceil(list.length / this.size));
    this.page = Math.min(this.page, this.pages - 1);
    return list.slice(this.page * this.size, (this.page + 1) * this.size);
  }

  turn(by: number): void {
    this.page = clamp(this.page + by, 0, this.pages - 1);
    this.onTurn();
  }

  /** The page's number between two arrows. */
  draw(
    parent: Element,
    { number, back, next }: { number: Spot; back: Rect; next: Rect } = pagerLayout,
  ): void {
    label(parent, number, this.page + 1, "pageno");
    hot(parent, back, "common/pageback_h", translate("หน้าก่อน"), () => this.turn(-1));
    hot(parent, next, "common/pagenext_h", translate("หน้าถัดไป"), () => this.turn(1));
  }
}

/** A number in painted digits. The spot is where its last digit begins. */
export function numberImage(parent: Element, n: number, set: "s" | "b", [x, y]: Spot, scale = 1): void {
  parent.append(...digitGlyphs(n, set, x, y, false, scale).reverse());
}
