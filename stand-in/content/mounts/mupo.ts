// Mupos: big soft hoppers with drooping ears. One carries travellers, one a whole caravan.
import { ball, block, type Lump, limb, pair, ring } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { colour, palette } from "../kit/palette";
import { eyes } from "../pets/pet";
import type { Mount } from "./mount";
import { astride } from "./rider";

/**
 * Each row gives a bone with the x and z of its foot, and makes a haunch and a sole on that bone.
 * The sole's centre is as high as its upright radius, 0.085, so it just touches the ground at y =
 * 0; change both together. For the left leg it lies at x = 0.264, z = 0.2.
 */
const feet = [["m_legL", 0.24, 0.12], ["m_legR", -0.24, 0.12]] as const; // biome-ignore format: a table

const body: Lump[] = [
  ball({ at: [0, 0.62, -0.06], radius: [0.44, 0.4, 0.52], paint: "fur", bone: "m_body" }),
  ball({ at: [0, 0.92, 0.44], radius: [0.3, 0.27, 0.26], paint: "fur", bone: "m_head", blend: 0.16 }),
  ball({ at: [0, 0.85, 0.66], radius: [0.15, 0.1, 0.09], paint: "light", bone: "m_head", blend: 0.05 }),
  ball({ at: [0, 0.9, 0.75], radius: [0.045, 0.03, 0.03], paint: "Rose", bone: "m_head", blend: 0.008 }),
  ball({ at: [0, 0.72, -0.6], radius: 0.16, paint: "light", bone: "m_tail", blend: 0.05 }),
  ...pair((side, end) => [
    limb({
      from: [side * 0.2, 1.1, 0.4],
      to: [side * 0.5, 0.74, 0.36],
      radius: [0.08, 0.13],
      flat: [0.4, [side, 0.6, 0]],
      paint: "dark",
      bone: `m_ear${end.slice(1)}`,
      blend: 0.04,
    }),
  ]),
  ...feet.flatMap(([bone, x, z]) => [
    ball({ at: [x, 0.34, z - 0.14], radius: [0.16, 0.22, 0.24], paint: "fur", bone, blend: 0.08 }),
    ball({ at: [x * 1.1, 0.085, z + 0.08], radius: [0.14, 0.085, 0.27], paint: "light", bone, blend: 0.04 }),
  ]),
];

/**
 * All of it hangs on m_body, the parent of m_seat too, so saddle and rider can't drift apart in a
 * clip. The cushion's top is at 0.95 + 0.12 = 1.07, a little above the seat joint at 1.03; move
 * one and the other must follow. The second ring is turned 90 degrees about x to stand upright
 * round the belly as a girth. "saddle" is coloured by the coat, while "Honey" is a key of no coat.
 */
const saddle: Lump[] = [
  ball({ at: [0, 0.95, -0.1], radius: [0.3, 0.12, 0.3], paint: "saddle", bone: "m_body", blend: 0.01 }),
  ring({
    at: [0, 0.96, -0.1],
    radius: [0.28, 0.3],
    thick: [0.035, 0.03],
    paint: "Honey",
    bone: "m_body",
    blend: 0.01,
  }),
  ring({
    at: [0, 0.63, -0.1],
    radius: [0.41, 0.44],
    thick: [0.03, 0.045],
    turn: [90, 0, 0],
    paint: "saddle",
    bone: "m_body",
    blend: 0.01,
  }),
];

/**
 * The caravan spreads this object, so a change to the joints, face, marks or shared clips changes
 * both animals. Joints are given in the space of the whole mount, not from their parent: mountFile
 * subtracts, and m_head ends up at [0, 0.28, 0.32] from m_body. The clay must stay between low and
 * high, whose longest side also sets the grain: 1.7 / 78 is about 0.022. The keys of a pose must
 * be names of joints.
 */
