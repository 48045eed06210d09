// Excavation Camp: pits, rails and ore, and the bones of something huge.
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box, lathe, tube } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { basin, moor } from "../maps/camps";
import { cart, ore, rails, scaffold, strewOre } from "../maps/diggings";
import { fossil } from "../maps/landmarks";
import { makeTown, type TownSpec } from "../maps/make-town";
import { distance } from "../maps/materials";
import { tent } from "../maps/monuments";
import { blend, circle, rectangle, smooth, towards, union } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { crate, lightOf, shine, stall } from "../maps/things";
import type { Recipe } from "../recipe";

/**
 * Builds a map of a dig with two pits and writes it as one glb file. The distance to the pits
 * drives both the ground, which digHeight lowers inside them, and the bands of colour down their
 * walls, so the bands follow the pits when these are moved. The mesas far off take their colours
 * from the same list of layers. Rails, cart, scaffolds and crane are set at plain numbers that
 * match the pits, and have to be moved with them by hand.
 */
const pits = union(rectangle(-19, -5, 12, 14, 12, 3), rectangle(19, -9, 12, 12, -8, 3));
const yard = union(rectangle(0, 3, 20, 16, 0, 2), rectangle(3, -12, 5, 16, 0, 1));
const rim = basin(yard, 41, 15);
/**
 * Blends from the ground as it would be without pits to 2.6 below it. The slope starts 0.4 outside
 * the edge and ends 2.4 inside, so at one metre inside, halfway, the ground is 1.3 down. Taking
 * both heights from rim lets the floor follow the land around it.
 */
const digHeight = (x: number, z: number): number =>
  blend(rim(x, z) - 2.6, rim(x, z), smooth(-2.4, 0.4, pits(x, z)));

/** Layers of earth down the walls of the pits, by metres from their rims. */
const layers = [
  [0.5, mix(palette.Sand, palette.Bark, 0.6)],
  [-0.1, mix(palette.Sand, palette.Cream, 0.4)],
  [-0.8, mix(palette.Bark, palette.Brick, 0.35)],
  [-1.5, mix(palette.Sand, palette.Apricot, 0.35)],
  [-2.2, mix(palette.Bark, palette.Plum, 0.35)],
] as const;

/** A table mountain in the same layers, which stands beyond the camp. */
function mesa(seed: number, wide: number, tall: number): Mesh {
  // Pairs of radius and height, as shares of wide and tall. The radius shrinks and grows again by
  // turns, which makes ledges in the outline.
  const steps = pairs("1.15 0, 0.92 0.3, 0.94 0.42, 0.8 0.62, 0.82 0.76, 0.72 1");
  // Leaving out the first step makes i point at the step below each band, so six steps give five
  // bands. For 9 wide and 17 tall the lowest goes from radius 10.35 at the foot to 8.28 at height
  // 5.1.
  const bands = steps.slice(1).map(([radius, y], i) => {
    const [below, from] = steps[i];
    // The seed shifts the order of the colours, so neighbouring mesas differ. The remainder by 4
    // keeps to the first four layers, and the lowest one is not used here.
    const colour = mix(layers[(i + seed) % 4][1], palette.Sand, 0.3);
    const profile = [[below * wide, from * tall], [radius * wide, y * tall]] as const; // biome-ignore format: two points
    return lathe({ profile, colour, sides: 9, crease: 30 });
  });
  // Starts at the radius and height where the last band ends, so the two meet, and rises by 0.3 to
  // the centre.
  const top = lathe({ profile: [[0.72 * wide, tall], [0, tall + 0.3]], colour: layers[1][1], sides: 9 }); // biome-ignore format: two points
  return place(merge(...bands, top), { turn: [0, seed * 40, 0], scale: [1, 1, 0.7 + (seed % 3) * 0.12] });
}

/** With two arms and a flower. */
function cactus(seed: number, tall: number): Thing {
  const green = mix(palette.Moss, palette.Sand, 0.2);
  // Keeps one radius along the path and narrows to 70% at the last point: the main stem goes from
  // 0.3 to 0.21.
  const stem = (path: readonly Vec3[], radius: number) =>
    tube({
      path: [...path],
      radius: path.map((_, i) => (i + 1 < path.length ? radius : radius * 0.7)),
      colour: green,
      sides: 7,
    });
  // Odd seeds put the higher arm on the side of positive x and even ones on the other. The lower
  // arm takes the opposite side, so the two never grow from the same one.
  const side = seed % 2 ? 1 : -1;
  const mesh = merge(
    stem([[0, -0.2, 0], [0, tall * 0.6, 0], [0, tall, 0]], 0.3),
    stem([[0, tall * 0.42, 0], [side * 0.75, tall * 0.46, 0], [side * 0.8, tall * 0.82, 0]], 0.19),
    stem([[0, tall * 0.3, 0], [-side * 0.6, tall * 0.34, 0.1], [-side * 0.64, tall * 0.58, 0.1]], 0.16),
    place(bud([0.34, 0.24, 0.34], palette.Rose), { at: [0, tall + 0.08, 0] }),
  ); // biome-ignore format: points in a line
  return { mesh: paintLight(mesh, { shade: 0.5 }), solid: box({ size: [0.7, 3, 0.7], bevel: 0 }) };
}

