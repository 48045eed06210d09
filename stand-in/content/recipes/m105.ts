// Skill Yard: posts and figures of every kind on measured sand, with a wall, a corridor, a ledge and a hole to try
// skills on.
import { merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { distance } from "../maps/materials";
import { banner } from "../maps/monuments";
import { circle, oval, rectangle, type Shape, type Spot, towards, union } from "../maps/plan";
import { bush, stone } from "../maps/plants";
import { pairs } from "../maps/points";
import { bench } from "../maps/things";
import { type Actor, placeActors } from "../missions/actors";
import { shed } from "../missions/farm";
import { floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { distanceMark } from "../missions/floor-marks";
import { shelf } from "../missions/outdoors";
import { ropedPosts } from "../missions/ropes";
import { stoneWall } from "../missions/walls";
import { beam, timber } from "../missions/works";
import type { Recipe } from "../recipe";

const start: Spot = [0, -24];
const hole: Spot = [13, -31];
const marks = [2, 3, 4, 5, 6, 9, 12, 16, 20, 24, 30, 32, 40];

const row = (names: readonly string[], [x, z]: Spot): Actor[] =>
  names.map((name, i) => [name, [x - i * 3.5, z]]);

/** Those that fight back stand far from the start and from each other, each in a red ring. */
const fighters: readonly Actor[] = [
  ["Biter", [26, -18]],
  ["Spitter", [32, 0]],
  ["Sniper", [24, 26]],
  ["Turncoat", [-2, 36]],
];

/** Where grass has been left in the sand: nothing is measured there. */
const islands: readonly Shape[] = [oval(-18, -3, 4.6, 3, 20), oval(5, 20, 5, 3.4, -30), oval(25, 11, 5.4, 3.4, 60), oval(-24, -24, 5, 3.6, 30), oval(24, -30, 4, 3, 10), oval(-33, 30, 5, 4, 0)]; // biome-ignore format: a list

const figures: readonly Actor[] = [
  ...pairs("-3 -20, -1 -20, 1 -20, 3 -20, -3 -18, -1 -18, 1 -18, 3 -18").map(
    (spot): Actor => ["TrainingPost", spot],
  ),
  ...row(["StonePost", "HeavyPost", "FixedPost", "Faller", "Stubborn", "TallPost"], [-9, -21]),
  ...row(["RacePost1", "RacePost2", "RacePost4", "RacePost5", "RacePost6", "RustBot"], [-9, -13]),
  ["Sage", [10, -17]],
  ["KiteBug", [-12, -5], 4],
  ["Runner", [-29, -1]],
  ["Smith", [-30, 12]],
  ...fighters,
];

/** Three broad planks along x between posts. */
function boardWall(long: number, tall: number): Thing {
  const planks = [0, 1, 2].map((i) =>
    beam(
      [long, tall / 3 - 0.05, 0.3],
      [0, (i * tall) / 3, 0],
      mix(timber, palette.Sand, 0.1 + (i % 2) * 0.12),
    ),
  );
  const posts = [-0.48, -0.16, 0.16, 0.48].map((share) =>
    beam([0.4, tall + 0.25, 0.6], [share * long, 0, 0], palette.Bark),
  );
  return {
    mesh: paintLight(merge(...planks, ...posts), { shade: 0.5 }),
    solid: box({ size: [long, tall, 0.7], bevel: 0 }),
  };
}

async function furnish(builder: MapBuilder): Promise<void> {
  for (const metres of marks) builder.add(distanceMark(start, metres, mix(palette.Bark, palette.Sand, 0.25)));
  builder.add(floorRing(start, 0.7, 0.9, palette.Cream));
  for (const [, spot] of fighters) builder.add(floorRing(spot, 2, 2.4, palette.Brick));
  // A high wall with an inner corner, and a corridor.
  builder.stand(stoneWall(14, 8, 1.2), [-20, 28]);
  builder.stand(stoneWall(10, 8, 1.2), [-26.4, 22.4], { turn: 90 });
  for (const x of [12, 16]) builder.stand(boardWall(20, 2.6), [x, 2], { turn: 90 });
  builder.stand(shelf(4, 3), [-12, 16]);
  for (const [i, spot] of pairs("-19 -4, 25 12, -36 29").entries()) builder.stand(bush(i + 2, 1.8), spot);
  for (const [i, spot] of pairs("6 20.6, 24.6 -30, -34 31, 26.6 10.8").entries())
    builder.stand(stone(i, 1.2), spot);
  // The hole has a dark floor for the eye, on which nobody stands.
  const floor = box({ size: [9, 0.1, 9], colour: palette.Night, bevel: 0 });
  builder.add(place(floor, { at: [hole[0], missionGround - 0.5, -hole[1]] }), distance);
  for (const [i, spot] of ring(8, 41, 0, 0.5).entries())
    builder.stand(banner(i % 2 ? palette.Honey : palette.Water, palette.Cream), spot, {
      turn: towards(spot, [0, 0]),
    });
  // A rope keeps whoever watches out of the sand.
  const pieces = 12;
  for (const [i, spot] of ring(pieces, 42).entries())
    builder.stand(ropedPosts(2 * 42 * Math.tan(Math.PI / pieces), i), spot, { turn: towards(spot, [0, 0]) });
  builder.stand(shed([4.6, 2.8, 3], { wall: palette.Bark, roof: palette.Water }), [15, 36.4], {
    turn: towards([15, 36.4], start),
  });
  builder.stand(bench(), [-5, 39.6], { turn: 7 });
  await placeActors(builder, { 5: figures }, start);
}

export const recipe: Recipe = {
  name: "m105",
  async make(out) {
    const sand = circle(0, 0, 40);
    const lawn = union(...islands);
    const field = await makeField({
      seed: 5,
      edge: 44,
      patches: [
        { shape: sand, colour: palette.Sand },
        { shape: circle(...start, 6), colour: mix(palette.Sand, palette.Cream, 0.35) },
        { shape: (x, z) => lawn(x, z) - 0.9, colour: mix(palette.Sand, palette.Leaf, 0.35) },
        { shape: lawn, colour: palette.Leaf },
        { shape: rectangle(...hole, 7.4, 7.4), colour: palette.Stone, play: 0 },
        { shape: rectangle(...hole, 6, 6), colour: palette.Night, hole: true },
      ],
      groundTriangles: 1300,
      trees: treesRound(11, 47),
      // Grass grows round the sand, and on its islands.
      bare: (x, z) => Math.max(sand(x, z), -0.6 - lawn(x, z)),
      tufts: 40,
      woods: 8,
      starts: [start],
      furnish,
    });
    // Twenty monsters' models travel in it.
    out.write("assets/maps/m105.glb", await field.write());
  },
};
