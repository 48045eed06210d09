// Wolf: a swordsman with a ruff, a pointed muzzle and a brush of a tail.

import { ball, limb, pair, trail } from "../../kit/clay";
import { triples } from "../../kit/mesh";
import { colour, palette } from "../../kit/palette";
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

export const wolf: Race = {
  code: "wlf",
  word: "wolf",
  height: 1.7,
  build: { chest: [0.126, 0.106, 0.108] },
  lumps: [
    ball({ at: [0, 0.79, -0.01], radius: [0.2, 0.18, 0.18], paint: "fur", bone: "Head", blend: 0.03 }),
    limb({
      from: [0, 0.745, 0.1],
      to: [0, 0.727, 0.245],
      radius: [0.096, 0.046],
      paint: "fur",
      bone: "Head",
      blend: 0.05,
    }),
    ball({ at: [0, 0.756, 0.286], radius: [0.026, 0.02, 0.02], paint: "nose", bone: "Head", blend: 0.004 }),
    ...pair((side, end) => [
      limb({
        from: [side * 0.13, 0.735, 0.01],
        to: [side * 0.275, 0.69, -0.015],
        radius: [0.078, 0.014],
        paint: "fur",
        bone: "Head",
        blend: 0.04,
      }),
      limb({
        from: [side * 0.11, 0.68, 0.01],
        to: [side * 0.215, 0.605, 0],
        radius: [0.07, 0.014],
        paint: "light",
        bone: "Head",
        blend: 0.03,
      }),
      limb({
        from: [side * 0.112, 0.91, -0.01],
        to: [side * 0.158, 1.085, -0.015],
        radius: [0.07, 0.012],
        flat: [0.5, [side * 0.35, 0, 1]],
        paint: "fur",
        bone: `Ear${end}`,
        blend: 0.025,
      }),
    ]),
    ball({ at: [0, 0.5, 0.06], radius: [0.085, 0.08, 0.06], paint: "light", bone: "Chest", blend: 0.03 }),
    ...trail({
      path: triples(0, 0.26, -0.09, 0.015, 0.245, -0.19, 0.03, 0.3, -0.3, 0.04, 0.43, -0.37),
      radius: [0.036, 0.06, 0.088, 0.016],
      paint: "fur",
      bone: ["Tail", "Tail2", "Tail2"],
    }),
  ],
  marks: [
    {
      on: ["fur"],
      shape: ball({ at: [0, 0.685, 0.2], radius: [0.11, 0.052, 0.16], paint: "light" }),
      soft: 0.004,
    },
    { on: ["fur"], shape: ball({ at: [0.05, 0.44, -0.37], radius: 0.075, paint: "light" }) },
    ...([1, -1] as const).flatMap((side) => [
      {
        on: ["fur"],
        shape: limb({
          from: [side * 0.122, 0.93, 0.045],
          to: [side * 0.15, 1.03, 0.02],
          radius: [0.034, 0.01],
          paint: "inner",
        }),
      },
      {
        on: ["fur"],
        shape: ball({
          at: [side * 0.078, 0.856, 0.17],
          radius: [0.026, 0.017, 0.04],
          turn: [0, 0, side * 18],
          paint: "light",
        }),
      },
      {
        on: ["fur"],
        shape: ball({ at: [side * 0.15, 0.7, 0.09], radius: [0.08, 0.055, 0.11], paint: "light" }),
        soft: 0.004,
      },
    ]),
  ],
  coats: [
    {
      fur: colour("#7C86A3"),
      light: palette.Cream,
      inner: palette.Rose,
      nose: palette.Ink,
      hand: palette.Cream,
      foot: palette.Cream,
    },
    {
      fur: colour("#B98A62"),
      light: palette.Cream,
      inner: palette.Rose,
      nose: palette.Ink,
      hand: palette.Cream,
      foot: palette.Cream,
    },
    {
      fur: colour("#67628A"),
      light: palette.Stone,
      inner: palette.Plum,
      nose: palette.Ink,
      hand: palette.Stone,
      foot: palette.Stone,
    },
    {
      fur: colour("#E4DFD6"),
      light: palette.Snow,
      inner: palette.Rose,
      nose: palette.Plum,
      hand: palette.Snow,
      foot: palette.Snow,
    },
    {
      fur: colour("#A64F3E"),
      light: palette.Sand,
      inner: palette.Apricot,
      nose: palette.Ink,
      hand: palette.Ink,
      foot: palette.Ink,
    },
  ],
  face: {
    at: [0, 0.79],
    width: 0.49,
    eyes: { x: 0.095, y: 0.8, size: 0.031, tall: 1.3 },
    mouth: { y: 0.7, wide: 0.04 },
    cheeks: { x: 0.135, y: 0.755 },
  },
  temper: { pace: 0.52 },
  suits: [
    [
      top({ paint: "Brick", sleeves: 0.8, trim: "Honey", hem: false }),
      skirt({ paint: "Brick", to: 0.16, flare: 0.03, trim: "Honey" }),
      trousers({ paint: "Night", to: 1.5 }),
      belt({ pouch: "Bark" }),
      boots({ paint: "Bark", cuff: "Sand" }),
      scarf({ paint: "Honey" }),
    ],
    [
      top({ paint: "Water", sleeves: 1.4 }),
      top({ paint: "Bark", sleeves: 0, thick: 0.022, from: 0.3 }),
      trousers({ paint: "Ink" }),
      strap({ paint: "Honey" }),
      belt({ paint: "Ink", pouch: "Honey" }),
      boots({ paint: "Ink", cuff: "Water" }),
      gloves({ paint: "Bark" }),
    ],
    [
      top({ paint: "Night", sleeves: 1.7 }),
      top({ paint: "Snow", sleeves: 0, thick: 0.026, from: 0.36, trim: "Honey" }),
      skirt({ paint: "Night", to: 0.14, trim: "Honey", open: 0.05 }),
      belt({ paint: "Brick" }),
      shoulders({ paint: "Snow", rim: "Honey" }),
      cape({ paint: "Brick", to: 0.32 }),
      emblem({ paint: "Honey", shape: "moon" }),
      boots({ paint: "Snow", cuff: "Honey" }),
    ],
  ],
};
