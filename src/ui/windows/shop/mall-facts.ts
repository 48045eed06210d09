// All that the item mall's detail panel says about a product.

import { numberOr, ownValue } from "../../../core/read";
import { languageField, type TextKey, translate } from "../../../core/text";
import { StatKeys, StatLabels } from "../../../game/rules/characters/characters";
import { raceLabels, sexOfRace } from "../../../game/rules/characters/races";
import { rankTitle } from "../../../game/rules/characters/rank-titles";
import type { MallOdds, MallRow, MallState } from "../../../game/rules/economy/mall";
import { formatAmount } from "../../../game/rules/economy/rewards";
import type { ItemRecord } from "../../../game/rules/static-data";
import { keys } from "../../../net/codes";
import { makeElement } from "../../kit/elements";
import type { ShopContext, ShopFrame } from "./context";
import { buyerRestrictionText, limitPeriodText, productName, saleEndText } from "./mall-cards";
import { bold, group, type Part, present, span } from "./parts";

// biome-ignore format: a list of words
const itemKindNames: Readonly<Record<string, TextKey>> = {
  w_: "อาวุธ", a_: "ชุด", c_: "หมวก", b_: "รองเท้า", t_: "เครื่องประดับ", p_: "สัตว์เลี้ยง", o_: "พาหนะ", r_: "สูตร",
  s_: "ไอเทมพิเศษ", k_: "ไอเทมพิเศษ", f_: "ไอเทมใช้งาน", d_: "อาหาร", m_: "วัตถุดิบ", n_: "เหรียญ",
};

/**
 * The code's first two characters decide: "w_" is a weapon. For an unlisted prefix, an item with a
 * `cType` counts as usable and the rest are plain items.
 */
const itemKindText = (code: string, item: ItemRecord): string =>
  translate(ownValue(itemKindNames, code.slice(0, 2)) ?? (item.cType ? "ไอเทมใช้งาน" : "ไอเทม"));

/**
 * True for weapons, clothes and hats, the kinds whose code begins with w_, a_ or c_. The same test
 * tells which items may name a race.
 */
const hasSlots = (code: string): boolean => /^[wac]_/.test(code);

/**
 * Gives one line for each condition that the product has, marked by whether the present character
 * meets it.
 */
function requirements(
  { game: { ch }, session }: ShopContext,
  row: MallRow,
  { lv = 0 }: ItemRecord,
): HTMLElement[] {
  const { code } = row;
  // The three characters behind the prefix: "t_fem01" gives "fem". They are compared with a race
  // for gear, and with a sex for trinkets.
  const madeFor = code.slice(2, 5);
  // Undefined when the three characters are no known race, which drops the line below.
  const race = hasSlots(code) && raceLabels[madeFor];
  const isTrinket = code.startsWith("t");
  const rank = numberOr(session.login?.get(keys.money.rank));
  const fitsSex = sexOfRace(ch?.race ?? "") === madeFor;
  // The second value counts only where the first is a text. A negative `lv` asks for a rank: -3
  // needs rank 3 or more. Without a character, level 1 is assumed.
  const needs: readonly (readonly [text: string | false | undefined, isMet: boolean])[] = [
    [lv > 0 && translate("เลเวล {lv} ขึ้นไป", { lv }), (ch?.level ?? 1) >= lv],
    [lv < 0 && translate("ต้องมียศ {rank} ขึ้นไป", { rank: rankTitle(-lv) }), rank >= -lv],
    [race && translate("ใช้ได้เฉพาะ{race}", { race }), ch?.race === madeFor],
    [isTrinket && madeFor === "fem" && translate("เครื่องประดับของตัวละครหญิง"), fitsSex],
    [isTrinket && madeFor === "mal" && translate("เครื่องประดับของตัวละครชาย"), fitsSex],
    [buyerRestrictionText(row), row.mine],
  ];
  // An empty list makes `flatMap` leave the condition out altogether.
  return needs.flatMap(([text, isMet]) =>
    text ? group(isMet ? "ecneed met" : "ecneed bad", text, !isMet && translate(" (ตัวละครนี้ยังใช้ไม่ได้)")) : [],
  );
}

/**
 * The kind decides the form: a raffle is told by its range of levels, Gil by its possible amounts,
 * and the rest as one line for each prize.
 */
