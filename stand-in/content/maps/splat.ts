// Ground painted with pictures: up to four tiles, mixed by a map of weights.
import sharp from "sharp";
import { seededRandom } from "../../../src/core/random";
import type { GlbTexture } from "../kit/glb";
import { emptyMesh, withNormals } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { simplify } from "../kit/simplify";
import { type MapBuilder, packed } from "./builder";
import { type Landscape, makeHills, seamHeight } from "./landscape";
import { type Shape, smooth } from "./plan";

export interface Layer {
  readonly texture: GlbTexture;
  /** Metres that one tile covers. */
  readonly tile: number;
  /** Where it lies; the first layer lies wherever no other does. */
  readonly shape?: Shape;
}

type Tile = (u: number, v: number) => Colour;

async function tile(name: string, paint: Tile, size = 256): Promise<GlbTexture> {
  const pixels = Buffer.alloc(size * size * 3);
  for (let j = 0; j < size; j++) {
    for (let i = 0; i < size; i++) {
      paint(i / size, j / size).forEach((part, k) => {
        pixels[(j * size + i) * 3 + k] = Math.round(Math.min(1, Math.max(0, part)) * 255);
      });
    }
  }
  return {
    name,
    image: await sharp(pixels, { raw: { width: size, height: size, channels: 3 } })
      .webp({ quality: 80 })
      .toBuffer(),
  };
}

const wave = (u: number, v: number, n: number, seed: number) =>
  Math.sin((u * n + Math.sin(v * Math.PI * 2) * 0.3) * Math.PI * 2 + seed) *
  Math.cos((v * n + Math.cos(u * Math.PI * 2) * 0.3) * Math.PI * 2 + seed * 1.7);

/** Short strokes of a brush on a soft ground; everything repeats at the edges. */
function strokes(
  base: Colour,
  others: readonly Colour[],
  count: number,
  size: readonly [number, number],
  seed: number,
): Tile {
  const next = seededRandom(seed);
  const list = Array.from({ length: count }, () => ({
    x: next(),
    y: next(),
    turn: next() * 0.9 - 0.45,
    long: size[0] * (0.6 + next() * 0.8),
    wide: size[1] * (0.7 + next() * 0.6),
    colour: others[Math.floor(next() * others.length)] ?? base,
  }));
  const near = (d: number) => d - Math.round(d);
  return (u, v) => {
    let out = mix(base, others[0] ?? base, 0.2 + 0.2 * wave(u, v, 2, seed));
    for (const { x, y, turn, long, wide, colour } of list) {
      const [dx, dy] = [near(u - x), near(v - y)];
      if (Math.abs(dx) > long || Math.abs(dy) > long) continue;
      const a = (dx * Math.sin(turn) + dy * Math.cos(turn)) / long;
      const b = (dx * Math.cos(turn) - dy * Math.sin(turn)) / wide;
      out = mix(out, colour, smooth(1, 0.5, Math.hypot(a, b)) * 0.75);
    }
    return out;
  };
}

/** Rounded stones side by side. */
function cobbles(colours: readonly Colour[], joint: Colour, count: number, seed: number): Tile {
  const next = seededRandom(seed);
  const across = Math.round(Math.sqrt(count));
  const stones = Array.from({ length: across * across }, (_, i) => ({
    x: ((i % across) + 0.5 + (Math.floor(i / across) % 2) * 0.5 + (next() - 0.5) * 0.3) / across,
    y: (Math.floor(i / across) + 0.5 + (next() - 0.5) * 0.3) / across,
    colour: colours[Math.floor(next() * colours.length)] ?? joint,
  }));
  const near = (d: number) => d - Math.round(d);
  return (u, v) => {
    let first = 9;
    let second = 9;
    let best = stones[0];
    let high = 0;
    for (const stone of stones) {
      const [dx, dy] = [near(u - stone.x), near(v - stone.y)];
      const d = Math.hypot(dx, dy) * across;
      if (d < first) {
        second = first;
        first = d;
        best = stone;
        high = -dx - dy;
      } else if (d < second) second = d;
    }
    const body = mix(
      best?.colour ?? joint,
      high > 0 ? palette.Cream : palette.Plum,
      Math.min(0.16, Math.abs(high) * across * 0.18),
    );
    return mix(joint, body, smooth(0.05, 0.2, second - first));
  };
}

export const grassTile = () =>
  tile(
    "grass",
    strokes(
      palette.Leaf,
      [mix(palette.Leaf, palette.Moss, 0.45), mix(palette.Leaf, palette.Honey, 0.3)],
      260,
      [0.05, 0.012],
      3,
    ),
  );
