// The small places of bosses: a camp under its lamp, a field of snow, a ring of columns and a ring of stones.
import type { GlbMaterial } from "../kit/glb";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { banner, campfire, tent } from "../maps/monuments";
import { circle, lane, type Spot, towards, union } from "../maps/plan";
import { pairs } from "../maps/points";
import { barrel, lantern } from "../maps/things";
import { type Actor, placeActors } from "../missions/actors";
import { type FieldSpec, floorRing, makeField, ring, treesRound } from "../missions/field";
import { boulder, cairn, shelf } from "../missions/outdoors";
import { stoneWall } from "../missions/walls";
import type { Recipe } from "../recipe";
import { lampCamp } from "../scripts/siege-places";

async function furnishCamp(builder: MapBuilder, glow: GlbMaterial): Promise<void> {
  const { lamp, king, tower, start } = lampCamp;
  builder.stand(tent([palette.Cream, palette.Brick]), [-10, -23], { turn: towards([-10, -23], lamp) });
  builder.stand(tent([palette.Cream, palette.Water]), [9.5, -27], { turn: towards([9.5, -27], lamp) });
  builder.stand(campfire(glow), [4.4, -24.6]);
  for (const [i, spot] of pairs("-7 -19, 12.6 -23").entries()) builder.stand(barrel(i), spot);
  for (const side of [-1, 1]) {
    builder.stand(stoneWall(8, 1, 0.7), [side * 9, -14], { turn: side * -20 });
    builder.stand(lantern(glow), [side * 4.6, -13]);
  }
  builder.add(floorRing(lamp, 1.6, 2, palette.Honey));
  for (const [i, [x, z]] of ring(9, 8).entries())
    if (z > -3) builder.stand(boulder(i, 2.4 + (i % 3)), [king[0] + x, king[1] + z], { turn: i * 50 });
  builder.stand(shelf(3.6), [-17, -2], { turn: 80 });
  await placeActors(
    builder,
    {
      1: [["CampLamp", lamp]],
      5: [
        ["PebblitKing", king],
        ["GuardTower", tower],
      ],
    },
    start,
  );
}

const trodden = union(
  lane(pairs("-2 -34, 0 -22, 1 -8, -1 6, 0 18"), 4),
  circle(...lampCamp.lamp, 9),
  circle(...lampCamp.king, 7),
);

const camp: FieldSpec = {
  seed: 21,
  edge: 36,
  patches: [{ shape: trodden, colour: palette.Sand }],
  trees: treesRound(13, 36),
  bare: trodden,
  starts: [lampCamp.start],
  furnish: furnishCamp,
};

const start: Spot = [0, -24];

/** A round floor with its foes on it. */
function ringOf(
  seed: number,
  foes: readonly Actor[],
  look: Partial<FieldSpec>,
  furnish: (builder: MapBuilder) => void,
): FieldSpec {
  const floor = circle(0, 2, 17);
  return {
    seed,
    edge: 32,
    patches: [{ shape: floor, colour: look.base ? mix(look.base, palette.Sky, 0.4) : palette.Stone }],
    trees: treesRound(13, 33),
    bare: floor,
    starts: [start],
    ...look,
    async furnish(builder) {
      furnish(builder);
      builder.stand(shelf(3.6), [21, -12], { turn: -70 });
      await placeActors(builder, { 5: foes }, start);
    },
  };
}

const columns = ring(4, 15, 0, 0.5).map(([x, z]): Spot => [x, z + 4]);
const pines = { round: [], pine: ring(15, 31, 2).map(([x, z], i) => [x, z, 6 + (i % 3)] as const) };

const fields: readonly (readonly [codes: readonly number[], FieldSpec])[] = [
  [[941, 942], camp],
  [
    [301],
    ringOf(
      22,
      [
        ["Snowman", [-5, 2]],
        ["Snowman", [6, 5]],
      ],
      { base: palette.Snow, trees: pines, tufts: 12 },
      (builder) => {
        for (const [i, spot] of ring(6, 20, 2).entries()) builder.stand(cairn(i), spot);
      },
    ),
  ],
  [
    [938],
    ringOf(
      23,
      [["KingRodinia", [0, 4]], ...columns.map((spot): Actor => ["KingColumn", spot])],
      {},
      (builder) => {
        for (const spot of columns) builder.add(floorRing(spot, 1.6, 2.1, palette.Honey));
        builder.add(floorRing([0, 4], 8.6, 9, palette.Plum));
        for (const spot of pairs("-5 -16, 5 -16")) builder.stand(banner(palette.Plum, palette.Honey), spot);
      },
    ),
  ],
  [
    [946],
    ringOf(24, [["GoldenKingBug", [0, 8]]], { flowers: [palette.Honey] }, (builder) => {
      builder.add(floorRing([0, 0], 19.6, 20.2, palette.Honey));
      for (const [i, spot] of ring(8, 23, 0, 0.5).entries())
        builder.stand(boulder(i, 3), spot, { turn: i * 50 });
    }),
  ],
];

export const recipe: Recipe = {
  name: "lairs",
  async make(out) {
    for (const [codes, spec] of fields) {
      const file = await (await makeField(spec)).write();
      for (const code of codes) out.write(`assets/maps/m${code}.glb`, file);
    }
  },
};
