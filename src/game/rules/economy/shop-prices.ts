// What shops ask and pay. The server reckons in 32-bit floats, step by step, and so does this: 100 sells for 31.
import type { ItemRecord } from "../static-data";

type Currency = "gil" | "jil" | "rp";

export interface Cost {
  readonly currency: Currency;
  readonly unit: number;
}

export const currencyLetters = { gil: "g", jil: "j", rp: "r" } as const;
export const mostBought = 12;
export const mostMoney = 99_999_999;

const bargainSkills = [311, 312, 313, 314, 413];
const { fround } = Math;

/** Only rabbits bargain. */
export const bargainOf = (
  ch: { readonly race: string; readonly skills: readonly number[] } | null,
): number => (ch?.race === "rab" ? bargainSkills.filter((skill) => ch.skills.includes(skill)).length : 0);

export function shopCost({ price = 0 }: ItemRecord, bargain: number, inRankShop: boolean): Cost {
  if (inRankShop) return { currency: "rp", unit: Math.abs(price) };
  if (price < 0) return { currency: "jil", unit: -price };
  const share = fround(1 - fround(fround(0.05) * bargain));
  return { currency: "gil", unit: bargain > 0 ? Math.floor(fround(share * fround(price))) : price };
}

/** In Gil; null for an item without a price. */
export function sellPrice({ price }: ItemRecord, bargain: number): number | null {
  if (!price) return null;
  const share = fround(fround(0.3) + fround(fround(0.015) * bargain));
  return Math.abs(Math.ceil(fround(fround(price) * share)));
}

/** Ordinary shops sell what is up to ten levels above the buyer's rank. */
export const isRankTooLow = ({ lv = 0 }: ItemRecord, rank: number, inRankShop: boolean): boolean =>
  Math.abs(lv) > rank + (inRankShop ? 0 : 10);

/** What a player's ware first costs; null for what only Jil buys, or nothing. */
export const firstPrice = ({ price = 0 }: ItemRecord): number | null => (price > 0 ? price : null);

export const maxBuy = (unit: number, wallet: number): number =>
  Math.max(1, Math.min(mostBought, unit > 0 ? Math.floor(wallet / unit) : mostBought));
