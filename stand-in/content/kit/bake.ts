// Paints a clay model: finds out for every texel of its texture what lies there and how much light gets to it.
import sharp from "sharp";
import { addLump, clayDistance, type Lump, lumpsNear } from "./clay";
import type { Mesh, Vec3 } from "./mesh";
import { type Colour, palette } from "./palette";

/** A painted shape: where it cuts through the surface, the surface takes its paint. */
export interface Mark {
  shape: Pick<Lump, "distance" | "paint">;
  /** Only on these paints; on everything when absent. */
  on?: readonly string[];
  /** Metres over which its edge fades. */
  soft?: number;
}

/** What every texel is made of; colours come later, so that one bake serves many tones. */
export interface Baked {
  pixels: number;
  paints: string[];
  /** Share of each paint, `paints.length` a texel. Nothing at all where the texture is unused. */
  shares: Float32Array;
  /** Light from 0 (deep in a fold) to 1, and how far the surface looks up, -1 to 1. */
  open: Float32Array;
  up: Float32Array;
  /**
   * The unused texels, from the used ones outward, each followed by its neighbours before it. It takes on their mean,
   * so that no seam shows when the texture is drawn small, and the gaps cost few bytes.
   */
  gaps: readonly (readonly number[])[];
}

interface BakeOptions {
  lumps: readonly Lump[];
  marks?: readonly Mark[];
  pixels: number;
  /** Metres within which other parts shade a place. */
  reach?: number;
}

export function bake(mesh: Mesh, options: BakeOptions): Baked {
  const out = unpainted(options);
  const { pixels, paints, shares, open, up } = out;
  for (let first = 0; first < mesh.indices.length; first += 3) {
    const triangle = layOut(mesh, first, pixels);
    if (Math.abs(triangle.area) < 1e-9) continue;
    const clay = clayAround(triangle, options, paints);
    // Light changes slowly: it is found once for each square of 2 x 2 texels.
    const lights = new Map<number, number>();
    for (const { u, v, flat } of texelsOf(triangle, out)) {
      const { spot, kind, lead } = ontoClay(flat, clay);
      const share = new Float64Array(paints.length);
      if (lead > triangle.texel * 2) share[kind] = 1;
      else sharePaints(share, spot, kind, clay, triangle.texel);
      for (const mark of clay.marks) addMark(share, spot, mark, paints, triangle.texel);
      const square = (v >> 1) * pixels + (u >> 1);
      const light = lights.get(square) ?? lightAt(spot, clay);
      lights.set(square, light);
      const index = v * pixels + u;
      shares.set(share, index * paints.length);
      open[index] = light;
      up[index] = spot.ny;
    }
  }
  return { ...out, gaps: findGaps(out) };
}

function unpainted({ lumps, marks = [], pixels }: BakeOptions): Baked {
  const paints = [
    ...new Set([
      ...lumps.filter(({ carve }) => !carve).map(({ paint }) => paint),
      ...marks.map(({ shape }) => shape.paint),
    ]),
  ];
  const texels = pixels * pixels;
  return {
    pixels,
    paints,
    shares: new Float32Array(texels * paints.length),
    open: new Float32Array(texels),
    up: new Float32Array(texels),
    gaps: [],
  };
}

/** A place on the model, and the way the surface looks there. */
interface Spot {
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly nx: number;
  readonly ny: number;
  readonly nz: number;
}

/** With its place in the texture, in texels. */
interface Corner extends Spot {
  readonly u: number;
  readonly v: number;
}

interface Triangle {
  readonly corners: readonly [Corner, Corner, Corner];
  /** Twice its size in the texture, in texels; below 0 when it lies there mirrored. */
  readonly area: number;
  /** Metres that a texel covers. */
  readonly texel: number;
}

/** A triangle of the mesh as it lies in the texture. */
function layOut({ indices, uvs, positions, normals }: Mesh, first: number, pixels: number): Triangle {
  const corner = (i: number): Corner => {
    const [x, y, z] = positions.slice(i * 3, i * 3 + 3);
    const [nx, ny, nz] = normals.slice(i * 3, i * 3 + 3);
    return { u: uvs[i * 2] * pixels, v: uvs[i * 2 + 1] * pixels, x, y, z, nx, ny, nz };
  };
  const [a, b, c] = [corner(indices[first]), corner(indices[first + 1]), corner(indices[first + 2])];
  const area = (b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u);
  const [px, py, pz] = [b.x - a.x, b.y - a.y, b.z - a.z];
  const [qx, qy, qz] = [c.x - a.x, c.y - a.y, c.z - a.z];
  const real = Math.hypot(py * qz - pz * qy, pz * qx - px * qz, px * qy - py * qx);
  return { corners: [a, b, c], area, texel: Math.sqrt(real / Math.abs(area)) };
}

/** What shapes, paints and shades a triangle: most lumps are far away from most triangles. */
interface NearClay {
  readonly lumps: readonly Lump[];
  /** For each lump the place of its paint in the list of paints. */
  readonly kinds: readonly number[];
  readonly marks: readonly Mark[];
  readonly shading: readonly Lump[];
  readonly reach: number;
}

