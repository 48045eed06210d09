// The running stage as shapes, rays and missiles see it.
import type { Arena } from "../../../combat/arena/arena";
import { playerSize } from "../../../combat/arena/body-size";
import { isMonster, type MonsterRecord } from "../../../combat/bodies";
import { sizeOf } from "../../../combat/monsters/sizes";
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
  sizeOf: (body) => (isMonster(body) ? sizeOf(body) : playerSize),
  monstersIn: ({ start, yaw, near, far, length, height }) =>
    parts.monsters?.rect(start, yaw, near, far, length, height) ?? [],
  monstersAround: (point, range) => parts.monsters?.around(point, range) ?? [],
});
