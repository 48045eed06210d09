// The loading pictures: one small scene from each place of the world.
import { Vector3 } from "three";
import type { Pose } from "../heroes/pose";
import { races } from "../heroes/races";
import { placingMatrix, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, tube } from "../kit/shapes";
import { type HouseOptions, house } from "../maps/houses";
import { makeGlow } from "../maps/materials";
import { bush, pine, roundTree, stone } from "../maps/plants";
import { barrel, bench, crate, fence, gate, lantern, signpost, stall, stoneRing, well } from "../maps/things";
import { castFigure, castHero, type Part } from "./cast";
import { circle, flat } from "./draw";
import {
  arches, banner, boards, bookshelf, campfire, crystal, drifts, duck, fountain, grass, krathong,
  ovalShape, parasol, sailboat, sky, snowman, stones, tent, water, within,
} from "./scenery"; // biome-ignore format: many
import { Stage, type StageOptions } from "./stage";

/**
 * Used twice in hero, once to draw the figure and once to work out where its hand ends up. Both
 * must use the same number, or held things drift away from the hand.
 */
const heroScale = 1.42;
/**
 * Started once when the module loads and shared as a promise. Each scene awaits the same one in
 * open, so if it fails, every scene fails with it.
 */
const glow = makeGlow();

/** How people stand about: at ease, waving, cheering, with folded hands, pointing, sitting. */
const ease: Pose = { armL: { ahead: 24, up: -62, elbow: 24 }, armR: { ahead: 24, up: -62, elbow: 24 } };
/**
 * The spread keeps the right arm of ease. A limb named again is replaced whole, not merged, so
 * armL must give all the angles it needs.
 */
const wave: Pose = { ...ease, armL: { ahead: 8, up: 26, elbow: 56 }, head: [0, 0, -6] };
const cheer: Pose = {
  armL: { ahead: 5, up: 36, elbow: 36 },
  armR: { ahead: 5, up: 36, elbow: 36 },
  head: [-6, 0, 4],
};
const folded: Pose = {
  armL: { ahead: 70, up: -40, elbow: 56 },
  armR: { ahead: 70, up: -40, elbow: 56 },
  head: [3, 0, 7],
};
/**
 * Only the right arm and the head change; the left arm still hangs as in ease.
 */
const points: Pose = { ...ease, armR: { ahead: 40, up: 6, elbow: 8 }, head: [0, -14, 0] };
const walks: Pose = {
  armL: { ahead: 60, up: -56, elbow: 40 },
  armR: { ahead: -50, up: -56, elbow: 30 },
  legL: { ahead: -24, knee: 20 },
  legR: { ahead: 28, knee: 10 },
};
/**
 * The shift lowers the body by 0.15 before the figure is scaled, to go with legs stretched ahead
 * at 82. It builds on nothing from ease, so both arms are spelled out here.
 */
const sits: Pose = {
  shift: [0, -0.15, 0],
  legL: { ahead: 82, out: 12, knee: 30 },
  legR: { ahead: 82, out: 12, knee: 30 },
  armL: { ahead: 50, up: -50, elbow: 30 },
  armR: { ahead: 50, up: -50, elbow: 30 },
};

/** A stage with the town's builders and players at hand. */
async function open(options: StageOptions) {
  const stage = new Stage(options);
  // Awaited before the helpers are handed out, so home can use the light without being async
  // itself.
  const light = await glow;
  return {
    stage,
    light,
    // The seed comes from x alone, so a house looks the same on each run: at x = -12.5 it is
    // round(2.5) = 3. The spread comes last, so a caller can override seed, width or depth. Two
    // houses at the same x share a seed unless one is given.
    home: (
      x: number,
      z: number,
      turn: number,
      home: Omit<HouseOptions, "seed" | "wide" | "deep"> & Partial<HouseOptions>,
    ) => stage.thing(house({ seed: Math.round(x * 3 + 40), wide: 7.4, deep: 6, ...home }, light), x, z, turn),
    // The third number of each triple is the tree's height, not a z position as Vec3 might
    // suggest. The seed mixes x and z, so moving a tree also changes its seed: [-20, -16, 6] gives
    // -140 - 208 = -348.
    trees(of: Colour | undefined, ...at: readonly Vec3[]) {
      for (const [x, z, tall] of at) stage.thing(roundTree(Math.round(x * 7 + z * 13), tall, of), x, z);
    },
    // Takes the same [x, z, height] triples as trees, but with other factors in the seed, so a
    // pine and a round tree on similar spots do not run through the same numbers.
    pines(of: Colour | undefined, ...at: readonly Vec3[]) {
      for (const [x, z, tall] of at) stage.thing(pine(Math.round(x * 5 + z * 11), tall, of), x, z);
    },
    // Casts a race by its code, puts it on the stage and resolves to the place of its left hand in
    // stage coordinates. The hand offset goes through the bone first and the figure's placing
    // second; swapping the two would put the point elsewhere. An unknown code throws, which
    // rejects the whole scene.
    async hero(code: string, x: number, z: number, turn: number, part: Part = {}, y = 0): Promise<Vec3> {
      const race = races.find((one) => one.code === code);
      if (!race) throw new Error(`There is no race ${code}`);
      // A pose in part replaces ease entirely, since the spread is shallow. Poses that want ease
      // as their base must spread it themselves, as wave and points do.
      const { clay, bone } = await castHero(race, { pose: ease, ...part });
      stage.actor(clay, x, z, turn, heroScale, y);
      // Where the left hand is now, for what it holds.
      return new Vector3(0.268, 0.383, 0.05)
        .applyMatrix4(bone("Hand_L"))
        .applyMatrix4(placingMatrix({ at: [x, y, z], turn: [0, turn, 0], scale: heroScale }))
        .toArray();
    },
    // Unlike hero, this needs no await and takes no pose. The scale follows the figure's own tall
    // value, so figures keep their relative sizes.
    person(name: string, x: number, z: number, turn: number) {
      const clay = castFigure(name);
      stage.actor(clay, x, z, turn, clay.tall * 1.12);
    },
  };
}

