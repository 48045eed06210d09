// Towers: one shaft, and on it a head that shows what each of them does.
import { ball, block, type Lump, limb, pair, ring } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, patch, skeleton, smile } from "../body";

const capital = ball({
  at: [0, 0.52, 0],
  radius: [0.18, 0.05, 0.18],
  paint: "dark",
  bone: "Body",
  blend: 0.006,
});

/** Points of a circle that lies flat, from the front on. */
const round = (count: number, radius: number, from = 0) =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((i + from) / count) * 2 * Math.PI;
    return [Math.sin(angle) * radius, Math.cos(angle) * radius] as const;
  });

// biome-ignore format: one lump a line
const shaft: readonly Lump[] = [
  block({ at: [0, 0.1, 0], half: [0.22, 0.1, 0.22], round: 0.06, paint: "dark", bone: "Body" }),
  block({ at: [0, 0.33, 0], half: [0.155, 0.16, 0.155], round: 0.07, turn: [0, 0, 2], paint: "skin", bone: "Body", blend: 0.008 }),
  ring({ at: [0, 0.5, 0], radius: 0.175, thick: 0.035, paint: "Bark", bone: "Body", blend: 0.006 }),
];

const tower: Omit<Body, "marks"> = {
  joints: skeleton(["Head", "Body", [0, 0.52, 0]], ["Top", "Head", [0, 0.85, 0]]),
  face: [0.72, 0.56],
  portrait: [0.76, 0.74],
  triangles: 600,
  colours: { skin: palette.Stone, dark: colour("#968A86"), light: colour("#FFE29A"), roof: palette.Brick },
  lumps: shaft,
};

/** A door on one side of the shaft, so that one sees how it has been turned. */
const door = [patch("Bark", [0.06, 0.27, 0.16], [0.05, 0.08], ["skin"])];

/** Its nose is a cannon, and battlements are its crown. */
// biome-ignore format: one lump a line
export const cannonTower: Body = {
  ...tower,
  lumps: [
    ...shaft,
    ball({ at: [0, 0.72, 0], radius: [0.215, 0.2, 0.2], paint: "light", bone: "Head", blend: 0.006 }),
    limb({ from: [0, 0.655, 0.14], to: [0, 0.69, 0.4], radius: [0.07, 0.06], paint: "dark", bone: "Head", blend: 0.006 }),
    ring({ at: [0, 0.692, 0.42], radius: 0.06, thick: [0.028, 0.04], turn: [82, 0, 0], paint: "roof", bone: "Head", blend: 0.004 }),
    ring({ at: [0, 0.87, 0], radius: 0.17, thick: [0.035, 0.045], paint: "roof", bone: "Top", blend: 0.006 }),
    ...round(6, 0.175, 0.5).map(([x, z]) => block({ at: [x, 0.945, z], half: [0.042, 0.05, 0.042], round: 0.015, paint: "roof", bone: "Top", blend: 0.006 })),
  ],
  marks: [...face({ at: [0.12, 0.755, 0.17], size: 0.04, on: "light", brows: 16 }), ...door],
};

/** An icicle that stands on its head, and others that hang from its eaves. */
// biome-ignore format: one lump a line
export const icicleTower: Body = {
  ...tower,
  portrait: [0.76, 0.8],
  lumps: [
    ...shaft,
    ...round(5, 0.185, 0.5).map(([x, z], i) => limb({ from: [x, 0.49, z], to: [x * 1.08, 0.36 - (i % 3) * 0.035, z * 1.08], radius: [0.036, 0.01], paint: "light", bone: "Body", blend: 0.01 })),
    limb({ from: [0, 0.66, 0], to: [0, 1.07, 0], radius: [0.185, 0.016], paint: "skin", bone: "Head", blend: 0.006 }),
    ...pair((side) => limb({ from: [side * 0.15, 0.62, -0.03], to: [side * 0.31, 0.87 + side * 0.05, -0.05], radius: [0.085, 0.014], paint: "roof", bone: "Head", blend: 0.006 })),
    limb({ from: [0, 0.64, -0.13], to: [0.03, 0.94, -0.26], radius: [0.08, 0.014], paint: "roof", bone: "Head", blend: 0.006 }),
  ],
  marks: [
    ...face({ at: [0.078, 0.7, 0.16], size: 0.034, on: "skin" }),
    patch("mouth", [0, 0.615, 0.17], [0.022, 0.026], ["skin"]),
    patch("light", [-0.05, 0.87, 0.08], [0.015, 0.06], ["skin"], -12),
    ...door,
  ],
};

