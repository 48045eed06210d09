// The common pieces of all windows: frames, buttons, fields, marks on icons, medals, numbers.
import {
  box,
  circle,
  dark,
  flat,
  form,
  glow,
  light,
  poly,
  put,
  starPath,
  stroke,
  type Tone,
} from "../pictures/draw";
import { board, button, frame, liquid, sheet } from "../pictures/frames";
import { both, hang, type Picture } from "../pictures/gallery";
import { letters } from "../pictures/letters";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/**
 * The common start of the names in optionMenu. Changing it renames all pictures of that list at
 * once.
 */
const options = "gamewindow/optionmenu";

/** A plaque of wood with a paper label, for headings. */
const plaque = (w: number, h: number, tone: Tone = "Cream"): string =>
  board(0, 0, w, h, { r: 16 }) +
  sheet(10, 9, w - 20, h - 18, 9, tone) +
  [16, w - 16].map((x) => flat(circle(x, h / 2, 3), "Honey")).join("");

/**
 * A round button whose dark disc lies 2 lower than its face. At 48 by 48 the face ends at 43.5 and
 * the disc at 48, which leaves a thick dark edge below. The state over swaps the colours of face
 * and cross, so the cross stays visible.
 */
const closing = (w: number, h: number, over: boolean): string => {
  // Half the shorter side, so that the disc also fits a cell that is not square. The cross is
  // drawn for a radius of 24 and scaled by r / 24.
  const r = Math.min(w, h) / 2;
  return (
    flat(circle(w / 2, h / 2 + 1, r - 1), "Ink") +
    form(circle(w / 2, h / 2 - 1, r - 3.5), over ? "Brick" : "Cream", { line: 3 }) +
    put(stroke("M-7 -7L7 7M7 -7L-7 7", over ? "Cream" : "Brick", 5.5), {
      x: w / 2,
      y: h / 2 - 1,
      scale: r / 24,
    })
  );
};

/**
 * Here the name for the over state is not always the plain name with "_h": button goes with
 * button_main_h, and close with button_close_h. That is why the pairs are written out. The points
 * of arrow_r are those of arrow_l mirrored at x to 64 - x, for instance 31 to 33, so a change to
 * one arrow has to be mirrored in the other.
 */
const optionMenu: readonly Picture[] = [
  [`${options}/frame9`, 96, 96, board(0, 0, 96, 96, { r: 18 }) + flat(box(13, 13, 70, 70, 8), "Night", 0.8)],
  [`${options}/window9`, 96, 96, frame(0, 0, 96, 96, 12, { r: 18 })],
  [`${options}/plaque`, 320, 64, plaque(320, 64)],
  [`${options}/button`, 203, 38, button(0, 0, 203, 38)],
  [`${options}/button_main_h`, 203, 38, button(0, 0, 203, 38, "", { over: true })],
  [`${options}/close`, 48, 48, closing(48, 48, false)],
  [`${options}/button_close_h`, 48, 48, closing(48, 48, true)],
  [
    `${options}/flourish`,
    240,
    40,
    stroke("M12 20C50 2 80 34 120 20C160 6 190 38 228 20", "Bark", 3.5) +
      put(form(starPath(0, 0, 15, 4, 0.42), "Honey", { line: 2.6 }), { x: 120, y: 20 }) +
      [28, 212].map((x) => flat(circle(x, 20, 4), "Honey")).join(""),
  ],
  [
    `${options}/arrow_l`,
    64,
    43,
    form(poly(5, 21.5, 31, 4, 31, 14, 59, 14, 59, 29, 31, 29, 31, 39), "Honey", { line: 3 }),
  ],
  [
    `${options}/arrow_r`,
    64,
    43,
    form(poly(59, 21.5, 33, 4, 33, 14, 5, 14, 5, 29, 33, 29, 33, 39), "Honey", { line: 3 }),
  ],
  [`${options}/mapexit`, 48, 48, closing(48, 48, false)],
];

/**
 * The state over changes the button alone, not the triangle. Both triangles have their tip at x
 * 11, half the width of 22.
 */
const step = (up: boolean, over: boolean): string =>
  button(0, 0, 22, 18, "", { r: 5, over }) +
  flat(up ? "M5.500 10.500L11 4.500L16.500 10.500Z" : "M5.500 5L11 11L16.500 5Z", "Ink");
/**
 * Takes only the state, so that it can be handed to both as it stands. The word is part of the
 * picture.
 */
const yes = (over: boolean): string => button(0, 0, 78, 40, "Yes", { tone: "Leaf", over });
/**
 * One arrow serves both directions. For the right one x is negated and then shifted by 85, the
 * width of the cell, so the tip moves from 15 to 70. Without the shift the mirrored arrow would
 * lie left of the cell.
 */
