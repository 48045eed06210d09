// Where items can be had, and what the shops ask for them.
import { loadTableIfThere } from "../../../core/assets/load-table";
import { listOr, mapOf, numberOr, type Outside, recordOr, textOr } from "../../../core/read";

export interface ItemSource {
  /** Missions that drop it. */
  readonly m: readonly number[];
  /** Shop keys, or names of NPCs. */
  readonly s: readonly string[];
}

/** By item code. */
export type ItemSources = ReadonlyMap<string, ItemSource>;

/** By shop key and item code. The currency is "gil", "jil" or "rp". */
export type ShopPrices = ReadonlyMap<
  string,
  ReadonlyMap<string, { readonly price: number; readonly cur: string }>
>;

const readSources = (file: Outside): ItemSources =>
  mapOf(file, (row) => ({
    m: listOr(recordOr(row)["m"]).map(Number),
    s: listOr(recordOr(row)["s"]).map(String),
  }));

const readPrices = (file: Outside): ShopPrices =>
  mapOf(file, (shop) =>
    mapOf(shop, (row) => ({ price: numberOr(recordOr(row)["price"]), cur: textOr(recordOr(row)["cur"]) })),
  );

export const loadItemSources = (): Promise<ItemSources> =>
  loadTableIfThere("data/itemSources.json", readSources);
export const loadShopPrices = (): Promise<ShopPrices> => loadTableIfThere("data/shopPrices.json", readPrices);
