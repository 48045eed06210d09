// A photo studio for clay and meshes: takes pictures of the same models that stand in the game, in soft light.
import type { Matrix4 } from "three";
import type { Mark } from "../kit/bake";
import { clayDistance, type Lump } from "../kit/clay";
import { type Mesh, type Placing, placingMatrix, type Vec3 } from "../kit/mesh";
import { type Colour, palette } from "../kit/palette";

export interface Clay {
  lumps: readonly Lump[];
  marks?: readonly Mark[];
  colours: Readonly<Record<string, Colour>>;
  /** A drawing that lies on the clay, such as eyes: fills in the colour there and how much it covers. */
  drawing?: (x: number, y: number, z: number, into: Ink) => void;
  /** Corners of the space that holds all of it, where that is larger than a hero's. */
  low?: Vec3;
  high?: Vec3;
}

/** A colour with its cover from 0 to 1. */
export interface Ink {
  r: number;
  g: number;
  b: number;
  cover: number;
}

export interface Camera {
  /** Pixels of the picture. */
  width: number;
  height: number;
  /** What stands in its middle, and how many metres it shows there from its upper to its lower edge. */
  at: Vec3;
  tall: number;
  /** Metres between the camera and that place. */
  away?: number;
  /** Degrees by which the camera walks round to the models' left, and looks down. */
  turn?: number;
  tilt?: number;
}

export interface Light {
  /** Where it comes from, in the models' space; from the camera's upper left when absent. */
  from?: Vec3;
  /** What reaches a surface in full light, and what is left of it in shade. */
  warm?: Colour;
  shade?: Colour;
  /** Whether the light reaches a place: 0 to 1. */
  reaches?: (x: number, y: number, z: number) => number;
  /** What distance turns everything into, from and to so many metres from the camera. */
  haze?: { colour: Colour; from: number; to: number; most: number };
  /** Lines where one part lies well before another one, 0 to 1. */
  lines?: number;
}

const radians = Math.PI / 180;
const tile = 16;
const nothing = 1e9;

/** Shade is violet, not black. */
const violet: Colour = [0.6, 0.45, 0.62];
const sunny: Colour = [1.07, 1.035, 0.97];

/** What the camera has seen so far: nearer things cover what was there. */
export class Film {
  readonly width: number;
  readonly height: number;
  readonly right: Vec3;
  readonly up: Vec3;
  /** From what is seen to the camera. */
  readonly back: Vec3;
  private readonly eye: Vec3;
  /** Pixels that one metre takes at a distance of one metre. */
  private readonly focus: number;
  private readonly far: Float32Array;
  /** What lies on the paint, as part of the colour; and how much of the paint shows through. */
  private readonly ink: Float32Array;
  private readonly bare: Float32Array;
  private readonly paint: Uint16Array;
  /** Which model a pixel shows, in the order in which they were photographed. */
  private readonly model: Uint16Array;
  private models = 0;
  private readonly paints: { name: string; colour: Colour }[] = [];
  private readonly slope: Float32Array;
  private readonly open: Float32Array;

  constructor({ width, height, at, tall, away = 6, turn = 0, tilt = 0 }: Camera) {
    this.width = width;
    this.height = height;
    const size = width * height;
    this.far = new Float32Array(size).fill(nothing);
    this.ink = new Float32Array(size * 3);
    this.bare = new Float32Array(size);
    this.paint = new Uint16Array(size);
    this.model = new Uint16Array(size);
    this.slope = new Float32Array(size * 3);
    this.open = new Float32Array(size);
    const [s, c] = [Math.sin(turn * radians), Math.cos(turn * radians)];
    const [st, ct] = [Math.sin(tilt * radians), Math.cos(tilt * radians)];
    this.right = [c, 0, -s];
    this.up = [-s * st, ct, -c * st];
    this.back = [s * ct, st, c * ct];
    this.eye = along(at, this.back, away);
    this.focus = (away / tall) * height;
  }

  /** From the camera through a pixel; one step leads a metre away from the camera's plane. */
  private ray(u: number, v: number): Vec3 {
    const x = (u - this.width / 2) / this.focus;
    const y = (this.height / 2 - v) / this.focus;
    const { right, up, back } = this;
    return [
      right[0] * x + up[0] * y - back[0],
      right[1] * x + up[1] * y - back[1],
      right[2] * x + up[2] * y - back[2],
    ];
  }

