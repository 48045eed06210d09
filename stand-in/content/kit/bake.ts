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

export function bake(mesh: Mesh, { lumps, marks = [], pixels, reach = 0.07 }: BakeOptions): Baked {
  const paints = [
    ...new Set([
      ...lumps.filter(({ carve }) => !carve).map(({ paint }) => paint),
      ...marks.map(({ shape }) => shape.paint),
    ]),
  ];
  const texels = pixels * pixels;
  const out: Baked = {
    pixels,
    paints,
    shares: new Float32Array(texels * paints.length),
    open: new Float32Array(texels),
    up: new Float32Array(texels),
    gaps: [],
  };
  const share = new Float64Array(paints.length);
  const here = [0, 0, 0, 0, 0, 0];

  for (let triangle = 0; triangle < mesh.indices.length; triangle += 3) {
    const corner = (k: number) => {
      const i = mesh.indices[triangle + k];
      return {
        u: mesh.uvs[i * 2] * pixels,
        v: mesh.uvs[i * 2 + 1] * pixels,
        at: mesh.positions.slice(i * 3, i * 3 + 3),
        /** Place and normal. */
        here: [...mesh.positions.slice(i * 3, i * 3 + 3), ...mesh.normals.slice(i * 3, i * 3 + 3)],
      };
    };
    const [a, b, c] = [corner(0), corner(1), corner(2)];
    const area = (b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u);
    if (Math.abs(area) < 1e-9) continue;
    const middle = [0, 1, 2].map((k) => (a.at[k] + b.at[k] + c.at[k]) / 3);
    const extent = Math.max(
      ...[a, b, c].map(({ at }) => Math.hypot(...at.map((value, k) => value - middle[k]))),
    );
    // Most lumps are far away from most triangles.
    const at = middle as unknown as Vec3;
    const near = lumpsNear(lumps, at, extent + 0.005);
    const shading = lumpsNear(lumps, at, extent + reach * 0.5);
    const kinds = near.map(({ paint }) => paints.indexOf(paint));
    const marksNear = marks.filter(
      ({ shape, soft = 0 }) => shape.distance(...at) < extent * 1.5 + soft + 0.01,
    );
    // Light changes slowly: it is found once for each square of 2 x 2 texels.
    const lights = new Map<number, number>();
    const u0 = Math.max(0, Math.floor(Math.min(a.u, b.u, c.u) - 1.5));
    const u1 = Math.min(pixels - 1, Math.ceil(Math.max(a.u, b.u, c.u) + 0.5));
    const v0 = Math.max(0, Math.floor(Math.min(a.v, b.v, c.v) - 1.5));
    const v1 = Math.min(pixels - 1, Math.ceil(Math.max(a.v, b.v, c.v) + 0.5));
    const texel = Math.sqrt(triangleArea(a.at, b.at, c.at) / Math.abs(area));
    // A texel whose middle lies just outside still belongs to the edge.
    const slack = -0.8 / Math.sqrt(Math.abs(area));
    for (let v = v0; v <= v1; v++) {
      for (let u = u0; u <= u1; u++) {
        const wb = ((u + 0.5 - a.u) * (c.v - a.v) - (v + 0.5 - a.v) * (c.u - a.u)) / area;
        const wc = ((b.u - a.u) * (v + 0.5 - a.v) - (b.v - a.v) * (u + 0.5 - a.u)) / area;
        const wa = 1 - wb - wc;
        const inside = wa >= 0 && wb >= 0 && wc >= 0;
        const index = v * pixels + u;
        if (!inside && (wa < slack || wb < slack || wc < slack || out.open[index] > 0)) continue;
        // Texels beyond the edge repeat it, so that no seam shows what lies there on the model.
        const [ea, eb, ec] = [Math.max(0, wa), Math.max(0, wb), Math.max(0, wc)];
        const whole = ea + eb + ec;
        for (let k = 0; k < 6; k++) here[k] = (ea * a.here[k] + eb * b.here[k] + ec * c.here[k]) / whole;
        let [x, y, z] = here;
        const nx = here[3];
        const ny = here[4];
        const nz = here[5];
        // Two directions along the surface.
        const [ux, uy, uz] = Math.abs(ny) < 0.9 ? unit(nz, 0, -nx) : unit(0, nz, -ny);
        const [vx, vy, vz] = [ny * uz - nz * uy, nz * ux - nx * uz, nx * uy - ny * ux];
        // The flat triangle cuts through the round clay: step onto its surface.
        let off = 1e3;
        let first = 1e3;
        let second = 1e3;
        let top = 0;
        for (let i = 0; i < near.length; i++) {
          const lump = near[i];
          const own = lump.distance(x, y, z);
          off = addLump(off, own, lump.blend, lump.carve);
          const kind = kinds[i];
          if (lump.carve || own >= second) continue;
          if (own < first) {
            if (kind !== top) second = first;
            first = own;
            top = kind;
          } else if (kind !== top) second = own;
        }
        off = Math.max(-0.03, Math.min(0.03, off));
        x -= nx * off;
        y -= ny * off;
        z -= nz * off;
        share.fill(0);
        if (second - first > texel * 2) share[top] = 1;
        else {
          // Two paints may meet here: ask at four places of the texel.
          for (const [a, b] of corners) {
            const px = x + (ux * a + vx * b) * texel;
            const py = y + (uy * a + vy * b) * texel;
            const pz = z + (uz * a + vz * b) * texel;
            let nearest = 1e3;
            let kind = top;
            for (let i = 0; i < near.length; i++) {
              const lump = near[i];
              if (lump.carve) continue;
              const own = lump.distance(px, py, pz);
              if (own >= nearest) continue;
              nearest = own;
              kind = kinds[i];
            }
            share[kind] += 0.25;
          }
        }
        for (const { shape, on, soft = 0 } of marksNear) {
          const edge = texel * 0.7 + soft;
          const cover = Math.min(1, Math.max(0, 0.5 - shape.distance(x, y, z) / (2 * edge)));
          if (cover === 0) continue;
          const target = paints.indexOf(shape.paint);
          for (let k = 0; k < paints.length; k++) {
            if (k === target || (on && !on.includes(paints[k]))) continue;
            const moved = share[k] * cover;
            share[k] -= moved;
            share[target] += moved;
          }
        }
        for (let k = 0; k < paints.length; k++) out.shares[index * paints.length + k] = share[k];
        const square = (v >> 1) * pixels + (u >> 1);
        let light = lights.get(square);
        if (light === undefined) {
          const near = freeSpace(shading, x, y, z, nx, ny, nz, reach * 0.3);
          const far = freeSpace(shading, x, y, z, nx, ny, nz, reach);
          light = 0.02 + 0.98 * (near * 0.45 + far * 0.55);
          lights.set(square, light);
        }
        out.open[index] = light;
        out.up[index] = ny;
      }
    }
  }
  return { ...out, gaps: findGaps(out) };
}

/** How much of the way along a normal is free of clay. */
function freeSpace(
  lumps: readonly Lump[],
  x: number,
  y: number,
  z: number,
  nx: number,
  ny: number,
  nz: number,
  far: number,
): number {
  return Math.min(1, Math.max(0, clayDistance(lumps, x + nx * far, y + ny * far, z + nz * far) / far));
}

/** Four places within a texel. */
const corners = [[-0.35, -0.15], [0.15, -0.35], [0.35, 0.15], [-0.15, 0.35]] as const; // biome-ignore format: a table

const unit = (x: number, y: number, z: number): readonly [number, number, number] => {
  const size = Math.hypot(x, y, z) || 1;
  return [x / size, y / size, z / size];
};

const triangleArea = (a: readonly number[], b: readonly number[], c: readonly number[]): number => {
  const p = [0, 1, 2].map((k) => b[k] - a[k]) as [number, number, number];
  const q = [0, 1, 2].map((k) => c[k] - a[k]) as [number, number, number];
  return Math.hypot(p[1] * q[2] - p[2] * q[1], p[2] * q[0] - p[0] * q[2], p[0] * q[1] - p[1] * q[0]);
};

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
