import { merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { box, lathe, tube } from "../kit/shapes";
import { basin, moor } from "../maps/camps";
import { cart, ore, rails, strewOre } from "../maps/diggings";
import { fossil } from "../maps/landmarks";
import { makeTown, type TownSpec } from "../maps/make-town";
import { tent } from "../maps/monuments";
import { blend, circle, rectangle, smooth, towards, union } from "../maps/plan";
import { pairs, triples } from "../maps/points";
import { crate, stall } from "../maps/things";
import type { Recipe } from "../recipe";

const pits = union(rectangle(-19, -5, 12, 14, 12, 3), rectangle(19, -9, 12, 12, -8, 3));
const yard = union(rectangle(0, 3, 20, 16, 0, 2), rectangle(3, -12, 5, 16, 0, 1));
const rim = basin(yard, 41, 15);
const digHeight = (x: number, z: number): number =>
  blend(rim(x, z) - 2.6, rim(x, z), smooth(-2.4, 0.4, pits(x, z)));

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
    rails(builder, -12, 12, -11);
    builder.stand(cart([palette.Apricot, palette.Stone]), [-6, -11]);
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