  clay(clay: Clay, placing: Placing = {}): void {
    const { width, height, focus } = this;
    const matrix = placingMatrix(placing);
    // The rays are moved to the clay, which is cheaper than moving all clay.
    const inward = matrix.clone().invert();
    const tracer = new Tracer(clay, apply(inward, this.eye, 1), matrix, this.paints.length);
    for (const [name, colour] of Object.entries(clay.colours)) this.paints.push({ name, colour });
    const model = ++this.models;
    const spread = (tile * 0.75) / focus / Math.cbrt(matrix.determinant());
    const window = this.window(clay, matrix);
    const tiles: { left: number; top: number; aim: Aim }[] = [];
    for (let top = window.top; top < window.bottom; top += tile)
      for (let left = window.left; left < window.right; left += tile) {
        const aim = tracer.aim(apply(inward, this.ray(left + tile / 2, top + tile / 2), 0), spread);
        if (aim) tiles.push({ left, top, aim });
      }
    const each = (visit: (u: number, v: number, aim: Aim) => void): void => {
      for (const { left, top, aim } of tiles)
        for (let v = top; v < Math.min(height, top + tile); v++)
          for (let u = left; u < Math.min(width, left + tile); u++) visit(u, v, aim);
    };
    const trace = (u: number, v: number, aim: Aim): void => {
      const index = v * width + u;
      const far = tracer.trace(apply(inward, this.ray(u + 0.5, v + 0.5), 0), this.far[index] ?? 0, aim);
      if (far >= nothing) return;
      this.far[index] = far;
      this.model[index] = model;
      this.paint[index] = tracer.paint;
      this.slope.set(tracer.normal, index * 3);
      this.open[index] = tracer.open;
      this.cover(index, tracer.ink);
    };
    // Every fourth pixel is traced, and what lies between like ones is like them.
    each((u, v, aim) => {
      if (u % 2 === 0 && v % 2 === 0) trace(u, v, aim);
    });
    each((u, v, aim) => {
      if (u % 2 === 0 && v % 2 === 0) return;
      const index = v * width + u;
      const like = this.between(u, v, model);
      if (like === "other") return trace(u, v, aim);
      if (like === "nothing" || !clay.drawing) return;
      const far = this.far[index] ?? 0;
      const ray = apply(inward, this.ray(u + 0.5, v + 0.5), 0);
      tracer.draw(ray, far);
      this.cover(index, tracer.ink);
    });
  }

  private cover(index: number, { r, g, b, cover }: Ink): void {
    this.bare[index] = 1 - cover;
    this.ink[index * 3] = r * cover;
    this.ink[index * 3 + 1] = g * cover;
    this.ink[index * 3 + 2] = b * cover;
  }

  /** Fills in a pixel from the traced ones round it, if these agree that they show the same smooth surface. */
  private between(u: number, v: number, model: number): "like" | "other" | "nothing" {
    const { width, height, slope } = this;
    const index = v * width + u;
    let seen = 0;
    let missed = 0;
    let paint = -1;
    let same = true;
    const first = { far: 0, x: 0, y: 0, z: 0 };
    let [far, nx, ny, nz, open] = [0, 0, 0, 0, 0];
    for (let dv = v % 2 ? -1 : 0; dv <= 1; dv += 2) {
      for (let du = u % 2 ? -1 : 0; du <= 1; du += 2) {
        const [x, y] = [u + du, v + dv];
        const i = y * width + x;
        if (x >= width || y >= height || this.model[i] !== model) {
          missed++;
          continue;
        }
        const own = this.far[i] ?? 0;
        const [a, b, c] = [slope[i * 3] ?? 0, slope[i * 3 + 1] ?? 0, slope[i * 3 + 2] ?? 0];
        if (seen === 0) Object.assign(first, { far: own, x: a, y: b, z: c });
        else if (Math.abs(own - first.far) > 0.02 || a * first.x + b * first.y + c * first.z < 0.96)
          same = false;
        if (paint >= 0 && this.paint[i] !== paint) same = false;
        paint = this.paint[i] ?? 0;
        seen++;
        far += own;
        nx += a;
        ny += b;
        nz += c;
        open += this.open[i] ?? 0;
      }
    }
    if (seen === 0) return "nothing";
    if (missed > 0 || !same) return "other";
    far /= seen;
    if (far >= (this.far[index] ?? 0)) return "nothing";
    this.far[index] = far;
    this.model[index] = model;
    this.paint[index] = paint;
    slope.set(unit(nx, ny, nz), index * 3);
    this.open[index] = open / seen;
    this.bare[index] = 1;
    this.ink.fill(0, index * 3, index * 3 + 3);
    return "like";
  }

