// Root Dungeon: a hall below the oldest of the pines. Its roots arch over the paths, and mushrooms light them.
import type { GlbMaterial } from "../kit/glb";
import { type Mesh, merge, paint, paintLight, place, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, lathe, tube } from "../kit/shapes";
import type { MapBuilder, Thing } from "../maps/builder";
import { fireflies } from "../maps/festoons";
import { card } from "../maps/materials";
import { circle, lane, oval, type Spot, smooth, towards, union } from "../maps/plan";
import { bush } from "../maps/plants";
import { pairs, triples } from "../maps/points";
import { lightOf, signpost } from "../maps/things";
import { makeField, missionGround, ring } from "../missions/field";
import { shelf } from "../missions/outdoors";
import { beam } from "../missions/works";
import type { Recipe } from "../recipe";

const edge = 30;
const start: Spot = [0, -16];
const fork: Spot = [0, -4];
const spawns = pairs("-10 9, 11 11");
const heart: Spot = [1, 29];

const bark = mix(palette.Bark, palette.Plum, 0.24);
const earth = mix(palette.Bark, palette.Sand, 0.35);
const turf = mix(palette.Moss, palette.Pine, 0.25);
const shine = mix(palette.Water, palette.Sky, 0.5);

const ways = union(
  lane(pairs("1 -28, 0 -16, 0.8 -10, 0 -4"), 2.8),
  lane(pairs("0 -4, -6 1, -10 9"), 2.4),
  lane(pairs("0 -4, 6 3, 11 11"), 2.4),
  lane(pairs("0 -4, 1.4 8, 0.4 16, 1 24"), 2.2),
  circle(...fork, 3.6),
  ...spawns.map((spot) => circle(...spot, 4.4)),
);

/** Where the sun finds a way through the branches. */
const sunny = pairs("-6.4 -9, 7.4 -9, 8.6 1.6, -4.4 11, 15 16, -17 4");

/** Moss grows on whatever looks at the sky. */
const mossy = (mesh: Mesh): Mesh =>
  paint(mesh, (_at, normal, now) => mix(now, palette.Moss, 0.7 * smooth(0.35, 0.85, normal[1])));

const root = (path: readonly Vec3[], radius: readonly number[], colour: Colour, sides = 6): Mesh =>
  tube({ path: [...path], radius: [...radius], colour, sides, round: false });

/** A root that leaves the ground, goes over whoever walks below it, and comes down again; a thinner one winds round it. */
function arch(seed: number, wide: number, tall = 5.4): Thing {
  const half = wide / 2;
  const line = pairs(
    "-1.14 -0.08, -1 0.3, -0.88 0.7, -0.5 0.97, 0.1 1, 0.66 0.88, 0.95 0.56, 1.02 0.24, 1.2 -0.08",
  );
  const path = line.map(([x, y], i): Vec3 => [x * half, y * tall, Math.sin(i * 1.7 + seed) * 0.25]);
  const vine = path.map(([x, y, z], i): Vec3 => {
    const angle = i * 1.9 + seed;
    return [
      x + Math.sin(angle) * 0.26,
      y + 0.12 + Math.abs(Math.cos(angle)) * 0.3,
      z + Math.cos(angle) * 0.36,
    ];
  });
  // Whoever fights behind one of its legs is still seen on both sides of it.
  const radius = [0.72, 0.42, 0.36, 0.38, 0.4, 0.4, 0.38, 0.44, 0.76];
  const toes = [-1, 1].flatMap((side) =>
    [-1, 1].map((away) =>
      root(
        [
          [side * half, 0.7, away * 0.15],
          [side * (half + 0.2), 0.2, away * 0.9],
          [side * (half + 0.2), -0.2, away * 1.8],
        ],
        [0.3, 0.22, 0.1],
        bark,
        5,
      ),
    ),
  );
  return {
    mesh: paintLight(
      mossy(
        merge(
          root(path, radius, mix(bark, palette.Sand, (seed % 3) * 0.06), 7),
          root(
            vine,
            radius.map((r) => r * 0.34),
            mix(bark, palette.Sand, 0.28),
            4,
          ),
          ...toes,
        ),
      ),
      { shade: 0.9 },
    ),
    solid: merge(...[-1, 1].map((side) => beam([0.9, 3, 0.9], [side * half * 1.02, 0, 0]))),
  };
}

