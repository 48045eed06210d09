// The picture of the world: one island with its snow, woods, dunes and the town on the meadow.
import { seededRandom } from "../../../src/core/random";
import { townSpots } from "../tables/world-map";
import {
  box,
  circle,
  dark,
  flat,
  form,
  inside,
  light,
  oval,
  poly,
  put,
  smoothLine,
  starPath,
  stroke,
  type Tone,
} from "./draw";
import { letters } from "./letters";
import { type Sign, sign } from "./signs";

const line = (points: string): string => smoothLine(...points.split(/[ ,]+/).map(Number));

const coast = line(
  "40 560, 70 470, 160 440, 215 360, 250 260, 350 205, 470 225, 560 170, 690 130, 820 170, 890 270, 860 380, 780 450, " +
    "760 540, 700 600, 675 670, 600 720, 560 810, 450 850, 340 830, 235 800, 195 710, 130 670, 55 640, 40 560",
);
const islets = [
  oval(830, 690, 52, 30),
  oval(890, 760, 26, 16),
  oval(130, 250, 40, 24),
  oval(690, 860, 34, 18),
];

// biome-ignore format: a region a line
const regions: readonly (readonly [outline: string, tone: Tone])[] = [
  ["170 380, 230 200, 400 170, 500 260, 470 380, 370 440, 260 440, 170 380", "Snow"],
  ["560 130, 760 90, 930 220, 900 400, 780 400, 670 330, 580 260, 560 130",  "Moss"],
  ["520 400, 580 340, 690 370, 790 440, 730 500, 620 490, 540 460, 520 400", "#E2B877"],
  ["10 500, 120 440, 200 500, 205 600, 140 690, 20 660, 10 500",             "Stone"],
  ["610 620, 660 550, 780 530, 720 680, 620 730, 610 620",                   "Sand"],
];

const peak = (tone: Tone): string =>
  form("M-30 0L-4 -44Q0 -49 4 -44L30 0Q0 8 -30 0Z", tone, { line: 2.4 }) +
  flat("M-13 -27L-3 -43Q0 -46 3 -43L13 -27L6 -30L0 -23L-6 -30Z", "Snow");
const fir = form(poly(0, -30, 9, -14, 5, -14, 13, 0, -13, 0, -5, -14, -9, -14), "Pine", { line: 2 });
const tree = stroke("M0 0V-10", "Bark", 4) + form(circle(0, -16, 10), "Moss", { line: 2 });
const dune = stroke("M-16 0Q-4 -12 6 -4T20 0", "Bark", 2.4, 0.6);
const wave = stroke("M-14 0q7 -7 14 0t14 0", "Snow", 2.6, 0.55);
const house = (roof: Tone): string =>
  form(box(-9, -12, 18, 13, 2), "Cream", { line: 2 }) +
  form(poly(-13, -11, 0, -24, 13, -11), roof, { line: 2 });

// biome-ignore format: a patch a line
const patches: readonly (readonly [drawing: string, count: number, x: number, y: number, rx: number, ry: number])[] = [
  [peak("Sky"),    13, 355, 305,  95, 55],
  [peak("Plum"),    6, 130, 545,  50, 65],
  [peak("Bark"),    5, 515, 330,  30, 70],
  [fir,            10, 280, 430,  70, 30],
  [fir,            60, 740, 265, 125, 100],
  [dune,           10, 660, 440,  85, 40],
  [tree,           16, 300, 550,  75, 50],
  [tree,           14, 500, 770,  55, 55],
  [tree,            9, 570, 550,  50, 35],
  [tree,            3, 830, 697,  30, 10],
  [house("Brick"), 12, 400, 715, 140, 60],
  [house("Water"),  6, 345, 715,  95, 75],
];

// biome-ignore format: a place a line
const marks: Readonly<Record<number, Sign>> = {
  30: "clover", 31: "flag", 32: "snow", 33: "drop", 34: "rock", 35: "moon", 36: "leaf",
  51: "coin", 52: "house", 53: "book", 54: "star", 56: "sword",
};

/** Scattered over their patches, clear of the places, their names and each other, and painted from the back. */
function scenery(): string {
  const random = seededRandom(7);
  const taken = [...townSpots.values()].flatMap(([x, y, , , side]) =>
    [0, 45, 90].map((aside) => ({
      x: side === "left" ? x - aside : x + aside,
      y: y + 10,
      room: 30,
      drawing: "",
    })),
  );
  for (const [drawing, count, middleX, middleY, rx, ry] of patches)
    for (let tries = 0, placed = 0; tries < 400 && placed < count; tries++) {
      const [angle, far] = [random() * 2 * Math.PI, Math.sqrt(random())];
      const [x, y] = [middleX + Math.cos(angle) * far * rx, middleY + Math.sin(angle) * far * ry];
      if (taken.some((other) => Math.hypot(other.x - x, other.y - y) < other.room)) continue;
      taken.push({ x, y, room: 23, drawing });
      placed++;
    }
  return taken
    .sort((a, b) => a.y - b.y)
    .map(({ x, y, drawing }) => put(drawing, { x, y }))
    .join("");
}

function sea(size: number): string {
  const random = seededRandom(3);
  const waves = Array.from({ length: 130 }, () => put(wave, { x: random() * size, y: random() * size }));
  const shallows = [coast, ...islets].map(
    (shore) => stroke(shore, light("Water", 0.18), 70) + stroke(shore, light("Water", 0.42), 30),
  );
  return flat(box(0, 0, size, size), "Water") + waves.join("") + shallows.join("");
}

const roads = [
  "430 660, 490 690, 535 742",
  "430 660, 410 710, 371 742",
  "430 660, 380 685, 325 662, 290 700, 270 760",
  "325 662, 290 580, 200 600, 77 569",
  "430 660, 470 575, 470 500, 400 440, 357 375",
  "470 575, 570 610, 663 612",
  "470 500, 560 470, 612 408, 680 350, 726 274",
].map((road) => `<path d="${line(road)}" stroke="#8A5A3B" stroke-width="3.500" stroke-dasharray="2 9"/>`);

const river = line("450 370, 500 450, 525 530, 545 620, 550 700, 590 760");

const compass =
  stroke(circle(0, 0, 34), "Cream", 3) +
  form(starPath(0, 0, 34, 4, 0.3, 45), "Apricot", { line: 2 }) +
  form(starPath(0, 0, 52, 4, 0.24), "Cream", { line: 2.4 }) +
  letters("N", 0, -58, { size: 24, tone: "Cream", edge: "Ink", edgeWidth: 2, anchor: "middle" });

export const worldMap = (size: number): string =>
  sea(size) +
  [coast, ...islets].map((shore) => stroke(shore, "Sand", 12) + flat(shore, light("Leaf", 0.2))).join("") +
  inside(
    coast,
    regions
      .map(([outline, tone]) => stroke(line(outline), tone, 34, 0.4) + flat(line(outline), tone))
      .join("") +
      stroke(river, dark("Water", 0.2), 11) +
      stroke(river, light("Water", 0.3), 7),
  ) +
  [coast, ...islets].map((shore) => stroke(shore, "Ink", 2.6, 0.8)).join("") +
  roads.join("") +
  scenery() +
  [...townSpots]
    .map(
      ([id, [x, y]]) =>
        form(circle(x, y, 14), "Cream", { line: 2.6 }) + sign(marks[id] ?? "tent", x - 10, y - 10, 20),
    )
    .join("") +
  put(compass, { x: 900, y: 560 });
