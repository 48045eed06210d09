// One small glade in four colours: the tutorial's walk, and three short hunts.
import { type Colour, mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { circle, lane, type Shape, type Spot, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs } from "../maps/points";
import { fence, signpost } from "../maps/things";
import { earthTile, flowerTile, grassTile } from "../maps/tiles";
import { placeActors } from "../missions/actors";
import { type FieldSpec, makeField, ring, treesRound } from "../missions/field";
import { boulder, butterflies, cairn, shelf, toadstools } from "../missions/outdoors";
import type { Recipe } from "../recipe";

const edge = 30;
const start: Spot = [0, -16];
const post: Spot = [0, -4];
const spawns = pairs("-10 9, 11 11");

interface Glade {
  readonly code: number;
  readonly grass: Colour;
  readonly path: Colour;
  readonly flowers: readonly Colour[];
}

// biome-ignore format: one glade a line
const glades: readonly Glade[] = [
  { code: 100, grass: palette.Leaf,                           path: palette.Sand,                          flowers: [palette.Honey, palette.Cream, palette.Rose] },
  { code: 955, grass: mix(palette.Leaf, palette.Honey, 0.45), path: mix(palette.Sand, palette.Apricot, 0.3), flowers: [palette.Brick, palette.Cream] },
  { code: 401, grass: mix(palette.Leaf, palette.Stone, 0.5),  path: palette.Stone,                         flowers: [palette.Plum, palette.Cream] },
  { code: 971, grass: mix(palette.Moss, palette.Pine, 0.4),   path: mix(palette.Bark, palette.Sand, 0.35),   flowers: [palette.Sky, palette.Rose] },
];

function furnish(builder: MapBuilder, flowers: readonly Colour[], grass: Colour): void {
  builder.stand(
    signpost([
      [80, palette.Honey],
      [-100, palette.Brick],
    ]),
    [-3.4, -9],
  );
  builder.stand(shelf(3.6, 1, grass), [15, -4], { turn: -80 });
  builder.stand(cairn(2), [15.6, -4], { up: 1 });
  for (const [i, spot] of [...ring(9, edge, 0.6, 0.5), ...pairs("-11 -5, 3 16")].entries())
    builder.stand(boulder(i, 2.2 + (i % 3) * 0.8), spot, { turn: i * 50 });
  for (const [i, spot] of pairs("5.6 -11, -8 -14, -6 2, 7 4").entries()) {
    builder.stand(bush(i, 1.7, palette.Moss, flowers[i % flowers.length]), spot);
    builder.stand(toadstools(palette.Brick), [spot[0] + 1.4, spot[1] - 0.7], { turn: i * 70 });
  }
  butterflies(builder, pairs("3.6 -9, -5 -5"), flowers);
}

/** What a newcomer sees first is painted like the meadow. */
const firstGround = async (ways: Shape): Promise<Partial<FieldSpec>> => ({
  layers: [
    { texture: await grassTile(), tile: 4.4 },
    {
      texture: await flowerTile(),
      tile: 4.2,
      shape: union(circle(-8, -11, 5), circle(9, -9, 6), circle(0, 8, 7)),
    },
    { texture: await earthTile(), tile: 5, shape: ways },
  ],
});

/** The rails behind it keep a beginner from walking past. */
async function standPost(builder: MapBuilder): Promise<void> {
  const rails = fence(pairs("-2.2 4.2, -0.8 3.3, 0.8 3.3, 2.2 4.2"), (x, z) => builder.height(x, -z));
  builder.add(rails.mesh);
  if (rails.solid) builder.block(rails.solid);
  await placeActors(builder, { 5: [["TrainingPost", post]] }, start);
}

export const recipe: Recipe = {
  name: "glades",
  async make(out) {
    const ways = union(lane(pairs("1 -41, -1 -28, 0 -16, 0.8 -10, 0 -4"), 2.6), circle(...post, 4.4));
    for (const { code, grass, path, flowers } of glades) {
      const isTutorial = code === 100;
      const field = await makeField({
        seed: 4,
        edge,
        base: grass,
        ...(isTutorial ? await firstGround(ways) : { patches: [{ shape: ways, colour: path }] }),
        trees: treesRound(17, edge - 3),
        flowers,
        tufts: 110,
        bare: ways,
        starts: [start],
        spawns: isTutorial ? [] : spawns,
        async furnish(builder) {
          furnish(builder, flowers, grass);
          if (isTutorial) await standPost(builder);
        },
      });
      out.write(`assets/maps/m${code}.glb`, await field.write());
    }
  },
};