/** A stake with a flame in an iron cup. */
function torch(glow: GlbMaterial): Thing {
  // Used twice below: once plain, and once a little wider in the glow. It stands on the axis of
  // the stake, so widening it keeps it centred.
  const flame = place(
    lathe({ profile: pairs("0.1 0, 0.17 0.2, 0 0.62"), colour: palette.Apricot, sides: 5 }),
    {
      at: [0, 1.95, 0],
    },
  );
  const mesh = merge(
    lathe({ profile: pairs("0.09 0, 0.06 1.8"), colour: palette.Bark, sides: 5 }),
    place(lathe({ profile: pairs("0.07 0, 0.2 0.28, 0 0.2"), colour: palette.Ink, sides: 6 }), {
      at: [0, 1.74, 0],
    }),
  );
  // The flame is merged in after paintLight, so no shade falls on it. The light and the wider
  // flame go into a part of their own because they need the glow material.
  return {
    mesh: merge(paintLight(mesh, { shade: 0.4 }), flame),
    parts: [[merge(lightOf([0, 2.2, 0], 1.2, 4.4), shine(place(flame, { scale: [1.1, 1, 1.1] }))), glow]],
    solid: box({ size: [0.36, 3, 0.36], bevel: 0 }),
  };
}

const digging: TownSpec = {
  id: 34,
  height: digHeight,
  patches: [
    { shape: circle(4, 26, 13), colour: mix(palette.Sand, palette.Bark, 0.36) },
    ...layers.map(([away, colour]) => ({
      // Taking away the distance moves the edge: for -0.8 the patch holds what lies more than 0.8
      // inside the pits. Each patch contains the next, so the list has to run from the rim inwards
      // for all the bands to show.
      shape: (x: number, z: number) => pits(x, z) - away,
      colour,
      play: 0.1,
    })),
    { shape: yard, colour: mix(palette.Sand, palette.Cream, 0.1), play: 0.25 },
  ],
  paved: union(yard, pits),
  accent: palette.Honey,
  base: mix(palette.Sand, palette.Bark, 0.25),
  hills: mix(palette.Bark, palette.Plum, 0.3),
  lamps: pairs("-11 -9, 12.4 -2, 8.4 4"),
  flowers: [palette.Honey],
  tufts: 46,
  woods: 0,
  edge: 42,
  triangles: 2900,
  furnish(builder, glow) {
    moor(builder, glow, palette.Honey);
    // The day's finds, heaped up behind the keepers, so that they hide nobody on his way to them.
    builder.stand(ore(21, palette.Sky), [-0.4, 13], { scale: 1.7 });
    builder.stand(ore(22, palette.Rose), [2.1, 12], { scale: 1.1 });
    // Each crate has its own seed and a turn of 25 degrees more than the last, so they don't look
    // like copies.
    for (const [i, spot] of pairs("-2.9 12.6, -2.4 11.4, 3.8 13").entries())
      builder.stand(crate(i + 5, palette.Sky), spot, { turn: i * 25 });
    builder.stand(fossil(), [2.5, 24], { turn: 14, scale: 1.25 });
    // Rails run from one pit to the other; a cart waits on them.
    rails(builder, -12, 12, -11);
    // The z of -11 is that of the rails, and x has to stay between their ends at -12 and 12.
    builder.stand(cart([palette.Apricot, palette.Stone]), [-6, -11]);
    // Each scaffold is listed with the middle of its pit. The half turn added to the direction
    // makes it stand with its back to that middle.
    for (const [
      spot,
      front,
    ] of [[[-13.2, -1], [-19, -5]], [[21, -3.4], [19, -9]], [[-22, 3], [-19, -5]]] as const) // biome-ignore format: a list
      builder.stand(scaffold(), spot, { turn: towards(spot, front) + 180 });
    // The third number is the height, and the width goes round 9, 11.5 and 14. These are added
    // with the material for far things and get no solid.
    for (const [i, [x, z, tall]] of triples(
      "-30 62 17, 6 78 22, 40 64 15, -66 34 19, 68 24 20, -58 -44 16, 52 -52 18",
    ).entries())
      builder.add(place(mesa(i, 9 + (i % 3) * 2.5, tall), { at: builder.at([x, z], -3) }), distance);
    // The heights run 2.1, 3.3, 2.7, 2.1, 3.3, so neighbours in the list differ. The seed also
    // decides which side the higher arm is on.
    for (const [i, spot] of pairs("9.4 -14.6, -4.6 -17.4, -16 20, 27 8, 12.6 17.4").entries())
      builder.stand(cactus(i, 2.1 + ((i * 2) % 3) * 0.6), spot, { turn: i * 70 });
    // By night one still sees where the pits begin, and the bones.
    for (const spot of pairs(
      "-14.4 -5.6, -13.6 2.6, 13 -11.6, 15 -2.4, -24.6 -0.6, 24.6 -6, -2.6 21.6, 7.4 21, 8.6 27, -1.6 28",
    ))
      builder.stand(torch(glow), spot, { turn: spot[0] * 30 });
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
    // The beam reaches out along the front of the crane, so turning it to the middle of the pit
    // carries the bucket 3.9 metres that way. Only the legs are solid.
    builder.stand(
      { mesh: paintLight(crane, { shade: 0.6 }), solid: box({ size: [2, 3, 0.6], bevel: 0 }) },
      [11.4, -7],
      { turn: towards([11.4, -7], [19, -9]) },
    );
    strewOre(builder, pairs("-19 -3, -22 -8, 20 -8, 17 -12, 25 2, -13 17, 14 -20"));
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

export const recipe: Recipe = {
  name: "camp34",
  async make(out) {
    out.write("assets/maps/camp34.glb", await (await makeTown(digging)).write());
  },
};
