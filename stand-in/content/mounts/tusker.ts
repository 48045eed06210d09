// Tuskers: racing boars with a bristling mane; the champions' own wear gold.
import { ball, block, type Lump, limb, pair, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { triples } from "../kit/mesh";
import { colour, palette } from "../kit/palette";
import { eyes } from "../pets/pet";
import type { Mount } from "./mount";
import { astride } from "./rider";

/**
 * Models a saddled boar as painted clay lumps on a skeleton, with idle, walk and run clips, and
 * derives a plated variant from it. The leg table feeds the lumps, the joints and the clips, so
 * each bone name has to agree in all three. Lumps and joints are placed in one shared space, with
 * +z towards the snout. The variant spreads the base mount and appends lumps, so skeleton, clips,
 * seat and bounds are common to both. The coats at the end give colours to the paint names that
 * the lumps use.
 */
const legs = [["m_legFL", 0.2, 0.34], ["m_legFR", -0.2, 0.34], ["m_legBL", 0.2, -0.42], ["m_legBR", -0.2, -0.42]] as const; // biome-ignore format: a table

const lumps: Lump[] = [
  ball({ at: [0, 0.72, 0.1], radius: [0.33, 0.33, 0.46], paint: "fur", bone: "m_body" }),
  ball({ at: [0, 0.7, -0.34], radius: [0.28, 0.27, 0.32], paint: "fur", bone: "m_body", blend: 0.1 }),
  ball({ at: [0, 0.78, 0.58], radius: [0.25, 0.25, 0.27], paint: "fur", bone: "m_head", blend: 0.12 }),
  limb({
    from: [0, 0.69, 0.72],
    to: [0, 0.66, 0.95],
    radius: [0.15, 0.11],
    paint: "light",
    bone: "m_head",
    blend: 0.05,
  }),
  ball({ at: [0, 0.67, 1.035], radius: [0.1, 0.085, 0.035], paint: "nose", bone: "m_head", blend: 0.012 }),
  // The mane runs from the brow to the back.
  ...triples(0, 1.02, 0.56, 0, 1.09, 0.38, 0, 1.09, 0.18).map((at) =>
    ball({ at, radius: [0.06, 0.11, 0.13], paint: "dark", bone: "m_body", blend: 0.03 }),
  ),
  ...pair((side, end) => [
    limb({
      from: [side * 0.17, 0.98, 0.56],
      to: [side * 0.29, 1.13, 0.5],
      radius: [0.08, 0.02],
      flat: [0.5, [0, 0, 1]],
      paint: "fur",
      bone: `m_ear${end.slice(1)}`,
      blend: 0.03,
    }),
    ...trail({
      path: [
        [side * 0.1, 0.62, 0.86],
        [side * 0.21, 0.64, 0.95],
        [side * 0.235, 0.77, 0.98],
      ],
      radius: [0.045, 0.04, 0.012],
      paint: "Cream",
      bone: "m_head",
      blend: 0.01,
    }),
  ]),
  ...legs.flatMap(([bone, x, z]) => [
    limb({ from: [x, 0.6, z], to: [x, 0.2, z], radius: [0.13, 0.075], paint: "fur", bone, blend: 0.06 }),
    ball({ at: [x, 0.075, z + 0.02], radius: [0.085, 0.075, 0.1], paint: "Ink", bone, blend: 0.015 }),
  ]),
  ...trail({
    path: triples(0, 0.8, -0.6, 0.05, 0.92, -0.74, -0.02, 0.99, -0.7),
    radius: [0.035, 0.028, 0.03],
    paint: "dark",
    bone: "m_tail",
  }),
  // The saddle.
  ball({ at: [0, 1.0, -0.12], radius: [0.24, 0.09, 0.26], paint: "saddle", bone: "m_body", blend: 0.01 }),
  limb({
    from: [-0.16, 1.09, -0.36],
    to: [0.16, 1.09, -0.36],
    radius: 0.05,
    paint: "Honey",
    bone: "m_body",
    blend: 0.02,
  }),
];

/**
 * The m_seat joint is tied to the saddle lump: the saddle's top is at 1.0 + 0.09 = 1.09 and the
 * seat at 1.06, just inside it, so move them together. The low and high corners must enclose the
 * champion's plates too, because it inherits them; the mane reaches 1.09 + 0.11 = 1.2 under the
 * limit of 1.28. In the idle clip Math.max cuts off the negative half of the swing, so the left
 * ear flicks one way and otherwise lies still.
 */
export const tusker: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.68, 0] },
    { name: "m_head", parent: "m_body", at: [0, 0.8, 0.42] },
    { name: "m_earL", parent: "m_head", at: [0.17, 0.98, 0.56] },
    { name: "m_earR", parent: "m_head", at: [-0.17, 0.98, 0.56] },
    { name: "m_tail", parent: "m_body", at: [0, 0.8, -0.58] },
    ...legs.map(([name, x, z]) => ({ name, parent: "m_body", at: [x, 0.58, z] as const })),
    { name: "m_seat", parent: "m_body", at: [0, 1.06, -0.14] },
  ],
  face: [0, 0.82, 0.62],
  lumps,
  marks: eyes(0.135, 0.86, 0.8, 0.034, ["fur"]),
  low: [-0.45, -0.03, -0.85],
  high: [0.45, 1.28, 1.12],
  triangles: 1000,
  sits: astride,
  clips: {
    root: [2, (at) => ({
      m_body: { turn: [0, 0, swing(at) * 1.5], move: [0, swing(at) * 0.01, 0] },
      m_head: { turn: [swing(at, 1, -0.1) * 5, swing(at, 1, 0.25) * 7, 0] },
      m_earL: { turn: [0, 0, Math.max(0, swing(at, 3)) * 18] },
      m_earR: { turn: [0, 0, 0] },
      m_tail: { turn: [0, swing(at, 3) * 24, 0] },
    })],
    walk: [0.8, (at) => ({
      m_body: { turn: [0, 0, swing(at) * 2.5], move: [0, Math.abs(swing(at)) * 0.02, 0] },
      m_head: { turn: [swing(at, 2) * 5, 0, 0] },
      ...Object.fromEntries(legs.map(([name], i) => [name, { turn: [swing(at, 1, [0, 0.5, 0.55, 0.05][i]) * 26, 0, 0] as const }])),
    })],
    run: [0.44, (at) => ({
      m_body: { turn: [swing(at) * 8, 0, 0], move: [0, 0.03 + swing(at, 1, 0.3) * 0.06, 0] },
      m_head: { turn: [-swing(at, 1, -0.08) * 10, 0, 0] },
      m_earL: { turn: [-24, 0, 0] },
      m_earR: { turn: [-24, 0, 0] },
      m_tail: { turn: [swing(at) * 20, 0, 0] },
      ...Object.fromEntries(legs.map(([name], i) => [name, { turn: [swing(at, 1, [0, 0.1, 0.46, 0.54][i]) * 50, 0, 0] as const }])),
    })],
  },
}; // biome-ignore format: clips read best as one line a part

