// Chameleon: a hunter with a crest, turret eyes and a spiral tail.
import { ball, pair, trail } from "../../kit/clay";
import type { Vec3 } from "../../kit/mesh";
import { colour, hex, palette } from "../../kit/palette";
import {
  belt,
  boots,
  cape,
  emblem,
  gloves,
  scarf,
  shoulders,
  skirt,
  strap,
  top,
  trousers,
} from "../garments";
import type { Race } from "../race";

/** The tail goes back and rolls up behind the left leg. */
const spiral: Vec3[] = [[0, 0.25, -0.08], [0.03, 0.2, -0.17], [0.08, 0.16, -0.25], [0.16, 0.17, -0.3], ...Array.from({ length: 9 }, (_, i): Vec3 => {
  // In radians, with 0 at the bottom of the curl and growing values running towards positive x,
  // up, over the top and back down. The nine steps go from -0.7 to 5.86, a sweep of 6.56, so the
  // tail closes slightly more than one full turn (about 6.28). A larger step winds it further but
  // puts the points farther apart, which makes the curve more angular. The radius list given to
  // the trail below has 13 entries, matching the four fixed points plus these nine, so change the
  // two together.
  const angle = -0.7 + i * 0.82;
  // Shrinks by the same amount at each step, from 0.13 down to 0.046 at i = 8, which turns the
  // circle into a spiral. One full turn takes about 7.7 steps and so loses about 0.08, more than
  // the clay radii of the two windings that meet there (0.035 and 0.024, together 0.059), and this
  // keeps the tip clear of the outer winding. With more points at this rate the value would drop
  // below zero at i = 13 and throw the points to the opposite side of the centre.
  const radius = 0.13 - i * 0.0105;
  // The curl is centred on x 0.19, y 0.295 and is a tenth narrower than it is high. At i = 1 the
  // angle is 0.12 and the radius 0.1195, which gives about [0.203, 0.176, -0.302], near the lowest
  // point. The depth slips back by only 0.016 in all, so the windings are held apart by the
  // shrinking radius and not by depth. Every point lies behind z -0.2, where the triangle weight
  // in modelHero is 4, so moving the curl forward past that limit would cost it detail.
  return [0.19 + Math.sin(angle) * radius * 0.9, 0.295 - Math.cos(angle) * radius, -0.3 - i * 0.002];
})]; // biome-ignore format: a path

/** Height, depth and size of the comb's bumps, from the brow to the neck. */
const comb = [[0.955, 0.075, 0.034], [1.015, 0.03, 0.042], [1.065, -0.035, 0.047], [1.075, -0.115, 0.047], [1.03, -0.185, 0.044], [0.955, -0.22, 0.038]] as const; // biome-ignore format: a table