function clayAround(
  { corners: [a, b, c] }: Triangle,
  { lumps, marks = [], reach = 0.07 }: BakeOptions,
  paints: readonly string[],
): NearClay {
  const middle: Vec3 = [(a.x + b.x + c.x) / 3, (a.y + b.y + c.y) / 3, (a.z + b.z + c.z) / 3];
  const extent = Math.max(
    ...[a, b, c].map(({ x, y, z }) => Math.hypot(x - middle[0], y - middle[1], z - middle[2])),
  );
  const near = lumpsNear(lumps, middle, extent + 0.005);
  return {
    lumps: near,
    kinds: near.map(({ paint }) => paints.indexOf(paint)),
    marks: marks.filter(({ shape, soft = 0 }) => shape.distance(...middle) < extent * 1.5 + soft + 0.01),
    shading: lumpsNear(lumps, middle, extent + reach * 0.5),
    reach,
  };
}

/** The texels that a triangle covers or touches, each with its place on the flat triangle. */
function* texelsOf(
  { corners: [a, b, c], area }: Triangle,
  { pixels, open }: Baked,
): Generator<{ u: number; v: number; flat: Spot }> {
  const u0 = Math.max(0, Math.floor(Math.min(a.u, b.u, c.u) - 1.5));
  const u1 = Math.min(pixels - 1, Math.ceil(Math.max(a.u, b.u, c.u) + 0.5));
  const v0 = Math.max(0, Math.floor(Math.min(a.v, b.v, c.v) - 1.5));
  const v1 = Math.min(pixels - 1, Math.ceil(Math.max(a.v, b.v, c.v) + 0.5));
  // A texel whose middle lies just outside still belongs to the edge.
  const slack = -0.8 / Math.sqrt(Math.abs(area));
  for (let v = v0; v <= v1; v++) {
    for (let u = u0; u <= u1; u++) {
      const wb = ((u + 0.5 - a.u) * (c.v - a.v) - (v + 0.5 - a.v) * (c.u - a.u)) / area;
      const wc = ((b.u - a.u) * (v + 0.5 - a.v) - (b.v - a.v) * (u + 0.5 - a.u)) / area;
      const wa = 1 - wb - wc;
      const inside = wa >= 0 && wb >= 0 && wc >= 0;
      if (!inside && (wa < slack || wb < slack || wc < slack || open[v * pixels + u] > 0)) continue;
      // Texels beyond the edge repeat it, so that no seam shows what lies there on the model.
      const [ea, eb, ec] = [Math.max(0, wa), Math.max(0, wb), Math.max(0, wc)];
      const mean = (of: keyof Spot) => (ea * a[of] + eb * b[of] + ec * c[of]) / (ea + eb + ec);
      const flat = {
        x: mean("x"),
        y: mean("y"),
        z: mean("z"),
        nx: mean("nx"),
        ny: mean("ny"),
        nz: mean("nz"),
      };
      yield { u, v, flat };
    }
  }
}

/**
 * The flat triangle cuts through the round clay: this steps onto its surface. It also tells which paint is nearest, and
 * by how many metres.
 */
function ontoClay(flat: Spot, { lumps, kinds }: NearClay): { spot: Spot; kind: number; lead: number } {
  const { x, y, z, nx, ny, nz } = flat;
  let off = 1e3;
  let first = 1e3;
  let second = 1e3;
  let kind = 0;
  for (let i = 0; i < lumps.length; i++) {
    const { blend, carve } = lumps[i];
    const own = lumps[i].distance(x, y, z);
    off = addLump(off, own, blend, carve);
    if (carve || own >= second) continue;
    if (own < first) {
      if (kinds[i] !== kind) second = first;
      first = own;
      kind = kinds[i];
    } else if (kinds[i] !== kind) second = own;
  }
  off = Math.max(-0.03, Math.min(0.03, off));
  return { spot: { ...flat, x: x - nx * off, y: y - ny * off, z: z - nz * off }, kind, lead: second - first };
}

/** Four places within a texel. */
const quarters = [[-0.35, -0.15], [0.15, -0.35], [0.35, 0.15], [-0.15, 0.35]] as const; // biome-ignore format: a table

/** For a texel in which two paints may meet: asks at four places which one is nearest. */
function sharePaints(
  share: Float64Array,
  { x, y, z, nx, ny, nz }: Spot,
  usual: number,
  { lumps, kinds }: NearClay,
  texel: number,
): void {
  // Two directions along the surface.
  const [ux, uy, uz] = Math.abs(ny) < 0.9 ? unit(nz, 0, -nx) : unit(0, nz, -ny);
  const [vx, vy, vz] = [ny * uz - nz * uy, nz * ux - nx * uz, nx * uy - ny * ux];
  for (const [a, b] of quarters) {
    const px = x + (ux * a + vx * b) * texel;
    const py = y + (uy * a + vy * b) * texel;
    const pz = z + (uz * a + vz * b) * texel;
    let nearest = 1e3;
    let kind = usual;
    for (let i = 0; i < lumps.length; i++) {
      if (lumps[i].carve) continue;
      const own = lumps[i].distance(px, py, pz);
      if (own >= nearest) continue;
      nearest = own;
      kind = kinds[i];
    }
    share[kind] += 0.25;
  }
}

