import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, lathe } from "../kit/shapes";
import { basin, moor } from "../maps/camps";
import { iceTowers } from "../maps/landmarks";
import { makeTown, type TownSpec } from "../maps/make-town";
import { campfire } from "../maps/monuments";
import { circle, lane, towards, union } from "../maps/plan";
import { stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { bench, stall } from "../maps/things";
import type { Home, Trees } from "../maps/town";
import type { Recipe } from "../recipe";

/** Trodden from the fire to every door. */
const tracks = union(
  circle(0, 0, 5),
  lane(pairs("0 0, 4 -6, 9 -11, 11 -18"), 2.6),
  lane(pairs("0 0, 6 7, 14 13"), 2.8),
  lane(pairs("0 0, -6 7, -10.5 8"), 2.2),
  lane(pairs("0 0, -6 -2, -10.5 -5.4"), 2),
);

const snowTrees: Trees = {
  round: [],
  pine: triples(
    "-16 20 7, -20 16 6, -13 24 6.4, 22 4 6.4, 25 8 7.2, 21 -12 6.2, 26 -9 7, -22 -8 6.6, -25 -12 7.4, -18 -17 6, 12 -22 6.6, -8 -26 6.8, 4 27 7, -2 30 6.2, 30 22 7.4",
  ),
};

const snowHomes: readonly Home[] = [
  {
    seed: 4,
    at: [-14, 9.5],
    looks: [-3, 5],
    wide: 6.6,
    deep: 5.6,
    roof: mix(palette.Snow, palette.Sky, 0.18),
    wall: mix(palette.Bark, palette.Apricot, 0.25),
    beams: palette.Bark,
    door: palette.Brick,
  },
  {
    seed: 7,
    at: [-13.6, -7],
    looks: [-3, -2],
    wide: 6,
    deep: 5.2,
    roof: mix(palette.Snow, palette.Sky, 0.1),
    wall: mix(palette.Bark, palette.Sand, 0.3),
    door: palette.Water,
    gable: false,
  },
];

const snowCap = (wide: number): Mesh =>
  place(blob({ size: [wide, wide * 0.5, wide], colour: palette.Snow, detail: 1, flat: 0.2 }), {});

const snowCamp: TownSpec = {
  id: 32,
  height: basin(tracks, 21, 17),
  patches: [
    { shape: circle(-24, -2, 14), colour: mix(palette.Snow, palette.Sky, 0.16) },
    { shape: circle(1.5, 21, 7.5), colour: mix(palette.Snow, palette.Sky, 0.34) },
    { shape: tracks, colour: mix(palette.Snow, palette.Sand, 0.4), play: 0.2 },
  ],
  paved: tracks,
  accent: palette.Brick,
  base: mix(palette.Snow, palette.Sky, 0.05),
  hills: mix(palette.Snow, palette.Sky, 0.28),
  homes: snowHomes,
  trees: snowTrees,
  lamps: pairs("3 -8, 8.4 4, -8.6 5"),
  woods: 22,
  edge: 40,
  furnish(builder, glow) {
    moor(builder, glow, palette.Brick);
    builder.stand(campfire(glow), [0, 0], { scale: 1.4 });
    for (const spot of pairs("3.4 1, -3 2, -1.6 -3.2"))
      builder.stand(bench(), spot, { turn: towards(spot, [0, 0]) });
    builder.stand(iceTowers(glow), [1.5, 21]);
    // A snowman with a carrot nose and somebody's scarf.
    const man = merge(
      place(blob({ size: [1.5, 1.4, 1.5], colour: palette.Snow, detail: 1 }), { at: [0, 0.55, 0] }),
      place(blob({ size: [1.06, 1, 1.06], colour: palette.Snow, detail: 1 }), { at: [0, 1.5, 0] }),
      place(blob({ size: [0.76, 0.74, 0.76], colour: palette.Snow, detail: 1 }), { at: [0, 2.24, 0] }),
      place(
        lathe({
          profile: [
            [0.08, 0],
            [0, 0.42],
          ],
          colour: palette.Apricot,
          sides: 5,
        }),
        { at: [0, 2.24, 0.34], turn: [90, 0, 0] },
      ),
      place(
        lathe({
          profile: [
            [0.5, 0],
            [0.52, 0.16],
            [0.5, 0.2],
          ],
          colour: palette.Brick,
          sides: 9,
        }),
        { at: [0, 1.86, 0] },
      ),
      place(
        lathe({
          profile: [
            [0.5, 0],
            [0.5, 0.05],
            [0.3, 0.06],
            [0.3, 0.5],
            [0, 0.5],
          ],
          colour: palette.Ink,
          sides: 9,
          crease: 30,
        }),
        { at: [0, 2.52, 0] },
      ),
      ...[-0.13, 0.13].map((x) =>
        place(blob({ size: [0.08, 0.1, 0.06], colour: palette.Ink, detail: 0 }), { at: [x, 2.36, 0.34] }),
      ),
    );
    builder.stand(
      { mesh: paintLight(man, { shade: 0.4 }), solid: box({ size: [1.3, 3, 1.3], bevel: 0 }) },
      [9.4, -3.6],
      { turn: towards([9.4, -3.6], [0, -12]) },
    );
    builder.stand(
      stall([palette.Brick, palette.Snow], [palette.Sky, palette.Snow, palette.Sky]),
      [-8.6, 10.6],
      { turn: towards([-8.6, 10.6], [0, 0]) },
    );
    for (const [i, spot] of pairs("14 -8, -18 2, 18 -2, -6 18, 7 -18, -11 -14").entries())
      builder.stand(
        {
          mesh: merge(stone(i, 1.4).mesh, place(snowCap(1.2), { at: [0, 0.42, 0] })),
          solid: box({ size: [1.1, 1, 1.1], bevel: 0 }),
        },
        spot,
      );
  },
};

export const recipe: Recipe = {
  name: "camp32",
  async make(out) {
    out.write("assets/maps/camp32.glb", await (await makeTown(snowCamp)).write());
  },
};
