// The skin of the shop window.
import {
  shopPlaces as at,
  shopMoney,
  shopRowStep,
  shopRows,
  statSteps,
} from "../../../src/ui/windows/npc/shop/geometry";
import { box, flat, form, stroke } from "../pictures/draw";
import { board, ribbon, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import {
  background,
  bed,
  caption,
  captionButton,
  card,
  cellBed,
  cellBeds,
  chatBed,
  closeBed,
  closeHover,
  heading,
  moneyBeds,
  pageArrow,
  panel,
  rowBeds,
  rowMark,
  statBeds,
  stepper,
} from "../pictures/keeper-skin";
import { sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/** A striped awning over the goods. */
const awning = (x: number, y: number, w: number, stripes: number): string =>
  Array.from({ length: stripes }, (_, i) => {
    // The stripes share the width evenly, so any count fills it. With a width of 434 and 12
    // stripes each is about 36.2 wide, and its lower edge is an arc 13 deep. Even stripes are
    // Brick, so the first is Brick and the twelfth Cream.
    const each = w / stripes;
    return form(
      `M${x + i * each} ${y}h${each}v16a${each / 2} 13 0 0 1 ${-each} 0Z`,
      i % 2 ? "Cream" : "Brick",
      { line: 2 },
    );
  }).join("");

/**
 * The box reaches one unit above and below the given place. The text's baseline is a fixed 12.5
 * below the top and does not follow h, so a much taller button would need another offset.
 */
const smallButton = ([x, y, w, h]: readonly number[], text: string): string =>
  form(box(x, y - 1, w, h + 2, 6), "Sand", { line: 1.6 }) +
  caption(text, x + w / 2, y + 12.5, { size: 12, tone: "Ink", anchor: "middle" });

/**
 * Places come from the geometry of the real window, so the painted beds follow the controls when
 * those move. The column heads use the same anchors as their columns: Item from the left edge, Lv
 * round the middle, Price up to the right edge. The plain numbers, such as those of the card and
 * the total, have to be moved by hand.
 */
const window = background(
  "shop/window",
  at.background,
  panel(150, 1038),
  awning(166, 66, 434, 12),
  heading(244, 226, "Shop"),
  closeBed(at.close),
  caption("useable", at.usableOnly[0] + 27, at.usableOnly[1] + 17),
  caption("Item", at.rowName[0], 122),
  caption("Lv", at.rowLevel[0] + at.rowLevel[2] / 2, 122, { anchor: "middle" }),
  caption("Price", at.rowPrice[0] + at.rowPrice[2], 122, { anchor: "end" }),
  rowBeds(at.row, shopRows, shopRowStep),
  pageArrow(at.pageBack, false),
  pageArrow(at.pageNext, true),
  stroke("M609 76V846", "Sand", 3),
  moneyBeds(shopMoney),
  card([640, 76, 356, 398]),
  stroke("M670 128H966", "Sand", 2.5),
  statBeds(at.stat, statSteps[0]),
  cellBed(at.icon),
  bed([768, 356, 45, 38]),
  stepper(at.more, true),
  stepper(at.fewer, false),
  bed([846, 356, 118, 38]),
  caption("Total", 905, 348, { size: 14, anchor: "middle" }),
  smallButton(at.least, "Min"),
  smallButton(at.most, "Max"),
  cellBeds(at.bag),
  chatBed(at.chat),
);

/**
 * The highlight and the cover for a rank that is too low share the size of a row, so both lie
 * exactly over one.
 */
const [, , rowWidth, rowHeight] = at.row;

/**
 * The cover is half clear, so the goods under it can still be read; the lock is drawn on top at
 * full strength.
 */
const pictures: readonly Picture[] = [
  window,
  closeHover("shop"),
  ["shop/button_shop_h", rowWidth, 50, rowMark(rowWidth, 50, false)],
  ["shop/shophighlight", rowWidth, rowHeight, rowMark(rowWidth, rowHeight, true)],
  [
    "shop/ranktoolow",
    rowWidth,
    rowHeight,
    flat(box(0, 1, rowWidth, rowHeight - 2, 10), "Stone", 0.5) + sign("lock", 40, 22, 26),
  ],
  ...captionButton("shop/button_sell", at.sell, "Sell"),
  ...captionButton("shop/button_buy", at.buy, "Buy", "Leaf"),
  ["shop/rankshop_head", 181, 51, board(0, 0, 181, 51) + ribbon(0, 4, 181, 44, "Rank", { tone: "Plum" })],
  [
    "shop/rankshop_top",
    362,
    82,
    sheet(0, 0, 362, 74, 8) +
      flat(box(68, 34, 118, 34, 17), "#5A4450") +
      caption("RP", 34, 58, { size: 20 }) +
      flat(box(224, 34, 62, 34, 17), "#5A4450") +
      caption("Rank", 232, 26),
  ],
];

export const recipe: Recipe = { name: "pictures-shop", make: (out) => hang(out, pictures) };
