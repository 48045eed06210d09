// Small pictures of who is who: races, statuses, targets.

import { loadOptionalTable } from "../../core/assets/load-table";
import { isSafeName, recordOr } from "../../core/read";
import { raceWord } from "../../game/rules/characters/races";
import { makeElement, makeImage } from "./elements";
import { skinImage } from "./skin";

/** The statuses whose picture hasn't come, or isn't there. */
const pictureless = new Set<string>();

const namePill = (name: string): HTMLElement => makeElement("span", "spill", name);

/** A status picture, or a small pill with the status' name when there is no picture of it. */
export function statusIcon(name: string, size = 32): HTMLElement {
  // The name may come from another player's client, so only a plain one becomes part of an address.
  if (!isSafeName(name) || pictureless.has(name)) return namePill(name);
  const image = makeImage(skinImage(`status/${name.toLowerCase()}`), "sicon");
  image.width = size;
  image.height = size;
  const pill = namePill(name);
  const change = (shown: HTMLElement, next: HTMLElement): void => {
    next.title = shown.title;
    shown.replaceWith(next);
  };
  image.addEventListener("error", () => {
    pictureless.add(name);
    change(image, pill);
  });
  image.addEventListener("load", () => {
    pictureless.delete(name);
    if (pill.parentNode) change(pill, image);
  });
  return image;
}

/** The names under which a target's portrait may be listed, the most exact one first. */
export function portraitKeys(name: string): string[] {
  const key = name.toLowerCase();
  return [
    key,
    key.replace(/_p$/, ""),
    key.replace(/\d+$/, ""),
    key.replace(/_.*$/, ""),
    key.replace(/2(?=$|_[^_]+$)/, ""),
  ];
}

/** The address of a target's portrait, or null when it has none. */
async function targetPortrait(name: string): Promise<string | null> {
  const table = await loadOptionalTable("ui/target/index.json", recordOr);
  const key = portraitKeys(String(name)).find((candidate) => Object.hasOwn(table, candidate));
  return key === undefined ? null : skinImage(`target/${table[key]}`);
}

/** The portrait of anybody who can be aimed at: players are known by their race code, others by their name. */
export const actorPortrait = (icon: string, player = false): Promise<string | null> =>
  targetPortrait(player ? raceWord(icon) : icon);
