// Monsters that are built like houses rather than kneaded: gates, balls, a pipe and a snowman. Each looks to +z.

import { type GlbClip, type GlbNode, paintedMaterial } from "../kit/glb";
import { sampleClip } from "../kit/keyframes";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe } from "../kit/shapes";

export interface Rigid {
  /** What the bestiary's motions move. */
  readonly nodes: readonly GlbNode[];
  /** Colliders, which stay still. */
  readonly solids?: readonly (readonly [size: Vec3, at: Vec3])[];
  readonly clips?: readonly GlbClip[];
}

const painted = (name: string, ...meshes: Mesh[]): GlbNode => ({
  name,
  mesh: paintLight(merge(...meshes)),
  material: paintedMaterial,
});

const block = (size: Vec3, colour: Colour, at: Vec3): Mesh => place(box({ size, colour }), { at });

/** A ball by its middle. */
function orb(wide: number, colour: Colour, [x, y, z]: Vec3, detail = 1): Mesh {
  const mesh = blob({ size: [wide, wide, wide], colour, detail, lumps: 0, flat: 1 });
  const lowest = Math.min(...mesh.positions.filter((_, i) => i % 3 === 1));
  return place(mesh, { at: [x, y - wide / 2 - lowest, z] });
}

const cone = (radius: number, tall: number, colour: Colour): Mesh =>
  lathe({ profile: [[radius, 0], [0, tall]], colour, sides: 8 }); // biome-ignore format: a profile

const eyes = (size: number, [x, y, z]: Vec3): Mesh[] =>
  [-x, x].map((side) => orb(size, palette.Ink, [side, y, z], 0));

const sides = [-1, 1] as const;
const postsAt = 3.1;

/** Two posts under a beam, with a way 5 m wide between them. The left one has a red cap. */
const arch = (stone: Colour, trim: Colour): Mesh[] => [
  ...sides.flatMap((side) => [
    block([1.3, 4.6, 1.3], stone, [side * postsAt, 0, 0]),
    place(cone(1, 1.2, side > 0 ? palette.Brick : trim), { at: [side * postsAt, 5.2, 0] }),
  ]),
  block([7.8, 0.7, 1.5], trim, [0, 4.5, 0]),
];

const shutGate = [[[7.4, 5, 1], [0, 0, 0]]] as const; // biome-ignore format: one box

export const lightGate = (): Rigid => ({
  nodes: [
    painted(
      "LightGate_tri",
      ...arch(palette.Cream, palette.Honey),
      block([5, 4.5, 0.3], mix(palette.Sky, palette.Snow, 0.5), [0, 0, 0]),
      orb(1.6, palette.Honey, [0, 2.6, 0], 2),
      ...eyes(0.2, [0.28, 2.75, 0.72]),
    ),
  ],
  solids: shutGate,
});

export const snowFortGate = (): Rigid => ({
  nodes: [
    painted(
      "SnowFortGate_tri",
      ...arch(palette.Snow, palette.Sky),
      ...[0, 1, 2].map((row) =>
        block([5, 1.45, 0.7 - row * 0.1], mix(palette.Snow, palette.Water, 0.2 + 0.1 * row), [
          0,
          row * 1.5,
          0,
        ]),
      ),
    ),
  ],
  solids: shutGate,
});

/** The page hangs a box under each door: it runs along the door's own z from the hinge, 0.75 m above it. */
function door(name: string, side: 1 | -1): GlbNode {
  const planks = [0, 1, 2].map((i) =>
    block([0.25, 3.9, 0.78], mix(palette.Bark, palette.Apricot, 0.15 * (i % 2)), [0, -1.7, 0.4 + i * 0.8]),
  );
  const bands = [-0.9, 1.2].map((y) => block([0.34, 0.25, 2.3], palette.Night, [0, y, 1.2]));
  return {
    at: [side * 2.42, 1.75, 0],
    turn: [0, -side * 90, 0],
    children: [painted(name, ...planks, ...bands)],
  };
}

const swingDoors = (clip: string, openAt: (at: number) => number): GlbClip =>
  sampleClip({
    name: `WarGate|${clip}`,
    length: 0.9,
    keys: 4,
    pose: (at) => ({ gate_l: { turn: [0, 95 * openAt(at), 0] }, gate_r: { turn: [0, -95 * openAt(at), 0] } }),
  });

/** The page opens the gate for whoever stands within a few of the frame's own units, whose x leads through it. */
const triggerScale = 2;

export function warGate(): Rigid {
  const frame = place(merge(...arch(palette.Stone, palette.Bark)), {
    turn: [0, -90, 0],
    scale: 1 / triggerScale,
  });
  return {
    nodes: [
      { ...painted("WarGate_tri", frame), turn: [0, 90, 0], scale: triggerScale },
      door("gate_l", 1),
      door("gate_r", -1),
    ],
    solids: sides.map((side) => [
      [1.3, 5, 1.3],
      [side * postsAt, 0, 0],
    ]),
    clips: [swingDoors("open", (at) => at), swingDoors("close", (at) => 1 - at)],
  };
}

export const playBall =
  (colour: Colour, spots: Colour) =>
  (name: string): Rigid => ({
    nodes: [
      painted(
        `${name}_tri`,
        orb(1.4, colour, [0, 0.7, 0], 2),
        ...sides.flatMap((side) => [
          orb(0.6, spots, [side * 0.46, 0.7, 0]),
          orb(0.6, spots, [0, 0.7, side * 0.46]),
        ]),
      ),
    ],
  });

// biome-ignore format: the profile in a line
export const zapperPipe = (): Rigid => ({
  nodes: [painted("ZapperPipe_tri", lathe({ profile: [[0.6, 0], [0.6, 0.2], [0.38, 0.25], [0.38, 1.3], [0.55, 1.35], [0.55, 1.6], [0, 1.6]], colour: palette.Moss }), orb(0.5, palette.Honey, [0, 1.75, 0]), ...eyes(0.14, [0.14, 0.95, 0.35]))],
});

/** The same snowman ten times, each smaller than the one before; the page shows one of them. */
export function snowman(): Rigid {
  const { Snow, Brick, Apricot, Night } = palette;
  const whole = painted(
    "",
    orb(1.4, Snow, [0, 0.62, 0], 2),
    orb(0.95, Snow, [0, 1.6, 0], 2),
    block([0.8, 0.16, 0.8], Brick, [0, 1.16, 0]),
    place(cone(0.09, 0.45, Apricot), { at: [0, 1.58, 0.42], turn: [90, 0, 0] }),
    place(cone(0.36, 0.6, Night), { at: [0, 1.96, 0] }),
    orb(0.34, Brick, [0.74, 0.9, 0.1]),
    orb(0.34, Night, [-0.74, 0.9, 0.1]),
    ...eyes(0.13, [0.17, 1.74, 0.41]),
  );
  return {
    nodes: Array.from({ length: 10 }, (_, i) => ({
      ...whole,
      name: `snowman${i + 1}`,
      scale: [1 - 0.04 * i, 1 - 0.07 * i, 1 - 0.04 * i],
      ...(i > 0 && { extras: { off: true } }),
    })),
  };
}

/** What glitters beside a frost crystal until it is broken. */
export const shards: readonly GlbNode[] = sides.map((side, i) =>
  painted(`ParticleEmitter${i + 1}`, orb(0.1, palette.Snow, [side * 0.3, 0.75 + side * 0.08, 0.05], 0)),
);