const dayHaze = mix(palette.Sky, palette.Cream, 0.55);
/**
 * Sets no warm value, unlike evening and night, so the stage's own handling of a missing one
 * applies. The haze begins at 18, beyond the 12 or 13 that the cameras stand away.
 */
const day = { shade: [0.68, 0.56, 0.69], haze: { colour: dayHaze, from: 18, to: 90, most: 0.8 } } as const;
const evening = {
  warm: [1.12, 0.95, 0.78],
  shade: [0.56, 0.42, 0.62],
  haze: { colour: mix(palette.Apricot, palette.Rose, 0.4), from: 16, to: 90, most: 0.65 },
} as const;
const night = {
  warm: [0.62, 0.68, 0.98],
  shade: [0.3, 0.3, 0.5],
  haze: { colour: [0.2, 0.22, 0.42], from: 14, to: 70, most: 0.75 },
} as const;
/**
 * The shared base tone for the stones of the green, the street and the square; the last two mix it
 * further, so a change here shows in all three.
 */
const paving = mix(palette.Sand, palette.Stone, 0.2);

/**
 * Shows the order the scenes follow: open a stage, place things, await the heroes one by one, lay
 * the ground, and print last, when all of it is on the stage. The sky is built at print time
 * because it asks the stage for its horizon.
 */
async function brindleGreen(): Promise<Buffer> {
  const { stage, light, home, trees, pines, hero, person } = await open({
    camera: { at: [0, 0.93, 0], tall: 5.63, away: 12, tilt: 6 },
    sun: [-24, 40, 36],
    light: day,
  });
  // With no seed given, x = -12.5 yields seed 3, so sliding this house sideways can also change
  // how it is built.
  home(-12.5, -17, 24, { floors: 2, roof: palette.Brick, door: palette.Pine, flowers: palette.Rose });
  home(13.5, -17, -26, {
    floors: 2,
    roof: palette.Plum,
    door: palette.Honey,
    awning: [palette.Plum, palette.Cream],
    flowers: palette.Honey,
  });
  home(-1.5, -29, 4, {
    roof: mix(palette.Honey, palette.Bark, 0.2),
    wall: mix(palette.Cream, palette.Sky, 0.25),
    door: palette.Water,
    gable: false,
  });
  trees(undefined, [-20, -16, 6], [-9, -28, 6.4], [6, -30, 6.6], [9, -26, 5.6], [22, -18, 6], [-24, -24, 7]);
  pines(undefined, [-14, -34, 9], [16, -34, 9], [26, -28, 8]);
  stage
    .thing(well(), 4.6, -9.5, 10)
    .thing(lantern(light), -6, -8)
    .thing(barrel(3), 9.4, -10)
    .thing(crate(5, palette.Apricot), 10.4, -9.2, 20);
  stage.thing(bush(4, 1.7, palette.Moss, palette.Rose), -7.6, -10);
  await hero("rab", -2, 1, 16, { pose: wave });
  await hero("wlf", 0.1, 1.7, -4, { face: 1, pose: walks });
  await hero("shp", 2.1, 0.8, -22, { face: 1, pose: folded });
  person("RedPanda", -5.2, -5, 34);
  person("Duck", 6.4, -5.6, -50);
  // The first painter covers the inside of the oval and the second the rest; the last two values
  // set the colour and width of the edge between them.
  stage.ground(within(ovalShape(0, -5, 13, 12), stones(paving, 0.8), grass(), palette.Honey, 0.16));
  return stage.print(
    sky({
      tones: ["#79B0E4", "#BFDCEC", "#F8EBD0"],
      horizon: stage.horizon(),
      hills: ["#A9CBC4", "#A5C58C"],
      seed: 3,
      clouds: 4,
    }),
  );
}

/**
 * The angler's rod is built from the hand position that hero returns, so that hero must be placed
 * before the rod, line and float.
 */
async function pond(): Promise<Buffer> {
  const { stage, home, trees, hero, person } = await open({
    camera: { at: [0, 0.68, 0], tall: 5.28, away: 12, tilt: 9 },
    sun: [-30, 34, 22],
    light: day,
  });
  home(9, -21, -22, { roof: palette.Apricot, door: palette.Sky, flowers: palette.Brick });
  home(-13, -22, 24, { roof: mix(palette.Water, palette.Pine, 0.35), door: palette.Plum });
  trees(undefined, [-7, -19, 6], [-4, -23, 7], [2, -22, 6], [16, -19, 6.5], [-20, -18, 6], [20, -25, 7]);
  trees(mix(palette.Rose, palette.Cream, 0.3), [5, -17, 5], [-9.5, -15, 4.6]);
  // The seed is round(x * 9), here -58, -50, 59, 30 and -27. All five differ, so no two stones
  // share a shape seed; keep that in mind when adding one with a nearby x.
  for (const [x, z, s] of [
    [-6.4, -1, 0.9],
    [-5.6, -0.2, 0.6],
    [6.6, -4, 1],
    [3.3, -10, 0.8],
    [-3, -9.6, 0.7],
  ] as const)
    stage.thing(stone(Math.round(x * 9), s), x, z);
  // The turn grows with x, giving -44, 58 and 118, so the three ducks head different ways. The
  // final -0.12 sinks them a little into the water.
  for (const [x, z, c] of [
    [-1.4, -2.5, palette.Snow],
    [0.3, -4.4, mix(palette.Bark, palette.Sand, 0.4)],
    [1.3, -5.6, mix(palette.Bark, palette.Sand, 0.6)],
  ] as const)
    stage.thing(duck(c), x, z, x * 60 + 40, 1.25, -0.12);
  // Placed at 0, 0 without a turn, so the listed points can be read directly as x and z on the
  // stage.
  stage.thing(
    fence(
      [
        [-8, -10.5],
        [-5, -11.4],
        [-2, -11.8],
        [1, -11.8],
        [4, -11.2],
        [7, -10],
      ],
      () => 0,
    ),
    0,
    0,
  );
  // The spread of sits comes first and the raised left arm after it, because that arm holds the
  // rod. The result is the hand's position with pose, turn and scale already applied.
  const hand = await hero("pgn", -3.4, 0.9, 58, {
    pose: { ...sits, armL: { ahead: 70, up: -24, elbow: 20 } },
  });
  // The tip of the rod, measured from the hand: 2.3 to the right, 1.15 up and 0.7 farther back.
  // Moving the hero moves rod, line and float together.
  const line: Vec3 = [hand[0] + 2.3, hand[1] + 1.15, hand[2] - 0.7];
  stage.mesh(tube({ path: [hand, line], radius: [0.035, 0.02], colour: palette.Bark, sides: 5 }));
  // The line falls from the rod's tip to y = 0 while drifting 0.05 sideways. The float below
  // repeats that 0.05, so the two must change together.
  stage.mesh(
    tube({
      path: [line, [line[0] + 0.05, 0, line[2]]],
      radius: [0.008, 0.008],
      colour: palette.Snow,
      sides: 4,
    }),
  );
  stage.mesh(blob({ size: [0.16, 0.2, 0.16], colour: palette.Brick }), { at: [line[0] + 0.05, 0, line[2]] });
  await hero("cat", 3.6, 0.9, -40, { face: 1, pose: sits });
  await hero("whl", 5.2, -1.4, -50, { pose: cheer });
  person("Turtle", -6.4, -4.5, 60);
  const lake = ovalShape(0, -4, 5.6, 5.4);
  // The shape is negative inside the lake. Water starts only below -0.15, so the narrow band from
  // -0.15 to 0 is left to within and shows as a sandy rim before the grass begins.
  stage.ground((x, z, far) =>
    lake(x, z) < -0.15
      ? water(palette.Water, palette.Sky)(x, z, far)
      : within(lake, drifts(palette.Sand, palette.Apricot), grass(), undefined)(x, z, far),
  );
  return stage.print(
    sky({
      tones: ["#79B0E4", "#C5E0EC", "#FBEFD6"],
      horizon: stage.horizon(),
      hills: ["#A9CBC4", "#A5C58C"],
      seed: 8,
      clouds: 4,
    }),
  );
}

