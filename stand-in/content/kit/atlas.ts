// Lays the surface of a model out flat: cuts it into patches and packs these into a square texture.
import { Vector3 } from "three";
import type { Mesh } from "./mesh";
import type { Net } from "./surface";

/** A patch with a place of its own in the texture, seen from the front (+z) without any stretching. */
export interface FrontPatch {
  /** Middle and width of the square window on the model. */
  x: number;
  y: number;
  width: number;
  /** Size of its square in the top left corner of the texture, as a part of the whole. */
  share: number;
  /** Whether a triangle may belong to it. */
  takes(triangle: number, normal: Vector3): boolean;
}

interface Patch {
  triangles: number[];
  /** Directions of the texture's u and v on the model. */
  u: Vector3;
  v: Vector3;
  low: [number, number];
  size: [number, number];
  at: [number, number];
  turned: boolean;
}

/** Free texels round each patch, so that neighbours don't mix when the texture is drawn small. */
const padding = 3;

/** The net with uvs for a texture of `pixels` width. Vertices are doubled along the cuts; normals are still to be found. */
export function unfold(net: Net, pixels: number, front?: FrontPatch): Mesh {
  const normals = faceNormals(net);
  const owner = new Int32Array(normals.length).fill(-1);
  const neighbours = findNeighbours(net);
  const mesh: Mesh = { positions: [], normals: [], colours: [], uvs: [], indices: [] };
  if (front) takeFront(net, normals, owner, neighbours, front, mesh);
  const patches = cut(net, normals, owner, neighbours);
  const scale = pack(patches, pixels, front ? front.share * pixels : 0);
  const at = new Vector3();
  for (const { triangles, u, v, low, at: place, turned } of patches) {
    addPatch(net, triangles, mesh, (index) => {
      at.fromArray(net.positions, index * 3);
      const a = (at.dot(u) - low[0]) * scale + padding;
      const b = (at.dot(v) - low[1]) * scale + padding;
      return [(place[0] + (turned ? b : a)) / pixels, (place[1] + (turned ? a : b)) / pixels];
    });
  }
  return mesh;
}

function addPatch(
  net: Net,
  triangles: readonly number[],
  mesh: Mesh,
  uv: (index: number) => readonly [number, number],
): void {
  const made = new Map<number, number>();
  for (const triangle of triangles) {
    for (let k = 0; k < 3; k++) {
      const index = net.indices[triangle * 3 + k];
      let vertex = made.get(index);
      if (vertex === undefined) {
        vertex = mesh.positions.length / 3;
        made.set(index, vertex);
        for (let axis = 0; axis < 3; axis++) mesh.positions.push(net.positions[index * 3 + axis]);
        mesh.uvs.push(...uv(index));
      }
      mesh.indices.push(vertex);
    }
  }
}

function faceNormals({ positions, indices }: Net): Vector3[] {
  const out: Vector3[] = [];
  for (let i = 0; i < indices.length; i += 3) {
    const a = new Vector3().fromArray(positions, indices[i] * 3);
    const b = new Vector3().fromArray(positions, indices[i + 1] * 3).sub(a);
    const c = new Vector3().fromArray(positions, indices[i + 2] * 3).sub(a);
    out.push(b.cross(c));
  }
  return out;
}

function findNeighbours({ indices }: Net): number[][] {
  const edges = new Map<string, number[]>();
  for (let i = 0; i < indices.length; i++) {
    const a = indices[i];
    const b = indices[i % 3 === 2 ? i - 2 : i + 1];
    const key = a < b ? `${a},${b}` : `${b},${a}`;
    const list = edges.get(key);
    if (list) list.push(Math.floor(i / 3));
    else edges.set(key, [Math.floor(i / 3)]);
  }
  const out: number[][] = Array.from({ length: indices.length / 3 }, () => []);
  for (const faces of edges.values())
    for (const face of faces) for (const other of faces) if (other !== face) out[face].push(other);
  return out;
}

