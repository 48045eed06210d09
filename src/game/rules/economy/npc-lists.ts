// What the keepers of a town offer: the goods of shops, and the products of collector, pet shop and crafting.
import { loadTableIfThere } from "../../../core/assets/load-table";
import { listOr, type Outside, recordOr } from "../../../core/read";

/** Item codes by the name of their list. */
export type CodeLists = Record<string, string[]>;

export interface NpcLists {
  /** By shop key. */
  readonly shops: CodeLists;
  /** "item", "equipment", "coin". */
  readonly collector: CodeLists;
  readonly petTrade: string[];
  /** "weapon", "armor", "accessory", "material", "special". */
  readonly compound: CodeLists;
  /** "food", "drink", "dessert". */
  readonly cooking: CodeLists;
  /** These two by the lab's level. */
  readonly alchemist: CodeLists;
  readonly gadget: CodeLists;
}

const readCodes = (list: Outside): string[] => listOr(list).filter((code) => typeof code === "string");

export const readCodeLists = (lists: Outside): CodeLists =>
  Object.fromEntries(
    Object.entries(Array.isArray(lists) ? lists : recordOr(lists)).map(([name, list]) => [
      name,
      readCodes(list),
    ]),
  );

export function readNpcLists(file: Outside): NpcLists {
  const { shops, collector, petTrade, compound, cooking, alchemist, gadget } = recordOr(file);
  return {
    shops: readCodeLists(shops),
    collector: readCodeLists(collector),
    petTrade: readCodes(petTrade),
    compound: readCodeLists(compound),
    cooking: readCodeLists(cooking),
    alchemist: readCodeLists(alchemist),
    gadget: readCodeLists(gadget),
  };
}

/** One record for the page. Fishing adds rows to it, so read a list when it is needed. */
export const loadNpcLists = (): Promise<NpcLists> => loadTableIfThere("data/npcLists.json", readNpcLists);