/** All heart. */
// biome-ignore format: one lump a line
export const heartTower: Body = {
  ...tower,
  face: [0.76, 0.56],
  lumps: [
    ...shaft,
    capital,
    ...pair((side) => limb({ from: [side * 0.015, 0.6, 0], to: [side * 0.105, 0.81, 0], radius: [0.06, 0.145], flat: [0.85, [0, 0, 1]], paint: "roof", bone: "Head", blend: 0.02 })),
    ...pair((side) => ball({ at: [side * 0.16, 0.52, 0.14], radius: [0.075, 0.025, 0.045], turn: [0, side * -30, side * 20], paint: "Leaf", bone: "Body", blend: 0.006 })),
  ],
  marks: [
    ...face({ at: [0.095, 0.8, 0.11], size: 0.036, on: "roof" }),
    ...smile([0, 0.695, 0.12], 0.04, "roof"),
    patch("Cream", [-0.17, 0.9, 0.08], [0.028, 0.045], ["roof"], -35),
    ...door,
  ],
};

/** A star on a pillar. */
// biome-ignore format: one lump a line
export const starTower: Body = {
  ...tower,
  face: [0.78, 0.62],
  portrait: [0.78, 0.78],
  lumps: [
    ...shaft,
    capital,
    ball({ at: [0, 0.79, 0], radius: [0.15, 0.15, 0.12], paint: "roof", bone: "Head", blend: 0.01 }),
    ...[0, 72, 144, 216, 288].map((degrees) => {
      const [x, y] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
      return limb({ from: [x * 0.08, 0.79 + y * 0.08, 0], to: [x * 0.275, 0.79 + y * 0.275, 0], radius: [0.1, 0.025], flat: [0.75, [0, 0, 1]], paint: "roof", bone: "Head", blend: 0.03 });
    }),
  ],
  marks: [
    ...face({ at: [0.07, 0.81, 0.1], size: 0.034, on: "roof" }),
    ...smile([0, 0.725, 0.11], 0.035, "roof"),
    ...door,
  ],
};

/** A castle out of a bucket, with a shell for a badge. */
// biome-ignore format: one lump a line
export const sandTower: Body = {
  ...tower,
  joints: skeleton(["Head", "Body", [0, 0.4, 0]], ["Top", "Head", [0, 0.85, 0]]),
  face: [0.58, 0.6],
  portrait: [0.62, 0.95],
  lumps: [
    limb({ from: [0, 0.09, 0], to: [0, 0.26, 0], radius: [0.33, 0.28], flat: [1, [0, 0, 1]], paint: "dark", bone: "Body" }),
    limb({ from: [0, 0.36, 0], to: [0, 0.72, 0], radius: [0.245, 0.19], paint: "skin", bone: "Head", blend: 0.012 }),
    block({ at: [0, 0.9, 0], half: [0.3, 0.06, 0.3], round: 0.01, paint: "skin", bone: "Head", carve: true, blend: 0.01 }),
    ...round(5, 0.15, 0.5).map(([x, z]) => block({ at: [x, 0.86, z], half: [0.048, 0.06, 0.048], round: 0.02, paint: "skin", bone: "Head", blend: 0.012 })),
    ...pair((side) => limb({ from: [side * 0.3, 0.2, 0.1], to: [side * 0.3, 0.38 + side * 0.05, 0.1], radius: [0.09, 0.02], paint: "skin", bone: "Body", blend: 0.012 })),
    limb({ from: [0, 0.82, 0], to: [0, 1.08, 0], radius: 0.018, paint: "Bark", bone: "Top", blend: 0.006 }),
    limb({ from: [0.02, 1.03, 0], to: [0.19, 1, 0], radius: [0.06, 0.016], flat: [0.35, [0, 0, 1]], paint: "roof", bone: "Top", blend: 0.006 }),
  ],
  marks: [
    ...face({ at: [0.095, 0.63, 0.19], size: 0.038, on: "skin", brows: 12 }),
    ...smile([0, 0.515, 0.22], 0.04, "skin"),
    patch("Rose", [0.16, 0.25, 0.26], [0.045, 0.04], ["dark"]),
  ],
};
