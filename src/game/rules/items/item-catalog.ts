// The filters and orders of the item encyclopedia.
import { ownValue } from "../../../core/read";
import { type TextKey, translate } from "../../../core/text";
import { RaceList, sexOfRace } from "../characters/races";
import type { ItemRecord, ItemTable } from "../static-data";
import { itemGrade, itemRarity } from "./item-traits";

/** As the controls of the encyclopedia hold it. */
export interface CatalogFilter {
  /** What was typed to search for. */
  q: string;
  /** A key of catalogKinds. */
  kind: string;
  /** A key of catalogClassChoices. */
  cls: string;
  /** A key of catalogSortChoices. */
  sort: string;
  /** The bounds of the level as texts; empty for none. */
  lvMin: string;
  lvMax: string;
  /** The rarity, 0 for any. */
  tier: number;
  /** The grade, empty for any. */
  grade: string;
  /** Quest items, or what can be traded. */
  trade: "any" | "quest" | "trade";
  /** Only what the item mall sells. */
  mall: boolean;
  /** A key of catalogSourceChoices. */
  src: string;
  /** Only what the player has. */
  owned: boolean;
}

export interface CatalogContext {
  /** The player's race code. */
  readonly race?: string;
  readonly mallCodes?: ReadonlySet<string>;
  /** By item code: the shops that sell it and the missions that drop it. */
  readonly sources?: Readonly<
    Record<string, { readonly s?: readonly unknown[]; readonly m?: readonly unknown[] }>
  >;
  readonly owned?: ReadonlySet<string>;
}

export type CatalogEntry = readonly [code: string, item: ItemRecord];
type Choice = readonly [key: string, label: string];

export const defaultCatalogFilter = (): CatalogFilter => ({
  q: "",
  kind: "all",
  cls: "any",
  sort: "lvup",
  lvMin: "",
  lvMax: "",
  tier: 0,
  grade: "",
  trade: "any",
  mall: false,
  src: "any",
  owned: false,
});

export const boxItemPattern = /^f_(box1|bdb1|lkp1|rpb\d|rfl\d)$/;
const startsWith =
  (start: string) =>
  (code: string): boolean =>
    code.startsWith(start);

const kinds: readonly (readonly [key: string, label: TextKey, accepts: (code: string) => boolean])[] = [
  ["all", "ทั้งหมด", () => true],
  ["w", "อาวุธ", startsWith("w_")],
  ["a", "ชุด", startsWith("a_")],
  ["c", "หมวก", startsWith("c_")],
  ["b", "รองเท้า", startsWith("b_")],
  ["t", "เครื่องประดับ", startsWith("t_")],
  ["p", "สัตว์เลี้ยง", startsWith("p_")],
  ["o", "พาหนะ", startsWith("o_")],
  ["d", "อาหาร", startsWith("d_")],
  ["f", "ของใช้", (code) => code.startsWith("f_") && !boxItemPattern.test(code)],
  ["box", "กล่อง / ฉลาก", (code) => boxItemPattern.test(code)],
  ["m", "วัตถุดิบ", startsWith("m_")],
  ["s", "เสริมพลัง", startsWith("s_")],
  ["r", "สูตร", startsWith("r_")],
  ["n", "เหรียญ", startsWith("n_")],
  ["k", "ของเควส", startsWith("k_")],
];

export const catalogKinds = kinds.map(([key, label, accepts]) => [key, translate(label), accepts] as const);

export const catalogClassChoices: readonly Choice[] = [
  ["any", translate("ทุกคลาส")],
  ["mine", translate("ใช้ได้กับเผ่าฉัน")],
  ["all", translate("ทุกเผ่า (all)")],
  ["mal", translate("ชาย")],
  ["fem", translate("หญิง")],
  ...RaceList,
];

export const catalogSortChoices: readonly Choice[] = [
  ["kind", translate("ประเภท / รหัส")],
  ["name", translate("ชื่อ A-Z")],
  ["lvup", translate("เลเวล น้อย -> มาก")],
  ["lvdown", translate("เลเวล มาก -> น้อย")],
  ["tier", translate("ความหายาก มาก -> น้อย")],
  ["priceup", translate("ราคา ถูก -> แพง")],
  ["pricedown", translate("ราคา แพง -> ถูก")],
];

export const catalogSourceChoices: readonly Choice[] = [
  ["any", translate("ได้มาทุกทาง")],
  ["got", translate("ขายในร้านหรือดรอป")],
  ["shop", translate("ขายในร้าน NPC")],
  ["drop", translate("ดรอปจากภารกิจ")],
];

/** The label of an item's kind; empty for a code of no kind. */
const itemKindLabel = (code: string): string =>
  catalogKinds.find(([key, , accepts]) => key !== "all" && accepts(code))?.[1] ?? "";

/** For whom a piece of gear is made: "all", "fem", "mal" or a race; null for anything else. */
const itemClassPart = (code: string): string | null =>
  /^[wacbt]_/.test(code) && code.length >= 5 ? code.slice(2, 5) : null;

