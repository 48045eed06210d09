// Crystal Beach: sand between palms and the sea, a pier, boats and a stall.
import { seededRandom } from "../../../src/core/random";
import { emptyMesh, type Mesh, merge, paintLight, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import { type MapBuilder, packed, type Thing } from "../maps/builder";
import { moor } from "../maps/camps";
import { lights } from "../maps/festoons";
import { makeTown, type TownSpec } from "../maps/make-town";
import { distance, grass, water } from "../maps/materials";
import { tent } from "../maps/monuments";
import { blend, circle, curve, rectangle, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bush, stone, tuft } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { edgeOfDeep } from "../maps/shores";
import { stall } from "../maps/things";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

/**
 * Builds a beach map and writes it as one glb file. beachHeight shapes the ground, the patches of
 * the spec colour it, and furnish adds the sea, the pier, the plants and the loose things. They
 * share the values for the shoreline, the water level and the sea bed, but the outline along the
 * shelf and the pier repeats some of them as plain numbers that have to be changed by hand. Plan
 * spots are x and z with the sea at greater z, while placed meshes use minus z: builder.stand
 * takes a spot, builder.add and builder.block take a mesh already in place.
 */
const shore = 20;
const sea = 46;
/** Where the grass ends. */
const sands = union(circle(0, 4, 13), circle(12, 8, 10), circle(-13, 9, 9));

/** One stands in the sea to the knees, and nobody gets to where it is deep. In the middle it stays shallow for five metres. */
const shelf = { depth: 0.34, wide: 1.9, widest: 5.3 };
/**
 * The bed is 44.6, which is 1.4 below the water. The ground, the line that keeps people out of the
 * deep and the block under the pier all start from it, so they move together.
 */
const bed = sea - 1.4;
/**
 * Both ends are open: x = -1 and x = 9 already have the narrow shelf. The line round the deep in
 * furnish bulges out between about -0.4 and 8.4, just inside this range, and must stay inside it.
 */
const isMiddle = (x: number): boolean => x > -1 && x < 9;

/**
 * Works from the land outwards: first rolling ground with hills, then two blends down to the
 * waterline, and beyond the shore two more down to the bed. Hills grow with the distance from the
 * middle, but their last factor is 0 from z = 10 on, so none rise on the beach or in the sea.
 */
function beachHeight(x: number, z: number): number {
  const inland =
    townGround +
    rolling(x, z, 31) * 0.4 * smooth(0, 8, sands(x, z)) +
    smooth(30, 100, Math.hypot(x, Math.min(0, z))) * (10 + rolling(x, z, 5) * 5) * smooth(10, -30, z);
  // The inner blend levels the ground to sea + 0.85 between z 3 and 9, the outer one lowers it to
  // sea + 0.2 at the shore. From z 9 to 18.2 the sand is therefore flat at 46.85.
  const strip = blend(blend(inland, sea + 0.85, smooth(3, 9, z)), sea + 0.2, smooth(18.2, shore, z));
  if (z < shore) return strip;
  // The shelf ends at z 25.3 in the middle and at 21.9 elsewhere.
  const end = shore + (isMiddle(x) ? shelf.widest : shelf.wide);
  // Starts from strip, so the ground has no step at the shore, and reaches 45.66 within 0.8
  // metres. A shelf narrower than 0.8 would let this slope run into the next one.
  const edge = blend(strip, sea - shelf.depth, smooth(shore, shore + 0.8, z));
  // The last term sinks the bed by up to 3 more metres between z 34 and 90, from 44.6 to 41.6 far
  // out.
  return blend(edge, bed, smooth(end, end + 0.8, z)) - smooth(34, 90, z) * 3;
}

/** How far the water runs up the sand, here and there. */
const swash = (x: number): number => Math.sin(x * 0.42) * 0.5 + Math.sin(x * 0.17 + 2) * 0.7;

const shallows = mix(palette.Water, palette.Sky, 0.45);
const deep = mix(palette.Water, palette.Night, 0.12);

/** Rows of the sea from the shore to the horizon: metres from the shore, share of the swash, colour. */
const seaRows: readonly (readonly [away: number, swash: number, colour: Colour])[] = [
  [-0.6, 0, palette.Snow],
  [0.5, 0.55, palette.Snow],
  [0.95, 0.6, shallows],
  [3.3, 0.9, shallows],
  [3.45, 0.95, palette.Snow],
  [3.7, 1, mix(shallows, palette.Snow, 0.3)],
  [4.5, 1, shallows],
  [15, 0, mix(shallows, deep, 0.7)],
  [46, 0, deep],
  [134, 0, mix(palette.Sky, palette.Water, 0.35)],
];

/** The sea, with foam at its edge and on the first wave. */
function seaSurface(): Mesh {
  // The sea is a grid: a row of points for each entry of seaRows and a column for each x. It lies
  // at height 0, and the node in furnish lifts it to the water level.
  const mesh = emptyMesh();
  // These 37 columns, 2.6 metres apart, reach from -46.8 to 46.8, close enough together to follow
  // the curves of the swash. Further out two wide steps on each side are enough.
  const near = Array.from({ length: 37 }, (_, i) => (i - 18) * 2.6);
  const columns = [-160, -90, ...near, 90, 160];
  seaRows.forEach(([away, share, colour], row) => {
    columns.forEach((x, column) => {
      // The first row lies at z 19.4, where the sand is still above the water, so the edge of the
      // sheet is hidden in the ground. The swash stays within 1.2 either way, and with these
      // shares no row crosses the one before it: at -1.2 the second row is at -0.16, still beyond
      // -0.6.
      mesh.positions.push(x, 0, -(shore + away + swash(x) * share));
      mesh.normals.push(0, 1, 0);
      mesh.colours.push(...colour);
      // The first row and the first column have no neighbours behind them to close a square with.
      if (row === 0 || column === 0) return;
      // b is this point and d the one in the row before. With 41 columns, row 1 and column 1 give
      // b = 42 and d = 1.
      const b = row * columns.length + column;
      const d = b - columns.length;
      // Two triangles for each square, wound so that they face upwards like the normals. For b =
      // 42 they are 0, 1, 42 and 0, 42, 41.
      mesh.indices.push(d - 1, d, b, d - 1, b, b - 1);
    });
  });
  return mesh;
}

/** An island with a light on it, too far away to swim to, and a boat that comes from there. */
function horizon(builder: MapBuilder): void {
  const hill = (size: number, colour: Colour, seed: number) =>
    blob({ size: [size * 2.4, size, size * 1.2], colour, detail: 1, lumps: 0.16, seed, flat: 0.3 });
  const tower = lathe({ profile: pairs("1.5 0, 1 7, 1.5 7, 1.5 7.5"), colour: palette.Snow, sides: 7 });
  // The tower stands at height 4 and is 7.5 tall, so it ends at 11.5. Its cap begins at 11.4, and
  // the overlap leaves no gap between them.
  const island = merge(
    place(hill(11, mix(palette.Moss, palette.Sky, 0.15), 3), {}),
    place(hill(7, mix(palette.Leaf, palette.Sky, 0.15), 5), { at: [13, -0.4, 3] }),
    place(hill(4, palette.Sand, 7), { at: [-13, 0, 3] }),
    place(tower, { at: [5, 4, 0] }),
    place(lathe({ profile: pairs("1.1 0, 1.1 1.6, 0 3"), colour: palette.Brick, sides: 7 }), {
      at: [5, 11.4, 0],
    }),
  );
  const boat = merge(
    slab({ outline: pairs("-2.4 0.9, -1.7 -0.3, 1.7 -0.3, 2.7 1.1"), depth: 1.6, colour: palette.Bark }),
    slab({ outline: pairs("0.2 1.3, 2.6 1.5, 0.2 6.6"), depth: 0.1, colour: palette.Cream }),
    slab({ outline: pairs("-0.1 1.3, -0.1 5.8, -1.9 1.5"), depth: 0.1, colour: palette.Rose }),
  );
  // Both meshes have their foot at 0, so the water level is their height. The island at z 122 must
  // stay nearer than the last row of the sea, which lies at about 154.
  for (const [mesh, x, z] of [[island, -34, 122], [boat, 9, 66]] as const) // biome-ignore format: a list
    builder.add(place(paintLight(mesh, { shade: 2 }), { at: [x, sea, -z], turn: [0, -16, 0] }), distance);
}

/** Long grass where the sand ends, some of it flowering: one mesh, which nobody bumps into. */
function duneGrass(builder: MapBuilder): void {
  // A fixed seed gives the same grass at each build. The numbers are drawn in one sequence, so one
  // more or one fewer call of next() moves the tufts that come after it.
  const next = seededRandom(33);
  // Three plain kinds and two with flowers, picked evenly, make about two tufts in five flower.
  // Each kind is built once and then placed many times.
  const kinds = [undefined, undefined, undefined, palette.Rose, palette.Honey].map((flower, i) =>
    tuft(i + 40, flower),
  );
  const meshes: Mesh[] = [];
  // Most spots may be refused, so the number of tries is limited too: the loop ends at 210 tufts
  // or after 2600 tries, whichever comes first.
  for (let tries = 0; tries < 2600 && meshes.length < 210; tries++) {
    // Spots fall between x -38 and 38 and between z 13 and -29, which leaves out the beach nearer
    // the water.
    const spot: Spot = [(next() - 0.5) * 76, 13 - next() * 42];
    // Metres from the edge of the sands, negative inside them. The test below lets tufts stand
    // half a metre into the sand and 2.6 metres out, and one try in fifty may go as far as 32.6.
    const away = sands(...spot);
    // Thickest on the first metres of the lawn, and thin beyond.
    if (away < -0.5 || away > 2.6 + (next() < 0.02 ? 30 : 0)) continue;
    // Near the sand tufts are 1.7 to 2.7 times their size, and the stray ones beyond keep their
    // own.
    const scale = away < 2.6 ? 1.7 + next() : 1;
    const kind = kinds[Math.floor(next() * kinds.length)];
    meshes.push(place(kind, { at: builder.at(spot), turn: [0, next() * 360, 0], scale }));
  }
  builder.nodes.push({ name: "Grass", ...packed(merge(...meshes)), material: grass });
}

/** A castle with a moat, the bucket that it came out of, and a flag. */
function sandCastle(): Thing {
  const wet = mix(palette.Sand, palette.Bark, 0.22);
  // Only the height is stretched, so turrets of different heights keep the same width. The profile
  // is one metre tall, which makes tall the height in metres.
  const turret = (x: number, z: number, tall: number) =>
    place(
      lathe({ profile: pairs("0.34 0, 0.27 0.8, 0.33 0.8, 0.33 1, 0 1"), colour: wet, sides: 8, crease: 30 }),
      {
        at: [x, 0, z],
        scale: [1, tall, 1],
      },
    );
  // The corner turrets are 0.6 and 0.8 high by turns round a middle one of 1.25. The solid covers
  // the towers alone: the bucket at x 1.5 lies outside it.
  return {
    mesh: paintLight(
      merge(
        lathe({ profile: pairs("1.25 -0.1, 1.05 0.12, 0 0.2"), colour: wet, sides: 12, crease: 40 }),
        turret(0, 0, 1.25),
        ...pairs("0.62 0.42, -0.6 0.46, 0.56 -0.5, -0.58 -0.5").map(([x, z], i) =>
          turret(x, z, 0.6 + (i % 2) * 0.2),
        ),
        place(box({ size: [0.04, 0.6, 0.04], colour: palette.Bark, bevel: 0 }), { at: [0, 1.2, 0] }),
        place(slab({ outline: pairs("0 0, 0.4 0.12, 0 0.24"), depth: 0.03, colour: palette.Brick }), {
          at: [0, 1.54, 0],
        }),
        place(
          lathe({ profile: pairs("0.17 0, 0.25 0.42, 0.2 0.42, 0 0.1"), colour: palette.Water, sides: 8 }),
          {
            at: [1.5, 0.02, 0.5],
            turn: [0, 0, -8],
          },
        ),
      ),
      { shade: 0.3 },
    ),
    solid: box({ size: [1.5, 1.2, 1.4], bevel: 0 }),
  };
}

/** A bleached trunk that the sea has given back. */
function driftwood(): Thing {
  const colour = mix(palette.Bark, palette.Cream, 0.55);
  // The three radii belong to the three points of the path, so a path needs exactly three. A
  // thickness of 0.2 thins to 0.16 and then to 0.08.
  const limb = (path: string, thick: number) =>
    tube({
      path: [...triples(path)],
      radius: [thick, thick * 0.8, thick * 0.4],
      colour,
      sides: 6,
      round: false,
    });
  // The branch begins inside the trunk near its middle, which hides the joint. The solid follows
  // the low trunk and leaves the raised branch out.
  return {
    mesh: paintLight(
      merge(
        limb("-1.5 0.12 0, 0 0.2 0.1, 1.7 0.1 -0.2", 0.2),
        limb("0.2 0.2 0.1, 0.8 0.5 0.4, 1.1 0.95 0.6", 0.11),
      ),
      { shade: 0.3 },
    ),
    solid: box({ size: [2.8, 0.4, 0.5], bevel: 0 }),
  };
}

const starfish = (colour: Colour): Mesh => {
  const outline = Array.from({ length: 10 }, (_, i) => {
    // Even points are tips and odd ones the notches between them, 36 degrees apart. The second
    // point, at 36 degrees and radius 0.11, comes out at about 0.065, 0.089.
    const [angle, radius] = [(i / 10) * Math.PI * 2, i % 2 ? 0.11 : 0.3];
    return [Math.sin(angle) * radius, Math.cos(angle) * radius] as const;
  });
  // The outline is drawn upright, so a quarter turn about x lays it flat on the sand.
  return place(slab({ outline, depth: 0.08, colour }), { at: [0, 0.03, 0], turn: [-90, 0, 0] });
};

const palm = (seed: number, tall: number): Thing => {
  const next = seededRandom(seed);
  const lean = 0.7 + next();
  // Trunk, fronds and nuts all use this one point, so the crown stays on the end of the trunk
  // however far it leans.
  const top = [lean, tall, (next() - 0.5) * 0.8] as const;
  const fronds = Array.from({ length: 8 }, (_, i) => {
    const leaf = slab({
      outline: pairs("0 0, 0.9 0.32, 1.9 0.1, 2.5 -0.5, 1.7 -0.2, 0.8 -0.06"),
      depth: 0.34,
      colour: i % 2 ? palette.Moss : palette.Leaf,
    });
    // Fronds are 45 degrees apart and each is turned by up to 14 more, so the gap between
    // neighbours stays between 31 and 59 degrees.
    return place(leaf, { at: top, turn: [0, i * 45 + next() * 14, -8 - next() * 14] });
  });
  // The trunk begins 0.3 below the ground, which hides its foot on a slope. It has 15% of its lean
  // at 40% of its height and 55% at 75%, so it bends more towards the top.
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
 * Shapes give a distance that is negative inside, so 11 - z stands for everything beyond z 11. The
 * patches overlap, and their order in the list matters: the wet strip comes after the wide sand
 * that it crosses.
 */
const beach: TownSpec = {
  id: 33,
  height: beachHeight,
  patches: [
    { shape: (_x, z) => 11 - z, colour: mix(palette.Sand, palette.Cream, 0.3), play: 0.25 },
    { shape: (_x, z) => shore + 0.4 - z, colour: mix(palette.Sand, palette.Water, 0.4), play: 0.2 },
    {
      // The greater of two distances is the part that both shapes share: here a strip from the
      // wavy line near z 17.4 to 20.4. A swash of 1 moves its start to 16.6, and one of -1 to
      // 18.2.
      shape: (x, z) => Math.max(17.4 - swash(x) * 0.8 - z, z - shore - 0.4),
      colour: mix(mix(palette.Sand, palette.Bark, 0.3), palette.Water, 0.16),
      play: 0.1,
    },
    { shape: rectangle(0, 9, 34, 6, 0, 2.5), colour: mix(palette.Sand, palette.Cream, 0.3), play: 0.25 },
    { shape: sands, colour: mix(palette.Sand, palette.Cream, 0.22), play: 0.25 },
  ],
  paved: union(sands, (_x, z) => 10 - z),
  beyond: { shape: (_x, z) => shore + 0.4 - z, colour: mix(palette.Sand, palette.Water, 0.55) },
  accent: palette.Water,
  lamps: pairs("11 14.6, -6.4 12.8"),
  woods: 0,
  edge: 46,
  triangles: 2600,
  furnish(builder, glow) {
    moor(builder, glow, palette.Water, [18, 9.4]);
    // There are as many cloths as spots. The fallback colour is reached only if a spot is added
    // without a cloth.
    for (const [i, spot] of pairs("-9 7, 3.4 12.6, -1.6 13.4").entries())
      builder.stand(parasol([palette.Rose, palette.Honey, palette.Water][i] ?? palette.Rose), spot, {
        turn: i * 130,
      });
    builder.nodes.push({ name: "Sea", at: [0, sea, 0], mesh: seaSurface(), material: water });
    horizon(builder);
    duneGrass(builder);
    builder.stand(sandCastle(), [4.6, 5.4]);
    builder.stand(driftwood(), [-2.8, 1.6], { turn: 28 });
    for (const [i, spot] of pairs("-0.9 2.4, 2.9 0.9, -4.4 3.6, 0.4 5.2").entries())
      builder.stand({ mesh: starfish(i % 2 ? palette.Apricot : palette.Rose) }, spot, { turn: i * 50 });
    // Each palm has its own seed, from 3 to 10, and the heights go round 5, 5.9 and 6.8.
    pairs("-16 5, -20 10, 22 3, 26 9, -8 2.4, 9.5 2, 25 16, -26 15.6").forEach((spot, i) => {
      builder.stand(palm(i + 3, 5 + (i % 3) * 0.9), spot, { turn: i * 77 });
    });
    // Along the shelf, and round the pier.
    builder.block(
      edgeOfDeep(
        triples(
          "60 21.1 49, 17 21.1 49, 17 32.8 49, 14 32.8 49, 14 21.1 49, 8.4 21.1 49, 8.2 24.5 49, -0.2 24.5 49, -0.4 21.1 49, -60 21.1 49",
        ),
        bed,
      ),
    );
    // The pier: its deck lies one metre above the water, and nobody casts through planks or wades under them.
    builder.block(place(box({ size: [3, 2.14, 13.4], bevel: 0 }), { at: [15.5, bed, -26.1] }));
    const wood = mix(palette.Bark, palette.Sand, 0.45);
    // Planks are 0.94 deep and one metre apart, from z 18.4 to 32.4, with narrow gaps between
    // them. Each mesh is both shown and used as a block, so one walks on exactly what one sees.
    for (let i = 0; i < 15; i++) {
      const z = 18.4 + i;
      const plank = place(
        box({ size: [3, 0.16, 0.94], colour: mix(wood, palette.Plum, (i % 3) * 0.05), bevel: 0 }),
        { at: [15.5, sea + 0.84, -z] },
      );
      builder.add(plank);
      builder.block(plank);
      // Pairs of posts stand at z 18.4, 22.4, 26.4 and 30.4. They start at sea - 2, below the bed
      // at sea - 1.4, and end 0.4 above the deck.
      if (i % 4 === 0)
        for (const x of [14.1, 16.9])
          builder.add(
            place(box({ size: [0.3, 3.4, 0.3], colour: palette.Bark, bevel: 0 }), { at: [x, sea - 2, -z] }),
          );
    }
    builder.stand(tent([palette.Water, palette.Snow], 2.2), [-12.6, 8], {
      turn: towards([-12.6, 8], [0, 0]),
    });
    // The stall looks at the spot -4, 12 on the sand, and not at the middle of the camp as the
    // tent does.
    builder.stand(
      stall([palette.Water, palette.Cream], [palette.Apricot, palette.Rose, palette.Honey]),
      [-9.2, 14.6],
      { turn: towards([-9.2, 14.6], [-4, 12]) },
    );
    // Light for whoever buys a rod after dark.
    lights(builder, glow, [-12.6, 8, 4.6], [-7.2, 16.2, 2.9], 7);
    // Boards lead over the hot sand to the pier.
    for (const [i, [x, z]] of curve(pairs("3.4 1.6, 8.6 5.4, 12.6 11, 15.3 17.6"), 8).entries()) {
      // Level boards in sloping sand: the highest corner counts.
      const corners = pairs("-0.9 -0.9, 0.9 -0.9, -0.9 0.9, 0.9 0.9, 0 0");
      // Looks at the ground at five points in a square of 1.8 metres. The turn of the board is
      // left out, since the square is wide enough for each of them. The centre is among the points
      // in case the sand bulges there.
      const y = Math.max(...corners.map(([aside, ahead]) => builder.at([x + aside, z + ahead])[1]));
      const colour = mix(wood, palette.Cream, 0.15 + (i % 3) * 0.07);
      const board = box({ size: [1.9, 0.1, 0.5], colour, bevel: 0 });
      builder.add(place(board, { at: [x, y - 0.03, -z], turn: [0, -62 + i * 2.4, 0] }));
    }
    // Boats drawn up on the sand, and shells that children have sorted by size.
    for (const [i, spot] of pairs("-19.6 16.8, 7.4 15.2").entries()) {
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
    // Seven shells in a slightly wavy line, each bigger than the last: the rim grows from 0.09 to
    // 0.27 and the height from 0.1 to 0.22. They carry no solid.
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
        [1.4 + i * 0.46, 15.8 + Math.sin(i) * 0.2],
      );
    for (const [i, spot] of pairs("-24 18.6, 24 19, -3 13, 28 17").entries())
      builder.stand(stone(i + 4, 1 + (i % 2) * 0.8), spot);
    for (const [i, spot] of pairs("-9 -8, 10 -5, -17 1").entries())
      builder.stand(bush(i + 2, 1.4, palette.Moss, palette.Rose), spot);
  },
};

export const recipe: Recipe = {
  name: "camp33",
  // Both steps are awaited before out.write is called, so if building or packing the map fails, no
  // file is written and the error goes to the caller.
  async make(out) {
    out.write("assets/maps/camp33.glb", await (await makeTown(beach)).write());
  },
};
