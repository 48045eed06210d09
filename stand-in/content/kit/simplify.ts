// Thins out a fine net to a given number of triangles where the shape can spare them.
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
export function simplify(net: Net, { triangles, weight, labels, borders = 1 }: ThinOptions): Thinned {
  const positions = Float64Array.from(net.positions);
  const faces = Int32Array.from(net.indices);
  const vertexCount = positions.length / 3;
  const faceCount = faces.length / 3;
  const quadrics = new Float64Array(vertexCount * 10);
  const around: number[][] = Array.from({ length: vertexCount }, () => []);
  const versions = new Int32Array(vertexCount);
  const gone = new Uint8Array(faceCount);

  const cross = (a: number, b: number, c: number): [number, number, number] => {
    const x = positions[a * 3];
    const y = positions[a * 3 + 1];
    const z = positions[a * 3 + 2];
    const ux = positions[b * 3] - x;
    const uy = positions[b * 3 + 1] - y;
    const uz = positions[b * 3 + 2] - z;
    const vx = positions[c * 3] - x;
    const vy = positions[c * 3 + 1] - y;
    const vz = positions[c * 3 + 2] - z;
    return [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
  };
  const addPlane = (v: number, [x, y, z]: readonly [number, number, number], through: number, w: number) => {
    const d = -(x * positions[through * 3] + y * positions[through * 3 + 1] + z * positions[through * 3 + 2]);
    const terms = [x * x, x * y, x * z, x * d, y * y, y * z, y * d, z * z, z * d, d * d];
    for (let i = 0; i < 10; i++) quadrics[v * 10 + i] += w * terms[i];
  };
  /** A plane across the surface through an edge, so that the edge keeps its course. */
  const fence = (v: number, next: number, unit: readonly number[]) => {
    const [ex, ey, ez] = [0, 1, 2].map((axis) => positions[next * 3 + axis] - positions[v * 3 + axis]);
    const [ux, uy, uz] = unit;
    const wall = [uy * ez - uz * ey, uz * ex - ux * ez, ux * ey - uy * ex] as const;
    const length = Math.hypot(...wall) || 1;
    const plane = wall.map((value) => value / length) as [number, number, number];
    addPlane(v, plane, v, length * length * borders);
    addPlane(next, plane, v, length * length * borders);
  };
  interface Side {
    readonly v: number;
    readonly next: number;
    readonly unit: readonly number[];
    readonly area: number;
    readonly label: number;
  }
  const open = new Map<number, Side>();
  for (let face = 0; face < faceCount; face++) {
    const corners = [faces[face * 3], faces[face * 3 + 1], faces[face * 3 + 2]] as const;
    const normal = cross(...corners);
    const area = Math.hypot(...normal);
    // A triangle without area has no plane of its own, but must follow its corners, or a crack opens.
    const unit = normal.map((value) => (area < 1e-14 ? 0 : value / area)) as [number, number, number];
    for (let k = 0; k < 3; k++) {
      const v = corners[k];
      around[v].push(face);
      const at = v * 3;
      const matters = weight?.(positions[at], positions[at + 1], positions[at + 2]) ?? 1;
      addPlane(v, unit, v, area * matters);
      if (!labels) continue;
      const next = corners[(k + 1) % 3];
      const key = Math.min(v, next) * vertexCount + Math.max(v, next);
      const other = open.get(key);
      const label = labels[face];
      if (other) open.delete(key);
      else open.set(key, { v, next, unit, area, label });
      // A splinter lies any way round, so the larger of the two sides tells where up is.
      if (other && other.label !== label) fence(v, next, other.area > area ? other.unit : unit);
    }
  }
  // What is left has a triangle on one side only: the rim of an open net, such as a landscape.
  for (const { v, next, unit } of open.values()) fence(v, next, unit);

  const heap = new EdgeHeap();
  let bestX = 0;
  let bestY = 0;
  let bestZ = 0;
  const q = new Float64Array(10);
  /** The cost of joining two vertices; leaves the best place for them in bestX, bestY, bestZ. */
  const price = (a: number, b: number): number => {
    for (let i = 0; i < 10; i++) q[i] = quadrics[a * 10 + i] + quadrics[b * 10 + i];
    const [xx, xy, xz, xd, yy] = [q[0], q[1], q[2], q[3], q[4]];
    const [yz, yd, zz, zd, dd] = [q[5], q[6], q[7], q[8], q[9]];
    const ax = positions[a * 3];
    const ay = positions[a * 3 + 1];
    const az = positions[a * 3 + 2];
    const bx = positions[b * 3];
    const by = positions[b * 3 + 1];
    const bz = positions[b * 3 + 2];
    const span = (ax - bx) * (ax - bx) + (ay - by) * (ay - by) + (az - bz) * (az - bz);
    const scale = (xx + yy + zz) / 3;
    let x = (ax + bx) / 2;
    let y = (ay + by) / 2;
    let z = (az + bz) / 2;
    const det = xx * (yy * zz - yz * yz) - xy * (xy * zz - yz * xz) + xz * (xy * yz - yy * xz);
    if (Math.abs(det) > 1e-4 * scale * scale * scale) {
      const u = -(xd * (yy * zz - yz * yz) - xy * (yd * zz - yz * zd) + xz * (yd * yz - yy * zd)) / det;
      const v = -(xx * (yd * zz - zd * yz) - xd * (xy * zz - yz * xz) + xz * (xy * zd - yd * xz)) / det;
      const w = -(xx * (yy * zd - yz * yd) - xy * (xy * zd - yd * xz) + xd * (xy * yz - yy * xz)) / det;
      if ((u - x) * (u - x) + (v - y) * (v - y) + (w - z) * (w - z) < span) {
        x = u;
        y = v;
        z = w;
      }
    }
    bestX = x;
    bestY = y;
    bestZ = z;
    const error =
      x * x * xx +
      y * y * yy +
      z * z * zz +
      dd +
      2 * (x * y * xy + x * z * xz + y * z * yz + x * xd + y * yd + z * zd);
    // A little for the length, so that flat places thin out evenly instead of into splinters.
    return Math.max(0, error) + scale * span * 2e-4;
  };
  const offer = (a: number, b: number) => heap.push(price(a, b), a, b, versions[a], versions[b]);
  const neighbours = (v: number): number[] => {
    const out: number[] = [];
    for (const face of around[v]) {
      for (let k = 0; k < 3; k++) {
        const other = faces[face * 3 + k];
        if (other !== v && !out.includes(other)) out.push(other);
      }
    }
    return out;
  };
  for (let v = 0; v < vertexCount; v++) for (const other of neighbours(v)) if (v < other) offer(v, other);

  const move = (v: number, x: number, y: number, z: number) => {
    positions[v * 3] = x;
    positions[v * 3 + 1] = y;
    positions[v * 3 + 2] = z;
  };
  /** Whether a triangle round a vertex would turn over if the vertex went to the best place. */
  const turnsOver = (v: number, other: number): boolean => {
    const [x, y, z] = [positions[v * 3], positions[v * 3 + 1], positions[v * 3 + 2]];
    for (const face of around[v]) {
      const [a, b, c] = [faces[face * 3], faces[face * 3 + 1], faces[face * 3 + 2]];
      if (a === other || b === other || c === other) continue;
      const [ux, uy, uz] = cross(a, b, c);
      move(v, bestX, bestY, bestZ);
      const [vx, vy, vz] = cross(a, b, c);
      move(v, x, y, z);
      const dot = ux * vx + uy * vy + uz * vz;
      if (dot < 0.25 * Math.sqrt((ux * ux + uy * uy + uz * uz) * (vx * vx + vy * vy + vz * vz))) return true;
    }
    return false;
  };

  let left = faceCount;
  while (left > triangles) {
    const edge = heap.pop();
    if (!edge) break;
    const [a, b, versionA, versionB] = edge;
    if (versions[a] !== versionA || versions[b] !== versionB) continue;
    const near = neighbours(a);
    let shared = 0;
    for (const v of neighbours(b)) if (near.includes(v)) shared++;
    let between = 0;
    for (const face of around[a]) for (let k = 0; k < 3; k++) if (faces[face * 3 + k] === b) between++;
    if (shared !== between) continue;
    price(a, b);
    if (turnsOver(a, b) || turnsOver(b, a)) continue;
    move(a, bestX, bestY, bestZ);
    for (let i = 0; i < 10; i++) quadrics[a * 10 + i] += quadrics[b * 10 + i];
    const joined = new Set([...around[a], ...around[b]]);
    for (const face of joined) {
      const corners = [0, 1, 2].map((k) => faces[face * 3 + k]);
      if (corners.includes(a) && corners.includes(b)) {
        gone[face] = 1;
        left--;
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
    for (const v of neighbours(a)) offer(a, v);
  }

  const out: Thinned = { positions: [], indices: [], labels: [] };
  const places = new Int32Array(vertexCount).fill(-1);
  for (let face = 0; face < faceCount; face++) {
    if (gone[face]) continue;
    out.labels.push(labels?.[face] ?? 0);
    for (let k = 0; k < 3; k++) {
      const v = faces[face * 3 + k];
      if (places[v] === -1) {
        places[v] = out.positions.length / 3;
        for (let axis = 0; axis < 3; axis++) out.positions.push(positions[v * 3 + axis]);
      }
      out.indices.push(places[v]);
    }
  }
  return out;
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