export const mupo: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.5, 0] },
    { name: "m_head", parent: "m_body", at: [0, 0.78, 0.32] },
    { name: "m_earL", parent: "m_head", at: [0.2, 1.1, 0.4] },
    { name: "m_earR", parent: "m_head", at: [-0.2, 1.1, 0.4] },
    { name: "m_tail", parent: "m_body", at: [0, 0.7, -0.5] },
    { name: "m_legL", parent: "m_body", at: [0.22, 0.4, 0] },
    { name: "m_legR", parent: "m_body", at: [-0.22, 0.4, 0] },
    { name: "m_seat", parent: "m_body", at: [0, 1.03, -0.12] },
  ],
  face: [0, 0.93, 0.66],
  lumps: [...body, ...saddle],
  marks: eyes(0.15, 0.97, 0.66, 0.045, ["fur"]),
  low: [-0.72, -0.03, -0.85],
  high: [0.72, 1.3, 0.85],
  sits: astride,
  clips: {
    root: [2.4, (at) => ({
      m_body: { turn: [swing(at) * 1.2, 0, 0], move: [0, swing(at) * 0.012, 0] },
      m_head: { turn: [swing(at, 1, -0.1) * 3, swing(at, 1, 0.3) * 8, swing(at) * 4] },
      m_earL: { turn: [0, 0, swing(at, 2, -0.1) * 6] },
      m_earR: { turn: [0, 0, -swing(at, 2, -0.1) * 6] },
      m_tail: { turn: [0, swing(at, 4) * 16, 0] },
    })],
    walk: [0.8, (at) => ({
      m_body: { turn: [0, 0, swing(at) * 5], move: [0, Math.abs(swing(at)) * 0.05, 0] },
      m_head: { turn: [swing(at, 2) * 4, 0, -swing(at) * 4] },
      m_earL: { turn: [0, 0, swing(at, 2, -0.15) * 10] },
      m_earR: { turn: [0, 0, -swing(at, 2, -0.15) * 10] },
      m_legL: { turn: [-swing(at) * 26, 0, 0] },
      m_legR: { turn: [swing(at) * 26, 0, 0] },
    })],
    run: [0.5, (at) => {
      // The cut at zero keeps the body at its resting height for the part of the stride where the
      // swing is negative, instead of sinking it into the ground. A swing of 0.5 lifts it by 0.13,
      // a swing of 1 by 0.26.
      const air = Math.max(0, swing(at));
      // Both legs swing with the same sign and almost the same shift, 0.2 and 0.16, which makes a
      // hop; in the walk their signs are opposite. The ears swing about a raised 20 degrees, from
      // -14 at a swing of -1 to 54 at 1, with the right one mirrored by its signs.
      return {
        m_body: { turn: [-swing(at, 1, 0.12) * 11, 0, 0], move: [0, air * 0.26, 0] },
        m_head: { turn: [swing(at, 1, 0.02) * 9, 0, 0] },
        m_earL: { turn: [0, 0, 20 + swing(at, 1, -0.2) * 34] },
        m_earR: { turn: [0, 0, -20 - swing(at, 1, -0.2) * 34] },
        m_tail: { turn: [swing(at, 1, -0.2) * 20, 0, 0] },
        m_legL: { turn: [swing(at, 1, 0.2) * 42, 0, 0] },
        m_legR: { turn: [swing(at, 1, 0.16) * 42, 0, 0] },
      };
    }],
    jump: [0.8, (at) => {
      // The arc peaks at about 0.43 of the clip and is back at zero by 0.87, and then the animal
      // rests until the end. Without Math.min the sine would run on to -0.45, and the ears would
      // swing about 29 degrees the wrong way.
      const air = Math.sin(Math.min(1, at * 1.15) * Math.PI);
      // With +z ahead, a negative turn about x lifts the nose, so the body rears up to 0.45 and
      // tips forward after it. The left ear droops about 50 degrees below level, so 64 degrees
      // throw it to some 14 above. Nothing is moved here, only turned.
      return {
        m_body: { turn: [at < 0.45 ? -20 * air : 12 * air, 0, 0] },
        m_head: { turn: [air * 8, 0, 0] },
        m_earL: { turn: [0, 0, air * 64] },
        m_earR: { turn: [0, 0, -air * 64] },
        m_legL: { turn: [air * 50, 0, 0] },
        m_legR: { turn: [air * 44, 0, 0] },
      };
    }],
  },
}; // biome-ignore format: clips read best as one line a part

/** The same animal below a mountain of bags, a roll of blankets and a lantern. */
export const caravan: Mount = {
  ...mupo,
  high: [0.85, 1.45, 0.85],
  low: [-0.85, -0.03, -0.95],
  triangles: 1000,
  lumps: [
    ...mupo.lumps,
    ...pair((side) => [
      block({ at: [side * 0.48, 0.66, -0.24], half: [0.15, 0.2, 0.25], round: 0.07, paint: side > 0 ? "bag" : "Water", bone: "m_body", blend: 0.01 }),
      block({ at: [side * 0.55, 0.78, -0.24], half: [0.1, 0.05, 0.26], round: 0.04, paint: "Bark", bone: "m_body", blend: 0.01 }),
    ]),
    limb({ from: [-0.36, 1.06, -0.5], to: [0.36, 1.06, -0.5], radius: 0.125, paint: "Cream", bone: "m_body", blend: 0.01 }),
    limb({ from: [0.34, 1.06, -0.5], to: [0.385, 1.06, -0.5], radius: 0.09, paint: "Brick", bone: "m_body", blend: 0.005 }),
    ball({ at: [-0.47, 1.1, 0.04], radius: [0.075, 0.1, 0.075], paint: "Honey", bone: "m_body", blend: 0.01 }),
    limb({ from: [-0.45, 0.9, -0.1], to: [-0.47, 1.24, 0.0], radius: 0.028, paint: "Bark", bone: "m_body", blend: 0.01 }),
  ],
  clips: {
    ...mupo.clips,
    nAttack: [0.7, (at) => ({
      m_body: { turn: [at < 0.4 ? -16 * Math.sin(at * 3.9) : 14 * Math.sin((at - 0.4) * 5.2), 0, 0] },
      m_head: { turn: [swing(at) * 14, 0, 0] },
    })],
  },
}; // biome-ignore format: clips read best as one line a part

export const mupoCoats = {
  mupo: {
    fur: colour("#B98258"),
    light: palette.Cream,
    dark: colour("#7A4E36"),
    saddle: palette.Brick,
  },
  mupomount2: { fur: colour("#FBF6EA"), light: palette.Snow, dark: colour("#D9C7AE"), saddle: palette.Plum },
  caravanmount: {
    fur: colour("#E2B98C"),
    light: palette.Cream,
    dark: colour("#A36A48"),
    saddle: palette.Water,
    bag: palette.Brick,
  },
};