export const chameleon: Race = {
  code: "chm",
  word: "chameleon",
  height: 1.8,
  build: {
    hips: [0.116, 0.092, 0.108],
    belly: [0.12, 0.107, 0.116],
    chest: [0.11, 0.1, 0.098],
    foot: [0.056, 0.036, 0.092],
  },
  lumps: [
    ball({ at: [0, 0.765, 0.01], radius: [0.182, 0.155, 0.182], paint: "fur", bone: "Head", blend: 0.03 }),
    ball({ at: [0, 0.705, 0.115], radius: [0.142, 0.072, 0.12], paint: "fur", bone: "Head", blend: 0.05 }),
    // The helmet of the head and the scalloped comb on it.
    ball({
      at: [0, 0.895, -0.07],
      radius: [0.082, 0.145, 0.135],
      turn: [-32, 0, 0],
      paint: "fur",
      bone: "Head",
      blend: 0.05,
    }),
    ...comb.map(([y, z, size]) =>
      ball({ at: [0, y, z], radius: [0.024, size, size], paint: "crest", bone: "Head", blend: 0.012 }),
    ),
    ...pair((side, end) => [
      ball({ at: [side * 0.15, 0.8, 0.09], radius: 0.083, paint: "fur", bone: `Ear${end}`, blend: 0.02 }),
      ball({
        at: [side * 0.176, 0.803, 0.135],
        radius: [0.056, 0.058, 0.05],
        turn: [0, side * 35, 0],
        paint: "light",
        bone: `Ear${end}`,
        blend: 0.006,
      }),
    ]),
    ...trail({
      path: spiral,
      radius: [0.05, 0.044, 0.04, 0.037, 0.035, 0.033, 0.032, 0.03, 0.028, 0.027, 0.025, 0.024, 0.024],
      paint: "fur",
      bone: ["Tail", "Tail", "Tail2"],
    }),
  ],
  marks: [
    {
      on: ["fur"],
      shape: ball({ at: [0, 0.665, 0.14], radius: [0.16, 0.04, 0.16], paint: "light" }),
      soft: 0.003,
    },
    ...([1, -1] as const).flatMap((side) => [
      {
        on: ["fur"],
        shape: ball({
          at: [side * 0.1, 0.93, -0.06],
          radius: [0.05, 0.02, 0.035],
          turn: [0, 0, side * -50],
          paint: "crest",
        }),
      },
      {
        on: ["fur"],
        shape: ball({
          at: [side * 0.17, 0.73, -0.06],
          radius: [0.05, 0.016, 0.04],
          turn: [0, 0, side * 20],
          paint: "crest",
        }),
      },
      {
        on: ["fur"],
        shape: ball({
          at: [side * 0.17, 0.69, -0.04],
          radius: [0.05, 0.013, 0.035],
          turn: [0, 0, side * 20],
          paint: "crest",
        }),
      },
    ]),
  ],
  coats: [
    {
      fur: colour("#3FA7A0"),
      light: colour("#D9F0D0"),
      crest: palette.Honey,
      hand: colour("#3FA7A0"),
      foot: colour("#3FA7A0"),
    },
    {
      fur: colour("#E58F4E"),
      light: palette.Cream,
      crest: palette.Brick,
      hand: colour("#E58F4E"),
      foot: colour("#E58F4E"),
    },
    {
      fur: colour("#6A6FB8"),
      light: palette.Snow,
      crest: palette.Rose,
      hand: colour("#6A6FB8"),
      foot: colour("#6A6FB8"),
    },
    {
      fur: colour("#D3667C"),
      light: palette.Cream,
      crest: palette.Plum,
      hand: colour("#D3667C"),
      foot: colour("#D3667C"),
    },
    {
      fur: colour("#EFC85A"),
      light: palette.Snow,
      crest: palette.Water,
      hand: colour("#EFC85A"),
      foot: colour("#EFC85A"),
    },
  ],
  face: {
    at: [0, 0.775],
    width: 0.5,
    eyes: { x: 0.168, y: 0.8, size: 0.032, tall: 1.15 },
    mouth: { y: 0.712, wide: 0.09, plain: true },
    cheeks: { x: 0.1, y: 0.725, paint: hex.Cream },
  },
  temper: { carry: -16, pace: 0.54, bounce: 0.6, sway: 1.6 },
  suits: [
    [
      top({ paint: "Sand", sleeves: 1.2, trim: "Bark" }),
      top({ paint: "Bark", sleeves: 0, thick: 0.021, from: 0.25, to: 0.9 }),
      trousers({ paint: "Plum", to: 1.3 }),
      strap({ paint: "Honey" }),
      belt({ paint: "Ink", pouch: "Sand" }),
      scarf({ paint: "Brick" }),
    ],
    [
      top({ paint: "Apricot", sleeves: 1.5 }),
      trousers({ paint: "Bark" }),
      belt({ pouch: "Plum" }),
      scarf({ paint: "Plum" }),
      boots({ paint: "Bark", cuff: "Apricot" }),
    ],
    [
      top({ paint: "Ink", sleeves: 1.7, trim: "Brick" }),
      skirt({ paint: "Ink", to: 0.12, open: 0.06, trim: "Brick" }),
      trousers({ paint: "Bark", to: 2 }),
      belt({ paint: "Honey", buckle: "Brick" }),
      strap({ paint: "Honey" }),
      shoulders({ paint: "Brick", rim: "Honey", size: 0.054 }),
      cape({ paint: "Plum", to: 0.32 }),
      emblem({ paint: "Honey", shape: "moon" }),
      gloves({ paint: "Bark" }),
      boots({ paint: "Ink", cuff: "Honey" }),
    ],
  ],
};
