// What the item mall offers, as the server tells it.
import { listOr, numberOr, numbersOr, type Outside, recordOr, shapedLike, textOr } from "../../../core/read";
import { refusalTexts } from "../../../core/text";

export type MallOdds =
  /** Chances are in hundredths of a percent. */
  | { readonly kind: "box"; readonly each: readonly (readonly [code: string, chance: number])[] }
  | { readonly kind: "raffle"; readonly lo: number; readonly hi: number }
  | { readonly kind: "gil"; readonly gil: readonly number[] };

export interface MallRow {
  readonly id: number;
  readonly code: string;
  readonly name: string;
  /** Items in one set. Price, limit and `max` count sets. */
  readonly count: number;
  readonly jil: number;
  /** The former price. */
  readonly was: number;
  /** For one period; 0 for none. */
  readonly limit: number;
  readonly bought: number;
  readonly per: string;
  readonly perTh: string;
  /** The group that it stands in. */
  readonly tab: string;
  readonly tag: string;
  readonly bound: boolean;
  /** How long the item lasts; 0 for ever. */
  readonly days: number;
  readonly races: readonly string[];
  readonly sex: string;
  /** This character may buy it. */
  readonly mine: boolean;
  readonly open: boolean;
  /** In seconds; 0 for none. `until` is the first second after the sale. */
  readonly from: number;
  readonly until: number;
  /** The most in one purchase. */
  readonly max: number;
  readonly odds: MallOdds | null;
}

export interface MallState {
  jil: number;
  /** Empty for no top-up, "guest" while the account must be bound first, "preview" for a trial; else open. */
  readonly topup: string;
  readonly rows: readonly MallRow[];
  readonly items: Outside;
  readonly pet: { readonly clearPct: number; readonly maxLv: number; readonly bonusPct: number } | null;
}

function readOdds(record: Outside): MallOdds | null {
  const { kind, each, lo, hi, gil } = recordOr(record);
  if (kind === "raffle") return { kind, lo: numberOr(lo), hi: numberOr(hi) };
  if (kind === "gil") return { kind, gil: numbersOr(gil) };
  if (kind !== "box") return null;
  const pairs = listOr(each).map(listOr);
  return { kind, each: pairs.map(([code, chance]) => [textOr(code), numberOr(chance)]) };
}

// biome-ignore format: a list of fields
const rowShape = {
  id: 0, code: "", name: "", count: 1, jil: 0, was: 0, limit: 0, bought: 0, per: "", perTh: "", tab: "", tag: "",
  bound: false, days: 0, sex: "", mine: true, open: true, from: 0, until: 0, max: 1,
};

function readRow(record: Outside): MallRow {
  const { races, odds } = recordOr(record);
  return {
    ...shapedLike(rowShape, record),
    races: listOr(races).map((race) => textOr(race)),
    odds: readOdds(odds),
  };
}

/** Null for a reply without a state. */
export function readMallState(record: Outside): MallState | null {
  if (typeof record !== "object" || record === null) return null;
  const { jil, topup, rows, items, pet } = recordOr(record);
  return {
    jil: numberOr(jil),
    topup: textOr(topup),
    rows: listOr(rows).map(readRow),
    items,
    pet: pet ? shapedLike({ clearPct: 0, maxLv: 0, bonusPct: 0 }, pet) : null,
  };
}

export const setsLeft = ({ limit, bought }: MallRow): number =>
  limit > 0 ? Math.max(0, limit - bought) : Number.POSITIVE_INFINITY;

export const MallRefusal = {
  gone: -1,
  limit: -2,
  short: -3,
  closed: -4,
  notNow: -6,
  notFor: -7,
  quantity: -8,
} as const;

const errorText = refusalTexts(MallRefusal, {
  gone: "ไม่มีสินค้านี้แล้ว",
  limit: "ซื้อเกินจำนวนที่กำหนด",
  short: "Jil ไม่พอ",
  closed: "Item Mall ปิดอยู่",
  notNow: "สินค้านี้ไม่ได้อยู่ในช่วงเวลาขาย",
  notFor: "เผ่าหรือเพศของตัวละครนี้ซื้อสินค้านี้ไม่ได้",
  quantity: "จำนวนไม่ถูกต้อง",
});

export const mallErrorText = (code: number): string => errorText(code, "ซื้อไม่ได้");