  /** The part of the picture in which clay can show, in whole tiles. */
  private window({ lumps, low: near = [-1, -0.2, -1], high: far = [1, 1.8, 1] }: Clay, matrix: Matrix4) {
    const solid = lumps.filter(({ carve }) => !carve);
    const low = [nothing, nothing];
    const high = [-nothing, -nothing];
    const step = (far[1] - near[1]) / 12;
    // A coarse search in the space where the figure was modelled.
    for (let x = near[0]; x <= far[0] + step; x += step)
      for (let y = near[1]; y <= far[1] + step; y += step)
        for (let z = near[2]; z <= far[2] + step; z += step) {
          if (!solid.some(({ distance }) => distance(x, y, z) < step)) continue;
          const [u, v, away] = this.project(apply(matrix, [x, y, z], 1));
          if (away < 0.1) continue;
          const reach = (step * 1.3 * this.focus * Math.cbrt(matrix.determinant())) / away;
          low[0] = Math.min(low[0] ?? 0, u - reach);
          low[1] = Math.min(low[1] ?? 0, v - reach);
          high[0] = Math.max(high[0] ?? 0, u + reach);
          high[1] = Math.max(high[1] ?? 0, v + reach);
        }
    const whole = (value: number | undefined, most: number) =>
      Math.floor(Math.min(most, Math.max(0, value ?? 0)) / tile) * tile;
    return {
      left: whole(low[0], this.width),
      top: whole(low[1], this.height),
      right: Math.min(this.width, high[0] ?? 0),
      bottom: Math.min(this.height, high[1] ?? 0),
    };
  }

  /** Pixels from the left and the top, and metres from the camera's plane. */
  project([x, y, z]: Vec3): Vec3 {
    const { eye, right, up, back, focus, width, height } = this;
    const [dx, dy, dz] = [x - eye[0], y - eye[1], z - eye[2]];
    const far = -(dx * back[0] + dy * back[1] + dz * back[2]);
    return [
      width / 2 + ((dx * right[0] + dy * right[1] + dz * right[2]) / far) * focus,
      height / 2 - ((dx * up[0] + dy * up[1] + dz * up[2]) / far) * focus,
      far,
    ];
  }

  /** Triangles with a colour and a normal at each corner. */
  mesh({ positions, normals, colours, indices }: Mesh): void {
    const { back } = this;
    const seen = new Float64Array(positions.length);
    for (let i = 0; i < positions.length; i += 3)
      seen.set(this.project([positions[i] ?? 0, positions[i + 1] ?? 0, positions[i + 2] ?? 0]), i);
    for (let i = 0; i < indices.length; i += 3) {
      const p = (indices[i] ?? 0) * 3;
      const q = (indices[i + 1] ?? 0) * 3;
      const r = (indices[i + 2] ?? 0) * 3;
      const [pz, qz, rz] = [seen[p + 2] ?? 0, seen[q + 2] ?? 0, seen[r + 2] ?? 0];
      // What reaches behind the camera is left out; scenes keep clear of it.
      if (Math.min(pz, qz, rz) < 0.05) continue;
      fillTriangle(seen, p, q, r, this.width, this.height, (index, a, b, c) => {
        const far = 1 / (a / pz + b / qz + c / rz);
        if (far >= (this.far[index] ?? 0)) return;
        const [wa, wb, wc] = [(a / pz) * far, (b / qz) * far, (c / rz) * far];
        this.far[index] = far;
        let towards = 0;
        for (let part = 0; part < 3; part++) {
          const slope =
            wa * (normals[p + part] ?? 0) + wb * (normals[q + part] ?? 0) + wc * (normals[r + part] ?? 0);
          towards += slope * (back[part] ?? 0);
          this.slope[index * 3 + part] = slope;
          this.ink[index * 3 + part] =
            wa * (colours[p + part] ?? 0) + wb * (colours[q + part] ?? 0) + wc * (colours[r + part] ?? 0);
        }
        // Thin things are seen from both sides.
        if (towards < -0.25)
          for (let part = 0; part < 3; part++)
            this.slope[index * 3 + part] = -(this.slope[index * 3 + part] ?? 0);
        this.model[index] = 0;
        this.bare[index] = 0;
        this.open[index] = 0.92;
      });
    }
  }

