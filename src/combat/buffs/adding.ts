// How a status gets onto the player: whether he takes it, and what it pushes off.

import { pageSeconds } from "../../core/clock";
import { numberOr } from "../../core/read";
import { agilityScaledTime, luckAdjustedChance } from "../rules/formulas";
import {
  type Acceptance,
  acceptStatus,
  type IncomingStatus,
  type StatusBody,
} from "../rules/status-acceptance";
import type { StatusRecord } from "../rules/status-record";
import { negativeStatuses, type StatusName, statusClearSet, statusDispelSet } from "../rules/status-sets";
import type { BuffCore } from "./core";
import { levelOf } from "./list";
import type { BuffRecord } from "./types";

/** A status that comes takes those beside it off. */
// biome-ignore format: one status a line
export const buffExclusions: ReadonlyMap<string, readonly string[]> = new Map<StatusName, readonly StatusName[]>([
  ["holySword",     ["darkEdge"]],
  ["darkEdge",      ["holySword"]],
  ["runicFlame",    ["runicSand"]],
  ["runicSand",     ["runicFlame"]],
  ["holyWolf",      ["darkEdge", "lunarEclipse", "blend", "invisible", "holySword", "holyArmor"]],
  ["reduce",        ["enlarge"]],
  ["enlarge",       ["reduce"]],
  ["titanForm",     ["enrage", "enlarge"]],
  ["perfectShield", ["ironShield", "diamondShield"]],
  ["perfectArmor",  ["ironShield", "diamondShield", "perfectShield"]],
  ["blend",         ["invisible"]],
  ["invisible",     ["blend"]],
  ["repel",         ["reverse"]],
  ["reverse",       ["repel"]],
  ["wing",          ["feather", "float"]],
  ["awake",         ["sleep"]],
  ["awareness",     ["blend", "invisible"]],
]);

function acceptanceView(core: BuffCore): StatusBody {
  return {
    race: core.getRace(),
    lv(name) {
      const status = core.list.find(name);
      return status ? levelOf(status) : 0;
    },
    skills: { has: core.hasSkill },
    command: core.command,
    lckAdjust: (chance) => luckAdjustedChance(chance, core.stats().lck),
    gear: core.worn(),
    dead: core.me.ko,
    timeout: (name) => Math.max(0, (core.timers.get(name) ?? 0) - pageSeconds()),
    setTimeout(name, time, scaled) {
      const { agi, lck } = core.stats();
      core.timers.set(name, pageSeconds() + (scaled ? agilityScaledTime(time, agi, lck, core.random) : time));
    },
    safeGuard: () => core.playFx("safeGuard_hit"),
  };
}

/** The status as the player takes it. When he refuses it: null, and the word for that over his head. */
export function accept(core: BuffCore, status: IncomingStatus): Acceptance | null {
  const answer = acceptStatus(status, acceptanceView(core), core.random);
  if (!("refuse" in answer)) return answer;
  if (answer.refuse) core.showDamage(core.player.pos, answer.refuse);
  return null;
}

/** The holy sword and the holy armour together become one status. */
function withHolyPair({ list }: BuffCore, status: StatusRecord): StatusRecord {
  const { name, lv, time, stats } = status;
  if (name !== "holySword" && name !== "holyArmor") return status;
  const other = list.find(name === "holySword" ? "holyArmor" : "holySword");
  if (!other || list.find("holyWolf")) return status;
  const both = (key: "atk" | "def"): number => (stats?.[key] ?? 0) + (other.stats?.[key] ?? 0);
  return { name: "holyWolf", lv, time, stats: { atk: both("atk"), def: both("def") } };
}

function newBuffRecord(status: StatusRecord, src: number | null, now: number): BuffRecord {
  return {
    ...status,
    src,
    until: now + Math.max(0.1, numberOr(status.time) || 1),
    left: status.absorb ?? 0,
    hits: status.extraHit?.count ?? 0,
    reversed: 0,
    next: now + (status.regen?.first ?? status.regen?.every ?? 1),
    call: null,
    popped: false,
  };
}

/** Puts a status on that the player has accepted. Null when he has a stronger one of the name. */
export function putOn(core: BuffCore, status: StatusRecord, src: number | null): BuffRecord | null {
  const { list } = core;
  const { name } = status;
  const lv = levelOf(status);
  const old = list.find(name);
  if (old && levelOf(old) > lv) return null;

  const now = pageSeconds();
  const isRefresh = old && levelOf(old) === lv && old.src === src;
  const time = isRefresh ? Math.max(Math.floor(old.until - now), numberOr(status.time)) : status.time;
  const record = newBuffRecord({ ...status, time }, src, now);
  const excluded = buffExclusions.get(name);
  list.remove((other) => other.name === name || excluded?.includes(other.name));
  list.append(record);
  if (name === "clear" || name === "cleanse") {
    const reaches = (other: string): boolean =>
      statusClearSet.has(other) || (name === "cleanse" && statusDispelSet.has(other));
    list.remove((other) => negativeStatuses.has(other.name) && levelOf(other) <= lv && reaches(other.name));
  }
  if (status.say) core.gameMessage(status.say);
  list.changed();
  return record;
}

/** The whole way of a good status. The source is null for the player's own doing. */
export function addStatus(core: BuffCore, given: StatusRecord, src: number | null): boolean {
  if (!given.name) return false;
  const status = withHolyPair(core, given);
  const accepted = accept(core, { name: status.name, lv: levelOf(status), time: status.time });
  return accepted !== null && putOn(core, { ...status, time: accepted.time }, src) !== null;
}
