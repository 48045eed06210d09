// Riding bugs: a long worm, a beetle with a lion's mane, a crab, each on many quick legs.
import { ball, type Lump, limb, pair, trail } from "../kit/clay";
import { type PartPose, swing } from "../kit/keyframes";
import { colour, palette } from "../kit/palette";
import { eyes } from "../pets/pet";
import type { Mount } from "./mount";
import { astride } from "./rider";

/** Three legs on each side, named by their row. */
const legRows = [0.3, 0, -0.3] as const;

const bugLegs = (wide: number, high: number, paint: string): Lump[] =>
  legRows.flatMap((z, row) =>
    pair((side, end) =>
      trail({
        path: [
          [side * wide * 0.6, high, z],
          [side * (wide + 0.16), high * 1.15, z * 1.25],
          [side * (wide + 0.28), 0.05, z * 1.45],
        ],
        radius: [0.07, 0.055, 0.045],
        paint,
        bone: `m_leg${row}${end.slice(1)}`,
      }),
    ),
  );

const legJoints = (wide: number, high: number) =>
  legRows.flatMap((z, row) =>
    ([1, -1] as const).map((side) => ({
      name: `m_leg${row}${side > 0 ? "L" : "R"}`,
      parent: "m_body",
      at: [side * wide * 0.6, high, z] as const,
    })),
  );

/** Neighbouring legs move against each other, and so do both sides. */
const scuttle = (at: number, reach: number): Record<string, PartPose> =>
  Object.fromEntries(
    legRows.flatMap((_, row) =>
      ([1, -1] as const).map((side) => {
        const phase = (row + (side > 0 ? 0 : 1)) % 2 === 0 ? 0 : 0.5;
        return [
          `m_leg${row}${side > 0 ? "L" : "R"}`,
          {
            turn: [
              0,
              swing(at, 1, phase) * reach * side,
              Math.max(0, swing(at, 1, phase + 0.25)) * reach * 0.7 * side,
            ] as const,
          },
        ];
      }),
    ),
  );

const bugClips = (extra: (at: number, fast: number) => Record<string, PartPose>): Mount["clips"] => ({
  root: [2, (at) => ({ m_body: { turn: [0, 0, 0], move: [0, swing(at) * 0.015, 0] }, ...extra(at, 0), ...scuttle(at, 2) })],
  run: [0.36, (at) => ({ m_body: { turn: [0, 0, swing(at) * 2.5], move: [0, swing(at, 2) * 0.015, 0] }, ...extra(at, 1), ...scuttle(at, 24) })],
}); // biome-ignore format: one clip a line

export const lionbug: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.5, 0] },
    { name: "m_head", parent: "m_body", at: [0, 0.6, 0.42] },
    ...legJoints(0.42, 0.42),
    { name: "m_seat", parent: "m_body", at: [0, 1.0, -0.08] },
  ],
  face: [0, 0.7, 0.95],
  lumps: [
    ball({ at: [0, 0.58, -0.12], radius: [0.46, 0.4, 0.55], paint: "shell", bone: "m_body" }),
    ball({ at: [0, 0.38, -0.08], radius: [0.42, 0.2, 0.5], paint: "belly", bone: "m_body", blend: 0.02 }),
    // A mane of petals round the face.
    ...Array.from({ length: 11 }, (_, i) => {
      const angle = (i * Math.PI * 2) / 11;
      return ball({
        at: [Math.sin(angle) * 0.3, 0.68 + Math.cos(angle) * 0.28, 0.45],
        radius: [0.11, 0.13, 0.07],
        turn: [0, 0, (-angle * 180) / Math.PI],
        paint: "mane",
        bone: "m_head",
        blend: 0.025,
      });
    }),
    ball({ at: [0, 0.68, 0.52], radius: [0.25, 0.23, 0.17], paint: "face", bone: "m_head", blend: 0.02 }),
    ball({ at: [0, 0.63, 0.7], radius: [0.1, 0.065, 0.05], paint: "Cream", bone: "m_head", blend: 0.03 }),
    ball({ at: [0, 0.665, 0.745], radius: [0.04, 0.025, 0.02], paint: "Ink", bone: "m_head", blend: 0.006 }),
    ...bugLegs(0.42, 0.42, "belly"),
  ],
  marks: [
    ...eyes(0.11, 0.73, 0.68, 0.035, ["face"]),
    {
      on: ["shell"],
      shape: { paint: "belly", distance: (x, y, z) => (y > 0.5 && z < 0.3 ? Math.abs(x) - 0.016 : 1) },
    },
    ...([1, -1] as const).flatMap((side) =>
      [
        [0.24, 0.1],
        [0.26, -0.28],
      ].map(([x = 0, z = 0]) => ({
        on: ["shell"],
        shape: ball({ at: [side * x, 0.85, z], radius: [0.09, 0.25, 0.1], paint: "mane" }),
      })),
    ),
  ],
  low: [-0.85, -0.03, -0.75],
  high: [0.85, 1.15, 0.85],
  triangles: 1000,
  sits: astride,
  clips: bugClips((at, fast) => ({
    m_head: { turn: [swing(at, 1 + fast) * 4, fast ? 0 : swing(at) * 9, 0] },
  })),
};

