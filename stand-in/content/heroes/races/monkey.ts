// Monkey: a summoner with round side ears, a heart-shaped face and long arms.

import { ball, limb, pair, trail } from "../../kit/clay";
import { triples } from "../../kit/mesh";
import { colour, palette } from "../../kit/palette";
import { belt, boots, cape, emblem, gloves, scarf, shoulders, skirt, top, trousers } from "../garments";
import type { Race } from "../race";

export const monkey: Race = {
  code: "mnk",
  word: "monkey",
  height: 1.3,
  build: {
    joints: {
      Fore_L: [0.221, 0.45, 0.005],
      Hand_L: [0.333, 0.375, 0.02],
      mount_Hand_L: [0.371, 0.348, 0.034],
    },
    hips: [0.12, 0.092, 0.108],
    belly: [0.128, 0.108, 0.122],
    arm: [0.046, 0.041, 0.043],
    hand: 0.062,
    foot: [0.06, 0.036, 0.095],
  },
  crown: 0.972,
  lumps: [
    ball({ at: [0, 0.8, -0.015], radius: [0.198, 0.178, 0.178], paint: "fur", bone: "Head", blend: 0.03 }),
    ball({ at: [0, 0.708, 0.075], radius: [0.135, 0.085, 0.12], paint: "light", bone: "Head", blend: 0.045 }),
    ball({ at: [0, 0.757, 0.19], radius: [0.022, 0.013, 0.014], paint: "nose", bone: "Head", blend: 0.008 }),
    ...pair((side, end) => [
      ball({
        at: [side * 0.232, 0.79, -0.02],
        radius: [0.078, 0.086, 0.034],
        turn: [0, side * -18, 0],
        paint: "fur",
        bone: `Ear${end}`,
        blend: 0.015,
      }),
    ]),
    limb({
      from: [0, 0.95, 0],
      to: [0.03, 1.05, 0.03],
      radius: [0.045, 0.012],
      paint: "fur",
      bone: "Head",
      blend: 0.03,
    }),
    limb({
      from: [-0.03, 0.95, 0],
      to: [-0.045, 1.02, 0.04],
      radius: [0.04, 0.012],
      paint: "fur",
      bone: "Head",
      blend: 0.02,
    }),
    ...trail({
      path: triples(
        0,
        0.25,
        -0.09,
        0,
        0.19,
        -0.2,
        -0.05,
        0.2,
        -0.32,
        -0.12,
        0.32,
        -0.38,
        -0.14,
        0.45,
        -0.34,
        -0.1,
        0.5,
        -0.27,
        -0.07,
        0.44,
        -0.25,
      ),
      radius: [0.03, 0.028, 0.027, 0.027, 0.027, 0.028, 0.026],
      paint: "fur",
      bone: ["Tail", "Tail", "Tail", "Tail2"],
    }),
  ],
  marks: [
    ...([1, -1] as const).flatMap((side) => [
      {
        on: ["fur"],
        shape: ball({ at: [side * 0.07, 0.79, 0.17], radius: [0.078, 0.085, 0.12], paint: "light" }),
      },
      {
        on: ["fur"],
        shape: ball({ at: [side * 0.24, 0.79, 0.03], radius: [0.046, 0.055, 0.05], paint: "light" }),
      },
    ]),
  ],
  coats: [
    {
      fur: colour("#9A6240"),
      light: colour("#F6D3A5"),
      nose: colour("#7A4A35"),
      hand: colour("#F6D3A5"),
      foot: colour("#F6D3A5"),
    },
    {
      fur: colour("#E0A04E"),
      light: palette.Cream,
      nose: palette.Bark,
      hand: palette.Cream,
      foot: palette.Cream,
    },
    {
      fur: colour("#57495A"),
      light: colour("#D9B79A"),
      nose: palette.Ink,
      hand: colour("#D9B79A"),
      foot: colour("#D9B79A"),
    },
    {
      fur: colour("#E9E0D0"),
      light: colour("#EBA9A0"),
      nose: palette.Brick,
      hand: colour("#EBA9A0"),
      foot: colour("#EBA9A0"),
    },
    {
      fur: colour("#B5523C"),
      light: palette.Sand,
      nose: palette.Plum,
      hand: palette.Sand,
      foot: palette.Sand,
    },
  ],
  face: {
    at: [0, 0.785],
    width: 0.46,
    eyes: { x: 0.074, y: 0.802, size: 0.031, tall: 1.35 },
    mouth: { y: 0.708, wide: 0.05 },
    cheeks: { x: 0.112, y: 0.745 },
  },
  temper: { carry: 66, hang: 62, pace: 0.46, sway: 1.5, bounce: 1.3 },
  suits: [
    [
      top({ paint: "Honey", sleeves: 0.5, trim: "Brick", hem: false }),
      skirt({ paint: "Honey", to: 0.15, flare: 0.05, trim: "Brick" }),
      belt({ paint: "Brick", buckle: "Cream" }),
      emblem({ paint: "Brick", shape: "sun" }),
      scarf({ paint: "Water", thick: 0.024, end: false }),
    ],
    [
      top({ paint: "Water", sleeves: 0.8, trim: "Honey" }),
      trousers({ paint: "Sand", to: 1.2 }),
      belt({ pouch: "Brick" }),
      scarf({ paint: "Apricot" }),
    ],
    [
      top({ paint: "Brick", sleeves: 0.9, trim: "Honey" }),
      skirt({ paint: "Plum", to: 0.09, trim: "Honey", open: 0.06 }),
      trousers({ paint: "Sand", to: 1.6 }),
      belt({ paint: "Honey", buckle: "Water" }),
      gloves({ paint: "Honey" }),
      shoulders({ paint: "Honey", rim: "Plum" }),
      cape({ paint: "Honey", to: 0.3 }),
      emblem({ paint: "Honey", shape: "star" }),
      boots({ paint: "Bark", cuff: "Honey" }),
    ],
  ],
};
