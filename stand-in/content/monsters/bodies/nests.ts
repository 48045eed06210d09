// Where the stinging bugs live: a hive that hangs from a branch, and spires of sand with a comb's cells in them.
import { ball, limb, ring } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, patch, skeleton } from "../body";

/** Six-sided holes would be seen as round ones. */
const cells = (on: string, ...places: readonly (readonly [x: number, y: number, z: number])[]) =>
  places.map((at) => patch("dark", at, [0.034, 0.034], [on]));

// biome-ignore format: one lump a line
export const hive: Body = {
  joints: skeleton(["Top", "Body", [0, 0.98, 0.05]]),
  face: [0.6, 0.74],
  portrait: [0.6, 1.1],
  colours: { skin: palette.Honey, rim: colour("#D9963C"), dark: colour("#5E3A2A"), wood: palette.Bark, leaf: palette.Leaf },
  lumps: [
    // The branch that it hangs from grows out of the ground behind it.
    ball({ at: [0, 0.02, -0.36], radius: [0.2, 0.07, 0.18], paint: "wood", bone: "Body" }),
    limb({ from: [0, 0.03, -0.38], to: [0.05, 0.62, -0.46], radius: [0.085, 0.06], paint: "wood", bone: "Body" }),
    limb({ from: [0.05, 0.62, -0.46], to: [0, 1.02, -0.28], radius: [0.06, 0.05], paint: "wood", bone: "Body", blend: 0.005 }),
    limb({ from: [0, 1.02, -0.28], to: [0, 1.02, 0.08], radius: [0.05, 0.035], paint: "wood", bone: "Body", blend: 0.005 }),
    ball({ at: [0.13, 1.02, -0.2], radius: [0.13, 0.03, 0.07], turn: [0, 20, 24], paint: "leaf", bone: "Body", blend: 0.006 }),
    // Widest above the middle, and a point below.
    ball({ at: [0, 0.86, 0.05], radius: [0.2, 0.11, 0.2], paint: "skin", bone: "Top", blend: 0.008 }),
    ball({ at: [0, 0.7, 0.05], radius: [0.33, 0.15, 0.31], paint: "rim", bone: "Top", blend: 0.008 }),
    ball({ at: [0, 0.52, 0.05], radius: [0.35, 0.15, 0.33], paint: "skin", bone: "Top", blend: 0.008 }),
    ball({ at: [0, 0.35, 0.05], radius: [0.26, 0.13, 0.25], paint: "rim", bone: "Top", blend: 0.008 }),
    ball({ at: [0, 0.22, 0.05], radius: [0.13, 0.1, 0.13], paint: "skin", bone: "Top", blend: 0.008 }),
  ],
  marks: [
    ...face({ at: [0.13, 0.58, 0.34], size: 0.05, on: "skin", brows: 16 }),
    patch("dark", [0, 0.36, 0.3], [0.075, 0.07], ["rim"]),
    ...cells("skin", [0.05, 0.88, 0.25], [-0.04, 0.85, 0.25], [0.13, 0.84, 0.23]),
    ...cells("rim", [-0.2, 0.36, 0.22], [-0.16, 0.3, 0.24]),
  ],
};

// biome-ignore format: one lump a line
export const spires: Body = {
  joints: skeleton(["Top", "Body", [0, 0.5, 0]]),
  face: [0.42, 0.8],
  portrait: [0.5, 1.15],
  colours: { skin: palette.Sand, rim: palette.Apricot, dark: colour("#7A4A32"), leaf: palette.Moss },
  lumps: [
    ball({ at: [0, 0.04, 0], radius: [0.56, 0.12, 0.5], paint: "rim", bone: "Body" }),
    limb({ from: [0, 0.24, 0.06], to: [0.04, 0.98, -0.04], radius: [0.32, 0.06], paint: "skin", bone: "Body", blend: 0.04 }),
    limb({ from: [0.3, 0.12, -0.06], to: [0.4, 0.66, -0.08], radius: [0.19, 0.045], paint: "skin", bone: "Body", blend: 0.04 }),
    limb({ from: [-0.3, 0.1, -0.02], to: [-0.42, 0.46, -0.04], radius: [0.17, 0.045], paint: "skin", bone: "Body", blend: 0.04 }),
    ring({ at: [0, 0.2, 0.34], radius: 0.12, thick: 0.04, turn: [80, 0, 0], paint: "rim", bone: "Body", blend: 0.01 }),
  ],
  marks: [
    ...face({ at: [0.115, 0.47, 0.3], size: 0.046, on: "skin", brows: 14 }),
    patch("dark", [0, 0.2, 0.36], [0.1, 0.1]),
    ...cells("skin", [0.03, 0.72, 0.16], [-0.05, 0.77, 0.13], [0.09, 0.79, 0.12], [0.36, 0.4, 0.1], [0.41, 0.33, 0.1], [-0.36, 0.26, 0.14]),
  ],
};
