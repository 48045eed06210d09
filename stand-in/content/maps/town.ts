// What all towns have in common: their people, their gates, the wooded hills that close the view, small flowers.
import { Quaternion } from "three";
import { type Random, seededRandom } from "../../../src/core/random";
import type { GlbClip } from "../kit/glb";
import { emptyMesh, type Mesh, merge, place, turnToQuaternion, type Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { box, slab } from "../kit/shapes";
import { type Exit, type TownPlan, townGround } from "../tables/towns";
import { type MapBuilder, noCollision, packed, type Thing } from "./builder";
import { makeFigure } from "./figures";
import type { HouseOptions } from "./houses";
import { hillHeight, type Landscape, makeHills, makeMiddle } from "./landscape";
import { livingBody } from "./living";
import { distance, grass, makeGround } from "./materials";
import { circle, curve, rectangle, type Shape, type Spot, towards } from "./plan";
import { farTree, pine, roundTree, tuft, type Wood } from "./plants";
import { pairs } from "./points";
import { post } from "./things";

/** Lays the ground, and woods on the hills round it. */
export async function layGround(builder: MapBuilder, land: Landscape, trees = 130, seed = 1): Promise<void> {
  const material = await makeGround();
  builder.nodes.push(
    { name: "Ground", ...packed(makeMiddle(land)), material },
    { name: "GroundHills", ...packed(makeHills(land)), material },
  );
  growWoods(builder, land, trees, seed);
}

/** Woods on the hills, with as few triangles as woods can have. */
export function growWoods(builder: MapBuilder, land: Landscape, trees: number, seed: number): void {
  const next = seededRandom(seed);
  const { base, hills = palette.Moss } = land;
  // They belong to their hills: pale in the snow, brown in the desert.
  const wood: Wood = [mix(hills, palette.Pine, 0.4), mix(hills, base, 0.7)];
  for (let i = 0; i < trees; i++) {
    // Woods stand in groups, thicker where the hills begin to hide each other.
    const angle = next() * Math.PI * 2;
    const group = 3 + Math.floor(next() * 3);
    const away = land.near * 1.2 + next() ** 1.4 * (land.far - land.near) * 0.72;
    for (let k = 0; k < group; k++) {
      const spot: Spot = [
        Math.sin(angle) * away + (next() - 0.5) * 16,
        Math.cos(angle) * away + (next() - 0.5) * 16,
      ];
      // Nearer to where one walks they would look as plain as they are.
      if (Math.hypot(...spot) < land.near + 14) continue;
      if (land.patches.some(({ shape }) => shape(...spot) < 3.5)) continue;
      const mesh = farTree(seed * 1000 + i * 7 + k, 5.5 + next() * 4.5, wood);
      const at: Vec3 = [spot[0], hillHeight(land, ...spot) - 0.3, -spot[1]];
      builder.add(place(mesh, { at }), distance, [0, 0]);
    }
  }
}

/** A road that goes on over the hills, for the eye only. */
export function farRoad(
  builder: MapBuilder,
  land: Landscape,
  points: readonly Spot[],
  width: number,
  colour: Colour,
): void {
  const line = curve(points, 6);
  const mesh = emptyMesh();
  line.forEach(([x, z], i) => {
    const [ax, az] = line[Math.max(0, i - 1)] ?? [x, z];
    const [bx, bz] = line[Math.min(line.length - 1, i + 1)] ?? [x, z];
    const long = Math.hypot(bx - ax, bz - az) || 1;
    const [sx, sz] = [((bz - az) / long) * (width / 2), (-(bx - ax) / long) * (width / 2)];
    for (const side of [1, -1]) {
      const [px, pz] = [x + sx * side, z + sz * side];
      mesh.positions.push(px, hillHeight(land, px, pz) + 0.1, -pz);
      mesh.normals.push(0, 1, 0);
      mesh.colours.push(...colour);
    }
    if (i > 0) mesh.indices.push(i * 2 - 2, i * 2 - 1, i * 2, i * 2, i * 2 - 1, i * 2 + 1);
  });
  builder.add(mesh, distance, [0, 0]);
}

/** A ring, disc or star lying on level ground: made of exact lines, where the ground itself has only a coarse net. */
export function inlay(
  [x, z]: Spot,
  inner: (angle: number) => number,
  outer: (angle: number) => number,
  pieces: number,
  colour: Colour,
  up: number,
): Mesh {
  const mesh = emptyMesh();
  for (let i = 0; i <= pieces; i++) {
    const angle = (i / pieces) * Math.PI * 2;
    for (const radius of [inner(angle), outer(angle)]) {
      mesh.positions.push(x + Math.sin(angle) * radius, townGround + up, -(z + Math.cos(angle) * radius));
      mesh.normals.push(0, 1, 0);
      mesh.colours.push(...colour);
    }
    if (i === 0) continue;
    const [a, b, c, d] = [i * 2 - 2, i * 2 - 1, i * 2, i * 2 + 1];
    mesh.indices.push(a, d, b, a, c, d);
  }
  return mesh;
}

/** Metres that a camera may be outside the unseen walls, and above the ground: on a flying mount, on a hill. */
const cameraBeyond = 11;
const cameraAbove = 20;

/** A ring of unseen walls, so that nobody walks off the map: their inner faces are enough. */
export function close(builder: MapBuilder, radius: number, pieces = 28, ground = townGround): void {
  builder.keepWithin({ radius: radius + cameraBeyond, low: ground - 4, high: ground + cameraAbove });
  const wall = emptyMesh();
  const away = (radius - 0.3) / Math.cos(Math.PI / pieces);
  for (let i = 0; i < pieces; i++) {
    const angle = ((i + 0.5) / pieces) * Math.PI * 2;
    const [x, z] = [Math.sin(angle) * away, -Math.cos(angle) * away];
    wall.positions.push(x, ground - 4, z, x, ground + 12, z);
    const [a, b] = [i * 2, ((i + 1) % pieces) * 2];
    wall.indices.push(a, b, a + 1, a + 1, b, b + 1);
  }
  builder.block(wall);
}

/** Metres from a path within which grass grows thickest: nobody treads it down there, and everybody sees it. */
const verge = 1.5;

/** Tufts and flowers on free grass: one mesh for the whole map, which nobody bumps into. */
export function meadow(
  builder: MapBuilder,
  count: number,
  radius: number,
  isFree: Shape,
  flowers: readonly Colour[],
  seed = 3,
): void {
  const next = seededRandom(seed);
  const kinds = [undefined, undefined, ...flowers].map((flower, i) => tuft(seed + i, flower));
  const meshes: Mesh[] = [];
  const somewhere = (): Spot => {
    const a = next() * Math.PI * 2;
    const r = Math.sqrt(next()) * radius;
    return [Math.sin(a) * r, Math.cos(a) * r];
  };
  for (let i = 0; i < count; i++) {
    let [x, z] = somewhere();
    // Three of four groups stand beside a path, if there is one.
    for (let tries = 0; i % 4 && tries < 40 && Math.abs(isFree(x, z) - verge / 2) > verge / 2; tries++)
      [x, z] = somewhere();
    const kind = kinds[Math.floor(next() * kinds.length)];
    if (!kind) continue;
    // Flowers keep company: a few of one kind round each place.
    const number = 1 + Math.floor(next() * 4);
    for (let k = 0; k < number; k++) {
      const spot: Spot = [x + (next() - 0.5) * 2.2, z + (next() - 0.5) * 2.2];
      if (isFree(...spot) < 0.35) continue;
      meshes.push(
        place(kind, { at: builder.at(spot), turn: [0, next() * 360, 0], scale: 0.8 + next() * 0.6 }),
      );
    }
  }
  builder.nodes.push({ name: "Grass", ...packed(merge(...meshes)), material: grass });
}

/** Keyframes of somebody who stands and breathes, and now and then looks aside. */
function idleClip(name: string, turn: number, next: Random): GlbClip {
  // Few different beats share their keys in the file.
  const beat = 1.5 + Math.floor(next() * 3) * 0.2;
  const base = turnToQuaternion([0, turn, 0]);
  const look = (degrees: number, nod = 0) =>
    base
      .clone()
      .multiply(new Quaternion().copy(turnToQuaternion([nod, degrees, 0])))
      .toArray();
  const side = next() > 0.5 ? 11 : -11;
  const breath = [1, 1, 1, 1.022, 0.985, 1.022];
  return {
    name: `${name}|idle`,
    extras: { wrapMode: 2 },
    tracks: [
      {
        node: name,
        path: "scale",
        times: [0, 1, 2, 3, 4, 5, 6].map((i) => i * beat),
        values: [...breath, ...breath, ...breath, 1, 1, 1],
      },
      {
        node: name,
        path: "rotation",
        times: [0, 2.2, 2.5, 3.6, 4, 4.6, 4.8, 5, 6].map((i) => i * beat),
        values: [
          look(0),
          look(0),
          look(side),
          look(side),
          look(0),
          look(0),
          look(0, 7),
          look(0),
          look(0),
        ].flat(),
      },
    ],
  };
}

/**
 * Sets up everybody and everything of the town table. Animals look at `middle`; what is no animal
 * must have a thing of its own, which may stand a little behind its spot.
 */
export async function settle(
  builder: MapBuilder,
  { places }: TownPlan,
  middle: Spot,
  things: Readonly<Record<string, Thing | null>>,
): Promise<void> {
  const next = seededRandom(places.length * 31);
  for (const { name, at, looks } of places) {
    const turn = towards(at, middle);
    const own = things[name];
    if (own === null) continue;
    if (own) {
      builder.stand(own, at, { turn });
      continue;
    }
    await standPerson(builder, name, name, at, looks ?? middle, next);
  }
}

/** A node of that name with the looks of a figure, turned to what is `seen`. */
export async function standPerson(
  builder: MapBuilder,
  name: string,
  figure: string,
  at: Spot,
  seen: Spot,
  next = seededRandom(1),
): Promise<void> {
  const turn = towards(at, seen);
  const { mesh, material, tall } = await makeFigure(figure);
  // The figure breathes and turns; the post that one bumps into stands still.
  builder.nodes.push({
    name,
    at: builder.at(at),
    turn: [0, turn, 0],
    extras: { defaultClip: "idle" },
    children: [livingBody(name, mesh, material)],
  });
  builder.block(place(post(0.35, tall), { at: builder.at(at), turn: [0, turn, 0] }));
  builder.clips.push(idleClip(name, turn, next));
}

export interface Home extends HouseOptions {
  readonly at: Spot;
  readonly looks: Spot;
}

/** The ground under a house, and some metres round it. */
export const footOf = ({ at, wide, deep, looks }: Home, round = 0): Shape =>
  rectangle(at[0], at[1], wide + round * 2, deep + round * 2, -towards(at, looks), round);

/** Lists of x, z and height. */
export interface Trees {
  readonly round: readonly Vec3[];
  readonly pine: readonly Vec3[];
  /** The pines' colour. */
  readonly needles?: Colour;
  /** Leaves of another colour, and what hangs among them. */
  readonly bright?: readonly (readonly [leaves: Colour, spots: readonly Vec3[], fruit?: Colour])[];
}

const allTrees = ({ round, pine, bright = [] }: Trees): readonly Vec3[] => [
  ...round,
  ...pine,
  ...bright.flatMap(([, list]) => list),
];

/** The soft shade on the ground beside houses and under trees. */
export const shadesOf = (homes: readonly Home[], trees: Trees): Shape[] => [
  ...homes.map((home) => footOf(home, 0.8)),
  ...allTrees(trees).map(([x, z, tall]) => circle(x - 0.6, z + 0.5, tall * 0.33)),
];

/** Sets the trees; those beyond `near` metres from the middle are drawn with fewer triangles. */
export function plant(builder: MapBuilder, trees: Trees, near: number): void {
  const set = (list: readonly Vec3[], make: (seed: number, tall: number, fine: boolean) => Thing) => {
    for (const [x, z, tall] of list) {
      builder.stand(make(Math.round(x * 7 + z * 13), tall, Math.hypot(x, z) < near), [x, z], { up: -0.1 });
    }
  };
  set(trees.round, (seed, tall, fine) => roundTree(seed, tall, undefined, fine));
  set(trees.pine, (seed, tall) => pine(seed, tall, trees.needles));
  for (const [colour, list, fruit] of trees.bright ?? [])
    set(list, (seed, tall, fine) => roundTree(seed, tall, colour, fine, fruit));
}

export const spotOf = ({ places }: TownPlan, name: string): Spot =>
  places.find((one) => one.name === name)?.at ?? [0, 0];

/** An arrow that follows the wind, high up where everybody sees it. */
export function weathervane(builder: MapBuilder, spot: Spot, up: number): void {
  const iron = mix(palette.Ink, palette.Honey, 0.2);
  const mesh = merge(
    box({ size: [0.06, 0.9, 0.06], colour: iron, bevel: 0 }),
    place(
      slab({
        outline: pairs(
          "-0.9 0, 0.5 0, 0.5 -0.14, 0.95 0.06, 0.5 0.26, 0.5 0.12, -0.9 0.12, -1.1 0.3, -1 0.06, -1.1 -0.18",
        ),
        depth: 0.05,
        colour: palette.Brick,
      }),
      { at: [0, 0.6, 0] },
    ),
  );
  const name = `Vane${Math.abs(Math.round(spot[0] * 10 + spot[1]))}`;
  const turns = [0, 40, 25, 70, 30, -15, 10, -30, 0];
  builder.nodes.push({
    name,
    at: builder.at(spot, up),
    mesh,
    extras: { defaultClip: "turn" },
    children: [noCollision(name)],
  });
  builder.loop(name, "turn", {
    path: "rotation",
    times: turns.map((_, i) => i * 2.7),
    values: turns.flatMap((degrees) => turnToQuaternion([0, degrees, 0]).toArray()),
  });
}

/** The way out lies behind the gate: it stands a little further than the exit and looks at the town. */
export const gateSpot = ({ at }: Exit, beyond = 3): Spot => {
  const away = Math.hypot(...at);
  return [at[0] * (1 + beyond / away), at[1] * (1 + beyond / away)];
};
