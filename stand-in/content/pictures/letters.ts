// Lettering as outlines, from the typeface that the page ships: text in a drawing would take any font of the machine.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { create, type Font } from "fontkit";
import { hexOf, n, type Tone } from "./draw";
import { type Sign, sign } from "./signs";

const { resolve } = createRequire(import.meta.url);

/**
 * One picture serves every language, so what signs can say isn't written, unless a text of the game names the word.
 * What follows such a word stays beside its sign: a number, a letter, "+" or "%".
 */
// biome-ignore format: a table
const asSigns: Readonly<Record<string, readonly Sign[]>> = {
  Accept: ["tick"], Accessory: ["gem"], Achievements: ["crown"], Add: ["plus"], Advance: ["wing"],
  Alchemy: ["potion"], Alliance: ["flag", "heart"], Area: ["house"], Armor: ["shield"],
  "Auction House": ["hammer", "coin"], Bag: ["bag"], Bank: ["house", "coin"], Basic: ["fist"], "Best Rank": ["crown"],
  Bid: ["hand", "coin"], "Bid Now": ["hammer", "coin"], Bistro: ["mug", "cake"], Blacksmith: ["hammer"],
  Block: ["lock"], Boss: ["skull"], Bosses: ["skull"], Box: ["chest"], Bring: ["bag"], Build: ["gear"],
  Buy: ["coin", "arrowRight", "bag"], "Buy Gold": ["coin", "arrowRight", "gold"],
  "Buy Now": ["coin", "arrowRight", "bag"], Cancel: ["cross"], Chance: ["clover"], Chapter: ["book"], Chat: ["talk"],
  "Chat Log": ["talk", "scroll"], Circle: ["hand", "turnRight"], Coin: ["coin"], Collector: ["chest", "star"],
  Completed: ["tick"], "Complete!": ["star", "tick", "star"], Cook: ["flame"], Copy: ["scroll"], Days: ["clock"], Dessert: ["cake"], Drink: ["mug"],
  Dungeon: ["key"], Emblem: ["star"], Emotes: ["smile"], Equipment: ["sword"], Event: ["horn"], Failed: ["cross"],
  Finish: ["door"], Food: ["bread"], Forge: ["hammer"], Found: ["flag", "plus"],
  "Found a Guild": ["flag", "plus"], Friends: ["people", "heart"], "Get All": ["hand", "chest"],
  "Get Reward": ["hand", "chest"], "Give Gil": ["hand", "coin"], "Gold Bars": ["gold"], Grades: ["star"],
  Guild: ["flag"], "Guild Items": ["bag"], "Guild Money": ["coin"], Highest: ["crown"],
  "Ice Mixer": ["snow", "mug", "snow"], Invite: ["people", "plus"], Item: ["bag"], Items: ["bag"],
  Leave: ["people", "arrowRight"], "Leave / Remove": ["people", "cross"], "Lost At": ["cross", "coin"],
  "Luck (Gil)": ["clover", "coin"], "Luck (Jil)": ["clover", "gem"], Mail: ["letter"], Manage: ["gear"],
  Material: ["rock"], Members: ["people"], "Mission Complete": ["star", "crown", "star"], Mix: ["potion"],
  "My Bids": ["hand", "coin"], "My Sales": ["bag", "arrowRight", "coin"], Next: ["arrowRight"], Objective: ["flag"],
  OK: ["tick"], Page: ["book"], Party: ["people"], "Pet Shop": ["paw", "coin"], Price: ["coin"],
  Private: ["letter"], "Quest Accepted": ["scroll", "tick"], "Quest Cancelled": ["scroll", "cross"],
  "Quest complete!": ["star", "scroll", "star"], "Quest No.": ["scroll"], Quests: ["scroll", "star"], Race: ["paw"],
  Recipe: ["book"], Recipes: ["book"], Remove: ["cross"], Result: ["hand", "chest"], Reward: ["chest"],
  Rewards: ["chest"], "Save Log": ["scroll", "arrowRight"], Sell: ["bag", "arrowRight", "coin"],
  "Sell Gold": ["gold", "arrowRight", "coin"], Shield: ["shield"], Shop: ["bag", "coin"], Show: ["eye"],
  Skill: ["star"], "Sold For": ["bag", "arrowRight", "coin"], Special: ["star"], Speed: ["boot"], Spin: ["turnRight"],
  Stall: ["tent"], Stalls: ["tent"], "Start Price": ["flag", "coin"], Stats: ["fist"],
  "Success!": ["star", "tick", "star"], Summary: ["scroll"], System: ["gear"], "Take All": ["hand", "bag"],
  "Take Off": ["wing"], TAKEN: ["tick"], Team: ["people"], "Throw Away": ["cross"], Time: ["clock"], "To Camp": ["house"],
  "Total Level": ["people", "star"], Trade: ["turnLeft", "turnRight"], Train: ["fist"], Upgrade: ["paw", "plus"],
  Weapon: ["sword"], Weight: ["rock"], Whisper: ["letter"], Wins: ["tick"],
  "Won / Lost / Left": ["tick", "cross", "boot"], "Won For": ["crown", "coin"], "Work On": ["hammer"],
  Workshop: ["gear"], Yes: ["tick"], "You Get": ["arrowRight", "bag"], "You Give": ["bag", "arrowRight"], "Your Bid": ["hand", "coin"],
  "Your Record": ["sword", "crown"], Yours: ["hand"], "Yours to Take": ["hand", "chest"],
};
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

const readSigns = (text: string): { marks: readonly Sign[]; rest: string } => {
  const [, word = text, rest = ""] = /^(.+?)( [\dA-C+%]+)?$/.exec(text) ?? [];
  const marks = asSigns[word];
  return marks ? { marks, rest } : { marks: [], rest: text };
};

export function textWidth(text: string, size: number, gap = 0): number {
  const { marks, rest } = readSigns(text);
  return marks.length * size * signWidth + (rest ? set(rest, size, gap).width : 0);
}

/** A line of text; y is its base line. */
export function letters(text: string, x: number, y: number, options: Lettering): string {
  const { size, tone = "Ink", edge, edgeWidth = size * 0.16, anchor = "start", gap = 0 } = options;
  const width = textWidth(text, size, gap);
  const left = x - (anchor === "middle" ? width / 2 : anchor === "end" ? width : 0);
  const wide = size * signWidth;
  const { marks, rest } = readSigns(text);
  const signs = marks
    .map((name, i) => sign(name, left + i * wide, y - size * 0.34 - wide / 2, wide))
    .join("");
  if (!rest) return signs;
  const { glyphs } = set(rest, size, gap);
  const path = glyphs.map((glyph) => glyph.path).join("");
  const back = edge ? `<path d="${path}" stroke="${hexOf(edge)}" stroke-width="${n(edgeWidth * 2)}"/>` : "";
  return `${signs}<g transform="translate(${n(left + marks.length * wide)} ${n(y)})">${back}<path d="${path}" fill="${hexOf(tone)}"/></g>`;
}

/** Each letter for itself with the place where it begins, for lettering that dances. */
export const letterPaths = (text: string, size: number, gap = 0): { glyphs: Glyph[]; width: number } =>
  set(text, size, gap);
