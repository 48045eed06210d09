// Two plain fields: the pasture of the lost Mupos, and the ring of pillars in which all key trials are held.
import { paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import type { MapBuilder } from "../maps/builder";
import { house } from "../maps/houses";
import { water } from "../maps/materials";
import { circle, lane, oval, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { bankOf, pondSurface } from "../maps/shores";
import { fence, lantern } from "../maps/things";
import { standPerson } from "../maps/town";
import { hayBale, hedge, shed } from "../missions/farm";
import { floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { boulder, reeds } from "../missions/outdoors";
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
  const way = lane(pairs("40 26, 27 19, 14 12, 7 2, -4 -5, -14 -12, -23 -19"), 2.2);
  const pond = oval(9, -22, 6.5, 4.4, 20);
  const yard = circle(-37, 6, 6);
  return makeField({
    seed: 12,
    edge: 46,
    // Dips and mounds, but none where the Mupos run.
    relief: (x, z, height) =>
      height +
      ground -
      missionGround +
      smooth(9, 24, Math.min(way(x, z), pond(x, z), yard(x, z))) * (rolling(x * 3, z * 3, 4) - 0.3) * 1.1,
    patches: [
      { shape: union(way, yard), colour: mix(palette.Sand, palette.Apricot, 0.2) },
      ...bankOf(pond),
      { shape: straw, colour: mix(palette.Sand, palette.Honey, 0.4) },
    ],
    groundTriangles: 1250,
    trees: {
      ...treesRound(12, 48),
      bright: [[mix(palette.Rose, palette.Snow, 0.3), triples("19 3.5 6.6, -30 -36 5.2")]],
    },
    tufts: 100,
    bare: union(way, straw, yard, (x, z) => pond(x, z) - 1),
    starts: [start],
    middle: pen,
    furnish(builder, glow) {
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
      const surface = pondSurface((angle) => -pond(9, -22) * (1 + 0.24 * Math.cos(2 * (angle - 1.22))));
      builder.add(place(surface, { at: builder.at([9, -22], 0.05) }), water);
      for (const spot of pairs("4.4 -25.4, 14.6 -18.6, 13 -25"))
        builder.stand(reeds(), spot, { turn: spot[0] * 40 });
      // The farm lies at the end of the field, behind whatever the Mupos may still do.
      builder.stand(
        shed([9, 4.4, 6.4], { wall: palette.Brick, roof: mix(palette.Bark, palette.Plum, 0.3) }),
        [-41, 6],
        { turn: 90 },
      );
      builder.stand(
        house({ seed: 5, wide: 5.4, deep: 5, roof: palette.Honey, chimney: true }, glow),
        [-38, -8],
        { turn: towards([-38, -8], [0, 0]) },
      );
      for (const [i, spot] of pairs(
        "-36 12.4, -34.4 13.6, -35.2 1, 23 17.6, 24.4 16.2, -9 -34, 2 31",
      ).entries())
        builder.stand(hayBale(), spot, { turn: i * 50 });
      hedge(builder, ring(9, 42.5).slice(0, 4));
      hedge(builder, pairs("-14 -40.4, -8 -42, -2 -42.4, 4 -42, 10 -41"));
      for (const [i, spot] of pairs("22 -14, 28 8, 6 -32").entries()) {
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
