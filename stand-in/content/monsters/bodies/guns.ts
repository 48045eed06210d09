// Guns that stand by themselves: eyes over a barrel, or over as many as their tier has.
import { ball, block, type Lump, limb, ring } from "../../kit/clay";
import { palette } from "../../kit/palette";
import { type Body, face, patch, skeleton } from "../body";

const tripod = (radius: number): Lump[] =>
  [0, 120, 240].map((degrees) => {
    const [x, z] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
    return limb({
      from: [x * 0.06, 0.3, z * 0.06],
      to: [x * 0.27, 0.05, z * 0.27],
      radius: [radius, radius * 1.25],
      paint: degrees === 120 ? "sock" : "dark",
      bone: "Body",
      blend: 0.01,
    });
  });

/** How far the barrels lie from their axis: one on it, two side by side, three and four in a ring. */
const spread = [0, 0.068, 0.078, 0.088];

const barrels = (count: number): (readonly [x: number, y: number])[] =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((i + 0.5) / count) * 2 * Math.PI;
    return [Math.sin(angle) * spread[count - 1], Math.cos(angle) * spread[count - 1]];
  });

// biome-ignore format: one lump a line
const gun = (tier: number): Body => ({
  joints: skeleton(["Head", "Body", [0, 0.36, 0]], ["Top", "Head", [0, 0.8, 0]]),
  face: [0.62, 0.66],
  portrait: [0.6, 1],
  voice: "gears",
  colours: { skin: palette.Stone, dark: palette.Plum, light: palette.Cream, trim: palette.Honey },
  lumps: [
    ...tripod(0.042),
    ball({ at: [0, 0.56, -0.03], radius: [0.27, 0.235, 0.25], paint: "skin", bone: "Head", blend: 0.008 }),
    ...barrels(tier).map(([x, y]) => limb({ from: [x, 0.5 + y, 0.12], to: [x, 0.5 + y, 0.48], radius: tier === 1 ? 0.075 : 0.054, paint: "dark", bone: "Head", blend: 0.006 })),
    ball({ at: [0, 0.5, 0.32], radius: [0.1 + spread[tier - 1], 0.1 + spread[tier - 1], 0.045], paint: "trim", bone: "Head", blend: 0.004 }),
    // Each tier has one more fin on its back.
    ...Array.from({ length: tier }, (_, i) => {
      const side = i - (tier - 1) / 2;
      return limb({ from: [side * 0.12, 0.74, -0.08], to: [side * 0.2, 0.95 - Math.abs(side) * 0.05, -0.2], radius: [0.05, 0.016], paint: "trim", bone: "Top", blend: 0.01 });
    }),
  ],
  marks: [
    patch("light", [0, 0.66, 0.2], [0.2, 0.09], ["skin"]),
    ...face({ at: [0.115, 0.665, 0.18], size: 0.045, on: "light", brows: 14 }),
  ],
});

export const gun1 = gun(1);
export const gun2 = gun(2);
export const gun3 = gun(3);
export const gun4 = gun(4);

/** One wide muzzle, and on its back the can that feeds it. */
// biome-ignore format: one lump a line
export const gallonGun: Body = {
  ...gun1,
  portrait: [0.58, 1.1],
  colours: { skin: palette.Brick, dark: palette.Plum, light: palette.Cream, trim: palette.Honey, water: palette.Water },
  lumps: [
    ...tripod(0.06),
    ball({ at: [0, 0.5, 0], radius: [0.28, 0.24, 0.24], paint: "skin", bone: "Head", blend: 0.008 }),
    limb({ from: [0, 0.45, 0.12], to: [0, 0.49, 0.38], radius: [0.1, 0.13], paint: "dark", bone: "Head", blend: 0.008 }),
    ring({ at: [0, 0.495, 0.43], radius: 0.125, thick: [0.035, 0.04], turn: [84, 0, 0], paint: "trim", bone: "Head", blend: 0.004 }),
    block({ at: [0, 0.78, -0.2], half: [0.17, 0.2, 0.15], round: 0.09, turn: [-16, 0, 0], paint: "water", bone: "Top", blend: 0.006 }),
    ring({ at: [0, 0.72, -0.18], radius: [0.17, 0.15], thick: 0.022, turn: [-16, 0, 0], paint: "trim", bone: "Top", blend: 0.004 }),
    limb({ from: [0, 0.97, -0.26], to: [0, 1.04, -0.28], radius: 0.055, paint: "dark", bone: "Top", blend: 0.006 }),
    limb({ from: [0.2, 0.74, -0.2], to: [0.26, 0.5, 0.02], radius: 0.03, paint: "dark", bone: "Head", blend: 0.006 }),
  ],
  marks: [
    patch("light", [0, 0.615, 0.2], [0.21, 0.085], ["skin"]),
    ...face({ at: [0.125, 0.62, 0.18], size: 0.045, on: "light", brows: 16 }),
    patch("mouth", [0, 0.5, 0.45], [0.09, 0.09], ["dark"]),
  ],
};
