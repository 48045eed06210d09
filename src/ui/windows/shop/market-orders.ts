// What other players want to buy, and selling to them out of the bag.
import { serverSeconds } from "../../../core/clock";
import { translate } from "../../../core/text";
import { type BuyOrder, type MarketState, marketTax, meetsOrder } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { formatDurationShort } from "../../../game/rules/format";
import type { BagEntry } from "../../../game/rules/items/items";
import { subs } from "../../../net/codes";
import { gilAfter, type Question } from "./confirm-box";
import {
  drafted,
  handOver,
  type MarketDesk,
  priceEach,
  removeButton,
  takesBusiness,
  whyNot,
} from "./market-desk";
import { kindChips, pager, searchBox, setFilter, sortSelect } from "./market-filters";
import { marketView, recentBuy } from "./market-memory";
import { orderForm } from "./order-form";
import {
  button,
  type Choice,
  disabledIf,
  dropDown,
  emptyNote,
  gilText,
  group,
  muted,
  numberField,
  type Part,
  span,
  tickBox,
  timeLeftNote,
  wholeIn,
} from "./parts";

/** Stands in front of other text. */
export const orderConditionText = ({ minLv: lv, minSlots: slots }: BuyOrder): string =>
  lv || slots ? translate("อัป ≥ {lv} · ช่อง ≥ {slots} · ", { lv, slots }) : "";

/**
 * Works out the sums for the question; the sale request itself names the order, the slot and the
 * count, but no price. For 3 pieces at 1,000 the total is 3,000, and if marketTax gives 150, the
 * player is promised 2,850, which is also what gets added to his Gil in the last row.
 */
function saleQuestion(
  { frame }: MarketDesk,
  order: BuyOrder,
  state: MarketState,
  entry: BagEntry,
  k: number,
): Question {
  const { name, price, buyer } = order;
  const total = k * price;
  const tax = marketTax(state.cfg, total);
  const net = total - tax;
  // 0 stands for no purchase within the hour; it can't exceed the price, so no loss is shown.
  const paid = recentBuy(order.code, state)?.price ?? 0;
  // A piece bought for 1,200 and sold here for 1,000 gives a loss of 200 each, 600 for three. The
  // tax isn't counted in it.
  const loss = {
    name,
    paid: formatAmount(paid),
    price: formatAmount(price),
    loss: formatAmount((paid - price) * k),
  };
  return {
    title: translate("ขาย {name} ของคุณให้ใบรับซื้อ?", { name }),
    ok: translate("ขาย ได้ {net} Gil", { net: formatAmount(net) }),
    no: translate("ไม่ขาย"),
    rows: [
      [
        translate("ไอเทมที่ออกจากกระเป๋า"),
        translate("{name} x{k} (ช่อง {slot})", { name, k, slot: entry.slot + 1 }),
      ],
      [translate("ผู้รับซื้อ"), buyer],
      [translate("ราคารับซื้อต่อชิ้น"), gilText(price)],
      [translate("ราคารวม"), gilText(total)],
      [translate("ภาษี {pct}%", { pct: state.cfg.taxPct }), gilText(tax)],
      [translate("ได้รับ"), gilText(net), "ecgil"],
      gilAfter(translate("Gil หลังขาย"), frame.ctx.game.gil + net),
    ],
    warn: translate("นี่คือการขาย ไม่ใช่การซื้อ"),
    loss:
      paid > price
        ? translate(
            "คุณเพิ่งซื้อ {name} มา {paid} Gil/ชิ้น ใบนี้รับซื้อแค่ {price} Gil/ชิ้น (ขาดทุน {loss} Gil ก่อนหักภาษี)",
            loss,
          )
        : "",
    note: translate(
      "ไอเทมออกจากกระเป๋าทันทีและไปรอผู้รับซื้อที่ช่องรับของของเขา · Gil เข้าตัวคุณ (ถ้า Gil เต็ม ไปรอที่ช่องรับของ)",
    ),
  };
}

/** `fitting` isn't empty. */
function fillControls(
  desk: MarketDesk,
  order: BuyOrder,
  state: MarketState,
  fitting: readonly BagEntry[],
): Part[] {
  const { id, want, got } = order;
  // The order's id keeps the drafts of different rows apart. The beginning "qty " matters too:
  // forgetTyping finds the counts to delete by it.
  const [slotKey, qtyKey] = [`slot ${id}`, `qty ${id}`];
  // Looked up at each use, because the drop-down below changes the draft. A drafted slot that no
  // longer fits gives way to the first entry.
  const chosen = (): BagEntry =>
    fitting.find(({ slot }) => String(slot) === desk.drafts.get(slotKey)) ?? fitting[0];
  // Bounded by the stack and by what the buyer still wants: a stack of 10 against an order for 8
  // that has got 5 allows 3.
  const most = (): number => Math.min(chosen().qty, want - got);
  const field = drafted(desk, numberField(qtyKey, translate("จำนวน"), [1, most()], most()));
  // An entry with meta has a fixed count. The drop-down sets this again, since another slot may
  // hold an entry without meta.
  field.disabled = chosen().meta !== null;
  const choices = fitting.map(
    ({ slot, qty }): Choice => [String(slot), translate("ช่อง {slot} x{qty}", { slot: slot + 1, qty })],
  );
  const select = dropDown(
    slotKey,
    translate("ไอเทมที่ออกจากกระเป๋า"),
    choices,
    String(chosen().slot),
    (slot) => {
      // The draft has to change first, because most() and chosen() read it on the next line. The
      // typed count is dropped, as it was meant for the other stack.
      desk.drafts.set(slotKey, slot).delete(qtyKey);
      Object.assign(field, { max: `${most()}`, value: `${most()}`, disabled: chosen().meta !== null });
    },
  );
  const sell = button("ecbtn", translate("ขายให้"), `fill ${id}`, async () => {
    // Slot and count are taken before the question opens, so what is sent is what the player
    // agreed to, even if the field changes meanwhile.
    const [entry, k] = [chosen(), wholeIn(field, 1, most())];
    if (await desk.confirm(saleQuestion(desk, order, state, entry, k)))
      await handOver(desk, entry, sell, { sub: subs.market.fill, a: id, b: entry.slot, d: k });
  });
  // When the market takes no business the button alone is disabled; slot and count can still be
  // chosen.
  return [select, field, disabledIf(!takesBusiness(state), sell)];
}

