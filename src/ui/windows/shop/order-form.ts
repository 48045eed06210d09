// The form for a new buy order.
import { translate } from "../../../core/text";
import { mostSlots } from "../../../game/rules/economy/crafting";
import { largestAmount, type MarketConfig, marketFee } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { isEquipmentCode, isQuestItem, itemName } from "../../../game/rules/items/item-traits";
import { subs } from "../../../net/codes";
import { touchFirst } from "../../account/fields";
import { gilAfter } from "./confirm-box";
import type { ShopFrame } from "./context";
import { drafted, hourButtons, hoursText, isSendable, type MarketDesk, shopPrice } from "./market-desk";
import { searchField } from "./market-filters";
import { hoursOf } from "./market-memory";
import { bold, bringIntoView, button, gilText, group, muted, numberField, wholeIn } from "./parts";

/**
 * Builds the form for a buy order: a search that offers items, the fields for the order, a running
 * summary and the button that places it. Typing in the search leads through findItems to showHits,
 * and pressing a hit leads through pick to showPicked and refresh. The picked code is kept in the
 * desk's drafts rather than in the form, so a form built anew finds it again. placeOrder reads the
 * same fields as the summary, asks for confirmation and then sends the order.
 */
const shortestSearch = 2;
const mostHits = 8;
/** The draft that holds the picked item's code. */
const picked = "order code";

/**
 * The typed text is trimmed and put in lower case, so " Po " searches for "po". A code must match
 * in full, a name only in part. Quest items are left out before the cut to eight, so they take no
 * place among the hits.
 */
function findItems({ items }: ShopFrame, typed: string): string[] {
  const text = typed.trim().toLowerCase();
  if (text.length < shortestSearch) return [];
  const isHit = (code: string): boolean =>
    code === text || itemName(items, code).toLowerCase().includes(text);
  return Object.keys(items)
    .filter((code) => !isQuestItem(code) && isHit(code))
    .slice(0, mostHits);
}

