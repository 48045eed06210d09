// Sheep: a healer, a cloud on stick legs.
import { ball, limb, pair } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { belt, boots, cape, emblem, scarf, shoulders, skirt, top } from "../garments";
import type { Race } from "../race";

/** The curls of the fleece on the head: side, height, depth, size. */
const curls = [
  [0, 0.95, 0.07, 0.085], [0, 0.985, -0.05, 0.095], [0, 0.9, -0.16, 0.1], [0, 0.76, -0.17, 0.1],
  [0.11, 0.93, 0.055, 0.08], [0.13, 0.93, -0.06, 0.095], [0.175, 0.83, -0.03, 0.085], [0.12, 0.83, -0.13, 0.1], [0.125, 0.71, -0.11, 0.09],
] as const; // biome-ignore format: a table of curls

export const sheep: Race = {
  code: "shp",
  word: "sheep",
  height: 1.5,
  build: {
    hips: [0.145, 0.1, 0.132],
    belly: [0.158, 0.115, 0.145],
    chest: [0.128, 0.1, 0.116],
    arm: [0.05, 0.046, 0.036],
    leg: [0.04, 0.031, 0.031],
    foot: [0.045, 0.034, 0.062],
    hand: 0.05,
  },
  lumps: [
    ball({ at: [0, 0.77, 0.02], radius: [0.168, 0.165, 0.165], paint: "skin", bone: "Head", blend: 0.03 }),
    ball({ at: [0, 0.71, 0.135], radius: [0.08, 0.06, 0.07], paint: "skin", bone: "Head", blend: 0.05 }),
    ball({ at: [0, 0.735, 0.198], radius: [0.02, 0.012, 0.012], paint: "nose", bone: "Head", blend: 0.006 }),
    ...curls.flatMap(([x, y, z, size]) =>
      (x === 0 ? [0] : [x, -x]).map((side) =>
        ball({ at: [side, y, z], radius: size, paint: "fur", bone: "Head", blend: 0.025 }),
      ),
    ),
    ...pair((side, end) => [
      limb({
        from: [side * 0.18, 0.785, 0.02],
        to: [side * 0.315, 0.735, 0.035],
        radius: [0.036, 0.046],
        flat: [0.5, [0, 1, 0.7]],
        paint: "skin",
        bone: `Ear${end}`,
        blend: 0.015,
      }),
      ball({ at: [side * 0.105, 0.235, 0.03], radius: 0.07, paint: "fur", bone: "Hips", blend: 0.02 }),
      ball({ at: [side * 0.08, 0.23, -0.085], radius: 0.07, paint: "fur", bone: "Hips", blend: 0.02 }),
    ]),
    ball({ at: [0, 0.225, 0.09], radius: 0.068, paint: "fur", bone: "Hips", blend: 0.02 }),
    ball({ at: [0, 0.28, -0.165], radius: 0.056, paint: "fur", bone: "Tail", blend: 0.012 }),
  ],
  marks: [
    ...([1, -1] as const).map((side) => ({
      on: ["skin"],
      shape: ball({ at: [side * 0.27, 0.74, 0.075], radius: [0.05, 0.025, 0.035], paint: "inner" }),
    })),
    // Below the fleece the legs are bare.
    { on: ["fur"], shape: { paint: "skin", distance: (_x, y) => y - 0.168 } },
  ],
  coats: [
    {
      fur: palette.Snow,
      skin: colour("#F2C9A0"),
      nose: palette.Rose,
      inner: palette.Rose,
      hand: colour("#F2C9A0"),
      foot: colour("#6B4A45"),
    },
    {
      fur: colour("#F8E7C0"),
      skin: colour("#B48D7B"),
      nose: palette.Rose,
      inner: palette.Rose,
      hand: colour("#B48D7B"),
      foot: palette.Ink,
    },
    {
      fur: colour("#8C7F8B"),
      skin: colour("#E9D3C0"),
      nose: palette.Rose,
      inner: palette.Rose,
      hand: colour("#E9D3C0"),
      foot: palette.Ink,
    },
    {
      fur: colour("#F3C2C0"),
      skin: palette.Cream,
      nose: palette.Brick,
      inner: palette.Rose,
      hand: palette.Cream,
      foot: palette.Plum,
    },
    {
      fur: colour("#B9D3EA"),
      skin: palette.Cream,
      nose: palette.Rose,
      inner: palette.Rose,
      hand: palette.Cream,
      foot: palette.Night,
    },
  ],
  face: {
    at: [0, 0.775],
    width: 0.42,
    eyes: { x: 0.076, y: 0.79, size: 0.03, tall: 1.35 },
    mouth: { y: 0.7, wide: 0.032 },
    cheeks: { x: 0.11, y: 0.74 },
  },
  temper: { carryLeft: 66, carry: 4, hang: 58, pace: 0.42, bounce: 1.3 },
  suits: [
    [
      top({ paint: "Rose", sleeves: 0.9, from: 0.3, trim: "Cream" }),
      belt({ paint: "Cream", at: 0.34 }),
      scarf({ paint: "Honey", thick: 0.024, end: false }),
      emblem({ paint: "Cream", shape: "heart" }),
    ],
    [
      top({ paint: "Sky", sleeves: 1.4, trim: "Snow" }),
      skirt({ paint: "Sky", to: 0.14, flare: 0.03, trim: "Snow" }),
      belt({ pouch: "Honey" }),
      scarf({ paint: "Rose" }),
    ],
    [
      top({ paint: "Snow", sleeves: 1.7, trim: "Honey" }),
      skirt({ paint: "Snow", to: 0.07, trim: "Honey", flare: 0.05 }),
      belt({ paint: "Honey", buckle: "Rose" }),
      shoulders({ paint: "Honey", rim: "Rose", size: 0.055 }),
      cape({ paint: "Rose", wide: 0.16 }),
      emblem({ paint: "Honey", shape: "sun" }),
      boots({ paint: "Honey" }),
    ],
  ],
};
