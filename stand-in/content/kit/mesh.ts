// The mesh that all shape builders make and what can be done with any mesh: place, colour, join.
import { Euler, Matrix4, Quaternion, Vector3 } from "three";
import { type Colour, mix, palette } from "./palette";

export type Vec3 = readonly [number, number, number];

/** Points of a flat outline from their numbers in a row: x, y, x, y ... */
export const pairs = (...numbers: readonly number[]): (readonly [number, number])[] =>
  Array.from({ length: numbers.length / 2 }, (_, i) => [numbers[i * 2], numbers[i * 2 + 1]] as const);

/** The same for points in space. */
export const triples = (...numbers: readonly number[]): Vec3[] =>
  Array.from({ length: numbers.length / 3 }, (_, i) => [
    numbers[i * 3],
    numbers[i * 3 + 1],
    numbers[i * 3 + 2],
  ]);

/** Triangles with one normal and one colour per vertex; uvs stay empty where no texture is used. */
export interface Mesh {
  readonly positions: number[];
  readonly normals: number[];
  readonly colours: number[];
  readonly uvs: number[];
  readonly indices: number[];
}

export interface Placing {
  at?: Vec3;
  /** Degrees about x, y and z, applied in the order z, x, y: lean first, then face somewhere. */
  turn?: Vec3;
  scale?: number | Vec3;
}

export const emptyMesh = (): Mesh => ({ positions: [], normals: [], colours: [], uvs: [], indices: [] });

export const turnToQuaternion = (turn: Vec3 = [0, 0, 0]): Quaternion =>
  new Quaternion().setFromEuler(
    new Euler((turn[0] * Math.PI) / 180, (turn[1] * Math.PI) / 180, (turn[2] * Math.PI) / 180, "YXZ"),
  );

export const placingMatrix = ({ at = [0, 0, 0], turn, scale = 1 }: Placing): Matrix4 =>
  new Matrix4().compose(
    new Vector3(...at),
    turnToQuaternion(turn),
    typeof scale === "number" ? new Vector3(scale, scale, scale) : new Vector3(...scale),
  );

/** A placed copy. A negative scale mirrors and keeps the faces outward. */
export function place(mesh: Mesh, placing: Placing): Mesh {
  const matrix = placingMatrix(placing);
  const normalMatrix = matrix.clone().invert().transpose();
  const point = new Vector3();
  const positions = new Array<number>(mesh.positions.length);
  const normals = new Array<number>(mesh.normals.length);
  for (let i = 0; i < mesh.positions.length; i += 3) {
    point.fromArray(mesh.positions, i).applyMatrix4(matrix).toArray(positions, i);
    point.fromArray(mesh.normals, i).transformDirection(normalMatrix).toArray(normals, i);
  }
  return {
    ...mesh,
    positions,
    normals,
    indices: matrix.determinant() < 0 ? flipped(mesh.indices) : mesh.indices,
  };
}

function flipped(indices: readonly number[]): number[] {
  const out = indices.slice();
  for (let i = 0; i < out.length; i += 3) {
    out[i + 1] = indices[i + 2];
    out[i + 2] = indices[i + 1];
  }
  return out;
}

/** One mesh of many. Give uvs to all of them or to none. */
export function merge(...meshes: readonly Mesh[]): Mesh {
  const out = emptyMesh();
  for (const mesh of meshes) {
    const first = out.positions.length / 3;
    for (const value of mesh.positions) out.positions.push(value);
    for (const value of mesh.normals) out.normals.push(value);
    for (const value of mesh.colours) out.colours.push(value);
    for (const value of mesh.uvs) out.uvs.push(value);
    for (const index of mesh.indices) out.indices.push(first + index);
  }
  return out;
}

/** Colours every vertex by its place and normal. */
export function paint(mesh: Mesh, by: (at: Vec3, normal: Vec3, now: Colour) => Colour): Mesh {
  const colours = new Array<number>(mesh.colours.length);
  const read = (from: readonly number[], i: number): Vec3 => [from[i], from[i + 1], from[i + 2]];
  for (let i = 0; i < colours.length; i += 3) {
    const [r, g, b] = by(read(mesh.positions, i), read(mesh.normals, i), read(mesh.colours, i));
    colours[i] = r;
    colours[i + 1] = g;
    colours[i + 2] = b;
  }
  return { ...mesh, colours };
}

