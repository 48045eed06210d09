// The ground of a map: painted like paper cut-outs, with clean borders between grass, lanes and squares.
import { Vector3 } from "three";
import { emptyMesh, type Mesh, withNormals } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { simplify } from "../kit/simplify";
import type { Shape } from "./plan";

export interface Patch {
  readonly shape: Shape;
  readonly colour: Colour;
  /** How far the colour wanders over the patch, 0 to 1. */
  readonly play?: number;
  /** No ground at all. */
  readonly hole?: boolean;
}

export interface Landscape {
  /** Half the width of the finely drawn middle, and of everything, in metres. */
  readonly near: number;
  readonly far: number;
  readonly height: (x: number, z: number) => number;
  /** From the lowest to the uppermost; what none of them covers is `base`. */
  readonly patches: readonly Patch[];
  readonly base: Colour;
  /** Shapes in which the ground lies in soft shade: under trees and along walls. */
  readonly shades?: readonly Shape[];
  /** Triangles of the middle, and the colour of the far hills. */
  readonly triangles: number;
  readonly hills?: Colour;
  /** Far ground that is no grass, such as the bed of a sea. */
  readonly beyond?: Patch;
}

const coarse = 14;
/** Of a square, and a little more: of two corners across a border, at least one moves onto it. */
const halfDiagonal = 0.72;

/** On the seam the fine ground follows the straight edges of the coarse one. */
export function seamHeight({ near, height }: Landscape, x: number, z: number): number {
  const onSeam = Math.max(Math.abs(x), Math.abs(z)) > near - 1e-6;
  if (!onSeam) return height(x, z);
  const along = Math.abs(x) > near - 1e-6 ? z : x;
  const low = Math.floor((along + near) / coarse) * coarse - near;
  const t = (along - low) / coarse;
  const at = (value: number) => (Math.abs(x) > near - 1e-6 ? height(x, value) : height(value, z));
  return t === 0 ? at(low) : at(low) * (1 - t) + at(low + coarse) * t;
}

/** The ground that one walks on. */
export function makeMiddle(land: Landscape): Mesh {
  const { near, patches, shades = [] } = land;
  const step = 1;
  const count = Math.round((near * 2) / step);
  const positions: number[] = [];
  for (let j = 0; j <= count; j++) {
    for (let i = 0; i <= count; i++) {
      let x = -near + i * step;
      let z = -near + j * step;
      if (i > 0 && j > 0 && i < count && j < count) [x, z] = toBorder(land, x, z, step * halfDiagonal);
      positions.push(x, seamHeight(land, x, z), -z);
    }
  }
  const indices: number[] = [];
  const labels: number[] = [];
  const add = (a: number, b: number, c: number) => {
    const [x, z] = [0, 2].map((axis) =>
      [a, b, c].reduce((sum, v) => sum + (positions[v * 3 + axis] ?? 0) / 3, 0),
    );
    indices.push(a, b, c);
    labels.push(labelAt(land, x ?? 0, -(z ?? 0)));
  };
  for (let j = 0; j < count; j++) {
    for (let i = 0; i < count; i++) {
      const a = j * (count + 1) + i;
      const c = a + count + 1;
      if ((i + j) % 2 === 0) {
        add(a, a + 1, c + 1);
        add(a, c + 1, c);
      } else {
        add(a, a + 1, c);
        add(a + 1, c + 1, c);
      }
    }
  }
  const thin = simplify(
    { positions, indices },
    {
      triangles: land.triangles,
      labels,
      // The outer edge must stay where the hills begin.
      weight: (x, _y, z) => (Math.max(Math.abs(x), Math.abs(z)) > near - 1.5 ? 60 : 1),
    },
  );
  const mesh = emptyMesh();
  thin.labels.forEach((label, face) => {
    const patch = patches[(label >> 1) - 1];
    if (patch?.hole) return;
    for (let k = 0; k < 3; k++) {
      const v = (thin.indices[face * 3 + k] ?? 0) * 3;
      const [x = 0, y = 0, z = 0] = thin.positions.slice(v, v + 3);
      const colour = wander(patch?.colour ?? grassAt(land, x, -z), x, -z, patch?.play ?? 0.5);
      mesh.indices.push(mesh.positions.length / 3);
      mesh.positions.push(x, y, z);
      mesh.colours.push(...(label & 1 && shades.length > 0 ? mix(colour, palette.Plum, 0.17) : colour));
    }
  });
  return tiled(withNormals({ ...mesh, normals: mesh.positions }, 60));
}

/** Metres: a square that holds every ground, and how often the brush's picture repeats across it. */
const groundSide = 384;
export const brushRepeats = 64;

/** Lays a picture over the ground. */
function tiled(mesh: Mesh): Mesh {
  const uvs: number[] = [];
  for (let i = 0; i < mesh.positions.length; i += 3)
    uvs.push(0.5 + mesh.positions[i] / groundSide, 0.5 + mesh.positions[i + 2] / groundSide);
  return { ...mesh, uvs };
}

