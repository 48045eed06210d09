// Kitebird: a paper bird that flies on its own, with bows on its tail.
import { ball, limb, pair, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { triples } from "../kit/mesh";
import { palette } from "../kit/palette";
import { eyes, type Pet } from "./pet";

const still: Pet["root"] = [
  2.4,
  (at) => ({
    Body: {
      turn: [-14 + swing(at) * 5, swing(at, 1, 0.3) * 6, swing(at, 1, 0.2) * 7],
      move: [0, swing(at, 2) * 0.012, 0],
    },
    WingL: { turn: [0, 0, swing(at, 2) * 16] },
    WingR: { turn: [0, 0, -swing(at, 2) * 16] },
    Tail: { turn: [swing(at, 2, -0.1) * 14, swing(at, 1, -0.1) * 20, 0] },
    Tail2: { turn: [swing(at, 2, -0.25) * 18, swing(at, 1, -0.25) * 26, 0] },
  }),
];

export const kitebird: Pet = {
  face: [0, 0.41, 0.2],
  joints: [
    { name: "Body", parent: "", at: [0, 0.36, 0.04] },
    { name: "WingL", parent: "Body", at: [0.06, 0.36, 0.02] },
    { name: "WingR", parent: "Body", at: [-0.06, 0.36, 0.02] },
    { name: "Tail", parent: "Body", at: [0, 0.31, -0.1] },
    { name: "Tail2", parent: "Tail", at: [0, 0.2, -0.22] },
  ],
  lumps: [
    ball({ at: [0, 0.36, 0], radius: [0.062, 0.055, 0.14], paint: "fur", bone: "Body" }),
    ball({ at: [0, 0.41, 0.14], radius: [0.088, 0.084, 0.08], paint: "fur", bone: "Body", blend: 0.03 }),
    limb({
      from: [0, 0.4, 0.21],
      to: [0, 0.39, 0.28],
      radius: [0.028, 0.008],
      paint: "Honey",
      bone: "Body",
      blend: 0.005,
    }),
    limb({
      from: [0, 0.48, 0.13],
      to: [0, 0.565, 0.06],
      radius: [0.026, 0.011],
      paint: "trim",
      bone: "Body",
      blend: 0.01,
    }),
    ...pair((side, end) => [
      // A kite's wing: two spars with paper between them.
      limb({
        from: [side * 0.04, 0.37, 0.07],
        to: [side * 0.36, 0.42, 0],
        radius: [0.045, 0.016],
        flat: [0.5, [0, 1, 0]],
        paint: "trim",
        bone: `Wing${end.slice(1)}`,
        blend: 0.012,
      }),
      limb({
        from: [side * 0.04, 0.36, -0.03],
        to: [side * 0.25, 0.395, -0.04],
        radius: [0.09, 0.05],
        flat: [0.2, [0, 1, 0]],
        paint: "wing",
        bone: `Wing${end.slice(1)}`,
        blend: 0.02,
      }),
    ]),
    ...trail({
      path: triples(0, 0.34, -0.11, 0, 0.25, -0.17, 0, 0.18, -0.25, 0, 0.08, -0.27),
      radius: [0.018, 0.014, 0.014, 0.014],
      paint: "trim",
      bone: ["Tail", "Tail2", "Tail2"],
    }),
    ...triples(0, 0.25, -0.17, 0, 0.09, -0.27).flatMap(([, y, z], i) =>
      pair((side) =>
        ball({
          at: [side * 0.036, y, z],
          radius: [0.036, 0.024, 0.016],
          turn: [0, 0, side * 18],
          paint: i ? "wing" : "Honey",
          bone: i ? "Tail2" : "Tail",
          blend: 0.004,
        }),
      ),
    ),
  ],
  marks: eyes(0.046, 0.425, 0.2, 0.02),
  coats: {
    kitebird: { fur: palette.Sky, wing: palette.Snow, trim: palette.Brick },
    kitebird2: { fur: palette.Honey, wing: palette.Cream, trim: palette.Plum },
  },
  root: still,
  run: still,
};
