// Bodies that stay where they are, a crystal, a mound and a column, and a serpent, whose every ring is a joint.
import { ball, block, limb, pair } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, hitMark, patch, skeleton, smile } from "../body";

const toe = (x: number, z: number) =>
  ball({ at: [x, 0.04, z], radius: [0.06, 0.045, 0.07], paint: "sock", bone: "Body", blend: 0.006 });

// biome-ignore format: one lump a line
export const crystal: Body = {
  joints: skeleton(["Head", "Body", [0, 0.2, 0]]),
  face: [0.55, 0.5],
  portrait: [0.56, 1.1],
  colours: { skin: palette.Sky, light: palette.Snow, dark: colour("#968A86") },
  lumps: [
    ball({ at: [0, 0.05, 0], radius: [0.36, 0.13, 0.34], paint: "dark", bone: "Body" }),
    limb({ from: [0, 0.24, 0], to: [0, 0.55, 0], radius: [0.1, 0.21], paint: "skin", bone: "Head", blend: 0.006 }),
    limb({ from: [0, 0.55, 0], to: [0, 0.98, 0], radius: [0.21, 0.02], paint: "skin", bone: "Head", blend: 0.006 }),
    ...pair((side) => limb({ from: [side * 0.21, 0.16, -0.04], to: [side * 0.38, 0.42 + side * 0.05, -0.06], radius: [0.08, 0.02], paint: "light", bone: "Body", blend: 0.006 })),
    toe(0.2, 0.27),
  ],
  marks: [
    ...face({ at: [0.08, 0.58, 0.19], size: 0.032, on: "skin" }),
    ...smile([0, 0.49, 0.2], 0.035, "skin"),
    patch("light", [-0.05, 0.78, 0.12], [0.018, 0.06], ["skin"], -18),
    ...hitMark([0, 0.55, -0.22], 0.09, ["skin"]),
  ],
};

// biome-ignore format: one lump a line
export const mound: Body = {
  joints: skeleton(["Top", "Body", [0, 0.72, 0]]),
  face: [0.45, 0.8],
  portrait: [0.5, 1.3],
  colours: { skin: palette.Honey, dark: palette.Bark, leaf: palette.Leaf },
  lumps: [
    ...[0.47, 0.43, 0.34, 0.22].map((radius, i) => ball({ at: [0, 0.14 + i * 0.2, 0], radius: [radius, 0.16, radius], paint: "skin", bone: i === 3 ? "Top" : "Body", blend: 0.012 })),
    ball({ at: [0.07, 0.94, 0], radius: [0.12, 0.035, 0.07], turn: [0, 0, 30], paint: "leaf", bone: "Top", blend: 0.008 }),
    toe(0.3, 0.4),
  ],
  marks: [
    ...face({ at: [0.13, 0.55, 0.31], size: 0.045, on: "skin", brows: 14 }),
    patch("mouth", [0, 0.17, 0.46], [0.13, 0.11], ["skin"]),
    patch("dark", [-0.28, 0.35, 0.3], [0.04, 0.035], ["skin"]),
    ...hitMark([0, 0.35, -0.42], 0.11, ["skin"]),
  ],
};

// biome-ignore format: one lump a line
export const column: Body = {
  joints: skeleton(["Top", "Body", [0, 0.82, 0]]),
  face: [0.6, 0.4],
  portrait: [0.68, 0.7],
  colours: { skin: palette.Stone, dark: palette.Plum, light: palette.Honey },
  lumps: [
    block({ at: [0, 0.06, 0], half: [0.19, 0.06, 0.19], round: 0.03, paint: "dark", bone: "Body" }),
    limb({ from: [0, 0.16, 0], to: [0, 0.72, 0], radius: [0.135, 0.12], paint: "skin", bone: "Body", blend: 0.006 }),
    block({ at: [0, 0.81, 0], half: [0.17, 0.04, 0.17], round: 0.025, paint: "dark", bone: "Body", blend: 0.006 }),
    ball({ at: [0, 0.93, 0], radius: 0.08, paint: "light", bone: "Top", blend: 0.006 }),
    toe(0.15, 0.19),
  ],
  marks: [...face({ at: [0.05, 0.62, 0.12], size: 0.02, on: "skin", brows: 14 }), ...hitMark([0, 0.36, 0.14], 0.07, ["skin"])],
};

const rings = [1, 2, 3, 4, 5, 6].map((n) => ({
  joint: `Ring${n}`,
  z: -0.035 - 0.108 * n,
  radius: 0.083 - 0.006 * n,
}));

// biome-ignore format: one lump a line
export const serpent: Body = {
  joints: skeleton(["Head", "Body", [0, 0.13, 0]], ...rings.map(({ joint, z }) => [joint, "Body", [0, 0.11, z]] as const)),
  face: [0.14, 0.28],
  portrait: [0.15, 0.4],
  triangles: 800,
  colours: { skin: palette.Apricot, dark: palette.Brick, fin: palette.Honey },
  lumps: [
    ball({ at: [0, 0.13, 0.03], radius: [0.115, 0.1, 0.11], paint: "skin", bone: "Head" }),
    ...pair((side) => limb({ from: [side * 0.06, 0.21, 0], to: [side * 0.1, 0.28, -0.03], radius: [0.03, 0.016], paint: side > 0 ? "sock" : "fin", bone: "Head", blend: 0.005 })),
    ...rings.map(({ joint, z, radius }, i) => ball({ at: [0, 0.11, z], radius, paint: i % 2 ? "skin" : "dark", bone: joint, blend: 0.004 })),
  ],
  marks: [...face({ at: [0.048, 0.15, 0.13], size: 0.02, on: "skin", brows: 12 }), ...smile([0, 0.09, 0.14], 0.026, "skin")],
};