/** One of those that hold the walls: it leans over the hall, far above everybody. */
const pillar = (seed: number): Mesh =>
  paintLight(
    mossy(
      root(
        [
          [0, -1, 0],
          [Math.sin(seed) * 0.8, 3, 0.2],
          [Math.sin(seed * 2) * 1.2, 7, 1],
          [Math.sin(seed * 3), 11, 4.4],
        ],
        [1.9 + (seed % 3) * 0.4, 1.2, 0.95 + (seed % 2) * 0.3, 0.6],
        mix(bark, palette.Sand, 0.12 + (seed % 3) * 0.1),
      ),
    ),
    { shade: 2 },
  );

const dusk: Colour = [0.6, 0.72, 0.74];

/** What shines by itself is as bright in the dusk as at noon. */
const unlit = (mesh: Mesh): Mesh =>
  paint(mesh, (_at, _normal, now) => now.map((part, k) => part / dusk[k]) as unknown as Colour);

/** It shines by itself, and the tallest of a cluster has a halo. */
function mushroom(tall: number, lean = 0, spores?: GlbMaterial): Thing {
  const wide = tall * 0.42;
  const stem = lathe({
    profile: [
      [tall * 0.12, 0],
      [tall * 0.07, tall * 0.8],
    ],
    colour: mix(palette.Cream, shine, 0.35),
    sides: 5,
  });
  const cap = lathe({
    profile: [
      [tall * 0.06, tall * 0.72],
      [wide, tall * 0.68],
      [wide * 0.82, tall * 0.88],
      [0, tall],
    ],
    colour: shine,
    sides: 7,
    crease: 70,
  });
  const lit = paint(cap, ([, y], normal, now) =>
    normal[1] < 0 ? mix(palette.Snow, palette.Sky, 0.25) : mix(now, palette.Snow, 0.5 * (y / tall - 0.6)),
  );
  return {
    mesh: place(unlit(merge(stem, lit)), { turn: [0, 0, lean] }),
    parts: spores && [[lightOf([0, tall * 0.75, 0], wide * 2.4, tall < 2 ? 1.4 + tall * 1.2 : 0), spores]],
  };
}

/** The tallest stands in the middle of its children. */
function lightUp(builder: MapBuilder, spores: GlbMaterial, [x, z]: Spot, tall: number, seed: number): void {
  for (const [i, share] of (tall < 1 ? [1, 0.6] : [1, 0.6, 0.42]).entries()) {
    const angle = seed * 2.3 + i * 2.2;
    const away = i === 0 ? 0 : tall * 0.52;
    builder.stand(
      mushroom(tall * share, i === 0 ? 0 : 10, i === 0 ? spores : undefined),
      [x + Math.sin(angle) * away, z + Math.cos(angle) * away],
      { turn: seed * 70 + i * 130 },
    );
  }
}

/** The way into the tree, which nobody has come back from: arches one behind the other, and the dark. */
function porch(): Mesh {
  const arches = [0, 1, 2].map((i) => {
    const [half, tall] = [2.5 - i * 0.3, 4.6 - i * 0.35];
    return root(
      pairs("-1.25 -0.1, -1 0.4, -0.72 0.84, 0 1, 0.72 0.84, 1 0.4, 1.25 -0.1").map(
        ([x, y], k): Vec3 => [x * half, y * tall, 5.4 - i * 1 + Math.sin(k * 2 + i) * 0.2],
      ),
      [0.8, 0.55, 0.5, 0.45, 0.5, 0.55, 0.8],
      mix(bark, i % 2 ? palette.Sand : palette.Night, 0.12),
    );
  });
  return mossy(merge(...arches));
}

function tree(builder: MapBuilder, spores: GlbMaterial): void {
  const profile = pairs("5.6 -0.5, 4 1.6, 3.3 4.4, 2.8 17, 0 17");
  const trunk = lathe({ profile, colour: bark, sides: 11, crease: 24 });
  const dark = place(blob({ size: [4.2, 7.4, 2], colour: [0.03, 0.04, 0.06], detail: 1 }), {
    at: [0, 0.4, 3.6],
  });
  const turn = towards(heart, fork);
  builder.stand(
    {
      mesh: merge(paintLight(merge(trunk, porch()), { shade: 4 }), dark),
      parts: [[lightOf([0, 1.6, 5], 2.6, 4), spores]],
      solid: lathe({ profile: pairs("5.4 0, 5 4, 0 4"), sides: 8 }),
    },
    heart,
    { turn },
  );
}

