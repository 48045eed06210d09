// The sample skin is drawn without words, since one picture serves every language. What its signs mean stands in a table
// beside each window's geometry: from there come their titles, by finger a tooltip, and their names for readers of the page.
import { ownValue } from "../../../core/read";
import { type TextKey, translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { placeAt } from "./placing";
import { tellWhenTapped } from "./tooltip";
import "./signs.css";

type Area = readonly [x: number, y: number, w: number, h: number];
/** A sign with the number or the text that it stands for. Without a name, a control lies there that has its own. */
export type NamedArea = readonly [name: TextKey | null, ...area: Area];
/** By picture of the skin: what it says, or where it lies in its window and what each part of it says. */
export type Signs = Readonly<Record<string, TextKey | readonly [place: Area, ...parts: NamedArea[]]>>;

const holds = ([x, y, w, h]: Area, left: number, top: number): boolean =>
  left >= x && left < x + w && top >= y && top < y + h;

export function nameImage(image: HTMLImageElement, name: string): HTMLImageElement {
  image.title = image.alt = name;
  return tellWhenTapped(image);
}

export function nameArea(name: TextKey, area: Area): HTMLElement {
  const element = placeAt(makeElement("div", "sign"), area);
  element.role = "img";
  element.title = translate(name);
  return tellWhenTapped(element);
}

/** Whether something stands in an area. A number of digit pictures stands where the first of them does. */
function standsIn(area: Area, element: Element): boolean {
  const [first] = element instanceof HTMLElement && element.style.left ? [element] : element.children;
  if (!(first instanceof HTMLElement)) return false;
  return holds(area, Number.parseFloat(first.style.left), Number.parseFloat(first.style.top));
}

/** Names all signs that a window shows, each before what it stands for, since readers go by that order. */
export function nameSigns(signs: Signs, background: string, layers: readonly HTMLElement[]): void {
  for (const layer of layers) for (const old of layer.querySelectorAll(":scope > .sign")) old.remove();
  let parts: readonly NamedArea[] = [];
  const lay = (picture: string): void => {
    const sheet = ownValue(signs, picture);
    if (typeof sheet !== "object") return;
    const [place, ...own] = sheet;
    // Nobody sees what lies below the picture.
    parts = [...parts.filter(([, x, y]) => !holds(place, x, y)), ...own];
  };
  lay(background);
  for (const image of layers.flatMap((layer) => [...layer.querySelectorAll("img")])) {
    const picture = image.dataset["skin"] ?? "";
    const name = ownValue(signs, picture);
    if (typeof name !== "string") lay(picture);
    else if (!image.title) nameImage(image, translate(name));
  }
  const content = layers.flatMap((layer) => [...layer.children]);
  for (const [name, ...area] of parts) {
    if (!name) continue;
    const sign = nameArea(name, area);
    const meant = content.find((element) => standsIn(area, element));
    if (meant) meant.before(sign);
    else layers[0]?.append(sign);
  }
}
