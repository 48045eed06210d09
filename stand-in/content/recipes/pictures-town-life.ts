// The trade window's skin, the chapters' banners, and the pages of a guide's help, which serve both languages.
import sharp from "sharp";
import { box, circle, flat, form, poly, put, stroke, svg, type Tone } from "../pictures/draw";
import { button, frame, ribbon, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters } from "../pictures/letters";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

const trade = "gamewindow/trademenu";
/** Without a rim: it only tells how a side stands, and the buttons are beside it. */
const plaque = (name: string, tone: Tone): Picture => [
  `${trade}/${name}`,
  292,
  72,
  flat(box(3, 3, 286, 66, 22), tone, 0.6),
];

/**
 * The tick is stroked twice along one path, wide in ink and then narrow in cream, which gives the
 * cream line a dark edge.
 */
const skin: readonly Picture[] = [
  [`${trade}/panel`, 332, 135, frame(0, 0, 332, 135, 8)],
  plaque("plaque", "Sand"),
  plaque("plaque_a", "Honey"),
  plaque("plaque_c", "Leaf"),
  [
    `${trade}/lock`,
    32,
    32,
    stroke("M10 15V10A6 6 0 0 1 22 10V15", "Ink", 3.4) +
      form(box(5, 14, 22, 16, 4), "Cream", { line: 2.4 }) +
      flat(circle(16, 22, 2.6), "Ink"),
  ],
  [`${trade}/check`, 32, 32, stroke("M6 17L13 25L27 7", "Ink", 8) + stroke("M6 17L13 25L27 7", "Cream", 3.6)],
  ...Array.from(
    { length: 12 },
    (_, i): Picture => [`title/chapter${i + 1}`, 400, 80, ribbon(2, 2, 396, 64, `Chapter ${i + 1}`)],
  ),
];

// Each figure of a help page is drawn round its own middle.

const key = (label: string, x = 0, y = 0, width = 60): string =>
  button(x - width / 2, y - 30, width, 60, label, { tone: "Snow", size: 28 });
/**
 * Signs are placed by their corner, so half the size is taken off to centre them: at 110 the
 * corner lies at -55, -55.
 */
const icon = (name: Sign, x = 0, y = 0, size = 110): string => sign(name, x - size / 2, y - size / 2, size);
const arrow = form(poly(-28, -9, 2, -9, 2, -24, 30, 0, 2, 24, 2, 9, -28, 9), "Leaf", { line: 3 });

function mouse(pressed: "left" | "right" | "wheel"): string {
  // The wheel has no half to fill. Its empty string makes the && below yield an empty string
  // again, so nothing is added to the drawing.
  const half = {
    left: "M0 -50A34 34 0 0 0 -34 -16V-4H0Z",
    right: "M0 -50A34 34 0 0 1 34 -16V-4H0Z",
    wheel: "",
  }[pressed];
  // The coloured half goes over the body but under the dividing lines and the wheel, which would
  // otherwise be partly covered.
  return (
    form(box(-34, -50, 68, 100, 34), "Snow", { line: 3 }) +
    (half && form(half, "Brick", { line: 3 })) +
    stroke("M-34 -4H34M0 -4V-50", "Ink", 3) +
    form(box(-7, -40, 14, 26, 7), pressed === "wheel" ? "Brick" : "Stone", { line: 3 })
  );
}

/**
 * Rows 42 high on a step of 48 leave gaps of 6. They start at y -70, -22 and 26, and the last ends
 * at 68, well inside the frame's edge at 90.
 */
const listOfMissions =
  frame(-130, -90, 260, 180) +
  [0, 1, 2]
    .map((i) => button(-110, -70 + 48 * i, 220, 42, `1 / ${i + 1}`, { tone: i === 0 ? "Honey" : "Sand" }))
    .join("");
const party = frame(-170, -70, 340, 140) + [-105, 0, 105].map((x) => icon("paw", x, 0, 84)).join("");
const monsters = icon("bug", -50, 26, 84) + icon("bug", 50, 26, 84) + icon("bug", 0, -40, 84);
const wideButton = (label: string): string => button(-110, -32, 220, 64, label, { tone: "Leaf", size: 30 });
/**
 * Keys are 60 wide and stand 64 apart, which leaves 4 between them. The two rows lie 32 above and
 * below the middle, so the whole block stays centred like the other figures.
 */