const unit = (x: number, y: number, z: number): Vec3 => {
  const size = Math.hypot(x, y, z) || 1;
  return [x / size, y / size, z / size];
};

/** Gives a mark's paint what the mark covers of the others. */
function addMark(
  share: Float64Array,
  { x, y, z }: Spot,
  { shape, on, soft = 0 }: Mark,
  paints: readonly string[],
  texel: number,
): void {
  const edge = texel * 0.7 + soft;
  const cover = Math.min(1, Math.max(0, 0.5 - shape.distance(x, y, z) / (2 * edge)));
  if (cover === 0) return;
  const target = paints.indexOf(shape.paint);
  for (let k = 0; k < paints.length; k++) {
    if (k === target || (on && !on.includes(paints[k]))) continue;
    const moved = share[k] * cover;
    share[k] -= moved;
    share[target] += moved;
  }
}

function lightAt({ x, y, z, nx, ny, nz }: Spot, { shading, reach }: NearClay): number {
  /** How much of the way along the normal is free of clay. */
  const free = (far: number) =>
    Math.min(1, Math.max(0, clayDistance(shading, x + nx * far, y + ny * far, z + nz * far) / far));
  return 0.02 + 0.98 * (free(reach * 0.3) * 0.45 + free(reach) * 0.55);
}

/** Shade is violet, not black: what is left of each part of the light in a deep fold. */
const fold: Colour = [0.62, 0.46, 0.6];

/** The texture in the colours of a table, as raw red, green and blue. */
export function develop(
  { pixels, paints, shares, open, up, gaps }: Baked,
  colours: Record<string, Colour>,
): Uint8Array {
  const table = Float64Array.from(
    paints.flatMap((paint) => {
      const found = colours[paint] ?? (palette as Record<string, Colour>)[paint];
      if (!found) throw new Error(`No colour for the paint ${paint}`);
      return [...found];
    }),
  );
  const out = new Uint8Array(pixels * pixels * 3);
  const value = [0, 0, 0];
  for (let i = 0; i < pixels * pixels; i++) {
    const light = open[i];
    if (light === 0) continue;
    value.fill(0);
    for (let k = 0; k < paints.length; k++) {
      const share = shares[i * paints.length + k];
      if (share === 0) continue;
      for (let part = 0; part < 3; part++) value[part] += share * table[k * 3 + part];
    }
    const dim = 1 - Math.min(1, Math.max(0, 1 - light) * 1.15);
    const look = up[i];
    for (let part = 0; part < 3; part++) {
      const shade = fold[part];
      let now = value[part] * (shade + (1 - shade) * dim);
      if (look > 0) now += palette.Honey[part] * 0.05 * look + now * 0.03 * look;
      else now += (palette.Plum[part] - now) * 0.2 * -look;
      out[i * 3 + part] = Math.round(Math.min(1, now) * 255);
    }
  }
  for (const gap of gaps) {
    for (let part = 0; part < 3; part++) {
      let sum = 0;
      for (let k = 1; k < gap.length; k++) sum += out[gap[k] * 3 + part];
      out[gap[0] * 3 + part] = Math.round(sum / (gap.length - 1));
    }
  }
  return out;
}

/** The texels round one, without those beyond the edge of the texture. */
function neighbours(i: number, pixels: number): number[] {
  const [u, v] = [i % pixels, Math.floor(i / pixels)];
  const out: number[] = [];
  for (let b = Math.max(0, v - 1); b <= Math.min(pixels - 1, v + 1); b++)
    for (let a = Math.max(0, u - 1); a <= Math.min(pixels - 1, u + 1); a++)
      if (a !== u || b !== v) out.push(b * pixels + a);
  return out;
}

function findGaps({ pixels, open }: Baked): number[][] {
  /** 0 for used texels, then the order in which the gaps are reached. */
  const turn = Int32Array.from(open, (light) => (light === 0 ? -1 : 0));
  const reached: number[] = [];
  const grow = (i: number) => {
    for (const next of neighbours(i, pixels)) if (turn[next] === -1) turn[next] = reached.push(next);
  };
  for (let i = 0; i < open.length; i++) if (open[i] !== 0) grow(i);
  // The list grows while it is read.
  for (const i of reached) grow(i);
  return reached.map((i, order) => [i, ...neighbours(i, pixels).filter((next) => turn[next] <= order)]);
}

export const toWebp = (image: Uint8Array, pixels: number, quality = 46): Promise<Uint8Array> =>
  sharp(image, { raw: { width: pixels, height: pixels, channels: 3 } })
    .webp({ quality, effort: 6, smartSubsample: true })
    .toBuffer();
