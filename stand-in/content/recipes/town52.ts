// Central Square: a fountain, an arcade with pigeons, and five ways out.

import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { emptyMesh, type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, tube } from "../kit/shapes";
import { type MapBuilder, noCollision, type Thing } from "../maps/builder";
import { bunting, lights } from "../maps/festoons";
import { flowerBed, parasol } from "../maps/furniture";
import { makeTown } from "../maps/make-town";
import { arcade, banner, fountain } from "../maps/monuments";
import { circle, lane, rolling, smooth, towards, union } from "../maps/plan";
import { bud, bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { layStreets } from "../maps/splat";
import { barrel, bench, board, crate, stall } from "../maps/things";
import { growWoods, type Home, inlay, type Trees } from "../maps/town";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

const square = circle(0, 0, 21);
/**
 * Five lanes start near or inside the square's edge at radius 21, so their union with it has no
 * gaps. Four of them run out to 52 or 54 along the axes, and the diagonal one stops at 37 37.
 */
const ways = union(
  lane(pairs("0 -18, -2 -30, 1.6 -40, 0 -52"), 4.8),
  lane(pairs("-18 0, -30 2, -40 -2, -54 0"), 4.8),
  lane(pairs("13 13, 22 20, 27 29, 37 37"), 4.2),
  lane(pairs("18 0, 30 -2, 40 2, 54 0"), 4.8),
  lane(pairs("0 18, 2 30, -2 40, 0 54"), 4.8),
);

const height = (x: number, z: number): number => {
  // The smaller of the two distances is the distance to the nearest paving. Up to 0.5 from it flat
  // is 0 and by 7 it is 1, so the ground swells gently away from the streets.
  const flat = smooth(0.5, 7, Math.min(square(x, z), ways(x, z)));
  // On paving within 50 of the middle both added terms vanish and the ground is exactly
  // townGround, which the mosaic relies on for its height. Farther out the hills rise, but on a
  // lane just 0.35 of their height is kept, so the lane cuts through them.
  return (
    townGround +
    rolling(x, z, 9) * 0.32 * flat +
    smooth(50, 116, Math.hypot(x, z)) * (12 + rolling(x, z, 3) * 8) * (0.35 + 0.65 * flat)
  );
};

const cream = [1, 0.94, 0.86] as const;
/**
 * The nearest house stands 26.6 from the middle, and half its diagonal is about 5.1, so it clears
 * the square's radius of 21 whichever way it is turned. Keep that margin when moving or widening a
 * house.
 */
const homes: readonly Home[] = [
  {
    seed: 2,
    at: [24, 11.5],
    looks: [8, 4],
    wide: 8,
    deep: 6.4,
    floors: 2,
    roof: palette.Brick,
    door: palette.Plum,
    awning: [palette.Rose, palette.Cream],
    flowers: palette.Rose,
    wall: cream,
  },
  {
    seed: 5,
    at: [26, -12],
    looks: [8, -5],
    wide: 7.4,
    deep: 6.4,
    floors: 2,
    roof: mix(palette.Plum, palette.Rose, 0.35),
    door: palette.Honey,
    wall: mix(cream, palette.Rose, 0.2),
  },
  {
    seed: 9,
    at: [14.4, -27],
    looks: [1.5, -33],
    wide: 7,
    deep: 6,
    roof: palette.Apricot,
    door: palette.Water,
    gable: false,
  },
  {
    seed: 4,
    at: [-13.6, -26.6],
    looks: [-1, -34],
    wide: 7.6,
    deep: 6.2,
    floors: 2,
    roof: mix(palette.Water, palette.Pine, 0.4),
    door: palette.Brick,
    flowers: palette.Honey,
  },
  {
    seed: 7,
    at: [-26, -12],
    looks: [-8, -5],
    wide: 6.8,
    deep: 6,
    roof: mix(palette.Honey, palette.Bark, 0.2),
    door: palette.Pine,
  },
  {
    seed: 12,
    at: [-24.6, 12.4],
    looks: [-8, 5],
    wide: 7.4,
    deep: 6.2,
    floors: 2,
    roof: mix(palette.Rose, palette.Plum, 0.5),
    door: palette.Sky,
    flowers: palette.Cream,
    wall: cream,
  },
];

const trees: Trees = {
  round: triples(
    "33 8 5.4, 36 12 6, 33 -20 5.6, 22 -32 5.6, 13.4 -38.6 5, -22 -33 5.8, -13.8 -38 5.4, -35 -10 5.4, -34 9 5.2, -37 14 6, 9 40 5.4, 19 38 6",
  ),
  pine: triples("37 -16 6.4, -38 -17 6.2, -9 38 6.4, -13 41 5.8, 15 42 6"),
  bright: [
    [mix(palette.Rose, palette.Cream, 0.25), triples("9.6 29.4 4.8, -9.8 31 5, 33 17 5")],
    [palette.Honey, triples("-26 -36 5")],
  ],
};

/** A flower of small tiles round the fountain, eight petals and their hearts, laid into the cobbles. */
function mosaic(): Mesh {
  // Corners are written straight into the mesh in world coordinates, so the result is added as it
  // is and needs no placing.
  const tiles = emptyMesh();
  // A number is drawn just for tiles that are laid. Any change to the outline therefore shifts the
  // shades of the tiles after it, though the same code gives the same floor each time.
  const next = seededRandom(52);
  const glazes = [mix(palette.Rose, palette.Brick, 0.35), mix(palette.Rose, palette.Stone, 0.25)];
  for (let radius = 3.6; radius < 9; radius += 0.62) {
    // Rounding to a multiple of 8 gives each petal the same number of tiles. At radius 3.6 about
    // 34.3 tiles would fit, which becomes 32, or four to a petal; at 8.56 it is 80.
    const count = Math.round((radius * 2 * Math.PI) / 0.66 / 8) * 8;
    for (let i = 0; i < count; i++) {
      const angle = ((i + 0.5) / count) * Math.PI * 2;
      // The absolute sine of four times the angle has eight humps in a full turn: 0 in the notches
      // at multiples of 45 degrees and 1 in the middle of each petal.
      const petal = Math.abs(Math.sin(angle * 4));
      const edge = 3.6 + petal ** 0.7 * 5.2;
      // The edge runs from 3.6 in a notch to 8.8 at a tip, so the first ring is laid whole. In the
      // last ring, at 8.56, just the two middle tiles of each petal remain.
      if (radius > edge) continue;
      const isHeart = radius < 3.6 + petal ** 3 * 2.6;
      // The heart wins over the rim: the whole first ring is honey. Otherwise a tile is cream if
      // the next ring, 0.62 farther out, would pass the edge. The count is even, so the two
      // alternating glazes also meet properly where the ring closes.
      const glaze = isHeart ? palette.Honey : radius + 0.62 > edge ? palette.Cream : glazes[i % 2];
      const colour = mix(glaze, palette.Stone, 0.18 + next() * 0.2);
      // Half a tile's share of the circle is pi / count; taking 0.88 of it leaves a joint at the
      // sides. Between rings the joint is 0.08, since a tile covers 0.03 to 0.57 of a 0.62 step.
      const half = (Math.PI / count) * 0.88;
      // Has to be read before the four corners are pushed, as it is the index of the first of
      // them.
      const first = tiles.positions.length / 3;
      for (const [turn, out] of pairs("-1 0.03, 1 0.03, 1 0.57, -1 0.57")) {
        const [a, r] = [angle + turn * half, radius + out];
        tiles.positions.push(Math.sin(a) * r, townGround + 0.02, -Math.cos(a) * r);
        tiles.normals.push(0, 1, 0);
        tiles.colours.push(...colour);
      }
      // Two triangles share the corners first and first + 2. Seen from above they run
      // counter-clockwise, which agrees with the upward normals; another corner order would turn
      // the tiles face down.
      tiles.indices.push(first, first + 1, first + 2, first, first + 2, first + 3);
    }
  }
  return tiles;
}

/** Pigeons that pick up crumbs, all in one mesh that nods. */
function pigeons(builder: MapBuilder): void {
  // The flock is built once around its own origin, each triple being x, z and a turn in degrees,
  // and both groups below reuse it.
  const birds: Mesh[] = [];
  triples("0 0 0, 0.7 0.4 50, -0.5 0.8 130, 0.2 -0.7 220, -0.9 -0.3 300, 1.2 -0.5 20").forEach(
    ([x, z, turn], i) => {
      const grey = mix(palette.Stone, i % 3 === 0 ? palette.Snow : palette.Plum, 0.3);
      const neck = mix(grey, palette.Water, 0.4);
      const bird = merge(
        place(blob({ size: [0.23, 0.22, 0.38], colour: grey, detail: 0 }), { at: [0, 0.16, 0] }),
        place(bud([0.15, 0.05, 0.26], mix(grey, palette.Ink, 0.3)), { at: [0, 0.18, -0.19] }),
        place(blob({ size: [0.14, 0.26, 0.15], colour: neck, detail: 0 }), { at: [0, 0.28, 0.14] }),
        place(bud([0.06, 0.05, 0.14], palette.Apricot), { at: [0, 0.33, 0.22] }),
      );
      birds.push(place(bird, { at: [x, 0, z], turn: [0, turn, 0] }));
    },
  );
  for (const [i, spot] of pairs("6.5 9.4, -8 -9").entries()) {
    const name = `Pigeons${i + 1}`;
    // The clip name in extras has to match the one given to the loop below, and the loop finds
    // this node by the same name.
    builder.nodes.push({
      name,
      at: builder.at(spot),
      mesh: merge(...birds),
      extras: { defaultClip: "peck" },
      children: [noCollision(name)],
    });
    // Keys 2 and 4, at 1.2 and 1.4, press the height to 0.8, which makes two quick nods and then a
    // rest. The first and last keys are equal, so the loop has no jump. Lengths of 3 and 4 keep
    // the two flocks out of step.
    const times = [0, 1.1, 1.2, 1.3, 1.4, 1.5, 3 + i];
    builder.loop(name, "peck", {
      path: "scale",
      times,
      values: times.flatMap((_, k) => [1, k === 2 || k === 4 ? 0.8 : 1, 1]),
    });
  }
}

/** A bow of roses over the way, through which one first sees the fountain. */
function roseArch(): Thing {
  // Runs from t = 0 at the left foot to t = 1 at the right, with the crown 4.7 high at 0.5. The
  // factor 1.04 carries each end a little past the half circle, down to about 1.83, so it flows
  // into the upright post.
  const at = (t: number): Vec3 => {
    const angle = (t - 0.5) * Math.PI * 1.04;
    return [Math.sin(angle) * 3.4, 2 + Math.cos(angle) * 2.7, 0];
  };
  const path = Array.from({ length: 9 }, (_, i) => at(i / 8));
  const wood = mix(palette.Bark, palette.Cream, 0.5);
  // The posts start 0.2 below the origin, so that uneven ground doesn't show a gap under them.
  const bows = [-0.35, 0.35].map((z) =>
    place(
      tube({
        path: [[-3.4, -0.2, 0], ...path, [3.4, -0.2, 0]],
        radius: 0.09,
        colour: wood,
        sides: 4,
        round: false,
      }),
      {
        at: [0, 0, z],
      },
    ),
  );
  // Twelve clumps follow the same curve as the wood. For any clump exactly one of the three values
  // of i + k divides by 3, so each gets one cream rose and two pink ones.
  const leafage = Array.from({ length: 12 }, (_, i) => {
    const [x, y] = at(i / 11);
    const size: Vec3 = [1.15 + (i % 3) * 0.15, 0.75, 1.05];
    return merge(
      place(blob({ size, colour: mix(palette.Moss, palette.Leaf, (i % 3) * 0.2), detail: 0, seed: i }), {
        at: [x, y, 0],
      }),
      ...[-0.3, 0.1, 0.4].map((z, k) =>
        place(bud(0.3, (i + k) % 3 ? palette.Rose : palette.Cream), {
          at: [x * 0.93 + Math.sin(i * 3 + k * 2) * 0.3, y - 0.22 + (k % 2) * 0.5, z * 1.5],
        }),
      ),
    );
  });
  // The solid is two plain posts, leaving 6.3 free between them; the leaves and the bow overhead
  // take no part in it.
  return {
    mesh: paintLight(merge(...bows, ...leafage), { shade: 0.6 }),
    solid: merge(...[-3.4, 3.4].map((x) => place(box({ size: [0.5, 3, 0.9], bevel: 0 }), { at: [x, 0, 0] }))),
  };
}

/** Flags and lights from pole to pole round the square, and tables under parasols. */
function celebrate(builder: MapBuilder, glow: GlbMaterial): void {
  // The order goes round the square. Each pole is strung to the next one, so swapping two entries
  // would send the lines across the middle.
  const poles = pairs("12.4 14, 14.6 -11, -12.4 -14, -15.4 11.4");
  const colours = [palette.Rose, palette.Cream, palette.Honey, palette.Water, palette.Leaf];
  poles.forEach((pole, i) => {
    // The remainder joins the last pole to the first. It also keeps the index in range, so the
    // fallback is there for the type alone.
    const [x, z] = poles[(i + 1) % poles.length] ?? pole;
    builder.stand(banner(colours[(i * 2) % 5] ?? palette.Rose, palette.Cream), pole, {
      turn: towards(pole, [0, 0]),
    });
    // Poles 0 and 2 start a line of flags, 1 and 3 a string of lights, so the two kinds alternate
    // on the four sides. The third number of an end is its height.
    if (i % 2) lights(builder, glow, [...pole, 4.3], [x, z, 4.3], 12);
    else bunting(builder, [...pole, 4.3], [x, z, 4.3], colours, 30);
  });
  for (const [i, spot] of pairs("17.6 5.4, 18.4 1.4, 15.6 8.6").entries())
    builder.stand(parasol([colours[i] ?? palette.Rose, palette.Snow]), spot, { turn: i * 70 });
}

export const recipe: Recipe = {
  name: "town52",
  async make(out) {
    // The four roads take over from the axis lanes about 54 from the middle; the diagonal lane has
    // no road of its own.
    const town = await makeTown({
      id: 52,
      height,
      patches: [{ shape: union(ways, square), colour: palette.Sand }],
      paved: union(ways, square, circle(-12, 27, 6)),
      accent: palette.Rose,
      homes,
      trees,
      lamps: pairs(
        "12.6 -12.8, -12.6 -12.8, 12.8 16.8, -15 14.6, 4 -32, 33 -3.4, -33 4.6, 27.4 23.6, 5.4 33",
      ),
      roads: [
        pairs("54 0, 66 4, 84 -2, 110 6"),
        pairs("-54 0, -66 -4, -84 2, -110 -4"),
        pairs("0 -54, 4 -68, -3 -90, 4 -114"),
        pairs("0 54, -4 68, 4 90, 0 112"),
      ],
      roadColour: mix(palette.Sand, palette.Rose, 0.16),
      flowers: [palette.Rose, palette.Cream, palette.Honey],
      tufts: 100,
      async ground(builder, land) {
        const clover = union(circle(36, 28, 13), circle(-34, -32, 14));
        await layStreets(builder, land, { cobbled: square, paths: ways, clover });
        growWoods(builder, land, 26, 52);
      },
      furnish(builder, glow) {
        builder.stand(fountain(palette.Rose), [0, 0]);
        // The inlay wants its inner and outer edges as functions, so this wraps a fixed radius as
        // one.
        const round = (r: number) => () => r;
        // The outer ring, 20.7 to 21.6, covers the seam where the cobbles end at 21. The mosaic
        // ends at 8.8, well inside the ring that starts at 14.2, so the three don't overlap.
        builder.add(
          merge(
            inlay([0, 0], round(20.7), round(21.6), 56, mix(palette.Stone, palette.Plum, 0.2), 0.03),
            mosaic(),
            inlay([0, 0], round(14.2), round(14.8), 44, mix(palette.Rose, palette.Stone, 0.3), 0.012),
          ),
          { name: "Stones" },
        );
        // This spot is 28.3 from the middle, beyond the square, which is why the paved area has a
        // circle of its own here. Move both together.
        builder.stand(arcade(4, palette.Brick), [-12, 25.6], { turn: towards([-12, 25.6], [-4, 6]) });
        pigeons(builder);
        // These spots lie at multiples of 90 degrees, where the mosaic has notches, so the benches
        // stand between petals. The north side is left free.
        for (const spot of pairs("6.4 0, -6.4 0, 0 -6.6"))
          builder.stand(bench(), spot, { turn: towards(spot, [0, 0]) });
        builder.stand(
          stall([palette.Rose, palette.Snow], [palette.Honey, palette.Leaf, palette.Brick]),
          [11, -16.6],
          { turn: towards([11, -16.6], [0, 0]) },
        );
        builder.stand(board(52, 2, palette.Rose), [-4.6, -17.6], { turn: 180 });
        builder.stand(crate(1, palette.Brick), [13.8, -15.2], { turn: 20 });
        builder.stand(barrel(2), [19, 8.4]);
        for (const [i, spot] of pairs("18.6 -17.6, -19 -17.4, 15.4 20.4, -29 4.8").entries())
          builder.stand(bush(i + 3, 1.5, palette.Moss, palette.Rose), spot);
        celebrate(builder, glow);
        // Those who come from the south walk in between flower beds.
        for (const [i, spot] of pairs("4.4 -38.6, -4.6 -37, 3.2 -29, -5.8 -29.4").entries())
          builder.stand(flowerBed(i, [palette.Rose, palette.Honey, palette.Cream]), spot, {
            turn: 82 + i * 5,
          });
        builder.stand(roseArch(), [0, -31.4]);
        // Flower tubs beside the fountain.
        for (const spot of pairs("4.8 4.8, -4.8 4.8, 4.8 -4.8, -4.8 -4.8")) {
          // A box stands on its origin while a blob is centred on it: the green spans 0.28 to 0.88
          // and so fills the tub, which is 0.5 high, and the buds sit on its upper side.
          const tub = merge(
            box({ size: [0.9, 0.5, 0.9], colour: mix(palette.Stone, palette.Cream, 0.2), bevel: 0 }),
            place(blob({ size: [0.82, 0.6, 0.82], colour: palette.Moss, lumps: 0.12 }), { at: [0, 0.58, 0] }),
            ...triples(
              "0 0.88 0, 0.26 0.78 0.1, -0.22 0.8 0.16, 0.08 0.78 -0.28, -0.2 0.76 -0.2, 0.06 0.74 0.34",
            ).map((at, k) => place(bud(0.2, k % 3 === 1 ? palette.Cream : palette.Rose), { at })),
          );
          // The solid is 1.2 high so that it covers the flowers as well as the tub. The four spots
          // are on the diagonals, again in notches of the mosaic.
          builder.stand({ mesh: tub, solid: box({ size: [0.9, 1.2, 0.9], bevel: 0 }) }, spot);
        }
      },
    });
    out.write("assets/maps/town52.glb", await town.write());
  },
};
