// What heroes think in bubbles over their heads: faces, signs and hands.
import { circle, flat, form, heartPath, oval, put, stroke, type Tone } from "./draw";
import type { Picture } from "./gallery";
import { letters } from "./letters";
import { signs } from "./signs";

/** A cloud with two smaller ones below it; the thought takes the middle 76 pixels. */
const bubble = (thought: string, tone: Tone = "#FFF8EA"): string =>
  form(circle(52, 117, 5), tone, { line: 3, depth: 0.4 }) +
  form(circle(60, 106, 8), tone, { line: 3, depth: 0.4 }) +
  form(
    "M33 92C16 96 4 82 12 68C0 56 8 38 24 36C24 18 44 8 58 16C72 2 96 10 98 28C116 28 126 46 116 60C126 74 114 92 98 90C88 104 68 102 62 96C52 104 40 102 33 92Z",
    tone,
    { line: 4, depth: 0.4 },
  ) +
  put(thought, { x: 64, y: 56 });

const line = (path: string, width = 4.4, tone: Tone = "Ink") => stroke(path, tone, width);
const dots =
  flat(oval(-12, -5, 4.4, 6), "Ink") +
  flat(oval(12, -5, 4.4, 6), "Ink") +
  flat(circle(-13.5, -7.5, 1.6), "Snow") +
  flat(circle(10.5, -7.5, 1.6), "Snow");
const merry = line("M-19 -3Q-13 -12 -7 -3M7 -3Q13 -12 19 -3");
const shut = line("M-18 -7L-8 -3L-18 1M18 -7L8 -3L18 1", 4);
const cheeks = flat(oval(-20, 6, 5, 3.4), "Rose", 0.8) + flat(oval(20, 6, 5, 3.4), "Rose", 0.8);
const tears = (drop: string) => put(drop, { x: -17, y: 8 }) + put(drop, { x: 17, y: 8 });
const tear = form("M0 -6C4 0 5 4 0 7C-5 4 -4 0 0 -6Z", "Sky", { line: 2 });
const frown = line("M-20 -15L-7 -10M20 -15L7 -10");
const face = (parts: string, tone: Tone = "Honey"): string =>
  form(circle(0, 0, 33), tone, { line: 3.6 }) + parts;
const sign = (name: keyof typeof signs, size = 66): string =>
  put(signs[name](), { x: -size / 2, y: -size / 2, scale: size / 64 });
const word = (text: string, tone: Tone) =>
  letters(text, 0, 24, { size: 74, tone, edge: "Ink", edgeWidth: 5, anchor: "middle" });

const laugh = form("M-15 5H15C14 21 -14 21 -15 5Z", "Brick", { line: 3.4 });
const thoughts: Readonly<Record<string, string>> = {
  smile: face(dots + cheeks + line("M-11 9Q0 19 11 9")),
  haha: face(merry + laugh + cheeks),
  happy: face(merry + cheeks + line("M-11 8Q0 20 11 8")) + put(form(heartPath(0, 0, 9), "Rose", { line: 2.6 }), { x: 29, y: -26 }),
  blush: face(flat(oval(-17, 6, 9, 6), "Brick", 0.55) + flat(oval(17, 6, 9, 6), "Brick", 0.55) + dots + line("M-6 13Q0 17 6 13")),
  sad: face(dots + line("M-18 -17L-9 -20M18 -17L9 -20", 3.6) + line("M-10 16Q0 7 10 16"), "Sky"),
  mad: face(frown + dots + line("M-10 14H10"), "Apricot"),
  wrath: face(frown + dots + form("M-13 7H13V18H-13Z", "Snow", { line: 3.2 }) + line("M-4 7V18M4 7V18", 2.6), "Brick") + put(sign("flame", 34), { x: 0, y: -38 }),
  panic: face(flat(circle(-12, -5, 8), "Snow") + flat(circle(12, -5, 8), "Snow") + flat(circle(-12, -5, 2.6), "Ink") + flat(circle(12, -5, 2.6), "Ink") + form(oval(0, 15, 8, 9), "Brick", { line: 3.2 }), "#C5DDF0"),
  tear: face(shut + tears(put(tear, { scale: 1.5 })) + form(oval(0, 16, 9, 7), "Brick", { line: 3.2 }), "Sky"),
  puke: face(shut + form("M-10 8Q0 2 10 8V31C10 38 -10 38 -10 31Z", "Leaf", { line: 3.2 }), "#BFD79A"),
  sweat: face(dots + line("M-9 13Q-4 8 0 13Q4 18 9 13")) + put(tear, { x: 26, y: -20, scale: 2 }),
  pervert: face(line("M-19 -5H-6M6 -5H19") + line("M-12 10Q0 18 12 8") + cheeks) + put(flat("M0 0C5 2 5 9 0 10C-5 9 -5 2 0 0Z", "Brick"), { x: 5, y: 3 }),
  question: word("?", "Water"),
  exclaim: word("!", "Brick"),
  angry: [0, 90, 180, 270].map((turn) => put(stroke("M8 26V16Q8 8 16 8H26", "Ink", 12) + stroke("M8 26V16Q8 8 16 8H26", "Brick", 6), { turn })).join(""),
  heart: form(heartPath(0, 2, 31), "Brick", { line: 4 }) + flat(oval(-15, -11, 7, 5), "Snow", 0.6),
  zzz: sign("sleep", 72),
  rock: sign("fist", 70),
  scissors: form("M-18 34C-28 18 -24 6 -12 8L-18 -26C-18 -34 -8 -35 -6 -28L0 -4L10 -29C13 -36 23 -32 20 -24L13 2C24 4 26 16 20 26C16 34 8 38 0 38Z", "Apricot", { line: 3.6 }) + line("M-12 8C-4 8 2 12 2 20M13 2C8 4 4 6 2 10", 3),
  paper: sign("hand", 70),
  disarm: put(sign("sword", 70), { turn: 2 }) + line("M-22 -20L20 22", 13) + line("M-22 -20L20 22", 6.5, "Brick"),
}; // biome-ignore format: a table

/** The bubbles by their names, 128 pixels wide. */
export const thoughtPictures: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(thoughts).map(([name, thought]) => [name, bubble(thought)]),
);

export const emotePictures: readonly Picture[] = Object.entries(thoughtPictures).map(
  ([name, picture]): Picture => [`emotion/${name}`, 128, 128, picture],
);
