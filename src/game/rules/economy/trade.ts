// What both ends know of a trade between two players.
import { type BagEntry, printItemMeta } from "../items/items";

export const tradeCells = 5;

/** Metres within which a player may ask another. */
export const tradeRange = 6;

export const TradeState = { choosing: 0, locked: 1, confirmed: 2 } as const;

/** Offers go by slot numbers, so both ends keep this of an offered stack to see when its slot holds something else. */
export const stackPrint = ({ slot, code, qty, meta }: BagEntry): string =>
  `${slot} ${code} ${qty} ${printItemMeta(meta)}`;
