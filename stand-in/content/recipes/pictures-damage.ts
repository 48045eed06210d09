// The digits and words that rise over those who are hit or healed.
import { light, type Tone } from "../pictures/draw";
import { hang, type Picture } from "../pictures/gallery";
import { letters, textWidth } from "../pictures/letters";
import type { Recipe } from "../recipe";

/** Own hits, others' hits, damage taken, effect damage, healing. */
const digitSets: Readonly<Record<string, Tone>> = {
  b: "Sky",
  w: "Snow",
  r: "Brick",
  p: light("Plum", 0.45),
  g: "Leaf",
};

const words: Readonly<Record<string, Tone>> = {
  miss: "Stone",
  evade: "Sky",
  resist: "Apricot",
  immune: "Honey",
  deflect: "Water",
  reflect: "Rose",
  confuse: light("Plum", 0.45),
};

/** A dark edge, and inside it a light one, so that they read on grass, snow and fire alike. */
const bold = (text: string, x: number, y: number, size: number, tone: Tone): string =>
  letters(text, x, y + 1.5, { size, tone: "Ink", edge: "Ink", edgeWidth: 5, anchor: "middle" }) +
  letters(text, x, y - 1, {
    size,
    tone: light(tone, 0.6),
    edge: light(tone, 0.6),
    edgeWidth: 1.4,
    anchor: "middle",
  }) +
  letters(text, x, y + 0.5, { size, tone, edge: tone, edgeWidth: 1.2, anchor: "middle" });

const digits = Object.entries(digitSets).flatMap(([set, tone]) =>
  Array.from(
    "0123456789",
    (digit): Picture => [`damagenum/${set}${digit}`, 44, 60, bold(digit, 22, 50, 58, tone)],
  ),
);

// The client mirrors the words back.
const mirrored = Object.entries(words).map(([name, tone]): Picture => {
  const text = name.toUpperCase();
  const size = Math.min(62, (236 * 62) / textWidth(text, 62));
  return [
    `damage/${name}`,
    256,
    64,
    `<g transform="translate(256) scale(-1 1)">${bold(text, 128, 31 + 0.35 * size, size, tone)}</g>`,
  ];
});

export const recipe: Recipe = { name: "pictures-damage", make: (out) => hang(out, [...digits, ...mirrored]) };