/** The champions' tusker: plates on brow, chest and flanks. */
export const champion: Mount = {
  ...tusker,
  lumps: [
    ...tusker.lumps,
    ball({
      at: [0, 0.93, 0.74],
      radius: [0.13, 0.1, 0.1],
      turn: [38, 0, 0],
      paint: "Honey",
      bone: "m_head",
      blend: 0.008,
    }),
    ball({ at: [0, 0.62, 0.44], radius: [0.24, 0.2, 0.16], paint: "Honey", bone: "m_body", blend: 0.008 }),
    ...pair((side) =>
      block({
        at: [side * 0.31, 0.72, -0.16],
        half: [0.05, 0.2, 0.26],
        round: 0.045,
        turn: [0, 0, side * 8],
        paint: "saddle",
        bone: "m_body",
        blend: 0.008,
      }),
    ),
  ],
};

/**
 * Each coat has to supply the same five names, since the lumps above paint with fur, light, dark,
 * nose and saddle. Cream, Ink and Honey are in no coat, so tusks, hooves and the saddle's rear
 * roll do not vary here. The champion's flank plates use saddle, so they change with the coat,
 * while its brow and chest plates are Honey.
 */
export const tuskerCoats = {
  pvpmount1: {
    fur: colour("#B06A4A"),
    light: palette.Sand,
    dark: palette.Ink,
    nose: palette.Rose,
    saddle: palette.Water,
  },
  pvpmount2: {
    fur: colour("#6F6A8C"),
    light: palette.Stone,
    dark: palette.Brick,
    nose: palette.Plum,
    saddle: palette.Honey,
  },
  championmount: {
    fur: colour("#F1E3D0"),
    light: palette.Snow,
    dark: palette.Honey,
    nose: palette.Rose,
    saddle: palette.Brick,
  },
};
