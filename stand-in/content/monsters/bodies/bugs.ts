// The large bugs: the small one's face on bodies of their own.
import { ball, limb, pair, ring } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, patch, smile } from "../body";
import { bug } from "./beasts";

const feelers = bug.lumps.filter(({ bone }) => bone === "Top");
const legs = bug.lumps.filter(({ bone }) => bone.startsWith("Foot"));

/** Rings across the back. */
const stripes = (paint: string, ...places: readonly number[]) =>
  places.map((z) => ({ on: ["shell"], shape: ball({ at: [0, 0.36, z], radius: [0.8, 0.8, 0.045], paint }) }));

/** A stout king: a crown between his feelers, a moustache, and a collar of fur. */
// biome-ignore format: one lump a line
export const kingBug: Body = {
  ...bug,
  portrait: [0.6, 1.1],
  triangles: 700,
  colours: { ...bug.colours, fur: palette.Snow, gold: colour("#FFD966") },
  lumps: [
    ball({ at: [0, 0.4, -0.2], radius: [0.37, 0.32, 0.38], paint: "shell", bone: "Body" }),
    ring({ at: [0, 0.42, 0.1], radius: [0.25, 0.24], thick: 0.075, turn: [84, 0, 0], paint: "fur", bone: "Body", blend: 0.015 }),
    ball({ at: [0, 0.47, 0.28], radius: [0.27, 0.24, 0.21], paint: "skin", bone: "Head", blend: 0.01 }),
    ball({ at: [0, 0.43, 0.49], radius: 0.036, paint: "dark", bone: "Head", blend: 0.008 }),
    ...pair((side) => limb({ from: [side * 0.035, 0.385, 0.475], to: [side * 0.2, 0.4, 0.43], radius: [0.036, 0.014], paint: "fur", bone: "Head", blend: 0.008 })),
    ring({ at: [0, 0.72, 0.24], radius: 0.14, thick: [0.024, 0.04], turn: [8, 0, 0], paint: "gold", bone: "Top", blend: 0.005 }),
    ...[0, 72, 144, 216, 288].map((degrees) => {
      const [x, z] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
      return limb({ from: [x * 0.14, 0.74 - z * 0.02, 0.24 + z * 0.14], to: [x * 0.19, 0.9 - z * 0.02, 0.24 + z * 0.19], radius: [0.045, 0.018], paint: "gold", bone: "Top", blend: 0.01 });
    }),
    ...pair((side, end) => [
      limb({ from: [side * 0.2, 0.66, 0.2], to: [side * 0.36, 0.84, 0.28], radius: 0.024, paint: "dark", bone: "Top", blend: 0.01 }),
      ball({ at: [side * 0.37, 0.86, 0.29], radius: 0.05, paint: "gold", bone: "Top", blend: 0.008 }),
      ball({ at: [side * 0.34, 0.72, -0.2], radius: [0.27, 0.032, 0.17], turn: [0, side * 25, side * 28], paint: "wing", bone: `Wing${end}`, blend: 0.008 }),
    ]),
    limb({ from: [0, 0.38, -0.54], to: [0, 0.52, -0.7], radius: [0.08, 0.02], paint: "dark", bone: "Tail" }),
    ...legs,
  ],
  marks: [
    ...face({ at: [0.115, 0.5, 0.45], size: 0.05, on: "skin", brows: 14 }),
    ...stripes("dark", -0.1, -0.3, -0.48),
    patch("Brick", [0, 0.72, 0.4], [0.03, 0.035], ["gold"]),
  ],
};

