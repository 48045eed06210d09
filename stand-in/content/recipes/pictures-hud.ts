// The pictures of the HUD: own state, target, team, map, command bar, score.
import {
  blendTone,
  box,
  circle,
  dark,
  flat,
  form,
  glow,
  inside,
  light,
  n,
  oval,
  put,
  starPath,
  stroke,
  type Tone,
} from "../pictures/draw";
import { board, liquid, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters, textWidth } from "../pictures/letters";
import { gem, type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/**
 * The band runs from rx to rx + wide, with a dark rim from 2 inside it to 3 outside, and the
 * middle stays open. For ring(75, 75, 50, 50, 19) the band covers radius 50 to 69 and the rim 48
 * to 72, which just fits a cell of 150. Leave wide + 3 of room around rx and ry. The clip's id is
 * made of x, wide and rx alone, so two rings in one picture must differ in one of these.
 */
const ring = (x: number, y: number, rx: number, ry: number, wide: number, tone: Tone = "Bark"): string => {
  // Both ovals in one path: under the even-odd rule the band between them counts as inside and the
  // middle as outside. The clip therefore keeps the band and cuts away the rest of the shaded box.
  const hole = `${oval(x, y, rx + wide, ry + wide)}${oval(x, y, rx, ry)}`;
  return (
    `<path fill-rule="evenodd" fill="#3A2E39" d="${oval(x, y, rx + wide + 3, ry + wide + 3)}${oval(x, y, rx - 2, ry - 2)}"/>` +
    `<g><clipPath id="r${n(x)}${n(wide)}${n(rx)}"><path clip-rule="evenodd" d="${hole}"/></clipPath><g clip-path="url(#r${n(x)}${n(wide)}${n(rx)})">${form(box(x - rx - wide, y - ry - wide, 2 * (rx + wide), 2 * (ry + wide)), tone, { line: 0, depth: 1.1 })}</g></g>` +
    stroke(oval(x, y, rx + wide - 2, ry + wide - 2), light(tone, 0.6), 1.6, 0.5) +
    stroke(oval(x, y, rx + 1.6, ry + 1.6), dark(tone, 0.6), 1.6, 0.5)
  );
};

/** Words on the dark strips of the HUD. */
const word = (
  text: string,
  x: number,
  y: number,
  size: number,
  tone: Tone = "Cream",
  anchor: "start" | "middle" | "end" = "start",
): string => letters(text, x, y, { size, tone, edge: "Ink", edgeWidth: size * 0.13, anchor });

// Own state: the bars lie at 208, 44 / 71 / 98 of the region, the box at 138, 28.
const bars = [["HP", 16], ["MP", 43], ["SP", 70]] as const; // biome-ignore format: a table

const ownState: readonly Picture[] = [
  [
    "gamewindow/characterbar/bg",
    150,
    150,
    glow(75, 75, 56, [
      [0, "Snow"],
      [0.7, "Cream"],
      [1, "Sand"],
    ]) +
      ring(75, 75, 50, 50, 19) +
      [40, 90, 140, 220, 270, 320]
        .map((angle) =>
          flat(
            circle(
              75 + 59.5 * Math.cos((angle * Math.PI) / 180),
              75 + 59.5 * Math.sin((angle * Math.PI) / 180),
              2.6,
            ),
            "Honey",
          ),
        )
        .join(""),
  ],
  [
    "gamewindow/characterbar/box",
    300,
    100,
    board(0, 0, 300, 100, { r: 16 }) +
      bars
        .map(
          ([, y]) => flat(box(67, y - 4, 206, 22, 11), "Ink") + flat(box(70, y - 1, 200, 16, 8), "#57404F"),
        )
        .join(""),
  ],
  [
    "gamewindow/characterbar/top",
    300,
    100,
    bars
      .map(
        ([name, y]) =>
          word(name, 60, y + 12.5, 15.5, "Cream", "end") +
          flat(box(77, y + 0.8, 186, 2.6, 1.3), "Snow", 0.26),
      )
      .join(""),
  ],
  ["gamewindow/characterbar/hp", 200, 14, liquid(0, 0, 200, 14, "#E0614A", 7)],
  ["gamewindow/characterbar/mp", 200, 14, liquid(0, 0, 200, 14, "#4C9FD0", 7)],
  ["gamewindow/characterbar/sp", 200, 14, liquid(0, 0, 200, 14, "Leaf", 7)],
  [
    "gamewindow/characterbar/avartar_h",
    96,
    96,
    stroke(circle(48, 48, 45), "Honey", 5) + stroke(circle(48, 48, 41), "Cream", 2, 0.7),
  ],
  ...(["Honey", "Apricot", "#E0614A", "Rose", "#9B6FB0", "#4C9FD0"] as const).map(
    (tone, i): Picture => [`gamewindow/characterbar/gem${i + 1}`, 24, 24, gem(12, 12.6, 9.6, tone)],
  ),
];

/**
 * The dark box ends at 54 and the coloured face at 50, so 4 units of ink show below the face but
 * only 1.5 at each side, and the tile looks raised. The sign comes last because later shapes paint
 * over earlier ones.
 */
const menuTile = (name: Sign, tone: Tone): string =>
  flat(box(2, 4, 52, 50, 14), "Ink") +
  form(box(3.5, 3, 49, 47, 13), light(tone, 0.72), { line: 3, depth: 0.5 }) +
  sign(name, 8, 6, 40);

/**
 * The tag spans 5 to 43 across and 8 to 40 down, so x 24 is its middle, and the text is anchored
 * there. The text is not measured, so a longer one than "2/3" may run over the edge.
 */
const pageTag = (text: string): string =>
  form("M9 8H39C42 8 43 10 43 12V36C43 39 41 40 39 40H9C6 40 5 38 5 36V12C5 10 6 8 9 8Z", "Cream", {
    line: 2.6,
    depth: 0.5,
  }) + letters(text, 24, 30, { size: 17, tone: "Ink", anchor: "middle" });

/**
 * The window is the long board with its ten hollows; the other entries are separate small
 * pictures. The pins at 18 and 1082 mirror each other on a width of 1100, so a new width has to
 * move the right one too.
 */
const commandBar: readonly Picture[] = [
  [
    "gamewindow/commandbar/window",
    1100,
    110,
    board(0, 4, 1100, 102, { r: 24, seed: 5 }) +
      Array.from({ length: 10 }, (_, i) => {
        // The cells start at 176, 243.2 and so on up to 780.8. A step of 67.2 with a cell of 64
        // leaves a gap of 3.2, which the ink frames fill: the first ends at 241.6, just where the
        // second begins.
        const x = 176 + 67.2 * i;
        // The order makes the depth. The light outline sits 1.5 lower than the cell, and the ink
        // box painted over it leaves only a thin line below. The last fill starts 3.5 lower than
        // the darker one under it, which leaves that darker strip along the top.
        return (
          // A hollow: its upper edge lies in the shade, its lower one in the light.
          stroke(box(x, 24.5, 64, 64, 12), light("Bark", 0.5), 3, 0.55) +
          flat(box(x - 1.6, 21.4, 67.2, 67.2, 13.5), "Ink") +
          flat(box(x, 23, 64, 64, 12), "#6B4632") +
          flat(box(x, 26.5, 64, 60.5, 12), "#7A523A")
        );
      }).join("") +
      [18, 1082].map((x) => flat(circle(x, 24, 3), "Honey") + flat(circle(x, 86, 3), "Honey")).join(""),
  ],
  ["gamewindow/commandbar/tab2", 48, 48, pageTag("2/3")],
  ["gamewindow/commandbar/tab3", 48, 48, pageTag("3/3")],
  ["gamewindow/commandbar/item_h", 56, 56, menuTile("bag", "Apricot")],
  ["gamewindow/commandbar/skill_h", 56, 56, menuTile("book", "Rose")],
  ["gamewindow/commandbar/quest_h", 56, 56, menuTile("scroll", "Honey")],
  ["gamewindow/commandbar/network_h", 56, 56, menuTile("people", "Leaf")],
];

/** Drawn 6 wide: little ink and bright colours. */
const dot = (tone: Tone): string => flat(circle(6, 6, 6), "Ink") + flat(circle(6, 6, 4.8), tone);

/**
 * The sixteen pins follow radii of 106.5 and 80.5, the middle of a band that starts at 100 and 74
 * and is 13 wide; change them together with the ring. The offset of 0.2 is about half a step of
 * 22.5 degrees, so no pin stands exactly at the top, bottom or sides. In option_h the pale disc
 * goes between the sun and its three strokes, to set the strokes off.
 */
const map: readonly Picture[] = [
  [
    "gamewindow/mapbar/mapbar",
    240,
    190,
    ring(120, 95, 100, 74, 13) +
      Array.from({ length: 16 }, (_, i) =>
        flat(
          circle(
            120 + 106.5 * Math.cos((i * Math.PI) / 8 + 0.2),
            95 + 80.5 * Math.sin((i * Math.PI) / 8 + 0.2),
            1.8,
          ),
          "Honey",
          0.9,
        ),
      ).join(""),
  ],
  [
    "gamewindow/mapbar/sun",
    56,
    56,
    sign("sun", 1, 1, 54) + stroke("M19 21H37M19 28H37M19 35H37", "Ink", 3.8),
  ],
  [
    "gamewindow/mapbar/option_h",
    56,
    56,
    glow(28, 28, 28, [
      [0.5, "Cream", 0.9],
      [1, "Honey", 0],
    ]) +
      sign("sun", 1, 1, 54) +
      flat(circle(28, 28, 15), "Cream", 0.75) +
      stroke("M19 21H37M19 28H37M19 35H37", "Brick", 3.8),
  ],
  ["gamewindow/mapbar/allydot", 12, 12, dot("#D2F07C")],
  ["gamewindow/mapbar/enemydot", 12, 12, dot("#FF7A5C")],
  ["gamewindow/mapbar/npcdot", 12, 12, dot("#FFD25E")],
  ["map/treasurebox", 24, 24, sign("chest", 0, 0, 24)],
  ["map/lifealtar", 32, 32, sign("heart", 0, 0, 32)],
  ["map/manapillar", 32, 32, sign("drop", 0, 0, 32)],
];

/**
 * The sign takes 42 to 64 of a cell 70 wide, and nothing is drawn to the left of it.
 */
const label = (mark: Sign): string => sign(mark, 42, 1, 22);

/**
 * Three of these labels differ in their sign alone. The plate of advancemode is inset by 1.5 on
 * each side to leave room for its outline, and its word is anchored at 45, half the width of 90.
 */
const score: readonly Picture[] = [
  ["gamewindow/scorebar/score", 70, 24, label("star")],
  ["gamewindow/scorebar/time", 70, 24, label("clock")],
  ["gamewindow/scorebar/mana", 70, 24, label("drop")],
  [
    "gamewindow/scorebar/advancemode",
    90,
    24,
    form(box(1.5, 1.5, 87, 21, 10), "Brick", { line: 2.4 }) +
      letters("Advance", 45, 16.6, { size: 14, tone: "Cream", anchor: "middle" }),
  ],
];

/**
 * One end cap, 12 wide and 24 high: flat on the side that joins the bar and round on the other.
 * The shift x moves the cap sideways; the calls below leave it at 0, since each cap has a picture
 * of its own.
 */
const barEnd = (x: number, tone: Tone, left: boolean): string => {
  // The arc has radii of 7 and 12 and joins two points 24 apart, so it is exactly half an ellipse.
  // The left cap starts it at x 7 and reaches 0; the right one starts at 5 and reaches 12. The
  // sweep flag, 0 or 1, decides to which side it bulges.
  const path = left ? "M12 0H7A7 12 0 0 0 7 24H12Z" : "M0 0H5A7 12 0 0 1 5 24H0Z";
  return put(flat(path, tone), { x });
};
/**
 * The three pieces of the empty bar share this colour and the same channel, from 2.6 to 21.4 down,
 * so that no step shows where they meet.
 */
const barInk = "#352A3A" as const;

/** A slice of a bar's liquid: the same light at every place, so that slices meet without a seam. */
const slice = (w: number, path: string): string => inside(path, liquid(-20, 3.5, w + 40, 17, "#E0614A", 1));

/**
 * The bar comes as a left cap, a middle and a right cap, once empty (mhp1 to mhp3) and once filled
 * (hp1 to hp3). The filled pieces run from 3.5 to 20.5, inside the channel of 2.6 to 21.4, so 0.9
 * of the dark channel stays above and below. Change these heights in all six pieces together, or
 * the joints will show.
 */
const target: readonly Picture[] = [
  [
    "gamewindow/targetbar/bg",
    640,
    100,
    board(0, 1, 640, 92, { r: 18, seed: 9 }) + flat(box(14, 9, 612, 77, 12), "Night", 0.66),
  ],
  [
    "gamewindow/targetbar/mhp1",
    12,
    24,
    barEnd(0, "Ink", true) + put(flat("M12 2.6H8A5 9.4 0 0 0 8 21.400H12Z", barInk), {}),
  ],
  ["gamewindow/targetbar/mhp2", 8, 24, flat(box(0, 0, 8, 24), "Ink") + flat(box(0, 2.6, 8, 18.8), barInk)],
  [
    "gamewindow/targetbar/mhp3",
    12,
    24,
    barEnd(0, "Ink", false) + put(flat("M0 2.6H4A5 9.4 0 0 1 4 21.400H0Z", barInk), {}),
  ],
  [
    "gamewindow/targetbar/mhp4",
    90,
    24,
    form(box(1.2, 1.2, 87.6, 21.6, 9), "Cream", { line: 2.4, depth: 0.6 }),
  ],
  ["gamewindow/targetbar/hp1", 12, 24, slice(12, "M12 3.5H9A5 8.5 0 0 0 9 20.500H12Z")],
  ["gamewindow/targetbar/hp2", 8, 24, slice(8, box(0, 3.5, 8, 17))],
  ["gamewindow/targetbar/hp3", 12, 24, slice(12, "M0 3.5H3A5 8.5 0 0 1 3 20.500H0Z")],
];

/**
 * The half-clear ink stroke is 13 wide and the coloured one 7, so 3 units of shade remain on both
 * sides. Each wedge is drawn above the origin, from 120 to 92 away, and so the turn carries it
 * round the centre at 128 with its point inwards. Its corners lie about 121 from the centre,
 * inside the 128 that the cell allows.
 */
const targetRing = (tone: Tone): string =>
  stroke(circle(128, 128, 108), "Ink", 13, 0.55) +
  stroke(circle(128, 128, 108), tone, 7) +
  stroke(circle(128, 128, 96), light(tone, 0.5), 2.4, 0.8) +
  [45, 135, 225, 315]
    .map((turn) =>
      put(form("M-15 -120L0 -92L15 -120Q0 -112 -15 -120Z", tone, { line: 3 }), { x: 128, y: 128, turn }),
    )
    .join("");

/**
 * The plate's left edge is an arc of radius 40 around 42.5, 47.5, the centre of the ring. The
 * ring's rim reaches 41 and so hides the joint; move or resize both together. The trough of 92 by
 * 12 has the size of teambar_hp, and a change to one needs the same change to the other.
 */
const team: readonly Picture[] = [
  [
    "gamewindow/teambar/teambar_bg",
    177,
    89,
    // The face lies below the plate, so the ring leaves it free.
    flat("M56.4 10H163A12 12 0 0 1 175 22V72A12 12 0 0 1 163 84H58.9A40 40 0 0 0 56.4 10Z", "Ink", 0.82) +
      flat(box(79, 35, 98, 18, 9), "Ink") +
      flat(box(82, 38, 92, 12, 6), "#6A5262") +
      ring(42.5, 47.5, 33, 33, 5),
  ],
  [
    "gamewindow/teambar/teambar_hit",
    75,
    75,
    glow(37.5, 37.5, 37, [
      [0.3, "Brick", 0.15],
      [0.85, "Brick", 0.85],
      [1, "Brick", 0.4],
    ]) + put(flat(starPath(0, 0, 26, 8, 0.45), "Honey", 0.7), { x: 37.5, y: 37.5 }),
  ],
  ["gamewindow/teambar/teambar_top", 35, 20, word("HP", 5, 14, 11.5)],
  ["gamewindow/teambar/teambar_hp", 92, 12, liquid(0, 0, 92, 12, "#E0614A", 6)],
  [
    "gamewindow/teambar/teambar_button",
    24,
    22,
    form(box(1.2, 1.2, 21.6, 19.6, 7), "Honey", { line: 2.2 }) + sign("eye", 4, 3, 16),
  ],
];

/**
 * The text keeps size 13.5 unless it is wider than w - 14, which leaves 7 free at each side; then
 * the size shrinks in proportion. On a button 59 wide the room is 45, so a text that measures 60
 * gets 13.5 * 45 / 60, about 10.1.
 */
const chatButton = (text: string, w: number, tone: Tone): string =>
  form(box(1.2, 1.2, w - 2.4, 21.6, 11), blendTone(tone, "Cream", 0.35), { line: 2.2 }) +
  letters(text, w / 2, 16.6, {
    size: Math.min(13.5, (13.5 * (w - 14)) / textWidth(text, 13.5)),
    anchor: "middle",
  });

/**
 * Each width stands twice, as the cell's and as the button's, and the two must agree.
 */
const chat: readonly Picture[] = [
  ["gamewindow/networkmenu/button_showarea", 59, 24, chatButton("Area", 59, "Cream")],
  ["gamewindow/networkmenu/button_showguild", 59, 24, chatButton("Guild", 59, "Leaf")],
  ["gamewindow/networkmenu/button_showprivate", 71, 24, chatButton("Private", 71, "Rose")],
  ["gamewindow/networkmenu/button_showsystem", 65, 24, chatButton("System", 65, "Honey")],
  ...(
    [
      ["short", 200],
      ["long", 284],
    ] as const
  ).map(([name, w]): Picture => {
    // The tail hangs from the middle of the bubble, whatever its width.
    const m = w / 2;
    // The body runs from 2.5 to w - 2.5 across and from 2.5 to 51.5 down, and the tail reaches 62
    // in a cell 64 high. With w = 200 the tail leaves the lower edge at 110, points to 100 and
    // returns at 92, so it leans a little. The corner radius of 15.5 is 18 less the inset of 2.5.
    const outline = `M18 2.500H${w - 18}A15.500 15.5 0 0 1 ${w - 2.5} 18V36A15.500 15.5 0 0 1 ${w - 18} 51.500H${m + 10}L${m} 62L${m - 8} 51.500H18A15.500 15.5 0 0 1 2.5 36V18A15.500 15.5 0 0 1 18 2.500Z`;
    return [`chatbubble/chatbubble_${name}`, w, 64, form(outline, "#FFF8EA", { line: 3, depth: 0.25 })];
  }),
];

// Digits: widths of each set, as the client lays them.
const digitSets = {
  combo: [52, 34, 60, 62, 50, 50, 58, 50, 53, 52],
  score: [12, 12, 13, 12, 13, 13, 13, 11, 11, 13],
} as const;

/** One digit that fills its cell. */
export function digit(text: string, w: number, h: number, tone: Tone, edge: Tone = "Ink"): string {
  // The size is a little more than the cell's height, because a digit fills only part of its font
  // size: 94.08 for a height of 84.
  const size = h * 1.12;
  // The edge grows with the height, but not below 1.6: a height of 84 gives 4.62, while 18 would
  // give 0.99 and so gets 1.6.
  const line = Math.max(1.6, h * 0.055);
  // Squeezes a digit that is too wide and leaves a narrow one as it is, since the factor stops at
  // 1. A cell of 34 by 84 has 24.76 of room between the edges, so a digit measuring 50 is scaled
  // to about 0.5. The cell must be wider than two edges, or the factor would be zero or negative.
  const wide = Math.min(1, (w - line * 2) / textWidth(text, size));
  return put(letters(text, 0, 0, { size, tone, edge, edgeWidth: line, anchor: "middle" }), {
    x: w / 2,
    y: h * 0.88,
    scale: [wide, 1],
  });
}

/**
 * The place of a width in its set is both the digit drawn and the number in the picture's name, so
 * the order of the widths must stay 0 to 9.
 */
const digits: readonly Picture[] = [
  ...digitSets.score.map(
    (w, i): Picture => [`res/gamegui/number/g${i}`, w, 18, digit(String(i), w, 18, "Honey")],
  ),
  ...digitSets.combo.map(
    (w, i): Picture => [`gamewindow/combobar/${i}`, w, 84, digit(String(i), w, 84, "Honey")],
  ),
  [
    "gamewindow/combobar/hit",
    110,
    84,
    put(letters("HIT", 0, 0, { size: 52, tone: "Cream", edge: "Brick", edgeWidth: 6, anchor: "middle" }), {
      x: 55,
      y: 62,
      turn: -6,
    }),
  ],
  [
    "gamewindow/combobar/dmg",
    80,
    42,
    put(letters("DMG", 0, 0, { size: 27, tone: "Cream", edge: "Brick", edgeWidth: 4, anchor: "middle" }), {
      x: 40,
      y: 30,
      turn: -4,
    }),
  ],
];

/**
 * The lists above reach hang only by being spread here, so a new list must be added too. Each
 * entry holds a name, a width, a height and the drawing, and the drawing has to keep to that width
 * and height.
 */
const pictures: readonly Picture[] = [
  ...ownState,
  ...commandBar,
  ...map,
  ...score,
  ...target,
  ["gamewindow/targetarea/targetenemy", 256, 256, targetRing("Brick")],
  ["gamewindow/targetarea/targetally", 256, 256, targetRing("Leaf")],
  ...team,
  ...chat,
  ...digits,
  ["icons/item_bubble", 24, 24, form(circle(12, 12, 10.4), "Plum", { line: 2.2 })],
  ["icons/item_locked", 24, 24, sign("lock", 0, 0, 24)],
  [
    "icons/unknown",
    64,
    64,
    form(box(6, 6, 52, 52, 14), "Sand", { line: 3 }) +
      letters("?", 32, 47, { size: 42, tone: "Bark", anchor: "middle" }),
  ],
  ["icons/woodenframe", 64, 64, board(0, 0, 64, 64, { r: 12 }) + sheet(6, 6, 52, 52, 8)],
];

/**
 * The drawings are built as strings when the module loads; make only passes them on. It returns
 * the result of hang, so that a caller can wait for it and see its failure.
 */
export const recipe: Recipe = { name: "pictures-hud", make: (out) => hang(out, pictures) };
