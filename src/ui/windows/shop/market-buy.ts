// The market's listings, and buying from them.
import { serverSeconds } from "../../../core/clock";
import { translate } from "../../../core/text";
import type { MarketListing, MarketState } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { formatDurationShort } from "../../../game/rules/format";
import { subs } from "../../../net/codes";
import { gilAfter } from "./confirm-box";
import { drafted, type MarketDesk, priceEach, removeButton, takesBusiness } from "./market-desk";
import { kindChips, pager, raceSelect, searchBox, sortSelect } from "./market-filters";
import {
  button,
  emptyNote,
  gilText,
  group,
  muted,
  numberField,
  type Part,
  present,
  span,
  timeLeftNote,
  wholeIn,
} from "./parts";

/** The controls stand at the end of the row. */
export function listingRow(
  desk: MarketDesk,
  listing: MarketListing,
  { admin }: MarketState,
  controls: readonly Part[],
  tag?: Part,
): HTMLElement {
  const { id, code, name, meta, qty, first, sold, price, seller, mine } = listing;
  // Worked out from the server's clock at the drawing. It doesn't count down by itself, so it is
  // as old as the row.
  const time = formatDurationShort(listing.expires - serverSeconds());
  // Added once something has been sold: 3 left of 10 names both numbers, and an untouched listing
  // names one.
  const of = sold ? translate(" จาก {first}", { first }) : "";
  // These fill the panel's last line, which repeats the facts of the row in full words.
  const facts = { seller, price: formatAmount(price), qty, of, time };
  const extra = translate(
    "ผู้ขาย {seller} · ราคา {price} Gil ต่อชิ้น · คงเหลือ {qty}{of} · เหลือเวลา {time}",
    facts,
  );
  const notes = [
    seller,
    mine && translate(" (ของคุณ)"),
    timeLeftNote(time),
    sold > 0 && translate(" · คงเหลือ {qty}/{first}", { qty, first }),
  ];
  const hint = translate("นำรายการนี้ออกจากตลาด (ของกลับไปที่ช่องรับของของผู้ขาย)");
  // The listing's id is the row's key. The staff's button comes last, behind the controls of the
  // caller.
  return desk.tip.block(
    { key: id, code, meta, title: `${name} x${qty}`, tag, extra, className: mine ? "ecown" : "" },
    priceEach(price),
    muted(present(notes).join("")),
    ...controls,
    admin && removeButton(desk, hint, { sub: subs.market.staffRemove, a: id }),
  );
}

function buyControls(
  desk: MarketDesk,
  { id, name, qty, price, seller, mine }: MarketListing,
  state: MarketState,
): Part[] {
  const { game } = desk.frame.ctx;
  // `drafted` puts back what was typed before a redraw. `refresh` is defined further down, which
  // works because function declarations are hoisted, and it isn't run before an input event.
  const field = drafted(desk, numberField(`qty ${id}`, translate("จำนวน"), [1, qty], qty), refresh);
  // A player's own listing keeps its row, but takes no number.
  field.disabled = mine;
  const buy = button("ecbtn", "", `buy ${id}`, async () => {
    // Read once at the press and used for both the question and the request, so the player gets
    // the number that was agreed to even if the field changes meanwhile. 4 pieces at 250 make a
    // total of 1,000 Gil.
    const k = wholeIn(field, 1, qty);
    const total = k * price;
    const accepted = await desk.confirm({
      title: translate("ยืนยันการซื้อ"),
      ok: translate("ซื้อ {total} Gil", { total: formatAmount(total) }),
      rows: [
        [translate("ไอเทม"), `${name} x${k}`],
        [translate("ผู้ขาย"), seller],
        [translate("ราคาต่อชิ้น"), gilText(price)],
        [translate("ราคารวม"), gilText(total), "ecgil"],
        gilAfter(translate("Gil หลังซื้อ"), game.gil - total),
      ],
      note: translate("ไอเทมเข้ากระเป๋าทันที (ถ้ากระเป๋าเต็ม ส่งทางจดหมาย)"),
    });
    // A refused question sends nothing. The request carries the listing and the number, but not
    // the total.
    if (accepted) await desk.mkDo(buy, { sub: subs.market.buy, a: id, b: k });
  });

  function refresh(): void {
    // Follows the field as it is typed and the Gil of the moment, so the button answers to a
    // change of either.
    const total = wholeIn(field, 1, qty) * price;
    const isShort = total > game.gil;
    buy.textContent = translate(mine ? "ของที่คุณลงขาย" : isShort ? "Gil ไม่พอ" : "ซื้อ");
    // Three things turn the button off: an own listing, too little Gil, and a market that does no
    // business now. The last has no label of its own, so the button still says "buy".
    buy.disabled = mine || isShort || !takesBusiness(state);
    if (mine) buy.title = translate('ซื้อของที่ตัวเองลงขายไม่ได้ ยกเลิกได้ที่ "ของที่ลงขาย"');
    else buy.title = isShort ? translate("ต้องใช้ {gil} Gil", { gil: formatAmount(total) }) : "";
  }

  // Lets a change of Gil update the button in place, without a redraw of the row.
  desk.onGil.push(refresh);
  return [field, buy];
}

/**
 * Gives the parts from top to bottom: tools, kinds, rows and pager. Each row gets its own
 * controls, bound to its listing.
 */
export function mkBuy(desk: MarketDesk, state: MarketState): Part[] {
  const tools = group("ectools", searchBox(desk, "q"), sortSelect(desk, "sort"), raceSelect(desk));
  const rows = state.list.map((listing) =>
    listingRow(
      desk,
      listing,
      state,
      buyControls(desk, listing, state),
      listing.mine && span("ectag", translate("ของคุณ")),
    ),
  );
  // An empty page has two reasons, told apart by `listedAll`: either nothing fits the search, or
  // nothing is for sale at all.
  const nothing =
    rows.length === 0 && emptyNote(translate(state.listedAll ? "ไม่พบรายการที่ตรงกับการค้นหา" : "ไม่มีของที่ลงขาย"));
  // `tools` is placed here and also handed to `kindChips`, so both work with the same element.
  return [
    tools,
    kindChips(desk, "cat", tools),
    group("eclist", ...rows, nothing),
    pager(desk, "page", state),
  ];
}
