// City Library: a reading room under the open sky, whose walls are shelves.
import { seededRandom } from "../../../src/core/random";
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab } from "../kit/shapes";
import { type Thing, withoutSide } from "../maps/builder";
import { quad } from "../maps/houses";
import { makeTown } from "../maps/make-town";
import { rectangle, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bud, roundTree } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { laySplat } from "../maps/splat";
import { bench, lightOf } from "../maps/things";
import { boardTile, earthTile, grassTile } from "../maps/tiles";
import { growWoods, inlay, type Trees } from "../maps/town";
import type { Recipe } from "../recipe";
import { townGround } from "../tables/towns";

/**
 * The room spans x from -20 to 20 and z from -23 to 21, and the rows of shelves below are set just
 * inside these edges. The path reaches z = -21 and so overlaps the room by 2, leaving no strip of
 * grass at the door.
 */
const room = rectangle(0, -1, 40, 44, 0, 5);
const path = rectangle(0, -30, 4.6, 18, 0, 1);

/**
 * Hills begin 40 from the middle, while the farthest corner of the path is about 39.1 away. Room
 * and path are thus level at exactly townGround, on which the carpet and the loose pages depend.
 */
const height = (x: number, z: number): number => {
  const flat = smooth(0.5, 8, Math.min(room(x, z), path(x, z)));
  return (
    townGround +
    rolling(x, z, 14) * 0.5 * flat +
    smooth(40, 100, Math.hypot(x, z)) * (10 + rolling(x, z, 4) * 7)
  );
};

const wood = mix(palette.Bark, palette.Plum, 0.14);
const covers: readonly Colour[] = [
  palette.Brick,
  palette.Plum,
  palette.Water,
  palette.Moss,
  palette.Honey,
  palette.Rose,
  palette.Cream,
  palette.Night,
];

/** Some books as one block; on a shelf one sees only their backs and tops. */
function book(wide: number, tall: number, colour: Colour): Mesh {
  // Back, underside and both ends are dropped, which leaves two faces of the six. The block must
  // therefore stand against something that hides the rest.
  const hidden: readonly Vec3[] = triples("0 0 -1, 0 -1 0, 1 0 0, -1 0 0");
  return hidden.reduce(withoutSide, box({ size: [wide, tall, 0.3], colour, bevel: 0 }));
}

/** A shelf with three rows of books, looking to +z. Each handful of books is one block. */
function shelf(seed: number, wide = 3.6, tall = 3.4): Thing {
  // The seed settles title, sizes, gaps, colours and leaning books, all drawn from one sequence.
  // An extra draw anywhere changes whatever comes after it.
  const next = seededRandom(seed);
  const parts: Mesh[] = [
    place(box({ size: [wide, tall, 0.7], colour: wood, bevel: 0 }), { at: [0, 0, -0.12] }),
    place(box({ size: [wide + 0.24, 0.24, 0.96], colour: mix(wood, palette.Honey, 0.25), bevel: 0 }), {
      at: [0, tall, -0.05],
    }),
  ];
  // Its ends and its back are panelled, and each end says what stands here.
  const panel = mix(wood, palette.Honey, 0.32);
  const title = covers[Math.floor(next() * covers.length)];
  // Panels float 0.01 off the wood so that the surfaces don't flicker: the end boards reach wide /
  // 2 + 0.08 and the panels lie at 0.09, with the title at 0.1. The back of the body is at -0.47
  // and its panels at -0.48.
  for (const side of [-1, 1])
    parts.push(
      place(quad(0.56, tall - 0.7, panel, [0, 0, 0]), {
        at: [side * (wide / 2 + 0.09), tall / 2, -0.05],
        turn: [0, side * 90, 0],
      }),
      place(quad(0.4, 0.26, title, [0, 0, 0]), {
        at: [side * (wide / 2 + 0.1), tall * 0.72, -0.05],
        turn: [0, side * 90, 0],
      }),
      place(quad(wide / 2 - 0.3, tall - 0.7, panel, [0, 0, 0]), {
        at: [side * (wide / 4), tall / 2, -0.48],
        turn: [0, 180, 0],
      }),
    );
  for (const side of [-1, 1])
    parts.push(
      place(box({ size: [0.16, tall, 0.86], colour: mix(wood, palette.Honey, 0.12), bevel: 0 }), {
        at: [(side * wide) / 2, 0, -0.05],
      }),
    );
  // With tall at 3.4 the rows start at 0.3, 1.27 and 2.23. Each board hangs below y, so its top is
  // the height on which the books stand.
  for (let row = 0; row < 3; row++) {
    const y = 0.3 + (row * (tall - 0.5)) / 3;
    parts.push(
      place(box({ size: [wide, 0.09, 0.8], colour: mix(wood, palette.Honey, 0.2), bevel: 0 }), {
        at: [0, y - 0.09, -0.05],
      }),
    );
    // The body behind is one solid block whose front is at 0.23. Books are centred at 0.18 and 0.3
    // deep, so 0.1 of them shows and their missing backs are buried in the wood.
    let x = -wide / 2 + 0.16;
    while (x < wide / 2 - 0.5) {
      // The width is at least 0.28, so x keeps growing and the loop ends. Roughly one block in
      // eight is left out, but x moves on all the same, which makes the gap.
      const w = 0.28 + next() * 0.4;
      const h = 0.5 + next() * 0.26;
      if (next() > 0.12)
        parts.push(
          place(book(w - 0.03, h, covers[Math.floor(next() * covers.length)] ?? palette.Brick), {
            at: [x + w / 2, y, 0.18],
            turn: [0, 0, next() > 0.85 ? -7 : 0],
          }),
        );
      x += w;
    }
  }
  // The solid is a single box, 2 higher than the shelf, so the separate books play no part in
  // collisions.
  return {
    mesh: paintLight(merge(...parts), { shade: 0.8 }),
    solid: box({ size: [wide + 0.1, tall + 2, 1], bevel: 0 }),
  };
}