/**
 * The low sun comes from the left, as x = -40 against a height of only 22. The sun drawn in the
 * sky sits at x = 260, left of the middle of a 1280 wide picture, so light and sky agree.
 */
async function guildPlain(): Promise<Buffer> {
  const { stage, light, trees, pines, hero, person } = await open({
    camera: { at: [0, 0.98, 0], tall: 5.63, away: 12, tilt: 6 },
    sun: [-40, 22, 16],
    light: evening,
  });
  stage.thing(stoneRing(light), 0, -13, 0, 1.15);
  // The sign of x picks the turn, so each pair of banners leans inward as a mirror image.
  for (const [x, z, c] of [
    [-8, -6, palette.Brick],
    [8, -6, palette.Water],
    [-10.5, -13, palette.Moss],
    [10.5, -13, palette.Plum],
  ] as const)
    stage.thing(banner(c, palette.Honey, 5), x, z, x < 0 ? 8 : -8);
  trees(mix(palette.Apricot, palette.Honey, 0.4), [-17, -20, 7], [18, -21, 7.5]);
  pines(undefined, [-22, -26, 9], [-12, -30, 9], [13, -30, 10], [24, -24, 9], [3, -34, 9]);
  // The lamp is a separate light from the fire, set 0.9 up and 0.2 nearer the viewer. If the
  // campfire moves, the lamp's coordinates must be moved by hand.
  stage.thing(campfire(), 0.2, -1.4, 0, 1.15).lamp([0.2, 0.9, -1.2], 3.6, "Apricot", 0.6);
  // Keeps the raised left arm of cheer and swaps in a bent right one; the head tilt of cheer stays
  // too.
  await hero("bsn", -2.8, -0.6, 50, { pose: { ...cheer, armR: { ahead: 30, up: -50, elbow: 60 } } });
  await hero("bat", 2.9, -0.4, -46, { face: 1, pose: folded });
  await hero("mnk", 1.5, 1.2, -20, { pose: sits, face: 1 });
  await hero("mol", -1.3, 1.3, 24, { pose: sits });
  person("Raccoon", -5.2, -3.6, 40);
  person("Skunk", 5.2, -3.4, -40);
  stage.ground(
    within(
      ovalShape(0, -4, 8, 8),
      drifts(mix(palette.Sand, palette.Apricot, 0.2), palette.Bark),
      grass(mix(palette.Leaf, palette.Honey, 0.2)),
      undefined,
    ),
  );
  return stage.print(
    sky({
      tones: ["#5C6FA8", "#D98F8C", "#FBCB8A"],
      horizon: stage.horizon(),
      hills: ["#B98A8F", "#8C8B6C"],
      seed: 5,
      clouds: 3,
      cloudTone: "#F6C9B0",
      stars: 14,
      sun: { x: 260, y: 215, r: 34, tone: "Honey" },
    }),
  );
}