/**
 * Moves a point of the grid onto a border, so that borders are lines and not stairs. The uppermost patch comes first: a
 * border hidden below it, or the soft one of a shade, would bend the one that everybody sees.
 */
function toBorder(
  { patches, shades = [] }: Landscape,
  x: number,
  z: number,
  reach: number,
): [number, number] {
  const isNear = (shape: Shape): boolean => Math.abs(shape(x, z)) < reach;
  const best = patches.findLast(({ shape }) => isNear(shape))?.shape ?? shades.find(isNear);
  if (!best) return [x, z];
  const e = 0.02;
  const d = best(x, z);
  const gx = (best(x + e, z) - best(x - e, z)) / (2 * e);
  const gz = (best(x, z + e) - best(x, z - e)) / (2 * e);
  const size = gx * gx + gz * gz;
  if (size < 0.2) return [x, z];
  return [x - (gx * d) / size, z - (gz * d) / size];
}

/** The splinters along a border all belong to its outside. */
const inside = -0.03;

/** Patch and shade in one number: 2 times the patch (from 1, 0 for none), and 1 for shade. */
function labelAt({ patches, shades = [] }: Landscape, x: number, z: number): number {
  let label = 0;
  patches.forEach(({ shape }, i) => {
    if (shape(x, z) < inside) label = (i + 1) * 2;
  });
  return label + (shades.some((shape) => shape(x, z) < inside) ? 1 : 0);
}

/** The farthest point of a square from its middle, in half sides. */
const corner = Math.SQRT2;

/** Grass grows darker towards the woods of the far hills, but never within the middle: its border would show. */
const grassAt = (
  { near, far, base, hills = palette.Moss, beyond }: Landscape,
  x: number,
  z: number,
): Colour =>
  beyond && beyond.shape(x, z) < 0
    ? beyond.colour
    : mix(base, hills, Math.min(1, Math.max(0, ((Math.hypot(x, z) - corner * near) / (far - near)) * 2)));

/** Colour that wanders a little, as if laid on by hand. */
function wander(colour: Colour, x: number, z: number, play: number): Colour {
  const wave = Math.sin(x * 0.31 + Math.cos(z * 0.23) * 2) * Math.cos(z * 0.27 + Math.sin(x * 0.19) * 2);
  return wave > 0
    ? mix(colour, palette.Honey, wave * 0.14 * play)
    : mix(colour, palette.Pine, -wave * 0.16 * play);
}

/** The hills that close the view. */
export function makeHills(land: Landscape): Mesh {
  const { near, far, height } = land;
  const mesh = emptyMesh();
  const count = Math.round((far * 2) / coarse);
  const at = (i: number, j: number): [number, number] => [i * coarse - far, j * coarse - far];
  const low = new Vector3();
  for (let j = 0; j < count; j++) {
    for (let i = 0; i < count; i++) {
      const [x, z] = at(i, j);
      if (Math.max(Math.abs(x + coarse / 2), Math.abs(z + coarse / 2)) < near) continue;
      // Corners beyond the round horizon are never seen.
      if (Math.hypot(x + coarse / 2, z + coarse / 2) > far) continue;
      const corners = [at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1)] as const;
      const order = (i + j) % 2 === 0 ? [0, 1, 2, 0, 2, 3] : [0, 1, 3, 1, 2, 3];
      for (const k of order) {
        const [cx, cz] = corners[k] ?? [0, 0];
        low.set(cx, height(cx, cz), -cz);
        mesh.indices.push(mesh.positions.length / 3);
        mesh.positions.push(low.x, low.y, low.z);
        mesh.colours.push(...wander(grassAt(land, cx, cz), cx, cz, 0.5));
      }
    }
  }
  return tiled(withNormals({ ...mesh, normals: mesh.positions }, 80));
}

/** The height of the coarse hills as they are drawn, for things that lie flat on them. */
export function hillHeight({ near, height }: Landscape, x: number, z: number): number {
  if (Math.max(Math.abs(x), Math.abs(z)) < near) return height(x, z);
  const [i, j] = [Math.floor(x / coarse), Math.floor(z / coarse)];
  const [u, v] = [x / coarse - i, z / coarse - j];
  const at = (a: number, b: number) => height((i + a) * coarse, (j + b) * coarse);
  // The diagonals change from square to square, so the higher of both is safe.
  const first =
    u > v
      ? at(0, 0) + (at(1, 0) - at(0, 0)) * u + (at(1, 1) - at(1, 0)) * v
      : at(0, 0) + (at(0, 1) - at(0, 0)) * v + (at(1, 1) - at(0, 1)) * u;
  const second =
    u + v < 1
      ? at(0, 0) + (at(1, 0) - at(0, 0)) * u + (at(0, 1) - at(0, 0)) * v
      : at(1, 1) + (at(0, 1) - at(1, 1)) * (1 - u) + (at(1, 0) - at(1, 1)) * (1 - v);
  return Math.max(first, second);
}