const page = (right: boolean): string => {
  // The tip points left, at 15, 28, which is close to the middle of a cell 57 high.
  const arrow = form("M15 28L41 8V20H74V37H41V49Z", light("Honey", 0.3), { line: 3 });
  return right ? put(arrow, { x: 85, scale: [-1, 1] }) : arrow;
};
/**
 * The box is inset by 1.5 on each side, so its size is 3 less than the cell: 297 by 33 in a cell
 * of 300 by 36.
 */
const field = (w: number, h: number, r: number): string =>
  form(box(1.5, 1.5, w - 3, h - 3, r), "#FFFAF0", { line: 2.6, depth: 0.25, ink: "Bark" });

/**
 * The board of noticebar fills only 22 to 78 of a height of 102, and the space above and below it
 * stays empty. Its paper is inset by 8 on all sides, hence the width of 459 from 475.
 */
const common: readonly Picture[] = [
  ["common/typefield", 300, 36, field(300, 36, 10)],
  ["common/numfield", 120, 26, field(120, 26, 8)],
  ...both("common/checkbox", 21, 22, (over) =>
    form(box(1.4, 1.4, 18.2, 19.2, 5), over ? light("Honey", 0.4) : "#FFFAF0", {
      line: 2.4,
      depth: 0.3,
      ink: over ? "Ink" : "Bark",
    }),
  ),
  ["common/check", 16, 16, stroke("M3 8.500L6.600 12L13 4", "Ink", 3.4)],
  ["common/noticebar", 475, 102, board(0, 22, 475, 56, { r: 16 }) + sheet(8, 30, 459, 40, 9)],
  [
    "common/tooltip_common",
    64,
    64,
    form(box(1.5, 1.5, 61, 61, 12), "Cream", { line: 3, depth: 0.3 }) +
      stroke(box(5, 5, 54, 54, 9), "Sand", 2),
  ],
  ["common/button_numup", 22, 18, step(true, false)],
  ["common/button_numup_h", 22, 18, step(true, true)],
  ["common/button_numdown", 22, 18, step(false, false)],
  ["common/button_numdown_h", 22, 18, step(false, true)],
  ...both("common/button_yes", 78, 40, yes),
  ["common/pageback_h", 85, 57, page(false)],
  ["common/pagenext_h", 85, 57, page(true)],
];

/**
 * A stroke lies half on each side of its path, so the path is moved in by half the width. With
 * size 64 and width 5 the box runs from 2.5 to 61.5 and the stroke ends exactly at 0 and 64;
 * without the inset its outer half would be cut off.
 */
const edge = (size: number, tone: Tone, wide: number): string =>
  stroke(box(wide / 2, wide / 2, size - wide, size - wide, 12), tone, wide);
/**
 * The sign spans 4.5 to 19.5, so its middle falls on the disc's centre at 12.
 */
const badge = (mark: Sign, tone: Tone): string =>
  form(circle(12, 12, 10.4), tone, { line: 2 }) + sign(mark, 4.5, 4.5, 15);

/**
 * The hover pictures are bare outlines that leave the middle open, while the inactive ones cover
 * the whole cell half clear. The arrow of stat_upgrade is drawn around the origin and then moved
 * to 16, 16, the centre of its cell.
 */
const icons: readonly Picture[] = [
  ["icons/ironframe", 64, 64, board(0, 0, 64, 64, { r: 12, tone: "Stone" }) + sheet(6, 6, 52, 52, 8)],
  ["icons/command_hover", 64, 64, edge(64, "Honey", 5)],
  ["icons/command_inactive", 64, 64, flat(box(0, 0, 64, 64, 12), "Night", 0.55)],
  ["icons/item_hover", 51, 51, edge(51, "Honey", 4)],
  ["icons/item_inactive", 52, 52, flat(box(0, 0, 52, 52, 10), "Cream", 0.66)],
  ["icons/item_new", 24, 24, badge("star", "Brick")],
  ["icons/item_used", 24, 24, badge("tick", "Cream")],
  [
    "icons/stat_upgrade",
    32,
    32,
    put(form(poly(0, -13, 13, 2, 6, 2, 6, 13, -6, 13, -6, 2, -13, 2), "Leaf", { line: 2.8 }), {
      x: 16,
      y: 16,
    }),
  ],
];

