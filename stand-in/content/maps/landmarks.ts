// What people travel to the camps for: bones of something huge in the diggings, towers of ice in the snow.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import type { Thing } from "./builder";
import { pairs } from "./points";
import { lightOf } from "./things";

/** A creature of long ago, half out of the ground: skull towards +x, twelve metres of it. */
export function fossil(): Thing {
  const bone = mix(palette.Cream, palette.Sand, 0.25);
  const back = (x: number) => 2 - ((x - 0.5) / 5.4) ** 2 * 1.6;
  const ribs: Mesh[] = [];
  for (let i = 0; i < 7; i++) {
    const x = -2.8 + i * 0.95;
    const wide = 1.5 - Math.abs(i - 3) * 0.17;
    for (const side of [1, -1])
      ribs.push(
        tube({
          path: [
            [x, back(x), 0],
            [x - 0.1, back(x) - 0.1, side * wide * 0.7],
            [x + 0.05, back(x) * 0.5, side * wide],
            [x + 0.3, -0.2, side * wide * 0.72],
          ],
          radius: [0.1, 0.13, 0.11, 0.07],
          colour: bone,
          sides: 5,
          round: false,
        }),
      );
  }
  const spine = Array.from({ length: 15 }, (_, i) => {
    const x = -5.6 + i * 0.66;
    const size = 0.2 + Math.min(i, 8) * 0.028;
    return place(blob({ size: [size * 1.5, size * 1.7, size * 1.5], colour: bone, detail: 0, seed: i }), {
      at: [x, Math.max(0.05, back(x)), 0],
    });
  });
  const skull = merge(
    place(blob({ size: [2, 1.3, 1.5], colour: bone, detail: 1 }), { at: [5.2, 1.15, 0], turn: [0, 0, -14] }),
    place(box({ size: [1.7, 0.5, 0.9], colour: bone, bevel: 0.12, taper: [0.9, 0.8] }), {
      at: [6.3, 0.5, 0],
    }),
    place(box({ size: [1.9, 0.24, 0.8], colour: mix(bone, palette.Bark, 0.12), bevel: 0.08 }), {
      at: [6.1, 0, 0],
      turn: [0, 0, 7],
    }),
    ...[1, -1].map((side) =>
      place(blob({ size: [0.46, 0.46, 0.2], colour: mix(palette.Plum, palette.Ink, 0.4), detail: 1 }), {
        at: [5.7, 1.28, side * 0.66],
        turn: [0, side * -18, 0],
      }),
    ),
    ...[0, 1, 2, 3].flatMap((i) =>
      [1, -1].map((side) =>
        place(lathe({ profile: pairs("0.08 0, 0 -0.3"), colour: palette.Snow, sides: 4 }), {
          at: [6.1 + i * 0.28, 0.56, side * 0.4],
        }),
      ),
    ),
  );
  // Pegs with flags keep the curious off.
  const pegs = pairs("-6 2.2, -2 2.8, 2.4 2.8, 7.6 2, -6 -2.2, -2 -2.8, 2.4 -2.8, 7.6 -2").map(([x, z], i) =>
    place(
      merge(
        box({ size: [0.08, 0.9, 0.08], colour: palette.Bark, bevel: 0 }),
        place(
          slab({
            outline: pairs("0 0, 0.4 0.13, 0 0.26"),
            depth: 0.03,
            colour: i % 2 ? palette.Brick : palette.Honey,
          }),
          { at: [0, 0.6, 0] },
        ),
      ),
      { at: [x, 0, z], turn: [0, i * 50, 0] },
    ),
  );
  return {
    mesh: paintLight(merge(...ribs, ...spine, skull, ...pegs), { shade: 0.7 }),
    solid: merge(
      place(box({ size: [7.4, 2.4, 2.8], bevel: 0 }), { at: [-0.6, 0, 0] }),
      place(box({ size: [3.4, 2.4, 1.6], bevel: 0 }), { at: [5.6, 0, 0] }),
    ),
  };
}

/** A cold light that adds itself to whatever wears it: hardly seen by day. */
const frost: GlbMaterial = {
  name: "Frost",
  alpha: "BLEND",
  extras: { shader: "Particle Additive", tint: [0.05, 0.1, 0.15, 0.5] },
};

/** The same a little larger, to lie over it. */
const swollen = (mesh: Mesh, by: number): Mesh => ({
  ...mesh,
  positions: mesh.positions.map((value, i) => value + mesh.normals[i] * by),
});

/** Crystals of ice as high as a house, with a light inside. */
export function iceTowers(glow: GlbMaterial): Thing {
  const next = seededRandom(32);
  const places: readonly Vec3[] = [
    [0, 5.6, 0],
    [1.1, 4, 0.4],
    [-1, 4.4, 0.3],
    [0.5, 3, -1],
    [-0.6, 2.4, 1.2],
    [1.9, 2.2, -0.4],
    [-2, 2.6, -0.5],
    [0.8, 1.6, 1.5],
  ];
  const towers = places.map(([x, tall, z], i) =>
    place(
      lathe({
        profile: [
          [0.34 + tall * 0.07, 0],
          [0.42 + tall * 0.08, tall * 0.7],
          [0, tall],
        ],
        colour: mix(palette.Sky, i % 3 ? palette.Snow : palette.Water, 0.2 + next() * 0.25),
        sides: 5,
        crease: 20,
      }),
      { at: [x, -0.3, z], turn: [z * 9, next() * 360, x * -9] },
    ),
  );
  return {
    mesh: paintLight(merge(...towers), { shade: 1 }),
    parts: [
      [lightOf([0, 1.6, 0], 3.4, 6), glow],
      [swollen(merge(...towers), 0.06), frost],
    ],
    solid: lathe({ profile: pairs("2.3 -0.5, 2.3 4, 0 4"), sides: 8 }),
  };
}