/** One colour as it looks in the afternoon light of the picture book, by how far its surface looks up (-1 to 1). */
function litColour(of: Colour, up: number): Colour {
  if (up < 0) return mix(of, palette.Plum, 0.2 * -up);
  const [r, g, b] = mix(of, palette.Honey, 0.05 * up);
  const gain = 1 + 0.08 * up;
  return [Math.min(1, r * gain), Math.min(1, g * gain), Math.min(1, b * gain)];
}

export interface PaintedLight {
  /** Height over which the foot of the thing darkens towards the ground, in metres; 0 for things in the air. */
  shade?: number;
  /** Height of that ground. */
  ground?: number;
}

/** The painted light: tops warmer and lighter, undersides towards Plum, a soft shade where a thing meets the ground. */
export const paintLight = (mesh: Mesh, { shade = 0, ground = 0 }: PaintedLight = {}): Mesh =>
  paint(mesh, (at, normal, now) => {
    const low = shade > 0 ? Math.max(0, 1 - (at[1] - ground) / shade) : 0;
    return mix(litColour(now, normal[1]), palette.Plum, 0.22 * low * low);
  });

/**
 * Normals from the faces: smooth where neighbours meet at less than the crease angle (degrees), sharp elsewhere.
 * Vertices are joined by place, and split again where a crease or another colour or uv needs it.
 */
export function withNormals(mesh: Mesh, crease = 50): Mesh {
  const limit = Math.cos((crease * Math.PI) / 180);
  const { positions, indices } = mesh;
  const faces = indices.length / 3;
  const faceNormals = new Float64Array(indices.length);
  const around = new Map<string, number[]>();
  const keys = new Array<string>(positions.length / 3);
  for (let i = 0; i < keys.length; i++) {
    keys[i] = [0, 1, 2].map((axis) => Math.round(positions[i * 3 + axis] * 1e4)).join();
  }
  const a = new Vector3();
  const b = new Vector3();
  const c = new Vector3();
  for (let face = 0; face < faces; face++) {
    const corner = (k: number) => indices[face * 3 + k] * 3;
    a.fromArray(positions, corner(0));
    b.fromArray(positions, corner(1)).sub(a);
    c.fromArray(positions, corner(2)).sub(a);
    b.cross(c).toArray(faceNormals, face * 3);
    for (let k = 0; k < 3; k++) {
      const key = keys[indices[face * 3 + k]];
      const list = around.get(key);
      if (list) list.push(face);
      else around.set(key, [face]);
    }
  }
  const out = emptyMesh();
  const made = new Map<string, number>();
  const own = new Vector3();
  const sum = new Vector3();
  for (let face = 0; face < faces; face++) {
    own.fromArray(faceNormals, face * 3);
    const size = own.length();
    if (size < 1e-12) continue;
    own.divideScalar(size);
    for (let k = 0; k < 3; k++) {
      const vertex = indices[face * 3 + k];
      sum.set(0, 0, 0);
      for (const other of around.get(keys[vertex]) ?? []) {
        a.fromArray(faceNormals, other * 3);
        if (a.dot(own) >= limit * a.length()) sum.add(a);
      }
      sum.normalize();
      const look = [mesh.colours[vertex * 3], mesh.colours[vertex * 3 + 1], mesh.colours[vertex * 3 + 2]];
      const uv = mesh.uvs.length > 0 ? [mesh.uvs[vertex * 2], mesh.uvs[vertex * 2 + 1]] : [];
      const key = `${keys[vertex]}|${sum.toArray().map((value) => Math.round(value * 100))}|${look}|${uv}`;
      let index = made.get(key);
      if (index === undefined) {
        index = out.positions.length / 3;
        made.set(key, index);
        for (let axis = 0; axis < 3; axis++) {
          out.positions.push(positions[vertex * 3 + axis]);
          out.colours.push(look[axis]);
        }
        out.normals.push(sum.x, sum.y, sum.z);
        for (const value of uv) out.uvs.push(value);
      }
      out.indices.push(index);
    }
  }
  return out;
}

/** A mesh of bare triangles in one colour, with its normals found. */
export function meshOf(positions: number[], indices: number[], of: Colour, crease = 50): Mesh {
  const colours: number[] = [];
  for (let i = 0; i < positions.length; i += 3) colours.push(...of);
  return withNormals({ positions, normals: positions, colours, uvs: [], indices }, crease);
}