function oddsOf(frame: ShopFrame, odds: MallOdds): Part[] {
  if (odds.kind === "raffle")
    return [
      group(
        "",
        translate("ไอเทมจากร้านค้า เลเวล {lo}-{hi} ที่ตัวละครนี้ใช้ได้ 1 ชิ้น (สุ่ม)", { lo: odds.lo, hi: odds.hi }),
      ),
    ];
  if (odds.kind === "gil")
    return [
      group(
        "",
        translate("{amounts} Gil (สุ่ม เท่ากันทุกจำนวน)", { amounts: odds.gil.map(formatAmount).join(" / ") }),
      ),
    ];
  // Chances count hundredths of a percent, so 1250 is shown as 12.50%. The code "gil" stands for
  // money and gets a fixed name in place of an item's.
  return odds.each.map(([code, chance]) =>
    group(
      "ecline",
      frame.icon(code),
      span("", code === "gil" ? "Gil" : frame.item(code).name),
      span("", `${(chance / 100).toFixed(2)}%`),
    ),
  );
}

function rulesList(row: MallRow): HTMLElement {
  const { bound, days, limit, bought, count } = row;
  // With a limit of 5 and 2 bought, the line names both numbers. The wording differs for products
  // sold in sets, because the limit counts sets and not pieces.
  const limits = { n: limit, per: limitPeriodText(row), bought };
  const rules = present([
    bound && translate("ผูกไอดี: ใช้ได้ทุกตัวละครในไอดีนี้ เทรด ขาย ลงตลาด ฝากแผง หรือส่งจดหมายให้ผู้อื่นไม่ได้"),
    days > 0 && translate("ใช้ได้ {d} วันนับจากที่ซื้อ แล้วจะหายไปเอง", { d: days }),
    limit > 0 &&
      translate(
        count > 1 ? "จำกัด {n} ชุด{per} (ซื้อแล้ว {bought})" : "จำกัด {n} ชิ้น{per} (ซื้อแล้ว {bought})",
        limits,
      ),
    saleEndText(row),
    translate("ถ้ากระเป๋าเต็ม ของจะถูกส่งเข้ากล่องจดหมาย"),
  ]);
  // The line about a full bag has no condition, so the list is never empty.
  const list = makeElement("ul", "muted small");
  list.append(...rules.map((rule) => makeElement("li", null, rule)));
  return list;
}

/**
 * Puts the panel together from the item's record, the offer's row and the pet settings of the
 * state.
 */
export function productFacts(frame: ShopFrame, row: MallRow, { pet }: MallState): HTMLElement {
  const { code, odds } = row;
  const item = frame.item(code);
  // A stat that is missing or 0 gets no tag. A gain is given its plus sign here, while a loss
  // brings its own minus.
  const stats = StatKeys.flatMap((key) => {
    const value = item.stats?.[key];
    return value ? span("ectag", `${StatLabels[key]} ${value > 0 ? "+" : ""}${value}`) : [];
  });
  // The two patterns about slots share no letter, so at most one of those notes appears. A pet may
  // have two notes: that it takes no slots, and how it grows. The second needs the numbers in
  // `pet` and is left out without them.
  const notes = present([
    hasSlots(code) &&
      translate(
        "ช่องเสริม 0 ช่อง เพิ่มได้ด้วยสูตร Addslot ที่ช่างตีเหล็ก (หน้า Special) ครั้งละ 1 ช่อง สูงสุด 9 ช่อง ใช้กับของเลเวลไม่เกิน 30 x ระดับสูตร",
      ),
    /^[btp]_/.test(code) && translate("ของชนิดนี้เพิ่มช่องเสริมไม่ได้"),
    code.startsWith("p_") &&
      pet &&
      translate(
        "สัตว์เลี้ยงเริ่มที่ Lv 1 เมื่อนำออกมาจะได้ EXP {clear}% ของ EXP ภารกิจที่ผ่าน เลเวลสูงสุด {max} (ขึ้นกับชนิด) ทุกเลเวลเพิ่ม EXP และ Gil จากภารกิจ {bonus}%",
        { clear: pet.clearPct, max: pet.maxLv, bonus: pet.bonusPct },
      ),
  ]);
  // The description may be empty, and its block is then left out.
  const description = languageField(item, "des");
  return group(
    "ecfacts",
    group(
      "ectop",
      frame.icon(code),
      group("", bold(productName(row)), group("muted small", itemKindText(code, item))),
    ),
    ...requirements(frame.ctx, row, item),
    group("ectags", ...stats),
    ...notes.map((note) => group("muted small", note)),
    description && group("", description),
    odds && group("ecprizes small", bold(translate("เปิดแล้วได้อย่างใดอย่างหนึ่ง")), ...oddsOf(frame, odds)),
    rulesList(row),
  );
}
