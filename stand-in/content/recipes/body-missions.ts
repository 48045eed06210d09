// The maps that are played in another body: a yard of posts, a sea floor with its marches, and the plain of two gods.
import { swimScript } from "../../../src/game/rules/swim-script";
import { type GlbMaterial, paintedMaterial } from "../kit/glb";
import {
  type Mesh,
  merge,
  paint,
  paintLight,
  place,
  turnToQuaternion,
  type Vec3,
  withNormals,
} from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, box, lathe, slab, tube } from "../kit/shapes";
import { type MapBuilder, noCollision, type Thing } from "../maps/builder";
import type { Patch } from "../maps/landscape";
import { card } from "../maps/materials";
import { campfire } from "../maps/monuments";
import { circle, oval, type Spot, towards, union } from "../maps/plan";
import { bud } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { barrel, lantern, lightOf } from "../maps/things";
import { close } from "../maps/town";
import { type Actor, placeActors } from "../missions/actors";
import { crack } from "../missions/cracks";
import { marches, pathMarkers, pathPoint, racks, seaFloor } from "../missions/deep-plan";
import { shed } from "../missions/farm";
import { type FieldSpec, floorRing, makeField, missionGround, ring, treesRound } from "../missions/field";
import { line } from "../missions/floor-marks";
import { boulder, cairn } from "../missions/outdoors";
import { cloud } from "../missions/ruins";
import { beam, gear } from "../missions/works";
import type { Recipe } from "../recipe";
import { inScene, warpSpots } from "../scripts/body-stages";
import { writeScripts } from "../scripts/bundle";

const standing = (name: string, spots: string): Actor[] => pairs(spots).map((spot) => [name, spot]);

const tin = mix(palette.Sky, palette.Stone, 0.6);
const rust = mix(palette.Brick, palette.Bark, 0.45);

/** What is left over from a smith's trials: plates, pipes, a wheel, an old head. */
function scrap(seed: number): Thing {
  const parts = ring(6, 1, 0.4, seed * 0.3).map(([x, z], i) => {
    const colour = mix(i % 2 ? tin : rust, i % 3 ? palette.Plum : palette.Honey, 0.14);
    const at: Vec3 = [x * 0.8, 0.1 + (i % 3) * 0.32, z * 0.8];
    const turn: Vec3 = [i * 31, i * 67 + seed * 40, i * 22];
    if (i % 3 === 0) return place(box({ size: [1.3, 0.12, 0.9], colour, bevel: 0 }), { at, turn });
    if (i % 3 === 1)
      return place(lathe({ profile: pairs("0.2 0, 0.2 1.5, 0 1.5"), colour, sides: 6, crease: 70 }), {
        at,
        turn: [80, turn[1], 0],
      });
    return place(gear(0.62, colour, 5), { at: [at[0], at[1] + 0.5, at[2]], turn: [70, turn[1], 0] });
  });
  return {
    mesh: paintLight(merge(...parts), { shade: 0.5 }),
    solid: box({ size: [2.2, 1.5, 2.2], bevel: 0 }),
  };
}

/** Each has run out of a barrel beside it. */
const oil = pairs("-11 -7, 12.6 5, 6.4 -15.4");

