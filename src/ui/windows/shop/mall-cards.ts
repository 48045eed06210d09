// A product of the item mall as a card, and the words that its detail panel shares with it.

import { serverSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import { englishOn, translate } from "../../../core/text";
import { raceLabels } from "../../../game/rules/characters/races";
import { type MallRow, setsLeft } from "../../../game/rules/economy/mall";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { formatBangkokDay } from "../../../game/rules/format";
import { boxItemPattern } from "../../../game/rules/items/item-catalog";
import type { BoxOdds } from "../../../game/rules/items/prize-odds";
import { makeElement } from "../../kit/elements";
import { chanceText, prizeText } from "../shared/item-lines";
import type { ShopFrame } from "./context";
import { bold, group, jilText, keyed, muted, type Part, present, span } from "./parts";

/**
 * The number of prizes listed before the rest is summed up in one line: a box with 20 shows 16 and
 * says that there are 4 more.
 */
const shownPrizes = 16;

const mallGroups: Readonly<Record<string, string>> = {
  bag: translate("กระเป๋า / คลัง"),
  hero: translate("ตัวละคร"),
  boost: translate("บูสต์"),
  fun: translate("ของสนุก"),
};

/**
 * Used for English. In other cases, and for a period that isn't listed here, `limitPeriodText`
 * falls back to the row's own `perTh`.
 */
const limitPeriods: Readonly<Record<string, string>> = {
  day: translate("ต่อวัน"),
  week: translate("ต่อสัปดาห์"),
  month: translate("ต่อเดือน"),
  ever: translate("ต่อไอดี"),
};

/**
 * A group without a heading here is shown by its key, so that its products still appear.
 */
export const groupHeading = (key: string): string => ownValue(mallGroups, key) ?? key;
export const limitPeriodText = ({ per, perTh }: MallRow): string =>
  (englishOn && ownValue(limitPeriods, per)) || perTh;
export const productName = ({ name, count }: MallRow): string => (count > 1 ? `${name} x${count}` : name);
/**
 * False unless the price has really gone down, so it can be placed among other parts without a
 * check.
 */
export const formerPrice = ({ was, jil }: MallRow): Part =>
  was > jil && makeElement("s", null, formatAmount(was));

/** Empty for a sale without an end. One that ends at midnight has the day before as its last. */
export const saleEndText = ({ until }: MallRow): string =>
  until ? translate("ขายถึง {day}", { day: formatBangkokDay(until - 1) }) : "";

/**
 * Empty when the product is open to everyone, and callers rely on that to leave the line out. An
 * empty list of races joins to an empty string and is dropped in the same way.
 */
export function buyerRestrictionText({ races, sex }: MallRow): string {
  const names = races.map((race) => raceLabels[race] ?? race).join(englishOn ? ", " : " ");
  return present([
    names && translate("เฉพาะ{races}", { races: names }),
    sex === "m" && translate("เฉพาะตัวละครชาย"),
    sex === "f" && translate("เฉพาะตัวละครหญิง"),
  ]).join(" · ");
}

/**
 * Builds a folded list in the order of `rows`. The third value of a row is its chance.
 */
function prizeOddsBlock({ items }: ShopFrame, { rows, n, lv }: BoxOdds): HTMLElement {
  const block = makeElement("details", "ecodds");
  const summary = lv
    ? translate("โอกาสที่จะได้รับ (1 จาก {n} อย่าง)", { n })
    : translate("โอกาสที่จะได้รับ (สุ่ม 1 อย่าง)");
  const lines = rows.slice(0, shownPrizes).map((row) => `${prizeText(items, row)} · ${chanceText(row[2])}`);
  if (rows.length > shownPrizes)
    lines.push(translate("... และอีก {more} อย่าง", { more: rows.length - shownPrizes }));
  block.append(makeElement("summary", null, summary), ...lines.map((line) => group("", line)));
  // On a narrow screen, picking the card would hide what has just been unfolded.
  block.addEventListener("click", (event) => event.stopPropagation());
  return block;
}

/**
 * For a row that isn't open. A start still ahead on the server's clock means that the sale is to
 * come, and otherwise it is over.
 */
const closedText = ({ from }: MallRow): string =>
  from > serverSeconds()
    ? translate("เปิดขาย {day}", { day: formatBangkokDay(from) })
    : translate("หมดเวลาขาย");

export function mallCard(frame: ShopFrame, row: MallRow, pick: () => void): HTMLElement {
  // The badge and the struck-out price both need `was` above `jil`: 100 and 75 give -25%. The same
  // test keeps a `was` of 0 from being divided by.
  const { code, jil, was, limit, tag, days } = row;
  const { prizeOdds } = frame.ctx.game;
  const isBox = boxItemPattern.test(code);
  // Undefined is what sets off the loading, and null doesn't. This card is drawn without odds
  // meanwhile, and `MallPage.render` draws the cards again when they are there.
  if (isBox && prizeOdds === undefined) frame.ctx.loadPrizeOdds();
  // Looks for the code among the own keys alone. A box without odds gets no block, and no error.
  const odds = isBox && ownValue(prizeOdds ?? {}, code);
  const restriction = buyerRestrictionText(row);
  // A product that is closed or not for this character looks off, but can still be picked, so that
  // the player can read why.
  const card = group(
    row.open && row.mine ? "eccard" : "eccard off",
    frame.icon(code),
    bold(productName(row)),
    group("ecprice", formerPrice(row), was > jil && " ", jilText(jil)),
    muted(
      limit
        ? translate("เหลือ {left}/{limit} {per}", { left: setsLeft(row), limit, per: limitPeriodText(row) })
        : translate("ไม่จำกัด"),
    ),
    group(
      "ectags",
      was > jil && span("ectag hot", `-${Math.round(100 - (100 * jil) / was)}%`),
      tag === "new" && span("ectag new", translate("ใหม่")),
      tag === "hot" && span("ectag hot", translate("แนะนำ")),
      row.bound && span("ectag", translate("ผูกไอดี")),
      days > 0 && span("ectag", translate("{d} วัน", { d: days })),
    ),
    odds && prizeOddsBlock(frame, odds),
    restriction && span(row.mine ? "ecwho small" : "ecwho small bad", restriction),
    row.until > 0 && muted(saleEndText(row)),
    !row.open && span("small bad", closedText(row)),
  );
  // Makes the card able to take the focus, which `MallPage.buy` hands to it when the buy button
  // goes off.
  card.tabIndex = 0;
  card.setAttribute("role", "button");
  card.addEventListener("click", pick);
  // The key comes from the row's id and not from the item's code, so two offers of one item stay
  // apart.
  return keyed(card, `card ${row.id}`);
}
