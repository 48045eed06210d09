// The players' market: its records as the server tells them, its fees, and its refusals.
import { listOr, numberOr, numbersOr, type Outside, recordOr, shapedLike, textOr } from "../../../core/read";
import { refusalTexts } from "../../../core/text";
import { emptyMeta, type ItemMeta, parseItemMeta } from "../items/items";

export interface MarketConfig {
  /** Cancelling and claiming work either way. */
  readonly open: boolean;
  readonly feeMin: number;
  readonly feePct: number;
  readonly taxPct: number;
  /** Listings of one character. */
  readonly limit: number;
  /** In hours, and the usual one of them; 0 where the server names none. */
  readonly durations: readonly number[];
  readonly hours: number;
  /** What a server without durations tells. */
  readonly days: number;
  readonly priceMax: number;
  readonly orderLimit: number;
  readonly orderQtyMax: number;
}

/** What listings, orders, the claim box and the history have in common. */
interface Goods {
  readonly code: string;
  readonly name: string;
}

/** Prices are for one piece; times are seconds of the server's clock. */
export interface MarketListing extends Goods {
  readonly id: number;
  /** Pieces left, of so many at first. */
  readonly qty: number;
  readonly first: number;
  readonly sold: number;
  readonly price: number;
  readonly seller: string;
  readonly mine: boolean;
  readonly expires: number;
  readonly meta: ItemMeta | null;
}

export interface BuyOrder extends Goods {
  readonly id: number;
  readonly want: number;
  readonly got: number;
  readonly price: number;
  readonly buyer: string;
  readonly expires: number;
  readonly minLv: number;
  readonly minSlots: number;
  /** The Gil that is still held. */
  readonly deposit: number;
}

/** Gil where it has no code. */
interface ClaimBoxEntry extends Goods {
  readonly id: number;
  readonly qty: number;
  readonly gil: number;
  readonly why: string;
}

export interface MarketLogEntry extends Goods {
  readonly kind: string;
  readonly qty: number;
  /** Below 0 when it was paid. */
  readonly gil: number;
  readonly at: number;
}

export interface MarketState {
  readonly cfg: MarketConfig;
  readonly town: boolean;
  readonly admin: boolean;
  /** One page of what the view finds, and how many there are in the whole market. */
  readonly list: readonly MarketListing[];
  readonly listedAll: number;
  readonly page: number;
  readonly pages: number;
  readonly total: number;
  readonly orders: readonly BuyOrder[];
  readonly ordersAll: number;
  readonly oPage: number;
  readonly oPages: number;
  readonly oTotal: number;
  readonly mine: readonly MarketListing[];
  readonly myOrders: readonly BuyOrder[];
  readonly box: readonly ClaimBoxEntry[];
  readonly log: readonly MarketLogEntry[];
  readonly items: Outside;
  readonly quest: Outside;
}

/** Search text, kind, race, order and page of the listings; then the same of the buy orders. */
// biome-ignore format: listings, orders
export const defaultMarketView = () => ({
  q: "", cat: "", cls: "", sort: "cheap", page: 1,
  oq: "", ocat: "", osort: "best", opage: 1, have: false,
});

export type MarketView = ReturnType<typeof defaultMarketView>;

/** The largest whole number that a request can carry. */
export const largestAmount = 2_147_483_647;

const goods = { code: "", name: "" };

function readMeta(meta: Outside): ItemMeta | null {
  if (typeof meta !== "object" || meta === null) return parseItemMeta(textOr(meta));
  const { att: none, sockets: _, ...plain } = emptyMeta();
  const { att, sockets } = recordOr(meta);
  return { ...shapedLike(plain, meta), att: att ? numbersOr(att) : none, sockets: numbersOr(sockets) };
}

function readListing(record: Outside): MarketListing {
  const shape = { ...goods, id: 0, qty: 0, sold: 0, price: 0, seller: "", mine: false, expires: 0 };
  const listing = shapedLike(shape, record);
  const { first, meta } = recordOr(record);
  return { ...listing, first: numberOr(first, listing.qty + listing.sold), meta: readMeta(meta) };
}