function takeFront(
  net: Net,
  normals: readonly Vector3[],
  owner: Int32Array,
  neighbours: readonly number[][],
  { x, y, width, share, takes }: FrontPatch,
  mesh: Mesh,
): void {
  const unit = new Vector3();
  const fits = normals.map((normal, triangle) => {
    unit.copy(normal).normalize();
    for (let k = 0; k < 3; k++) {
      const i = net.indices[triangle * 3 + k] * 3;
      if (Math.abs(net.positions[i] - x) > width / 2 || Math.abs(net.positions[i + 1] - y) > width / 2)
        return false;
    }
    return unit.z > 0.2 && takes(triangle, unit);
  });
  // The largest connected piece is the face; ears and collars that also look ahead are cut elsewhere.
  let best: number[] = [];
  const seen = new Uint8Array(normals.length);
  for (let start = 0; start < normals.length; start++) {
    if (!fits[start] || seen[start]) continue;
    const piece = [start];
    seen[start] = 1;
    for (let i = 0; i < piece.length; i++) {
      for (const next of neighbours[piece[i]]) {
        if (!fits[next] || seen[next]) continue;
        seen[next] = 1;
        piece.push(next);
      }
    }
    if (piece.length > best.length) best = piece;
  }
  for (const triangle of best) owner[triangle] = 0;
  addPatch(net, best, mesh, (index) => [
    ((net.positions[index * 3] - x) / width + 0.5) * share,
    ((y - net.positions[index * 3 + 1]) / width + 0.5) * share,
  ]);
}

/** Grows patches from the largest free triangle, as long as the surface doesn't turn away or cover itself. */
function cut(
  net: Net,
  normals: readonly Vector3[],
  owner: Int32Array,
  neighbours: readonly number[][],
): Patch[] {
  const order = normals.map((_, i) => i).sort((a, b) => normals[b].lengthSq() - normals[a].lengthSq());
  const patches: Patch[] = [];
  for (const start of order) {
    if (owner[start] !== -1) continue;
    // The first round only finds out which way the patch looks.
    const rough = grow(start, normals, owner, neighbours, normals[start], () => true);
    const direction = new Vector3();
    for (const triangle of rough) direction.add(normals[triangle]);
    direction.normalize();
    const axes = patchAxes(direction);
    const cover = new Cover(net, axes);
    const triangles = grow(start, normals, owner, neighbours, direction, (triangle) => cover.add(triangle));
    for (const triangle of triangles) owner[triangle] = patches.length + 1;
    patches.push(flatten(net, triangles, axes));
  }
  return patches;
}

function grow(
  start: number,
  normals: readonly Vector3[],
  owner: Int32Array,
  neighbours: readonly number[][],
  direction: Vector3,
  accept: (triangle: number) => boolean,
): number[] {
  const way = direction.clone().normalize();
  accept(start);
  const triangles = [start];
  const seen = new Set(triangles);
  for (let i = 0; i < triangles.length; i++) {
    for (const next of neighbours[triangles[i]]) {
      if (seen.has(next) || owner[next] !== -1) continue;
      seen.add(next);
      const normal = normals[next];
      if (normal.dot(way) > 0.5 * normal.length() && accept(next)) triangles.push(next);
    }
  }
  return triangles;
}

/** Keeps a patch from covering itself, as an arm does that hangs before its own body. */
class Cover {
  private readonly cells = new Map<string, number[]>();
  private readonly size = 0.03;
  private readonly corners: (triangle: number) => number[];

  constructor(net: Net, [u, v]: Axes) {
    const at = new Vector3();
    this.corners = (triangle) =>
      [0, 1, 2].flatMap((k) => {
        at.fromArray(net.positions, net.indices[triangle * 3 + k] * 3);
        return [at.dot(u), at.dot(v)];
      });
  }