/** A lamp to read by: a shade of cloth on a brass foot. */
const readingLamp = (glow: GlbMaterial): Thing => ({
  mesh: paintLight(
    merge(
      lathe({ profile: pairs("0.36 0, 0.3 0.1, 0.05 0.16, 0.05 1.9"), colour: palette.Honey, sides: 7 }),
      lathe({ profile: pairs("0.5 1.72, 0.26 2.3, 0 2.31"), colour: palette.Pine, sides: 9, crease: 30 }),
      lathe({ profile: pairs("0.16 1.72, 0.2 1.86, 0 1.95"), colour: [1, 0.9, 0.62], sides: 6 }),
    ),
    { shade: 0.3 },
  ),
  parts: [[lightOf([0, 1.78, 0], 0.8, 3), glow]],
  solid: box({ size: [0.5, 3, 0.5], bevel: 0 }),
});

/**
 * The rails lean by 12 degrees, and the tangent of that is about 0.213. The rungs use this factor
 * to stay on the rails, so the angle and the factor must change together.
 */
const ladder = (): Thing => ({
  mesh: merge(
    ...[-0.3, 0.3].map((x) =>
      place(box({ size: [0.07, 3.7, 0.07], colour: palette.Honey, bevel: 0 }), {
        at: [x, 0, 0.55],
        turn: [-12, 0, 0],
      }),
    ),
    ...[0.5, 1.1, 1.7, 2.3, 2.9].map((y) =>
      place(box({ size: [0.6, 0.06, 0.06], colour: palette.Honey, bevel: 0 }), {
        at: [0, y, 0.55 - y * 0.213],
      }),
    ),
  ),
  solid: box({ size: [0.7, 3, 0.7], bevel: 0 }),
});

/** A reading table with an open book and a green lamp. */
const table = (): Thing => ({
  mesh: paintLight(
    merge(
      place(box({ size: [2.6, 0.1, 1.3], colour: mix(wood, palette.Honey, 0.3), bevel: 0.03 }), {
        at: [0, 0.8, 0],
      }),
      ...triples("-1.1 0 -0.5, 1.1 0 -0.5, -1.1 0 0.5, 1.1 0 0.5").map((at) =>
        place(box({ size: [0.12, 0.8, 0.12], colour: wood, bevel: 0 }), { at }),
      ),
      place(
        slab({
          outline: pairs("-0.34 0.02, 0 -0.03, 0.34 0.02, 0.32 0.08, 0 0.04, -0.32 0.08"),
          depth: 0.44,
          colour: palette.Cream,
        }),
        { at: [-0.5, 0.94, 0.1], turn: [0, 14, 0] },
      ),
      place(
        lathe({
          profile: [
            [0.12, 0],
            [0.03, 0.05],
            [0.03, 0.34],
          ],
          colour: palette.Honey,
          sides: 6,
        }),
        { at: [0.7, 0.9, -0.1] },
      ),
      place(
        lathe({
          profile: [
            [0.24, 0],
            [0.1, 0.16],
            [0, 0.17],
          ],
          colour: palette.Pine,
          sides: 8,
        }),
        { at: [0.7, 1.2, -0.1] },
      ),
    ),
    { shade: 0.4 },
  ),
  solid: box({ size: [2.7, 1.2, 1.4], bevel: 0 }),
});