function furnish(builder: MapBuilder, glow: GlbMaterial): void {
  const spores: GlbMaterial = {
    ...glow,
    name: "Spores",
    extras: { shader: "Particle Add", tint: [0.03, 0.14, 0.26, 0.5] },
  };
  tree(builder, spores);
  const arches: readonly (readonly [spot: Spot, to: Spot, wide: number, tall?: number])[] = [
    [[0.4, -9.6], fork, 8.4],
    [[-5.6, 0.6], spawns[0], 7.6],
    [[5.4, 2.2], spawns[1], 7.6],
    [[1, 16.4], heart, 9, 5.8],
  ];
  for (const [i, [spot, to, wide, tall]] of arches.entries())
    builder.stand(arch(i, wide, tall), spot, { turn: towards(spot, to) });
  for (const [i, spot] of ring(24, edge + 2.6, 0.5, 0.5).entries())
    if (Math.hypot(spot[0] - heart[0], spot[1] - heart[1]) > 7)
      builder.stand({ mesh: pillar(i) }, spot, { turn: towards(spot, [0, 0]) });
  // Small ones show the way, and those at the walls are as tall as trees.
  for (const [i, [x, z, tall]] of triples(
    "-2.6 -13.4 0.8, 2.8 -12 0.7, -4.6 -8.4 1.3, 5.6 -10.6 1.2, -3.6 -1.4 0.8, 3.8 -2 0.9, -10.4 1.6 1.3, -5.6 6.4 0.8, 5.4 7 0.8, 10.4 3.4 1.3, -2.2 12.6 0.9, 3.6 12 0.8, -4.6 17.4 1.3, 6.4 18 1.3, -15.4 12.4 1, 16.6 11 1, -9 14.6 0.7, 15 6.4 0.8",
  ).entries())
    lightUp(builder, spores, [x, z], tall, i);
  for (const [i, spot] of ring(9, edge + 0.9, 0.2, 0.2).entries())
    if (spot[1] < 24)
      builder.stand(mushroom(3.6 + (i % 3) * 1.2, i % 2 ? 7 : -7, spores), spot, { turn: i * 80 });
  for (const [i, [x, z]] of sunny.entries()) {
    const lean: Vec3 = [2.4 - (i % 3) * 0.5, 7.5, 1.4];
    const at: Vec3 = [x + 1, missionGround + 4.6, -z + 0.8];
    const wide = 1.5 + (i % 2) * 0.5;
    builder.add(merge(card(at, [wide, 0, 0.3], lean), card(at, [-0.3, 0, wide], lean)), glow);
  }
  fireflies(builder, glow, pairs("-7 -6, 7 6, -8 14"));
  builder.stand(
    signpost([
      [80, palette.Honey],
      [-100, palette.Brick],
    ]),
    [-3.4, -6.6],
  );
  const high: Spot = [14, -13];
  builder.stand(shelf(3.6, 1, turf, "trunk"), high, { turn: towards(high, fork) });
  for (const [i, spot] of pairs("-12 -12, -13 -4, 12 -4, -17 18, 9 20, 5.4 -21").entries())
    builder.stand(bush(i, 1.7, palette.Moss, i % 2 ? palette.Sky : palette.Rose), spot);
}

export const recipe: Recipe = {
  name: "m971",
  async make(out) {
    const field = await makeField({
      seed: 975,
      edge,
      base: turf,
      rock: mix(palette.Bark, palette.Night, 0.5),
      // Walls of earth instead of hills.
      relief: (x, z, height) =>
        missionGround +
        Math.min(1, height - missionGround) * 0.6 +
        smooth(edge + 1, edge + 7, Math.hypot(x, z)) * 9,
      patches: [
        { shape: (x, z) => edge + 0.6 - Math.hypot(x, z), colour: mix(palette.Bark, palette.Night, 0.35) },
        {
          shape: union(...sunny.map(([x, z], i) => oval(x, z, 2.8 + (i % 3) * 0.5, 2, i * 40))),
          colour: mix(palette.Leaf, palette.Honey, 0.25),
        },
        { shape: ways, colour: earth },
      ],
      groundTriangles: 1150,
      flowers: [palette.Sky, palette.Rose],
      tufts: 46,
      bare: ways,
      starts: [start],
      spawns,
      light: (colour) => colour.map((part, k) => part * dusk[k]) as unknown as Colour,
      furnish,
    });
    out.write("assets/maps/m971.glb", await field.write());
  },
};
