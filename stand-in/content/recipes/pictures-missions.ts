// The picture of each mission on the board: a glimpse of its place, built from the parts of its map.

import { place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { banner, tent } from "../maps/monuments";
import { towards } from "../maps/plan";
import { bush, pine, roundTree } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { barrel, fence, signpost } from "../maps/things";
import { caveRock, crag, crystals } from "../missions/caves";
import { hayBale, shed } from "../missions/farm";
import { ring } from "../missions/field";
import { boulder, bridge, cairn, fallenTree, reeds, toadstools } from "../missions/outdoors";
import { stoneWall, teamColours } from "../missions/walls";
import { sacks, waterWheel } from "../missions/works";
import { drifts, grass, ovalShape, sky, water, within } from "../pictures/scenery";
import { Stage } from "../pictures/stage";
import type { Recipe } from "../recipe";

const sand = drifts(palette.Sand, palette.Apricot);

/**
 * A function and not a constant, because a stage keeps the things that are added to it: a shared
 * one would carry one scene's trees into the next. Camera, sun, haze and size are the same for all
 * scenes, so the pictures look alike on the board.
 */
const openStage = (): Stage =>
  new Stage({
    camera: { at: [0, 1.5, 0], tall: 7, away: 15, tilt: 9 },
    sun: [-24, 40, 36],
    light: {
      shade: [0.68, 0.56, 0.69],
      haze: { colour: mix(palette.Sky, palette.Cream, 0.55), from: 22, to: 100, most: 0.8 },
    },
    size: { width: 400, height: 222 },
  });

/** Trees by x, z and height; every third is a pine. */
function grow(stage: Stage, trees: readonly Vec3[], leaves?: Colour): void {
  // The index chooses the kind of tree and is also handed to it, so the order of a list matters:
  // inserting a tree changes the ones after it. Of the six farTrees, those at index 2 and 5 become
  // pines. The leaves colour reaches the round trees only.
  for (const [i, [x, z, tall]] of trees.entries())
    stage.thing(i % 3 === 2 ? pine(i, tall) : roundTree(i + 3, tall, leaves), x, z);
}

/**
 * All of these stand at z -19 or farther back, behind the things of a scene. Every open-air scene
 * uses them; the cave does not.
 */
const farTrees = triples("-15 -20 6, 12 -24 6.4, -20 -26 8, 19 -19 5.6, -8 -30 6, 23 -30 8");

function meadow(stage: Stage): void {
  grow(stage, farTrees);
  stage
    .thing(roundTree(5, 7.4, palette.Honey), -5, -14)
    .thing(roundTree(9, 4.6, mix(palette.Rose, palette.Snow, 0.35)), 6.4, -5);
  stage.thing(bridge(6, 2.6), 0.4, 0, -24).thing(fallenTree(6), 3, -11, -14).thing(cairn(1), -2.6, -4.4);
  stage
    .thing(boulder(1, 2.6), -6.4, -4)
    .thing(boulder(2, 1.4), 4.6, 3)
    .thing(toadstools(palette.Brick), -3.8, 3.6, 0, 1.5);
  stage.thing(reeds(), -3, 1.4).thing(reeds(), 3.6, -1.2, 90);
  // The shape function is negative inside and positive outside. Here it is the distance from a
  // winding line less 1.2, which makes a stream 2.4 wide along x. At x = 0 the water lies between
  // z -1.2 and 1.2, under the bridge; near x = 5.2 the line has swung to z 0.7.
  stage.ground(
    within(
      (x, z) => Math.abs(z - Math.sin(x * 0.3) * 0.7) - 1.2,
      water(palette.Water, palette.Sky),
      grass(),
      palette.Sand,
    ),
  );
}

/**
 * Takes the colours and returns the function that sets the scene, so the table below can hold
 * ready scenes. The near trees are appended to farTrees and get the indices 6, 7 and 8, so the
 * last of them, at 8.4 -3, is a pine and does not take the leaves colour.
 */
const glade = (of: Colour, leaves: Colour) => (stage: Stage) => {
  grow(stage, [...farTrees, ...triples("-6 -6 5.6, 5.6 -9 6, 8.4 -3 6.6")], leaves);
  stage
    .thing(boulder(3, 2.2), -3, -3)
    .thing(toadstools(palette.Apricot), 3, 2.6, 0, 1.6)
    .thing(bush(2, 1.8), -5.4, 2);
  stage.thing(signpost([[80, palette.Honey]]), 1.4, -1);
  stage.ground(grass(of));
};

function yard(stage: Stage): void {
  grow(stage, farTrees);
  stage.thing(stoneWall(10, 4.4, 1), -5, -10, 14).thing(stoneWall(8, 1.6, 0.8), 6, -6, -40);
  stage.thing(banner(palette.Honey, palette.Brick), 2, -8);
  stage.ground(within(ovalShape(0, -2, 16, 12), sand, grass()));
}

/**
 * Needs at least two teams, since the banners are spaced by teams - 1. The second number goes to
 * the wall in the middle; with the teams it is all that differs between one arena and another.
 */
const arena = (teams: number, wall: number) => (stage: Stage) => {
  grow(stage, farTrees);
  // Points with z of -3 or less are skipped and the rest are mirrored to the back: one at z = 10
  // stands at -11. No wall therefore comes nearer than z = 2, and the side towards the camera
  // stays open.
  for (const [x, z] of ring(16, 10))
    if (z > -3) stage.thing(stoneWall(4.1, 0.9, 0.7), x, -z - 1, towards([x, z], [0, 0]));
  // Spreads the banners evenly over 11 units round the middle. Two teams stand at x -5.5 and 5.5;
  // five stand 2.75 apart, from -5.5 to 5.5.
  for (const [team, colour] of teamColours.slice(0, teams).entries())
    stage.thing(banner(colour, palette.Cream), (team / (teams - 1) - 0.5) * 11, -6);
  stage.thing(stoneWall(wall, 2, 0.9), 0, 0, -18);
  stage.ground(within(ovalShape(0, -1, 10.4), sand, grass()));
};

function camp(stage: Stage): void {
  grow(stage, farTrees);
  stage
    .thing(tent([palette.Cream, palette.Brick]), -4.6, -3, 30)
    .thing(tent([palette.Cream, palette.Water]), 5.4, -6, -30);
  stage.thing(boulder(2, 5), 0.6, -14).thing(banner(palette.Honey, palette.Brick), 1.4, -1);
  stage.ground(within(ovalShape(0, -2, 10, 7), sand, grass()));
}

function pasture(stage: Stage): void {
  grow(stage, farTrees);
  stage.thing(shed([6, 3.2, 4], { wall: palette.Brick, roof: palette.Bark }), -5.4, -7, 24);
  // The third number is a turn here, not a height as in the lists of trees.
  for (const [x, z, turn] of triples("1 -5 20, 3 -6 80, -2.6 2.6 -30"))
    stage.thing(hayBale(), x, z, turn, 1.2);
  // The fence's points are already places in the scene, so the fence itself is set down at 0, 0.
  stage.thing(
    fence(pairs("-1 -1, 3 -2.4, 7 -2, 11 -4"), () => 0),
    0,
    0,
  );
  stage.thing(roundTree(4, 5.4, mix(palette.Rose, palette.Snow, 0.35)), 8, -9);
  // A slanting path 1.8 wide along the line x = 2 - z / 2: at z = 0 it covers x from 1.1 to 2.9,
  // and at z = -4 its middle is at x = 4.
  stage.ground(within((x, z) => Math.abs(x - 2 + z * 0.5) - 0.9, sand, grass()));
}

function playground(stage: Stage): void {
  grow(stage, farTrees);
  stage
    .thing(stoneWall(7, 2.4, 0.8), -6, -9, 10)
    .thing(shed([4.4, 2.8, 3], { wall: palette.Bark, roof: palette.Water }), 6, -8, -20);
  stage.thing(barrel(1), -5.4, 1).thing(barrel(2), -4.2, 1.8).thing(cairn(1), 0, -2.4, 0, 1.4);
  stage
    .thing(banner(palette.Honey, palette.Brick), -2.6, -6)
    .thing(signpost([[80, palette.Honey]]), 4.4, 1.4);
  // Two ovals round one middle. The smaller is sand; what is left of the larger forms a brick rim,
  // 0.6 wide at the sides and 0.4 at front and back.
  stage.ground(
    within(
      ovalShape(0, -2, 5.2, 3.2),
      within(ovalShape(0, -2, 4.6, 2.8), sand, () => palette.Brick),
      grass(),
    ),
  );
}

function mill(stage: Stage): void {
  grow(stage, farTrees);
  // The wheel comes as a bare mesh, so it is raised by 2.6 and wrapped as a thing before the stage
  // can take it.
  stage
    .thing(stoneWall(11, 6, 1), 1, -7)
    .thing({ mesh: place(waterWheel(2.8), { at: [0, 2.6, 0] }) }, 2.6, -5.4);
  stage.thing(sacks(1), -3.4, -1, 20, 1.3).thing(boulder(1, 1.6), 5.6, 2).thing(reeds(), 5.4, -4);
  stage.ground(within(ovalShape(3, -5, 4.6, 2), water(palette.Water, palette.Sky), grass(), palette.Sand));
}

function cave(stage: Stage): void {
  // Nine crags in a shallow arc that closes the back: the outer two stand at x -15.2 and 15.2 with
  // z -8, the middle one at x 0 with z -12. The third argument runs through 17, 20 and 23, so
  // neighbours differ.
  for (let i = 0; i < 9; i++)
    stage.thing(crag(i, 3.4, 17 + (i % 3) * 3), (i - 4) * 3.8, -12 + Math.abs(i - 4));
  for (const [i, [x, z, size]] of triples("-4 -1 1.8, 4.6 -3 2.2, 1 3 1").entries())
    stage.thing(crystals(i === 1 ? palette.Rose : palette.Sky), x, z, i * 70, size);
  stage.ground(drifts(caveRock, palette.Stone));
}

/** Three by Three has none: the board must do without, too. */
const scenes: readonly (readonly [codes: readonly number[], set: (stage: Stage) => void])[] = [
  [[101], meadow],
  [[102], pasture],
  [[103], mill],
  [[104], playground],
  [[201], cave],
  [[601, 922, 961, 965, 967, 981, 991], arena(4, 1.6)],
  [[105, 801], yard],
  [[955, 992], glade(mix(palette.Leaf, palette.Honey, 0.45), palette.Apricot)],
  [[963], glade(mix(palette.Sand, palette.Water, 0.5), palette.Rose)],
  [[971], glade(mix(palette.Moss, palette.Pine, 0.4), palette.Pine)],
  [[108, 208, 982, 984, 985, 986, 989], arena(2, 3.4)],
  [[918, 983, 987, 988], arena(2, 6)],
  [[106], glade(palette.Leaf, mix(palette.Rose, palette.Snow, 0.35))],
  [[301], glade(palette.Snow, palette.Sky)],
  [[401, 938, 946], glade(mix(palette.Leaf, palette.Stone, 0.5), palette.Honey)],
  [[941, 942], camp],
  [[408], arena(5, 3.4)],
];

export const recipe: Recipe = {
  name: "pictures-missions",
  async make(out) {
    // A scene is printed once and the same picture is written for each of its codes. A code
    // belongs in one row only, since a second row would write to the same path again.
    for (const [codes, set] of scenes) {
      const stage = openStage();
      set(stage);
      const tones = ["#79B0E4", "#BFDCEC", "#F8EBD0"] as const;
      // The sky takes its horizon from the stage, so the painted hills meet the ground as this
      // camera sees it.
      const picture = await stage.print(
        sky({ tones, horizon: stage.horizon(), hills: ["#A9CBC4", "#A5C58C"], clouds: 4 }),
      );
      for (const code of codes) out.write(`assets/ui/mission/${code}.webp`, picture);
    }
  },
};
