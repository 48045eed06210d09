// The creatures of the meadows: a stone with feet, its king, a plant that bites, and a ball of wool.
import { ball, limb, pair, ring } from "../../kit/clay";
import type { Vec3 } from "../../kit/mesh";
import { colour, palette } from "../../kit/palette";
import { type Body, bothSides, face, feet, patch, skeleton, smile } from "../body";

/** Points of a circle that lies flat, from the front on. */
const round = (count: number, radius: number, y: number, from = 0): Vec3[] =>
  Array.from({ length: count }, (_, i) => {
    // Sine goes to x and cosine to z, so angle 0 lies at +z, where the bodies look, and the angles
    // grow towards +x. `from` is counted in steps, not degrees: round(5, 0.19, 0.83) puts its
    // first point at [0, 0.83, 0.19], right in front, with the others 72 degrees apart. With a
    // `from` of 0.5 the five begin at 36 degrees, so a gap faces the front and the third point, at
    // 2.5 / 5 of the turn, lies straight behind. Dividing by `count` leaves out the closing point,
    // which would double the first. A count of 0 gives an empty list without dividing.
    const angle = ((i + from) / count) * 2 * Math.PI;
    return [Math.sin(angle) * radius, y, Math.cos(angle) * radius];
  });

// biome-ignore format: one lump a line
const stone = [
  ball({ at: [0, 0.44, 0], radius: [0.42, 0.36, 0.37], paint: "skin", bone: "Body" }),
  ball({ at: [0, 0.435, 0.365], radius: [0.05, 0.04, 0.045], paint: "dark", bone: "Body", blend: 0.015 }),
  ...pair((side, end) => limb({ from: [side * 0.39, 0.38, 0.04], to: [side * 0.5, 0.27, 0.1], radius: [0.065, 0.08], paint: "skin", bone: `Arm${end}` })),
  ...feet([0.19, 0.07, 0.07], [0.12, 0.075, 0.16]),
];

// biome-ignore format: one mark a line
const stoneMarks = [
  patch("dark", [-0.3, 0.28, -0.2], [0.05, 0.04], ["skin"]),
  patch("dark", [0.27, 0.55, -0.24], [0.04, 0.03], ["skin"]),
];

// biome-ignore format: one lump a line
export const pebble: Body = {
  joints: skeleton(["Top", "Body", [0, 0.8, 0]], ["Arm_", "Body", [0.38, 0.39, 0.04]], ["Foot_", "Body", [0.19, 0.14, 0]]),
  face: [0.48, 0.74],
  portrait: [0.58, 1.24],
  colours: { skin: colour("#CFC6BA"), dark: colour("#968A86"), moss: palette.Leaf, leaf: colour("#B2D468") },
  lumps: [
    ...stone,
    ball({ at: [0.02, 0.71, -0.04], radius: [0.29, 0.125, 0.27], turn: [-8, 0, -6], paint: "moss", bone: "Body" }),
    limb({ from: [0, 0.8, 0], to: [0, 0.92, 0], radius: [0.035, 0.028], paint: "moss", bone: "Top" }),
    ...pair((side) => ball({ at: [side * 0.105, 0.97 + side * 0.015, 0], radius: [0.11, 0.04, 0.065], turn: [25, 0, side * 28], paint: "leaf", bone: "Top" })),
  ],
  marks: [
    ...face({ at: [0.155, 0.49, 0.33], size: 0.058, on: "skin" }),
    ...smile([0, 0.345, 0.35], 0.065, "skin"),
    ...stoneMarks,
    patch("Honey", [0.16, 0.76, 0.1], [0.028, 0.028], ["moss"]),
  ],
};

// biome-ignore format: one lump a line
export const king: Body = {
  ...pebble,
  face: [0.52, 0.8],
  portrait: [0.58, 1.24],
  triangles: 1100,
  colours: { skin: colour("#BDB3B4"), dark: colour("#857A86"), moss: palette.Leaf },
  lumps: [
    ...stone,
    ...pair((side) => limb({ from: [side * 0.05, 0.375, 0.37], to: [side * 0.21, 0.35, 0.33], radius: [0.042, 0.026], paint: "moss", bone: "Body", blend: 0.008 })),
    ...pair((side, end) => ball({ at: [side * 0.52, 0.25, 0.11], radius: 0.11, paint: "dark", bone: `Arm${end}` })),
    ball({ at: [0, 0.8, 0], radius: [0.17, 0.09, 0.17], paint: "Plum", bone: "Top", blend: 0.005 }),
    ring({ at: [0, 0.8, 0], radius: 0.19, thick: [0.028, 0.05], paint: "Honey", bone: "Top", blend: 0.005 }),
    ...round(5, 0.19, 0.83).flatMap(([x, y, z]) => [
      limb({ from: [x, y, z], to: [x * 1.2, 0.95, z * 1.2], radius: [0.05, 0.02], paint: "Honey", bone: "Top", blend: 0.01 }),
      ball({ at: [x * 1.22, 0.97, z * 1.22], radius: 0.033, paint: "Honey", bone: "Top", blend: 0.005 }),
    ]),
  ],
  marks: [
    ...face({ at: [0.15, 0.52, 0.33], size: 0.05, on: "skin", brows: 16 }),
    patch("mouth", [0, 0.285, 0.33], [0.05, 0.022], ["skin"]),
    patch("Water", [0, 0.81, 0.22], [0.035, 0.035], ["Honey"]),
    ...stoneMarks,
  ],
};

