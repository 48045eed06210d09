// How monsters are called on their tags and in messages.

import { loadTableIfThere } from "../../core/assets/load-table";
import { ownValue, recordOr, textOr } from "../../core/read";

let names: Readonly<Record<string, unknown>> = {};

/** Fetches the table of names, once. Without it names only lose their underscores. */
export async function loadMonsterNames(): Promise<void> {
  names = await loadTableIfThere("data/monsterNames.json", recordOr);
}

const listed = (name: string): string => textOr(ownValue(names, name));

/** "Red_Hen (2)" is called as the table says, else "Red Hen". */
export function monsterDisplayName(name: string): string {
  return listed(name) || listed(name.replace(/ \(\d+\)$/, "")) || name.replaceAll("_", " ");
}
