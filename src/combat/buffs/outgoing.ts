// What the statuses make of the player's own actions and of his stats.
import { clamp } from "../../core/numbers";
import { StatKeys, type Stats } from "../../game/rules/characters/characters";
import type { RunLimits } from "../../world/player/controller";
import { statusSet } from "../rules/status-sets";
import type { StatusList } from "./list";
import type { Outgoing } from "./types";

// biome-ignore format: a list of words
const forceImmuneStatuses = statusSet(
  "noForce", "grab", "needlePrison", "tent", "groundLock", "frost", "snowMan", "elementalBound", "nemesisLarva",
  "cosmicRift", "cosmicFriday",
);
const crawl = 0.15;

/** Writes the limits into the record. False when no status has one. */
function readRunLimits(list: StatusList, limits: RunLimits): boolean {
  const live = list.live();
  let found = false;
  limits.less = 0;
  limits.cap = null;
  limits.floor = null;
  for (let i = 0; i < live.length; i += 1) {
    const { runLess, speedCap, speedFloor } = live[i];
    if (runLess !== undefined) limits.less = Math.max(limits.less, runLess);
    if (speedCap !== undefined) limits.cap = Math.min(limits.cap ?? speedCap, speedCap);
    if (speedFloor !== undefined) limits.floor = Math.max(limits.floor ?? speedFloor, speedFloor);
    found ||= runLess !== undefined || speedCap !== undefined || speedFloor !== undefined;
  }
  return found;
}

export function createOutgoing(list: StatusList, hitByMe: Set<number>): Outgoing {
  const limits: RunLimits = {};
  return {
    mult: () => 1 + list.sum("dmg") / 100,
    rangeMul: () => 1 + list.sum("range") / 100,
    forceMul: () => 1 + list.sum("force") / 100,
    speedMul() {
      if (list.any("noMove")) return 0;
      return list.any("root") ? crawl : clamp(1 + list.sum("speed") / 100, 0.1, 2);
    },
    runAdd: () => list.sum("run"),
    runLimits: () => (readRunLimits(list, limits) ? limits : null),
    miss: () => list.sum("miss"),
    skillFail: () => list.sum("skillFail"),
    flat: () => list.sum("flat"),
    corruption: () => list.largest("corruption"),
    noAttack: () => list.any("noAttack") || list.any("noAct"),
    noAct: () => list.any("noAct"),
    noRegen: () => list.any("noRegen"),
    noKo: () => list.any("noKo"),
    noForce: () => list.live().some(barsForce),
    flatForce: () => list.find("lock") !== null,
    reverse: () => list.any("reverse"),
    effectDmg: () => list.any("effectDmg"),
    rapid: () => list.any("rapid"),
    hidden: () => list.any("hide"),
    extra() {
      const status = list.live().find(({ extraHit, hits }) => extraHit && hits > 0);
      if (!status?.extraHit) return 0;
      status.hits -= 1;
      if (status.hits <= 0) list.end(status);
      list.changed();
      return status.extraHit.dmg;
    },
    consume(key) {
      const status = list.having(key);
      if (status?.once) list.drop((other) => other === status);
      return status;
    },
    attacked: () => void list.endAll("breakOnAttack"),
    noteHit: ({ nr }) => void hitByMe.add(nr),
  };
}

const barsForce = ({ name, noForce }: { name: string; noForce?: boolean }): boolean =>
  noForce === true || forceImmuneStatuses.has(name);

export function addStats(stats: Stats, more: Readonly<Partial<Stats>> | undefined): void {
  if (more) for (let i = 0; i < StatKeys.length; i += 1) stats[StatKeys[i]] += more[StatKeys[i]] ?? 0;
}

/** Writes the base stats with all statuses into `stats`: first what they add, then their percentages, one after another. */
export function composeStats(stats: Stats, base: Readonly<Stats>, list: StatusList): void {
  const live = list.live();
  Object.assign(stats, base);
  for (let i = 0; i < live.length; i += 1) addStats(stats, live[i].stats);
  for (let i = 0; i < live.length; i += 1) {
    const { pct } = live[i];
    if (!pct) continue;
    for (const key of StatKeys) {
      const change = pct[key];
      if (change !== undefined) stats[key] = Math.max(0, Math.round((stats[key] * (100 + change)) / 100));
    }
  }
}