  /** The flat ground at a height, painted by a function of its places. */
  ground(height: number, paint: (x: number, z: number, far: number) => Colour): void {
    const { width, eye } = this;
    for (let index = 0; index < this.far.length; index++) {
      const u = index % width;
      const ray = this.ray(u + 0.5, (index - u) / width + 0.5);
      const far = (height - eye[1]) / ray[1];
      if (!(far > 0) || far >= (this.far[index] ?? 0) || far > 400) continue;
      this.far[index] = far;
      this.model[index] = 0;
      this.bare[index] = 0;
      this.open[index] = 1;
      this.ink.set(paint(eye[0] + ray[0] * far, eye[2] + ray[2] * far, far), index * 3);
      this.slope.set([0, 1, 0], index * 3);
    }
  }

  /** Whether nothing stands between the camera and a place. */
  sees(at: Vec3, slack = 0.4): boolean {
    const [u, v, far] = this.project(at);
    if (u < 0 || v < 0 || u >= this.width || v >= this.height) return false;
    return far - slack < (this.far[Math.floor(v) * this.width + Math.floor(u)] ?? 0);
  }

  /** Another coat of paint on everything of clay that has paints of these names. */
  dye(colours: Readonly<Record<string, Colour>>): void {
    for (const paint of this.paints) paint.colour = colours[paint.name] ?? paint.colour;
  }

  /** Red, green, blue and alpha. */
  develop(light: Light = {}): Uint8Array {
    const { width, height, far, right, up, back, eye, slope } = this;
    const { from, warm = sunny, shade = violet, reaches, haze, lines = 0.6 } = light;
    const key: Vec3 = from
      ? unit(...from)
      : unit(
          ...([0, 1, 2].map(
            (i) => -0.55 * (right[i] ?? 0) + 0.72 * (up[i] ?? 0) + 0.6 * (back[i] ?? 0),
          ) as unknown as Vec3),
        );
    const out = new Uint8Array(width * height * 4);
    for (let v = 0; v < height; v++) {
      for (let u = 0; u < width; u++) {
        const i = v * width + u;
        const away = far[i] ?? nothing;
        if (away >= nothing) continue;
        const [nx, ny, nz] = unit(slope[i * 3] ?? 0, slope[i * 3 + 1] ?? 0, slope[i * 3 + 2] ?? 0);
        const open = this.open[i] ?? 1;
        const facing = nx * key[0] + ny * key[1] + nz * key[2];
        const towards = Math.max(0, nx * back[0] + ny * back[1] + nz * back[2]);
        let lit = smooth(-0.35, 0.75, facing) * (0.35 + 0.65 * open);
        if (reaches && lit > 0.02) {
          const ray = this.ray(u + 0.5, v + 0.5);
          // A little above the surface, which would shade itself otherwise.
          lit *= reaches(
            eye[0] + ray[0] * away + nx * 0.1,
            eye[1] + ray[1] * away + ny * 0.1,
            eye[2] + ray[2] * away + nz * 0.1,
          );
        }
        // Light from the sky on the upper edge, and a little gloss as on fresh paint.
        const rim = (1 - towards) ** 3 * Math.max(0, ny) * 0.25 * open;
        const gloss = Math.max(0, facing) ** 24 * 0.1 * lit;
        const line = lines > 0 ? this.lineAt(u, v, away) * lines : 0;
        const dim = haze
          ? haze.most * Math.min(1, Math.max(0, (away - haze.from) / (haze.to - haze.from)))
          : 0;
        const bare = this.bare[i] ?? 0;
        const paint = bare > 0 ? this.paints[this.paint[i] ?? 0]?.colour : undefined;
        for (let part = 0; part < 3; part++) {
          const dark = (shade[part] ?? 0) * (0.68 + 0.42 * open);
          const own = (this.ink[i * 3 + part] ?? 0) + bare * (paint?.[part] ?? 0);
          let value = own * (dark + ((warm[part] ?? 0) - dark) * lit);
          value += (1 - value) * (rim + gloss);
          value += ((palette.Ink[part] ?? 0) - value) * line;
          if (haze) value += ((haze.colour[part] ?? 0) - value) * dim;
          out[i * 4 + part] = Math.round(Math.min(1, Math.max(0, value)) * 255);
        }
        out[i * 4 + 3] = 255;
      }
    }
    return out;
  }

