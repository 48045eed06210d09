// Thins out a fine net to a given number of triangles where the shape can spare them.
import type { Vec3 } from "./mesh";
import type { Net } from "./surface";

interface ThinOptions {
  triangles: number;
  /** How much a place matters: 2 keeps its surface as if errors there were twice as bad. */
  weight?: (x: number, y: number, z: number) => number;
  /** A number for each triangle; the borders between different numbers keep their course. */
  labels?: readonly number[];
  /** How much the course of those borders matters. */
  borders?: number;
}

interface Thinned extends Net {
  labels: number[];
}

/** Collapses the edge that changes the shape least, again and again (quadric error metric). */
export function simplify(net: Net, options: ThinOptions): Thinned {
  const thinning = new Thinning(net);
  thinning.measure(options);
  thinning.thinTo(options.triangles);
  return thinning.result(options.labels);
}

/** One side of a triangle. */
interface Side {
  readonly v: number;
  readonly next: number;
  /** Of the triangle. */
  readonly unit: Vec3;
  readonly area: number;
  readonly label: number;
}

/** The place at which two vertices would become one, and how much that would change the shape. */
interface Join {
  readonly at: Vec3;
  readonly cost: number;
}

/** A net that loses its triangles two by two. */
class Thinning {
  private readonly positions: Float64Array;
  /** Three vertices for each triangle. */
  private readonly faces: Int32Array;
  private readonly gone: Uint8Array;
  private left: number;
  /** The triangles round each vertex. */
  private readonly around: number[][];
  /** How often a vertex has moved; -1 once it has become part of another. */
  private readonly versions: Int32Array;
  /** For each vertex ten numbers that give the sum of the squared distances from its planes to any place. */
  private readonly quadrics: Float64Array;

  constructor({ positions, indices }: Net) {
    this.positions = Float64Array.from(positions);
    this.faces = Int32Array.from(indices);
    this.left = indices.length / 3;
    this.gone = new Uint8Array(this.left);
    const vertices = positions.length / 3;
    this.around = Array.from({ length: vertices }, () => []);
    this.versions = new Int32Array(vertices);
    this.quadrics = new Float64Array(vertices * 10);
    for (const [i, v] of indices.entries()) this.around[v].push(Math.floor(i / 3));
  }

  /** Gives each vertex the planes that it should stay on: those of its triangles, and fences along borders. */
  measure({ weight, labels, borders = 1 }: ThinOptions): void {
    /** Sides whose other triangle hasn't come yet. */
    const open = new Map<number, Side>();
    for (let face = 0; face < this.gone.length; face++) {
      const corners = this.cornersOf(face);
      const normal = this.cross(...corners);
      const area = Math.hypot(...normal);
      // A triangle without area has no plane of its own, but must follow its corners, or a crack opens.
      const unit = normal.map((value) => (area < 1e-14 ? 0 : value / area)) as [number, number, number];
      for (const [k, v] of corners.entries()) {
        this.addPlane(v, unit, v, area * (weight?.(...this.placeOf(v)) ?? 1));
        if (!labels) continue;
        const side = { v, next: corners[(k + 1) % 3], unit, area, label: labels[face] };
        const key = Math.min(v, side.next) * this.around.length + Math.max(v, side.next);
        const other = open.get(key);
        if (other) open.delete(key);
        else open.set(key, side);
        // A splinter lies any way round, so the larger of the two sides tells where up is.
        if (other && other.label !== side.label)
          this.addFence(side, other.area > area ? other.unit : unit, borders);
      }
    }
    // What is left has a triangle on one side only: the rim of an open net, such as a landscape.
    for (const side of open.values()) this.addFence(side, side.unit, borders);
  }

  thinTo(triangles: number): void {
    const { versions } = this;
    const heap = new EdgeHeap();
    const offer = (a: number, b: number) =>
      heap.push(this.bestJoin(a, b).cost, a, b, versions[a], versions[b]);
    for (let v = 0; v < versions.length; v++)
      for (const other of this.neighbours(v)) if (v < other) offer(v, other);
    while (this.left > triangles) {
      const edge = heap.pop();
      if (!edge) break;
      const [a, b, versionA, versionB] = edge;
      if (versions[a] !== versionA || versions[b] !== versionB || this.wouldPinch(a, b)) continue;
      const { at } = this.bestJoin(a, b);
      if (this.turnsOver(a, b, at) || this.turnsOver(b, a, at)) continue;
      this.join(a, b, at);
      for (const v of this.neighbours(a)) offer(a, v);
    }
  }

