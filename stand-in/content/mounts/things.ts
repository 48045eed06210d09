// Mounts that aren't animals: a shade from the deep, a wooden horse on wheels, a drilling tank, a lantern boat.
import { ball, block, limb, pair, ring, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { colour, palette } from "../kit/palette";
import { eyes } from "../pets/pet";
import type { Mount } from "./mount";
import { astride, seated } from "./rider";

/**
 * The hind limbs hang on m_tail, so they swing with the tail; the front ones stay with the body.
 * In the run the head's -10 undoes the body's 10, since the head is a child of the body and would
 * otherwise look at the ground. The jump's sines are zero at both ends, so it starts and stops at
 * rest. In the marks the pupil goes on "glow", the paint of the mark before it, so that order
 * matters. The beak's tip reaches z = 0.96 + 0.018 = 0.978, just inside the 0.98 of high: a longer
 * beak needs a larger box.
 */
export const shade: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.8, 0] },
    { name: "m_head", parent: "m_body", at: [0, 1.02, 0.5] },
    { name: "m_wingL", parent: "m_body", at: [0.3, 0.85, 0.1] },
    { name: "m_wingR", parent: "m_body", at: [-0.3, 0.85, 0.1] },
    { name: "m_tail", parent: "m_body", at: [0, 0.72, -0.5] },
    { name: "m_seat", parent: "m_body", at: [0, 1.1, -0.06] },
  ],
  face: [0, 1.08, 0.7],
  lumps: [
    ball({ at: [0, 0.82, 0], radius: [0.34, 0.3, 0.58], paint: "fur", bone: "m_body" }),
    ball({ at: [0, 1.08, 0.62], radius: [0.23, 0.23, 0.25], paint: "fur", bone: "m_head", blend: 0.14 }),
    // An owl's brow and beak of old bone.
    ball({ at: [0, 1.2, 0.72], radius: [0.2, 0.055, 0.13], turn: [24, 0, 0], paint: "mask", bone: "m_head", blend: 0.015 }),
    limb({ from: [0, 1.18, 0.8], to: [0, 0.96, 0.96], radius: [0.075, 0.018], paint: "mask", bone: "m_head", blend: 0.015 }),
    ...pair((side, end) => [
      ...trail({ path: [[side * 0.13, 1.26, 0.56], [side * 0.26, 1.4, 0.44], [side * 0.2, 1.52, 0.34]], radius: [0.055, 0.042, 0.012], paint: "mask", bone: "m_head", blend: 0.012 }),
      limb({ from: [side * 0.25, 0.84, 0.16], to: [side * 0.86, 0.98, -0.12], radius: [0.16, 0.03], flat: [0.32, [0, 1, 0]], paint: "fur", bone: `m_wing${end.slice(1)}`, blend: 0.06 }),
      limb({ from: [side * 0.28, 0.82, -0.04], to: [side * 0.62, 0.86, -0.5], radius: [0.18, 0.03], flat: [0.28, [0, 1, 0]], paint: "fur", bone: `m_wing${end.slice(1)}`, blend: 0.05 }),
      limb({ from: [side * 0.14, 0.6, 0.2], to: [side * 0.2, 0.24, 0.02], radius: [0.13, 0.015], paint: "fur", bone: "m_body", blend: 0.06 }),
      limb({ from: [side * 0.12, 0.6, -0.2], to: [side * 0.18, 0.2, -0.42], radius: [0.13, 0.015], paint: "fur", bone: "m_tail", blend: 0.06 }),
    ]),
    ...trail({ path: [[0, 0.76, -0.5], [0, 0.7, -0.82], [0, 0.86, -1.08]], radius: [0.16, 0.09, 0.015], paint: "glow", bone: "m_tail", blend: 0.05 }),
    ball({ at: [0, 1.06, -0.08], radius: [0.22, 0.07, 0.24], paint: "Plum", bone: "m_body", blend: 0.01 }),
  ],
  marks: ([1, -1] as const).flatMap((side) => [
    { on: ["fur"], shape: ball({ at: [side * 0.1, 1.09, 0.84], radius: [0.07, 0.062, 0.1], turn: [0, 0, side * 18], paint: "glow" }) },
    { on: ["glow"], shape: ball({ at: [side * 0.092, 1.085, 0.84], radius: [0.024, 0.044, 0.1], paint: "Night" }) },
  ]),
  low: [-0.95, 0.1, -1.2],
  high: [0.95, 1.6, 0.98],
  triangles: 1000,
  sits: astride,
  clips: {
    root: [2.4, (at) => ({
      m_body: { turn: [swing(at) * 2, 0, 0], move: [0, swing(at) * 0.06, 0] },
      m_head: { turn: [swing(at, 1, -0.12) * 5, swing(at, 1, 0.3) * 8, 0] },
      m_wingL: { turn: [0, 0, swing(at, 1, -0.1) * 13] },
      m_wingR: { turn: [0, 0, -swing(at, 1, -0.1) * 13] },
      m_tail: { turn: [swing(at, 1, -0.2) * 10, 0, 0] },
    })],
    run: [0.9, (at) => ({
      m_body: { turn: [10 + swing(at) * 4, 0, 0], move: [0, swing(at) * 0.08, 0] },
      m_head: { turn: [-10 - swing(at, 1, -0.1) * 5, 0, 0] },
      m_wingL: { turn: [0, 0, swing(at, 1, -0.1) * 30] },
      m_wingR: { turn: [0, 0, -swing(at, 1, -0.1) * 30] },
      m_tail: { turn: [swing(at, 1, -0.2) * 18, 0, 0] },
    })],
    jump: [0.8, (at) => ({
      m_body: { turn: [-24 * Math.sin(at * Math.PI), 0, 0] },
      m_wingL: { turn: [0, 0, -50 * Math.sin(at * Math.PI * 2)] },
      m_wingR: { turn: [0, 0, 50 * Math.sin(at * Math.PI * 2)] },
    })],
    nAttack: [0.7, (at) => ({
      m_body: { turn: [swing(at, 1, 0.5) * 16, 0, 0] },
      m_head: { turn: [swing(at, 1, 0.5) * 26, 0, 0] },
      m_wingL: { turn: [0, 0, swing(at) * 40] },
      m_wingR: { turn: [0, 0, -swing(at) * 40] },
    })],
  },
}; // biome-ignore format: clips read best as one line a part