  /** How much a pixel lies behind its neighbours on one side, and not because the surface runs away from the camera. */
  private lineAt(u: number, v: number, own: number): number {
    const { width, height, far } = this;
    if (u < 2 || v < 2 || u >= width - 2 || v >= height - 2) return 0;
    const index = v * width + u;
    let before = 0;
    for (const [du, dv] of around) {
      const step = dv * width + du;
      const there = far[index + step] ?? nothing;
      const gap = own - there;
      if (gap < 0.035) continue;
      const opposite = far[index - step] ?? nothing;
      if (gap > (opposite - own) * 1.5 + 0.02) before += Math.min(1, gap * 12);
    }
    return Math.min(1, before * 0.33);
  }
}

const around = [[2, 0], [-2, 0], [0, 2], [0, -2], [1, 1], [-1, 1], [1, -1], [-1, -1]] as const; // biome-ignore format: a table

/** What rays through one tile of the picture can meet. */
interface Aim {
  near: Lump[];
  /** Those further away, too, which take light from the surface. */
  shading: Lump[];
  /** Where the first of them comes close. */
  start: number;
}

/** Follows rays through one piece of clay. */
class Tracer {
  paint = 0;
  readonly ink: Ink = { r: 0, g: 0, b: 0, cover: 0 };
  readonly normal = new Float32Array(3);
  open = 1;
  private readonly numbers: ReadonlyMap<string, number>;

  constructor(
    private readonly clay: Clay,
    private readonly eye: Vec3,
    private readonly matrix: Matrix4,
    firstPaint: number,
  ) {
    this.numbers = new Map(Object.keys(clay.colours).map((name, i) => [name, firstPaint + i]));
  }

  /** Picks the lumps that rays about this one can meet, if there are any. */
  aim(ray: Vec3, spread: number): Aim | null {
    const near: Lump[] = [];
    const shading: Lump[] = [];
    let start = nothing;
    for (const lump of this.clay.lumps) {
      if (this.passes(lump, ray, spread, 0.12) >= nothing) continue;
      shading.push(lump);
      const at = this.passes(lump, ray, spread, 0.008 + lump.blend);
      if (at >= nothing) continue;
      near.push(lump);
      if (!lump.carve) start = Math.min(start, at);
    }
    if (start >= nothing) return null;
    return { near, shading, start };
  }

  /** Where a ray comes close to a shape. */
  private passes({ distance }: Pick<Lump, "distance">, ray: Vec3, spread: number, reach: number): number {
    const { eye } = this;
    const pace = 1 / Math.hypot(...ray);
    for (let t = 0, step = 0; step < 48; step++) {
      const d = distance(eye[0] + ray[0] * t, eye[1] + ray[1] * t, eye[2] + ray[2] * t);
      const close = reach + spread * t;
      if (d < close) return t;
      t += Math.max(close * 0.5, (d - close) * 0.9) * pace;
      if (t * 0.8 > 60) break;
    }
    return nothing;
  }

  /** How far the ray gets, and what it finds there. */
  trace(ray: Vec3, limit: number, aim: Aim): number {
    const { eye } = this;
    const pace = 0.85 / Math.hypot(...ray);
    let t = Math.max(0, aim.start - 0.05 * pace);
    let d = 1;
    for (let step = 0; step < 70 && t < limit; step++) {
      d = clayDistance(aim.near, eye[0] + ray[0] * t, eye[1] + ray[1] * t, eye[2] + ray[2] * t);
      if (d < 0.0006) break;
      t += d * pace;
    }
    if (d > 0.003 || t >= limit) return nothing;
    this.look(eye[0] + ray[0] * t, eye[1] + ray[1] * t, eye[2] + ray[2] * t, aim);
    return t;
  }

  /** The drawing on a place of which everything else is known. */
  draw(ray: Vec3, t: number): void {
    const { eye } = this;
    this.ink.cover = 0;
    this.clay.drawing?.(eye[0] + ray[0] * t, eye[1] + ray[1] * t, eye[2] + ray[2] * t, this.ink);
  }

