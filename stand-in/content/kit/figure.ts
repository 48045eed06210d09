// Turns clay into a finished figure: a thinned net that follows a skeleton, unfolded, with its light and paints found.
import { type FrontPatch, unfold } from "./atlas";
import { type Baked, bake, develop, type Mark, toWebp } from "./bake";
import { clayNormal, type Lump } from "./clay";
import type { GlbMaterial, GlbNode, SkinBinding } from "./glb";
import type { Mesh, Vec3 } from "./mesh";
import type { Colour } from "./palette";
import { simplify } from "./simplify";
import { claySurface, type Net } from "./surface";

export interface Joint {
  name: string;
  /** Empty for the first one. */
  parent: string;
  at: Vec3;
}

export interface Figure {
  mesh: Mesh;
  binding: SkinBinding;
  sheet: Baked;
}

export interface FigureOptions {
  lumps: readonly Lump[];
  marks?: readonly Mark[];
  joints: readonly Joint[];
  triangles: number;
  /** Width of the texture. */
  pixels: number;
  /** Corners of the space that holds all clay. */
  low: Vec3;
  high: Vec3;
  /** Fineness of the first net in metres, and how far a joint's bend spreads. */
  step: number;
  softness?: number;
  /** How much a place matters when the net is thinned. */
  weight?: (x: number, y: number, z: number) => number;
  /** A patch with a place of its own in the texture. */
  front?: (net: Net) => FrontPatch;
  /** Lets clay that hangs free, like a skirt, follow more than the nearest bones. */
  binder?: Binder;
}

/** Shares of bones at a vertex, from their distances to it; the nearest comes first. */
export type Binder = (
  distances: readonly (readonly [bone: string, distance: number])[],
  neighbours: (a: string, b: string) => boolean,
) => (readonly [bone: string, share: number])[];

/** Normals lean to the sky, so that figures are as bright as the ground in the game's high sun. */
const skyward = 0.45;

export function makeFigure(options: FigureOptions): Figure {
  const { lumps, marks = [], joints, triangles, pixels, low, high, step, weight, front } = options;
  const net = simplify(claySurface(lumps, low, high, step), { triangles, ...(weight && { weight }) });
  const mesh = unfold(net, pixels, front?.(net));
  for (let i = 0; i < mesh.positions.length; i += 3)
    mesh.normals.push(...clayNormal(lumps, mesh.positions.slice(i, i + 3) as unknown as Vec3, step * 0.9));
  const sheet = bake(mesh, { lumps, marks, pixels, reach: step * 5 });
  const binding = bind(mesh, lumps, joints, options.binder ?? nearestBones(options.softness ?? step * 1.2));
  return { mesh: { ...mesh, normals: leanToSky(mesh.normals) }, binding, sheet };
}

function leanToSky(normals: readonly number[]): number[] {
  const out: number[] = [];
  for (let i = 0; i < normals.length; i += 3) {
    const [x, y, z] = normals.slice(i, i + 3);
    const size = Math.hypot(x, y + skyward, z) || 1;
    out.push(x / size, (y + skyward) / size, z / size);
  }
  return out;
}

/** Only bones that meet in a joint may share a vertex, so that an arm never pulls at the hip beside it. */
export const nearestBones =
  (softness: number): Binder =>
  (distances, neighbours) => {
    const [main, least] = distances[0] ?? ["", 0];
    return distances
      .filter(([bone]) => neighbours(bone, main))
      .map(([bone, distance]) => [bone, Math.exp((least - distance) / softness)]);
  };

function bind(mesh: Mesh, lumps: readonly Lump[], skeleton: readonly Joint[], binder: Binder): SkinBinding {
  const carriers = lumps.filter(({ bone, carve }) => bone && !carve);
  const index = new Map<string, number>(skeleton.map(({ name }, i) => [name, i]));
  const parent = new Map<string, string>(skeleton.map(({ name, parent }) => [name, parent]));
  const neighbours = (a: string, b: string) => a === b || parent.get(a) === b || parent.get(b) === a;
  const joints: number[] = [];
  const weights: number[] = [];
  for (let i = 0; i < mesh.positions.length; i += 3) {
    const [x, y, z] = mesh.positions.slice(i, i + 3);
    const distances = new Map<string, number>();
    for (const { bone, distance } of carriers)
      distances.set(bone, Math.min(distances.get(bone) ?? 1e3, distance(x, y, z)));
    const sorted = [...distances].sort((a, b) => a[1] - b[1]);
    const shares = binder(sorted, neighbours)
      .toSorted((a, b) => b[1] - a[1])
      .slice(0, 4);
    const sum = shares.reduce((total, [, share]) => total + share, 0);
    for (let k = 0; k < 4; k++) {
      const [bone, share] = shares[k] ?? ["", 0];
      joints.push(share === 0 ? 0 : (index.get(bone) ?? 0));
      weights.push(share / sum);
    }
  }
  return { joints, weights };
}

/** The joints as nodes below each other; `scale` is for skeletons drawn at another size. */
export function jointNodes(joints: readonly Joint[], scale = 1, parent = ""): GlbNode[] {
  const above = joints.find(({ name }) => name === parent)?.at ?? [0, 0, 0];
  return joints
    .filter((joint) => joint.parent === parent)
    .map(({ name, at }) => ({
      name,
      at: [(at[0] - above[0]) * scale, (at[1] - above[1]) * scale, (at[2] - above[2]) * scale],
      children: jointNodes(joints, scale, name),
    }));
}

/** The figure as a skinned node with its joints below it and its texture in the file. */
export async function figureNode(
  name: string,
  { mesh, binding, sheet }: Figure,
  joints: readonly Joint[],
  colours: Record<string, Colour>,
): Promise<GlbNode> {
  const image = await toWebp(develop(sheet, colours), sheet.pixels);
  const material: GlbMaterial = { name, texture: { name, image } };
  return {
    name,
    mesh,
    binding,
    material,
    skin: { joints: joints.map((joint) => joint.name) },
    children: jointNodes(joints),
  };
}
