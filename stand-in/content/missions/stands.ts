// For whoever comes to look at a match: benches in steps with animals on them, and a keep behind each team's core.
import { emptyMesh, type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, lathe } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { bud } from "../maps/plants";
import { pairs } from "../maps/points";
import { timber } from "./works";

const furs = [palette.Bark, palette.Cream, palette.Stone, palette.Apricot, palette.Plum, palette.Snow];
const clothes = [palette.Honey, palette.Rose, palette.Leaf, palette.Sky, palette.Water, palette.Apricot];

/** Two dark dots that lie on the face of a bud, which looks to +z. */
function eyesOn([wide, tall, deep]: Vec3): Mesh {
  const mesh = emptyMesh();
  for (const side of [-1, 1]) {
    const first = mesh.positions.length / 3;
    for (const [x, y] of pairs("0.28 0.12, 0.54 0.12, 0.4 0.4")) {
      const z = 1.06 - x - y;
      mesh.positions.push((side * x * wide) / 2, (y * tall) / 2, (z * deep) / 2);
      mesh.normals.push(0, 0, 1);
      mesh.colours.push(...palette.Ink);
    }
    const [a, b] = side > 0 ? [0, 1] : [1, 0];
    mesh.indices.push(first + a, first + b, first + 2);
  }
  return mesh;
}

const head: Vec3 = [0.56, 0.56, 0.5];

/** Three steps of benches that look to +z, half full. Some of those on them wear their team's colour. */
export function benches(seed: number, long: number, team?: Colour): Thing {
  const steps = [0, 1, 2];
  const parts: Mesh[] = steps.map((row) =>
    place(
      box({
        size: [long, 0.9 + row * 0.62, 1.15],
        colour: mix(timber, palette.Sand, 0.2 + row * 0.14),
        bevel: 0,
      }),
      {
        at: [0, -0.5, -row * 1.15],
      },
    ),
  );
  const seats = Math.floor(long / 1.05);
  for (const row of steps)
    for (let i = 0; i < seats; i++) {
      const chance = Math.abs(Math.sin(i * 37.7 + row * 11.3 + seed * 5.1) * 997) % 1;
      if (chance > 0.56) continue;
      const at = [(i + 0.5 - seats / 2) * 1.05 + chance * 0.3, 0.4 + row * 0.62, -row * 1.15] as const;
      const dress = team && chance < 0.3 ? team : clothes[(i + row * 2 + seed) % clothes.length];
      const size = 0.85 + chance * 0.5;
      parts.push(
        place(bud([0.62, 1.2 * size, 0.5], dress), { at: [at[0], at[1] + 0.36 * size, at[2]] }),
        place(merge(bud(head, furs[(i * 3 + row + seed) % furs.length]), eyesOn(head)), {
          at: [at[0], at[1] + 1.04 * size, at[2] + 0.05],
        }),
      );
    }
  return { mesh: paintLight(merge(...parts)) };
}

/** Two round towers with a wall and a closed gate between them, under a team's roofs; it looks to +z. */
export function keep(colour: Colour): Thing {
  const stone = mix(palette.Stone, palette.Cream, 0.2);
  const tower = (tall: number) =>
    merge(
      lathe({
        profile: pairs(`2.9 -2, 2.5 0, 2.3 ${tall}, 2.9 ${tall + 0.5}, 2.9 ${tall + 1.5}, 0 ${tall + 1.5}`),
        colour: stone,
        sides: 8,
        crease: 25,
      }),
      lathe({
        profile: pairs(`2.7 ${tall + 1.45}, 1.2 ${tall + 3.4}, 0 ${tall + 5.4}`),
        colour,
        sides: 8,
        crease: 25,
      }),
      ...[-0.5, 0.5].map((share) =>
        place(box({ size: [0.5, 1.3, 0.3], colour: palette.Night, bevel: 0 }), {
          at: [0, tall * (0.55 + share * 0.4), 2.34],
        }),
      ),
    );
  const merlons = [-3.6, -1.2, 1.2, 3.6].map((x) =>
    place(box({ size: [1.3, 0.9, 1.3], colour: stone, bevel: 0 }), { at: [x, 6, 0] }),
  );
  return {
    mesh: paintLight(
      merge(
        place(tower(7.4), { at: [-6.6, 0, 0] }),
        place(tower(8.6), { at: [6.6, 0, 0] }),
        place(box({ size: [11, 8, 1.6], colour: mix(stone, palette.Plum, 0.07), bevel: 0 }), {
          at: [0, -2, 0],
        }),
        ...merlons,
        place(box({ size: [3.6, 4.2, 0.3], colour: mix(timber, palette.Night, 0.25), bevel: 0 }), {
          at: [0, 0, 0.85],
        }),
        place(box({ size: [2, 3, 0.12], colour, bevel: 0, taper: [0.7, 1] }), {
          at: [0, 4.4, 0.9],
          turn: [180, 0, 0],
        }),
      ),
      { shade: 2 },
    ),
  };
}