const tinYard: FieldSpec = {
  seed: 8,
  edge: 24,
  base: mix(palette.Leaf, palette.Sand, 0.42),
  patches: [
    { shape: circle(0, 0, 19.4), colour: mix(palette.Stone, palette.Sand, 0.5) },
    { shape: circle(0, 0, 9.6), colour: mix(palette.Stone, palette.Sky, 0.16) },
    ...oil.map(
      ([x, z]): Patch => ({
        shape: oval(x, z, 2.2, 1.4, x * 9),
        colour: mix(palette.Night, palette.Stone, 0.32),
        play: 0,
      }),
    ),
    // It gleams where the sky is seen in it.
    ...oil.map(
      ([x, z]): Patch => ({
        shape: oval(x - 0.3, z + 0.2, 1.3, 0.5, x * 9),
        colour: mix(palette.Sky, palette.Plum, 0.35),
        play: 0,
      }),
    ),
  ],
  trees: treesRound(9, 31),
  bare: circle(0, 0, 19),
  starts: pairs("0 -12, -3 -13, 3 -13"),
  async furnish(builder, glow) {
    // Sheds stand where the posts to be drilled don't, with their doors to the yard.
    for (const [i, [x, z, wide]] of triples(
      "-14.2 16.4 6.5, 0 21.6 8, 14.2 16.4 6.5, 21.6 2.2 6, -21.6 2.2 6",
    ).entries())
      builder.stand(
        shed([wide, 3.4 + (i % 2) * 0.8, 4.4], {
          wall: i % 2 ? rust : tin,
          roof: i % 2 ? tin : rust,
          door: palette.Honey,
        }),
        [x, z],
        { turn: towards([x, z], [0, 0]) },
      );
    for (const [i, spot] of pairs("-6.4 17.4, 7 17.8, -17.6 9, 17.8 -5, -17.8 -6.4, 10.4 -17.4").entries())
      builder.stand(i % 3 === 2 ? barrel(i) : scrap(i), spot, { turn: i * 50 });
    for (const [i, [x, z]] of oil.entries()) builder.stand(barrel(i), [x + 1.9, z + 0.9], { turn: i * 70 });
    // The smith's chimney, and his sign.
    const chimney = merge(
      lathe({ profile: pairs("1.1 0, 0.8 7, 0 7"), colour: rust, sides: 8, crease: 30 }),
      lathe({ profile: pairs("0.98 6.4, 1 7, 0.7 7.1"), colour: tin, sides: 8 }),
    );
    builder.stand({ mesh: paintLight(chimney, { shade: 1 }) }, [5.8, 23.4]);
    builder.stand({ mesh: paintLight(place(gear(1.5, palette.Honey), { at: [0, 6, 0] })) }, [0, 19.7]);
    for (const x of [-8, 8]) builder.stand(lantern(glow), [x, 16.6]);
    builder.add(floorRing([0, 0], 9.6, 9.85, palette.Honey));
    // Pairs for the arms, and a row for the drill.
    const posts = standing("TrainingPost", "-0.7 -5, 0.7 -5, -7 0, -7 1.4, 7 0, 7 1.4, 0 5, 0 6.4");
    await placeActors(builder, { 5: posts }, [0, -12]);
  },
};

const burnt = mix(palette.Bark, palette.Night, 0.55);
const fireHome: Spot = [-9, -12];
const windHome: Spot = [9, -12];

/** A charred stump that still glows inside. */
const stump = (seed: number): Thing => ({
  mesh: merge(
    lathe({ profile: pairs("0.8 0, 0.5 0.4, 0.44 1.3, 0.2 0.9"), colour: burnt, sides: 6, crease: 30 }),
    place(bud([0.6, 0.5, 0.6], palette.Apricot), { at: [0, 0.95, 0], turn: [0, seed * 30, 0] }),
  ),
  solid: box({ size: [0.9, 1.4, 0.9], bevel: 0 }),
});

/** Glowing cracks in burnt ground, each with a few embers beside it. */
const embers = ([x, z]: Spot): Mesh =>
  merge(
    ...ring(7, 6.6, 1.4, 0.3).flatMap(([dx, dz], i) => {
      const ends = [
        [x + dx * 0.14, z + dz * 0.14],
        [x + dx, z + dz],
      ] as const;
      return [
        crack(...ends, 0.5, palette.Brick, i + 2, 2),
        place(crack(...ends, 0.24, palette.Honey, i + 2, 2), { at: [0, 0.012, 0] }),
        ...[0.5, 0.8, 1.1].map((share, k) =>
          place(bud([0.26, 0.18, 0.22], (i + k) % 2 ? palette.Apricot : palette.Brick), {
            at: [x + dx * share + 0.6 - k * 0.4, missionGround + 0.06, -(z + dz * share + k * 0.3)],
          }),
        ),
      ];
    }),
  );