/** Medals of rank: wood, copper, silver, gold and jewels, with more leaves and stars the higher they are. */
function medal(rank: number): string {
  // The number of the medal, 0 to 20 for ranks 0 to 100. The rank should be a multiple of 5: a
  // fraction here would miss the entries of cloths and fall back to "Brick".
  const k = rank / 5;
  // From the lowest to the highest; the order decides which ranks get which metal.
  const metals: readonly Tone[] = ["Bark", "Apricot", "Stone", "Honey", "#8FD0D8", "#C8A2DC"];
  // Each metal lasts for four medals: rank 15 gives k 3 and "Bark", rank 20 gives k 4 and
  // "Apricot". Rank 100 is the only one here to reach the last entry. The cap holds higher ranks
  // at that entry too.
  const metal = metals[Math.min(5, Math.floor(k / 4))] ?? "Honey";
  // Four cloths for the four medals of one metal, so that these can be told apart by the ribbon.
  const cloths: readonly Tone[] = ["Brick", "Water", "Leaf", "Plum"];
  // Rank 35 gives k 7 and remainder 3, so "Plum"; rank 40 starts again with "Brick", on the next
  // metal.
  const cloth = cloths[k % 4] ?? "Brick";
  // Leaves on each side: 2 at rank 0, one more every 10 ranks, and 8 from rank 60 on.
  const leaves = Math.min(8, 2 + Math.floor(k / 2));
  const wreath = [-1, 1]
    .flatMap((side) =>
      Array.from({ length: leaves }, (_, i) => {
        // Measured from the top, so sine gives x and minus cosine gives y. The first leaf stands
        // at 168 degrees, near the bottom, and each next one 17 degrees higher; the eighth is at
        // 49. A side of -1 flips the sign of the angle, which mirrors both place and turn.
        const angle = (side * (168 - i * 17) * Math.PI) / 180;
        return put(form("M0 0C5 -8 5 -16 0 -22C-5 -16 -5 -8 0 0Z", "Leaf", { line: 2 }), {
          x: 65 + Math.sin(angle) * 44,
          y: 58 - Math.cos(angle) * 44,
          turn: (angle * 180) / Math.PI + side * 52,
        });
      }),
    )
    .join("");
  // One star at rank 0, one more every 20 ranks, and five from rank 80 on.
  const stars = Math.min(5, 1 + Math.floor(k / 4));
  return (
    form(poly(44, 84, 34, 126, 50, 117, 60, 128, 66, 88), cloth, { line: 3 }) +
    form(poly(86, 84, 96, 126, 80, 117, 70, 128, 64, 88), dark(cloth, 0.12), { line: 3 }) +
    wreath +
    form(starPath(65, 58, 46, 12 + (k % 2) * 4, 0.86), metal, { line: 3 }) +
    form(circle(65, 58, 31), light(metal, 0.3), { line: 2.6 }) +
    stroke(circle(65, 58, 26), dark(metal, 0.3), 1.6, 0.6) +
    letters(String(rank), 65, 69, { size: rank > 99 ? 25 : 31, tone: "Ink", anchor: "middle" }) +
    Array.from({ length: stars }, (_, i) => {
      // Spreads the stars evenly about the top, 26 degrees apart: a single star stands at 0, five
      // run from -52 to 52. They are added last and so lie over the upper leaves.
      const angle = ((i - (stars - 1) / 2) * 26 * Math.PI) / 180;
      return form(starPath(65 + Math.sin(angle) * 46, 58 - Math.cos(angle) * 46, 9, 5, 0.5), "Honey", {
        line: 2,
      });
    }).join("")
  );
}

// Widths of the digits, as the client lays them.
const small = [18, 16, 21, 19, 18, 19, 19, 19, 18, 19];
/**
 * The index is the digit. Each entry sets the width of its own cell, but digit() places all ten by
 * the first entry alone: the 1 is centred at 22.5, not at 20.5, the middle of its own 41. A change
 * to the first entry therefore moves the whole set.
 */
const big = [45, 41, 52, 48, 46, 47, 48, 45, 46, 47];
/**
 * The start of the names of this set; the score digits of the HUD go to the same folder under g0
 * to g9, so new names must not clash with those.
 */
const number = "res/gamegui/number";
const glyph = (text: string, w: number, h: number, tone: Tone, ink: Tone = "Ink"): string =>
  letters(text, w / 2, h * 0.86, {
    size: h * 1.05,
    tone,
    edge: ink,
    edgeWidth: Math.max(1.6, h * 0.06),
    anchor: "middle",
  });
/**
 * Fixes the height at 36, which gives letters of size 37.8 with an edge of 2.16.
 */
const grade = (text: string, w: number, tone: Tone): string => glyph(text, w, 36, tone);

/**
 * The client overlaps the digits, at times by a neighbour's width. So they are slim, and all stand as far from
 * their left edge as the 0: in the middle of its own width, a 2 would leave a gap after a 1.
 */
function digit(n: number, [zero]: readonly number[], h: number, tone: Tone): string {
  return `<g transform="translate(${zero / 2} 0) scale(0.92 1)">${glyph(String(n), 0, h, tone)}</g>`;
}