export function orderForm(desk: MarketDesk, cfg: MarketConfig): HTMLElement {
  const { frame, drafts } = desk;
  // The least value is also the starting one: quantity and price begin at 1, the two conditions at
  // 0.
  const field = (key: string, title: string, least: number, most: number): HTMLInputElement =>
    drafted(desk, numberField(`order ${key}`, title, [least, most], least), refresh);
  const search = drafted(desk, searchField("order search", translate("พิมพ์ชื่อไอเทมที่ต้องการรับซื้อ")), showHits);
  const qtyField = field("qty", translate("จำนวน"), 1, cfg.orderQtyMax);
  const priceField = field("price", translate("ราคาต่อชิ้น (Gil)"), 1, cfg.priceMax);
  const lvField = field("lv", translate("อัปอย่างน้อย (ช่องที่เติมแล้ว)"), 0, mostSlots);
  const slotsField = field("slots", translate("จำนวนช่องอย่างน้อย"), 0, mostSlots);
  const hits = group("ecorderhits");
  const pickArea = group("ecorderpick");
  const conditions = group(
    "ecorderrow",
    muted(translate("อัปอย่างน้อย")),
    lvField,
    muted(translate("ช่องอย่างน้อย")),
    slotsField,
  );
  const summary = muted("");
  const place = button("ecbtn gold", translate("ตั้งรับซื้อ"), "order", placeOrder);
  priceField.classList.add("wide");

  // The deposit is the full price of the order, and the fee comes on top: 5 pieces at 200 make a
  // deposit of 1000.
  function amounts() {
    const [k, price] = [wholeIn(qtyField, 1, cfg.orderQtyMax), wholeIn(priceField, 1)];
    return { k, price, deposit: k * price, fee: marketFee(cfg, k * price) };
  }

  // Shows the conditions only for equipment. Hiding them leaves their values in place, which is
  // why pick sets them to 0 for other items.
  function refresh(): void {
    const code = drafts.get(picked);
    const { deposit, fee } = amounts();
    const values = {
      deposit: formatAmount(deposit),
      fee: formatAmount(fee),
      total: formatAmount(deposit + fee),
    };
    summary.textContent = translate(
      "มัดจำ {deposit} + ค่าธรรมเนียม {fee} (ไม่คืน) = {total} Gil · มัดจำที่เหลือคืนเมื่อยกเลิกหรือหมดเวลา",
      values,
    );
    conditions.hidden = !code || !isEquipmentCode(code);
  }

  // With nothing picked the area stays as it is, but the summary is still worked out.
  function showPicked(): void {
    const code = drafts.get(picked);
    if (code) pickArea.replaceChildren(frame.icon(code), bold(frame.item(code).name));
    refresh();
  }

  function showHits(): void {
    const found = findItems(frame, search.value).map((code) => {
      const hit = button("ecorderhit ghost", "", `hit ${code}`, () => pick(code));
      hit.append(frame.icon(code), frame.item(code).name);
      return hit;
    });
    hits.replaceChildren(...found);
  }

  // Setting a value from code fires no input event, so the draft has to be written here as well.
  // Otherwise it would still hold the old text.
  function put(target: HTMLInputElement, value: number | string): void {
    target.value = String(value);
    drafts.set(target.dataset["key"] ?? "", target.value);
  }

  function pick(code: string): void {
    drafts.set(picked, code).delete("order search");
    hits.replaceChildren();
    // The suggested price must be in its field before showPicked runs, because the summary is
    // worked out from the fields.
    put(priceField, shopPrice(frame.item(code)));
    // placeOrder reads these fields even when they are hidden, so conditions set for an earlier
    // piece of equipment would go along with the new item.
    if (!isEquipmentCode(code)) for (const least of [lvField, slotsField]) put(least, 0);
    showPicked();
    // The pressed hit is gone, and the keyboard goes on from here.
    if (!touchFirst()) qtyField.focus({ preventScroll: true });
    bringIntoView(place);
  }

  async function placeOrder(): Promise<void> {
    const code = drafts.get(picked);
    if (!code) return frame.say(translate("เลือกไอเทมก่อน"), true);
    // Taken before the dialog, so the order sent matches the rows shown there.
    const { k, price, deposit, fee } = amounts();
    const [lv, slots] = [wholeIn(lvField, 0, largestAmount), wholeIn(slotsField, 0, largestAmount)];
    const hours = hoursOf(cfg, "ohours");
    if (!isSendable(desk, deposit)) return;
    // Zero in both fields means no condition and adds nothing to the item's row. If only one is
    // set, both are shown: 3 and 0 read as at least 3 and at least 0.
    const condition = lv || slots ? translate(" (อัป ≥ {lv} · ช่อง ≥ {slots})", { lv, slots }) : "";
    // The last row takes off deposit and fee together: 10,000 Gil less a deposit of 1000 and a fee
    // of 50 leaves 8950.
    const accepted = await desk.confirm({
      title: translate("ยืนยันการตั้งรับซื้อ"),
      ok: translate("ตั้งรับซื้อ จ่าย {gil} Gil", { gil: formatAmount(deposit + fee) }),
      rows: [
        [translate("ไอเทม"), `${frame.item(code).name} x${k}${condition}`],
        [translate("ราคาต่อชิ้น"), gilText(price)],
        [translate("มัดจำ"), gilText(deposit)],
        [translate("ค่าธรรมเนียม (ไม่คืน)"), gilText(fee), "bad"],
        [translate("ระยะเวลา"), hoursText(hours)],
        gilAfter(translate("Gil หลังตั้ง"), frame.ctx.game.gil - deposit - fee),
      ],
      note: translate(
        "มัดจำถูกพักไว้ที่ตลาด ของที่มีคนขายให้ไปรอที่ช่องรับของ · ยกเลิกหรือหมดเวลา คืนมัดจำส่วนที่เหลือ (ค่าธรรมเนียมไม่คืน)",
      ),
    });
    if (!accepted) return;
    await desk.mkDo(place, { sub: subs.market.order, a: k, b: price, d: lv, code, slots, hours });
    // The form stays in place after an order, so its button is switched on again for the next one.
    place.disabled = false;
  }

  // Fills the new form from what its fields and the drafts hold. Both calls come after the
  // constants above, which they use.
  showHits();
  showPicked();
  return group(
    "ecorderform",
    search,
    hits,
    pickArea,
    group("ecorderrow", muted(translate("จำนวน")), qtyField, muted(translate("ราคา/ชิ้น")), priceField),
    conditions,
    hourButtons(cfg, "ohours"),
    summary,
    place,
  );
}
