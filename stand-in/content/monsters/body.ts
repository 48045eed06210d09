// What makes a monster's body: clay about a metre tall, looking to +z, on joints whose names all bodies share.
import type { Mark } from "../kit/bake";
import { ball, type Lump, pair } from "../kit/clay";
import type { Joint } from "../kit/figure";
import type { Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";

/** The motions are written for these; a body has those that it needs. Body stands on the ground and carries the rest. */
export type JointName = "Body" | "Head" | "Top" | "Tail" | `${"Arm" | "Foot" | "Wing"}_${"L" | "R"}`;

export interface Body {
  readonly joints: readonly Joint[];
  readonly lumps: readonly Lump[];
  readonly marks: readonly Mark[];
  /** Height of the middle of the face, and its width. It gets a third of the texture. */
  readonly face: readonly [y: number, width: number];
  /** The height of the middle of its portrait, and how much that shows. */
  readonly portrait: readonly [y: number, tall: number];
  /** Its own paints, which a row of the bestiary may change. */
  readonly colours: Readonly<Record<string, Colour>>;
  /** The paint of its feet, if that isn't "dark". The left one is a shade deeper. */
  readonly shoe?: string;
  /** What is heard of its moves. */
  readonly voice?: string;
  readonly triangles?: number;
}

/** Joints from rows of name, parent and place. A name that ends in "_" stands for a left one and its mirror. */
export const skeleton = (
  ...rows: readonly (readonly [name: string, parent: string, at: Vec3])[]
): Joint[] => [
  { name: "Body", parent: "", at: [0, 0, 0] },
  ...rows.flatMap(([name, parent, [x, y, z]]): Joint[] =>
    name.endsWith("_")
      ? [
          { name: `${name}L`, parent, at: [x, y, z] },
          { name: `${name}R`, parent, at: [-x, y, z] },
        ]
      : [{ name, parent, at: [x, y, z] }],
  ),
];

/** A patch of paint, put on from the front or the back. */
export const patch = (
  paint: string,
  at: Vec3,
  [wide, tall]: readonly [number, number],
  on?: string[],
  roll = 0,
): Mark => ({
  shape: ball({ at, radius: [wide, tall, 0.16], turn: [0, 0, roll], paint }),
  ...(on && { on }),
});

export const bothSides = (make: (side: 1 | -1) => Mark[]): Mark[] => [...make(1), ...make(-1)];

interface FaceOptions {
  /** The left eye. */
  readonly at: Vec3;
  readonly size: number;
  /** The paint that it lies on. */
  readonly on: string;
  /** Degrees by which the brows frown; below 0 they worry. None without. */
  readonly brows?: number;
}

/** Large dark eyes with two lights in them, and red cheeks. */
export const face = ({ at: [x, y, z], size, on, brows }: FaceOptions): Mark[] =>
  bothSides((side) => [
    {
      ...patch("Rose", [side * (x + size * 1.15), y - size * 1.5, z - 0.03], [size * 0.9, size * 0.55], [on]),
      soft: 0.02,
    },
    patch("Ink", [side * x, y, z], [size, size * 1.25], [on]),
    patch("Snow", [side * x + size * 0.3, y + size * 0.5, z], [size * 0.4, size * 0.4], ["Ink"]),
    patch("Snow", [side * x - size * 0.35, y - size * 0.55, z], [size * 0.18, size * 0.18], ["Ink"]),
    ...(brows === undefined
      ? []
      : [
          patch(
            "Ink",
            [side * x, y + size * 1.95, z - 0.02],
            [size * 1.05, size * 0.26],
            undefined,
            side * brows,
          ),
        ]),
  ]);

/** A small smile, as the rim of a round patch. */
export const smile = ([x, y, z]: Vec3, width: number, on: string): Mark[] => [
  patch("mouth", [x, y, z], [width, width * 0.75], [on]),
  patch(on, [x, y + width * 0.42, z], [width * 1.15, width * 0.75], ["mouth"]),
];

/** Where to aim at a training post: a round mark in red and cream. */
export const hitMark = (at: Vec3, size: number, on: string[]): Mark[] => [
  patch("Brick", at, [size, size], on),
  patch("Cream", at, [size * 0.68, size * 0.68], ["Brick"]),
  patch("Brick", at, [size * 0.34, size * 0.34], ["Cream"]),
];

export const feet = ([x, y, z]: Vec3, radius: Vec3, paint = "dark"): Lump[] =>
  pair((side, end) =>
    ball({
      at: [side * x, y, z],
      radius,
      paint: side > 0 ? "sock" : paint,
      bone: `Foot${end}`,
      blend: 0.015,
    }),
  );