async function mainStreet(): Promise<Buffer> {
  const { stage, light, home, hero, person } = await open({
    camera: { at: [0, 1.03, 0], tall: 5.54, away: 12, tilt: 6 },
    sun: [-22, 40, 30],
    light: day,
  });
  const roofs = [palette.Brick, palette.Water, palette.Honey, palette.Plum, palette.Apricot, palette.Moss];
  // Each step adds a house on both sides, 8.6 farther back and 0.4 farther out. At i = 4 they
  // stand at x = -11.1, z = -40.4 and x = 11.1, z = -42.4.
  for (let i = 0; i < 5; i++) {
    // The seeds are given outright, 3 to 7 on this side and 9 to 13 on the other, so no two houses
    // share one. Roof and door are two places apart in the list, so they never match on one house.
    home(-9.5 - i * 0.4, -6 - i * 8.6, 74, {
      seed: i + 3,
      floors: 2,
      roof: roofs[i] ?? palette.Brick,
      door: roofs[(i + 2) % 6] ?? palette.Pine,
      flowers: i % 2 ? palette.Rose : palette.Honey,
    });
    // The roof index runs three ahead of the house opposite, so facing roofs differ. At i = 4 the
    // roof wraps to (4 + 3) % 6 = 1 and the door to 5. Only the first house gets an awning.
    home(9.5 + i * 0.4, -8 - i * 8.6, -74, {
      seed: i + 9,
      floors: 2,
      roof: roofs[(i + 3) % 6] ?? palette.Plum,
      door: roofs[(i + 1) % 6] ?? palette.Pine,
      flowers: palette.Apricot,
      awning: i === 0 ? [palette.Brick, palette.Cream] : undefined,
    });
  }
  // At z = -38 the gate stands behind the fourth pair of houses and in front of the fifth, closing
  // the view down the street.
  stage.thing(gate(palette.Apricot, light, 6), 0, -38, 0, 1.2);
  stage
    .thing(
      stall([palette.Apricot, palette.Cream], [palette.Brick, palette.Honey, palette.Leaf]),
      -4.7,
      -3.6,
      50,
    )
    .thing(
      stall([palette.Water, palette.Cream], [palette.Rose, palette.Apricot, palette.Plum]),
      5,
      -6.5,
      -52,
    );
  stage
    .thing(crate(2, palette.Leaf), -2.6, -2.2, 20)
    .thing(crate(3, palette.Honey), 4, -3.6, -10)
    .thing(barrel(5), 5.4, -2.6)
    .thing(lantern(light), 3.7, -12)
    .thing(lantern(light), -3.7, -17, 180);
  await hero("mnk", -1.5, 0.9, 20, { pose: cheer });
  await hero("chm", 0.7, 1.5, -8, { pose: walks });
  await hero("pnd", 2.7, 0.4, -30, { pose: { ...folded, head: [10, 0, 0] }, face: 1 });
  person("Milo", -3.7, -1, 36);
  person("Juni", -0.35, -7, -4);
  person("MiniCat", 3.9, 1, -30);
  // No shape is needed here, as the same paving runs under the whole street.
  stage.ground(stones(mix(paving, palette.Apricot, 0.14), 0.7));
  return stage.print(
    sky({
      tones: ["#79B0E4", "#BFDCEC", "#FBEBCD"],
      horizon: stage.horizon(),
      hills: ["#A9CBC4"],
      seed: 12,
      clouds: 3,
    }),
  );
}

/**
 * The camera stands at 13 and takes in a height of 6.16, the widest view of all the scenes, to fit
 * the fountain and the houses around it.
 */
async function centralSquare(): Promise<Buffer> {
  const { stage, light, home, trees, hero, person } = await open({
    camera: { at: [0, 1.18, 0], tall: 6.16, away: 13, tilt: 7 },
    sun: [26, 40, 30],
    light: day,
  });
  // The ring of rose paving below is centred on the same 0, -7.5. Move both or the fountain will
  // stand off its circle.
  stage.thing(fountain(), 0, -7.5, 0, 1.15);
  home(-14, -17, 30, {
    floors: 2,
    roof: palette.Rose,
    door: palette.Plum,
    wall: mix(palette.Cream, palette.Rose, 0.2),
    flowers: palette.Brick,
  });
  home(14, -17, -30, {
    floors: 2,
    roof: mix(palette.Water, palette.Pine, 0.3),
    door: palette.Brick,
    flowers: palette.Rose,
  });
  home(-6, -25, 10, { floors: 2, roof: palette.Brick, door: palette.Water });
  home(6, -26, -10, { floors: 2, roof: palette.Honey, door: palette.Pine, wall: palette.Sand });
  trees(mix(palette.Rose, palette.Cream, 0.25), [-8.6, -10, 5], [8.6, -10, 5.2], [-21, -14, 6], [21, -14, 6]);
  stage
    .thing(bench(), -5.4, -5, 50)
    .thing(bench(), 5.4, -5, -50)
    .thing(lantern(light), -6.6, -8, 0)
    .thing(lantern(light), 6.6, -8, 180);
  await hero("cat", -2.2, 1.5, 14, { pose: wave });
  await hero("pgn", -0.2, 2, -2, { pose: walks, face: 1 });
  await hero("rab", 2, 1.3, -18, { pose: points, coat: 1 });
  person("Owl", -5, -1, 40);
  person("Duck2", 5, -1.5, -40);
  stage.ground(
    within(
      ovalShape(0, -7.5, 5.8),
      stones(mix(paving, palette.Rose, 0.25), 0.8),
      stones(paving, 0.8),
      palette.Plum,
      0.14,
    ),
  );
  return stage.print(
    sky({
      tones: ["#79B0E4", "#C9E0EC", "#FCEBD6"],
      horizon: stage.horizon(),
      hills: ["#B4CCC8"],
      seed: 21,
      clouds: 4,
    }),
  );
}

/**
 * An indoor scene: the haze is complete by 34 instead of 90, and a plain colour takes the place of
 * the sky. It is the only scene that sets reach.
 */