// biome-ignore format: one lump a line
export const sprig: Body = {
  joints: skeleton(["Head", "Body", [0, 0.38, 0]], ["Top", "Head", [0, 0.84, -0.02]], ["Arm_", "Body", [0.1, 0.3, 0]], ["Foot_", "Body", [0.1, 0.12, 0]]),
  face: [0.62, 0.66],
  portrait: [0.7, 1],
  shoe: "Bark",
  colours: { skin: colour("#A9CC62"), dark: palette.Moss, petal: colour("#D9709A"), thorn: palette.Cream },
  lumps: [
    ball({ at: [0, 0.24, 0], radius: [0.15, 0.17, 0.14], paint: "dark", bone: "Body" }),
    ball({ at: [0, 0.62, 0.02], radius: [0.31, 0.255, 0.27], paint: "skin", bone: "Head" }),
    ball({ at: [0, 0.615, 0.29], radius: 0.03, paint: "dark", bone: "Head", blend: 0.01 }),
    ...pair((side) => limb({ from: [side * 0.27, 0.72, 0], to: [side * 0.41, 0.83, 0], radius: [0.06, 0.018], paint: "thorn", bone: "Head", blend: 0.008 })),
    ...round(5, 0.1, 0.92, 0.5).map(([x, y, z]) => ball({ at: [x, y + 0.01 - z * 0.3, z - 0.02], radius: [0.078, 0.045, 0.078], paint: "petal", bone: "Top", blend: 0.01 })),
    ball({ at: [0, 0.93, -0.01], radius: [0.055, 0.08, 0.055], paint: "Honey", bone: "Top", blend: 0.008 }),
    ...pair((side, end) => ball({ at: [side * 0.25, 0.31, 0.03], radius: [0.15, 0.04, 0.085], turn: [30, 0, side * 12], paint: "skin", bone: `Arm${end}` })),
    ...feet([0.115, 0.055, 0.05], [0.085, 0.06, 0.125], "Bark"),
  ],
  marks: [
    ...face({ at: [0.125, 0.675, 0.26], size: 0.047, on: "skin", brows: 18 }),
    patch("mouth", [0, 0.52, 0.26], [0.115, 0.075], ["skin"]),
    patch("skin", [0, 0.595, 0.26], [0.15, 0.05], ["mouth"]),
    patch("Rose", [0, 0.455, 0.24], [0.06, 0.035], ["mouth"]),
    ...bothSides((side) => [patch("Snow", [side * 0.06, 0.548, 0.27], [0.021, 0.038], ["mouth"])]),
  ],
};

// biome-ignore format: one lump a line
export const wool: Body = {
  joints: skeleton(["Top", "Body", [0, 0.8, 0.05]], ["Arm_", "Body", [0.3, 0.64, 0.12]], ["Foot_", "Body", [0.15, 0.14, 0]]),
  face: [0.48, 0.66],
  portrait: [0.54, 1.36],
  voice: "mupo",
  colours: { skin: colour("#F6D9B8"), wool: palette.Snow, dark: colour("#B98A6A") },
  lumps: [
    ball({ at: [0, 0.48, 0], radius: [0.37, 0.35, 0.34], paint: "wool", bone: "Body" }),
    ...[...round(6, 0.28, 0.33, 0.5), ...round(5, 0.24, 0.66, 0.5)].map((at) => ball({ at, radius: 0.16, paint: "wool", bone: "Body" })),
    ball({ at: [0, 0.47, 0.24], radius: [0.235, 0.2, 0.19], paint: "skin", bone: "Body", blend: 0.008 }),
    ball({ at: [0, 0.44, 0.43], radius: [0.03, 0.022, 0.022], paint: "Rose", bone: "Body", blend: 0.008 }),
    ball({ at: [0, 0.86, 0.1], radius: [0.13, 0.11, 0.13], paint: "wool", bone: "Top" }),
    ...pair((side, end) => limb({ from: [side * 0.3, 0.64, 0.14], to: [side * 0.5, 0.54, 0.18], radius: [0.045, 0.065], flat: [0.6, [0, 0, 1]], paint: "dark", bone: `Arm${end}`, blend: 0.008 })),
    ...feet([0.15, 0.07, 0.08], [0.09, 0.075, 0.12]),
  ],
  marks: [
    ...face({ at: [0.1, 0.49, 0.4], size: 0.042, on: "skin", brows: -22 }),
    patch("mouth", [0, 0.365, 0.4], [0.024, 0.02], ["skin"]),
  ],
};