  /** False when the triangle would lie on one that is there already. */
  add(triangle: number): boolean {
    const own = this.corners(triangle);
    const [ax, ay, bx, by, cx, cy] = own;
    const cells: string[] = [];
    const cell = (value: number) => Math.floor(value / this.size);
    for (let i = cell(Math.min(ax, bx, cx)); i <= cell(Math.max(ax, bx, cx)); i++)
      for (let j = cell(Math.min(ay, by, cy)); j <= cell(Math.max(ay, by, cy)); j++) cells.push(`${i},${j}`);
    const near = new Set(cells.flatMap((key) => this.cells.get(key) ?? []));
    for (const other of near) if (overlap(own, this.corners(other))) return false;
    for (const key of cells) {
      const list = this.cells.get(key);
      if (list) list.push(triangle);
      else this.cells.set(key, [triangle]);
    }
    return true;
  }
}

/** Whether two flat triangles share more than an edge: no side of either keeps them apart. */
function overlap(a: readonly number[], b: readonly number[]): boolean {
  const apart = (one: readonly number[], other: readonly number[]): boolean => {
    for (let i = 0; i < 6; i += 2) {
      const j = (i + 2) % 6;
      const k = (i + 4) % 6;
      const nx = one[j + 1] - one[i + 1];
      const ny = one[i] - one[j];
      const side = (of: readonly number[], at: number) =>
        (of[at] - one[i]) * nx + (of[at + 1] - one[i + 1]) * ny;
      const inner = Math.sign(side(one, k));
      const slack = 1e-4 * Math.hypot(nx, ny);
      if ([0, 2, 4].every((at) => side(other, at) * inner < slack)) return true;
    }
    return false;
  };
  return !apart(a, b) && !apart(b, a);
}

type Axes = readonly [u: Vector3, v: Vector3];

/** The texture's directions on a patch that looks some way: v runs down. */
function patchAxes(direction: Vector3): Axes {
  const up = new Vector3(0, 1, 0).addScaledVector(direction, -direction.y);
  if (up.lengthSq() < 0.05) up.set(0, 0, 1).addScaledVector(direction, -direction.z);
  up.normalize();
  return [up.clone().cross(direction), up.clone().negate()];
}

function flatten(net: Net, triangles: number[], [u, v]: Axes): Patch {
  const at = new Vector3();
  const low: [number, number] = [1e9, 1e9];
  const high = [-1e9, -1e9];
  for (const triangle of triangles) {
    for (let k = 0; k < 3; k++) {
      at.fromArray(net.positions, net.indices[triangle * 3 + k] * 3);
      [at.dot(u), at.dot(v)].forEach((value, axis) => {
        low[axis] = Math.min(low[axis], value);
        high[axis] = Math.max(high[axis], value);
      });
    }
  }
  const size: [number, number] = [high[0] - low[0], high[1] - low[1]];
  // Lying patches pack best.
  return { triangles, u, v, low, size, at: [0, 0], turned: size[1] > size[0] };
}

/** Finds the largest scale (pixels a metre) at which all patches fit beside the front's square. */
function pack(patches: readonly Patch[], pixels: number, taken: number): number {
  const sorted = [...patches].sort((a, b) => Math.min(...b.size) - Math.min(...a.size));
  let fits = 0;
  let fails = pixels * 20;
  for (let i = 0; i < 18; i++) {
    const scale = (fits + fails) / 2;
    if (place(sorted, scale, pixels, taken)) fits = scale;
    else fails = scale;
  }
  place(sorted, fits, pixels, taken);
  return fits;
}

/** Puts the patches into rows: first beside the front's square, then below it. */
function place(sorted: readonly Patch[], scale: number, pixels: number, taken: number): boolean {
  const rows: { x: number; y: number; height: number }[] = [];
  let next = 0;
  for (const patch of sorted) {
    const wide = Math.ceil(Math.max(...patch.size) * scale) + padding * 2;
    const tall = Math.ceil(Math.min(...patch.size) * scale) + padding * 2;
    let row = rows.find(({ x, height }) => height >= tall && x + wide <= pixels);
    if (!row) {
      const beside = next + tall <= taken;
      if (!beside) next = Math.max(next, taken);
      row = { x: beside ? taken : 0, y: next, height: tall };
      if (row.x + wide > pixels || next + tall > pixels) return false;
      rows.push(row);
      next += tall;
    }
    patch.at = [row.x, row.y];
    row.x += wide;
  }
  return true;
}