const wheels = [["m_wheelFL", 0.38, 0.46], ["m_wheelFR", -0.38, 0.46], ["m_wheelBL", 0.38, -0.46], ["m_wheelBR", -0.38, -0.46]] as const; // biome-ignore format: a table

export const woodhorse: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.5, 0] },
    { name: "m_head", parent: "m_body", at: [0, 1.05, 0.42] },
    { name: "m_tail", parent: "m_body", at: [0, 0.9, -0.5] },
    { name: "m_vane", parent: "m_body", at: [0, 1.32, -0.62] },
    ...wheels.map(([name, x, z]) => ({ name, parent: "", at: [x, 0.2, z] as const })),
    { name: "m_seat", parent: "m_body", at: [0, 1.06, -0.06] },
  ],
  face: [0, 1.32, 0.62],
  lumps: [
    ball({ at: [0, 0.82, 0], radius: [0.28, 0.25, 0.55], paint: "wood", bone: "m_body" }),
    limb({ from: [0, 0.95, 0.38], to: [0, 1.28, 0.56], radius: [0.2, 0.17], paint: "wood", bone: "m_head", blend: 0.06 }),
    limb({ from: [0, 1.3, 0.58], to: [0, 1.2, 0.84], radius: [0.18, 0.13], paint: "wood", bone: "m_head", blend: 0.05 }),
    limb({ from: [0, 1.48, 0.5], to: [0, 1.08, 0.26], radius: [0.07, 0.09], paint: "mane", bone: "m_head", blend: 0.03 }),
    limb({ from: [0, 0.92, -0.5], to: [0, 0.6, -0.68], radius: [0.08, 0.05], paint: "mane", bone: "m_tail", blend: 0.02 }),
    block({ at: [0, 0.24, 0], half: [0.25, 0.05, 0.6], round: 0.04, paint: "board", bone: "m_body", blend: 0.01 }),
    ...pair((side) => [
      limb({ from: [side * 0.1, 1.44, 0.52], to: [side * 0.14, 1.56, 0.5], radius: [0.05, 0.016], paint: "wood", bone: "m_head", blend: 0.02 }),
      limb({ from: [side * 0.17, 0.72, 0.32], to: [side * 0.17, 0.26, 0.42], radius: [0.1, 0.07], paint: "wood", bone: "m_body", blend: 0.04 }),
      limb({ from: [side * 0.17, 0.72, -0.32], to: [side * 0.17, 0.26, -0.42], radius: [0.1, 0.07], paint: "wood", bone: "m_body", blend: 0.04 }),
      // The pinwheel behind the saddle never stops.
      limb({ from: [0, 1.32, -0.62], to: [side * 0.17, 1.32 + side * 0.05, -0.62], radius: [0.03, 0.075], flat: [0.4, [0, 0, 1]], paint: "Honey", bone: "m_vane", blend: 0.01 }),
      limb({ from: [0, 1.32, -0.62], to: [side * -0.05, 1.32 + side * 0.17, -0.62], radius: [0.03, 0.075], flat: [0.4, [0, 0, 1]], paint: "Brick", bone: "m_vane", blend: 0.01 }),
    ]),
    limb({ from: [0, 0.95, -0.54], to: [0, 1.3, -0.56], radius: 0.03, paint: "board", bone: "m_body", blend: 0.01 }),
    ball({ at: [0, 1.02, -0.06], radius: [0.21, 0.07, 0.23], paint: "saddle", bone: "m_body", blend: 0.01 }),
    ...wheels.map(([bone, x, z]) => ball({ at: [x, 0.2, z], radius: [0.06, 0.2, 0.2], paint: "wheel", bone, blend: 0.002 })),
  ],
  marks: [
    ...eyes(0.13, 1.32, 0.7, 0.042, ["wood"]),
    ...wheels.map(([, x, z]) => ({ on: ["wheel"], shape: { paint: "board", distance: (px: number, y: number, pz: number) => (Math.abs(px - x) > 0.4 ? 1 : Math.min(Math.abs(y - 0.2), Math.abs(pz - z)) - 0.016) } })),
  ],
  low: [-0.52, -0.04, -0.85],
  high: [0.52, 1.62, 1.05],
  triangles: 1000,
  sits: astride,
  clips: {
    root: [3, (at) => ({ m_body: { turn: [swing(at) * 1.2, 0, 0] }, m_head: { turn: [swing(at, 1, 0.1) * 2, 0, 0] } })],
    run: [0.6, (at) => ({
      m_body: { turn: [swing(at) * 5, 0, 0], move: [0, Math.abs(swing(at)) * 0.02, 0] },
      m_head: { turn: [swing(at, 1, -0.1) * 6, 0, 0] },
      m_tail: { turn: [swing(at) * 14, 0, 0] },
      ...Object.fromEntries(wheels.map(([name]) => [name, { turn: [at * 360, 0, 0] as const }])),
    })],
  },
  always: { m_vane: [1.4, (at) => ({ m_vane: { turn: [0, 0, at * 360] } })] },
}; // biome-ignore format: clips read best as one line a part