export const crabbug: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.45, 0] },
    { name: "m_clawL", parent: "m_body", at: [0.48, 0.5, 0.3] },
    { name: "m_clawR", parent: "m_body", at: [-0.48, 0.5, 0.3] },
    ...legJoints(0.52, 0.4),
    { name: "m_seat", parent: "m_body", at: [0, 0.83, -0.06] },
  ],
  face: [0, 0.62, 1.1],
  lumps: [
    ball({ at: [0, 0.5, 0], radius: [0.6, 0.33, 0.46], paint: "shell", bone: "m_body" }),
    ball({ at: [0, 0.38, 0.02], radius: [0.52, 0.2, 0.42], paint: "belly", bone: "m_body", blend: 0.03 }),
    ...pair((side, end) => [
      limb({
        from: [side * 0.17, 0.68, 0.33],
        to: [side * 0.21, 0.92, 0.4],
        radius: [0.05, 0.04],
        paint: "shell",
        bone: "m_body",
        blend: 0.02,
      }),
      ball({ at: [side * 0.215, 0.97, 0.42], radius: 0.095, paint: "Snow", bone: "m_body", blend: 0.008 }),
      limb({
        from: [side * 0.48, 0.48, 0.28],
        to: [side * 0.66, 0.5, 0.56],
        radius: [0.08, 0.09],
        paint: "belly",
        bone: `m_claw${end.slice(1)}`,
        blend: 0.02,
      }),
      ball({
        at: [side * 0.64, 0.54, 0.74],
        radius: [0.15, 0.13, 0.2],
        paint: "shell",
        bone: `m_claw${end.slice(1)}`,
        blend: 0.02,
      }),
      limb({
        from: [side * 0.58, 0.6, 0.88],
        to: [side * 0.5, 0.6, 1.02],
        radius: [0.075, 0.03],
        paint: "shell",
        bone: `m_claw${end.slice(1)}`,
        blend: 0.01,
      }),
      limb({
        from: [side * 0.68, 0.5, 0.88],
        to: [side * 0.56, 0.5, 1.03],
        radius: [0.065, 0.028],
        paint: "belly",
        bone: `m_claw${end.slice(1)}`,
        blend: 0.01,
      }),
    ]),
    ...bugLegs(0.52, 0.4, "belly"),
  ],
  marks: [
    ...([1, -1] as const).map((side) => ({
      on: ["Snow"],
      shape: ball({ at: [side * 0.205, 0.97, 0.52], radius: [0.048, 0.058, 0.06], paint: "Ink" }),
    })),
    {
      on: ["shell"],
      shape: {
        paint: "Ink",
        distance: (x, y, z) =>
          z > 0.3 ? Math.max(Math.abs(y - 0.5 - x * x * 1.6) - 0.012, Math.abs(x) - 0.14) : 1,
      },
    },
    ...([1, -1] as const).map((side) => ({
      on: ["shell"],
      shape: ball({ at: [side * 0.32, 0.78, -0.05], radius: [0.1, 0.2, 0.1], paint: "belly" }),
    })),
  ],
  low: [-1, -0.03, -0.6],
  high: [1, 1.12, 1.12],
  triangles: 1000,
  sits: astride,
  clips: bugClips((at, fast) => ({
    m_clawL: { turn: [-8 - Math.max(0, swing(at, 1 + fast)) * 22, 0, 0] },
    m_clawR: { turn: [-8 - Math.max(0, swing(at, 1 + fast, 0.5)) * 22, 0, 0] },
  })),
};

