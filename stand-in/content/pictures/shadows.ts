// Where the sun reaches: the scene seen from the sun, with soft edges.
import { type Mesh, type Placing, place, type Vec3 } from "../kit/mesh";
import { claySurface } from "../kit/surface";
import { type Clay, fillTriangle } from "./studio";

/**
 * Keeps a square depth picture taken along the sun's direction and tells how much light reaches a
 * point. Casters go in first, through `mesh` or `clay`, and each pixel keeps the smallest depth,
 * the one nearest the sun. `reaches` projects a point in the same way and compares depths, so a
 * caster added later does not change an answer already given. A pixel that no triangle touched
 * holds this large number and counts as lit.
 */
const nothing = 1e9;

export class Shadows {
  private readonly far: Float32Array;
  private readonly right: Vec3;
  private readonly up: Vec3;
  private readonly from: Vec3;

  constructor(
    from: Vec3,
    private readonly at: Vec3,
    /** Metres round `at` within which things throw shadows. */
    private readonly reach: number,
    private readonly pixels = 1200,
  ) {
    this.far = new Float32Array(pixels * pixels).fill(nothing);
    const size = Math.hypot(...from);
    this.from = [from[0] / size, from[1] / size, from[2] / size];
    const flat = Math.hypot(this.from[0], this.from[2]) || 1;
    // Level and at right angles to the sun; crossing the two gives `up`, so the picture's axes
    // have length one.
    this.right = [this.from[2] / flat, 0, -this.from[0] / flat];
    const [a, b] = [this.from, this.right];
    this.up = [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
  }

  private project(x: number, y: number, z: number): Vec3 {
    const { at, right, up, from, reach, pixels } = this;
    const [dx, dy, dz] = [x - at[0], y - at[1], z - at[2]];
    // Pixels per metre: a reach of 6 with 1200 pixels gives 100, and `at` itself lands on 600,
    // 600.
    const scale = pixels / (2 * reach);
    return [
      pixels / 2 + (dx * right[0] + dy * right[1] + dz * right[2]) * scale,
      pixels / 2 + (dx * up[0] + dy * up[1] + dz * up[2]) * scale,
      -(dx * from[0] + dy * from[1] + dz * from[2]),
    ];
  }

  mesh({ positions, indices }: Pick<Mesh, "positions" | "indices">): void {
    const { pixels, far } = this;
    const seen = new Float64Array(positions.length);
    for (let i = 0; i < positions.length; i += 3)
      seen.set(this.project(positions[i] ?? 0, positions[i + 1] ?? 0, positions[i + 2] ?? 0), i);
    for (let i = 0; i < indices.length; i += 3) {
      const p = (indices[i] ?? 0) * 3;
      const q = (indices[i + 1] ?? 0) * 3;
      const r = (indices[i + 2] ?? 0) * 3;
      fillTriangle(seen, p, q, r, pixels, pixels, (index, a, b, c) => {
        const own = a * (seen[p + 2] ?? 0) + b * (seen[q + 2] ?? 0) + c * (seen[r + 2] ?? 0);
        if (own < (far[index] ?? 0)) far[index] = own;
      });
    }
  }

  /** A shadow needs only a coarse body. */
  clay({ lumps }: Clay, placing: Placing): void {
    const { positions, indices } = claySurface(lumps, [-0.7, -0.05, -0.8], [0.7, 1.5, 0.6], 0.05);
    // `mesh` reads only positions and indices, so the other lists stay empty.
    const mesh: Mesh = {
      positions: [...positions],
      indices: [...indices],
      normals: [],
      colours: [],
      uvs: [],
    };
    this.mesh(place(mesh, placing));
  }

  /** 0 in full shade, 1 in full light. */
  readonly reaches = (x: number, y: number, z: number): number => {
    const { pixels, far, reach } = this;
    const [u, v, own] = this.project(x, y, z);
    // Five centimetres in pixels, here 5 at a reach of 6, so the soft edge keeps its width in
    // metres at any resolution.
    const soft = (0.05 * pixels) / (2 * reach);
    let lit = 0;
    for (let k = 0; k < taps.length; k++) {
      const [du, dv] = taps[k] ?? [0, 0];
      const i = Math.round(u + du * soft);
      const j = Math.round(v + dv * soft);
      const inside = i >= 0 && j >= 0 && i < pixels && j < pixels;
      // Beyond the picture counts as lit. The margin of 0.07 metres keeps a surface from shading
      // itself.
      if (!inside || own < (far[j * pixels + i] ?? 0) + 0.07) lit++;
      // Only at an edge the outer ones differ.
      if (k === 3 && (lit === 0 || lit === 4)) return lit / 4;
    }
    return lit / taps.length;
  };
}

/**
 * The four wide taps must stay first: `reaches` stops after them when they agree. Otherwise all
 * eight count, so 5 lit give 0.625.
 */
const taps = [[1.6, 1.4], [-1.4, 1.6], [-1.6, -1.4], [1.4, -1.6], [1, 0.3], [-0.3, 1], [-1, -0.3], [0.3, -1]] as const; // biome-ignore format: a table