/**
 * The ball has a radius of 0.75 and the brass ring starts at 0.86, so they don't touch. The
 * patches of land are centred close to the ball's surface, so each is about half sunk in it.
 */
const globe = (): Thing => ({
  mesh: paintLight(
    merge(
      lathe({
        profile: [
          [0.6, 0],
          [0.12, 0.2],
          [0.1, 0.9],
        ],
        colour: wood,
        sides: 8,
      }),
      place(blob({ size: [1.5, 1.5, 1.5], colour: palette.Water, detail: 2 }), { at: [0, 1.7, 0] }),
      ...triples("0.3 2.1 0.5, -0.5 1.6 0.42, 0.5 1.3 -0.4, -0.3 2.1 -0.4").map((at) =>
        place(blob({ size: [0.66, 0.5, 0.5], colour: palette.Leaf, detail: 0 }), { at }),
      ),
      place(
        lathe({
          profile: [
            [0.86, -0.04],
            [0.94, 0],
            [0.86, 0.04],
          ],
          colour: palette.Honey,
          sides: 14,
        }),
        { at: [0, 1.7, 0], turn: [0, 0, 67] },
      ),
    ),
    { shade: 0.4 },
  ),
  solid: box({ size: [1.4, 2.4, 1.4], bevel: 0 }),
});

/** Books that lie one on the other, none of them straight. */
function bookPile(seed: number): Thing {
  const colours = [palette.Brick, palette.Water, palette.Honey, palette.Pine, palette.Rose, palette.Plum];
  // Gives 3 to 6 books: seed 0 makes 3, seed 1 makes 6, seed 2 makes 5. With at most six, no
  // colour occurs twice in a pile.
  const books = Array.from({ length: 3 + ((seed * 3) % 4) }, (_, i) => {
    const size: Vec3 = [0.56 - (i % 3) * 0.06, 0.12, 0.42];
    const turn: Vec3 = [0, Math.sin(seed * 3 + i * 2) * 24, 0];
    // The cream block is 0.43 deep against 0.42 for the cover, so the pages peep out by 0.005 on
    // the two long sides and stay hidden at the ends. Books rise by 0.125 but are 0.12 thick,
    // which keeps their faces apart.
    return merge(
      place(box({ size, colour: colours[(seed + i) % 6], bevel: 0 }), { at: [0, i * 0.125, 0], turn }),
      place(box({ size: [size[0] - 0.06, 0.08, 0.43], colour: palette.Cream, bevel: 0 }), {
        at: [0.02, i * 0.125 + 0.02, 0],
        turn,
      }),
    );
  });
  return { mesh: paintLight(merge(...books), { shade: 0.3 }) };
}

/**
 * These spots lie outside the room and the path. The one tree inside is placed with the furniture.
 */
const trees: Trees = {
  round: triples(
    "-27 -16 6, -30 6 6.4, 27 -14 5.8, 30 8 6.2, -14 30 6, 16 31 6.4, 9 -37 5.6, -10 -36 5.4, 26 24 6",
  ),
  pine: triples("-26 -24 6.6, -31 18 7, 29 -25 6.4, 2 33 6.8, -24 28 6.4"),
  bright: [[palette.Rose, triples("31 -4 5.4, -28 -4 5.2")]],
};

