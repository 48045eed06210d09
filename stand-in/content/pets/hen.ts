// Hen: a round body that nods with every step.
import { ball, limb, pair } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { colour, palette } from "../kit/palette";
import { eyes, type Pet } from "./pet";

/**
 * Describes a hen as data: joints, clay lumps, painted marks, two coats and two looping poses. The
 * lumps name the bone that carries them and the paint that a coat colours, so both sets of names
 * must match. Each pose function takes the part of the clip that has passed and returns turns and
 * moves by joint name. Head, wings, tail and legs hang from Body, so whatever Body does they
 * follow.
 */
export const hen: Pet = {
  face: [0, 0.37, 0.22],
  joints: [
    { name: "Body", parent: "", at: [0, 0.16, 0] },
    { name: "Head", parent: "Body", at: [0, 0.29, 0.08] },
    { name: "WingL", parent: "Body", at: [0.125, 0.26, 0.02] },
    { name: "WingR", parent: "Body", at: [-0.125, 0.26, 0.02] },
    { name: "Tail", parent: "Body", at: [0, 0.25, -0.13] },
    { name: "LegL", parent: "Body", at: [0.05, 0.11, 0] },
    { name: "LegR", parent: "Body", at: [-0.05, 0.11, 0] },
  ],
  lumps: [
    ball({ at: [0, 0.21, -0.01], radius: [0.145, 0.125, 0.165], paint: "fur", bone: "Body" }),
    ball({ at: [0, 0.375, 0.1], radius: [0.092, 0.095, 0.09], paint: "fur", bone: "Head", blend: 0.07 }),
    limb({
      from: [0, 0.37, 0.18],
      to: [0, 0.358, 0.24],
      radius: [0.03, 0.008],
      paint: "beak",
      bone: "Head",
      blend: 0.005,
    }),
    ball({ at: [0, 0.32, 0.192], radius: [0.018, 0.03, 0.014], paint: "Brick", bone: "Head", blend: 0.006 }),
    ...[
      [0.475, 0.135, 0.026],
      [0.492, 0.095, 0.032],
      [0.472, 0.052, 0.027],
    ].map(([y = 0, z = 0, size = 0]) =>
      ball({ at: [0, y, z], radius: [0.017, size, size], paint: "Brick", bone: "Head", blend: 0.008 }),
    ),
    ...pair((side, end) => [
      ball({
        at: [side * 0.148, 0.215, -0.02],
        radius: [0.026, 0.075, 0.105],
        turn: [16, 0, side * 12],
        paint: "dark",
        bone: `Wing${end.slice(1)}`,
        blend: 0.012,
      }),
      limb({
        from: [side * 0.05, 0.11, 0],
        to: [side * 0.055, 0.03, 0],
        radius: 0.018,
        paint: "beak",
        bone: `Leg${end.slice(1)}`,
        blend: 0.01,
      }),
      ball({
        at: [side * 0.058, 0.018, 0.025],
        radius: [0.036, 0.016, 0.05],
        paint: "beak",
        bone: `Leg${end.slice(1)}`,
        blend: 0.01,
      }),
      limb({
        from: [side * 0.02, 0.25, -0.13],
        to: [side * 0.065, 0.375, -0.215],
        radius: [0.05, 0.03],
        flat: [0.5, [1, 0, 0]],
        paint: "dark",
        bone: "Tail",
        blend: 0.02,
      }),
    ]),
    limb({
      from: [0, 0.26, -0.13],
      to: [0, 0.43, -0.2],
      radius: [0.05, 0.032],
      flat: [0.5, [1, 0, 0]],
      paint: "fur",
      bone: "Tail",
      blend: 0.02,
    }),
  ],
  marks: [
    ...eyes(0.054, 0.392, 0.17, 0.019),
    {
      on: ["fur"],
      shape: ball({ at: [0, 0.16, 0.14], radius: [0.1, 0.1, 0.08], paint: "light" }),
      soft: 0.004,
    },
  ],
  coats: {
    hen: { fur: palette.Snow, light: palette.Cream, dark: colour("#F2D9AE"), beak: palette.Honey },
    hen2: { fur: colour("#C97B52"), light: palette.Sand, dark: colour("#8E4A3C"), beak: palette.Honey },
  },
  root: [
    2,
    (at) => ({
      // Two quick pecks, then a look round.
      Body: { turn: [at > 0.55 && at < 0.95 ? 26 : 0, 0, 0], move: [0, 0, 0] },
      Head: {
        turn: [
          at > 0.55 && at < 0.95 ? 38 + swing(at, 5) * 14 : swing(at, 3) * 4,
          at < 0.5 ? swing(at, 2) * 26 : 0,
          0,
        ],
      },
      WingL: { turn: [0, 0, 4] },
      WingR: { turn: [0, 0, -4] },
      Tail: { turn: [swing(at, 3) * 6, 0, 0] },
    }),
  ],
  run: [
    0.36,
    (at) => ({
      Body: { turn: [8, 0, swing(at) * 9], move: [0, Math.abs(swing(at)) * 0.02, 0] },
      Head: { turn: [swing(at, 2) * 16, 0, -swing(at) * 6] },
      WingL: { turn: [0, 0, 34 + swing(at, 2) * 26] },
      WingR: { turn: [0, 0, -34 - swing(at, 2) * 26] },
      Tail: { turn: [swing(at, 2) * 10, 0, 0] },
      LegL: { turn: [swing(at) * 48, 0, 0] },
      LegR: { turn: [-swing(at) * 48, 0, 0] },
    }),
  ],
};
