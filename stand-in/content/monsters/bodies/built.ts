// Monsters that somebody has built: a post of wood and straw, a lantern, and a barrel on legs.
import { ball, block, limb, pair, ring } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, feet, hitMark, patch, skeleton, smile } from "../body";

// biome-ignore format: one lump a line
export const post: Body = {
  joints: skeleton(["Head", "Body", [0, 0.64, 0]], ["Arm_", "Body", [0.12, 0.56, 0]]),
  face: [0.66, 0.66],
  portrait: [0.74, 0.72],
  shoe: "wood",
  triangles: 380,
  colours: { skin: colour("#F3DDB0"), straw: palette.Honey, wood: palette.Bark, cloth: palette.Water },
  lumps: [
    limb({ from: [0, 0.04, 0], to: [0, 0.4, 0], radius: 0.042, paint: "wood", bone: "Body" }),
    ...pair((side) => limb({ from: [0, 0.04, 0], to: [side * 0.15, 0.035, 0.04], radius: 0.04, paint: side > 0 ? "sock" : "wood", bone: "Body", blend: 0.008 })),
    ball({ at: [0, 0.45, 0], radius: [0.165, 0.195, 0.135], paint: "straw", bone: "Body", blend: 0.008 }),
    ring({ at: [0, 0.635, 0], radius: 0.075, thick: 0.028, paint: "cloth", bone: "Body", blend: 0.006 }),
    ball({ at: [0, 0.785, 0], radius: [0.165, 0.14, 0.14], paint: "skin", bone: "Head", blend: 0.006 }),
    limb({ from: [0, 0.775, 0.13], to: [0, 0.775, 0.19], radius: [0.026, 0.015], paint: "Apricot", bone: "Head", blend: 0.005 }),
    ...[-1, 0, 1].map((i) => limb({ from: [0, 0.91, 0], to: [i * 0.07, 0.985 - Math.abs(i) * 0.02, 0], radius: [0.03, 0.02], paint: "straw", bone: "Head", blend: 0.006 })),
    ...pair((side, end) => [
      limb({ from: [side * 0.12, 0.55, 0], to: [side * 0.29, 0.57, 0], radius: 0.028, paint: "wood", bone: `Arm${end}`, blend: 0.006 }),
      ball({ at: [side * 0.31, 0.572, 0], radius: 0.052, paint: "cloth", bone: `Arm${end}`, blend: 0.006 }),
    ]),
  ],
  marks: [
    ...face({ at: [0.068, 0.805, 0.13], size: 0.024, on: "skin" }),
    ...smile([0, 0.722, 0.16], 0.04, "skin"),
    ...hitMark([0, 0.45, 0.15], 0.115, ["straw"]),
  ],
};

// biome-ignore format: one lump a line
export const lamp: Body = {
  joints: skeleton(["Head", "Body", [0, 0.4, 0]], ["Top", "Head", [0, 0.78, 0]]),
  face: [0.58, 0.5],
  portrait: [0.7, 0.66],
  triangles: 560,
  colours: { skin: palette.Stone, dark: colour("#4A4456"), light: colour("#FFE08A"), roof: palette.Water },
  lumps: [
    block({ at: [0, 0.05, 0], half: [0.17, 0.05, 0.17], round: 0.03, paint: "skin", bone: "Body" }),
    limb({ from: [0, 0.08, 0], to: [0, 0.4, 0], radius: [0.055, 0.035], paint: "dark", bone: "Body", blend: 0.02 }),
    ring({ at: [0, 0.41, 0], radius: 0.125, thick: 0.035, paint: "dark", bone: "Head", blend: 0.006 }),
    ball({ at: [0, 0.57, 0], radius: [0.17, 0.175, 0.17], paint: "light", bone: "Head", blend: 0.004 }),
    ball({ at: [0, 0.555, 0.17], radius: 0.02, paint: "Apricot", bone: "Head", blend: 0.005 }),
    ...pair((side) => limb({ from: [side * 0.135, 0.42, 0], to: [side * 0.185, 0.73, 0], radius: 0.024, paint: "dark", bone: "Head", blend: 0.006 })),
    limb({ from: [0, 0.42, -0.135], to: [0, 0.73, -0.185], radius: 0.024, paint: "dark", bone: "Head", blend: 0.006 }),
    ball({ at: [0, 0.745, 0], radius: [0.235, 0.04, 0.235], paint: "roof", bone: "Top", blend: 0.006 }),
    limb({ from: [0, 0.76, 0], to: [0, 0.87, 0], radius: [0.13, 0.03], paint: "roof", bone: "Top", blend: 0.03 }),
    ring({ at: [0, 0.93, 0], radius: 0.05, thick: 0.024, turn: [90, 0, 0], paint: "dark", bone: "Top", blend: 0.006 }),
  ],
  marks: [
    ...face({ at: [0.066, 0.595, 0.155], size: 0.025, on: "light" }),
    ...smile([0, 0.515, 0.165], 0.032, "light"),
  ],
};

