// Old places under the open sky: floors of worn flagstones, broken columns, standing stones, and clouds below them.
import { emptyMesh, type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import type { Spot } from "../maps/plan";
import { pairs } from "../maps/points";
import { missionGround } from "./field";

/** Rings of flat stones with dark edges round a spot of level ground. Some are missing, and no two are alike. */
export function flagstones([x, z]: Spot, inner: number, outer: number, colour: Colour, seed = 1): Mesh {
  const mesh = emptyMesh();
  const rings = Math.max(1, Math.round((outer - inner) / 2.1));
  const wide = (outer - inner) / rings;
  for (let ring = 0; ring < rings; ring++) {
    const from = inner + ring * wide;
    const count = Math.max(5, Math.round((Math.PI * 2 * (from + wide / 2)) / 3.3));
    for (let i = 0; i < count; i++) {
      const chance = Math.sin(i * 12.9 + ring * 78.2 + seed * 37.7) * 43758.5;
      const worn = chance - Math.floor(chance);
      // The farther from the middle, the more of them are gone.
      if (worn < 0.1 + (0.35 * ring) / rings) continue;
      const first = mesh.positions.length / 3;
      const face = mix(colour, worn > 0.6 ? palette.Cream : palette.Plum, Math.abs(worn - 0.6) * 0.2);
      const at = (along: number, out: number, of: Colour): void => {
        const angle = ((i + along) / count + ring * 0.17) * Math.PI * 2;
        const radius = from + out;
        mesh.positions.push(
          x + Math.sin(angle) * radius,
          missionGround + 0.025,
          -(z + Math.cos(angle) * radius),
        );
        mesh.normals.push(0, 1, 0);
        mesh.colours.push(...of);
      };
      const stone = (gap: number, of: Colour): void => {
        const side = (gap * count) / (Math.PI * 2 * (from + wide / 2));
        at(side, gap, of);
        at(1 - side, gap + worn * 0.08, of);
        at(1 - side, wide - gap, of);
        at(side, wide - gap - worn * 0.1, of);
      };
      stone(0.02, mix(colour, palette.Night, 0.45));
      stone(0.13, face);
      mesh.indices.push(first + 4, first + 5, first + 6, first + 4, first + 6, first + 7);
      for (const [a, b] of pairs("0 1, 1 2, 2 3, 3 0"))
        mesh.indices.push(first + a, first + b, first + b + 4, first + a, first + b + 4, first + a + 4);
    }
  }
  return mesh;
}

/** A fluted column that has lost its top, or a whole one with a capital. */
export function column(seed: number, tall: number, whole = false): Thing {
  const stone = mix(palette.Stone, palette.Cream, 0.35 + (seed % 3) * 0.08);
  const shaft = lathe({
    profile: pairs(`0.72 0.35, 0.62 ${tall}, 0 ${tall + (whole ? 0 : 0.25)}`),
    colour: stone,
    sides: 8,
    crease: 25,
  });
  const foot = box({ size: [1.8, 0.4, 1.8], colour: mix(stone, palette.Plum, 0.1), bevel: 0 });
  const capital = whole
    ? [place(box({ size: [1.7, 0.45, 1.7], colour: stone, bevel: 0 }), { at: [0, tall, 0] })]
    : [];
  const lean = whole ? 0 : (seed % 3) * 2 - 2;
  return {
    mesh: paintLight(merge(foot, place(shaft, { turn: [lean, seed * 40, 0] }), ...capital), { shade: 0.8 }),
    solid: box({ size: [1.5, Math.max(1.6, tall), 1.5], bevel: 0 }),
  };
}

/** A tall rough stone that somebody once put up; with a mark of gold on the side that looks to +z. */
export function standingStone(seed: number, tall: number, mark?: Colour): Thing {
  const colour = mix(palette.Stone, seed % 2 ? palette.Plum : palette.Sand, 0.14 + (seed % 3) * 0.06);
  const profile = pairs(`0.95 0, 1 ${tall * 0.3}, 0.82 ${tall * 0.75}, 0.5 ${tall}, 0 ${tall + 0.12}`);
  const rock = place(lathe({ profile, colour, sides: 6, crease: 28 }), {
    scale: [1, 1, 0.62],
    turn: [3 - (seed % 3) * 3, (seed % 5) * 4, 0],
  });
  const sign =
    mark &&
    place(lathe({ profile: pairs("0.34 0, 0.34 0.08, 0.2 0.1, 0 0.02"), colour: mark, sides: 6 }), {
      at: [0, tall * 0.62, 0.56],
      turn: [86, 0, 0],
    });
  return {
    mesh: paintLight(merge(rock, ...(sign ? [sign] : [])), { shade: 1 }),
    solid: box({ size: [1.7, tall, 1], bevel: 0 }),
  };
}

/** A heap of soft round lumps, flat below. */
export function cloud(
  seed: number,
  wide: number,
  colour: Colour = mix(palette.Snow, palette.Sky, 0.12),
): Mesh {
  const lumps = [0, 1, 2].map((i) => {
    const size = wide * (0.62 - i * 0.12);
    const shade = mix(colour, palette.Sky, i * 0.08);
    return place(
      blob({
        size: [size, size * 0.46, size * 0.7],
        colour: shade,
        detail: 1,
        lumps: 0.1,
        seed: seed + i,
        flat: 0.3,
      }),
      {
        at: [
          (i === 0 ? 0 : i === 1 ? 0.36 : -0.34) * wide,
          -0.03 * i * wide,
          Math.sin(seed + i) * wide * 0.1,
        ],
      },
    );
  });
  return paintLight(merge(...lumps));
}