async function library(): Promise<Buffer> {
  const { stage, light, hero, person } = await open({
    camera: { at: [0, 1.08, 0], tall: 5.28, away: 12, tilt: 7 },
    sun: [-16, 34, 34],
    light: {
      warm: [1.08, 0.94, 0.76],
      shade: [0.5, 0.37, 0.5],
      haze: { colour: mix(palette.Plum, palette.Night, 0.4), from: 14, to: 34, most: 0.6 },
    },
    reach: 18,
  });
  // Five shelves stand side by side from x = -7.2 to 7.2, with seeds 5 to 9.
  for (let i = -2; i <= 2; i++) stage.thing(bookshelf(i + 7, 3.2, 7), i * 3.6, -9, 0);
  // The side walls use seeds 19, 22, 25 on the left and 21, 24, 27 on the right, clear of each
  // other and of the back wall. Turning by side * -90 gives 90 on the left and -90 on the right,
  // so both rows face into the room.
  for (const side of [-1, 1])
    for (let i = 0; i < 3; i++)
      stage.thing(bookshelf(i * 3 + side + 20, 3.2, 7), side * 8.4, -6.6 + i * 3.5, side * -90);
  const wood = mix(palette.Bark, palette.Apricot, 0.15);
  // The slab starts at 0.86, the height of the legs below it, and is 0.14 thick. That puts the
  // desk's surface at exactly y = 1, where the books begin.
  stage.mesh(box({ size: [3.6, 0.14, 1.5], colour: wood, bevel: 0.04 }), { at: [0, 0.86, -1.6] });
  for (const x of [-1.6, 1.6])
    stage.mesh(box({ size: [0.18, 0.86, 1.2], colour: wood, bevel: 0.02 }), { at: [x, 0, -1.6] });
  // Each book is 0.12 thick, and both piles below step up by that same 0.12. A change in thickness
  // would leave gaps or sink the books into each other.
  const book = (x: number, y: number, z: number, turn: number, colour: Colour) =>
    stage.mesh(box({ size: [0.56, 0.12, 0.42], colour, bevel: 0.02 }), { at: [x, y, z], turn: [0, turn, 0] });
  // The pile climbs from y = 1 to 1.48. The small sideways step on odd books and the 17 added to
  // each turn keep it from looking like one solid block.
  for (const [i, colour] of [
    palette.Brick,
    palette.Moss,
    palette.Honey,
    palette.Water,
    palette.Plum,
  ].entries())
    book(1.1 + (i % 2) * 0.05, 1 + i * 0.12, -1.5, i * 17, colour);
  // This pile starts at y = 0, on the floor beside the desk.
  for (const [i, colour] of [palette.Water, palette.Rose, palette.Pine].entries())
    book(-4.4, i * 0.12, 0.4, i * 23, colour);
  stage.thing(lantern(light, 2.4), -5.6, -4, 0).thing(lantern(light, 2.4), 5.6, -4, 180);
  // The lights sit 0.5 nearer the middle than the lantern posts at 5.6, on the side the lanterns
  // are turned to.
  stage.lamp([-5.1, 2.1, -4], 3, "Honey", 0.45).lamp([5.1, 2.1, -4], 3, "Honey", 0.45);
  stage
    .mesh(blob({ size: [0.22, 0.3, 0.22], colour: [1, 0.88, 0.55] }), { at: [-0.9, 1.24, -1.6] })
    .lamp([-0.9, 1.3, -1.5], 1.6, "Honey", 0.5);
  await hero("mol", -2.5, 0.8, 20, { pose: { ...folded, armL: { ahead: 70, up: -30, elbow: 50 } } });
  await hero("shp", 2.6, 0.9, -24, { pose: folded, coat: 3 });
  await hero("bat", 4.6, -1.2, -40, { pose: { ...ease, armL: { ahead: 20, up: 36, elbow: 20 } } });
  person("Reindeer", 0, -3.4, 0);
  person("Owl2", -4.6, -2.2, 30);
  // The honey band is drawn where the oval's value lies between -0.62 and -0.38, so it runs just
  // inside the carpet's edge. Both ovals must have the same numbers, or the band would no longer
  // follow the edge.
  stage.ground(
    within(
      ovalShape(0, -0.6, 5.4, 3),
      (x, z) =>
        Math.abs(ovalShape(0, -0.6, 5.4, 3)(x, z) + 0.5) < 0.12
          ? palette.Honey
          : mix(palette.Brick, palette.Plum, 0.35),
      boards(mix(palette.Bark, palette.Apricot, 0.2), 0.5),
    ),
  );
  // The rectangle fills the full 1280 by 720 picture behind the room, so no horizon or sky is
  // needed.
  return stage.print(`<rect width="1280" height="720" fill="#3B2C42"/>`);
}

async function lightPark(): Promise<Buffer> {
  const { stage, light, trees, hero, person } = await open({
    camera: { at: [0, 0.78, 0], tall: 5.46, away: 12, tilt: 9 },
    sun: [22, 34, 20],
    light: night,
  });
  trees(
    undefined,
    [-9, -18, 7],
    [-4, -21, 7.5],
    [3, -22, 7],
    [9, -19, 7.5],
    [15, -17, 7],
    [-15, -16, 7],
    [-21, -20, 8],
    [21, -21, 8],
  );
  for (const [x, z] of [
    [-7.2, -4],
    [7.2, -5],
    [-5, -12.5],
    [5, -13],
  ] as const) {
    // Turned by 180 on the right, so the lanterns on both sides reach towards the middle.
    stage.thing(lantern(light), x, z, x < 0 ? 0 : 180);
    // The light hangs under the lantern's arm, half a unit inward: a post at -7.2 gets its light
    // at -6.7. The turn above and this offset depend on the same sign of x.
    stage.lamp([x + (x < 0 ? 0.5 : -0.5), 2.6, z], 3.2, "Honey", 0.8);
  }
  const petals = [
    palette.Rose,
    palette.Honey,
    palette.Snow,
    palette.Apricot,
    mix(palette.Plum, palette.Rose, 0.5),
  ];
  // A widening spiral: each step turns 2.4 radians, close to the golden angle, so the floats
  // spread evenly instead of lining up in rows. The spread grows to about 4.8 across and 4.1 in
  // depth, which stays inside the lake below; more floats or larger steps could land on the grass.
  for (let i = 0; i < 15; i++) {
    const [x, z] = [Math.sin(i * 2.4) * (1 + i * 0.27), -4.5 + Math.cos(i * 2.4) * (0.7 + i * 0.24)];
    stage.thing(krathong(petals[i % 5] ?? palette.Rose), x, z, i * 30, 0.95, -0.08);
    stage.lamp([x, 0.5, z], 0.9, "Apricot", 0.75);
  }
  await hero("pnd", -3, 1.5, 34, { pose: { ...folded, head: [12, 20, 0] }, face: 1 });
  await hero("whl", 3.1, 1.5, -36, { pose: { ...folded, head: [10, -20, 0] } });
  await hero("rab", 5.4, -0.8, -50, { pose: folded, coat: 4, face: 1 });
  person("Firefly", -5.8, -1.6, 50);
  // Remainders scatter these small lights without a random source, so the picture repeats exactly.
  // Heights run from 1.2 to about 4.3; i = 1 lands near x = -7.4, y = 2, z = -8.3. Each third
  // light is Honey, the others Leaf.
  for (let i = 0; i < 16; i++)
    stage.lamp(
      [Math.sin(i * 5.1) * 8, 1.2 + ((i * 37) % 30) / 9, -3 - ((i * 53) % 90) / 10],
      0.5,
      i % 3 ? "Leaf" : "Honey",
      0.7,
    );
  const lake = ovalShape(0, -4.8, 5.8, 5.6);
  // Water fills everything below 0, so unlike the pond there is no band of sand at the bank.
  stage.ground((x, z, far) =>
    lake(x, z) < 0
      ? water(mix(palette.Water, palette.Night, 0.2), [0.5, 0.5, 0.85])(x, z, far)
      : within(lake, grass(), grass(palette.Moss))(x, z, far),
  );
  // The pale disc at x = 1010 stands on the right, the side the stage's light also comes from.
  return stage.print(
    sky({
      tones: ["#1F2148", "#39406F", "#6C6A98"],
      horizon: stage.horizon(),
      hills: ["#2F3560", "#2A3052"],
      seed: 31,
      stars: 110,
      sun: { x: 1010, y: 90, r: 34, tone: "Cream" },
    }),
  );
}

