// What makes a pet: clay in metres, looking to +z, with its joints, coats and two clips.
import type { Mark } from "../kit/bake";
import { ball, type Lump } from "../kit/clay";
import { figureNode, type Joint, makeFigure } from "../kit/figure";
import { writeGlb } from "../kit/glb";
import { type PartPose, sampleClip } from "../kit/keyframes";
import type { Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";

export interface Pet {
  joints: readonly Joint[];
  /** Middle and width of the face, which gets a quarter of the texture. */
  face: readonly [x: number, y: number, width: number];
  lumps: readonly Lump[];
  marks: readonly Mark[];
  /** Model name and the colours of its paints. */
  coats: Readonly<Record<string, Record<string, Colour>>>;
  /** Idle, and on the way; seconds and the pose at a part of them. */
  root: readonly [seconds: number, pose: (at: number) => Record<string, PartPose>];
  run: readonly [seconds: number, pose: (at: number) => Record<string, PartPose>];
}

/** Both eyes: dark, with a light in the upper corner. */
export const eyes = (x: number, y: number, z: number, size: number, on?: readonly string[]): Mark[] =>
  ([1, -1] as const).flatMap((side) => [
    {
      shape: ball({ at: [side * x, y, z], radius: [size, size * 1.25, size * 2], paint: "Ink" }),
      ...(on && { on }),
    },
    {
      shape: ball({
        at: [side * x + size * 0.3, y + size * 0.5, z],
        radius: [size * 0.38, size * 0.38, size * 2],
        paint: "Snow",
      }),
      on: ["Ink"],
    },
  ]);

/** One file for each coat. */
export async function petFiles({
  joints,
  face: [x, y, width],
  lumps,
  marks,
  coats,
  root,
  run,
}: Pet): Promise<[name: string, file: Uint8Array][]> {
  const figure = makeFigure({
    lumps,
    marks,
    joints,
    triangles: 400,
    pixels: 256,
    low: [-0.42, -0.02, -0.5],
    high: [0.42, 0.85, 0.42],
    step: 0.0095,
    front: () => ({ x, y, width, share: 0.5, takes: () => true }),
    weight: (_x, y, z) => (y > 0.25 && z > 0 ? 2 : 1),
  });
  const rest = Object.fromEntries(
    joints.map(({ name, parent, at }) => {
      const above = joints.find((joint) => joint.name === parent)?.at ?? [0, 0, 0];
      return [name, [at[0] - above[0], at[1] - above[1], at[2] - above[2]] as Vec3];
    }),
  );
  return Promise.all(
    Object.entries(coats).map(async ([name, colours]): Promise<[string, Uint8Array]> => {
      const body = await figureNode(`${name}_body`, figure, joints, colours);
      // The client expects pets to look to -z.
      const nodes = [{ name, children: [{ turn: [0, 180, 0] as const, children: [body] }] }];
      const clips = Object.entries({ root, run }).map(([clip, [length, pose]]) =>
        sampleClip({ name: `${name}|${clip}`, length, keys: 10, rest, pose }),
      );
      return [name, await writeGlb({ nodes, clips })];
    }),
  );
}