  result(labels?: readonly number[]): Thinned {
    const out: Thinned = { positions: [], indices: [], labels: [] };
    const places = new Int32Array(this.versions.length).fill(-1);
    for (let face = 0; face < this.gone.length; face++) {
      if (this.gone[face]) continue;
      out.labels.push(labels?.[face] ?? 0);
      for (const v of this.cornersOf(face)) {
        if (places[v] === -1) {
          places[v] = out.positions.length / 3;
          out.positions.push(...this.placeOf(v));
        }
        out.indices.push(places[v]);
      }
    }
    return out;
  }

  private cornersOf(face: number): [number, number, number] {
    const { faces } = this;
    return [faces[face * 3], faces[face * 3 + 1], faces[face * 3 + 2]];
  }

  private placeOf(v: number): Vec3 {
    const { positions } = this;
    return [positions[v * 3], positions[v * 3 + 1], positions[v * 3 + 2]];
  }

  private move(v: number, [x, y, z]: Vec3): void {
    this.positions[v * 3] = x;
    this.positions[v * 3 + 1] = y;
    this.positions[v * 3 + 2] = z;
  }

  private neighbours(v: number): number[] {
    const out: number[] = [];
    for (const face of this.around[v])
      for (const other of this.cornersOf(face)) if (other !== v && !out.includes(other)) out.push(other);
    return out;
  }