/** A wheel of coloured sails on a pole, which the wind turns. */
function pinwheel(builder: MapBuilder, n: number, spot: Spot, colours: readonly Colour[]): void {
  const tall = 3.6 + (n % 2);
  builder.stand(
    { mesh: beam([0.14, tall, 0.14], [0, 0, 0], palette.Cream), solid: beam([0.4, 2, 0.4], [0, 0, 0]) },
    spot,
  );
  const sail = slab({ outline: pairs("0 0, 1.15 0.12, 0.85 0.72, 0 0.3"), depth: 0.05 });
  const name = `Pinwheel${n}`;
  builder.nodes.push({
    name,
    at: builder.at([spot[0], spot[1] - 0.16], tall - 0.1),
    mesh: merge(
      ...[0, 1, 2, 3, 4, 5].map((i) =>
        place(
          paint(sail, () => colours[i % colours.length]),
          { turn: [0, 0, i * 60] },
        ),
      ),
      bud(0.3, palette.Honey),
    ),
    extras: { defaultClip: "turn" },
    children: [noCollision(name)],
  });
  builder.loop(name, "turn", {
    path: "rotation",
    times: [0, 1, 2, 3, 4].map((i) => i * (0.5 + (n % 3) * 0.16)),
    values: [0, 1, 2, 3, 4].flatMap((i) => turnToQuaternion([0, 0, i * -90]).toArray()),
  });
}

/** It lies in spots beyond what has burnt, smaller and smaller. */
const ash = ring(24, 1).map(([x, z], i) =>
  circle(-24 + x * (18 + (i % 3) * 2.4), 2 + z * (26.4 + (i % 3) * 2.2), 2.3 - (i % 3) * 0.65),
);

/** The fire has burnt one half of the plain, and over the other the wind has combed the grass pale. */
const twoGods: FieldSpec = {
  seed: 9,
  edge: 42,
  base: mix(palette.Leaf, palette.Sand, 0.3),
  patches: [
    {
      shape: union(oval(-24, 2, 17, 26, 12), circle(...fireHome, 11), ...ash),
      colour: mix(palette.Sand, palette.Bark, 0.55),
    },
    { shape: union(circle(...fireHome, 7.6), oval(-26, 8, 9, 14, 20)), colour: burnt, play: 0.2 },
    {
      shape: union(oval(24, 2, 16, 25, -12), circle(...windHome, 10)),
      colour: mix(palette.Leaf, mix(palette.Sky, palette.Cream, 0.5), 0.42),
    },
    {
      shape: circle(...windHome, 5.6),
      colour: mix(palette.Leaf, mix(palette.Sky, palette.Snow, 0.6), 0.68),
      play: 0.2,
    },
  ],
  groundTriangles: 1300,
  trees: {
    round: triples("40 18 6, 44 -8 5.6, 30 34 6, 12 45 6.4"),
    pine: triples("-6 46 6.6, 22 42 6, 46 6 6.4"),
  },
  tufts: 40,
  woods: 9,
  bare: union(circle(...fireHome, 9), circle(...windHome, 7), oval(-24, 2, 17, 26, 12)),
  starts: [fireHome, windHome],
  async furnish(builder, glow) {
    for (const [i, [x, z]] of warpSpots.entries()) {
      builder.add(floorRing([x, z], 2.5, 2.8, palette.Sky));
      builder.stand(cairn(i), [1.15 * x, 1.15 * z], { scale: 2 });
    }
    builder.add(embers(fireHome));
    builder.add(embers([-26, 8]));
    for (const [i, spot] of pairs("-17 -17, -8 -1.4, -30 -8, -34 16, -22 24").entries())
      builder.stand(stump(i), spot, { scale: 1.2 + (i % 3) * 0.4 });
    builder.stand(campfire(glow), [-15.4, -5], { scale: 1.9 });
    // Where he stands, the wind runs in a spiral.
    for (const arm of [0, 1, 2]) {
      const swirl = Array.from({ length: 9 }, (_, i): Spot => {
        const angle = arm * 2.09 + i * 0.34;
        return [
          windHome[0] + Math.sin(angle) * (1 + i * 0.62),
          windHome[1] + Math.cos(angle) * (1 + i * 0.62),
        ];
      });
      builder.add(line(swirl, 0.16, mix(palette.Snow, palette.Sky, 0.3)));
    }
    // The wind god's clouds come down to him. Nobody bumps into a cloud.
    for (const [i, [x, z, up]] of triples("13 -3.4 3.6, 26 8 6, 34 -6 7").entries())
      builder.add(
        place(cloud(i + 2, 5 + (i % 3) * 1.6), { at: builder.at([x, z], up), turn: [0, i * 50, 0] }),
        undefined,
        [x, z],
      );
    for (const [i, spot] of pairs("15 -17, 6.4 -2.4, 26 -2").entries())
      pinwheel(builder, i + 1, spot, [palette.Snow, i % 2 ? palette.Water : palette.Rose]);
    await placeActors(
      builder,
      { 5: standing("Pebblit", "-30 8, -16 22, -4 32, 8 28, 20 18, 32 4") },
      [0, -12],
    );
  },
};