async function colosseum(): Promise<Buffer> {
  const { stage, hero, person } = await open({
    camera: { at: [0, 1.08, 0], tall: 5.81, away: 12, tilt: 6 },
    sun: [-26, 40, 26],
    light: day,
  });
  const wall = mix(palette.Sand, palette.Cream, 0.35);
  // The two side walls are turned 48 and -48 to meet the back wall, which makes three straight
  // runs read as a curve.
  stage
    .thing(arches(6, wall, 3, 4.4), 0, -15)
    .thing(arches(5, wall, 3, 4.4), -14.2, -9.2, 48)
    .thing(arches(5, wall, 3, 4.4), 14.2, -9.2, -48);
  // The upper row is lifted to 4.6, just above the lower row's 4.4, and set slightly farther back.
  // If the lower arches change height, this lift must follow.
  stage
    .thing(arches(6, mix(wall, palette.Apricot, 0.1), 3, 3.2), 0, -16.4, 0, 1, 4.6)
    .thing(arches(5, mix(wall, palette.Apricot, 0.1), 3, 3.2), -15.2, -10.4, 48, 1, 4.6)
    .thing(arches(5, mix(wall, palette.Apricot, 0.1), 3, 3.2), 15.2, -10.4, -48, 1, 4.6);
  for (const [x, c] of [
    [-8, palette.Brick],
    [8, palette.Water],
  ] as const)
    stage.thing(banner(c, palette.Honey, 5), x, -8, x < 0 ? 10 : -10);
  // Turned 64 against the -60 of the opponent, so the two face each other. The pose is written in
  // full because it replaces ease, and the leading leg is the left one here and the right one
  // there.
  await hero("bsn", -2, 1, 64, {
    suit: 2,
    pose: {
      armL: { ahead: 60, up: -20, elbow: 60 },
      armR: { ahead: 30, up: -30, elbow: 80 },
      chest: [8, 0, 0],
      legL: { ahead: 24, out: 8, knee: 18 },
      legR: { ahead: -20, out: 8 },
    },
  });
  await hero("wlf", 2.2, 1, -60, {
    suit: 2,
    coat: 2,
    pose: {
      armL: { ahead: 30, up: -20, elbow: 80 },
      armR: { ahead: 60, up: -10, elbow: 40 },
      chest: [6, 0, 0],
      legR: { ahead: 26, out: 8, knee: 18 },
      legL: { ahead: -20, out: 8 },
    },
  });
  person("Panther", 0, -4.2, 0);
  await hero("cat", -6.2, -3.4, 50, { pose: cheer, face: 1 });
  await hero("mnk", 6.2, -3.4, -50, { pose: cheer, face: 1 });
  stage.ground(
    within(
      ovalShape(0, 0, 6.6, 4.6),
      drifts(mix(palette.Sand, palette.Honey, 0.15), palette.Apricot),
      drifts(palette.Sand, palette.Bark),
      palette.Cream,
      0.12,
    ),
  );
  // An empty hills list leaves the land behind the arches to the walls alone.
  return stage.print(
    sky({
      tones: ["#6FA9E0", "#B9DAEE", "#FBEFD6"],
      horizon: stage.horizon(),
      hills: [],
      seed: 40,
      clouds: 4,
    }),
  );
}

async function snowCamp(): Promise<Buffer> {
  const { stage, light, pines, hero, person } = await open({
    camera: { at: [0, 0.93, 0], tall: 5.54, away: 12, tilt: 6 },
    sun: [-28, 34, 26],
    light: {
      warm: [1.05, 1.03, 1.02],
      shade: [0.58, 0.6, 0.8],
      haze: { colour: [0.86, 0.91, 0.97], from: 12, to: 60, most: 0.85 },
    },
  });
  const frost = mix(palette.Pine, palette.Snow, 0.45);
  pines(
    frost,
    [-15, -14, 8],
    [-11, -20, 9],
    [-6, -24, 9],
    [2, -24, 10],
    [8, -21, 9],
    [14, -15, 8],
    [20, -20, 10],
    [-21, -20, 10],
  );
  stage
    .thing(tent(palette.Brick, palette.Cream, 1.3), -6.4, -8, 24)
    .thing(tent(palette.Water, palette.Cream, 1.25), 6.8, -9, -26);
  // The lamp belongs to the lantern beside it, 0.5 inward from the post at -2.6 as in the other
  // scenes.
  stage
    .thing(snowman(), 3.7, -2.6, -20)
    .thing(lantern(light), -2.6, -7, 0)
    .lamp([-2.1, 2.6, -7], 2, "Honey", 0.5);
  stage.thing(crate(4, palette.Apricot), -3.9, -4.6, 20).thing(barrel(6), -9.4, -5.6);
  await hero("pgn", -1.7, 1.1, 18, { pose: cheer, face: 1 });
  await hero("bat", 0.6, 1.5, -4, { pose: folded, coat: 1, suit: 1 });
  await hero("whl", 5.4, -0.6, -34, { pose: wave, coat: 3 });
  person("Alpaca", -4.5, -1.6, 36);
  stage.ground(drifts(palette.Snow, mix(palette.Sky, palette.Snow, 0.4)));
  // The flakes are flat circles in picture coordinates, not things on the stage. The squared term
  // breaks up the slanted rows that plain multiples would make. For i = 10 this gives x = 3970 %
  // 1280 = 130, y = 2113 % 720 = 673 and radius 1.2. Nothing is random, so the snow falls in the
  // same places on each run.
  const flakes = Array.from({ length: 120 }, (_, i) =>
    flat(
      circle((i * 397) % 1280, (i * 211 + ((i * i) % 97)) % 720, 1.2 + (i % 5) * 0.9),
      "Snow",
      0.5 + (i % 4) * 0.14,
    ),
  ).join("");
  // The flakes go in as a separate argument, apart from the sky, and this is the only scene that
  // passes one.
  return stage.print(
    sky({
      tones: ["#9DBFE2", "#C8DCEE", "#EEF2F4"],
      horizon: stage.horizon(),
      hills: ["#D3E0EC", "#E2EBF2"],
      seed: 51,
      clouds: 3,
    }),
    flakes,
  );
}

