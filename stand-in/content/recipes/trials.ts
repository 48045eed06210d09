// Two plain fields: the pasture of the lost Mupos, and the ring of pillars in which all key trials are held.
import { paintLight } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { circle, type Spot } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs } from "../maps/points";
import { fence, lantern } from "../maps/things";
import { standPerson } from "../maps/town";
import { floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { boulder } from "../missions/outdoors";
import { disc } from "../missions/works";
import type { Recipe } from "../recipe";
import { pasture } from "../scripts/places";

const trialCodes = [601, 922, 961, 965, 981, 991];
/** Metres. */
const gap = 6;
const hurdles = 8;

function makePasture(): Promise<MapBuilder> {
  const { ground, pen, penRadius, start } = pasture;
  const straw = circle(...pen, 9);
  // Whichever way a Mupo is driven to the middle, there is a gap nearby. One of them looks at the middle of the field.
  const middle = Math.atan2(-pen[1], -pen[0]);
  const half = Math.asin(gap / 2 / penRadius);
  const post = (angle: number): Spot => [
    Math.cos(middle + angle) * penRadius,
    -Math.sin(middle + angle) * penRadius,
  ];
  return makeField({
    seed: 12,
    edge: 46,
    relief: (_x, _z, height) => height + ground - missionGround,
    patches: [{ shape: straw, colour: mix(palette.Sand, palette.Honey, 0.4) }],
    trees: treesRound(16, 48),
    tufts: 110,
    bare: straw,
    starts: [start],
    middle: pen,
    furnish(builder) {
      for (let i = 0; i < hurdles; i += 1) {
        const ends = [
          post((i / hurdles) * 2 * Math.PI + half),
          post(((i + 1) / hurdles) * 2 * Math.PI - half),
        ];
        builder.stand(
          fence(ends, () => 0, undefined, 1.3),
          pen,
        );
      }
      for (const [i, spot] of pairs("22 -14, -14 24, 28 20, 6 -30").entries()) {
        builder.stand(boulder(i, 2.4), spot, { turn: i * 50 });
        builder.stand(bush(i, 1.7, palette.Moss, palette.Rose), [spot[0] + 2.4, spot[1]]);
      }
      standPerson(builder, "Milo", "Milo", [12.6, 6.4], start);
    },
  });
}

function makeRing(): Promise<MapBuilder> {
  const sand = circle(0, 0, 20);
  const pillar = disc(0.7, 3.4, palette.Cream);
  return makeField({
    seed: 6,
    edge: 26,
    patches: [{ shape: sand, colour: palette.Sand }],
    groundTriangles: 800,
    trees: treesRound(12, 29),
    bare: sand,
    starts: ring(8, 12, 0, 4),
    furnish(builder, glow) {
      builder.add(floorRing([0, 0], 4, 4.5, palette.Brick));
      for (const spot of ring(4, 7, 0, 0.5))
        builder.stand({ mesh: paintLight(pillar, { shade: 0.6 }), solid: pillar }, spot);
      for (const spot of ring(8, 19, 0, 0.5)) builder.stand(lantern(glow), spot);
    },
  });
}

export const recipe: Recipe = {
  name: "trials",
  async make(out) {
    out.write("assets/maps/m102.glb", await (await makePasture()).write());
    const trial = await (await makeRing()).write();
    for (const code of trialCodes) out.write(`assets/maps/m${code}.glb`, trial);
  },
};