export const recipe: Recipe = {
  name: "town53",
  async make(out) {
    // The tiles are fetched together and before the town is made, because the ground step below
    // uses them.
    const [grass, earth, boards] = await Promise.all([grassTile(), earthTile(), boardTile()]);
    const town = await makeTown({
      id: 53,
      height,
      patches: [{ shape: union(path, room), colour: palette.Sand }],
      paved: union(path, room),
      accent: palette.Plum,
      trees,
      flowers: [palette.Plum, palette.Cream, palette.Rose],
      tufts: 80,
      edge: 48,
      middle: [0, -6],
      async ground(builder, land) {
        // Grass has no shape and so serves as the base for the other two. Taking 0.7 from the
        // room's distance moves its edge outwards by that much, so the boards run on a little
        // behind the shelves.
        await laySplat(builder, land, [
          { texture: grass, tile: 2.7 },
          { texture: earth, tile: 5, shape: path },
          { texture: boards, tile: 4, shape: (x, z) => room(x, z) - 0.7 },
        ]);
        growWoods(builder, land, 24, 53);
      },
      things: () => ({ BookShelf1: shelf(99, 2.8, 3) }),
      way: () => null,
      // The carpet is five thin boxes, each smaller and 0.012 higher than the one before, so the
      // lower ones show as borders: 0.25 of plum, then a honey line of 0.1, and so on inwards.
      // Equal heights would make them flicker. Their undersides are never seen and are removed.
      furnish(builder, glow) {
        // A carpet, so that steps don't disturb anybody.
        for (const [wide, deep, up, colour] of [
          [7, 26, 0.02, mix(palette.Plum, palette.Night, 0.2)],
          [6.5, 25.5, 0.032, palette.Honey],
          [6.3, 25.3, 0.044, mix(palette.Plum, palette.Rose, 0.22)],
          [5.1, 24.1, 0.056, mix(palette.Plum, palette.Night, 0.12)],
          [4.96, 23.96, 0.068, mix(palette.Plum, palette.Rose, 0.08)],
        ] as const)
          builder.add(
            withoutSide(
              place(box({ size: [wide, 0.02, deep], colour, bevel: 0 }), {
                at: [0, townGround + up - 0.02, 0],
              }),
              [0, -1, 0],
            ),
            { name: "Stones" },
          );
        // Nine diamonds stand 2.6 apart, from z = -10.4 to 10.4. Each is a thin honey frame round
        // a filled core, made by inlays with four sides. At 0.08 they lie above the top carpet
        // layer at 0.068, and the outermost tips at 11.44 stay within its end at 11.98.
        const diamonds = Array.from({ length: 9 }, (_, i) => i * 2.6 - 10.4).flatMap((z, i) =>
          [
            [0.92, 1.04, palette.Honey],
            [0, 0.5, i % 2 ? mix(palette.Rose, palette.Cream, 0.3) : mix(palette.Water, palette.Cream, 0.25)],
          ].map(([inner, outer, colour]) =>
            inlay(
              [0, z],
              () => inner as number,
              () => outer as number,
              4,
              colour as Colour,
              0.08,
            ),
          ),
        );
        builder.add(merge(...diamonds), { name: "Stones" });
        // Two rows of shelves close the room; a gap in the south is its door.
        const wall = (count: number, at: (i: number) => Spot, turn: number) => {
          // The step of 3.95 used by the rows below fits a shelf 3.7 wide, whose top board is
          // 3.94, and leaves 0.15 between the solids, too little to slip through. Heights repeat
          // as 3.4, 3.9 and 4.4.
          for (let i = 0; i < count; i++)
            builder.stand(shelf(i * 13 + turn, 3.7, 3.4 + ((i * 7) % 3) * 0.5), at(i), { turn });
        };
        wall(10, (i) => [-19.4, -19 + i * 3.95], 90);
        wall(10, (i) => [19.4, -19 + i * 3.95], -90);
        // A shelf looks to its own +z, but z on the plan runs the opposite way to z in a mesh.
        // That is why the north row needs no turn to face the room and the south rows need 180.
        wall(9, (i) => [-15.8 + i * 3.95, 19.9], 0);
        // The two southern runs end at about -2.9 and begin again at 2.95, which leaves the
        // doorway for the arch. They share turn and index, hence also their seeds, so both hold
        // the same books.
        wall(4, (i) => [-16.6 + i * 3.95, -22.2], 180);
        wall(4, (i) => [4.8 + i * 3.95, -22.2], 180);
        // Shelves inside make lanes.
        for (const x of [-12.4, -8.4, 8.4, 12.4])
          for (const z of [-11, -7.1])
            builder.stand(shelf(x + z * 3, 3.7, 2.7), [x, z], { turn: x < 0 ? 90 : -90 });
        // Ladders stand about 1 in front of a row and lean towards it, so their turn has to equal
        // that of the shelves behind.
        builder.stand(ladder(), [-18.4, 0.6], { turn: 90 });
        builder.stand(ladder(), [11.6, 19], {});
        // Tables are turned so that their long side runs along z. The bench goes 1.6 towards the
        // middle of the room, at x = -10.4 for a table at -12, and is turned according to its
        // side.
        for (const spot of pairs("-12 2, 12 2, -12 9, 12 9")) {
          builder.stand(table(), spot, { turn: 90 });
          builder.stand(
            bench(mix(wood, palette.Rose, 0.3)),
            [spot[0] + (spot[0] < 0 ? 1.6 : -1.6), spot[1]],
            { turn: spot[0] < 0 ? -90 : 90 },
          );
        }
        // Whoever reads much has no time to put them back.
        for (const [i, spot] of pairs(
          "4.5 -8.4, -4.4 -6.2, -4.9 -5.6, 4.3 -1.4, -4.5 2.8, 4.8 6.6",
        ).entries())
          builder.stand(bookPile(i), spot, { turn: i * 50 });
        builder.stand(globe(), [14.6, 15.4]);
        // An old tree grows through the floor and keeps the sun off the readers.
        builder.stand(roundTree(53, 8.6, mix(palette.Leaf, palette.Rose, 0.25)), [-13.4, 15.2]);
        // An inner edge of 0 makes a full disc. It shares its centre with the tree above, so move
        // the two together.
        builder.add(
          inlay(
            [-13.4, 15.2],
            () => 0,
            () => 1.8,
            16,
            palette.Moss,
            0.03,
          ),
          { name: "Stones" },
        );
        for (const spot of pairs("-5.6 -10, 5.6 -10, -5.6 3, 5.6 3, -5.4 13, 5.4 13"))
          builder.stand(readingLamp(glow), spot);
        // The gate is an arch of books.
        const arch: Mesh[] = [];
        // Thirteen blocks, 15 degrees apart, follow a flattened half circle. The turn of a + 90
        // lays each along the curve with its height pointing inwards, so the crown reaches from
        // 4.2 down to about 3.7.
        for (let i = 0; i <= 12; i++) {
          const a = (i / 12) * Math.PI;
          arch.push(
            place(
              box({ size: [0.95, 0.5, 1.1], colour: covers[i % covers.length] ?? palette.Plum, bevel: 0 }),
              { at: [Math.cos(a) * 2.5, 2.3 + Math.sin(a) * 1.9, 0], turn: [0, 0, (a * 180) / Math.PI + 90] },
            ),
          );
        }
        // Adding 8 keeps the index from going negative: for the left pillar at k = 0 it gives 7,
        // where -1 would find no colour. Five books at 0.47 end at 2.34, just where the arch sets
        // in at 2.3, and their turn alternates between -4 and 5 degrees.
        for (const side of [-1, 1])
          for (let k = 0; k < 5; k++)
            arch.push(
              place(
                box({
                  size: [1.1, 0.46, 1.15],
                  colour: covers[(k * 3 + side + 8) % covers.length] ?? palette.Plum,
                  bevel: 0,
                }),
                { at: [side * 2.5, k * 0.47, 0], turn: [0, (k % 2) * 9 - 4, 0] },
              ),
            );
        // Just the two pillars are solid, which leaves 3.9 to walk through.
        builder.stand(
          {
            mesh: paintLight(merge(...arch), { shade: 0.8 }),
            solid: merge(
              ...[-2.5, 2.5].map((x) => place(box({ size: [1.1, 3, 1.2], bevel: 0 }), { at: [x, 0, 0] })),
            ),
          },
          [0, -22.3],
          { turn: towards([0, -22], [0, 0]) },
        );
        // Pages that the wind has taken.
        const pages = merge(
          ...triples("2 0 3, 3 0 1.6, -2 0 6, -3.4 0 -4, 1.4 0 -8, 2.6 0 9").map(([x, , z], i) =>
            place(bud([0.3, 0.02, 0.4], palette.Cream), {
              at: [x, townGround + 0.05, -z],
              turn: [0, i * 50, 0],
            }),
          ),
        );
        // This mesh is added without a spot, so the pages carry their place in themselves. Hence
        // the ground height in each and the negated z: the page at plan 2 3 has z = -3 in the
        // mesh.
        builder.add(pages);
      },
    });
    out.write("assets/maps/town53.glb", await town.write());
  },
};
