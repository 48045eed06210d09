// Panda: a monk shaped like a pear, with two black balls for ears.
import { ball, pair } from "../../kit/clay";
import { colour, hex, palette } from "../../kit/palette";
import {
  belt,
  boots,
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

export const panda: Race = {
  code: "pnd",
  word: "panda",
  height: 0.8,
  rigScale: 0.8,
  build: {
    joints: {
      Hips: [0, 0.235, 0],
      Arm_L: [0.135, 0.53, 0.005],
      Fore_L: [0.231, 0.493, 0.01],
      Hand_L: [0.307, 0.462, 0.022],
      mount_Hand_L: [0.349, 0.444, 0.034],
      Leg_L: [0.088, 0.18, 0],
      Shin_L: [0.09, 0.115, 0.006],
      Foot_L: [0.092, 0.045, 0],
      Tail: [0, 0.24, -0.15],
      Tail2: [0, 0.24, -0.19],
    },
    hips: [0.182, 0.13, 0.168],
    belly: [0.178, 0.13, 0.168],
    chest: [0.145, 0.112, 0.128],
    arm: [0.056, 0.05, 0.05],
    hand: 0.064,
    leg: [0.072, 0.066, 0.06],
    foot: [0.066, 0.042, 0.088],
  },
  lumps: [
    ball({ at: [0, 0.78, 0], radius: [0.235, 0.188, 0.185], paint: "fur", bone: "Head", blend: 0.03 }),
    ...pair((side, end) => [
      ball({
        at: [side * 0.12, 0.71, 0.045],
        radius: [0.125, 0.085, 0.11],
        paint: "fur",
        bone: "Head",
        blend: 0.06,
      }),
      ball({
        at: [side * 0.165, 0.945, -0.02],
        radius: [0.082, 0.082, 0.055],
        paint: "dark",
        bone: `Ear${end}`,
        blend: 0.012,
      }),
    ]),
    ball({ at: [0, 0.718, 0.158], radius: [0.064, 0.046, 0.046], paint: "fur", bone: "Head", blend: 0.03 }),
    ball({ at: [0, 0.742, 0.203], radius: [0.026, 0.017, 0.014], paint: "nose", bone: "Head", blend: 0.004 }),
    ball({ at: [0, 0.24, -0.17], radius: 0.046, paint: "fur", bone: "Tail", blend: 0.015 }),
  ],
  marks: [
    ...([1, -1] as const).flatMap((side) => [
      {
        on: ["fur"],
        shape: ball({
          at: [side * 0.102, 0.775, 0.16],
          radius: [0.052, 0.068, 0.12],
          turn: [0, 0, side * 32],
          paint: "dark",
        }),
      },
      {
        on: ["fur"],
        shape: { paint: "dark", distance: (x: number, y: number) => Math.max(0.14 - side * x, y - 0.6) },
      },
    ]),
    { on: ["fur"], shape: { paint: "dark", distance: (_x, y) => y - 0.16 } },
    { on: ["fur"], shape: { paint: "dark", distance: (_x, y) => Math.abs(y - 0.53) - 0.05 } },
  ],
  coats: [
    { fur: palette.Snow, dark: palette.Ink, nose: palette.Ink, hand: palette.Ink, foot: palette.Ink },
    {
      fur: palette.Cream,
      dark: colour("#8A5140"),
      nose: palette.Ink,
      hand: colour("#8A5140"),
      foot: colour("#8A5140"),
    },
    {
      fur: colour("#D5D3DD"),
      dark: colour("#4C5578"),
      nose: palette.Ink,
      hand: colour("#4C5578"),
      foot: colour("#4C5578"),
    },
    {
      fur: colour("#F5C9A6"),
      dark: colour("#A8483A"),
      nose: palette.Ink,
      hand: colour("#A8483A"),
      foot: colour("#A8483A"),
    },
    {
      fur: colour("#F3D3DA"),
      dark: colour("#7B4B78"),
      nose: palette.Ink,
      hand: colour("#7B4B78"),
      foot: colour("#7B4B78"),
    },
  ],
  face: {
    at: [0, 0.775],
    width: 0.5,
    eyes: { x: 0.094, y: 0.782, size: 0.026, tall: 1.25 },
    iris: hex.Bark,
    lid: hex.Cream,
    mouth: { y: 0.702, wide: 0.036 },
    cheeks: { x: 0.158, y: 0.712 },
  },
  temper: { carryLeft: "free", carry: 0, hang: 50, gait: "waddle", pace: 0.44, bounce: 1.2 },
  suits: [
    [
      top({ paint: "Brick", sleeves: 0.9, trim: "Honey" }),
      openFront({ paint: "Cream", on: ["Brick"], from: 0.5, wide: 0.05 }),
      belt({ paint: "Honey", buckle: "Honey", at: 0.4 }),
      trousers({ paint: "Cream", to: 1.2, waist: 0.3 }),
    ],
    [
      top({ paint: "Honey", sleeves: 1.2, trim: "Brick" }),
      trousers({ paint: "Water", to: 1.4 }),
      belt({ paint: "Brick", buckle: "Cream", pouch: "Bark" }),
      scarf({ paint: "Brick", end: false, thick: 0.024 }),
    ],
    [
      top({ paint: "Plum", sleeves: 1.6, trim: "Honey" }),
      skirt({ paint: "Plum", to: 0.11, open: 0.09, trim: "Honey" }),
      trousers({ paint: "Cream", to: 1.8 }),
      belt({ paint: "Honey", buckle: "Brick" }),
      shoulders({ paint: "Honey", rim: "Brick", size: 0.06 }),
      cape({ paint: "Brick", wide: 0.18 }),
      emblem({ paint: "Honey", shape: "sun", size: 0.045 }),
      gloves({ paint: "Cream", cuff: "Honey" }),
      boots({ paint: "Ink", cuff: "Honey" }),
    ],
  ],
};
