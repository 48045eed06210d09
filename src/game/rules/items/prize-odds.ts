// What boxes may hold, as the server tells it.
import { listOr, numberOr, numbersOr, type Outside, recordOr, textOr } from "../../../core/read";

/** An item's code or "gil", how many, and the chance in hundredths of a percent. */
export type PrizeRow = readonly [code: string, qty: number, chance: number];

export interface BoxOdds {
  readonly rows: readonly PrizeRow[];
  /** How many items the draw is among. */
  readonly n: number;
  /** The levels of the items drawn among, for a box that goes by level. */
  readonly lv?: readonly [lowest: number, highest: number];
}

/** By the box's code. */
export type PrizeOdds = Readonly<Record<string, BoxOdds>>;

export function readPrizeOdds(state: Outside): PrizeOdds {
  const readBox = (box: Outside): BoxOdds => {
    const { rows, n, lv } = recordOr(box);
    const [lowest, highest] = numbersOr(lv);
    return {
      rows: listOr(rows)
        .map(listOr)
        .map(([code, qty, chance]) => [textOr(code), numberOr(qty, 1), numberOr(chance)]),
      n: numberOr(n),
      ...(lowest !== undefined && highest !== undefined && { lv: [lowest, highest] }),
    };
  };
  return Object.fromEntries(Object.entries(recordOr(state)).map(([code, box]) => [code, readBox(box)]));
}