function orderControls(desk: MarketDesk, order: BuyOrder, state: MarketState): Part[] {
  const { ch, bag } = desk.frame.ctx.game;
  // Comes before the look into the bag, so the player is never offered a sale to himself.
  if (order.buyer === ch?.name) return [span("muted small ecwhy", translate("ใบของคุณ"))];
  // An empty text means that the entry fits. whyNot is asked first, so an item that can't be
  // traded gives that reason and not the order's conditions.
  const reasonOf = (entry: BagEntry): string =>
    whyNot(entry, ch) || (meetsOrder(entry.meta, order) ? "" : translate("อัปหรือช่องไม่ถึงเงื่อนไขของใบนี้"));
  // Deep copies, since the row and its question hold on to the entries while the player decides,
  // and later changes of the bag must not alter them.
  const candidates = structuredClone(bag.filter(({ code, qty }) => code === order.code && qty > 0));
  const fitting = candidates.filter((entry) => !reasonOf(entry));
  if (fitting.length > 0) return fillControls(desk, order, state, fitting);
  // If no stack fits, the first one's reason speaks for all of them. Without a first there is no
  // such item in the bag.
  const first = candidates.at(0);
  return [
    span(
      "muted small ecwhy",
      first ? translate("ขายไม่ได้: {why}", { why: reasonOf(first) }) : translate("ไม่มีของที่ตรงเงื่อนไข"),
    ),
  ];
}

function orderRow(desk: MarketDesk, order: BuyOrder, state: MarketState): HTMLElement {
  const { id, code, name, want, buyer, price } = order;
  const left = want - order.got;
  const facts = { buyer, left, want, price: formatAmount(price) };
  const extra = translate("ผู้รับซื้อ {buyer} · ต้องการอีก {left} จาก {want} · {price} Gil ต่อชิ้น", facts);
  // Both times are in seconds of the server's clock. The text is made at drawing and stands still
  // until the next draw.
  const time = formatDurationShort(order.expires - serverSeconds());
  const hint = translate("นำใบรับซื้อนี้ออก (มัดจำที่เหลือไปที่ช่องรับของของผู้รับซื้อ)");
  return desk.tip.block(
    { key: id, code, title: translate("รับซื้อ {name} x{left}", { name, left }), extra, className: "ecorder" },
    priceEach(price),
    muted(orderConditionText(order) + buyer + timeLeftNote(time)),
    ...orderControls(desk, order, state),
    state.admin && removeButton(desk, hint, { sub: subs.market.staffRemoveOrder, a: id }),
  );
}

export function mkOrders(desk: MarketDesk, state: MarketState): Part[] {
  const { orders, myOrders, cfg, oPage: page, oPages: pages, oTotal: total } = state;
  const form = orderForm(desk, cfg);
  // The form is built even while folded, so unfolding needs no redraw and keeps what was typed.
  // Whether it is open is kept on the desk, because each draw builds a new form.
  form.hidden = !desk.orderFormOpen;
  const label = translate("+ ตั้งรับซื้อ ({n}/{max})", { n: myOrders.length, max: cfg.orderLimit });
  const unfold = button("ecbtn gold", label, "new order", () => {
    desk.orderFormOpen = !desk.orderFormOpen;
    form.hidden = !desk.orderFormOpen;
  });
  const tools = group(
    "ectools",
    searchBox(desk, "oq"),
    sortSelect(desk, "osort"),
    tickBox(translate(" เฉพาะที่ฉันมีของ"), marketView.have, (on) => setFilter(desk, "have", on)),
    disabledIf(!takesBusiness(state), unfold),
  );
  // The tick box is looked at first, as it may be what empties the list. After that, ordersAll
  // tells a search without a match from a market without orders.
  const nothing = translate(
    marketView.have
      ? "ไม่มีใบรับซื้อที่คุณมีของตรงเงื่อนไข"
      : state.ordersAll
        ? "ไม่พบใบรับซื้อที่ตรงกับการค้นหา"
        : "ยังไม่มีใครตั้งรับซื้อ",
  );
  const note = translate(
    'ใบรับซื้อ = ผู้เล่นอื่นขอซื้อของจากคุณ: กด "ขายให้" แล้วของในกระเป๋าจะถูกขายให้ผู้รับซื้อ (นี่คือการขาย ไม่ใช่การซื้อ) · จะซื้อของ ไปที่แท็บ "ซื้อ"',
  );
  // kindChips may still append its drop-down to tools here, though tools stands earlier in the
  // list; it is the same element, so the drop-down shows in the tool row.
  return [
    tools,
    group("ecsellnote small", note),
    form,
    kindChips(desk, "ocat", tools),
    group(
      "eclist",
      ...orders.map((order) => orderRow(desk, order, state)),
      orders.length === 0 && emptyNote(nothing),
    ),
    pager(desk, "opage", { page, pages, total }),
  ];
}
