// The pasture of the lost Mupos, and the ring in which the key trials are held, each among the things that it is named after.
import type { GlbMaterial } from "../kit/glb";
import { merge, paintLight, place } from "../kit/mesh";
import { mix, palette } from "../kit/palette";
import { blob, box, lathe } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { house } from "../maps/houses";
import type { Patch } from "../maps/landscape";
import { water } from "../maps/materials";
import { banner } from "../maps/monuments";
import { circle, lane, oval, rectangle, rolling, type Spot, smooth, towards, union } from "../maps/plan";
import { bud, bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { bankOf, pondSurface } from "../maps/shores";
import { fence } from "../maps/things";
import { standPerson } from "../maps/town";
import { hayBale, hedge, shed } from "../missions/farm";
import { type FieldSpec, floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { cornersRound, type Lamp, nightWith } from "../missions/night";
import { boulder, reeds } from "../missions/outdoors";
import { arrowGate, drum, finish, floorArrow, paperLantern, seeker } from "../missions/trial-things";
import { beam, disc } from "../missions/works";
import type { Recipe } from "../recipe";
import { pasture } from "../scripts/places";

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
      ...treesRound(9, 48),
      bright: [[mix(palette.Rose, palette.Snow, 0.3), triples("19 3.5 6.6, -30 -36 5.2")]],
    },
    tufts: 60,
    woods: 10,
    bare: union(way, straw, yard, (x, z) => pond(x, z) - 1),
    starts: [start],
    middle: pen,
    async furnish(builder, glow) {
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
      // Somebody has begun to bring in the hay.
      const stack = lathe({
        profile: pairs("1.5 0, 1.75 0.5, 1.6 1.5, 0.9 2.7, 0 3.3"),
        colour: mix(palette.Honey, palette.Sand, 0.45),
        sides: 9,
        crease: 50,
      });
      const pole = beam([0.12, 3.8, 0.12], [0, 0, 0], palette.Bark);
      builder.stand(
        {
          mesh: paintLight(merge(stack, pole), { shade: 0.8 }),
          solid: box({ size: [2.8, 3, 2.8], bevel: 0 }),
        },
        [5.4, 13],
      );
      builder.stand(hayCart(), [16.6, 3.2], { turn: 160 });
      builder.add(fence(pairs("9.6 -15.6, 3.6 -9.6, -0.4 -5.4"), (x, z) => builder.height(x, -z)).mesh);
      await standPerson(builder, "Milo", "Milo", [12.6, 6.4], start);
    },
  });
}

/** Two wheels, a shaft on the ground, and a load of hay. */
function hayCart(): Thing {
  const wood = mix(palette.Bark, palette.Apricot, 0.25);
  const wheel = lathe({
    profile: pairs("0.75 -0.07, 0.75 0.07, 0.2 0.1, 0 0.16"),
    colour: palette.Bark,
    sides: 11,
    crease: 30,
  });
  const mesh = merge(
    beam([1.7, 0.12, 2.9], [0, 0.75, 0], wood),
    ...[-0.85, 0.85].flatMap((x) => [
      place(wheel, { at: [x + Math.sign(x) * 0.16, 0.75, 0], turn: [0, 0, x > 0 ? -90 : 90] }),
      beam([0.08, 0.5, 2.9], [x, 0.85, 0], palette.Brick),
      place(beam([0.1, 0.1, 2.2], [0, 0, 1.1], wood), { at: [x * 0.7, 0.78, 1.3], turn: [18, 0, 0] }),
    ]),
    place(
      blob({ size: [1.75, 1.5, 2.7], colour: mix(palette.Honey, palette.Sand, 0.4), detail: 1, lumps: 0.1 }),
      {
        at: [0, 1.3, 0],
      },
    ),
  );
  return { mesh: paintLight(mesh, { shade: 0.5 }), solid: box({ size: [2.2, 2, 3.2], bevel: 0 }) };
}

interface Trial {
  /** What the floor is painted with, over the sand. */
  readonly patches?: readonly Patch[];
  readonly light?: FieldSpec["light"];
  readonly furnish: (builder: MapBuilder, glow: GlbMaterial) => void;
}

const corners = [
  palette.Brick,
  palette.Apricot,
  palette.Honey,
  palette.Leaf,
  palette.Pine,
  palette.Water,
  palette.Sky,
  palette.Plum,
];
const winds = [palette.Brick, palette.Honey, palette.Leaf, palette.Water];
const lanes = [-5.4, 0, 5.4];
const pale = mix(palette.Sand, palette.Cream, 0.55);
const raked = mix(palette.Sand, palette.Bark, 0.16);

const paperLanterns = [...ring(4, 5.4, 0, 0.5), ...ring(8, 15.6, 0, 0.5)];