/** Its head is toward -z. */
const fish = (colour: Colour): Mesh =>
  merge(
    withNormals(blob({ size: [0.6, 0.85, 1.4], colour, detail: 0 }), 120),
    place(bud([0.12, 0.9, 0.55], palette.Cream), { at: [0, 0, 0.85] }),
    ...[-0.24, 0.24].map((x) => place(bud(0.17, palette.Ink), { at: [x, 0.12, -0.35] })),
  );

const school = (colour: Colour): Mesh =>
  merge(
    ...pairs("0 0.4, -1.1 -0.3, 1.1 -0.2, -0.7 1.2, 0.8 1.3").map(([x, y], i) =>
      place(fish(colour), { at: [x, y, i === 0 ? -1 : 0.5 * i - 0.6], scale: i === 0 ? 1.5 : 1 }),
    ),
  );

const trident = (): Mesh =>
  merge(
    box({ size: [0.14, 2.2, 0.14], colour: palette.Honey, bevel: 0 }),
    place(box({ size: [1.1, 0.14, 0.14], colour: palette.Honey, bevel: 0 }), { at: [0, 2, 0] }),
    ...[-0.48, 0, 0.48].map((x) =>
      place(box({ size: [0.18, 0.9, 0.14], colour: palette.Cream, bevel: 0, taper: [0.1, 0.1] }), {
        at: [x, 2.1, 0],
      }),
    ),
  );

/** Branches of coral, thicker at their tips. */
function coral(seed: number, colour: Colour): Thing {
  const branches = ring(5, 0.9, 0.3, seed * 0.2).flatMap(([x, z], i) => {
    const tall = 1.5 + ((i * 3 + seed) % 4) * 0.45;
    const tip: Vec3 = [x * 1.3, tall, z * 1.3];
    return [
      tube({ path: [[0, -0.1, 0], [x * 0.5, tall * 0.5, z * 0.4], tip], radius: [0.26, 0.16, 0.12], colour, sides: 5, round: false }), // biome-ignore format: a path
      place(bud(0.5, mix(colour, palette.Cream, 0.5)), { at: tip }),
    ];
  });
  return { mesh: paintLight(merge(...branches), { shade: 0.8 }) };
}

/** Long leaves that sway together. */
function weed(builder: MapBuilder, n: number, spot: Spot): void {
  const leaves = ring(5, 0.55, 0.2, n * 0.3).map(([x, z], i) => {
    const tall = 3.4 + ((i * 5 + n) % 4) * 0.9;
    const leaf = lathe({ profile: [[0.1, 0], [0.24, tall * 0.4], [0, tall]], colour: i % 2 ? palette.Moss : palette.Pine, sides: 3, crease: 100 }); // biome-ignore format: a leaf
    return place(leaf, { at: [x, 0, z], turn: [(i % 3) * 5 - 5, i * 70, 4 - (i % 2) * 8] });
  });
  const name = `Weed${n}`;
  builder.nodes.push({
    name,
    at: builder.at(spot),
    mesh: paintLight(merge(...leaves), { shade: 1.4 }),
    extras: { defaultClip: "sway" },
    children: [noCollision(name)],
  });
  const lean = [0, 7, 0, -7, 0];
  builder.loop(name, "sway", {
    path: "rotation",
    times: lean.map((_, i) => i * (1.1 + (n % 3) * 0.2)),
    values: lean.flatMap((degrees) => turnToQuaternion([degrees * 0.6, n * 40, degrees]).toArray()),
  });
}

/** Shafts of light that fall through the water, pale above and lost below. */
function sunbeams(builder: MapBuilder, glow: GlbMaterial): void {
  for (const [i, [x, z]] of pairs("4 -30, -24 -14, 30 4, -8 22").entries()) {
    const at: Vec3 = [x, seaFloor + 13, -z];
    const lean: Vec3 = [3 - (i % 3), 13, 2];
    builder.add(merge(card(at, [1.6 + (i % 2), 0, 0.6], lean), card(at, [-0.5, 0, 1.8], lean)), glow);
  }
}

