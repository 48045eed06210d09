// How monsters are called on their tags and in messages.
import { loadAssetTable } from "../../core/assets/asset-table";
import { ownValue, textOr } from "../../core/read";

let names: Readonly<Record<string, unknown>> = {};

/** Fetches the table of names, once, at the start of the page. Without it names only lose their underscores. */
export async function loadMonsterNames(): Promise<void> {
  names = await loadAssetTable("data/monsterNames.json");
}

/** "Red_Hen (2)" is called as the table says, else "Red Hen". */
export function monsterDisplayName(name: string): string {
  const bare = name.replace(/ \(\d+\)$/, "");
  return textOr(ownValue(names, name)) || textOr(ownValue(names, bare)) || name.replaceAll("_", " ");
}
