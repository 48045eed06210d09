// How many sets of a product are wanted, what they cost, and the question before they are bought.

import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import { type MallRow, setsLeft } from "../../../game/rules/economy/mall";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { readPendingMallBuy } from "../../../net/pending/mall-purchase";
import type { Question } from "./confirm-box";
import type { ShopFrame } from "./context";
import { formerPrice } from "./mall-cards";
import { bold, button, group, jilText, numberField, present, span, wholeIn } from "./parts";
import type { TopUp } from "./top-up";

interface BuyBoxOptions {
  readonly row: MallRow;
  /**
   * The balance when the box was built. `refresh` compares prices with this copy, so a new balance
   * needs a new box.
   */
  readonly jil: number;
  /**
   * Null where there is no way to top up. A purchase that costs too much then turns the button
   * off.
   */
  readonly topUp: TopUp | null;
  /** Kept by the page across redraws. */
  readonly wanted: { qty: number };
  /**
   * Takes a number of sets, not of pieces.
   */
  onBuy(sets: number): void;
}

/** Empty while nothing but the price can stand in the way. */
function hindrance(row: MallRow): string {
  // The first reason that applies is the one shown, so a product that is both bought up and out of
  // its sale period is called bought up.
  if (setsLeft(row) === 0) return translate("ซื้อครบแล้ว");
  if (!row.open) return translate("ไม่อยู่ในช่วงขาย");
  if (!row.mine) return translate("ตัวละครนี้ซื้อไม่ได้");
  return readPendingMallBuy() ? translate("รอคำตอบการซื้อก่อนหน้า...") : "";
}

export function buyBox({ row, jil, topUp, wanted, onBuy }: BuyBoxOptions): HTMLElement {
  // With `row.max` 10 and 3 sets left, this is 3. With none left it is still 1, which keeps the
  // range from 1 to `most` valid, and `hindrance` keeps the button off.
  const most = Math.max(1, Math.min(row.max, setsLeft(row)));
  const field = numberField("sets", translate("จำนวน"), [1, most], wanted.qty);
  // Both steps start from `wanted.qty` and not from the field's text, which may be empty while the
  // player types.
  const less = button("ecstep", "-", "less", () => refresh(wanted.qty - 1));
  const more = button("ecstep", "+", "more", () => refresh(wanted.qty + 1));
  const total = bold("");
  // One button has two jobs. The "short" class that `refresh` sets last decides at the press
  // whether it leads to the top-up or to the purchase.
  const buy = button("ecbtn gold ecbuy", "", "buy", () =>
    buy.classList.contains("short") ? topUp?.go() : onBuy(wanted.qty),
  );

  function refresh(qty: number): void {
    // Writing into the page's own object is what lets the number outlive this box.
    wanted.qty = clamp(qty, 1, most);
    const price = row.jil * wanted.qty;
    const short = formatAmount(price - jil);
    const barred = hindrance(row);
    // At 50 Jil a set, 3 sets cost 150. With a balance of 120 that is 30 short. Another hindrance
    // goes first, since topping up wouldn't remove it.
    const isShort = !barred && price > jil;
    field.value = String(wanted.qty);
    less.disabled = wanted.qty <= 1;
    more.disabled = wanted.qty >= most;
    total.textContent = jilText(price);
    total.classList.toggle("bad", price > jil);
    buy.classList.toggle("short", isShort);
    // A lack of Jil alone leaves the button on if there is a top-up to lead to.
    buy.disabled = barred !== "" || (isShort && !topUp);
    if (!isShort) buy.textContent = barred || translate("ซื้อ {total} Jil", { total: formatAmount(price) });
    else if (topUp) buy.textContent = translate("Jil ไม่พอ (ขาด {short}) - {how}", { short, how: topUp.how });
    else buy.textContent = translate("Jil ไม่พอ (ขาด {short})", { short });
  }

  // An emptied field is left alone while typing. Without this check the number would jump back
  // before the player could enter another. The "change" event settles what is left when the entry
  // ends.
  field.addEventListener("input", () => field.value && refresh(wholeIn(field, 1)));
  field.addEventListener("change", () => refresh(wholeIn(field, 1)));
  // Fills in the texts, and brings a number kept from an earlier drawing back into the present
  // range.
  refresh(wanted.qty);
  return group(
    "ecbuybox",
    group(
      "ecline",
      span("", translate(row.count > 1 ? "Jil ต่อชุด" : "Jil ต่อชิ้น")),
      bold(formatAmount(row.jil)),
      formerPrice(row),
    ),
    group("ecline", span("", translate("จำนวน")), less, field, more),
    group("ecline", span("", translate("รวม")), total),
    buy,
  );
}

export function purchaseQuestion(frame: ShopFrame, row: MallRow, n: number, jil: number): Question {
  const { name, count, bound, days } = row;
  // May be negative. The row is then marked as bad and the question is barred.
  const after = jil - row.jil * n;
  // For 3 sets of 5 pieces the heading says x15 and adds the 3 sets. With single pieces, or one
  // set, the two numbers would say the same.
  const sets = n > 1 && count > 1 ? translate(" ({n} ชุด)", { n }) : "";
  return {
    title: translate("ยืนยันการซื้อ"),
    lead: group("ectop", frame.icon(row.code), bold(`${name} x${formatAmount(count * n)}${sets}`)),
    rows: [
      [translate("ราคารวม"), jilText(row.jil * n), "ecgil"],
      [translate("Jil ตอนนี้"), formatAmount(jil)],
      [translate("Jil หลังซื้อ"), formatAmount(after), after < 0 ? "bad" : ""],
    ],
    note: present([
      translate(bound ? "ไอเทมผูกไอดี ถ้ากระเป๋าเต็มจะส่งเข้ากล่องจดหมาย" : "ถ้ากระเป๋าเต็มจะส่งเข้ากล่องจดหมาย"),
      days > 0 && translate("ใช้ได้ {d} วันนับจากตอนนี้ แล้วหายไปเอง", { d: days }),
    ]).join("\n"),
    ok: translate("ยืนยันซื้อ"),
    no: translate("ยกเลิก"),
    barred: after < 0,
  };
}
