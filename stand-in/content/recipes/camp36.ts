// Forest Camp: homes in giant trees round a fire.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { emptyMesh, type Mesh, merge, paint, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import type { Thing } from "../maps/builder";
import { basin, moor } from "../maps/camps";
import { makeTown, type TownSpec } from "../maps/make-town";
import { campfire } from "../maps/monuments";
import { circle, lane, smooth, towards, union } from "../maps/plan";
import { stone } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { lightOf } from "../maps/things";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

/** A tree in which a family could live, and does. */
function giant(seed: number, glow: GlbMaterial, home: boolean): Thing {
  // Height, roots and crowns all follow from the seed, so a tree looks the same at each build.
  const next = seededRandom(seed);
  const tall = 15 + next() * 4;
  const wood = mix(palette.Bark, palette.Plum, 0.18);
  // The lower points are fixed and only the upper two follow the height, so trees of 15 and 19
  // metres have the same foot and the door fits both.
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
  // Roots start inside the trunk at radius 1.2, where it is nearly 2 wide, and end 0.2 below the
  // ground, so neither end shows. They are 72 degrees apart with up to 30 more, which leaves at
  // least 42 between neighbours.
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
  // Each crown is 2.1 higher, one metre narrower and lighter than the last. The first three stand
  // 2.8 off the trunk, about 126 degrees apart, and the fourth sits in the middle to close the
  // top.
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
  // Frame, leaf and two lit windows, all on the side of positive z, which is the front when the
  // tree is turned. The windows use only x and y of their triples: the third number is dropped and
  // the depth is fixed at 1.5.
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
  // Without a home the tree gets neither door nor lamp. The door is merged in after paintLight, so
  // it keeps its plain colours. The solid is a column of radius 2.2, and the roots, which reach
  // out to 4.4, don't stop anybody.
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
 * Nearly all measures are shares of the height. Only those above one metre get a solid, so the
 * seats of 1.05 by the fire have one and the smallest in the wood don't.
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

/** Arching fronds in a ring, painted on both sides. */
function fern(seed: number, size: number): Mesh {
  const next = seededRandom(seed);
  const mesh = emptyMesh();
  const count = 7;
  for (let i = 0; i < count; i++) {
    // Each frond may move forward by at most 0.6 of a step, so they keep their order round the
    // ring and stay at least 20 degrees apart.
    const angle = ((i + next() * 0.6) / count) * Math.PI * 2;
    const [s, c] = [Math.sin(angle), Math.cos(angle)];
    const long = size * (0.8 + next() * 0.4);
    // Turns metres outwards, upwards and sideways along a frond into mesh coordinates. Sideways is
    // at a right angle to outwards, and all three grow with the length of the frond.
    const at = (out: number, up: number, side: number): Vec3 => [
      s * out * long + c * side * long,
      up * long,
      c * out * long - s * side * long,
    ];
    // Has to be read before the points are pushed: it is the number of the frond's first point,
    // and the triangles count from it.
    const first = mesh.positions.length / 3;
    // Foot, two shoulders and tip. The shoulders are at 0.52 of the length and the tip at 0.3,
    // which gives the arch.
    const points = [at(0.05, 0, 0), at(0.42, 0.52, 0.17), at(0.42, 0.52, -0.17), at(0.95, 0.3, 0)];
    const colours = [palette.Pine, palette.Moss, mix(palette.Moss, palette.Leaf, 0.4), palette.Leaf];
    points.forEach((point, k) => {
      mesh.positions.push(...point);
      mesh.normals.push(0, 1, 0);
      mesh.colours.push(...colours[k]);
    });
    // The two triangles share the edge between the shoulders. Each is written a second time in
    // reverse order for the underside. Both sides use the same points, so a fern has 28 points and
    // 84 indices.
    for (const [a, b, d] of [[0, 1, 2], [1, 3, 2]]) // biome-ignore format: two triangles
      mesh.indices.push(first + a, first + b, first + d, first + d, first + b, first + a);
  }
  return mesh;
}

/** Bows of root that come out of the ground and go back into it. */
function root(seed: number, long: number): Mesh {
  const wood = mix(palette.Bark, palette.Plum, 0.18);
  // Gives -0.4, 0 or 0.4: a bow to one side, a straight one or a bow to the other.
  const bend = (seed % 3) * 0.4 - 0.4;
  const path: Vec3[] = [
    [-long / 2, -0.25, 0],
    [-long * 0.2, 0.28, bend],
    [long * 0.16, 0.2, bend * 1.3],
    [long / 2, -0.3, bend * 0.3],
  ];
  const bow = tube({ path, radius: [0.3, 0.24, 0.19, 0.12], colour: wood, sides: 6 });
  // Moss comes after the light, so it mixes into the shaded colour. It starts where the surface
  // turns well upwards, at 0.6, and covers at most 70% where it is nearly level, so the sides stay
  // bare.
  return paint(paintLight(bow, { shade: 0.2 }), (_at, normal, now) =>
    mix(now, palette.Moss, smooth(0.6, 0.95, normal[1]) * 0.7),
  );
}

/**
 * Ground height, colour and paving all use these trails. Each of the four starts at the middle, so
 * they join in the clearing round the fire.
 */
const trails = union(
  circle(0, 0, 4.6),
  lane(pairs("0 0, 2 -6, -3 -11, -5 -18"), 2),
  lane(pairs("0 0, 6 7, 14 13"), 2),
  lane(pairs("0 0, -6 3, -11 9"), 1.8),
  lane(pairs("0 0, -2 9, 0 17"), 1.8),
);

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
    // The first four are low seats round the fire, and the last two stand 2.6 metres tall further
    // off.
    for (const [i, spot] of pairs("-3 1.4, -0.8 3.1, -2.8 -1.2, 0.4 -3.4, 5.2 -7.4, -7.4 -8.6").entries())
      builder.stand(mushroom(i, i < 4 ? 1.05 : 2.6), spot);
    // Only the first four trees are homes. Their spots are repeated as the centres of the shades
    // in the spec, so moving one means changing both lists.
    pairs("-15 12, 15 -10, -14 -13, 0 22, 25 -4, -24 -14").forEach((spot, i) => {
      builder.stand(giant(i + 3, glow, i < 4), spot, { turn: towards(spot, [0, 0]) });
    });
    pairs("-9.6 -6, -10.4 -7.2, 10.6 4.4, 7 15, -7.6 15.4, 12 -3.6, -18 3, 18 2").forEach((spot, i) => {
      // The heights go round 0.5, 0.92, 1.34 and 1.76, so half of these are above one metre and
      // get a solid.
      builder.stand(mushroom(i, 0.5 + ((i * 5) % 4) * 0.42), spot);
    });
    for (const [i, spot] of pairs("-11 1, 10 -14, -6 19, 19 6").entries())
      builder.stand(stone(i + 2, 1.1 + i * 0.3, mix(palette.Stone, palette.Moss, 0.35)), spot);
    // Where one arrives, the wood comes close to the path.
    for (const [i, [x, z]] of pairs(
      "-7.6 -15.6, -0.6 -16.8, -8.4 -10.8, 1.6 -10.4, -2.4 -20.4, 5.4 -3.2, -6.4 -4.4",
    ).entries())
      builder.stand({ mesh: root(i, 3.4 + (i % 3)) }, [x, z], { turn: 20 + i * 64 });
    const ferns = pairs(
      "-8.4 -14, -6.9 -17.2, -0.9 -15, 0.6 -18, -9.6 -11.6, 2.8 -11.4, -1 -7.6, 6.4 -4.4, -7.4 -3, 9 2, -11.6 5, -3.6 9, 4.4 13, 11 8.4, -13 -9.6, 12.6 -12, -17 9, 1.6 18.6, -3 19.6, 17.6 -8",
    );
    // Three sizes by turns, 1.1, 1.4 and 1.7. Ferns have no solid, so they can stand close to the
    // trails.
    for (const [i, spot] of ferns.entries())
      builder.stand({ mesh: fern(i, 1.1 + (i % 3) * 0.3) }, spot, { turn: i * 40 });
    // A rope bridge between two of the homes, high over the fire.
    const from = [-12, townGround + 6.4, -9.6] as const;
    // Both ends are mesh coordinates, so z is negative here. Each lies just under 4 metres from
    // the middle of its tree, at -15, 12 and at 0, 22.
    const to = [-1.4, townGround + 6.4, -18.4] as const;
    const boards: Mesh[] = [];
    for (let i = 0; i <= 14; i++) {
      const t = i / 14;
      // The minus is needed because a positive turn about y carries the x axis towards negative z.
      // Here the bridge runs 10.6 in x and -8.8 in z, which gives a turn of about 40 degrees.
      const turn = (-Math.atan2(to[2] - from[2], to[0] - from[0]) * 180) / Math.PI;
      // Fifteen boards, about one metre apart and half a metre wide. The sine is 0 at both ends
      // and 1 in the middle, so the bridge hangs from 6.4 down to 5.3 there.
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
    // The boards are only shown: they are not given to builder.block, so they form no floor.
    builder.add(merge(...boards));
  },
};

export const recipe: Recipe = {
  name: "camp36",
  async make(out) {
    out.write("assets/maps/camp36.glb", await (await makeTown(forest)).write());
  },
};
