// Kitten: one of those in the bread basket of Main Street, striped like its mother.
import { ball, limb, pair, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { triples } from "../kit/mesh";
import { colour, palette } from "../kit/palette";
import { eyes, type Pet } from "./pet";

/**
 * Describes a striped kitten as joints, lumps, marks, one coat and two clips. The stripes are
 * marks rather than clay: thin balls that recolour the surface they cross, limited to fur so that
 * paws, muzzle and nose stay plain. The tail has two joints, and its four path points take three
 * bone names, one for each stretch between points. Idle moves only body, head and tail, while the
 * run drives the legs too.
 */
const legs = [["LegFL", 0.048, 0.075], ["LegFR", -0.048, 0.075], ["LegBL", 0.052, -0.08], ["LegBR", -0.052, -0.08]] as const; // biome-ignore format: a table

// biome-ignore format: one lump a line
export const kitten: Pet = {
  face: [0, 0.34, 0.28],
  joints: [
    { name: "Body", parent: "", at: [0, 0.17, 0] },
    { name: "Head", parent: "Body", at: [0, 0.25, 0.09] },
    { name: "Tail", parent: "Body", at: [0, 0.21, -0.12] },
    { name: "Tail2", parent: "Tail", at: [0.01, 0.33, -0.2] },
    ...legs.map(([name, x, z]) => ({ name, parent: "Body", at: [x, 0.13, z] as const })),
  ],
  lumps: [
    ball({ at: [0, 0.175, -0.01], radius: [0.08, 0.078, 0.13], paint: "fur", bone: "Body" }),
    ball({ at: [0, 0.34, 0.12], radius: [0.132, 0.108, 0.105], paint: "fur", bone: "Head", blend: 0.03 }),
    ball({ at: [0, 0.297, 0.222], radius: [0.013, 0.01, 0.01], paint: "nose", bone: "Head", blend: 0.003 }),
    ...pair((side) => [
      ball({ at: [side * 0.024, 0.278, 0.2], radius: [0.034, 0.026, 0.026], paint: "light", bone: "Head", blend: 0.012 }),
      limb({ from: [side * 0.082, 0.405, 0.11], to: [side * 0.112, 0.505, 0.1], radius: [0.046, 0.008], flat: [0.5, [0, 0, 1]], paint: "fur", bone: "Head", blend: 0.012 }),
    ]),
    ...legs.flatMap(([bone, x, z]) => [
      limb({ from: [x, 0.14, z], to: [x, 0.045, z], radius: [0.034, 0.028], paint: "fur", bone, blend: 0.02 }),
      ball({ at: [x, 0.026, z + 0.012], radius: [0.035, 0.026, 0.043], paint: "light", bone, blend: 0.01 }),
    ]),
    ...trail({ path: triples(0, 0.21, -0.11, 0, 0.26, -0.19, 0.01, 0.36, -0.2, 0.04, 0.44, -0.17), radius: [0.028, 0.028, 0.027, 0.02], paint: "fur", bone: ["Tail", "Tail", "Tail2"] }),
  ],
  marks: [
    ...[-0.1, -0.04, 0.02].map((z) => ({ on: ["fur"], shape: ball({ at: [0, 0.25, z], radius: [0.1, 0.06, 0.014], paint: "stripe" }) })),
    ...[-0.045, 0, 0.045].map((x) => ({ on: ["fur"], shape: ball({ at: [x, 0.44, 0.14], radius: [0.011, 0.045, 0.1], paint: "stripe" }) })),
    { on: ["fur"], shape: ball({ at: [0.04, 0.43, -0.17], radius: [0.06, 0.035, 0.06], paint: "stripe" }) },
    ...eyes(0.06, 0.345, 0.205, 0.024),
  ],
  coats: {
    kitten: { fur: colour("#F0A860"), light: palette.Snow, stripe: palette.Brick, nose: palette.Rose },
  },
  root: [
    2.2,
    (at) => ({
      Body: { turn: [0, 0, 0], move: [0, Math.abs(swing(at)) * 0.004, 0] },
      Head: { turn: [swing(at, 2) * 3, swing(at) * 14, swing(at, 1, 0.2) * 8] },
      Tail: { turn: [0, swing(at, 2) * 14, swing(at, 1, 0.1) * 10] },
      Tail2: { turn: [0, 0, swing(at, 2, -0.2) * 26] },
    }),
  ],
  run: [
    0.42,
    (at) => ({
      Body: { turn: [swing(at) * 11, 0, 0], move: [0, 0.025 + swing(at, 1, 0.2) * 0.03, 0] },
      Head: { turn: [-swing(at, 1, -0.1) * 11, 0, 0] },
      Tail: { turn: [-34, swing(at, 1) * 10, 0] },
      Tail2: { turn: [-16, swing(at, 2, -0.2) * 18, 0] },
      LegFL: { turn: [-swing(at) * 46, 0, 0] },
      LegFR: { turn: [-swing(at, 1, 0.1) * 46, 0, 0] },
      LegBL: { turn: [swing(at, 1, -0.05) * 46, 0, 0] },
      LegBR: { turn: [swing(at, 1, 0.04) * 46, 0, 0] },
    }),
  ],
};