/**
 * Only the haze is set, and it starts at 30, farther off than in the other scenes, so the sea
 * stays clear well into the distance.
 */
async function crystalBeach(): Promise<Buffer> {
  const { stage, hero, person } = await open({
    camera: { at: [0, 0.78, 0], tall: 5.46, away: 12, tilt: 8 },
    sun: [24, 40, 26],
    light: { haze: { colour: [0.75, 0.88, 0.93], from: 30, to: 160, most: 0.6 } },
  });
  const hues = [
    palette.Sky,
    mix(palette.Rose, palette.Snow, 0.3),
    mix(palette.Plum, palette.Rose, 0.45),
    mix(palette.Water, palette.Snow, 0.3),
  ];
  // The hues repeat after four crystals, while the seeds 2 to 9 keep all eight shapes apart.
  for (const [i, [x, z, tall]] of (
    [
      [-8.4, -4, 3],
      [-6.8, -5.4, 2],
      [8.6, -6, 3.6],
      [7, -4, 1.8],
      [-12, -9, 4.4],
      [12.6, -11, 4.6],
      [2, -12, 2],
      [-4, -15, 2.6],
    ] as const
  ).entries())
    stage.thing(crystal(i + 2, hues[i % 4] ?? palette.Sky, tall), x, z, 0, 1);
  stage.thing(parasol(palette.Brick, palette.Cream), 4.6, -0.6, 0, 1.1);
  stage.mesh(box({ size: [0.9, 0.06, 1.9], colour: palette.Apricot, bevel: 0.02 }), {
    at: [4.8, 0, 0.4],
    turn: [0, 20, 0],
  });
  stage.thing(sailboat(mix(palette.Bark, palette.Apricot, 0.2), palette.Cream), -2, -11, 16);
  await hero("chm", -1.9, 1.3, 18, { pose: wave, coat: 1 });
  await hero("whl", 0.5, 0.4, -4, { pose: cheer, face: 1 });
  await hero("cat", 2.9, 1.5, -20, { pose: sits, coat: 3, face: 1 });
  person("Koala", -4.7, -0.4, 36);
  // A waving coastline, negative on the sea side. The line where it is 0 lies at z = -3.2 for x =
  // 0 and swings by 0.9 either way, between -4.1 and -2.3.
  const shore = (x: number, z: number) => z + 3.2 + Math.sin(x * 0.45) * 0.9;
  // At x = 0 this gives water beyond z = -3.5, a snow-white strip of foam up to -3.2, and sand
  // from there towards the viewer.
  stage.ground((x, z, far) =>
    shore(x, z) < -0.3
      ? water(mix(palette.Water, palette.Sky, 0.2), [0.72, 0.87, 0.95])(x, z, far)
      : within(shore, () => palette.Snow, drifts(mix(palette.Sand, palette.Cream, 0.4), palette.Apricot))(
          x,
          z,
          far,
        ),
  );
  return stage.print(
    sky({
      tones: ["#5FA8DF", "#A9D7EC", "#E8F3EE"],
      horizon: stage.horizon(),
      hills: [],
      seed: 61,
      clouds: 5,
    }),
  );
}

