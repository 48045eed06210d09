// The small places of bosses: a camp under its lamp, a field of snow, a ring of columns and a ring of stones.
import type { GlbMaterial } from "../kit/glb";
import { place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { banner, campfire, tent } from "../maps/monuments";
import { circle, lane, type Spot, towards, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs } from "../maps/points";
import { barrel, lantern, lightOf } from "../maps/things";
import { cobbleTile, earthTile, grassTile } from "../maps/tiles";
import { type Actor, placeActors } from "../missions/actors";
import { type FieldSpec, floorRing, makeField, ring, treesRound } from "../missions/field";
import { boulder, cairn, shelf } from "../missions/outdoors";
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
    builder.stand(stoneWall(8, 1, 0.7), camped(side * 9, 8), { turn: side * -20 });
    builder.stand(lantern(glow), camped(side * 4.6, 9));
  }
  builder.add(floorRing(lamp, 1.6, 2, palette.Honey));
  builder.add(place(lightOf([0, 1.9, 0], 2.6, 9), { at: builder.at(lamp) }), glow);
  for (const [i, [x, z]] of ring(9, 8).entries())
    if (z > -3 && Math.abs(x) > 2)
      builder.stand(boulder(i, 2.4 + (i % 3)), [king[0] + x, king[1] + z], { turn: i * 50 });
  for (const [i, [x, z]] of ring(5, 6, 0, 0.5).entries())
    builder.stand(boulder(i + 3, 1.6 + (i % 2)), [tower[0] + x, tower[1] + z], { turn: i * 80 });
  for (const [i, spot] of pairs("-6 -12, 7 -4, -9 20, 14 18").entries())
    builder.stand(bush(i + 2, 1.6, palette.Moss, i % 2 ? palette.Cream : palette.Honey), spot);
  builder.stand(shelf(3.6), [-21, -8], { turn: 80 });
  builder.stand(shelf(3), [24, 4], { turn: -60 });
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

async function campField(): Promise<FieldSpec> {
  return {
    seed: 21,
    edge: campEdge,
    layers: [
      { texture: await grassTile(), tile: 4.4 },
      { texture: await earthTile(), tile: 5, shape: trodden },
      { texture: await cobbleTile(), tile: 3.4, shape: circle(...lamp, 3.4) },
    ],
    trees: treesRound(13, campEdge),
    tufts: 22,
    woods: 11,
    bare: trodden,
    starts: [lampCamp.start],
    furnish: furnishCamp,
  };
}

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
      builder.stand(shelf(3.6, 1, look.base), [21, -12], { turn: -70 });
      await placeActors(builder, { 5: foes }, start);
    },
  };
}

const columns = ring(4, 15, 0, 0.5).map(([x, z]): Spot => [x, z + 4]);
const pines = { round: [], pine: ring(15, 31, 2).map(([x, z], i) => [x, z, 6 + (i % 3)] as const) };

const fields: readonly (readonly [codes: readonly number[], FieldSpec])[] = [
  [[941, 942], await campField()],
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
