// What miners work with: rails and a cart, heaps of ore, timber that holds up a roof, scaffolds.
import { seededRandom } from "../../../src/core/random";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe } from "../kit/shapes";
import { type MapBuilder, type Thing, withoutSide } from "./builder";
import type { Spot } from "./plan";
import { stone } from "./plants";
import { pairs, triples } from "./points";

const iron = mix(palette.Ink, palette.Stone, 0.35);
const timber = mix(palette.Bark, palette.Sand, 0.2);

const beam = (size: Vec3, at: Vec3, turn: Vec3 = [0, 0, 0], colour: Colour = timber): Mesh =>
  place(box({ size, colour, bevel: 0 }), { at, turn });

/** A stone full of crystals. */
export function ore(seed: number, of: Colour, rock: Colour = palette.Stone): Thing {
  const next = seededRandom(seed);
  const crystals = Array.from({ length: 5 }, () =>
    place(
      lathe({
        profile: [
          [0.16, 0],
          [0.2, 0.4],
          [0, 0.9 + next() * 0.5],
        ],
        colour: of,
        sides: 5,
        crease: 20,
      }),
      {
        at: [(next() - 0.5) * 0.9, 0, (next() - 0.5) * 0.7],
        turn: [(next() - 0.5) * 50, next() * 360, (next() - 0.5) * 50],
      },
    ),
  );
  return {
    mesh: paintLight(merge(stone(seed, 1.5, rock).mesh, ...crystals), { shade: 0.4 }),
    solid: box({ size: [1.3, 1.4, 1.2], bevel: 0 }),
  };
}

/** Level rails on the plan's x, from one end to the other. */
export function rails(builder: MapBuilder, from: number, to: number, z: number): void {
  const [, ground] = builder.at([(from + to) / 2, z]);
  const sleeper = withoutSide(beam([0.34, 0.1, 1.6], [0, 0, 0], undefined, palette.Bark), [0, -1, 0]);
  const sleepers = Array.from({ length: Math.floor((to - from) / 1.25) + 1 }, (_, i) =>
    place(sleeper, { at: [from + i * 1.25, ground - 0.02, -z] }),
  );
  const irons = [-0.5, 0.5].map((side) =>
    beam([to - from + 1, 0.1, 0.1], [(from + to) / 2, ground + 0.08, side - z], undefined, iron),
  );
  builder.add(merge(...sleepers, ...irons), { name: "Stones" });
}

/** On four wheels, with what it carries in two colours. */
export function cart([first, second]: readonly [Colour, Colour]): Thing {
  const mesh = merge(
    place(box({ size: [1.7, 0.9, 1.1], colour: iron, bevel: 0.06, taper: [1.15, 1.15] }), {
      at: [0, 0.4, 0],
    }),
    ...pairs("-0.5 0.5, 0.5 0.5, -0.5 -0.5, 0.5 -0.5").map(([x, z]) =>
      place(lathe({ profile: pairs("0.26 -0.06, 0.26 0.06, 0 0.06"), colour: palette.Ink, sides: 8 }), {
        at: [x, 0.34, z],
        turn: [90, 0, 0],
      }),
    ),
    ...triples("-0.4 1.4 0.1, 0.1 1.5 -0.2, 0.5 1.36 0.2, 0 1.4 0.3").map((at, i) =>
      place(blob({ size: [0.6, 0.5, 0.5], colour: i % 2 ? first : second, detail: 0, seed: i }), { at }),
    ),
  );
  return { mesh: paintLight(mesh), solid: box({ size: [1.9, 1.8, 1.3], bevel: 0 }) };
}

/** Two props under a beam, across a way that runs along z; they may hold a lamp. */
export function pitProps(wide: number, tall: number): Thing {
  const half = wide / 2;
  const mesh = merge(
    ...[-1, 1].flatMap((side) => [
      beam([0.4, tall, 0.4], [side * half, -0.2, 0], [0, 0, side * 3]),
      beam([0.22, 1.5, 0.22], [side * (half - 0.1), tall - 1.3, 0], [0, 0, side * 42]),
    ]),
    beam([wide + 1.3, 0.42, 0.46], [0, tall - 0.25, 0]),
  );
  const solid = merge(...[-1, 1].map((side) => beam([0.5, 3, 0.5], [side * half, 0, 0])));
  return { mesh: paintLight(mesh, { shade: 0.6 }), solid };
}

/** Two floors of boards on poles, with a ladder at the front (+z). */
export function scaffold(floors = 2): Thing {
  const tall = floors * 1.9;
  const parts: Mesh[] = [];
  for (const [x, z] of pairs("-1.5 -0.6, 1.5 -0.6, -1.5 0.6, 1.5 0.6"))
    parts.push(beam([0.14, tall + 0.7, 0.14], [x, -0.1, z]));
  for (let i = 1; i <= floors; i++)
    parts.push(
      beam([3.5, 0.1, 1.5], [0, i * 1.9 - 0.1, 0], undefined, mix(timber, palette.Sand, 0.4)),
      beam([3.2, 0.1, 0.1], [0, i * 1.9 - 1, -0.64], [0, 0, i % 2 ? 28 : -28]),
    );
  for (const x of [-0.9, -0.4]) parts.push(beam([0.08, tall + 0.4, 0.08], [x, 0, 1.15], [-10, 0, 0]));
  for (let i = 1; i < tall * 2.4; i++)
    parts.push(beam([0.5, 0.06, 0.06], [-0.65, i * 0.42, 1.15 - i * 0.074]));
  return { mesh: paintLight(merge(...parts), { shade: 0.5 }), solid: box({ size: [3.3, 3, 1.7], bevel: 0 }) };
}

export const ores: readonly Colour[] = [palette.Sky, palette.Apricot, palette.Rose, palette.Honey];

/** Ore of every colour, a piece on each spot. */
export function strewOre(builder: MapBuilder, spots: readonly Spot[], rock?: Colour): void {
  for (const [i, spot] of spots.entries()) builder.stand(ore(i + 2, ores[i % 4], rock), spot);
}
