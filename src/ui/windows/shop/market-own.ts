// The player's own side of the market: his listings and orders, his claim box, his history.

import { serverSeconds } from "../../../core/clock";
import { sum } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import { englishOn, type TextKey, translate } from "../../../core/text";
import type {
  BuyOrder,
  MarketListing,
  MarketLogEntry,
  MarketState,
} from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { formatDurationShort } from "../../../game/rules/format";
import { subs } from "../../../net/codes";
import type { MarketRequest } from "../../../net/pending/market-request";
import { gilAfter, type Question } from "./confirm-box";
import { listingRow } from "./market-buy";
import { type MarketDesk, priceEach } from "./market-desk";
import { orderConditionText } from "./market-orders";
import { bold, button, emptyNote, gilText, group, muted, type Part, span } from "./parts";

/**
 * Builds three bodies of the market page out of the last state: the player's listings and orders,
 * what waits to be collected, and his past deals. The state is read here and not changed; buttons
 * hand a request to desk.mkDo, and the page is drawn again from the state in the answer. A
 * cancellation passes through cancelButton and the desk's question first, while a claim is sent at
 * once. The table below gives the log its words by the kind of entry.
 */
const marketLogTexts: Readonly<Record<string, TextKey>> = {
  listed: "ลงขาย {item}",
  sold: "ขายได้ {item}",
  bought: "ซื้อ {item}",
  cancelled: "ยกเลิก {item}",
  expired: "หมดเวลา {item}",
  removed: "ถูกนำออกโดยทีมงาน {item}",
  ordered: "ตั้งรับซื้อ {item}",
  sold_order: "ขายให้ใบรับซื้อ {item}",
  order_got: "ได้ของจากใบรับซื้อ {item}",
  order_cancel: "ยกเลิกใบรับซื้อ {item}",
  order_removed: "ใบรับซื้อถูกนำออก {item}",
  order_expired: "ใบรับซื้อหมดเวลา {item}",
};

/** Asks first, and sends only when the player stays with it. */
function cancelButton(desk: MarketDesk, request: MarketRequest, question: () => Question): HTMLElement {
  // question is called at the press and not at drawing, so an amount such as the Gil after a
  // refund starts from what the player has at that moment. The id in request.a also tells the
  // buttons of different rows apart.
  return button("ecbtn ghost", translate("ยกเลิก"), `cancel ${request.a}`, async (self) => {
    // Standing after the spread, this label for declining replaces one that the question may
    // bring.
    if (await desk.confirm({ ...question(), no: translate("ไม่ยกเลิก") })) await desk.mkDo(self, request);
  });
}

function ownListing(desk: MarketDesk, listing: MarketListing, state: MarketState): HTMLElement {
  const { id, name, qty, price, sold } = listing;
  // The request names the listing by its id alone. The quantities in the question are those of the
  // drawn state, and another player may have bought some since.
  const cancel = cancelButton(desk, { sub: subs.market.cancel, a: id }, () => ({
    title: translate("ยกเลิกการขาย"),
    ok: translate("ยกเลิกการขาย"),
    rows: [
      [translate("ไอเทม"), `${name} x${qty}`],
      [translate("ราคาต่อชิ้น"), gilText(price)],
      [translate("ขายไปแล้ว"), translate("{sold} ชิ้น", { sold })],
    ],
    note: translate("ไอเทมที่เหลือกลับเข้ากระเป๋า (หรือช่องรับของเมื่อกระเป๋าเต็ม) · ค่าลงขายไม่คืน"),
  }));
  return listingRow(desk, listing, state, [cancel]);
}

function ownOrder(desk: MarketDesk, order: BuyOrder): HTMLElement {
  // The deposit is shown as the state gives it, not worked out from the price and the pieces still
  // wanted, so the row and the question name the same refund.
  const { id, code, name, got, want, price, deposit } = order;
  const cancel = cancelButton(desk, { sub: subs.market.cancelOrder, a: id }, () => ({
    title: translate("ยกเลิกใบรับซื้อ"),
    ok: translate("ยกเลิก คืน {gil} Gil", { gil: formatAmount(deposit) }),
    rows: [
      [translate("ไอเทม"), `${name} ${got}/${want}`],
      [translate("ราคาต่อชิ้น"), gilText(price)],
      [translate("คืนมัดจำ"), gilText(deposit), "ecgil"],
      gilAfter(translate("Gil หลังได้คืน"), desk.frame.ctx.game.gil + deposit),
    ],
    note: translate(
      "มัดจำที่เหลือกลับเข้าตัว (ถ้า Gil เต็ม ไปรอที่ช่องรับของ) · ค่าธรรมเนียมไม่คืน · ของที่รับซื้อได้แล้วอยู่ที่ช่องรับของ",
    ),
  }));
  // cond is either empty or ends in its own separator, which is why the text below puts nothing
  // between it and the deposit.
  const left = {
    cond: orderConditionText(order),
    deposit: formatAmount(deposit),
    time: formatDurationShort(order.expires - serverSeconds()),
  };
  return group(
    "ecrow",
    desk.frame.icon(code),
    bold(translate("รับซื้อ {name} {got}/{want}", { name, got, want })),
    priceEach(price),
    muted(translate("{cond}มัดจำเหลือ {deposit} · เหลือ {time}", left)),
    cancel,
  );
}

