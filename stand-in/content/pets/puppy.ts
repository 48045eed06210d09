// Puppy: all ears and paws.
import { ball, limb, pair, ring, trail } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { triples } from "../kit/mesh";
import { colour, palette } from "../kit/palette";
import { eyes, type Pet } from "./pet";

/**
 * Describes a puppy with floppy ears, a collar and four legs, in two coats and two clips. The ears
 * hang from Head and so add their own flapping to its tilt. Collar and tag are also bound to Head,
 * not Body, and turn with it. The patches are marks limited to fur, which keeps them off the pale
 * muzzle; the one on the face lies around an eye and comes before the eyes in the list, so that
 * the eye is painted over it.
 */
const legs = [["LegFL", 0.055, 0.08], ["LegFR", -0.055, 0.08], ["LegBL", 0.06, -0.09], ["LegBR", -0.06, -0.09]] as const; // biome-ignore format: a table

export const puppy: Pet = {
  face: [0, 0.37, 0.3],
  joints: [
    { name: "Body", parent: "", at: [0, 0.18, 0] },
    { name: "Head", parent: "Body", at: [0, 0.27, 0.1] },
    { name: "EarL", parent: "Head", at: [0.09, 0.43, 0.1] },
    { name: "EarR", parent: "Head", at: [-0.09, 0.43, 0.1] },
    { name: "Tail", parent: "Body", at: [0, 0.23, -0.13] },
    ...legs.map(([name, x, z]) => ({ name, parent: "Body", at: [x, 0.14, z] as const })),
  ],
  lumps: [
    ball({ at: [0, 0.19, -0.01], radius: [0.095, 0.088, 0.145], paint: "fur", bone: "Body" }),
    ball({ at: [0, 0.37, 0.13], radius: [0.132, 0.118, 0.115], paint: "fur", bone: "Head", blend: 0.03 }),
    ball({
      at: [0, 0.325, 0.225],
      radius: [0.068, 0.048, 0.055],
      paint: "light",
      bone: "Head",
      blend: 0.025,
    }),
    ball({ at: [0, 0.35, 0.275], radius: [0.025, 0.018, 0.016], paint: "Ink", bone: "Head", blend: 0.004 }),
    ...pair((side, end) => [
      limb({
        from: [side * 0.1, 0.445, 0.11],
        to: [side * 0.175, 0.32, 0.12],
        radius: [0.036, 0.052],
        flat: [0.4, [side, 0.5, 0]],
        paint: "dark",
        bone: `Ear${end.slice(1)}`,
        blend: 0.012,
      }),
    ]),
    ...legs.flatMap(([bone, x, z]) => [
      limb({ from: [x, 0.15, z], to: [x, 0.05, z], radius: [0.042, 0.034], paint: "fur", bone, blend: 0.02 }),
      ball({ at: [x, 0.03, z + 0.014], radius: [0.042, 0.03, 0.052], paint: "light", bone, blend: 0.01 }),
    ]),
    ...trail({
      path: triples(0, 0.23, -0.12, 0, 0.3, -0.2, 0, 0.37, -0.18),
      radius: [0.034, 0.032, 0.016],
      paint: "fur",
      bone: "Tail",
    }),
    ring({
      at: [0, 0.262, 0.085],
      radius: [0.082, 0.082],
      thick: 0.02,
      turn: [28, 0, 0],
      paint: "collar",
      bone: "Head",
      blend: 0.004,
    }),
    ball({ at: [0, 0.222, 0.172], radius: 0.024, paint: "Honey", bone: "Head", blend: 0.003 }),
  ],
  marks: [
    { on: ["fur"], shape: ball({ at: [0.06, 0.39, 0.23], radius: [0.048, 0.06, 0.06], paint: "dark" }) },
    { on: ["fur"], shape: ball({ at: [-0.05, 0.27, -0.06], radius: [0.06, 0.05, 0.06], paint: "dark" }) },
    ...eyes(0.064, 0.385, 0.22, 0.026),
  ],
  coats: {
    puppy: { fur: colour("#F4D7A1"), light: palette.Snow, dark: colour("#B9784A"), collar: palette.Brick },
    puppy2: { fur: colour("#D5CBD2"), light: palette.Snow, dark: colour("#7A6E86"), collar: palette.Water },
  },
  root: [
    1.6,
    (at) => ({
      Body: { turn: [0, 0, 0], move: [0, Math.abs(swing(at)) * 0.004, 0] },
      Head: { turn: [swing(at, 2) * 3, 0, swing(at) * 9] },
      Tail: { turn: [0, swing(at, 4) * 34, 0] },
      EarL: { turn: [0, 0, swing(at, 2, 0.1) * 6] },
      EarR: { turn: [0, 0, -swing(at, 2, 0.1) * 6] },
    }),
  ],
  run: [
    0.4,
    (at) => ({
      Body: { turn: [swing(at) * 9, 0, 0], move: [0, 0.02 + swing(at, 1, 0.2) * 0.025, 0] },
      Head: { turn: [-swing(at, 1, -0.1) * 10, 0, 0] },
      Tail: { turn: [-20, swing(at, 2) * 22, 0] },
      EarL: { turn: [0, 0, 24 + swing(at, 1, -0.2) * 24] },
      EarR: { turn: [0, 0, -24 - swing(at, 1, -0.2) * 24] },
      LegFL: { turn: [-swing(at) * 44, 0, 0] },
      LegFR: { turn: [-swing(at, 1, 0.08) * 44, 0, 0] },
      LegBL: { turn: [swing(at, 1, -0.05) * 44, 0, 0] },
      LegBR: { turn: [swing(at, 1, 0.03) * 44, 0, 0] },
    }),
  ],
};