async function underground(): Promise<Buffer> {
  const { stage, light, hero, person } = await open({
    camera: { at: [0, 0.98, 0], tall: 5.46, away: 12, tilt: 7 },
    sun: [-14, 40, 26],
    light: {
      warm: [1.18, 1, 0.84],
      shade: [0.55, 0.47, 0.68],
      haze: { colour: [0.3, 0.27, 0.48], from: 13, to: 36, most: 0.75 },
    },
  });
  const rock = mix(palette.Stone, palette.Plum, 0.3);
  // Seventeen rocks form the cave wall along an arc. Dividing by 16, not 17, makes the last one
  // land exactly on the far end at 1.25 radians. The middle one, i = 8, has tall = 7 and stands at
  // x = 0, z = -14. Neighbours are closer together than a rock is wide, which leaves no gaps.
  for (let i = 0; i < 17; i++) {
    const angle = -1.25 + (i / 16) * 2.5;
    const tall = 4 + ((i * 37) % 10) / 2;
    stage.mesh(
      blob({
        size: [4.4, tall * 1.6, 4],
        colour: mix(rock, palette.Night, ((i * 13) % 7) / 20),
        detail: 1,
        lumps: 0.25,
        seed: i,
      }),
      { at: [Math.sin(angle) * 12.5, tall * 0.4, 1 - Math.cos(angle) * 15] },
    );
  }
  const gems = [
    palette.Water,
    palette.Rose,
    palette.Honey,
    mix(palette.Plum, palette.Rose, 0.4),
    palette.Leaf,
  ];
  for (const [i, [x, z, tall]] of (
    [
      [-7, -5, 2.4],
      [7.4, -6, 2.8],
      [-3.4, -10, 2.2],
      [3, -10.5, 2.6],
      [9, -2.4, 1.6],
      [-9, -1.6, 1.6],
    ] as const
  ).entries()) {
    stage.thing(crystal(i + 12, gems[i % 5] ?? palette.Water, tall), x, z);
    // The light sits halfway up its crystal and grows with it: a height of 2.4 gives y = 1.2 and a
    // size of 2.64. This colour list must keep the order of gems, since both are picked by i % 5.
    stage.lamp(
      [x, tall * 0.5, z + 0.5],
      tall * 1.1,
      (["Water", "Rose", "Honey", "#B07AA0", "Leaf"] as const)[i % 5],
      0.55,
    );
  }
  for (const x of [-5, 5]) {
    stage.thing(lantern(light, 2.6), x, -4, x < 0 ? 0 : 180);
    stage.lamp([x + (x < 0 ? 0.5 : -0.5), 2.3, -4], 3.2, "Honey", 0.8);
  }
  // The rails lie at x = -0.5 and 0.9, so the track is centred on 0.2, the same middle the
  // sleepers and the cart use.
  for (const x of [-0.7, 0.7])
    stage.mesh(box({ size: [0.1, 0.08, 16], colour: palette.Stone, bevel: 0 }), { at: [x + 0.2, 0.06, -8] });
  // Twelve sleepers run from z = -1.4 back to -13.5, within the length of the rails. They are 0.07
  // thick and the rails start at 0.06, so the rails bite slightly into the wood instead of
  // floating.
  for (let i = 0; i < 12; i++)
    stage.mesh(box({ size: [2.1, 0.07, 0.3], colour: palette.Bark, bevel: 0 }), {
      at: [0.2, 0, -1.4 - i * 1.1],
    });
  stage.mesh(
    box({
      size: [1.9, 1, 1.7],
      colour: mix(palette.Bark, palette.Apricot, 0.15),
      bevel: 0.06,
      taper: [1.2, 1.15],
    }),
    { at: [0.2, 0.42, -5] },
  );
  // Four gems make the lower row at y = 1.5, just over the cart's rim at 1.42. The last three
  // start again from the left, 0.24 higher, to form a heap.
  for (let i = 0; i < 7; i++)
    stage.mesh(blob({ size: [0.6, 0.5, 0.6], colour: gems[i % 5] ?? palette.Honey, detail: 0, seed: i }), {
      at: [-0.45 + (i % 4) * 0.44, 1.5 + (i > 3 ? 0.24 : 0), -4.9 + (i % 2) * 0.4],
    });
  await hero("mol", -2.1, 1.2, 24, { pose: wave });
  await hero("rab", 2.3, 1.2, -22, { pose: points, coat: 2, suit: 1 });
  person("Mouse", -4.6, -1.2, 40);
  person("Warthog", 4.6, -1.4, -38);
  stage.ground(drifts(mix(rock, palette.Bark, 0.35), palette.Night));
  return stage.print(`<rect width="1280" height="720" fill="#241E36"/>`);
}

/**
 * The trees are 10 to 13 tall in a view only 5.54 high, so trunks and lower branches fill the
 * background. The haze is complete by 50 and closes the wood behind them.
 */
async function forestCamp(): Promise<Buffer> {
  const { stage, trees, pines, hero, person } = await open({
    camera: { at: [0, 0.93, 0], tall: 5.54, away: 12, tilt: 6 },
    sun: [-30, 40, 14],
    light: {
      warm: [1.1, 1.05, 0.88],
      shade: [0.5, 0.5, 0.6],
      haze: { colour: mix(palette.Leaf, palette.Cream, 0.5), from: 12, to: 50, most: 0.75 },
    },
  });
  trees(
    palette.Moss,
    [-9, -11, 10],
    [9.5, -12, 10.5],
    [-16, -16, 12],
    [16, -17, 12],
    [-3, -20, 11],
    [5, -21, 11],
  );
  pines(undefined, [-12, -23, 13], [0, -27, 13], [12, -25, 13], [22, -22, 13], [-23, -22, 13]);
  stage
    .thing(tent(palette.Honey, palette.Cream, 1.35), 5.6, -7.4, -24)
    .thing(tent(palette.Moss, palette.Cream, 1.2), -5.8, -7.8, 26);
  stage.thing(campfire(), 0, -2.2, 0, 1.2).lamp([0, 0.8, -2], 2.2, "Apricot", 0.5);
  // The two boards differ by 180, so they point in opposite directions from one post.
  stage
    .thing(
      signpost([
        [-8, palette.Brick],
        [172, palette.Honey],
      ]),
      -3.5,
      -4.6,
      20,
    )
    .thing(stone(4, 1), -7, -3)
    .thing(bush(6, 1.6, palette.Moss, palette.Honey), 8, -4)
    .thing(bush(9, 1.3, palette.Moss, palette.Rose), -8.6, -5);
  await hero("pnd", -2.6, 0.6, 30, { pose: sits, face: 1 });
  await hero("shp", 2.5, 0.5, -32, { pose: sits, coat: 1 });
  await hero("wlf", 4.7, -1.2, -44, { pose: wave, coat: 4 });
  person("Bear", -4.9, -1.6, 44);
  person("Fox", 1.6, -5, -14);
  stage.ground(
    within(
      ovalShape(0, -2.6, 6, 4.6),
      drifts(mix(palette.Sand, palette.Bark, 0.25), palette.Moss),
      grass(palette.Moss),
      undefined,
    ),
  );
  return stage.print(
    sky({
      tones: ["#8FC1D8", "#CFE6D6", "#F4F0CF"],
      horizon: stage.horizon(),
      hills: ["#A9C79A", "#8FB27C"],
      seed: 71,
      clouds: 2,
    }),
  );
}

/**
 * These are the functions themselves, so nothing is drawn until one is called, and each call opens
 * a stage of its own. A scene inserted in the middle shifts the number of those after it.
 */
export const scenes = [
  brindleGreen, pond, guildPlain, mainStreet, centralSquare, library,
  lightPark, colosseum, snowCamp, crystalBeach, underground, forestCamp,
] as const; // biome-ignore format: in the order of their numbers
