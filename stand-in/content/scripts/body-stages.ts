// The stages that are played in another body, with what lies beside their scripts.
import { swimScript } from "../../../src/game/rules/swim-script";
import type { Vec3 } from "../kit/mesh";
import type { Spot } from "../maps/plan";
import { marches, pathMarkers, pathPoint, racks } from "../missions/deep-plan";
import { over } from "./stage-items";
import type { ScriptedStage } from "./stages";

export const inScene = ([x, y, z]: Vec3): Vec3 => [x, y, -z];

// biome-ignore format: the four corners
export const warpSpots: readonly Spot[] = [[-24, -24], [24, -24], [24, 24], [-24, 24]];

export const bodyStages: Readonly<Record<string, ScriptedStage>> = {
  M801_TinYard1: { script: new URL("./missions/tin-yard.ts", import.meta.url) },
  M963_DeepPatrol1: {
    script: new URL("./missions/deep-patrol.ts", import.meta.url),
    markers: Object.fromEntries(
      Array.from({ length: pathMarkers }, (_, i) => [`Path${i}`, [...inScene(pathPoint(i)), 0, 0, 0, 1]]),
    ),
    items: [
      { kind: "script", name: "Camera", pos: [0, 0, 0], cls: swimScript.gui, camera: true },
      ...marches.map(({ from, speed, type }, i) => ({
        kind: "script",
        name: `March${i + 1}`,
        pos: inScene(pathPoint(from)),
        cls: swimScript.march,
        fields: { mID: i, from, mSpeed: speed, mAnnoniteMarchType: type, mLife: type + 1 },
      })),
      ...racks.map((at, i) => ({
        kind: "script",
        name: `Rack${i + 1}`,
        pos: inScene(at),
        cls: swimScript.pickUp,
      })),
    ],
  },
  M992_TwoGods1: {
    script: new URL("./missions/two-gods.ts", import.meta.url),
    markers: Object.fromEntries(
      warpSpots.map((spot, i) => [`WindWarpPoint${i + 1}`, [...over(spot), 0, 0, 0, 1]]),
    ),
  },
};
