// Kitebird: a bird that is a kite from the neck down, with bows on its tail.
import { ball, limb, pair, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { triples } from "../kit/mesh";
import { palette } from "../kit/palette";
import { eyes, type Pet } from "./pet";

/**
 * Builds a bird whose wings and back are a flat kite sail, with a jointed tail that carries bows.
 * One pose function serves as both the idle and the travelling clip, as it has no legs to step
 * with. Tail2 hangs from Tail and swings wider, 26 degrees against 16 sideways, with a larger
 * offset of -0.25 against -0.1, so the bend travels down the tail.
 */
const still: Pet["root"] = [
  2.4,
  (at) => ({
    Body: {
      turn: [-22 + swing(at) * 5, swing(at, 1, 0.3) * 6, swing(at, 1, 0.2) * 9],
      move: [0, swing(at, 2) * 0.012, 0],
    },
    WingL: { turn: [0, 0, 8 + swing(at, 2) * 12] },
    WingR: { turn: [0, 0, -8 - swing(at, 2) * 12] },
    Tail: { turn: [swing(at, 2, -0.1) * 10, swing(at, 1, -0.1) * 16, 0] },
    Tail2: { turn: [swing(at, 2, -0.25) * 16, swing(at, 1, -0.25) * 26, 0] },
  }),
];

/**
 * Three points along the tail string, each turned into two mirrored balls, six in all. The first
 * two are also points of the string's path, so moving the string means moving them. The Tail2
 * joint sits at y 0.28, between the first bow at 0.33 and the second at 0.24, which is why index 0
 * rides on Tail and the rest on Tail2.
 */
const bows = triples(0, 0.33, -0.36, 0, 0.24, -0.4, 0, 0.14, -0.38);

// biome-ignore format: one lump a line
export const kitebird: Pet = {
  face: [0, 0.46, 0.22],
  joints: [
    { name: "Body", parent: "", at: [0, 0.4, 0] },
    { name: "WingL", parent: "Body", at: [0.05, 0.4, 0] },
    { name: "WingR", parent: "Body", at: [-0.05, 0.4, 0] },
    { name: "Tail", parent: "Body", at: [0, 0.39, -0.27] },
    { name: "Tail2", parent: "Tail", at: [0, 0.28, -0.39] },
  ],
  lumps: [
    ball({ at: [0, 0.46, 0.17], radius: [0.1, 0.094, 0.09], paint: "fur", bone: "Body" }),
    limb({ from: [0, 0.45, 0.25], to: [0, 0.435, 0.33], radius: [0.03, 0.009], paint: "Honey", bone: "Body", blend: 0.005 }),
    limb({ from: [0.01, 0.54, 0.16], to: [0.035, 0.63, 0.09], radius: [0.028, 0.011], paint: "trim", bone: "Body", blend: 0.01 }),
    // The sail is a diamond: two corners to the sides, one behind, and the head on the fourth.
    ...pair((side, end) => limb({ from: [side * 0.03, 0.4, 0], to: [side * 0.39, 0.41, 0.01], radius: [0.17, 0.014], flat: [0.11, [0, 1, 0]], paint: side > 0 ? "wing" : "fur", bone: `Wing${end.slice(1)}`, blend: 0.004 })),
    limb({ from: [0, 0.4, -0.02], to: [0, 0.39, -0.3], radius: [0.14, 0.014], flat: [0.13, [0, 1, 0]], paint: "trim", bone: "Body", blend: 0.004 }),
    limb({ from: [0, 0.395, 0.12], to: [0, 0.385, -0.3], radius: 0.02, paint: "trim", bone: "Body", blend: 0.004 }),
    ...trail({ path: triples(0, 0.385, -0.29, 0, 0.33, -0.36, 0, 0.24, -0.4, 0, 0.12, -0.38), radius: [0.014, 0.014, 0.014, 0.014], paint: "trim", bone: ["Tail", "Tail2", "Tail2"] }),
    ...bows.flatMap(([, y, z], i) => pair((side) => ball({ at: [side * 0.045, y, z], radius: [0.045, 0.03, 0.018], turn: [0, 0, side * 18], paint: i === 1 ? "wing" : "Honey", bone: i ? "Tail2" : "Tail", blend: 0.004 }))),
  ],
  marks: eyes(0.05, 0.475, 0.24, 0.022),
  coats: {
    kitebird: { fur: palette.Sky, wing: palette.Snow, trim: palette.Brick },
    kitebird2: { fur: palette.Honey, wing: palette.Cream, trim: palette.Plum },
  },
  root: still,
  run: still,
};