  /** The way a triangle looks; as long as twice its area. */
  private cross(a: number, b: number, c: number): Vec3 {
    const [x, y, z] = this.placeOf(a);
    const [bx, by, bz] = this.placeOf(b);
    const [cx, cy, cz] = this.placeOf(c);
    const [ux, uy, uz] = [bx - x, by - y, bz - z];
    const [vx, vy, vz] = [cx - x, cy - y, cz - z];
    return [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
  }

  private addPlane(v: number, [x, y, z]: Vec3, through: number, weight: number): void {
    const [px, py, pz] = this.placeOf(through);
    const d = -(x * px + y * py + z * pz);
    const terms = [x * x, x * y, x * z, x * d, y * y, y * z, y * d, z * z, z * d, d * d];
    for (let i = 0; i < 10; i++) this.quadrics[v * 10 + i] += weight * terms[i];
  }

  /** A plane across the surface through an edge, so that the edge keeps its course. */
  private addFence({ v, next }: Side, [ux, uy, uz]: Vec3, borders: number): void {
    const [x, y, z] = this.placeOf(v);
    const [nx, ny, nz] = this.placeOf(next);
    const [ex, ey, ez] = [nx - x, ny - y, nz - z];
    const wall = [uy * ez - uz * ey, uz * ex - ux * ez, ux * ey - uy * ex];
    const length = Math.hypot(...wall) || 1;
    const plane = wall.map((value) => value / length) as [number, number, number];
    this.addPlane(v, plane, v, length * length * borders);
    this.addPlane(next, plane, v, length * length * borders);
  }

  private bestJoin(a: number, b: number): Join {
    const { quadrics } = this;
    const sum = (i: number) => quadrics[a * 10 + i] + quadrics[b * 10 + i];
    const [xx, xy, xz, xd, yy] = [sum(0), sum(1), sum(2), sum(3), sum(4)];
    const [yz, yd, zz, zd, dd] = [sum(5), sum(6), sum(7), sum(8), sum(9)];
    const [ax, ay, az] = this.placeOf(a);
    const [bx, by, bz] = this.placeOf(b);
    const span = (ax - bx) * (ax - bx) + (ay - by) * (ay - by) + (az - bz) * (az - bz);
    const scale = (xx + yy + zz) / 3;
    let [x, y, z] = [(ax + bx) / 2, (ay + by) / 2, (az + bz) / 2];
    // The place nearest to all planes, unless they are so much alike that it may lie anywhere.
    const det = xx * (yy * zz - yz * yz) - xy * (xy * zz - yz * xz) + xz * (xy * yz - yy * xz);
    if (Math.abs(det) > 1e-4 * scale * scale * scale) {
      const u = -(xd * (yy * zz - yz * yz) - xy * (yd * zz - yz * zd) + xz * (yd * yz - yy * zd)) / det;
      const v = -(xx * (yd * zz - zd * yz) - xd * (xy * zz - yz * xz) + xz * (xy * zd - yd * xz)) / det;
      const w = -(xx * (yy * zd - yz * yd) - xy * (xy * zd - yd * xz) + xd * (xy * yz - yy * xz)) / det;
      if ((u - x) * (u - x) + (v - y) * (v - y) + (w - z) * (w - z) < span) [x, y, z] = [u, v, w];
    }
    const error =
      x * x * xx +
      y * y * yy +
      z * z * zz +
      dd +
      2 * (x * y * xy + x * z * xz + y * z * yz + x * xd + y * yd + z * zd);
    // A little for the length, so that flat places thin out evenly instead of into splinters.
    return { at: [x, y, z], cost: Math.max(0, error) + scale * span * 2e-4 };
  }

  /** Whether two ends of an edge have neighbours in common that no triangle on the edge accounts for. */
  private wouldPinch(a: number, b: number): boolean {
    const near = this.neighbours(a);
    const shared = this.neighbours(b).filter((v) => near.includes(v));
    let between = 0;
    for (const face of this.around[a]) for (const v of this.cornersOf(face)) if (v === b) between++;
    return shared.length !== between;
  }

  /** Whether a triangle round a vertex would turn over if the vertex went to a place, where it meets another. */
  private turnsOver(v: number, other: number, to: Vec3): boolean {
    const from = this.placeOf(v);
    for (const face of this.around[v]) {
      const corners = this.cornersOf(face);
      if (corners.includes(other)) continue;
      const [ux, uy, uz] = this.cross(...corners);
      this.move(v, to);
      const [vx, vy, vz] = this.cross(...corners);
      this.move(v, from);
      const dot = ux * vx + uy * vy + uz * vz;
      if (dot < 0.25 * Math.sqrt((ux * ux + uy * uy + uz * uz) * (vx * vx + vy * vy + vz * vz))) return true;
    }
    return false;
  }

  /** Makes one vertex of two. The triangles between them go. */
  private join(a: number, b: number, at: Vec3): void {
    const { faces, around, versions, quadrics } = this;
    this.move(a, at);
    for (let i = 0; i < 10; i++) quadrics[a * 10 + i] += quadrics[b * 10 + i];
    const joined = new Set([...around[a], ...around[b]]);
    for (const face of joined) {
      const corners = this.cornersOf(face);
      if (corners.includes(a) && corners.includes(b)) {
        this.gone[face] = 1;
        this.left--;
        joined.delete(face);
        for (const v of corners) if (v !== a && v !== b) around[v] = around[v].filter((one) => one !== face);
      } else {
        for (let k = 0; k < 3; k++) if (faces[face * 3 + k] === b) faces[face * 3 + k] = a;
      }
    }
    around[a] = [...joined];
    around[b] = [];
    versions[a]++;
    versions[b] = -1;
  }
}

/** The cheapest edge first. Edges whose ends have changed since stay in until they come up. */
class EdgeHeap {
  private readonly costs: number[] = [];
  private readonly edges: (readonly [a: number, b: number, versionA: number, versionB: number])[] = [];

  push(cost: number, a: number, b: number, versionA: number, versionB: number): void {
    let i = this.costs.length;
    while (i > 0) {
      const parent = (i - 1) >> 1;
      if (this.costs[parent] <= cost) break;
      this.move(parent, i);
      i = parent;
    }
    this.costs[i] = cost;
    this.edges[i] = [a, b, versionA, versionB];
  }

  pop(): readonly [number, number, number, number] | undefined {
    const [top] = this.edges;
    const cost = this.costs.pop();
    const last = this.edges.pop();
    const count = this.costs.length;
    if (cost === undefined || !last || count === 0) return top;
    // The last one sinks to its place.
    let i = 0;
    for (;;) {
      let child = 2 * i + 1;
      if (child + 1 < count && this.costs[child + 1] < this.costs[child]) child++;
      if (child >= count || this.costs[child] >= cost) break;
      this.move(child, i);
      i = child;
    }
    this.costs[i] = cost;
    this.edges[i] = last;
    return top;
  }

  private move(from: number, to: number): void {
    this.costs[to] = this.costs[from];
    this.edges[to] = this.edges[from];
  }
}
