// The running stage as shapes, rays and missiles see it.
import type { Arena } from "../../../combat/arena/arena";
import type { MonsterRecord } from "../../../combat/bodies";
import { playerHeight, playerRadius } from "../../../combat/space/shapes";
import type { ApiNeeds } from "./parts";

const nobody: ReadonlyMap<number, MonsterRecord> = new Map();

export const missionArena = (
  parts: ApiNeeds<"player" | "stages" | "effects" | "phase" | "monsters" | "mates" | "sides">,
): Arena => ({
  hero: parts.player,
  effects: parts.effects,
  get nav() {
    return parts.stages.current.nav;
  },
  get stage() {
    return parts.stages.current.life;
  },
  get finished() {
    return parts.phase.ended;
  },
  get monsters() {
    return parts.monsters?.byActor ?? nobody;
  },
  get mates() {
    return parts.mates.byActor;
  },
  isAlly: (mate) => parts.sides.isAlly(mate),
  isFoe: (mate) => !mate.ko && !mate.benched && parts.sides.isFoe(mate),
  radiusOf: (monster) => parts.monsters?.bodyRadius(monster) ?? playerRadius,
  heightOf: (monster) => parts.monsters?.bodyHeight(monster) ?? playerHeight,
  monstersIn: ({ start, yaw, near, far, length, height }) =>
    parts.monsters?.rect(start, yaw, near, far, length, height) ?? [],
  monstersAround: (point, range) => parts.monsters?.around(point, range) ?? [],
});
