// Bodies that stay where they are, a crystal and a column, and a serpent, whose every ring is a joint.
import { ball, block, limb, pair } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, patch, skeleton, smile } from "../body";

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
  ],
  marks: [
    ...face({ at: [0.08, 0.58, 0.19], size: 0.032, on: "skin" }),
    ...smile([0, 0.49, 0.2], 0.035, "skin"),
    patch("light", [-0.05, 0.78, 0.12], [0.018, 0.06], ["skin"], -18),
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
  ],
  marks: [...face({ at: [0.05, 0.62, 0.12], size: 0.02, on: "skin", brows: 14 })],
};

/**
 * One table feeds both the joints and the lumps of the serpent, so a ring's ball and its bone
 * share a name and a z, and each ball turns about its own middle. Counting from 1 sets the first
 * ring behind the head: n = 1 gives z -0.143 and radius 0.077, n = 6 gives z -0.683 and radius
 * 0.047. The rings hang from Body, not from one another, so turning one doesn't carry the next. A
 * name must not end in "_", or skeleton would split it into a left and a right joint. With this
 * taper the radius would drop below 0 from n = 14.
 */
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
    ...pair((side) => limb({ from: [side * 0.06, 0.21, 0], to: [side * 0.1, 0.28, -0.03], radius: [0.03, 0.016], paint: "fin", bone: "Head", blend: 0.005 })),
    ...rings.map(({ joint, z, radius }, i) => ball({ at: [0, 0.11, z], radius, paint: i % 2 ? "skin" : "dark", bone: joint, blend: 0.004 })),
  ],
  marks: [...face({ at: [0.048, 0.15, 0.13], size: 0.02, on: "skin", brows: 12 }), ...smile([0, 0.09, 0.14], 0.026, "skin")],
};
