// The four camps that the airship flies to: snow, beach, diggings (for two towns) and giant trees.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { fossil, iceTowers } from "../maps/landmarks";
import { makeTown, type TownSpec } from "../maps/make-town";
import { water } from "../maps/materials";
import { airship, campfire, tent } from "../maps/monuments";
import {
  blend,
  circle,
  lane,
  rectangle,
  rolling,
  type Shape,
  type Spot,
  smooth,
  towards,
  union,
} from "../maps/plan";
import { bush, stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { barrel, bench, crate, lightOf, stall } from "../maps/things";
import type { Home, Trees } from "../maps/town";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

/** What every camp has: the airship beside its pilot, and somebody's luggage. */
function moor(builder: MapBuilder, glow: GlbMaterial, cloth: Colour, ship: Spot = [15.5, 15.5]): void {
  // Pairs are x and z on the map. The default berth, 15.5 15.5, lies just past the lane that ends
  // at 14 13 in both the snow camp and the forest, so moving one means moving the other.
  builder.stand(airship(cloth, glow), ship, { turn: 50 });
  // The index picks the piece of luggage: 0 is an apricot crate, 1 a barrel and 2 a crate in its
  // default colour, turned by 0, 40 and 80 degrees.
  for (const [i, spot] of pairs("8.6 10.4, 9.6 9.2, -9.4 3.2").entries())
    builder.stand(i === 1 ? barrel(i) : crate(i, i ? undefined : palette.Apricot), spot, { turn: i * 40 });
}

/** Hills round a floor that is level where people walk. */
const basin = (level: Shape, seed: number, high: number) => (x: number, z: number) => {
  // Hills start 24 metres from the origin and reach full height at 90. The lanes handed in by the
  // snow camp and the forest end inside those 24 metres, so this term leaves them level.
  const away = Math.hypot(x, z);
  // A shape is negative inside its outline and grows outwards. `flat` is therefore 0 on the level
  // floor, which switches the rolling off there, and 1 from eight metres outside it.
  const flat = smooth(0, 8, level(x, z));
  return (
    townGround +
    rolling(x, z, seed) * 0.6 * flat +
    smooth(24, 90, away) * (high + rolling(x, z, seed + 3) * high * 0.5)
  );
};

// --- Snow Camp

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

/**
 * Half as high as it is wide, so that it lies on a stone like a lid.
 */
const snowCap = (wide: number): Mesh =>
  place(blob({ size: [wide, wide * 0.5, wide], colour: palette.Snow, detail: 1, flat: 0.2 }), {});

/**
 * `tracks` is used three times: it levels the ground, colours the trodden snow and marks what is
 * paved. A lane changed there changes all three together. The bluer circle at 1.5 21 is the ice
 * under the towers that `furnish` puts on the same spot.
 */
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
    // The fire burns at the origin, where all the lanes meet; the benches take their turn from
    // that same point.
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
    // Nose and eyes lie on the +z side of the model, so the turn decides where the face looks. The
    // solid is one plain box, a little slimmer than the lowest ball and about as high as the hat,
    // which ends at 2.52 + 0.5 = 3.02.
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
    // Only the mesh of the stone is taken. The solid is given anew as a box, so the snow cap has
    // no part in collisions.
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

// --- Crystal Beach

const shore = 20;
/**
 * `shore` is a place on the z axis, but this is a height: the level of the water's surface, from
 * which the sea floor, the beach and the pier are all measured.
 */
const sea = 46;
/** Where the grass ends. */
const sands = union(circle(0, 4, 13), circle(12, 8, 10), circle(-13, 9, 9));

/** North of the beach lies the sea. In the middle the water stays shallow for five metres. */
function beachHeight(x: number, z: number): number {
  // The hills rise only in the south. Positive z counts as 0 in the distance, and the last factor
  // fades from 1 at z -30 to 0 at z 10. At 0 -65 the distance is 65, halfway from 30 to 100, so
  // the hill there is about 5 metres plus half of the rolling part.
  const inland =
    townGround +
    rolling(x, z, 31) * 0.4 * smooth(0, 8, sands(x, z)) +
    smooth(30, 100, Math.hypot(x, Math.min(0, z))) * (10 + rolling(x, z, 5) * 5) * smooth(10, -30, z);
  // Between z 8 and z 15 the land runs over into an even strip 0.85 above the water. From z 15 to
  // the shore the height is the same for every x, whatever the hills behind it do.
  const strip = blend(inland, sea + 0.85, smooth(8, 15, z));
  if (z < shore) return strip;
  // Ten metres of the shore, from x -1 to 9, get a floor only 0.2 under the water; on both sides
  // of them it lies 1.2 deep at once.
  const shallow = x > -1 && x < 9 ? sea - 0.2 : sea - 1.2;
  const edge = blend(strip, shallow, smooth(shore, shore + 0.8, z));
  // The second step, from z 25 to 25.8, brings the whole width to 1.4 under the water. In the
  // shallow part the floor thus goes from 46.85 on the strip to 45.8 at z 20.8 and 44.6 at z 25.8,
  // and sinks by up to 3 metres more between z 34 and z 90.
  return blend(edge, sea - 1.4, smooth(shore + 5, shore + 5.8, z)) - smooth(34, 90, z) * 3;
}

const palm = (seed: number, tall: number): Thing => {
  // The same seed gives the same palm. Numbers are drawn in a fixed order, lean first, then the
  // sideways shift, then two for each frond, so an extra draw in between changes all that comes
  // after it.
  const next = seededRandom(seed);
  const lean = 0.7 + next();
  // The point where everything meets: the trunk ends here, and fronds and nuts are placed from it.
  // The lean is 0.7 to 1.7 metres along x, with at most 0.4 to either side along z.
  const top = [lean, tall, (next() - 0.5) * 0.8] as const;
  const fronds = Array.from({ length: 8 }, (_, i) => {
    const leaf = slab({
      outline: pairs("0 0, 0.9 0.32, 1.9 0.1, 2.5 -0.5, 1.7 -0.2, 0.8 -0.06"),
      depth: 0.34,
      colour: i % 2 ? palette.Moss : palette.Leaf,
    });
    // The leaf is drawn along +x from its stem. The turn about y spreads eight of them 45 degrees
    // apart, with up to 14 more by chance, and the tilt of -8 to -22 lets the tips hang.
    return place(leaf, { at: top, turn: [0, i * 45 + next() * 14, -8 - next() * 14] });
  });
  // The trunk starts 0.3 below the ground, so no gap shows at its foot on a slope.
  const trunk = tube({
    path: [[0, -0.3, 0], [lean * 0.15, tall * 0.4, 0], [lean * 0.55, tall * 0.75, top[2] * 0.5], top],
    radius: [0.26, 0.19, 0.16, 0.13],
    colour: mix(palette.Bark, palette.Sand, 0.4),
    sides: 6,
    round: false,
  });
  const nuts = triples("0.2 -0.2 0.1, -0.16 -0.22 0.14, 0 -0.24 -0.2").map(([x, y, z]) =>
    place(blob({ size: [0.26, 0.28, 0.26], colour: palette.Bark, detail: 0 }), {
      at: [top[0] + x, top[1] + y, top[2] + z],
    }),
  );
  // Only the foot is solid. The box stands upright and ignores the lean, so one can walk beneath
  // the crown.
  return {
    mesh: paintLight(merge(trunk, ...fronds, ...nuts), { shade: 0.6 }),
    solid: box({ size: [0.5, 3, 0.5], bevel: 0 }),
  };
};

/** With a towel in its shade. */
const parasol = (cloth: Colour): Thing => ({
  mesh: merge(
    place(
      merge(
        box({ size: [0.07, 2.4, 0.07], colour: palette.Cream, bevel: 0 }),
        lathe({ profile: pairs("0 2.2, 1.4 2.05, 0.8 2.45, 0 2.6"), colour: cloth, sides: 8, crease: 20 }),
      ),
      { turn: [8, 0, 0] },
    ),
    place(box({ size: [0.9, 0.04, 1.8], colour: mix(cloth, palette.Snow, 0.5), bevel: 0 }), {
      at: [0.8, 0.02, 0.4],
    }),
  ),
  solid: box({ size: [0.2, 2, 0.2], bevel: 0 }),
});

/**
 * Some shapes here are half-planes: `11 - z` is negative, and so inside, wherever z is above 11;
 * at z 15 it gives -4. The sand thus runs on to the north without an end, and the wet colour
 * starts 0.4 past the shore line, where the floor is already dropping.
 */
const beach: TownSpec = {
  id: 33,
  height: beachHeight,
  patches: [
    { shape: (_x, z) => 11 - z, colour: mix(palette.Sand, palette.Cream, 0.3), play: 0.25 },
    { shape: (_x, z) => shore + 0.4 - z, colour: mix(palette.Sand, palette.Water, 0.4), play: 0.2 },
    { shape: rectangle(0, 9, 34, 6, 0, 2.5), colour: mix(palette.Sand, palette.Cream, 0.3), play: 0.25 },
    { shape: sands, colour: mix(palette.Sand, palette.Cream, 0.22), play: 0.25 },
  ],
  paved: union(sands, (_x, z) => 10 - z),
  beyond: { shape: (_x, z) => shore + 0.4 - z, colour: mix(palette.Sand, palette.Water, 0.55) },
  accent: palette.Water,
  lamps: pairs("11 17, -12 16.6"),
  flowers: [palette.Rose, palette.Honey],
  tufts: 70,
  woods: 0,
  edge: 46,
  triangles: 2600,
  furnish(builder, glow) {
    // The default berth would put the ship right in front of the pier, which runs along x 15.5
    // from about z 18.
    moor(builder, glow, palette.Water, [18, 9.4]);
    // There is one colour for each of the three spots; the fallback satisfies the type of an
    // indexed read and would make a fourth parasol rose.
    for (const [i, spot] of pairs("-3.6 6, 3.4 12.6, -1.6 13.4").entries())
      builder.stand(parasol([palette.Rose, palette.Honey, palette.Water][i] ?? palette.Rose), spot, {
        turn: i * 130,
      });
    // The surface begins 0.4 before the shore line, where the sand is still 0.85 above the water,
    // so its edge is hidden inside the beach.
    const corners = pairs("-160 19.6, 160 19.6, 160 154, -160 154");
    const surface = slab({
      outline: corners.map(([x, z]) => [x, z - 80] as const),
      depth: 0.02,
      colour: mix(palette.Water, palette.Sky, 0.3),
    });
    // Model space has z the other way round from the map. The slab is drawn upright, and the turn
    // of -90 lays it down and flips its second axis: map z 19.6 becomes -60.4 in the outline, 60.4
    // after the turn and -19.6 after the shift by -80.
    builder.nodes.push({ name: "Sea", at: [0, sea, -80], turn: [-90, 0, 0], mesh: surface, material: water });
    pairs("-16 5, -20 10, 22 3, 26 9, -8 2.4, 9.5 2, 25 16, -26 15.6").forEach((spot, i) => {
      builder.stand(palm(i + 3, 5 + (i % 3) * 0.9), spot, { turn: i * 77 });
    });
    // The pier: its deck lies one metre above the water, and nobody casts through planks.
    const wood = mix(palette.Bark, palette.Sand, 0.45);
    // Fifteen planks at one-metre steps, from z 18.4 to 32.4. Each is 0.94 deep, which leaves a
    // gap of 6 centimetres. Its underside is at 0.84 and it is 0.16 thick, which makes the one
    // metre above the water.
    for (let i = 0; i < 15; i++) {
      const z = 18.4 + i;
      const plank = place(
        box({ size: [3, 0.16, 0.94], colour: mix(wood, palette.Plum, (i % 3) * 0.05), bevel: 0 }),
        { at: [15.5, sea + 0.84, -z] },
      );
      // The height is fixed from the sea and not from the ground, which falls away under the pier.
      // Each plank is handed over twice: here to be seen, and in the next call to be an obstacle.
      builder.add(plank);
      builder.block(plank);
      // Posts stand at planks 0, 4, 8 and 12, in pairs just inside the edges of the deck. They
      // reach from 2 metres below the water to 1.4 above it, so their feet are in the sea floor
      // and their heads stick out 0.4 over the planks.
      if (i % 4 === 0)
        for (const x of [14.1, 16.9])
          builder.add(
            place(box({ size: [0.3, 3.4, 0.3], colour: palette.Bark, bevel: 0 }), { at: [x, sea - 2, -z] }),
          );
    }
    builder.stand(tent([palette.Water, palette.Snow], 2.2), [-12.6, 8], {
      turn: towards([-12.6, 8], [0, 0]),
    });
    builder.stand(
      stall([palette.Water, palette.Cream], [palette.Apricot, palette.Rose, palette.Honey]),
      [-9.2, 14.6],
      { turn: towards([-9.2, 14.6], [-4, 12]) },
    );
    // Boats drawn up on the sand, and shells that children have sorted by size.
    for (const [i, spot] of pairs("-19.6 16.8, 7.4 15.2").entries()) {
      // The outline is the boat seen from the side, 1.1 metres thick across. The small box is the
      // seat.
      const hull = merge(
        slab({
          outline: pairs("-1.7 0.7, -1.2 0, 1.2 0, 1.9 0.8, 1.6 0.74, -1.5 0.62"),
          depth: 1.1,
          colour: i ? palette.Brick : palette.Sky,
          bevel: 0.1,
        }),
        place(box({ size: [0.3, 0.06, 1], colour: wood, bevel: 0 }), { at: [0.3, 0.56, 0] }),
      );
      builder.stand(
        { mesh: paintLight(hull, { shade: 0.4 }), solid: box({ size: [3, 1.1, 1.1], bevel: 0 }) },
        spot,
        { turn: 30 + i * 110 },
      );
    }
    // Each shell is larger than the one before, with a rim radius from 0.09 to 0.27, and they lie
    // 0.46 apart with a slight wave. They have no solid, so feet pass over them.
    for (let i = 0; i < 7; i++)
      builder.stand(
        {
          mesh: lathe({
            profile: [
              [0.05 + i * 0.02, 0],
              [0.09 + i * 0.03, 0.05],
              [0, 0.1 + i * 0.02],
            ],
            colour: i % 2 ? palette.Rose : palette.Cream,
            sides: 6,
          }),
        },
        [1.4 + i * 0.46, 16.4 + Math.sin(i) * 0.2],
      );
    for (const [i, spot] of pairs("-24 18.6, 24 19, -3 13, 28 17").entries())
      builder.stand(stone(i + 4, 1 + (i % 2) * 0.8), spot);
    for (const [i, spot] of pairs("-9 -8, 10 -5, -17 1").entries())
      builder.stand(bush(i + 2, 1.4, palette.Moss, palette.Rose), spot);
  },
};

// --- Diggings

const pits = union(rectangle(-19, -5, 12, 14, 12, 3), rectangle(19, -9, 12, 12, -8, 3));
const yard = union(rectangle(0, 3, 20, 16, 0, 2), rectangle(3, -12, 5, 16, 0, 1));
/**
 * The ground as it would be without any digging. `digHeight` lowers it by 2.6 inside the pits; the
 * walls slope over 2.8 metres, from 0.4 outside a pit's outline to 2.4 inside it.
 */
const rim = basin(yard, 41, 15);
const digHeight = (x: number, z: number): number =>
  blend(rim(x, z) - 2.6, rim(x, z), smooth(-2.4, 0.4, pits(x, z)));

const ore = (seed: number, of: Colour): Thing => {
  const next = seededRandom(seed);
  // Every crystal draws six numbers: its length first, from 0.9 to 1.4, then two for its place and
  // three for its turn. Changing that order reshapes all finds, although their seeds stay the
  // same.
  const crystals = Array.from({ length: 5 }, () =>
    place(
      lathe({
        profile: [
          [0.16, 0],
          [0.2, 0.4],
          [0, 0.9 + next() * 0.5],
        ],
        colour: of,
        sides: 5,
        crease: 20,
      }),
      {
        at: [(next() - 0.5) * 0.9, 0, (next() - 0.5) * 0.7],
        turn: [(next() - 0.5) * 50, next() * 360, (next() - 0.5) * 50],
      },
    ),
  );
  return {
    mesh: paintLight(merge(stone(seed, 1.5, palette.Stone).mesh, ...crystals), { shade: 0.4 }),
    solid: box({ size: [1.3, 1.4, 1.2], bevel: 0 }),
  };
};

/**
 * Adding to a shape shrinks it and subtracting widens it. `pits - 0.9` therefore colours a border
 * 0.9 metres round each pit, and `pits + 2`, painted later, colours only the floor two metres in
 * from the edge.
 */
const digging: TownSpec = {
  id: 34,
  height: digHeight,
  patches: [
    { shape: circle(4, 26, 13), colour: mix(palette.Sand, palette.Bark, 0.36) },
    { shape: (x, z) => pits(x, z) - 0.9, colour: mix(palette.Sand, palette.Bark, 0.55), play: 0.2 },
    { shape: (x, z) => pits(x, z) + 2, colour: mix(palette.Bark, palette.Plum, 0.3), play: 0.3 },
    { shape: yard, colour: mix(palette.Sand, palette.Cream, 0.1), play: 0.25 },
  ],
  paved: union(yard, pits),
  accent: palette.Honey,
  base: mix(palette.Sand, palette.Bark, 0.25),
  hills: mix(palette.Bark, palette.Plum, 0.3),
  trees: { round: [], pine: triples("-24 18 5.4, 26 12 5.8, 8 -26 5.6, -10 -24 5.2") },
  lamps: pairs("-11 -9, 12.4 -2, 8.4 4"),
  flowers: [palette.Honey],
  tufts: 46,
  woods: 14,
  edge: 42,
  furnish(builder, glow) {
    moor(builder, glow, palette.Honey);
    // The day's finds, heaped up in the yard.
    builder.stand(ore(21, palette.Sky), [-0.6, 0.4], { scale: 1.7 });
    builder.stand(ore(22, palette.Rose), [1.8, -0.6], { scale: 1.1 });
    for (const [i, spot] of pairs("-3 -1.4, -2.6 -2.6, 3.2 1.4").entries())
      builder.stand(crate(i + 5, palette.Sky), spot, { turn: i * 25 });
    builder.stand(fossil(), [2.5, 24], { turn: 14, scale: 1.25 });
    // Rails run from one pit to the other; a cart waits on them.
    const iron = mix(palette.Ink, palette.Stone, 0.35);
    const rail: Mesh[] = [];
    // Both ends count, so there are 25 sleepers, and the irons are 25 long to reach half a metre
    // past the outer ones. These meshes are in model space: z 11 here is z -11 on the map.
    for (let x = -12; x <= 12; x += 1)
      rail.push(
        place(box({ size: [0.3, 0.1, 1.6], colour: palette.Bark, bevel: 0 }), {
          at: [x, townGround - 0.02, 11],
        }),
      );
    // The irons start at 0.08, exactly the top of the sleepers, which are 0.1 high from -0.02.
    // They are one metre apart, as are the wheels of the cart.
    for (const side of [-0.5, 0.5])
      rail.push(
        place(box({ size: [25, 0.1, 0.1], colour: iron, bevel: 0 }), {
          at: [0, townGround + 0.08, 11 + side],
        }),
      );
    builder.add(merge(...rail), { name: "Stones" });
    const cart = merge(
      place(box({ size: [1.7, 0.9, 1.1], colour: iron, bevel: 0.06, taper: [1.15, 1.15] }), {
        at: [0, 0.4, 0],
      }),
      ...pairs("-0.5 0.5, 0.5 0.5, -0.5 -0.5, 0.5 -0.5").map(([x, z]) =>
        place(
          lathe({
            profile: [
              [0.26, -0.06],
              [0.26, 0.06],
              [0, 0.06],
            ],
            colour: palette.Ink,
            sides: 8,
          }),
          { at: [x, 0.34, z], turn: [90, 0, 0] },
        ),
      ),
      ...triples("-0.4 1.4 0.1, 0.1 1.5 -0.2, 0.5 1.36 0.2, 0 1.4 0.3").map((at, i) =>
        place(
          blob({
            size: [0.6, 0.5, 0.5],
            colour: i % 2 ? palette.Apricot : palette.Stone,
            detail: 0,
            seed: i,
          }),
          { at },
        ),
      ),
    );
    // This spot is on the map, so -11 puts the cart over the rails built at model z 11. It needs
    // no turn, since cart and rails both run along x.
    builder.stand({ mesh: paintLight(cart), solid: box({ size: [1.9, 1.8, 1.3], bevel: 0 }) }, [-6, -11]);
    // A crane over the eastern pit.
    const crane = merge(
      ...[-0.8, 0.8].map((x) =>
        place(box({ size: [0.26, 4.6, 0.26], colour: palette.Bark, bevel: 0 }), {
          at: [x, 0, 0],
          turn: [0, 0, x > 0 ? 10 : -10],
        }),
      ),
      place(box({ size: [0.26, 0.26, 5.4], colour: palette.Bark, bevel: 0 }), { at: [0, 4.3, 1.4] }),
      tube({ path: triples("0 4.3 3.9, 0 1.8 3.9"), radius: 0.04, colour: palette.Sand, sides: 3 }),
      place(
        lathe({
          profile: [
            [0.3, 0],
            [0.42, 0.5],
            [0.36, 0.5],
            [0, 0.2],
          ],
          colour: mix(palette.Bark, palette.Apricot, 0.3),
          sides: 8,
          crease: 30,
        }),
        { at: [0, 1.3, 3.9] },
      ),
    );
    // The legs tilt by 10 degrees towards each other and, being 4.6 long, meet over the middle:
    // 4.6 times the sine of 10 degrees is 0.8. The arm points along +z, so the turn swings the
    // bucket 3.9 metres out towards the pit. Only the legs are solid.
    builder.stand(
      { mesh: paintLight(crane, { shade: 0.6 }), solid: box({ size: [2, 3, 0.6], bevel: 0 }) },
      [11.4, -7],
      { turn: towards([11.4, -7], [19, -9]) },
    );
    // Four colours go round seven spots, so the first three come twice. The seeds 2 to 8 keep
    // these finds different from the two in the yard.
    pairs("-19 -3, -22 -8, 20 -8, 17 -12, 25 2, -13 17, 14 -20").forEach((spot, i) => {
      builder.stand(
        ore(i + 2, [palette.Sky, palette.Apricot, palette.Rose, palette.Honey][i % 4] ?? palette.Sky),
        spot,
      );
    });
    builder.stand(tent([palette.Sand, palette.Honey], 2.5), [-12.6, 6], {
      turn: towards([-12.6, 6], [0, 0]),
    });
    builder.stand(tent([palette.Bark, palette.Sand], 2.3), [-11, 13.6], {
      turn: towards([-11, 13.6], [0, 0]),
    });
    builder.stand(
      stall([palette.Honey, palette.Bark], [palette.Apricot, palette.Stone, palette.Sky]),
      [-8.4, 10.6],
      { turn: towards([-8.4, 10.6], [0, 0]) },
    );
  },
};

// --- Forest Camp

/** A tree in which a family could live, and does. */
function giant(seed: number, glow: GlbMaterial, home: boolean): Thing {
  const next = seededRandom(seed);
  // Between 15 and 19 metres. The upper trunk and the crowns are measured from this, while door,
  // windows and solid have fixed heights and fit any tree.
  const tall = 15 + next() * 4;
  const wood = mix(palette.Bark, palette.Plum, 0.18);
  const trunk = lathe({
    profile: [
      [3.1, -0.5],
      [2.1, 0.7],
      [1.7, 3],
      [1.45, tall * 0.6],
      [0.9, tall],
    ],
    colour: wood,
    sides: 9,
    crease: 70,
  });
  // Each root leaves the trunk at 1.5 metres and ends 0.2 under the ground. The chance part of the
  // turn is at most 30 of the 72 degrees, so two neighbours stay at least 42 apart.
  const roots = Array.from({ length: 5 }, (_, i) =>
    place(
      tube({
        path: triples("1.2 1.5 0, 2.8 0.5 0, 4.4 -0.2 0"),
        radius: [0.6, 0.46, 0.16],
        colour: wood,
        sides: 5,
        round: false,
      }),
      { turn: [0, i * 72 + next() * 30, 0] },
    ),
  );
  // The first three crowns sit 2.8 metres off the trunk, 2.2 radians apart; for the fourth the
  // factor is 0, which centres it on top. With a trunk of 15 metres they are placed at 14, 16.1,
  // 18.2 and 20.3, growing smaller and lighter upwards.
  const crowns = Array.from({ length: 4 }, (_, i) =>
    place(
      blob({
        size: [9 - i, 5.4, 8.6 - i],
        colour: mix(palette.Moss, palette.Leaf, i * 0.25),
        detail: 1,
        lumps: 0.12,
        seed: seed + i,
      }),
      {
        at: [
          Math.sin(i * 2.2 + seed) * 2.8 * (i < 3 ? 1 : 0),
          tall - 1 + i * 2.1,
          Math.cos(i * 2.2 + seed) * 2.8 * (i < 3 ? 1 : 0),
        ],
      },
    ),
  );
  // A honey frame, a brick door slightly in front of it and two round windows, all on the +z side.
  // The third number of each window's triple is not read; 1.5 is used for both.
  const door = merge(
    place(
      slab({
        outline: pairs("-0.75 0, 0.75 0, 0.75 1.5, 0.5 2.1, 0 2.3, -0.5 2.1, -0.75 1.5"),
        depth: 0.3,
        colour: palette.Honey,
      }),
      { at: [0, 0.1, 1.95] },
    ),
    place(
      slab({
        outline: pairs("-0.55 0, 0.55 0, 0.55 1.4, 0.36 1.9, 0 2.05, -0.36 1.9, -0.55 1.4"),
        depth: 0.14,
        colour: palette.Brick,
      }),
      { at: [0, 0.1, 2.08] },
    ),
    ...triples("0.2 4.4 0, -0.5 6.6 0").map(([x, y]) =>
      place(
        lathe({
          profile: [
            [0.5, 0],
            [0.5, 0.14],
            [0, 0.14],
          ],
          colour: [1, 0.86, 0.5],
          sides: 8,
        }),
        { at: [x, y, 1.5], turn: [90, 0, 0] },
      ),
    ),
  );
  // The door joins after the light is painted, so doors and windows keep their full colours.
  // Without a home, `home &&` yields false, which spreads to nothing, and the tree has no glowing
  // part. The solid covers the trunk to a radius of 2.2; outer roots and crowns do not block.
  return {
    mesh: merge(paintLight(merge(trunk, ...roots, ...crowns), { shade: 3 }), ...(home ? [door] : [])),
    ...(home && { parts: [[lightOf([0, 2.7, 2.3], 1.1, 3), glow]] as const }),
    solid: lathe({
      profile: [
        [2.2, -1],
        [2.2, 5],
        [0, 5],
      ],
      sides: 8,
    }),
  };
}

/**
 * All measures grow with `tall`, and the cap sits at 0.58 of it, just below the end of the stalk
 * at 0.6, so no gap shows. The seed matters only as odd or even, for the colour. Mushrooms up to
 * one metre have no solid and can be walked through.
 */
const mushroom = (seed: number, tall: number): Thing => ({
  mesh: paintLight(
    merge(
      lathe({
        profile: [
          [0.2 * tall, -0.1],
          [0.13 * tall, tall * 0.6],
        ],
        colour: palette.Cream,
        sides: 7,
      }),
      place(
        lathe({
          profile: [
            [0.16 * tall, 0],
            [0.5 * tall, -0.04],
            [0.44 * tall, 0.2 * tall],
            [0, 0.36 * tall],
          ],
          colour: seed % 2 ? palette.Brick : palette.Apricot,
          sides: 9,
        }),
        { at: [0, tall * 0.58, 0] },
      ),
      ...triples("0.2 0.26 0.2, -0.24 0.24 0.1, 0.02 0.3 -0.2").map(([x, y, z]) =>
        place(blob({ size: [0.13 * tall, 0.05 * tall, 0.13 * tall], colour: palette.Snow, detail: 0 }), {
          at: [x * tall, tall * (0.58 + y), z * tall],
        }),
      ),
    ),
    { shade: 0.4 },
  ),
  ...(tall > 1 && { solid: box({ size: [0.5 * tall, tall, 0.5 * tall], bevel: 0 }) }),
});

/**
 * One shape for level ground, colour and paving. The lanes to -11 9 and 0 17 lead to two of the
 * giant trees with doors, and the one to 14 13 to the airship.
 */
const trails = union(
  circle(0, 0, 4.6),
  lane(pairs("0 0, 2 -6, -3 -11, -5 -18"), 2),
  lane(pairs("0 0, 6 7, 14 13"), 2),
  lane(pairs("0 0, -6 3, -11 9"), 1.8),
  lane(pairs("0 0, -2 9, 0 17"), 1.8),
);

/**
 * The four `shades` lie on the first four giant trees placed in `furnish`. The two lists are
 * written out separately, so a tree that moves needs its circle moved too.
 */
const forest: TownSpec = {
  id: 36,
  height: basin(trails, 51, 12),
  patches: [
    { shape: circle(-18, 14, 13), colour: mix(palette.Moss, palette.Pine, 0.4) },
    { shape: circle(20, -12, 14), colour: mix(palette.Moss, palette.Pine, 0.3) },
    { shape: trails, colour: mix(palette.Bark, palette.Sand, 0.45), play: 0.3 },
  ],
  paved: trails,
  accent: palette.Moss,
  base: mix(palette.Moss, palette.Leaf, 0.25),
  hills: palette.Pine,
  trees: {
    round: triples("-24 -4 6.4, 28 6 6.6, 4 -28 6.2"),
    pine: triples("-12 -24 7.4, 24 -22 7.8, -26 22 8, 2 32 8.2, 30 18 7.6, -30 8 7.4"),
  },
  lamps: pairs("8.4 4, -8.6 5"),
  flowers: [palette.Snow, palette.Rose],
  tufts: 150,
  woods: 30,
  edge: 42,
  shades: [circle(-15, 12, 7), circle(15, -10, 7), circle(-14, -13, 6), circle(0, 22, 7)],
  furnish(builder, glow) {
    moor(builder, glow, palette.Moss);
    // Here one sits on toadstools.
    builder.stand(campfire(glow), [0, 0]);
    // The first four, 1.05 high, are the seats round the fire, tall enough to be solid; the last
    // two, at 2.6, stand out in the forest.
    for (const [i, spot] of pairs("3 0.6, 1 3, -2.8 -0.6, -1.4 -2.8, 4.6 -7, -5.6 -9").entries())
      builder.stand(mushroom(i, i < 4 ? 1.05 : 2.6), spot);
    // The first four trees are homes; the two farther out have neither door nor light. The door is
    // on the +z side, so turning towards the origin makes it face the fire.
    pairs("-15 12, 15 -10, -14 -13, 0 22, 25 -4, -24 -14").forEach((spot, i) => {
      builder.stand(giant(i + 3, glow, i < 4), spot, { turn: towards(spot, [0, 0]) });
    });
    // The sizes repeat every four: 0.5, 0.92, 1.34 and 1.76. The third and fourth of each round
    // are over a metre and therefore solid.
    pairs("-9.6 -6, -10.4 -7.2, 10.6 4.4, 7 15, -7.6 15.4, 12 -3.6, -18 3, 18 2").forEach((spot, i) => {
      builder.stand(mushroom(i, 0.5 + ((i * 5) % 4) * 0.42), spot);
    });
    for (const [i, spot] of pairs("-11 1, 10 -14, -6 19, 19 6").entries())
      builder.stand(stone(i + 2, 1.1 + i * 0.3, mix(palette.Stone, palette.Moss, 0.35)), spot);
    // A rope bridge between two of the homes, high over the fire.
    const from = [-12, townGround + 6.4, -9.6] as const;
    const to = [-1.4, townGround + 6.4, -18.4] as const;
    const boards: Mesh[] = [];
    // Fifteen boards, with one exactly at each end, just under a metre from one to the next.
    for (let i = 0; i <= 14; i++) {
      const t = i / 14;
      const turn = (-Math.atan2(to[2] - from[2], to[0] - from[0]) * 180) / Math.PI;
      // The sine makes the bridge sag: nothing at the ends and 1.1 metres at board 7, where t is
      // 0.5, so the middle hangs 5.3 above the town's ground. All boards share one turn, about 40
      // degrees, which sets them across the line of the bridge.
      boards.push(
        place(box({ size: [0.5, 0.08, 1.3], colour: palette.Bark, bevel: 0 }), {
          at: [
            from[0] + (to[0] - from[0]) * t,
            from[1] - Math.sin(t * Math.PI) * 1.1,
            from[2] + (to[2] - from[2]) * t,
          ],
          turn: [0, turn, 0],
        }),
      );
    }
    builder.add(merge(...boards));
  },
};

export const recipe: Recipe = {
  name: "camps",
  async make(out) {
    // The key becomes the file name, and its number repeats the `id` in the spec; both have to be
    // changed together.
    for (const [map, spec] of Object.entries({
      camp32: snowCamp,
      camp33: beach,
      camp34: digging,
      camp36: forest,
    })) {
      // Camps are built one after the other. If one fails, the error leaves `make` and the camps
      // after it are not written, while earlier ones have already been handed to `out`.
      const camp = await makeTown(spec);
      out.write(`assets/maps/${map}.glb`, await camp.write());
    }
  },
};
