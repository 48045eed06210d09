// Builds the map of a mission's stage from its description: ground in a ring of banks, woods, flowers, start points.
import type { GlbMaterial } from "../kit/glb";
import type { Mesh } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { MapBuilder } from "../maps/builder";
import { type Landscape, makeMiddle, type Patch } from "../maps/landscape";
import { makeGlow } from "../maps/materials";
import { rolling, type Shape, type Spot, smooth } from "../maps/plan";
import { type Layer, laySplat } from "../maps/splat";
import { close, growWoods, inlay, layGround, meadow, plant, shadesOf, type Trees } from "../maps/town";
import { townGround } from "../tables/towns";

export const missionGround = 52;

export interface FieldSpec {
  readonly seed: number;
  /** Where nobody walks on: metres from the middle. */
  readonly edge: number;
  /** Changes the height that the field would have at a spot. */
  readonly relief?: (x: number, z: number, height: number) => number;
  /** The ground is painted in plain colours, or with the tiles of these layers. */
  readonly patches?: readonly Patch[];
  readonly layers?: readonly Layer[];
  readonly base?: Colour;
  /** The far hills, and the woods on them. */
  readonly hills?: Colour;
  /** Under the earth the hills are of this rock, and nothing grows on them. */
  readonly rock?: Colour;
  readonly groundTriangles?: number;
  readonly trees?: Trees;
  readonly flowers?: readonly Colour[];
  readonly tufts?: number;
  /** Groups of trees on the far hills. */
  readonly woods?: number;
  /** Where no flowers grow. */
  readonly bare: Shape;
  /** By place in the party; everybody looks at `middle`. */
  readonly starts: readonly Spot[];
  readonly middle?: Spot;
  /** Two monsters of the mission's roster stand at each. */
  readonly spawns?: readonly Spot[];
  /** Far ground that is neither grass nor hills. */
  readonly beyond?: Patch;
  /** In which everything lies; noon without it. */
  readonly light?: MapBuilder["light"];
  readonly furnish: (builder: MapBuilder, glow: GlbMaterial) => void | Promise<void>;
}

/** The squares of the far hills, to which the fine middle must fit. */
const hillSquare = 14;

function setStart(builder: MapBuilder, n: number, [x, z]: Spot, [toX, toZ]: Spot): void {
  const back = 5.5 / (Math.hypot(x - toX, z - toZ) || 1);
  // In a mission the camera's node has the same name under every start point.
  const camera = { name: "StartCamera1", at: [(x - toX) * back, 2, (toZ - z) * back] } as const;
  builder.nodes.push({ name: `StartPoint${n}`, at: builder.at([x, z]), children: [camera] });
}

export async function makeField(spec: FieldSpec): Promise<MapBuilder> {
  const { seed, edge, relief, trees = { round: [], pine: [] }, middle = [0, 0], woods = 10 } = spec;
  const height = (x: number, z: number): number => {
    const away = Math.hypot(x, z);
    const bank = smooth(edge - 1.5, edge + 8, away) * (2.6 + rolling(x * 2.4, z * 2.4, seed) * 1.1);
    const hills = smooth(edge + 8, edge + 80, away) * (11 + rolling(x, z, seed + 1) * 7);
    return relief?.(x, z, missionGround + bank + hills) ?? missionGround + bank + hills;
  };
  const builder = new MapBuilder(height);
  builder.light = spec.light;
  const near = Math.ceil((edge + 6) / hillSquare) * hillSquare;
  const land: Landscape = {
    near,
    far: Math.max(9 * hillSquare, near + 5 * hillSquare),
    height,
    patches: spec.patches ?? [],
    base: spec.base ?? palette.Leaf,
    hills: spec.rock ?? spec.hills ?? mix(palette.Moss, palette.Pine, 0.25),
    shades: shadesOf([], trees),
    triangles: spec.groundTriangles ?? 960,
    beyond: spec.beyond,
  };
  if (spec.layers) {
    await laySplat(builder, land, spec.layers, makeMiddle({ ...land, shades: [] }));
    growWoods(builder, land, woods, seed);
  } else await layGround(builder, land, spec.rock ? 0 : woods, seed);
  close(builder, edge, 28, missionGround);
  meadow(
    builder,
    spec.tufts ?? 42,
    edge + 2,
    spec.bare,
    spec.flowers ?? [palette.Cream, palette.Honey],
    seed,
  );
  plant(builder, trees, edge - 4);
  for (const [i, spot] of spec.starts.entries()) setStart(builder, i + 1, spot, middle);
  for (const [i, spot] of (spec.spawns ?? []).entries())
    builder.nodes.push({ name: `SpawnPoint${i + 1}`, at: builder.at(spot) });
  await spec.furnish(builder, await makeGlow());
  return builder;
}

/** A ring painted on level ground. One that crosses another needs a height of its own, or both flicker. */
export const floorRing = (at: Spot, inner: number, outer: number, colour: Colour, up = 0.03): Mesh =>
  inlay(
    at,
    () => inner,
    () => outer,
    36,
    colour,
    missionGround - townGround + up,
  );

/** Spots in a ring round the middle, each a little off its place; the first lies to the north. */
export const ring = (count: number, radius: number, play = 0, turn = 0): Spot[] =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((i + turn + Math.sin(i * 12.9) * 0.3 * Math.sign(play)) / count) * Math.PI * 2;
    const away = radius + Math.sin(i * 7.3) * play;
    return [Math.sin(angle) * away, Math.cos(angle) * away];
  });

/** Round trees and pines by turns on the bank round a field. */
export function treesRound(count: number, radius: number): Trees {
  const all = ring(count, radius, 2).map(([x, z], i) => [x, z, 5.6 + (i % 3) * 0.7] as const);
  return { round: all.filter((_, i) => i % 3 !== 1), pine: all.filter((_, i) => i % 3 === 1) };
}
