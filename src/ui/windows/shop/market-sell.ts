// The bag as the market's selling page shows it: a quantity, a price and the fees for each stack.

import { translate } from "../../../core/text";
import { type MarketState, marketFee, marketTax } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { firstPrice } from "../../../game/rules/economy/shop-prices";
import { pageOfSlot } from "../../../game/rules/items/bag-state";
import { type BagEntry, printBag } from "../../../game/rules/items/items";
import { subs } from "../../../net/codes";
import { isTyping } from "../../kit/key-stack";
import { gilAfter } from "./confirm-box";
import {
  drafted,
  handOver,
  hourButtons,
  hoursText,
  isSendable,
  type MarketDesk,
  takesBusiness,
  whyNot,
} from "./market-desk";
import { hoursOf } from "./market-memory";
import {
  bringIntoView,
  button,
  disabledIf,
  emptyNote,
  gilText,
  group,
  muted,
  numberField,
  type Part,
  present,
  span,
  wholeIn,
} from "./parts";

/**
 * Draws one row for each stack in the bag, with fields for quantity and price, a running summary
 * of the fees and a button that lists the stack. mkSell copies and sorts the bag, and sellRow
 * shows either the reason from whyNot or the controls from sellControls. The summary and the
 * button both take their numbers from amounts, so they can't disagree about the same fields. A
 * listing goes out through handOver only after the player has accepted the dialog.
 */
function sellControls(desk: MarketDesk, entry: BagEntry, state: MarketState): Part[] {
  const { cfg } = state;
  const item = desk.frame.item(entry.code);
  // What has been typed belongs to this very stack, not to whatever comes to lie in its slot.
  const stack = printBag([entry]);
  const qtyField = drafted(
    desk,
    numberField(`qty ${stack}`, translate("จำนวน"), [1, entry.qty], entry.qty),
    summarise,
  );
  const priceField = drafted(
    desk,
    numberField(`price ${stack}`, translate("ราคาต่อชิ้น (Gil)"), [1, cfg.priceMax], firstPrice(item)),
    summarise,
  );
  const summary = muted("");
  // A stack with meta can't be split here. The disabled field still holds its value, so amounts
  // goes on reading it.
  qtyField.disabled = entry.meta !== null;
  priceField.classList.add("wide");

  // Reads the fields afresh at each call. With 10 in the stack, a typed 25 and a price of 300 give
  // k = 10 and total = 3000. Only the tax is taken from net, because the fee is paid at listing.
  function amounts() {
    const [k, price] = [wholeIn(qtyField, 1, entry.qty), wholeIn(priceField, 1)];
    const total = k * price;
    return { k, price, total, fee: marketFee(cfg, total), net: total - marketTax(cfg, total) };
  }

  function summarise(): void {
    const { total, fee, net } = amounts();
    const values = { total: formatAmount(total), fee: formatAmount(fee), net: formatAmount(net) };
    // An empty price counts as 1 in amounts, so the raw text is tested to tell no price from a
    // price of 1.
    summary.textContent = priceField.value
      ? translate("รวม {total} · ค่าลงขาย {fee} · ได้รับ {net} เมื่อขายหมด", values)
      : translate("ตั้งราคาก่อนลงขาย");
    disabledIf(!priceField.value || !takesBusiness(state), list);
  }

  const list = button("ecbtn", translate("ลงขาย"), `list ${entry.slot}`, async () => {
    // Read once before the dialog opens, so what is sent is what the player confirmed, even if the
    // fields change meanwhile.
    const { k, price, total, fee, net } = amounts();
    const hours = hoursOf(cfg, "hours");
    if (!isSendable(desk, total)) return;
    const accepted = await desk.confirm({
      title: translate("ยืนยันการลงขาย"),
      ok: translate("ลงขาย (จ่าย {fee} Gil)", { fee: formatAmount(fee) }),
      rows: [
        [translate("ไอเทม"), `${item.name} x${k}`],
        [translate("ราคาต่อชิ้น"), gilText(price)],
        [translate("ราคารวม"), gilText(total)],
        [translate("ระยะเวลา"), hoursText(hours)],
        [translate("ค่าลงขาย (ไม่คืน)"), gilText(fee), "bad"],
        [translate("ได้รับเมื่อขายหมด (หักภาษี)"), gilText(net), "ecgil"],
        gilAfter(translate("Gil หลังจ่ายค่าลงขาย"), desk.frame.ctx.game.gil - fee),
      ],
      note: translate(
        "ไอเทมออกจากกระเป๋าไปพักไว้ที่ตลาดจนขายได้ ยกเลิก หรือหมดเวลา (หมดเวลาแล้วกลับมาที่ช่องรับของ) · ค่าลงขายไม่คืน",
      ),
    });
    // The price sent is that of one piece, not the total.
    if (accepted)
      await handOver(desk, entry, list, { sub: subs.market.list, a: entry.slot, b: k, d: price, hours });
  });
  // Must run after list is assigned: summarise switches that button on or off, and reading the
  // constant earlier would throw.
  summarise();
  return [qtyField, priceField, summary, list];
}

function sellRow(desk: MarketDesk, entry: BagEntry, state: MarketState): HTMLElement {
  const { frame } = desk;
  const { code, qty, meta, slot } = entry;
  const reason = whyNot(entry, frame.ctx.game.ch);
  const isFocus = slot === desk.focusSlot;
  const className = present(["ecsell", isFocus && "on", reason && "ecno"]).join(" ");
  const parts = reason ? [span("muted small bad", reason)] : sellControls(desk, entry, state);
  const block = desk.tip.block(
    { key: slot, code, meta, title: `${frame.item(code).name} x${qty}`, className },
    ...parts,
  );
  // The scroll waits for the next frame, so it can be asked for before the block is in the page.
  // It is left out while the player types, so that a redraw doesn't move the field away.
  if (isFocus && !isTyping(document.activeElement)) bringIntoView(block);
  return block;
}

export function mkSell(desk: MarketDesk, state: MarketState): Part[] {
  const { bag, bagState } = desk.frame.ctx.game;
  // The deep copy keeps each row's entry as it was when drawn, whatever later happens to the bag.
  const entries = structuredClone(bag.filter(({ qty }) => qty > 0)).sort((a, b) => a.slot - b.slot);
  const pageOf = ({ slot }: BagEntry): number => pageOfSlot(slot) + 1;
  const isPaged = bagState.pages > 1 || entries.some((entry) => pageOf(entry) > 1);
  const rows = entries.flatMap((entry, i) => {
    const page = pageOf(entry);
    // Relies on the order by slot: entries on pages 1, 1 and 3 get headings before the first and
    // the third, and the empty page 2 gets none.
    const beginsPage = isPaged && (i === 0 || pageOf(entries[i - 1]) !== page);
    return [
      beginsPage && group("echead small", translate("กระเป๋าหน้า {page}", { page })),
      sellRow(desk, entry, state),
    ];
  });
  // Each entry yields two items, false standing for a missing heading, so no rows means no
  // entries.
  return [hourButtons(state.cfg, "hours"), ...rows, rows.length === 0 && emptyNote(translate("กระเป๋าว่าง"))];
}