const trials: Readonly<Record<number, Trial>> = {
  // Two great drums to answer two buttons, and a band of small ones.
  601: {
    patches: [{ shape: circle(0, 3, 8), colour: pale }],
    furnish(builder) {
      for (const side of [-1, 1]) {
        const at: Spot = [side * 4.2, 6.5];
        builder.stand(drum(3.6, side < 0 ? palette.Brick : palette.Water), at, { turn: side * -16 });
        builder.stand(banner(side < 0 ? palette.Brick : palette.Water, palette.Cream), [side * 9.4, 8]);
      }
      for (const [i, [x, z]] of ring(8, 17.4, 0, 0.5).entries())
        if (Math.abs(x) > 7)
          builder.stand(drum(1.3, [palette.Honey, palette.Plum, palette.Leaf][i % 3]), [x, z], {
            turn: towards([x, z], [0, 0]),
          });
    },
  },
  // An arrow for every wind.
  922: {
    patches: [
      { shape: union(rectangle(0, 0, 6, 34, 0, 1), rectangle(0, 0, 34, 6, 0, 1)), colour: pale },
      { shape: circle(0, 0, 4), colour: raked },
    ],
    furnish(builder) {
      for (const [i, colour] of winds.entries()) {
        const angle = (i * Math.PI) / 2;
        for (const away of [6.4, 10.4]) builder.add(floorArrow(angle, away, 1.5, colour));
        const at: Spot = [Math.sin(angle) * 24.9, Math.cos(angle) * 24.9];
        builder.stand(arrowGate([0, -90, 180, 90][i], colour), at, { turn: towards(at, [0, 0]) });
      }
    },
  },
  961: {
    patches: lanes.map((x, i) => ({
      shape: rectangle(x, 0, 4.4, 33, 0, 0.6),
      colour: mix(palette.Sand, [palette.Brick, palette.Honey, palette.Water][i], 0.3),
    })),
    furnish(builder) {
      for (const x of [-8.1, -2.7, 2.7, 8.1])
        builder.add(place(beam([0.2, 0.04, 31], [0, 0, 0], palette.Cream), { at: [x, missionGround, 0] }));
      builder.stand(finish(17, [palette.Ink, palette.Cream]), [0, 13.5]);
      for (const [i, x] of lanes.entries()) {
        const colour = [palette.Brick, palette.Honey, palette.Water][i];
        builder.add(place(floorArrow(0, 4, 1.2, mix(colour, palette.Cream, 0.25)), { at: [x, 0, 0] }));
        builder.stand(banner(colour, palette.Cream), [x, 17.6]);
      }
      for (const side of [-1, 1])
        for (const z of [-9, 0, 9]) builder.stand(hayBale(), [side * 13.4, z], { turn: 90 });
    },
  },
  // By night, so that they are seen.
  965: {
    patches: [...cornersRound([[[0, 0], 30]], palette.Sand), { shape: circle(0, 0, 7), colour: pale }],
    light: nightWith([[[0, 0], 15], ...paperLanterns.map((spot): Lamp => [spot, 8])]),
    furnish(builder, glow) {
      for (const [i, spot] of paperLanterns.entries())
        builder.stand(paperLantern(glow, corners[(i * 3) % corners.length], i < 4 ? 4.4 : 3.2), spot, {
          turn: towards(spot, [0, 0]) - 90,
        });
    },
  },
  981: {
    patches: [{ shape: circle(0, 0, 8.6), colour: pale }],
    furnish(builder) {
      for (const [i, colour] of corners.entries()) {
        const angle = ((i + 0.5) * Math.PI) / 4;
        const at: Spot = [Math.sin(angle) * 16.4, Math.cos(angle) * 16.4];
        builder.add(floorArrow(angle, 6.6, 1.5, mix(colour, palette.Sand, 0.2)));
        builder.add(floorRing(at, 1.7, 2.1, colour));
        const stone = merge(
          disc(0.6, 1.1, palette.Stone),
          place(disc(0.8, 0.3, colour), { at: [0, 1.1, 0] }),
          place(bud(0.8, colour), { at: [0, 1.7, 0] }),
        );
        builder.stand({ mesh: paintLight(stone, { shade: 0.7 }), solid: disc(0.6, 3, colour) }, at);
      }
    },
  },
  991: {
    patches: [{ shape: circle(0, 0, 5.4), colour: raked }],
    furnish(builder) {
      seeker(builder, [0, 0]);
      for (const radius of [5, 9, 13])
        builder.add(floorRing([0, 0], radius - 0.12, radius + 0.12, mix(palette.Plum, palette.Sand, 0.4)));
      for (let i = 0; i < 5; i++) {
        const part = ring(20, 21).slice(i * 4, i * 4 + 3);
        hedge(builder, part, 1.7);
      }
    },
  },
};

function makeRing({ patches = [], light, furnish }: Trial): Promise<MapBuilder> {
  const sand = circle(0, 0, 20);
  return makeField({
    seed: 6,
    edge: 26,
    patches: [{ shape: sand, colour: palette.Sand }, ...patches],
    groundTriangles: 760,
    trees: treesRound(10, 29),
    bare: sand,
    starts: ring(8, 12, 0, 4),
    light,
    furnish,
  });
}

export const recipe: Recipe = {
  name: "trials",
  async make(out) {
    out.write("assets/maps/m102.glb", await (await makePasture()).write());
    for (const [code, trial] of Object.entries(trials))
      out.write(`assets/maps/m${code}.glb`, await (await makeRing(trial)).write());
  },
};