// biome-ignore format: a list of fields
const shapes = {
  order: { ...goods, id: 0, want: 0, got: 0, price: 0, buyer: "", expires: 0, minLv: 0, minSlots: 0, deposit: 0 },
  box:   { ...goods, id: 0, qty: 0, gil: 0, why: "" },
  log:   { ...goods, kind: "", qty: 0, gil: 0, at: 0 },
  cfg:   { open: false, feeMin: 0, feePct: 0, taxPct: 0, limit: 0, hours: 0, days: 0, priceMax: largestAmount, orderLimit: 0, orderQtyMax: 1 },
};

/** Null for a reply without a state. */
export function readMarketState(record: Outside): MarketState | null {
  if (typeof record !== "object" || record === null) return null;
  const { cfg, list, orders, mine, myOrders, box, log, items, quest } = recordOr(record);
  const readOrders = (all: Outside): BuyOrder[] =>
    listOr(all).map((order) => shapedLike(shapes.order, order));
  const [total, oTotal] = [listOr(list).length, listOr(orders).length];
  const counts = { listedAll: 0, page: 1, pages: 1, total, ordersAll: oTotal, oPage: 1, oPages: 1, oTotal };
  return {
    ...shapedLike({ town: true, admin: false, ...counts }, record),
    cfg: { ...shapedLike(shapes.cfg, cfg), durations: numbersOr(recordOr(cfg)["durations"]) },
    list: listOr(list).map(readListing),
    orders: readOrders(orders),
    mine: listOr(mine).map(readListing),
    myOrders: readOrders(myOrders),
    box: listOr(box).map((entry) => shapedLike(shapes.box, entry)),
    log: listOr(log).map((entry) => shapedLike(shapes.log, entry)),
    items,
    quest,
  };
}

/** For a listing or an order of that worth. It never comes back. */
export const marketFee = ({ feeMin, feePct }: MarketConfig, total: number): number =>
  feeMin + Math.floor((total * feePct) / 100);

export const marketTax = ({ taxPct }: MarketConfig, total: number): number =>
  Math.floor((total * taxPct) / 100);

export const meetsOrder = (
  meta: ItemMeta | null,
  { minLv, minSlots }: Pick<BuyOrder, "minLv" | "minSlots">,
): boolean => (meta?.lv ?? 0) >= minLv && Math.abs(meta?.mlv ?? 0) >= minSlots;

// biome-ignore format: a list of codes
export const MarketRefusal = {
  closed: -1, notInTown: -2, listingLimit: -3, unsellable: -4, price: -5, fee: -6, gone: -7, short: -8, own: -9,
  bagFull: -10, staffOnly: -11, orderLimit: -12, noItem: -13, quantity: -14, conditions: -15, quest: -16, hours: -17,
} as const;

const errorText = refusalTexts(MarketRefusal, {
  closed: "ตลาดกลางปิดชั่วคราว",
  notInTown: "ใช้ตลาดกลางได้เฉพาะในเมือง",
  listingLimit: "ลงขายครบจำนวนแล้ว",
  unsellable: "ลงขายไอเทมนี้ไม่ได้ (ล็อก / ผูกไอดี / มีวันหมดอายุ / สวมอยู่)",
  price: "ราคาไม่ถูกต้อง",
  fee: "Gil ไม่พอจ่ายค่าลงขาย",
  gone: "รายการนี้ขายไปแล้วหรือหมดเวลา",
  short: "Gil ไม่พอ",
  own: "ซื้อของตัวเองไม่ได้",
  bagFull: "กระเป๋าเต็ม รับของบางส่วนไม่ได้",
  staffOnly: "เฉพาะทีมงาน",
  orderLimit: "ตั้งรับซื้อครบจำนวนแล้ว",
  noItem: "ไม่มีไอเทมนี้",
  quantity: "จำนวนหรือเงื่อนไขไม่ถูกต้อง",
  conditions: "ไอเทมนี้ไม่ตรงเงื่อนไขของใบรับซื้อ",
  quest: "ของเควส ลงขาย รับซื้อ หรือขายให้ผู้เล่นอื่นไม่ได้",
  hours: "เลือกระยะเวลาขายจากที่มีให้",
});

export const marketErrorText = (code: number): string => errorText(code, "ไม่สำเร็จ");
