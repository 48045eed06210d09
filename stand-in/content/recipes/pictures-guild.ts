// What a guild puts beside the names of its members: an emblem on a ground, and signs of rank.
import { box, circle, flat, form, heartPath, light, put, starPath, type Tone } from "../pictures/draw";
import { hang, type Picture } from "../pictures/gallery";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

// biome-ignore format: ten a line, as they are numbered
const emblems: readonly Sign[] = [
  "star", "crown", "sword", "shield", "heart", "paw", "leaf", "flame", "snow", "bolt",
  "moon", "sun", "clover", "feather", "wing", "fist", "skull", "ghost", "eye", "key",
  "house", "tent", "chest", "coin", "book", "scroll", "potion", "mug", "bug", "web",
  "rock", "wind", "spiral", "horn", "note", "mask", "boot", "gear", "hourglass", "smile",
];

const shapes: readonly string[] = [
  "M7 7H57V32C57 46 46 54 32 60C18 54 7 46 7 32Z",
  circle(32, 32, 27),
  box(7, 7, 50, 50, 10),
  "M32 4L60 32L32 60L4 32Z",
  "M18 6H46L60 32L46 58H18L4 32Z",
  "M9 5H55V59L32 49L9 59Z",
  starPath(32, 32, 29, 12, 0.86),
  heartPath(32, 31, 26),
];
const tones: readonly Tone[] = ["Brick", "Honey", "Moss", "Water", "Plum"];

/** Each shape comes in all colours before the next one. */
const grounds = shapes.flatMap((shape) =>
  tones.map(
    (tone) =>
      form(shape, tone, { line: 4 }) + put(flat(shape, light(tone, 0.55)), { x: 6.4, y: 6.4, scale: 0.8 }),
  ),
);

const rankStar = (x: number): string => form(starPath(x, 8.6, 7.4), "Honey", { line: 1.4 });

const pictures: readonly Picture[] = [
  ...emblems.map((name, i): Picture => [`guild/a${i + 1}`, 64, 64, sign(name, 15, 15, 34)]),
  ...grounds.map((ground, i): Picture => [`guild/b${i + 1}`, 64, 64, ground]),
  ["guild/gm", 64, 64, form(shapes[0] ?? "", "Night", { line: 4 }) + sign("crown", 12, 10, 40)],
  ["guild/leader", 20, 16, sign("crown", 1, -1, 18)],
  ["guild/subleader", 30, 16, rankStar(8) + rankStar(22)],
  ["guild/officer", 16, 16, rankStar(8)],
];

export const recipe: Recipe = { name: "pictures-guild", make: (out) => hang(out, pictures) };
