// The fishing catalogue: where one may fish and with what, and the fish that it adds to the game's tables.
import {
  listOr,
  mapOf,
  numberOr,
  numbersOr,
  type Outside,
  ownValue,
  recordOr,
  textOr,
} from "../../../core/read";
import { type CodeLists, type NpcLists, readCodeLists } from "../economy/npc-lists";
import type { ItemRecord, RecipeTable, StaticData } from "../static-data";

/** Why a cast, a pull or a catch comes to nothing. */
export const FishingRefusal = {
  noRod: -1,
  notHere: -2,
  doneForToday: -3,
  bagFull: -4,
  notInTown: -6,
  mounted: -7,
  closed: -9,
  snapped: -10,
  offTheHook: -11,
  notLanded: -12,
  gone: -20,
  tooEarly: -21,
  tooLate: -22,
} as const;

/** What an angler tells the others of himself. */
export const anglerStates = ["cast", "bite", "fight", "land", "stop"] as const;
export type AnglerState = (typeof anglerStates)[number];

/** Where the angler stands, not where the water is. */
export interface FishingArea {
  readonly town: number;
  readonly shape: "circle" | "box";
  /** In content space. A circle: centre and radius. A box: two opposite corners. */
  readonly box: readonly number[];
  /** The height of the surface. */
  readonly water: number;
}

export interface FishingCatalog {
  readonly on: boolean;
  /** Metres ahead of the angler. */
  readonly cast: number;
  readonly rod: string;
  /** Catches a day. */
  readonly limit: number | null;
  readonly areas: readonly FishingArea[];
  readonly items: ReadonlyMap<string, ItemRecord>;
  readonly recipes: ReadonlyMap<string, RecipeTable[string]>;
  readonly shops: CodeLists;
  readonly cook: CodeLists;
}

export const defaultRod = "f_rod1";
/** From this tier on a fish is a big one, and news. */
export const bigFishTier = 3;

function readArea(entry: Outside): FishingArea {
  const { town, shape, box, water } = recordOr(entry);
  return {
    town: numberOr(town, -1),
    shape: shape === "circle" ? shape : "box",
    box: numbersOr(box),
    water: numberOr(water),
  };
}

const readMaterials = (list: Outside): RecipeTable[string] =>
  listOr(list).map((pair) => {
    const [code, qty] = listOr(pair);
    return [textOr(code), numberOr(Number(qty))];
  });

/** Null for one without items. */
export function readFishingCatalog(file: Outside): FishingCatalog | null {
  const { on, cast, rod, limit, areas, items, recipes, shops, cook } = recordOr(file);
  if (!items) return null;
  return {
    on: Boolean(on),
    cast: numberOr(cast) || 4.5,
    rod: textOr(rod) || defaultRod,
    limit: typeof limit === "number" ? limit : null,
    areas: listOr(areas).map(readArea),
    items: mapOf(items, recordOr),
    recipes: mapOf(recipes, readMaterials),
    shops: readCodeLists(shops),
    cook: readCodeLists(cook),
  };
}

/** Whether a point of the content's ground plane lies in the area, or within a margin round it. */
export function areaHolds({ shape, box }: FishingArea, x: number, y: number, margin = 0): boolean {
  const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = box;
  if (shape === "circle") return (x - x1) ** 2 + (y - y1) ** 2 <= (x2 + margin) ** 2;
  return isBetween(x, x1, x2, margin) && isBetween(y, y1, y2, margin);
}

const isBetween = (value: number, a: number, b: number, margin: number): boolean =>
  value >= Math.min(a, b) - margin && value <= Math.max(a, b) + margin;

/** The catalogue's fields win over those of a record that is there. */
export function addFishRecords(
  cat: FishingCatalog,
  { items, recipes }: Pick<StaticData, "items" | "recipes">,
): void {
  for (const [code, record] of cat.items) items[code] = { ...ownValue(items, code), ...record };
  recipes["compound"] = Object.assign(recipes["compound"] ?? {}, Object.fromEntries(cat.recipes));
}

/** Tackle goes to the front of a shop's goods, dishes to the end of the cook's. Nothing is added twice. */
export function addFishingGoods(cat: FishingCatalog, { shops, cooking }: NpcLists): void {
  const add = (from: CodeLists, lists: CodeLists, how: "unshift" | "push"): void => {
    for (const [key, codes] of Object.entries(from)) {
      const list = ownValue(lists, key) ?? [];
      for (const code of codes) if (!list.includes(code)) list[how](code);
      lists[key] = list;
    }
  };
  add(cat.shops, shops, "unshift");
  add(cat.cook, cooking, "push");
}
