// The one palette of models, pictures and effects, and the little arithmetic with colours that goes with it.

/** Red, green and blue from 0 to 1, as a painter sees them (sRGB). */
export type Colour = readonly [number, number, number];

/** "#F6C453" as a colour. */
export const colour = (hex: string): Colour => {
  const value = Number.parseInt(hex.slice(1), 16);
  return [(value >> 16) / 255, ((value >> 8) & 255) / 255, (value & 255) / 255];
};

/** The same names as hex texts, for vector drawings. */
export const hex = {
  Cream: "#FFF3DC",
  Honey: "#F6C453",
  Apricot: "#F29E5C",
  Brick: "#C8553D",
  Rose: "#E58A8A",
  Plum: "#6B3E5E",
  Night: "#2E2A45",
  Ink: "#3A2E39",
  Leaf: "#8DB255",
  Moss: "#5E8C4A",
  Pine: "#2F5D50",
  Sky: "#9FC4E8",
  Water: "#4FA3B5",
  Bark: "#8A5A3B",
  Sand: "#E9CFA0",
  Stone: "#B8AEA0",
  Snow: "#F7F7F2",
} as const;

export type PaletteName = keyof typeof hex;

export const palette = Object.fromEntries(
  Object.entries(hex).map(([name, value]) => [name, colour(value)]),
) as Record<PaletteName, Colour>;

/** From a (t 0) to b (t 1). */
export const mix = (a: Colour, b: Colour, t: number): Colour => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
];

export const lighter = (of: Colour, by = 0.1): Colour => mix(of, palette.Cream, by);
export const darker = (of: Colour, by = 0.1): Colour => mix(of, palette.Plum, by);

/** "#f6c453" for vector drawings. */
export const toHex = (of: Colour): string =>
  `#${of
    .map((part) =>
      Math.round(Math.min(1, Math.max(0, part)) * 255)
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;

/** The linear value of one part, as vertex colours and material factors are stored. */
export const toLinear = (part: number): number =>
  part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