/** Between groups of three digits. */
const comma = (w: number, h: number, tone: Tone): string =>
  letters(",", w * 0.73, h * 0.8, {
    size: h,
    tone,
    edge: "Ink",
    edgeWidth: Math.max(1.6, h * 0.06),
    anchor: "middle",
  });

/**
 * The small set is 26 high and the big one 65, and the signs and commas of each set keep that
 * height. The wave of stilda is one path drawn twice, 6 wide in ink and 2.6 wide in cream, which
 * leaves an edge of 1.7; both copies must stay the same.
 */
const numbers: readonly Picture[] = [
  [`${number}/scomma`, 13, 26, comma(13, 26, "Cream")],
  [`${number}/bcomma`, 33, 65, comma(33, 65, "Honey")],
  ...small.map((w, i): Picture => [`${number}/s${i}`, w, 26, digit(i, small, 26, "Cream")]),
  [`${number}/sminus`, 18, 26, form(box(2.5, 10, 13, 6, 3), "Cream", { line: 2 })],
  [
    `${number}/stilda`,
    18,
    26,
    stroke("M4 15C6 10 9 11 10 13C11 15 13 16 15 11", "Ink", 6) +
      stroke("M4 15C6 10 9 11 10 13C11 15 13 16 15 11", "Cream", 2.6),
  ],
  ...big.map((w, i): Picture => [`${number}/b${i}`, w, 65, digit(i, big, 65, "Honey")]),
  [`${number}/bminus`, 40, 65, form(box(5, 27, 30, 12, 6), "Honey", { line: 4 })],
  [`${number}/rank_s`, 31, 36, grade("S", 31, "Honey")],
  [`${number}/rank_a`, 36, 36, grade("A", 36, "Leaf")],
  [`${number}/rank_b`, 38, 36, grade("B", 38, "Sky")],
  [`${number}/rank_c`, 34, 36, grade("C", 34, "Apricot")],
  [`${number}/rank_d`, 38, 36, grade("D", 38, "Rose")],
];

/**
 * The discs of the medallion are painted from large to small, and each hides the middle of the one
 * before: what remains is 3 of ink, 5 of wood and 1.5 of ink around the glow. The ring of
 * button_char_h covers radius 30 to 36 and leaves the middle free.
 */
const change: readonly Picture[] = [
  ["change/window", 300, 161, frame(0, 0, 300, 161, 11)],
  [
    "change/medallion",
    75,
    75,
    flat(circle(37.5, 37.5, 36.5), "Ink") +
      form(circle(37.5, 37.5, 33.5), "Bark", { line: 0 }) +
      flat(circle(37.5, 37.5, 28.5), "Ink") +
      glow(37.5, 37.5, 27, [
        [0, "Snow"],
        [0.7, "Cream"],
        [1, "Sand"],
      ]),
  ],
  ["change/button_char_h", 75, 75, stroke(circle(37.5, 37.5, 33), "Honey", 6)],
  ["change/button_char_i", 75, 75, flat(circle(37.5, 37.5, 34), "Night", 0.6)],
];

// What the mission board and the results share with the character's own menus.
const row = (w: number, h: number) => (over: boolean) =>
  button(0, 0, w, h, "", { tone: over ? "Honey" : "Cream", over });
/**
 * row(w, h) gives back a function that waits for the state, which is what both asks for;
 * button_char has only the plain look and calls it at once with false. The size stands in the
 * entry and in row, and the two must agree.
 */
const shared: readonly Picture[] = [
  ["complete/exp_bar", 184, 11, liquid(0, 0, 184, 11, "Honey", 5.5)],
  ["complete/paper", 1024, 761, sheet(4, 4, 1016, 753, 26) + stroke(box(4, 4, 1016, 753, 26), "Ink", 4)],
  ...both("missionwindow/button_list", 284, 48, row(284, 48)),
  ...both("missionwindow/button_player", 260, 40, row(260, 40)),
  ["missionwindow/button_char", 160, 40, row(160, 40)(false)],
  ...both("missionwindow/button_playermenu", 120, 26, row(120, 26)),
];

/**
 * Twenty-one medals, rank/0 to rank/100. Counting in steps of 5 keeps k whole in medal.
 */
const ranks = Array.from({ length: 21 }, (_, i): Picture => [`rank/${i * 5}`, 130, 130, medal(i * 5)]);

/**
 * All pictures are strings by the time this object exists, since the lists are built as the module
 * loads.
 */
export const recipe: Recipe = {
  name: "pictures-kit",
  // Joins the lists into one call of hang and returns its result, so that a caller can wait for
  // it. A list left out here is not drawn.
  make: (out) => hang(out, [...optionMenu, ...common, ...icons, ...numbers, ...change, ...shared, ...ranks]),
};
