// Builds a whole town from its description: ground, woods, houses, trees, gates, lamps, people, start points.
import type { GlbMaterial } from "../kit/glb";
import type { Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { type Exit, type TownPlan, towns } from "../tables/towns";
import { MapBuilder, type Thing } from "./builder";
import { house } from "./houses";
import type { Landscape, Patch } from "./landscape";
import { makeGlow } from "./materials";
import { type Shape, type Spot, towards, union } from "./plan";
import { gate, lantern } from "./things";
import {
  close,
  farRoad,
  footOf,
  gateSpot,
  type Home,
  layGround,
  meadow,
  plant,
  settle,
  shadesOf,
  type Trees,
} from "./town";

export interface TownSpec {
  readonly id: number;
  readonly height: (x: number, z: number) => number;
  readonly patches: readonly Patch[];
  /** Ground where no flowers grow, beside houses: usually lanes and squares. */
  readonly paved: Shape;
  readonly accent: Colour;
  readonly base?: Colour;
  readonly hills?: Colour;
  readonly homes?: readonly Home[];
  readonly trees?: Trees;
  readonly lamps?: readonly Spot[];
  /** Roads beyond the gates, for the eye. */
  readonly roads?: readonly (readonly Spot[])[];
  readonly roadColour?: Colour;
  readonly flowers?: readonly Colour[];
  readonly tufts?: number;
  readonly woods?: number;
  readonly triangles?: number;
  readonly shades?: readonly Shape[];
  readonly beyond?: Patch;
  /** Where nobody walks on: metres from the middle. */
  readonly edge?: number;
  /** What people look at. */
  readonly middle?: Spot;
  /** What the town table names but what is no animal; `null` for nodes that are set up by hand. */
  readonly things?: (glow: GlbMaterial) => Readonly<Record<string, Thing | null>>;
  /** What leads out, where it is no wooden gate. */
  readonly way?: (exit: Exit, glow: GlbMaterial) => Thing | null | undefined;
  /** Lays the ground itself when it is no painted one. */
  readonly ground?: (builder: MapBuilder, land: Landscape) => void | Promise<void>;
  readonly furnish: (builder: MapBuilder, glow: GlbMaterial, plan: TownPlan) => void;
}

const planOf = (id: number): TownPlan => {
  const plan = towns[id];
  if (!plan) throw new Error(`There is no town ${id}`);
  return plan;
};

export async function makeTown(spec: TownSpec): Promise<MapBuilder> {
  const { id, height, patches, paved, homes = [], trees = { round: [], pine: [] }, middle = [0, 0] } = spec;
  const plan = planOf(id);
  const builder = new MapBuilder(height);
  const glow = await makeGlow();
  const land: Landscape = {
    near: 56,
    far: 154,
    height,
    patches,
    base: spec.base ?? palette.Leaf,
    hills: spec.hills ?? mix(palette.Moss, palette.Pine, 0.25),
    shades: [...shadesOf(homes, trees), ...(spec.shades ?? [])],
    triangles: spec.triangles ?? 2200,
    beyond: spec.beyond,
  };
  if (spec.ground) await spec.ground(builder, land);
  else await layGround(builder, land, spec.woods ?? 26, id);
  for (const road of spec.roads ?? []) farRoad(builder, land, road, 4.6, spec.roadColour ?? palette.Sand);
  close(builder, spec.edge ?? 57);

  const taken = union(paved, ...homes.map((home) => footOf(home, 0.5)));
  if (spec.flowers)
    meadow(builder, spec.tufts ?? 100, Math.min(50, spec.edge ?? 50), taken, spec.flowers, id);
  for (const home of homes) builder.stand(house(home, glow), home.at, { turn: towards(home.at, home.looks) });
  plant(builder, trees, 30);
  for (const spot of spec.lamps ?? [])
    builder.stand(lantern(glow), spot, { turn: towards(spot, middle) - 90 });
  await settle(builder, plan, middle, spec.things?.(glow) ?? {});
  for (const exit of plan.exits) {
    const spot = gateSpot(exit);
    const way = spec.way?.(exit, glow);
    if (way === null) continue;
    if (way) builder.stand(way, exit.at, { turn: towards(exit.at, middle) });
    else builder.stand(gate(spec.accent, glow, 6), spot, { turn: towards(spot, [0, 0]) });
  }
  spec.furnish(builder, glow, plan);
  for (const [name, [from, to]] of Object.entries(plan.views ?? {})) {
    const [at, seen] = [from, to].map(([x, z, up]) => builder.at([x, z], up));
    const [dx, dy, dz] = at.map((value, i) => seen[i] - value);
    const turn = [Math.atan2(dy, Math.hypot(dx, dz)), Math.atan2(-dx, -dz), 0].map(
      (a) => (a * 180) / Math.PI,
    );
    builder.nodes.push({ name, at, turn: turn as unknown as Vec3 });
  }

  for (const [n, spot] of Object.entries(plan.starts)) {
    if (Number(n) === plan.tableOnly) continue;
    // The camera stands behind whoever arrives, on the side of the gate.
    const away = Math.hypot(...spot) || 1;
    builder.start(Number(n), spot, [spot[0] * (1 + 5.5 / away), spot[1] * (1 + 5.5 / away)]);
  }
  return builder;
}
