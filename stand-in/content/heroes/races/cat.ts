// Cat: a card player with wide whisker cheeks and a tail like a question mark.
import { ball, limb, pair, trail } from "../../kit/clay";
import { pairs, triples, type Vec3 } from "../../kit/mesh";
import { colour, hex, palette } from "../../kit/palette";
import {
  belt,
  boots,
  buttons,
  cape,
  emblem,
  gloves,
  openFront,
  scarf,
  shoulders,
  skirt,
  top,
  trousers,
} from "../garments";
import type { Race } from "../race";

/** From behind the tail goes up on the left and rolls over like a question mark. */
const questionMark: Vec3[] = triples(0, 0.26, -0.09, 0.07, 0.21, -0.19, 0.17, 0.235, -0.25, 0.225, 0.33, -0.26, 0.225, 0.43, -0.26, 0.26, 0.5, -0.26, 0.325, 0.535, -0.26, 0.375, 0.585, -0.26, 0.37, 0.655, -0.26, 0.31, 0.69, -0.26, 0.245, 0.66, -0.26); // biome-ignore format: a path

export const cat: Race = {
  code: "cat",
  word: "cat",
  height: 1.6,
  build: { hips: [0.12, 0.094, 0.108], belly: [0.123, 0.107, 0.116], chest: [0.112, 0.102, 0.1] },
  lumps: [
    ball({ at: [0, 0.785, 0], radius: [0.225, 0.175, 0.178], paint: "fur", bone: "Head", blend: 0.03 }),
    ...pair((side, end) => [
      limb({
        from: [side * 0.12, 0.73, 0.04],
        to: [side * 0.285, 0.708, 0.02],
        radius: [0.095, 0.016],
        paint: "fur",
        bone: "Head",
        blend: 0.05,
      }),
      ball({
        at: [side * 0.032, 0.716, 0.158],
        radius: [0.046, 0.034, 0.036],
        paint: "light",
        bone: "Head",
        blend: 0.022,
      }),
      limb({
        from: [side * 0.128, 0.9, 0],
        to: [side * 0.182, 1.04, -0.005],
        radius: [0.078, 0.014],
        flat: [0.45, [side * 0.4, 0, 1]],
        paint: "fur",
        bone: `Ear${end}`,
        blend: 0.025,
      }),
    ]),
    ball({ at: [0, 0.745, 0.182], radius: [0.019, 0.013, 0.014], paint: "nose", bone: "Head", blend: 0.004 }),
    ...trail({
      path: questionMark,
      radius: [0.038, 0.036, 0.035, 0.035, 0.035, 0.036, 0.037, 0.038, 0.039, 0.039, 0.037],
      paint: "fur",
      bone: ["Tail", "Tail", "Tail", "Tail2"],
    }),
  ],
  marks: [
    ...([1, -1] as const).flatMap((side) => [
      {
        on: ["fur"],
        shape: limb({
          from: [side * 0.138, 0.92, 0.05],
          to: [side * 0.172, 1, 0.03],
          radius: [0.036, 0.01],
          paint: "inner",
        }),
      },
      {
        on: ["fur"],
        shape: limb({
          from: [side * 0.17, 0.8, 0.1],
          to: [side * 0.26, 0.79, 0.04],
          radius: [0.006, 0.014],
          paint: "stripe",
        }),
      },
      {
        on: ["fur"],
        shape: limb({
          from: [side * 0.18, 0.765, 0.1],
          to: [side * 0.26, 0.745, 0.04],
          radius: [0.006, 0.014],
          paint: "stripe",
        }),
      },
      {
        on: ["fur"],
        shape: limb({
          from: [side * 0.042, 0.89, 0.15],
          to: [side * 0.05, 0.97, 0.05],
          radius: [0.007, 0.014],
          paint: "stripe",
        }),
      },
    ]),
    {
      on: ["fur"],
      shape: limb({ from: [0, 0.875, 0.16], to: [0, 0.975, 0.04], radius: [0.007, 0.015], paint: "stripe" }),
    },
    ...pairs(0.2, 0.27, 0.225, 0.36, 0.24, 0.45).map(([x = 0, y = 0]) => ({
      on: ["fur"],
      shape: ball({ at: [x, y, -0.28], radius: [0.06, 0.016, 0.07], paint: "stripe" }),
    })),
    { on: ["fur"], shape: ball({ at: [0.25, 0.67, -0.26], radius: 0.065, paint: "light" }) },
  ],
  coats: [
    {
      fur: colour("#F2A65A"),
      light: palette.Cream,
      stripe: palette.Brick,
      inner: palette.Rose,
      nose: palette.Rose,
      hand: palette.Cream,
      foot: palette.Cream,
    },
    {
      fur: colour("#B8AEA8"),
      light: palette.Snow,
      stripe: colour("#776E7E"),
      inner: palette.Rose,
      nose: palette.Rose,
      hand: palette.Snow,
      foot: palette.Snow,
    },
    {
      fur: colour("#6B6079"),
      light: palette.Snow,
      stripe: palette.Ink,
      inner: palette.Rose,
      nose: palette.Rose,
      hand: palette.Snow,
      foot: palette.Snow,
    },
    {
      fur: colour("#F4E3C6"),
      light: palette.Snow,
      stripe: colour("#C08A64"),
      inner: palette.Rose,
      nose: palette.Plum,
      hand: colour("#9A6248"),
      foot: colour("#9A6248"),
    },
    {
      fur: colour("#8FA9CF"),
      light: palette.Snow,
      stripe: colour("#5D77A6"),
      inner: palette.Rose,
      nose: palette.Rose,
      hand: palette.Snow,
      foot: palette.Snow,
    },
  ],
  face: {
    at: [0, 0.785],
    width: 0.52,
    eyes: { x: 0.1, y: 0.785, size: 0.034, tall: 1.3 },
    iris: hex.Moss,
    mouth: { y: 0.722, wide: 0.042 },
    cheeks: { x: 0.162, y: 0.728 },
  },
  temper: { carry: -22, pace: 0.46, sway: 1.3 },
  suits: [
    [
      top({ paint: "Cream", sleeves: 1.7, trim: "Rose", hem: false }),
      top({ paint: "Plum", sleeves: 0, thick: 0.021, from: 0.2, to: 0.98 }),
      openFront({ paint: "Cream", on: ["Plum"], from: 0.45, wide: 0.075 }),
      buttons({ paint: "Honey", from: 0.28, to: 0.44 }),
      trousers({ paint: "Night", to: 1.7 }),
      boots({ paint: "Ink", high: 0.6 }),
      scarf({ paint: "Brick", thick: 0.02 }),
    ],
    [
      top({ paint: "Rose", sleeves: 1.5, trim: "Cream" }),
      trousers({ paint: "Bark" }),
      belt({ pouch: "Honey" }),
      scarf({ paint: "Water" }),
      boots({ paint: "Bark", cuff: "Honey" }),
    ],
    [
      top({ paint: "Ink", sleeves: 1.8, trim: "Honey" }),
      skirt({ paint: "Ink", to: 0.08, open: 0.08, trim: "Brick" }),
      trousers({ paint: "Brick", to: 2 }),
      belt({ paint: "Honey", buckle: "Brick" }),
      gloves({ paint: "Snow", cuff: "Honey" }),
      shoulders({ paint: "Brick", rim: "Honey", size: 0.052 }),
      cape({ paint: "Plum", to: 0.31 }),
      emblem({ paint: "Brick", shape: "heart" }),
      boots({ paint: "Ink", cuff: "Honey" }),
    ],
  ],
};