const walkKeys = key("W", 0, -32) + key("A", -64, 32) + key("S", 0, 32) + key("D", 64, 32);
/**
 * Text hangs on its baseline, so it is lowered by 18 to bring the stroke near the middle.
 */
const or = letters("/", 0, 18, { size: 54, anchor: "middle", tone: "Bark" });

type Figure = readonly [x: number, drawing: string];

/** By the page's number: its lines, each of figures from left to right. */
// biome-ignore format: a line of the page a line
const pages: Readonly<Record<number, readonly (readonly Figure[])[]>> = {
  100: [
    [[190, walkKeys], [350, or], [450, mouse("left")], [620, arrow], [780, icon("boot")]],
    [[190, key("Q", -34) + key("E", 34)], [350, or], [450, mouse("right")], [620, arrow], [780, icon("eye")]],
    [[450, mouse("wheel")], [620, arrow], [780, icon("eye", -44, 0, 56) + icon("eye", 40, 0, 100)]],
  ],
  101: [
    [[260, mouse("left")], [520, arrow], [740, [-90, 0, 90].map((x) => icon("sword", x, 0, 96)).join("")]],
    [[260, put(mouse("left"), { x: -45 }) + icon("hourglass", 45, 0, 80)], [520, arrow], [740, icon("sword", -50) + icon("bolt", 50)]],
    [[260, key("Space", 0, 0, 200)], [520, arrow], [740, icon("eye", -55, 0, 90) + icon("bug", 55, 0, 90)]],
    [[260, key("1", -70) + key("2") + key("3", 70)], [520, arrow], [740, icon("flame", -90, 0, 90) + icon("snow", 0, 0, 90) + icon("potion", 90, 0, 90)]],
  ],
  400: [[[150, icon("boot", 0, 0, 140)], [310, arrow], [480, frame(-100, -100, 200, 200) + icon("scroll", 0, 0, 140)], [650, arrow], [800, key("F")]]],
  401: [[[260, listOfMissions], [500, arrow], [720, wideButton("Quick Join")]]],
  402: [[[280, party], [540, arrow], [740, wideButton("Start")]]],
  403: [[[170, monsters], [330, arrow], [480, icon("skull", 0, 20, 160) + icon("crown", 0, -80, 90)], [640, arrow], [790, icon("chest", 0, 0, 160)]]],
};

/**
 * The size of every help page; the x of the figures in the table is measured against this width.
 */
const [width, height] = [960, 540];

function page(lines: readonly (readonly Figure[])[]): string {
  // The lines share the height less a margin of 25 at top and bottom. With three lines the step is
  // about 163.3 and the middles lie at about 106.7, 270 and 433.3; a single line lies at 270. More
  // lines bring the rows closer but do not shrink the figures, so tall ones may then touch.
  const step = (height - 50) / lines.length;
  // A figure brings its own x, while y follows from its line. This works because the drawings are
  // centred on 0,0.
  const figures = lines.flatMap((line, i) =>
    line.map(([x, drawing]) => put(drawing, { x, y: 25 + step * (i + 0.5) })),
  );
  // The first box covers the whole page, so no clear pixel is left for the JPEG, which cannot hold
  // transparency.
  return (
    flat(box(0, 0, width, height), "Bark") +
    sheet(12, 12, width - 24, height - 24, 14, "Sand") +
    figures.join("")
  );
}

export const recipe: Recipe = {
  name: "pictures-town-life",
  async make(out) {
    await hang(out, skin);
    // The number of the page becomes part of the file name, so a new entry in the table is enough
    // to make a new page.
    for (const [number, lines] of Object.entries(pages)) {
      const drawing = sharp(Buffer.from(svg(width, height, page(lines))));
      out.write(
        `assets/guide/guide_${number}.jpg`,
        await drawing.jpeg({ quality: 82, mozjpeg: true }).toBuffer(),
      );
    }
  },
};
