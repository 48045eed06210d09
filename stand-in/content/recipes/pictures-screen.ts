// What is laid over the whole view: ramps from what black becomes to what white becomes, and masks that say where.
import { paint, soft } from "../fx/textures";
import { type Colour, mix, palette } from "../kit/palette";
import type { Recipe } from "../recipe";

const black: Colour = [0, 0, 0];
const white: Colour = [1, 1, 1];
const grey = (level: number): Colour => [level, level, level];

/**
 * Level 0 gives black with a little of the colour, 0.5 the colour itself and 1 white. Both
 * branches give the plain colour at 0.5, so there is no step in the middle.
 */
const through =
  (of: Colour) =>
  (level: number): Colour =>
    level < 0.5 ? mix(mix(black, of, 0.12), of, 2 * level) : mix(of, white, 2 * level - 1);

const ramps: Readonly<Record<string, (level: number) => Colour>> = {
  white: () => white,
  black: () => black,
  red: through(palette.Brick),
  green: through(palette.Leaf),
  crimson: through(mix(palette.Brick, palette.Plum, 0.5)),
  delta: through(palette.Water),
  ice: through(palette.Sky),
  lunar: through(mix(palette.Night, palette.Sky, 0.4)),
  shadow: through(palette.Night),
  kaiser: through(mix(palette.Brick, palette.Apricot, 0.3)),
  venom: through(palette.Moss),
  rusty: through(palette.Bark),
  candy: through(palette.Rose),
  sepia: through(mix(palette.Bark, palette.Sand, 0.4)),
  contrast: (level) => grey(soft(0.25, 0.75, level)),
  dark: (level) => grey(0.45 * level),
  reverse: (level) => grey(1 - level),
};

/** The strength at a place, from -1 to 1 each way. */
const masks: Readonly<Record<string, (u: number, v: number) => number>> = {
  zoom: (u, v) => soft(0.2, 0.8, Math.hypot(u, v)),
  // The product of the two sines lies between -1 and 1, so the factor runs from 0.2 to 1. It
  // varies with the angle alone, which makes uneven rays from the middle.
  speed: (u, v) =>
    soft(0.35, 0.95, Math.hypot(u, v)) *
    (0.6 + 0.4 * Math.sin(37 * Math.atan2(u, v)) * Math.sin(11 * Math.atan2(u, v))),
  // The middle of an edge is at distance 1 and a corner at about 1.41, so full strength, from 1.25
  // on, is reached only near the corners.
  burst: (u, v) => soft(0.6, 1.25, Math.hypot(u, v)),
  // The limits are given high first, so the strength falls with distance and leaves a level band
  // across the middle.
  line: (_, v) => soft(0.4, 0.1, Math.abs(v)),
  sepia: (u, v) => soft(0.45, 1.35, Math.hypot(u, v)),
  half: (u) => soft(0.08, -0.08, u),
  outer: (u, v) => soft(0.3, 0.55, Math.hypot(u, v)),
};

export const recipe: Recipe = {
  name: "pictures-screen",
  async make(out) {
    // paint counts u from -1 to 1, which is turned into a level from 0 to 1. Only u matters, so a
    // strip 4 high is enough.
    for (const [name, ramp] of Object.entries(ramps))
      out.write(`assets/ui/screen/${name}ramp.webp`, await paint((u) => [...ramp((u + 1) / 2), 1], 256, 4));
    // White throughout, with the strength in the alpha channel. The endings keep the two sepia
    // files apart.
    for (const [name, mask] of Object.entries(masks))
      out.write(`assets/ui/screen/${name}mask.webp`, await paint((u, v) => [...white, mask(u, v)], 512));
  },
};