/** Five rolls behind a round head, each a little later than the one before. */
const rolls = [0.42, 0.12, -0.2, -0.52, -0.8] as const;
const wormPose = (at: number, high: number, wide: number): Record<string, PartPose> => ({
  ...Object.fromEntries(
    rolls.map((_, i) => [
      `m_roll${i}`,
      { move: [swing(at, 1, -i * 0.2) * wide, Math.max(0, swing(at, 1, -i * 0.2 + 0.1)) * high, 0] as const },
    ]),
  ),
  m_head: { turn: [swing(at, 1, 0.2) * 6, swing(at) * 6, 0] },
  m_seat: { move: [swing(at, 1, -0.3) * wide, Math.max(0, swing(at, 1, -0.2)) * high, 0] },
});

export const wormbug: Mount = {
  joints: [
    { name: "m_body", parent: "", at: [0, 0.4, 0] },
    ...rolls.map((z, i) => ({ name: `m_roll${i}`, parent: "m_body", at: [0, 0.4, z] as const })),
    { name: "m_head", parent: "m_roll0", at: [0, 0.5, 0.55] },
    { name: "m_seat", parent: "m_body", at: [0, 0.84, -0.04] },
  ],
  face: [0, 0.62, 0.8],
  lumps: [
    ...rolls.map((z, i) =>
      ball({
        at: [0, 0.44 - i * 0.025, z],
        radius: [0.38 - i * 0.03, 0.38 - i * 0.035, 0.25],
        paint: i % 2 ? "band" : "fur",
        bone: `m_roll${i}`,
        blend: 0.045,
      }),
    ),
    ball({ at: [0, 0.62, 0.76], radius: [0.33, 0.31, 0.28], paint: "fur", bone: "m_head", blend: 0.04 }),
    ball({ at: [0, 0.54, 1.03], radius: [0.07, 0.05, 0.03], paint: "Rose", bone: "m_head", blend: 0.01 }),
    ...pair((side) => [
      ...trail({
        path: [
          [side * 0.12, 0.88, 0.74],
          [side * 0.19, 1.08, 0.78],
          [side * 0.27, 1.14, 0.86],
        ],
        radius: [0.035, 0.028, 0.03],
        paint: "band",
        bone: "m_head",
      }),
      ball({ at: [side * 0.275, 1.15, 0.87], radius: 0.06, paint: "Honey", bone: "m_head", blend: 0.01 }),
      ...rolls.map((z, i) =>
        ball({
          at: [side * (0.27 - i * 0.025), 0.07, z],
          radius: [0.09, 0.07, 0.09],
          paint: "foot",
          bone: `m_roll${i}`,
          blend: 0.02,
        }),
      ),
    ]),
  ],
  marks: eyes(0.14, 0.68, 1, 0.045, ["fur"]),
  low: [-0.5, -0.03, -1.15],
  high: [0.5, 1.28, 1.15],
  triangles: 1000,
  sits: astride,
  clips: { root: [2.2, (at) => wormPose(at, 0.025, 0.01)], run: [0.55, (at) => wormPose(at, 0.12, 0.05)] },
};

export const bugCoats = {
  lionbugmount: { shell: palette.Brick, belly: palette.Ink, mane: palette.Honey, face: palette.Apricot },
  crabbugmount: { shell: colour("#E2785A"), belly: colour("#F4C9A0") },
  wormbugmount: { fur: colour("#F3D77E"), band: palette.Apricot, foot: palette.Bark },
};
