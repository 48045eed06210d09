// The small places of bosses: a camp under its lamp, a field of snow, a ring of columns and a ring of stones.
import type { GlbMaterial } from "../kit/glb";
import { paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, slab } from "../kit/shapes";
import type { MapBuilder } from "../maps/builder";
import { iceTowers } from "../maps/landmarks";
import type { Patch } from "../maps/landscape";
import { distance, water } from "../maps/materials";
import { banner, campfire, tent } from "../maps/monuments";
import { circle, lane, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { pondSurface } from "../maps/shores";
import { barrel, lantern, lightOf } from "../maps/things";
import { type Actor, placeActors } from "../missions/actors";
import { crack } from "../missions/cracks";
import { type FieldSpec, floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { cornersRound, type Lamp, nightWith } from "../missions/night";
import { boulder, cairn, shelf } from "../missions/outdoors";
import { cloud, column, flagstones, standingStone } from "../missions/ruins";
import { stoneWall } from "../missions/walls";
import type { Recipe } from "../recipe";
import { lampCamp } from "../scripts/siege-places";

const { lamp, king, tower } = lampCamp;
const campEdge = 46;
/** By the lamp. */
const camped = (x: number, z: number): Spot => [lamp[0] + x, lamp[1] + z];

async function furnishCamp(builder: MapBuilder, glow: GlbMaterial): Promise<void> {
  const tents: [Spot, Colour][] = [
    [camped(-10, -1), palette.Brick],
    [camped(9.5, -5), palette.Water],
  ];
  for (const [spot, colour] of tents)
    builder.stand(tent([palette.Cream, colour]), spot, { turn: towards(spot, lamp) });
  builder.stand(campfire(glow), camped(4.4, -2.6));
  for (const [i, spot] of [camped(-7, 3), camped(12.6, -1), camped(11.6, 0.2)].entries())
    builder.stand(barrel(i), spot);
  for (const side of [-1, 1]) {
    // So low that every race strikes over it, and not only the monsters.
    builder.stand(stoneWall(8, 0.7, 0.7), camped(side * 9, 8), { turn: side * -20 });
    builder.stand(lantern(glow), camped(side * 4.6, 9));
  }
  builder.add(floorRing(lamp, 1.6, 2, palette.Honey));
  builder.add(place(lightOf([0, 1.9, 0], 2.6, 9), { at: builder.at(lamp) }), glow);
  for (const [i, [x, z]] of ring(9, 8).entries())
    if (z > -3 && Math.abs(x) > 2)
      // Nobody who fights him may be hidden behind one.
      builder.stand(boulder(i, 1.5 + (i % 3) * 0.4), [king[0] + x, king[1] + z], { turn: i * 50 });
  for (const [i, [x, z]] of ring(5, 6, 0, 0.5).entries())
    builder.stand(boulder(i + 3, 1.6 + (i % 2)), [tower[0] + x, tower[1] + z], { turn: i * 80 });
  for (const [i, spot] of pairs("-6 -12, 7 -4, -9 20, 14 18").entries())
    builder.stand(bush(i + 2, 1.6, palette.Moss, i % 2 ? palette.Cream : palette.Honey), spot);
  builder.stand(shelf(3.6), [-21, -8], { turn: 80 });
  builder.stand(shelf(3, 1, undefined, "trunk"), [24, 4], { turn: -60 });
  await placeActors(
    builder,
    {
      1: [["CampLamp", lamp]],
      5: [
        ["PebblitKing", king],
        ["GuardTower", tower],
      ],
    },
    lampCamp.start,
  );
}

const trodden = union(
  lane(pairs("-3 -48, -2 -42, 0 -32, 1.4 -18, -1.6 -6, 0 8, 5 22, 9 40"), 3.6),
  circle(...lamp, 9),
  circle(...king, 6.5),
  circle(...tower, 4),
);

const camp: FieldSpec = {
  seed: 21,
  edge: campEdge,
  patches: [
    { shape: trodden, colour: mix(mix(palette.Sand, palette.Apricot, 0.15), palette.Bark, 0.2) },
    { shape: circle(...lamp, 3.4), colour: mix(palette.Stone, palette.Sand, 0.3) },
  ],
  groundTriangles: 1150,
  trees: treesRound(13, campEdge),
  tufts: 30,
  woods: 11,
  bare: trodden,
  starts: [lampCamp.start],
  furnish: furnishCamp,
};

const campLamps: readonly Lamp[] = [
  [lamp, 17],
  [camped(4.4, -2.6), 7],
  [camped(-4.6, 9), 7],
  [camped(4.6, 9), 7],
  [tower, 9],
  [king, 7],
];
const campByNight: FieldSpec = {
  ...camp,
  patches: [
    ...cornersRound([[lamp, 30]], palette.Leaf),
    ...(camp.patches ?? []),
    ...cornersRound([[lamp, 13]], mix(palette.Sand, palette.Bark, 0.2)),
    ...(camp.patches ?? []).slice(1),
  ],
  light: nightWith(campLamps),
};

const start: Spot = [0, -24];

/** Where others have walked up to the floor before. */
const approach: Patch = {
  shape: union(lane(pairs("-1 -30, 0 -24, 0.8 -18, 0 -12"), 2.6), circle(...start, 2.4)),
  colour: mix(mix(palette.Sand, palette.Apricot, 0.15), palette.Bark, 0.18),
};

const shelves = ["steps", "trunk", "ruin"] as const;

/** A round floor with its foes on it. */
function ringOf(
  seed: number,
  foes: readonly Actor[],
  look: Partial<FieldSpec>,
  furnish: (builder: MapBuilder, glow: GlbMaterial) => void,
): FieldSpec {
  const floor = circle(0, 2, 17);
  return {
    seed,
    edge: 32,
    patches: [approach, { shape: floor, colour: mix(palette.Stone, palette.Sand, 0.35) }],
    trees: treesRound(13, 33),
    bare: union(floor, approach.shape),
    starts: [start],
    ...look,
    async furnish(builder, glow) {
      furnish(builder, glow);
      builder.stand(shelf(3.6, 1, look.base, shelves[seed % shelves.length]), [21, -12], { turn: -70 });
      await placeActors(builder, { 5: foes }, start);
    },
  };
}

const columns = ring(4, 15, 0, 0.5).map(([x, z]): Spot => [x, z + 4]);

const ice = mix(palette.Snow, palette.Sky, 0.55);
const drift = mix(palette.Snow, palette.Sky, 0.1);
const deepIce = mix(palette.Sky, palette.Water, 0.45);

const melting = ringOf(
  22,
  [
    ["Snowman", [-5, 2]],
    ["Snowman", [6, 5]],
  ],
  {
    base: palette.Snow,
    hills: mix(palette.Snow, palette.Sky, 0.3),
    patches: [
      { shape: circle(0, 2, 18.6), colour: mix(palette.Snow, palette.Sky, 0.24), play: 0.1 },
      { shape: circle(0, 2, 16.6), colour: ice, play: 0.2 },
    ],
    trees: {
      round: [],
      pine: ring(17, 31, 2).map(([x, z], i) => [x, z, 6 + (i % 3)] as const),
      needles: mix(palette.Pine, palette.Snow, 0.42),
    },
    tufts: 0,
  },
  (builder, glow) => {
    // Cracks run through the ice from where somebody jumped on it.
    for (const [i, [x, z]] of ring(6, 13, 2.4, 0.3).entries())
      builder.add(crack([x * 0.05, 2 + z * 0.05], [x, z + 2], 0.34, deepIce, i + 3));
    for (const [i, [x, z]] of pairs("-8.6 -5, 9.4 -1.6, 1.6 11").entries()) {
      const bank = (angle: number): number => 1.9 + Math.sin(angle * 3 + x) * 0.4;
      const rim = slab({
        outline: Array.from({ length: 14 }, (_, k) => {
          const angle = (-k / 14) * Math.PI * 2;
          const radius = bank(angle) + 0.32 + (k % 2) * 0.2;
          return [Math.sin(angle) * radius, Math.cos(angle) * radius] as const;
        }),
        depth: 0.12,
        colour: palette.Snow,
      });
      builder.add(place(rim, { at: builder.at([x, z], -0.03), turn: [-90, 0, 0] }));
      builder.add(
        place(pondSurface(bank, 14, mix(palette.Water, ice, 0.35)), { at: builder.at([x, z], 0.05) }),
        water,
      );
      // What broke off drifts in it and lies beside it.
      for (const [k, [dx, dz]] of pairs("0.5 0.3, -0.7 -0.4, 2.5 1.2").entries()) {
        const outline = pairs("0.7 0, 0.3 0.5, -0.5 0.4, -0.6 -0.3, 0.2 -0.55");
        const floe = slab({ outline, depth: 0.16, colour: mix(palette.Snow, palette.Sky, 0.14) });
        builder.add(
          place(floe, {
            at: builder.at([x + dx, z + dz], 0.07),
            turn: [-90 + k * 4, i * 70 + k * 50, 0],
            scale: 1 - k * 0.2,
          }),
        );
      }
    }
    for (const [i, spot] of ring(12, 24.5, 2.4, 0.4).entries())
      if (Math.hypot(spot[0], spot[1] + 24) > 8)
        builder.stand(
          {
            mesh: paintLight(
              blob({ size: [6 + (i % 3), 1.5 + (i % 2) * 0.5, 3.6], colour: drift, lumps: 0.12, seed: i }),
            ),
          },
          spot,
          { turn: towards(spot, [0, 0]), up: -0.1 },
        );
    builder.stand(iceTowers(glow), [-3, 26]);
    for (const [i, spot] of pairs("-16.6 -9, 18.5 9, -19 11").entries()) builder.stand(cairn(i), spot);
  },
);

const throne = ringOf(
  23,
  [["KingRodinia", [0, 4]], ...columns.map((spot): Actor => ["KingColumn", spot])],
  {},
  (builder) => {
    builder.add(flagstones([0, 4], 1.4, 11, mix(mix(palette.Stone, palette.Sand, 0.25), palette.Cream, 0.1)));
    for (const spot of columns) builder.add(floorRing(spot, 1.7, 1.95, palette.Honey));
    builder.add(floorRing([0, 4], 8.7, 8.95, mix(palette.Plum, palette.Stone, 0.3)));
    for (const [i, spot] of ring(7, 23.5, 0.8, 0.5).entries())
      if (spot[1] > -16)
        builder.stand(column(i, 1.6 + ((i * 5) % 7) * 0.7, i % 4 === 2), spot, { turn: i * 20 });
    // The way in leads between two whole ones.
    for (const x of [-6.4, 6.4]) {
      builder.stand(column(x > 0 ? 1 : 4, 5.2, true), [x, -15.4]);
      builder.stand(banner(palette.Plum, palette.Honey), [x * 1.4, -16]);
    }
  },
);

const brink = 32;
const cloudSea = mix(palette.Snow, palette.Sky, 0.2);

/** A table of rock above the clouds: beyond its brink the ground falls away into them. */
const skyRing = ringOf(
  24,
  [["GoldenKingBug", [0, 8]]],
  {
    edge: brink,
    relief: (x, z, height) => {
      const away = Math.hypot(x, z);
      const top = away < brink - 2 ? height : missionGround + 0.5 * smooth(brink - 2, brink - 0.5, away);
      return top + (rolling(x * 2, z * 2, 5) * 2.4 - 17) * smooth(brink - 0.3, brink + 7, away);
    },
    patches: [
      approach,
      { shape: circle(0, 2, 17), colour: mix(palette.Stone, palette.Cream, 0.3) },
      { shape: (x, z) => brink + 0.2 - Math.hypot(x, z), colour: mix(palette.Stone, palette.Plum, 0.25) },
      { shape: (x, z) => brink + 5.4 - Math.hypot(x, z), colour: cloudSea, play: 0 },
    ],
    beyond: { shape: (x, z) => brink + 5.4 - Math.hypot(x, z), colour: cloudSea },
    trees: { round: triples("-26 -9 5.2, 25 9 5.6"), pine: triples("-24 14 5.6, 14 26 6, 27 -2 5.4") },
    woods: 0,
    flowers: [palette.Honey, palette.Cream],
  },
  (builder) => {
    builder.add(flagstones([0, 2], 11, 16.6, mix(palette.Stone, palette.Cream, 0.45), 3));
    builder.add(floorRing([0, 2], 10.3, 10.6, palette.Honey));
    for (const [i, spot] of ring(8, 22, 0, 0.5).entries())
      builder.stand(standingStone(i, 4.4 + (i % 3) * 0.8, palette.Honey), spot, {
        turn: towards(spot, [0, 2]),
      });
    for (const [i, [x, z]] of ring(11, 58, 9, 0.2).entries())
      builder.add(
        place(cloud(i, 17 + (i % 4) * 4), {
          at: [x, missionGround - 8 + (i % 3) * 3.6, -z],
          turn: [0, i * 40, 0],
        }),
        distance,
        [0, 0],
      );
  },
);

const fields: Readonly<Record<number, FieldSpec>> = {
  301: melting,
  938: throne,
  941: camp,
  942: campByNight,
  946: skyRing,
};

export const recipe: Recipe = {
  name: "lairs",
  async make(out) {
    for (const [code, spec] of Object.entries(fields))
      out.write(`assets/maps/m${code}.glb`, await (await makeField(spec)).write());
  },
};
