// Lettering as outlines, from the typeface that the page ships: text in a drawing would take any font of the machine.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { create, type Font } from "fontkit";
import { hexOf, n, type Tone } from "./draw";
import { type Sign, sign } from "./signs";

const { resolve } = createRequire(import.meta.url);

/** One picture serves every language, so what a sign can say isn't written. */
const asSigns: Readonly<Record<string, readonly Sign[]>> = {
  Accept: ["tick"], Armor: ["shield"], Accessory: ["gem"], Bag: ["bag"], Bank: ["house", "coin"], Blacksmith: ["hammer"],
  Box: ["chest"], Bring: ["bag"], Build: ["gear"], Buy: ["coin", "arrowRight", "bag"], Chance: ["clover"], Coin: ["coin"],
  Cancel: ["cross"], Collector: ["chest", "star"], Completed: ["tick"], Cook: ["flame"], Emotes: ["smile"], Equipment: ["sword"], Failed: ["cross"], Forge: ["hammer"],
  Finish: ["chest", "tick"], "Get All": ["hand", "chest"], "Get Reward": ["hand", "chest"], Highest: ["crown"], "Give Gil": ["hand", "coin"], Grades: ["star"], Item: ["bag"], Items: ["bag"],
  Mail: ["letter"], Manage: ["gear"], Material: ["rock"], Mix: ["potion"], "Mission Complete": ["star", "crown", "star"],
  Next: ["arrowRight"], Objective: ["flag"], Party: ["people"], "Pet Shop": ["paw", "coin"], Price: ["coin"],
  "Quest Accepted": ["scroll", "tick"], "Quest Cancelled": ["scroll", "cross"], "Quest complete!": ["star", "scroll", "star"],
  "Quest No.": ["scroll"], Quests: ["scroll", "star"], Race: ["paw"], Recipe: ["book"], Recipes: ["book"], Reward: ["chest"],
  Rewards: ["chest"], Sell: ["bag", "arrowRight", "coin"], Shield: ["shield"], Emblem: ["star"], Shop: ["bag", "coin"],
  Special: ["star"], Spin: ["turnRight"], Speed: ["boot"], Stall: ["tent"], Stalls: ["tent"], Stats: ["fist"],
  "Success!": ["star", "tick", "star"], Summary: ["scroll"], "Take All": ["hand", "bag"], "Take Off": ["wing"],
  "Throw Away": ["cross"], "To Camp": ["house"], Trade: ["turnLeft", "turnRight"], Weapon: ["sword"],
  Weight: ["rock"], Workshop: ["gear"], "You Give": ["hand"], Yours: ["hand"], "Yours to Take": ["hand", "chest"],
}; // biome-ignore format: a table
/** A sign's width beside the height of the letters that it stands for. */
const signWidth = 1.75;

const open = (file: string): Font => {
  const font = create(readFileSync(file));
  if (!("layout" in font)) throw new Error(`${file} holds more than one font`);
  return font;
};
const latin = open(resolve("@fontsource/mali/files/mali-latin-700-normal.woff2"));
const thai = open(resolve("@fontsource/mali/files/mali-thai-700-normal.woff2"));
const isThai = /[\u0e00-\u0e7f]/;

export interface Lettering {
  size: number;
  tone?: Tone;
  /** An edge round the letters. */
  edge?: Tone;
  edgeWidth?: number;
  anchor?: "start" | "middle" | "end";
  /** Pixels between letters. */
  gap?: number;
}

interface Glyph {
  path: string;
  x: number;
}

function set(text: string, size: number, gap: number): { glyphs: Glyph[]; width: number } {
  const glyphs: Glyph[] = [];
  let x = 0;
  for (const run of text.split(/([\u0e00-\u0e7f]+)/)) {
    if (run === "") continue;
    const font = isThai.test(run) ? thai : latin;
    const scale = size / font.unitsPerEm;
    const { glyphs: found, positions } = font.layout(run);
    found.forEach((glyph, i) => {
      const { xAdvance = 0, xOffset = 0, yOffset = 0 } = positions[i] ?? {};
      const path = glyph.path
        .scale(scale, -scale)
        .translate(x + xOffset * scale, -yOffset * scale)
        .toSVG();
      if (path) glyphs.push({ path, x });
      x += xAdvance * scale + (xAdvance > 0 ? gap : 0);
    });
  }
  return { glyphs, width: x - gap };
}

export const textWidth = (text: string, size: number, gap = 0): number =>
  (asSigns[text]?.length ?? 0) * size * signWidth || set(text, size, gap).width;

/** A line of text; y is its base line. */
export function letters(text: string, x: number, y: number, options: Lettering): string {
  const { size, tone = "Ink", edge, edgeWidth = size * 0.16, anchor = "start", gap = 0 } = options;
  const width = textWidth(text, size, gap);
  const left = x - (anchor === "middle" ? width / 2 : anchor === "end" ? width : 0);
  const wide = size * signWidth;
  const said = asSigns[text]?.map((name, i) => sign(name, left + i * wide, y - size * 0.34 - wide / 2, wide));
  if (said) return said.join("");
  const { glyphs } = set(text, size, gap);
  const path = glyphs.map((glyph) => glyph.path).join("");
  const back = edge ? `<path d="${path}" stroke="${hexOf(edge)}" stroke-width="${n(edgeWidth * 2)}"/>` : "";
  return `<g transform="translate(${n(left)} ${n(y)})">${back}<path d="${path}" fill="${hexOf(tone)}"/></g>`;
}

/** Each letter for itself with the place where it begins, for lettering that dances. */
export const letterPaths = (text: string, size: number, gap = 0): { glyphs: Glyph[]; width: number } =>
  set(text, size, gap);