function furnishSea(builder: MapBuilder, glow: GlbMaterial): void {
  // The wall must reach from the floor to the surface.
  for (const height of [0, 15]) close(builder, 56, 28, seaFloor + height);
  const corals = [palette.Rose, palette.Apricot, palette.Brick, palette.Plum];
  for (const [i, spot] of [...ring(7, 20, 6), ...ring(10, 54.5, 1, 0.3)].entries()) {
    const [x, z] = spot;
    const away = Math.hypot(x, z);
    // No nearer to the middle than the boulder: there it would stand where one swims.
    const beside: Spot = [x + (5 * z) / away, z - (5 * x) / away];
    builder.stand(boulder(i, 5 + (i % 3) * 2), spot, { turn: i * 50 });
    builder.stand(coral(i, corals[i % 4]), beside, { turn: i * 70, scale: 1 + (i % 3) * 0.3 });
  }
  for (const [i, spot] of pairs("-5 -32, 0 -41.5, 7 -32.6, 14 -42, -17 -30, 22 -32").entries())
    if (i % 3 === 1) builder.stand(coral(i + 3, corals[(i + 1) % 4]), spot, { scale: 1.2 });
    else weed(builder, i + 1, spot);
  sunbeams(builder, glow);
  for (let i = 0; i < pathMarkers; i += 1) {
    const [x, , z] = inScene(pathPoint(i));
    // Beside the start it would stand right before the camera.
    if (Math.hypot(x - deepStart[0], -z - deepStart[1]) < 8) continue;
    // biome-ignore format: a stalk
    const stalk = tube({ path: [[0, 0, 0], [0.2, 0.8, 0], [0, 1.4, 0]], radius: 0.08, colour: palette.Pine, sides: 4, round: false });
    const lamp = place(blob({ size: [0.7, 0.7, 0.7], colour: palette.Honey, detail: 0 }), {
      at: [0, 1.6, 0],
    });
    builder.add(place(merge(stalk, lamp), { at: [x, seaFloor, z] }));
    builder.add(place(lightOf([0, 1.6, 0], 1.3), { at: [x, seaFloor, z] }), glow);
  }
  const colours = [palette.Apricot, palette.Rose, palette.Honey];
  for (const [i, { from, type }] of marches.entries())
    builder.nodes.push({
      name: `March${i + 1}`,
      at: inScene(pathPoint(from)),
      mesh: [[school(colours[type]), paintedMaterial]],
    });
  for (const [i, at] of racks.entries())
    builder.nodes.push({ name: `Rack${i + 1}`, at: inScene(at), mesh: [[trident(), paintedMaterial]] });
}

const deepStart: Spot = [-10, -37];

const deepPatrol: FieldSpec = {
  seed: 6,
  edge: 56,
  relief: (_x, _z, height) => height - missionGround + seaFloor,
  base: mix(palette.Sand, palette.Water, 0.2),
  hills: mix(palette.Water, palette.Pine, 0.4),
  patches: [
    {
      shape: union(oval(0, -34, 16, 5, 8), oval(-22, 8, 6, 17, 14), oval(20, 16, 12, 6, 40)),
      colour: mix(palette.Sand, palette.Cream, 0.4),
    },
    { shape: union(circle(-4, -4, 10), circle(28, -30, 8)), colour: mix(palette.Sand, palette.Moss, 0.42) },
  ],
  flowers: [palette.Rose, palette.Apricot],
  bare: circle(0, 0, 1),
  starts: [deepStart, [-11, -40], [-11, -34]],
  middle: [14, -37],
  furnish: furnishSea,
};

export const recipe: Recipe = {
  name: "body-missions",
  async make(out) {
    for (const [name, field] of Object.entries({ m801: tinYard, m963: deepPatrol, m992: twoGods }))
      out.write(`assets/maps/${name}.glb`, await (await makeField(field)).write());
    await writeScripts(out, "components", {
      [swimScript.march]: new URL("../scripts/components/annonite-march.ts", import.meta.url),
      [swimScript.gui]: new URL("../scripts/components/annonite-gui.ts", import.meta.url),
      [swimScript.pickUp]: new URL("../scripts/components/pick-up-icon.ts", import.meta.url),
    });
  },
};