export function itemFitsRace(code: string, race: string | null | undefined): boolean {
  const part = itemClassPart(code);
  return part === null || part === "all" || (!!race && (part === race || part === sexOfRace(race)));
}

function catalogClassMatches(code: string, choice: string, race?: string | null): boolean {
  if (choice === "any") return true;
  if (choice === "mine") return itemFitsRace(code, race);
  const part = itemClassPart(code);
  if (part === null) return choice !== "all";
  if (choice === "all" || part === "all") return part === "all";
  if (choice === "mal" || choice === "fem")
    return part === choice || (part !== "mal" && part !== "fem" && sexOfRace(part) === choice);
  return itemFitsRace(code, choice);
}

/** How many filters are set, apart from the search text and the order. */
export function countActiveFilters(filter: CatalogFilter): number {
  const { kind, cls, lvMin, lvMax, tier, grade, trade, mall, src, owned } = filter;
  return [
    kind !== "all",
    cls !== "any",
    lvMin !== "",
    lvMax !== "",
    tier !== 0,
    grade !== "",
    trade !== "any",
    mall,
    (src || "any") !== "any",
    owned,
  ].filter(Boolean).length;
}

/** Prices in Jil count ten times as much; null for what has no price. */
function sortPrice({ price = 0 }: ItemRecord): number | null {
  if (price === 0) return null;
  return price > 0 ? price : -10 * price;
}

/** A level bound; one that is no number has no effect. */
const boundOr = (text: string, none: number): number =>
  text.trim() === "" || Number.isNaN(Number(text)) ? none : Number(text);

const collator = new Intl.Collator();
const byCode = (a: CatalogEntry, b: CatalogEntry): number => collator.compare(a[0], b[0]);
/** What asks for a rank has it as a negative level, and may be worn from the first. */
const levelOf = ([, item]: CatalogEntry): number => Math.max(0, item.lv ?? 0);

type Order = (a: CatalogEntry, b: CatalogEntry) => number;

const byPrice =
  (direction: 1 | -1): Order =>
  ([, a], [, b]) => {
    const [first, second] = [sortPrice(a), sortPrice(b)];
    if (first === null || second === null) return Number(first === null) - Number(second === null);
    return direction * (first - second);
  };

const orders: Readonly<Record<string, Order>> = {
  name: (a, b) => collator.compare(a[1].name ?? "", b[1].name ?? ""),
  lvup: (a, b) => levelOf(a) - levelOf(b),
  lvdown: (a, b) => levelOf(b) - levelOf(a),
  tier: (a, b) => itemRarity(...b) - itemRarity(...a) || levelOf(b) - levelOf(a),
  priceup: byPrice(1),
  pricedown: byPrice(-1),
};

/** The items that the filter lets through, in the chosen order. */
export function filterCatalog(
  items: ItemTable,
  filter: CatalogFilter,
  context: CatalogContext = {},
): CatalogEntry[] {
  const { kind, cls, tier, grade, trade, mall, src, owned } = filter;
  const words = filter.q.toLowerCase().split(/\s+/).filter(Boolean);
  const accepts = catalogKinds.find(([key]) => key === kind)?.[2] ?? (() => true);
  const lowest = boundOr(filter.lvMin, Number.NEGATIVE_INFINITY);
  const highest = boundOr(filter.lvMax, Number.POSITIVE_INFINITY);

  const comesFrom = (code: string): boolean => {
    if (!src || src === "any") return true;
    const { s = [], m = [] } = ownValue(context.sources ?? {}, code) ?? {};
    return (src !== "drop" && s.length > 0) || (src !== "shop" && m.length > 0);
  };
  const isWanted = (entry: CatalogEntry): boolean => {
    const [code, item] = entry;
    const quest = code.startsWith("k_");
    return (
      !!item.name &&
      accepts(code) &&
      catalogClassMatches(code, cls, context.race) &&
      levelOf(entry) >= lowest &&
      levelOf(entry) <= highest &&
      (tier === 0 || itemRarity(code, item) === tier) &&
      (grade === "" || itemGrade(item.name) === grade) &&
      (trade !== "quest" || quest) &&
      (trade !== "trade" || (!quest && !!item.price)) &&
      (!mall || !!context.mallCodes?.has(code)) &&
      (!owned || !!context.owned?.has(code)) &&
      comesFrom(code) &&
      hasWords(entry, words)
    );
  };
  const order = ownValue(orders, filter.sort);
  return Object.entries(items)
    .filter(isWanted)
    .sort((a, b) => order?.(a, b) || byCode(a, b));
}

function hasWords([code, item]: CatalogEntry, words: readonly string[]): boolean {
  if (words.length === 0) return true;
  const { name, des_th = "", des_en = "" } = item;
  const text = [code, name, des_th, des_en, itemKindLabel(code)].join(" ").toLowerCase();
  return words.every((word) => text.includes(word));
}