export function mkMine(desk: MarketDesk, state: MarketState): Part[] {
  const { mine, myOrders, cfg } = state;
  // The same sum stands on the sub-tab, so this note appears when the count there is 0. With
  // listings but no orders, the heading of the orders is left out.
  if (mine.length + myOrders.length === 0) return [emptyNote(translate("ยังไม่ได้ลงขายหรือตั้งรับซื้ออะไร"))];
  return [
    ...mine.map((listing) => ownListing(desk, listing, state)),
    myOrders.length > 0 &&
      group(
        "echead small",
        translate("ใบรับซื้อของฉัน ({n}/{max})", { n: myOrders.length, max: cfg.orderLimit }),
      ),
    ...myOrders.map((order) => ownOrder(desk, order)),
  ];
}

export function mkBox(desk: MarketDesk, { box }: MarketState): Part[] {
  if (box.length === 0)
    return [emptyNote(translate("ช่องรับของว่าง: เงินที่ขายได้ ของที่หมดเวลาขาย และของที่ยกเลิกตอนกระเป๋าเต็มจะมารอที่นี่"))];
  // An id of 0 claims everything in the box, as the button at the top does; the rows send their
  // own id.
  const claim = (className: string, label: string, id: number): HTMLElement =>
    button(className, label, `claim ${id}`, (self) => desk.mkDo(self, { sub: subs.market.claim, a: id }));
  // An entry with a code is an item, one without is money. Entries of 500 and 300 Gil and one item
  // make a total of 800 and a count of 1.
  const total = sum(box.map(({ code, gil }) => (code ? 0 : gil)));
  const count = box.filter(({ code }) => code).length;
  const gil = total ? `+${gilText(total)}` : "";
  const items = count ? translate("ของ {count} รายการ", { count }) : "";
  // The separator appears if there is both money and an item; with one of them, the other text is
  // empty and leaves no stray dot.
  const waiting = translate("รอรับ {gil}{sep}{items}", { gil, sep: gil && items ? " · " : "", items });
  return [
    group("echead", bold(waiting, "ecgil"), claim("ecbtn gold", translate("รับทั้งหมด"), 0)),
    ...box.map(({ id, code, name, qty, gil: amount, why }) =>
      group(
        "ecrow",
        ...(code
          ? [desk.frame.icon(code), bold(`${name} x${qty}`)]
          : [span("gccoin gil", "G"), bold(`+${gilText(amount)}`, "ecgil")]),
        muted(why),
        claim("ecbtn", translate("รับ"), id),
      ),
    ),
  ];
}

function logRow({ frame }: MarketDesk, { kind, code, name, qty, gil, at }: MarketLogEntry): HTMLElement {
  const item = `${name} x${qty}`;
  // A kind that the table lacks gives no text, and the row then shows the kind itself in front of
  // the item, so the entry isn't lost.
  const text = ownValue(marketLogTexts, kind);
  const locale = englishOn ? "en-GB" : "th-TH";
  // The log counts in seconds, Date in milliseconds.
  const moment = new Date(at * 1000);
  const time = moment.toLocaleTimeString(locale, { hour: "2-digit", minute: "2-digit" });
  // Gil gained gets a plus and the colour of money, Gil spent is muted with the sign it has, and 0
  // leaves the place empty.
  return group(
    "ecrow eclog",
    frame.icon(code),
    bold(text ? translate(text, { item }) : `${kind} ${item}`),
    gil > 0 ? span("ecgil", `+${gilText(gil)}`) : muted(gil ? gilText(gil) : ""),
    muted(`${moment.toLocaleDateString(locale)} ${time}`),
  );
}

/**
 * The rows keep the order in which the state lists them; nothing is sorted here.
 */
export const mkLog = (desk: MarketDesk, { log }: MarketState): Part[] =>
  log.length > 0 ? log.map((entry) => logRow(desk, entry)) : [emptyNote(translate("ยังไม่มีประวัติการซื้อขาย"))];