  private look(x: number, y: number, z: number, { near, shading }: Aim): void {
    const e = 0.0035;
    // Four places round the point tell the slope.
    const a = clayDistance(near, x + e, y - e, z - e);
    const b = clayDistance(near, x - e, y - e, z + e);
    const c = clayDistance(near, x - e, y + e, z - e);
    const d = clayDistance(near, x + e, y + e, z + e);
    const [nx, ny, nz] = unit(a - b - c + d, -a - b + c + d, -a + b - c + d);
    const close = room(shading, x, y, z, nx, ny, nz, 0.03);
    const wide = room(shading, x, y, z, nx, ny, nz, 0.08);
    // The sky is asked as well, so that a head shades the chest below it.
    const sky = Math.min(1, 0.3 + room(shading, x, y, z, nx * 0.5, 0.8, nz * 0.5 + 0.2, 0.1) * 1.6);
    this.open = (0.35 + 0.65 * close) * (0.45 + 0.55 * wide) * (0.35 + 0.65 * sky);
    this.normal.set(unit(...apply(this.matrix, [nx, ny, nz], 0)));

    let paint = "";
    let nearest = 1e3;
    for (const lump of near) {
      if (lump.carve) continue;
      const own = lump.distance(x, y, z);
      if (own >= nearest) continue;
      nearest = own;
      paint = lump.paint;
    }
    for (const { shape, on } of this.clay.marks ?? [])
      if ((!on || on.includes(paint)) && shape.distance(x, y, z) < 0) paint = shape.paint;
    const number = this.numbers.get(paint);
    if (number === undefined) throw new Error(`No colour for the paint ${paint}`);
    this.paint = number;
    this.ink.cover = 0;
    if (nz >= 0.05) this.clay.drawing?.(x, y, z, this.ink);
  }
}

/** How much room there is in a direction: 0 to 1. */
function room(
  lumps: readonly Lump[],
  x: number,
  y: number,
  z: number,
  dx: number,
  dy: number,
  dz: number,
  far: number,
): number {
  return Math.min(1, Math.max(0, clayDistance(lumps, x + dx * far, y + dy * far, z + dz * far) / far));
}

/** Calls back for every pixel whose middle lies in a triangle, with its nearness to the three corners. */
export function fillTriangle(
  seen: ArrayLike<number>,
  p: number,
  q: number,
  r: number,
  width: number,
  height: number,
  pixel: (index: number, a: number, b: number, c: number) => void,
): void {
  const [px, py] = [seen[p] ?? 0, seen[p + 1] ?? 0];
  const [qx, qy] = [seen[q] ?? 0, seen[q + 1] ?? 0];
  const [rx, ry] = [seen[r] ?? 0, seen[r + 1] ?? 0];
  const area = (qx - px) * (ry - py) - (qy - py) * (rx - px);
  if (Math.abs(area) < 1e-9) return;
  const left = Math.max(0, Math.floor(Math.min(px, qx, rx)));
  const right = Math.min(width - 1, Math.ceil(Math.max(px, qx, rx)));
  const bottom = Math.min(height - 1, Math.ceil(Math.max(py, qy, ry)));
  for (let v = Math.max(0, Math.floor(Math.min(py, qy, ry))); v <= bottom; v++) {
    for (let u = left; u <= right; u++) {
      const b = ((u + 0.5 - px) * (ry - py) - (v + 0.5 - py) * (rx - px)) / area;
      const c = ((qx - px) * (v + 0.5 - py) - (qy - py) * (u + 0.5 - px)) / area;
      if (b >= 0 && c >= 0 && b + c <= 1) pixel(v * width + u, 1 - b - c, b, c);
    }
  }
}

const along = (at: Vec3, way: Vec3, by: number): Vec3 => [
  at[0] + way[0] * by,
  at[1] + way[1] * by,
  at[2] + way[2] * by,
];

/** A place (w 1) or a direction (w 0) through a matrix. */
function apply({ elements: m }: Matrix4, [x, y, z]: Vec3, w: 0 | 1): Vec3 {
  return [
    m[0] * x + m[4] * y + m[8] * z + m[12] * w,
    m[1] * x + m[5] * y + m[9] * z + m[13] * w,
    m[2] * x + m[6] * y + m[10] * z + m[14] * w,
  ];
}

function unit(x: number, y: number, z: number): Vec3 {
  const size = Math.hypot(x, y, z) || 1;
  return [x / size, y / size, z / size];
}

function smooth(from: number, to: number, value: number): number {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
}