const tankMotion = (nod: number): Mount["clips"][string] => [
  0.5,
  (at) => ({
    m_body: {
      turn: [nod + swing(at, 2) * 1.5, 0, swing(at) * 1.2],
      move: [0, Math.abs(swing(at, 2)) * 0.015, 0],
    },
  }),
];

/**
 * The drill turns in a clip of its own, and the other clips leave m_drill alone, so both can play
 * at once. It ends at 360 degrees, the same stance as 0, and loops without a jerk. The key under
 * `always` must be the joint's name, because mountFile finds the node to mark by it. The rings
 * shrink with the cone, 0.215, 0.145 and 0.075, each about 0.01 inside its surface, so that their
 * thickness stands out as a thread. They are turned by 78 degrees, not 90: a ring square to the
 * axis would hardly show that it spins.
 */
export const moletank: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.4, 0] },
    { name: "m_drill", parent: "m_body", at: [0, 0.52, 0.62] },
    { name: "m_seat", parent: "m_body", at: [0, 0.82, -0.16] },
  ],
  face: [0, 0.62, 0.92],
  lumps: [
    block({ at: [0, 0.54, -0.04], half: [0.42, 0.24, 0.6], round: 0.16, paint: "shell", bone: "m_body" }),
    ball({ at: [0, 0.76, -0.16], radius: [0.32, 0.14, 0.34], paint: "trim", bone: "m_body", blend: 0.02 }),
    ring({
      at: [0, 0.84, -0.16],
      radius: [0.27, 0.29],
      thick: 0.04,
      paint: "Bark",
      bone: "m_body",
      blend: 0.01,
    }),
    limb({
      from: [0, 0.52, 0.58],
      to: [0, 0.5, 1.12],
      radius: [0.26, 0.02],
      paint: "drill",
      bone: "m_drill",
      blend: 0.01,
    }),
    ...[0.66, 0.82, 0.97].map((z, i) =>
      ring({
        at: [0, 0.515, z],
        radius: 0.215 - i * 0.07,
        thick: 0.028,
        turn: [78, 0, 0],
        paint: "trim",
        bone: "m_drill",
        blend: 0.012,
      }),
    ),
    ...pair((side) => [
      limb({
        from: [side * 0.46, 0.19, -0.46],
        to: [side * 0.46, 0.19, 0.46],
        radius: 0.19,
        flat: [0.5, [1, 0, 0]],
        paint: "tread",
        bone: "m_body",
        blend: 0.012,
      }),
      ...[0.44, 0, -0.44].map((z) =>
        ball({
          at: [side * 0.55, 0.19, z],
          radius: [0.05, 0.11, 0.11],
          paint: "trim",
          bone: "m_body",
          blend: 0.004,
        }),
      ),
      ball({ at: [side * 0.27, 0.74, 0.46], radius: 0.13, paint: "Cream", bone: "m_body", blend: 0.012 }),
      limb({
        from: [side * 0.3, 0.7, -0.62],
        to: [side * 0.32, 1.02, -0.7],
        radius: 0.055,
        paint: "Bark",
        bone: "m_body",
        blend: 0.02,
      }),
    ]),
  ],
  marks: ([1, -1] as const).flatMap((side) => [
    {
      on: ["Cream"],
      shape: ball({ at: [side * 0.26, 0.76, 0.58], radius: [0.062, 0.075, 0.08], paint: "Ink" }),
    },
    {
      on: ["Ink"],
      shape: ball({ at: [side * 0.26 + 0.02, 0.79, 0.58], radius: [0.022, 0.022, 0.08], paint: "Snow" }),
    },
  ]),
  low: [-0.66, -0.03, -0.82],
  high: [0.66, 1.12, 1.2],
  triangles: 1100,
  sits: seated,
  clips: {
    root: [1, (at) => ({ m_body: { turn: [0, 0, swing(at, 4) * 0.4], move: [0, swing(at, 4) * 0.004, 0] } })],
    run: tankMotion(-2),
    reverse: tankMotion(2),
  },
  always: { m_drill: [0.9, (at) => ({ m_drill: { turn: [0, 0, at * 360] } })] },
};

