// Light Park: a round pool for wishes and for fishing, with a beach, a quay and trees in blossom.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box, lathe } from "../kit/shapes";
import { type MapBuilder, noCollision } from "../maps/builder";
import { fireflies, lights } from "../maps/festoons";
import { flowerBed } from "../maps/furniture";
import { makeMiddle } from "../maps/landscape";
import { makeTown } from "../maps/make-town";
import { card, water } from "../maps/materials";
import { blend, circle, lane, rolling, type Shape, type Spot, smooth, towards, union } from "../maps/plan";
import { bud, bush, stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { edgeOfDeep, pondSurface } from "../maps/shores";
import { layStreets } from "../maps/splat";
import { bench, lantern, lightOf } from "../maps/things";
import { growWoods, type Trees } from "../maps/town";
import { reeds } from "../missions/outdoors";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

const pool: Spot = [0, 20];
const radius = 16;
const surface = 46;
/** Round the pool one stands in the water to the knees. Farther in it is deep enough for fish, and nobody gets there. */
const shelf = { depth: 0.25, wide: 1.4 };
const bed = 44.8;
const ways = union(
  lane(pairs("-54 0, -40 0, -30 2, -20 -2, -6 -3, 8 -4, 20 0"), 4),
  lane(pairs("20 0, 27 8, 28 22, 24 34"), 3),
  lane(pairs("-20 -1, -25 10, -24 26, -14 38, 2 41, 16 39, 24 33"), 3),
  circle(0, -4, 6),
);

/** How much of the beach in the south there is in a direction, given as its cosine from the north. */
const beachAt = (north: number): number => smooth(0.15, -0.75, north);
/** Metres from the pool's middle to where the ground begins to rise. */
const footAt = (north: number): number => blend(radius - 0.4, radius - 7.3, beachAt(north));

/** Towards the south the pool has a beach of ten degrees, towards the north a quay above deep water. */
function height(x: number, z: number): number {
  const [dx, dz] = [x - pool[0], z - pool[1]];
  const away = Math.hypot(dx, dz);
  const north = dz / (away || 1);
  const outer = Math.hypot(x, z);
  const wavy = smooth(3, 12, away - radius);
  // The way to the nearest path takes long to find.
  const flat = wavy === 0 ? 0 : smooth(0.5, 8, ways(x, z));
  const land =
    townGround +
    rolling(x, z, 16) * 0.35 * flat * wavy +
    smooth(48, 112, outer) * (11 + rolling(x, z, 6) * 7);
  // On the beach the ground falls from the land to the shelf over 13 m, elsewhere over one.
  const shore = blend(2.8, 13, beachAt(north));
  const foot = footAt(north);
  const bottom = blend(bed, surface - shelf.depth, smooth(-shelf.wide - 1, -shelf.wide, away - foot));
  return blend(bottom, land, Math.min(1, Math.max(0, (away - foot) / shore)));
}

/** Keeps waders on the shelf and everybody on the quay. */
function edgeOfShelf(pieces = 36): Mesh {
  const line = Array.from({ length: pieces + 1 }, (_, i): Vec3 => {
    const angle = (i / pieces) * Math.PI * 2;
    const north = Math.cos(angle);
    const away = footAt(north) - shelf.wide;
    const top = townGround + blend(2.4, 0.2, beachAt(north));
    return [pool[0] + Math.sin(angle) * away, pool[1] + north * away, top];
  });
  return edgeOfDeep(line, bed);
}

/** Metres from the pool's middle to where the ground rises out of the water, by radians from the north. */
function bankAt(angle: number): number {
  const at = (away: number) => height(pool[0] + Math.sin(angle) * away, pool[1] + Math.cos(angle) * away);
  let away = 5;
  while (at(away) < surface) away += 0.1;
  return away;
}

/** Wet sand: what lies between the water and a wavy line round it. */
const wet: Shape = (x, z) => {
  const angle = Math.atan2(x - pool[0], z - pool[1]);
  const away = Math.hypot(x - pool[0], z - pool[1]);
  return away - bankAt(angle) - 0.9 - Math.sin(angle * 7) * 0.3;
};

/** Leaves of a lily on the water, some with a flower. */
function lilies(): Mesh {
  const next = seededRandom(54);
  const pads: Mesh[] = [];
  for (const [degrees, inside] of pairs(
    "-62 1.6, -55 2.6, 64 1.5, 72 2.6, 120 3, 128 2, -118 3, -126 2.1, 20 2.2, -24 2",
  )) {
    const angle = (degrees * Math.PI) / 180;
    for (let i = 0; i < 4; i++) {
      const away = bankAt(angle) - inside - next() * 1.2;
      const turned = angle + (next() - 0.5) * 0.16;
      const at: Vec3 = [
        pool[0] + Math.sin(turned) * away,
        surface + 0.03,
        -pool[1] - Math.cos(turned) * away,
      ];
      const size = 0.3 + next() * 0.22;
      const colour = mix(palette.Moss, palette.Leaf, next() * 0.6);
      pads.push(place(lathe({ profile: [[size, 0], [0, 0.02]], colour, sides: 7 }), { at })); // biome-ignore format: a profile
      if (i === 0)
        pads.push(
          place(bud([0.34, 0.26, 0.34], i % 2 ? palette.Snow : palette.Rose), {
            at: [at[0], at[1] + 0.12, at[2]],
          }),
        );
    }
  }
  return merge(...pads);
}

const trees: Trees = {
  round: triples("-31 -14 5.8, 33 -10 5.6, 34 12 6, -34 14 5.8, 30 40 6, -28 38 5.6, 12 -24 5.6, -8 -25 6"),
  pine: triples("37 -16 6.6, -38 -18 6.4, 38 30 6.8, -36 30 6.4, 4 52 6"),
  bright: [
    [
      mix(palette.Rose, palette.Snow, 0.15),
      triples("-19 -9 5.4, 12 -11 5.6, 21 -8 5, 31 20 5.2, -29 20 5.4, -18 44 5.4, 8 46 5.6, 22 42 5"),
    ],
    [palette.Snow, triples("-12 -14 5, 24 -16 5.2")],
  ],
};

/** A paper lotus with a light, drifting on the pool. */
function floating(builder: MapBuilder, glow: GlbMaterial): void {
  const flower = (of: readonly [number, number, number]): Mesh =>
    merge(
      lathe({
        profile: [
          [0.3, 0],
          [0.42, 0.08],
          [0, 0.09],
        ],
        colour: palette.Moss,
        sides: 8,
      }),
      ...Array.from({ length: 6 }, (_, i) =>
        place(bud([0.17, 0.34, 0.08], of), {
          at: [Math.sin((i / 6) * 6.283) * 0.24, 0.2, Math.cos((i / 6) * 6.283) * 0.24],
          turn: [24, (i / 6) * 360, 0],
        }),
      ),
      place(
        lathe({
          profile: [
            [0.05, 0.08],
            [0.05, 0.4],
            [0, 0.44],
          ],
          colour: palette.Cream,
          sides: 5,
        }),
        {},
      ),
    );
  triples("-4 24 0, 5 26 1, 1 19 2, -7 17 3, 8 18 4, -2 30 5, 10 25 6, -10 24 7").forEach(([x, z, i]) => {
    const name = `Lotus${i + 1}`;
    const colour = [palette.Rose, palette.Honey, palette.Snow][i % 3] ?? palette.Rose;
    const mesh = [
      [flower(colour), { name: "Painted" }],
      [
        merge(card([0, 0.45, 0], [0.8, 0, 0], [0, 0.8, 0]), card([0, 0.03, 0], [1.3, 0, 0], [0, 0, -1.3])),
        glow,
      ],
    ] as const;
    builder.nodes.push({
      name,
      at: [x, surface, -z],
      mesh,
      extras: { defaultClip: "drift" },
      children: [noCollision(name)],
    });
    const steps = [0, 1, 2, 3, 4, 5, 6];
    builder.loop(name, "drift", {
      path: "translation",
      times: steps.map((k) => k * (2.6 + (i % 3) * 0.4)),
      values: steps.flatMap((k) => {
        const a = (k / 6) * Math.PI * 2;
        return [x + Math.sin(a) * 0.5, surface + Math.sin(a * 2) * 0.03, -z + Math.cos(a) * 0.5];
      }),
    });
  });
}

export const recipe: Recipe = {
  name: "town54",
  async make(out) {
    const beach = circle(...pool, radius + 5.5);
    const town = await makeTown({
      id: 54,
      height,
      patches: [{ shape: union(ways, beach), colour: palette.Sand }],
      paved: union(ways, beach),
      accent: palette.Sky,
      trees,
      lamps: pairs("-34 3.6, -22 -5, -9 -6.6, 9.6 -7.2, 21.4 3.4, 30 16, -21.4 15, -20 31, 20.6 37.4"),
      roads: [pairs("-54 0, -70 4, -92 -2, -114 5")],
      roadColour: mix(palette.Sand, palette.Stone, 0.3),
      flowers: [palette.Sky, palette.Snow, palette.Rose],
      tufts: 130,
      middle: pool,
      shades: [wet],
      triangles: 2600,
      async ground(builder, land) {
        const streets = {
          cobbled: circle(0, -4, 6),
          paths: union(ways, beach),
          clover: union(circle(-30, -22, 14), circle(32, 2, 13)),
        };
        await layStreets(builder, land, streets, makeMiddle(land, true));
        growWoods(builder, land, 26, 54);
      },
      furnish(builder, glow) {
        const [x, z] = pool;
        builder.nodes.push({
          name: "Pool",
          at: [x, surface, -z],
          mesh: pondSurface(bankAt, 36),
          material: water,
        });
        builder.block(edgeOfShelf());
        floating(builder, glow);
        builder.add(lilies());
        for (let i = 0; i < 15; i++) {
          // In groups, and none where one fishes from the quay or wades in.
          const angle = ([-70, 66, 104, -108, 42][i % 5] * Math.PI) / 180 + (Math.floor(i / 5) - 1) * 0.09;
          const away = bankAt(angle) - 0.1 - (i % 3) * 0.35;
          builder.stand(reeds(), [x + Math.sin(angle) * away, z + Math.cos(angle) * away], { turn: i * 70 });
        }
        // The best seat is at the foot of the beach, with its back to the path.
        builder.stand(bench(mix(palette.Sky, palette.Stone, 0.4)), [-13.4, 1.6], {
          turn: towards([-13.4, 1.6], pool),
        });
        // The quay: planks on posts over deep water.
        const wood = mix(palette.Bark, palette.Sand, 0.4);
        const deck: Mesh[] = [];
        for (let i = 0; i < 12; i++)
          deck.push(
            place(
              box({ size: [0.94, 0.16, 4.2], colour: mix(wood, palette.Plum, (i % 3) * 0.05), bevel: 0 }),
              { at: [(i - 5.5) * 1, 0, 0] },
            ),
          );
        const quay = merge(
          ...deck,
          ...pairs("-5.6 -1.9, -2 -1.9, 2 -1.9, 5.6 -1.9").map(([px, pz]) =>
            place(box({ size: [0.3, 3.6, 0.3], colour: palette.Bark, bevel: 0 }), { at: [px, -2.8, -pz] }),
          ),
        );
        const at = [0, townGround - 0.06, -(z + radius + 0.2)] as const;
        builder.add(place(paintLight(quay), { at }));
        // Nobody wades under it, or he would come up through the planks.
        builder.block(place(box({ size: [12, 3.16, 4.2], bevel: 0 }), { at: [at[0], at[1] - 3, at[2]] }));
        builder.stand(lantern(glow, 2.6, 3), [-6.8, z + radius + 2.4], { turn: 0 });
        builder.stand(lantern(glow, 2.6, 3), [6.8, z + radius + 2.4], { turn: 180 });
        // Lights along the walk, and fireflies wherever no lamp stands.
        const poles = pairs("-17 -4.4, -8.4 -1.6, 8.4 -1.6, 17 -1.4");
        const pole = paintLight(box({ size: [0.14, 3.7, 0.14], colour: palette.Bark, bevel: 0 }), {
          shade: 0.4,
        });
        poles.forEach(([px, pz], i) => {
          builder.stand({ mesh: pole }, [px, pz]);
          const [nx, nz] = poles[i + 1] ?? [px, pz];
          if (i + 1 < poles.length) lights(builder, glow, [px, pz, 3.6], [nx, nz, 3.6], i === 1 ? 14 : 8);
        });
        // Whoever comes in from the west walks under two rows of them, between beds of flowers.
        for (const x of [-26.4, -19.6]) {
          const [south, north] = [x > -22 ? -6 : -3, x > -22 ? 2.6 : 5.4];
          for (const z of [south, north])
            builder.stand({ mesh: place(pole, { scale: [1.2, 1.32, 1.2] }) }, [x, z]);
          lights(builder, glow, [x, south, 4.8], [x, north, 4.8], 9);
        }
        for (const [i, spot] of pairs("-30.6 -2.6, -30 3.6, -23.4 -4.2, -16.4 -5").entries())
          builder.stand(flowerBed(i + 5, [palette.Rose, palette.Snow, palette.Sky]), spot, {
            turn: i * 9 - 8,
          });
        fireflies(builder, glow, pairs("-26 -12, 24 -14, 30 8, -27 24, 2 -20"));
        // A stone that remembers the first wish.
        const wish = merge(
          place(box({ size: [1.5, 0.5, 1.5], colour: palette.Stone, bevel: 0.08 }), {}),
          place(
            box({
              size: [0.9, 1.8, 0.4],
              colour: mix(palette.Stone, palette.Sky, 0.25),
              bevel: 0.14,
              taper: [0.8, 0.8],
            }),
            { at: [0, 0.5, 0] },
          ),
          place(bud([0.4, 0.4, 0.14], palette.Honey), { at: [0, 1.7, 0.2] }),
        );
        builder.stand(
          {
            mesh: paintLight(wish, { shade: 0.5 }),
            parts: [[lightOf([0, 1.7, 0.3], 0.9, 2.4), glow]],
            solid: box({ size: [1.4, 2.4, 1.2], bevel: 0 }),
          },
          [0, -5.2],
        );
        for (const spot of pairs("-5 -8, 5 -8.2, -24 18, 23.6 18.6, -6 42.6, 12 43"))
          builder.stand(bench(mix(palette.Sky, palette.Stone, 0.4)), spot, { turn: towards(spot, pool) });
        for (const [i, spot] of pairs("-16.6 5.6, 16 6.4, 19.4 29.6, -19 28, 14.6 33.6").entries())
          builder.stand(stone(i + 7, 0.9 + (i % 3) * 0.5), spot);
        for (const [i, spot] of pairs("-14 -4.6, 14.6 -1, 26 14, -28.6 8, 27 30").entries())
          builder.stand(bush(i + 2, 1.5, palette.Moss, palette.Sky), spot);
      },
    });
    out.write("assets/maps/town54.glb", await town.write());
  },
};