export const cobbleTile = () =>
  tile(
    "cobbles",
    cobbles(
      [
        mix(palette.Stone, palette.Cream, 0.35),
        mix(palette.Stone, palette.Apricot, 0.22),
        mix(palette.Stone, palette.Plum, 0.14),
        palette.Sand,
      ],
      mix(palette.Stone, palette.Plum, 0.42),
      64,
      5,
    ),
  );
export const earthTile = () =>
  tile(
    "earth",
    strokes(
      mix(palette.Sand, palette.Apricot, 0.15),
      [mix(palette.Sand, palette.Bark, 0.25), mix(palette.Sand, palette.Cream, 0.4)],
      90,
      [0.03, 0.024],
      7,
    ),
  );
export const flowerTile = () =>
  tile(
    "clover",
    strokes(
      mix(palette.Leaf, palette.Moss, 0.5),
      [palette.Moss, mix(palette.Leaf, palette.Cream, 0.55), mix(palette.Rose, palette.Cream, 0.3)],
      200,
      [0.016, 0.016],
      9,
    ),
  );
export const sandTile = () =>
  tile(
    "sand",
    strokes(
      mix(palette.Sand, palette.Cream, 0.25),
      [mix(palette.Sand, palette.Apricot, 0.2), mix(palette.Sand, palette.Cream, 0.5)],
      120,
      [0.02, 0.05],
      11,
    ),
  );

/** Lays splat ground in the middle; the hills round it are painted as everywhere. */
export async function laySplat(
  builder: MapBuilder,
  land: Landscape,
  layers: readonly Layer[],
): Promise<void> {
  const { near } = land;
  const step = 2;
  const count = (near * 2) / step;
  const positions: number[] = [];
  const indices: number[] = [];
  for (let j = 0; j <= count; j++) {
    for (let i = 0; i <= count; i++) {
      const [x, z] = [i * step - near, j * step - near];
      positions.push(x, seamHeight(land, x, z), -z);
      if (i === count || j === count) continue;
      const a = j * (count + 1) + i;
      const c = a + count + 1;
      if ((i + j) % 2 === 0) indices.push(a, a + 1, c + 1, a, c + 1, c);
      else indices.push(a, a + 1, c, a + 1, c + 1, c);
    }
  }
  const thin = simplify(
    { positions, indices },
    { triangles: 1500, labels: indices.map(() => 0).slice(0, indices.length / 3) },
  );
  const smoothed = withNormals(
    {
      ...emptyMesh(),
      positions: thin.positions,
      normals: thin.positions,
      colours: thin.positions.map(() => 1),
      indices: thin.indices,
    },
    80,
  );
  const uvs: number[] = [];
  for (let i = 0; i < smoothed.positions.length; i += 3)
    uvs.push(
      ((smoothed.positions[i] ?? 0) + near) / (near * 2),
      ((smoothed.positions[i + 2] ?? 0) + near) / (near * 2),
    );

  const size = 256;
  const weights = Buffer.alloc(size * size * 4);
  for (let j = 0; j < size; j++) {
    for (let i = 0; i < size; i++) {
      const x = ((i + 0.5) / size) * near * 2 - near;
      const z = near - ((j + 0.5) / size) * near * 2;
      const own = [1, 0, 0, 0];
      layers.forEach(({ shape }, k) => {
        if (!shape) return;
        // Edges are soft and a little ragged, as if grass grew over them.
        const d = shape(x, z) + Math.sin(x * 2.7 + Math.cos(z * 3.1)) * 0.16;
        const cover = smooth(0.35, -0.35, d);
        for (let other = 0; other < 4; other++) own[other] = (own[other] ?? 0) * (1 - cover);
        own[k] = (own[k] ?? 0) + cover;
      });
      own.forEach((part, k) => {
        weights[(j * size + i) * 4 + k] = Math.round(part * 255);
      });
    }
  }
  const alphamap: GlbTexture = {
    name: "weights",
    image: await sharp(weights, { raw: { width: size, height: size, channels: 4 } })
      .png({ compressionLevel: 9 })
      .toBuffer(),
  };
  builder.textures.push(alphamap, ...layers.map(({ texture }) => texture));
  builder.nodes.push({
    name: "Ground",
    ...packed({ ...smoothed, uvs, colours: [] }),
    material: { name: "Splat", texture: alphamap },
    extras: {
      terrain: {
        layers: layers.map(({ tile: metres }, i) => ({ texture: i + 1, tile: [metres, metres] })),
        alphamaps: [0],
        size: [near * 2, 30, near * 2],
      },
    },
  });
  builder.nodes.push({ name: "GroundHills", ...packed(makeHills(land)), material: { name: "Ground" } });
}