/** Stands on the bed of the water, half a metre deep: the hull floats above that, the deck lies at 0.6. */
export const lanternBoat: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.5, 0] },
    { name: "m_flame", parent: "m_body", at: [0, 1.08, 0.74] },
    { name: "m_seat", parent: "m_body", at: [0, 0.62, -0.22] },
  ],
  face: [0, 0.7, 1.7],
  lumps: [
    ball({ at: [0, 0.58, 0], radius: [0.66, 0.26, 0.98], paint: "hull", bone: "m_body" }),
    ball({ at: [0, 0.92, 0], radius: [0.54, 0.34, 0.84], paint: "deck", bone: "m_body", carve: true, blend: 0.04 }),
    // Two rows of petals round the rim.
    ...Array.from({ length: 16 }, (_, i) => {
      // Sixteen steps of 22.5 degrees go once round the hull. The half step starts the ring at
      // 11.25 degrees, so no petal stands exactly on the long or the cross axis: the bow lies
      // between the first petal at 11.25 and the last at 348.75. The 8 is half the number of
      // petals, so another length for the array needs another divisor here, or the ring would stay
      // open or overlap itself. Keep the length even as well, since the two rows take turns and
      // the last petal meets the first.
      const angle = ((i + 0.5) * Math.PI) / 8;
      // This is 0 or 1 and serves as a yes or no below. Even petals form the outer row: painted
      // "leaf", long and low, with tips at 0.9 of the half width and a height of 0.74. Odd ones
      // form the inner row: painted "petal", with tips drawn in to 0.72 but raised to 0.93. Each
      // row has eight petals, 45 degrees apart, and those of one row show in the gaps of the
      // other. Both paints must be in the boat's coat.
      const inner = i % 2;
      // Sine goes to x and cosine to z, so angle 0 points to the bow at +z and the angle grows
      // towards +x. This is only a direction of length 1, about [0.195, 0.981] for the first
      // petal. The different factors for x and z below stretch the circle into the long oval of
      // the hull, so the real angle of a petal differs a little from the one computed here.
      const [x, z] = [Math.sin(angle), Math.cos(angle)];
      // The roots lie on an oval of 0.56 by 0.86, inside the hull's 0.66 by 0.98, so that no gap
      // shows where a petal leaves the wood. Neighbouring roots are at most about 0.34 apart and
      // their radii add up to 0.47, which closes the rim. The first tip lands near [0.18, 0.74,
      // 1.18]; with its radius of 0.05 it reaches z = 1.23, close to the 1.25 of high, so longer
      // petals need a larger box. The direction in `flat` leans outwards for the inner row, which
      // stands up, and more upwards for the outer row, which lies flatter.
      return limb({
        from: [x * 0.56, 0.54, z * 0.86],
        to: [x * (inner ? 0.72 : 0.9), inner ? 0.93 : 0.74, z * (inner ? 1.02 : 1.2)],
        radius: [inner ? 0.25 : 0.22, 0.05],
        flat: [0.22, [x / 0.66, inner ? 0.3 : 0.9, z]],
        paint: inner ? "petal" : "leaf",
        bone: "m_body",
        blend: 0.012,
      });
    }),
    limb({ from: [0, 0.56, 0.72], to: [0, 0.98, 0.74], radius: [0.1, 0.09], paint: "Cream", bone: "m_body", blend: 0.02 }),
    limb({ from: [0, 1.05, 0.74], to: [0, 1.2, 0.74], radius: [0.055, 0.014], paint: "Honey", bone: "m_flame", blend: 0.004 }),
  ],
  marks: [{ on: ["hull"], shape: ball({ at: [0, 0.95, 0], radius: [0.56, 0.37, 0.86], paint: "deck" }) }],
  low: [-0.98, 0.25, -1.25],
  high: [0.98, 1.28, 1.25],
  triangles: 1100,
  sits: seated,
  clips: {
    root: [3, (at) => ({ m_body: { turn: [swing(at, 1, 0.2) * 1.6, 0, swing(at) * 2.4], move: [0, swing(at) * 0.02, 0] } })],
    run: [1.4, (at) => ({ m_body: { turn: [-2 + swing(at) * 2.5, 0, swing(at, 1, 0.2) * 2.5], move: [0, swing(at) * 0.03, 0] } })],
    nAttack: [0.7, (at) => ({ m_body: { turn: [swing(at) * -7, 0, 0] }, m_flame: { scale: [1 + Math.sin(at * Math.PI) * 0.8, 1 + Math.sin(at * Math.PI) * 1.4, 1 + Math.sin(at * Math.PI) * 0.8] } })],
  },
  always: { m_flame: [0.8, (at) => ({ m_flame: { scale: [1 + swing(at, 2) * 0.12, 1 + swing(at) * 0.2, 1 - swing(at, 2) * 0.12] } })] },
}; // biome-ignore format: clips read best as one line a part

export const thingCoats = {
  deathmount: { fur: palette.Night, mask: palette.Cream, glow: palette.Sky },
  woodhorse: {
    wood: colour("#E0B07A"),
    mane: palette.Brick,
    board: palette.Bark,
    saddle: palette.Water,
    wheel: palette.Honey,
  },
  moletank: { shell: palette.Honey, trim: palette.Brick, drill: palette.Stone, tread: palette.Ink },
  krathongmount: { hull: palette.Leaf, deck: palette.Sand, petal: palette.Rose, leaf: palette.Moss },
};
