// Small pictures of who is who: races, statuses, targets.

import { loadOptionalTable } from "../../core/assets/load-table";
import { isSafeName, recordOr } from "../../core/read";
import { raceWord } from "../../game/rules/characters/races";
import { makeElement, makeImage } from "./elements";
import { skinImage } from "./skin";

/** The statuses whose picture didn't come. They aren't asked for again. */
const pictureless = new Set<string>();

function namePill(name: string, title = ""): HTMLElement {
  const pill = makeElement("span", "spill", name);
  pill.title = title;
  return pill;
}

/** A status picture, or a small pill with the status' name when there is no picture of it. */
export function statusIcon(name: string, size = 32): HTMLElement {
  // The name may come from another player's client, so only a plain one becomes part of an address.
  if (!isSafeName(name) || pictureless.has(name)) return namePill(name);
  const image = makeImage(skinImage(`status/${name.toLowerCase()}`), "sicon");
  image.width = size;
  image.height = size;
  image.addEventListener("error", () => {
    pictureless.add(name);
    image.replaceWith(namePill(name, image.title));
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
