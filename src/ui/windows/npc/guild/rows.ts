// What the guild window's pages have in common: an emblem, and a row of a list.
import { emblemLayers } from "../../../../world/labels/tag-picture";
import { moved, type Place, placedImage, placedText } from "../../shared/placing";
import { guildPlaces, guildRowStep } from "./geometry";

export const guildIconPart = (kind: "a" | "b", n: number): string => `guild/${kind}${n}`;

export const emblem = (icon: number, place: Place): HTMLElement[] =>
  icon > 100 ? emblemLayers(icon).map((name) => placedImage(`guild/${name}`, place)) : [];

export const rowPlace = (row: number): Place => moved(guildPlaces.row, 0, row * guildRowStep);

export interface RowWords {
  readonly name: string;
  /** The second line, in red when `warn`. */
  readonly sub: string;
  readonly warn: boolean;
  /** At the right. */
  readonly price: string;
}

/** Leaves room for an icon at the left. */
export function rowWords([x, y]: Place, { name, sub, warn, price }: RowWords): HTMLElement[] {
  return [
    placedText(name, [x + 58, y + 2, 252, 28], "ng-line left small bold"),
    placedText(price, [x + 306, y + 2, 92, 28], "ng-line right small bold"),
    placedText(sub, [x + 58, y + 28, 342, 22], `ng-line left tiny${warn ? " short" : ""}`),
  ];
}
