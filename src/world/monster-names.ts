// How monsters are called on their tags and in messages.
import { config } from "../core/config";
import { ownValue, recordOr, textOr } from "../core/read";
import { fetchJson } from "./fetch-json";

let names: Record<string, unknown> = {};

/** Fetches the table of names, once, at the start of the page. Without it names are shown as they are. */
export async function loadMonsterNames(assetBase = config.assetBase): Promise<void> {
  try {
    names = recordOr(await fetchJson(`${assetBase}/data/monsterNames.json`));
  } catch {
    // The names then keep their blanks for underscores.
  }
}

/** "Red_Hen (2)" is called as the table says, else "Red Hen". */
export function monsterDisplayName(name: string): string {
  const bare = name.replace(/ \(\d+\)$/, "");
  return textOr(ownValue(names, name)) || textOr(ownValue(names, bare)) || name.replaceAll("_", " ");
}