/** A long tail and four wings, as a dragonfly has them, and the sky on its back. */
// biome-ignore format: one lump a line
export const skyBug: Body = {
  ...bug,
  portrait: [0.55, 1.2],
  triangles: 700,
  lumps: [
    ball({ at: [0, 0.42, -0.02], radius: [0.24, 0.23, 0.25], paint: "shell", bone: "Body" }),
    limb({ from: [0, 0.43, -0.2], to: [0, 0.56, -0.64], radius: [0.13, 0.06], paint: "shell", bone: "Tail" }),
    ...pair((side) => limb({ from: [0, 0.56, -0.62], to: [side * 0.12, 0.7, -0.68], radius: [0.04, 0.012], paint: "dark", bone: "Tail", blend: 0.008 })),
    ball({ at: [0, 0.47, 0.27], radius: [0.25, 0.215, 0.2], paint: "skin", bone: "Head", blend: 0.01 }),
    ball({ at: [0, 0.44, 0.47], radius: 0.032, paint: "dark", bone: "Head", blend: 0.008 }),
    // A pilot's goggles, pushed up.
    ring({ at: [0, 0.6, 0.26], radius: [0.205, 0.165], thick: [0.02, 0.028], turn: [18, 0, 0], paint: "dark", bone: "Head", blend: 0.004 }),
    ...pair((side) => ball({ at: [side * 0.085, 0.635, 0.42], radius: [0.066, 0.055, 0.035], turn: [-35, 0, 0], paint: "Honey", bone: "Head", blend: 0.004 })),
    ...feelers,
    ...pair((side, end) => [
      ball({ at: [side * 0.36, 0.7, 0.02], radius: [0.3, 0.03, 0.095], turn: [0, side * -12, side * 24], paint: "wing", bone: `Wing${end}`, blend: 0.008 }),
      ball({ at: [side * 0.32, 0.64, -0.18], radius: [0.25, 0.028, 0.08], turn: [0, side * 24, side * 14], paint: "wing", bone: `Wing${end}`, blend: 0.008 }),
    ]),
    ...pair((side, end) => [0.08, -0.07, -0.21].map((z) => limb({ from: [side * 0.15, 0.28, z], to: [side * 0.25, 0.055, z * 1.4], radius: [0.04, 0.052], paint: "dark", bone: `Foot${end}`, blend: 0.008 }))),
  ],
  marks: [
    ...face({ at: [0.11, 0.49, 0.44], size: 0.048, on: "skin" }),
    ...smile([0, 0.365, 0.44], 0.05, "skin"),
    ...stripes("wing", -0.28, -0.42, -0.55),
    patch("Snow", [0.1, 0.52, 0.1], [0.07, 0.03], ["shell"]),
  ],
};

/** Corals grow on its shell, fins are its wings. */
// biome-ignore format: one lump a line
export const reefBug: Body = {
  ...bug,
  portrait: [0.55, 1.15],
  triangles: 700,
  colours: { ...bug.colours, coral: palette.Apricot },
  lumps: [
    ball({ at: [0, 0.34, -0.18], radius: [0.38, 0.25, 0.4], paint: "shell", bone: "Body" }),
    ...([[0.06, 0.02, 0.2], [-0.16, -0.16, 0.17], [0.17, -0.3, 0.15], [-0.05, -0.38, 0.2]] as const).flatMap(([x, z, tall]) => [
      limb({ from: [x, 0.54, z], to: [x * 1.5, 0.58 + tall, z - 0.02], radius: [0.045, 0.032], paint: "coral", bone: "Body", blend: 0.012 }),
      limb({ from: [x * 1.2, 0.57 + tall * 0.4, z], to: [x * 1.5 + 0.08, 0.58 + tall * 0.8, z + 0.02], radius: [0.03, 0.026], paint: "coral", bone: "Body", blend: 0.01 }),
    ]),
    ball({ at: [0, 0.42, 0.28], radius: [0.26, 0.215, 0.2], paint: "skin", bone: "Head", blend: 0.01 }),
    ball({ at: [0, 0.395, 0.48], radius: 0.032, paint: "dark", bone: "Head", blend: 0.008 }),
    // Eyes of a crab would hide its face: these are feelers with pearls.
    ...pair((side, end) => [
      limb({ from: [side * 0.1, 0.6, 0.3], to: [side * 0.2, 0.76, 0.36], radius: 0.024, paint: "dark", bone: "Top", blend: 0.01 }),
      ball({ at: [side * 0.21, 0.8, 0.37], radius: 0.05, paint: "Snow", bone: "Top", blend: 0.008 }),
      ...[0, 1, 2].map((i) => limb({ from: [side * 0.3, 0.38, -0.06 - i * 0.08], to: [side * 0.58, 0.54 - i * 0.1, -0.08 - i * 0.14], radius: [0.07, 0.02], flat: [0.4, [0, 1, 0]], paint: "wing", bone: `Wing${end}`, blend: 0.012 })),
    ]),
    limb({ from: [0, 0.34, -0.54], to: [0, 0.5, -0.7], radius: [0.04, 0.1], flat: [0.3, [1, 0, 0]], paint: "wing", bone: "Tail" }),
    ...legs,
  ],
  marks: [
    ...face({ at: [0.11, 0.45, 0.45], size: 0.05, on: "skin" }),
    ...smile([0, 0.32, 0.45], 0.045, "skin"),
    ...stripes("dark", -0.08, -0.34),
  ],
};
