// Snow Camp: huts, a fire and towers of ice.
import { type Mesh, merge, paint, paintLight, place, withNormals } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, lathe, tube } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { basin, moor } from "../maps/camps";
import { iceTowers } from "../maps/landmarks";
import { makeTown, type TownSpec } from "../maps/make-town";
import { campfire } from "../maps/monuments";
import { circle, lane, smooth, towards, union } from "../maps/plan";
import { pine, stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { bench, stall } from "../maps/things";
import type { Home } from "../maps/town";
import { footprints } from "../maps/tracks";
import type { Recipe } from "../recipe";

/** Trodden from the fire to every door. */
const tracks = union(
  circle(0, 0, 5),
  lane(pairs("0 0, 4 -6, 9 -11, 11 -18"), 2.6),
  lane(pairs("0 0, 6 7, 14 13"), 2.8),
  lane(pairs("0 0, -6 7, -10.5 8"), 2.2),
  lane(pairs("0 0, -6 -2, -10.5 -5.4"), 2),
);

/** The last row stands beyond the camp, against the white of the hills. */
const firs = triples(
  "-16 20 7, -13 24 6.4, 22 4 6.4, 21 -12 6.2, -22 -8 6.6, -25 -12 7.4, -18 -17 6, 4 27 7, -2 30 6.2, -27 34 8, -21 38 9, -12 41 8.4, -5 45 9.2, 7 42 8, 13 46 9.4, 21 40 8.6, 38 30 9, -38 24 8.8",
);

/** A fir with snow on whatever looks at the sky. */
function fir(seed: number, tall: number): Thing {
  const tree = pine(seed, tall, mix(palette.Pine, palette.Water, 0.12));
  const mesh = paint(tree.mesh, (at, normal, now) =>
    mix(now, palette.Snow, smooth(0.26, 0.42, normal[1]) * smooth(0.1, 0.3, at[1] / tall) * 0.92),
  );
  return { ...tree, mesh };
}

const drift = mix(palette.Snow, palette.Sky, 0.1);
const trodden = mix(mix(palette.Snow, palette.Sky, 0.35), palette.Plum, 0.14);

/** What the wind has left: soft low backs side by side, bent like a sickle, that run out into the snow round them. */
const windDrift = (half: number): Mesh =>
  merge(
    ...triples("0 0 1, 0.62 0.2 0.66, -0.6 0.24 0.58").map(([x, z, size], i) => {
      const back = blob({
        size: [half * 1.5 * size, 0.95 * size, half * 0.9 * size],
        detail: 1,
        lumps: 0.05,
        seed: i,
      });
      return place(
        withNormals(
          paint(back, () => drift),
          180,
        ),
        { at: [x * half, -0.12, z * half], turn: [0, x * -40, 0] },
      );
    }),
  );

/** A boulder that the snow has half buried: it lies on its top and against its foot. */
const snowyStone = (seed: number): Mesh =>
  merge(
    stone(seed, 1.4).mesh,
    place(snowCap(1.2), { at: [0, 0.42, 0] }),
    place(withNormals(blob({ size: [2.5, 0.76, 2.2], colour: drift, detail: 1, lumps: 0.06, seed }), 180), {
      at: [0, -0.1, 0],
      turn: [0, seed * 70, 0],
    }),
  );

/** Snow that the wind has left along a hut's back and sides, as places in the hut's own measure. */
function drifts({ wide, deep }: Home): Mesh {
  const heaps = [
    [-0.5, 0.3, 2.2, 1.5],
    [0.52, -0.1, 2.6, 1.9],
    [0.47, 0.53, 1.9, 1.2],
    [0.2, -0.52, 3, 1.8],
    [-0.3, -0.54, 2.6, 1.6],
  ] as const;
  return paintLight(
    merge(
      ...heaps.map(([x, z, size, tall], i) =>
        place(
          blob({ size: [size, tall, size * 0.9], colour: drift, detail: 0, lumps: 0.1, seed: i, flat: 0.3 }),
          {
            at: [x * wide, 0, z * deep],
          },
        ),
      ),
    ),
    { shade: 0.3 },
  );
}

/** Logs for the winter, under a cap of snow. */
function woodpile(): Thing {
  const logs = [0, 1, 2, 3, 4, 5, 6, 7, 8].map((i) => {
    const row = i < 4 ? 0 : i < 7 ? 1 : 2;
    const x = (i - [0, 4, 7][row]) * 0.42 + row * 0.21 - 0.63;
    return place(
      lathe({
        profile: pairs("0.21 0, 0.21 1.1, 0 1.1"),
        colour: i % 2 ? palette.Bark : palette.Sand,
        sides: 6,
        crease: 30,
      }),
      {
        at: [x, 0.2 + row * 0.36, -0.55],
        turn: [90, 0, 0],
      },
    );
  });
  const cap = place(blob({ size: [1.1, 0.34, 1.2], colour: palette.Snow, detail: 1, flat: 0.2 }), {
    at: [0, 1.14, 0],
  });
  return {
    mesh: paintLight(merge(...logs, cap), { shade: 0.3 }),
    solid: box({ size: [1.8, 1.2, 1.2], bevel: 0 }),
  };
}

/** Two bent runners under a few boards, with a parcel on them. */
function sledge(): Thing {
  const runners = [-0.42, 0.42].map((x) =>
    tube({
      path: triples(`${x} 0.08 -1.1, ${x} 0.06 0.8, ${x} 0.24 1.2, ${x} 0.55 1.3`),
      radius: 0.06,
      colour: palette.Brick,
      sides: 4,
      round: false,
    }),
  );
  const boards = [-0.9, -0.55, -0.2, 0.15, 0.5].map((z) =>
    place(box({ size: [1.1, 0.07, 0.28], colour: mix(palette.Bark, palette.Sand, 0.4), bevel: 0 }), {
      at: [0, 0.36, z],
    }),
  );
  const legs = pairs("-0.42 -0.8, 0.42 -0.8, -0.42 0.4, 0.42 0.4").map(([x, z]) =>
    place(box({ size: [0.08, 0.34, 0.08], colour: palette.Brick, bevel: 0 }), { at: [x, 0.06, z] }),
  );
  const parcel = merge(
    place(box({ size: [0.8, 0.55, 0.7], colour: palette.Honey, bevel: 0 }), { at: [0, 0.43, -0.5] }),
    place(box({ size: [0.14, 0.57, 0.72], colour: palette.Brick, bevel: 0 }), { at: [0, 0.43, -0.5] }),
  );
  return {
    mesh: paintLight(merge(...runners, ...boards, ...legs, parcel), { shade: 0.3 }),
    solid: box({ size: [1.1, 1.2, 2.2], bevel: 0 }),
  };
}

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
  height: basin(union(tracks, circle(1.5, 21, 5)), 21, 17),
  patches: [
    { shape: circle(-24, -2, 14), colour: mix(palette.Snow, palette.Sky, 0.16) },
    { shape: circle(1.5, 21, 7.5), colour: mix(palette.Snow, palette.Sky, 0.34) },
    { shape: tracks, colour: mix(palette.Snow, palette.Sand, 0.4), play: 0.2 },
  ],
  paved: tracks,
  accent: palette.Brick,
  base: mix(palette.Snow, palette.Sky, 0.05),
  hills: mix(palette.Snow, palette.Sky, 0.5),
  homes: snowHomes,
  shades: firs.slice(0, 10).map(([x, z, tall]) => circle(x - 0.6, z + 0.5, tall * 0.33)),
  lamps: pairs("3 -8, 8.4 4, -8.6 5"),
  woods: 20,
  edge: 40,
  furnish(builder, glow) {
    moor(builder, glow, palette.Brick);
    builder.stand(campfire(glow), [0, 0], { scale: 1.4 });
    for (const spot of pairs("3.4 1, -3 2, -1.6 -3.2"))
      builder.stand(bench(), spot, { turn: towards(spot, [0, 0]) });
    builder.stand(iceTowers(glow), [1.5, 21]);
    for (const [i, [x, z, tall]] of firs.entries()) builder.stand(fir(i + 3, tall), [x, z], { up: -0.1 });
    for (const home of snowHomes)
      builder.stand({ mesh: drifts(home) }, home.at, { turn: towards(home.at, home.looks), up: -0.1 });
    builder.stand(woodpile(), [-9.6, -9.6], { turn: 64 });
    builder.stand(sledge(), [5.6, -12.6], { turn: 36 });
    // Whoever came before has left his prints, and the wind its drifts.
    builder.add(
      footprints(pairs("11 -17, 9 -11, 4 -6, 1.4 -3.4"), (spot) => builder.at(spot, 0.03), trodden),
    );
    for (const [i, spot] of pairs(
      "6.4 -16, 13.4 -13, 2.4 -10.6, 10.6 -6.4, -4.6 -7, 14.6 3, -4 12",
    ).entries()) {
      builder.stand({ mesh: windDrift(1.7 + (i % 3) * 0.5) }, spot, { turn: 30 + i * 17 });
    }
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
          mesh: snowyStone(i),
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