// biome-ignore format: one lump a line
export const machine: Body = {
  joints: skeleton(["Top", "Body", [0.08, 0.8, -0.05]], ["Arm_", "Body", [0.29, 0.5, 0]], ["Foot_", "Body", [0.15, 0.22, 0]]),
  face: [0.55, 0.6],
  portrait: [0.63, 1],
  voice: "knock3",
  colours: { skin: colour("#C98F5A"), dark: colour("#6A6078"), light: palette.Cream },
  lumps: [
    block({ at: [0, 0.5, 0], half: [0.27, 0.3, 0.26], round: 0.17, paint: "skin", bone: "Body" }),
    ...[0.31, 0.72].map((y) => ring({ at: [0, y, 0], radius: [0.275, 0.265], thick: [0.026, 0.03], paint: "dark", bone: "Body", blend: 0.006 })),
    limb({ from: [0, 0.5, 0.25], to: [0, 0.5, 0.32], radius: 0.032, paint: "Honey", bone: "Body", blend: 0.006 }),
    limb({ from: [0.08, 0.8, -0.05], to: [0.11, 0.94, -0.06], radius: [0.04, 0.065], paint: "dark", bone: "Top", blend: 0.008 }),
    ...pair((side, end) => [
      limb({ from: [side * 0.28, 0.5, 0], to: [side * 0.41, 0.39, 0.05], radius: 0.035, paint: "dark", bone: `Arm${end}`, blend: 0.006 }),
      ball({ at: [side * 0.44, 0.35, 0.07], radius: 0.08, paint: "Honey", bone: `Arm${end}`, blend: 0.006 }),
      limb({ from: [side * 0.14, 0.22, 0], to: [side * 0.16, 0.08, 0], radius: 0.038, paint: "dark", bone: `Foot${end}`, blend: 0.006 }),
    ]),
    ...feet([0.16, 0.05, 0.05], [0.09, 0.055, 0.125]),
  ],
  marks: [
    patch("light", [0, 0.535, 0.26], [0.22, 0.135], ["skin"]),
    ...face({ at: [0.105, 0.56, 0.26], size: 0.043, on: "light" }),
  ],
};

/** One to sit in: broad shoulders, fists, a head with a crest, and a dome of glass over the pilot. */
export const titan: Body = {
  ...machine,
  lumps: [
    ...machine.lumps.filter(({ bone }) => bone !== "Top"),
    block({ at: [0, 0.875, -0.02], half: [0.12, 0.08, 0.11], round: 0.04, paint: "dark", bone: "Top" }),
    limb({
      from: [0, 0.95, -0.02],
      to: [0, 1, -0.12],
      radius: [0.03, 0.015],
      paint: "Honey",
      bone: "Top",
      blend: 0.006,
    }),
    ball({ at: [0, 0.76, 0.19], radius: [0.13, 0.08, 0.09], paint: "light", bone: "Body", blend: 0.006 }),
    ...pair((side, end) => [
      ball({
        at: [side * 0.34, 0.68, 0],
        radius: [0.14, 0.12, 0.15],
        paint: "dark",
        bone: "Body",
        blend: 0.01,
      }),
      ball({ at: [side * 0.47, 0.33, 0.08], radius: 0.12, paint: "skin", bone: `Arm${end}`, blend: 0.01 }),
    ]),
  ],
};
