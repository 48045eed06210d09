// Whom the bat's spells fall on, how a status is put on them, and the tickers that make it hurt.
import type { Vector3 } from "three";
import { StatKeys } from "../../../game/rules/characters/characters";
import { yawOf } from "../../../world/space";
import { isMonster, type MonsterRecord } from "../../bodies";
import type { MonsterStatusPayload } from "../../buffs/payloads";
import type { CastContext, Foe, HeroApi, MaybeFoe, Placed } from "../../hero-api";
import type { OwnSummon } from "../../summons/types";
import { isStanding, luckRoll, raceMemory } from "../common";
import { passives } from "./passives";

interface BatMemory {
  /** Where his target stood when the last cast bar began. */
  castAt: Vector3 | null;
  /** By monster and status: the token of the watch that is in force. */
  readonly batTicks: Map<string, object>;
  /** When he looks next for those who fear him. */
  batChiro: number;
}

export const memoryOf = raceMemory<BatMemory>("bat", () => ({
  castAt: null,
  batTicks: new Map(),
  batChiro: 0,
}));

export const liveCopies = (hero: HeroApi): OwnSummon[] =>
  hero.illusions().filter(({ downUntil = 0 }) => downUntil <= hero.now());

export const yawToward = ({ pos: from }: Placed, { pos: to }: Placed): number =>
  yawOf(to.x - from.x, to.z - from.z);

export function rollMassCast(c: CastContext): void {
  if (!c.has(passives.massCast) || c.mine("massCast") > 0 || !luckRoll(c, 12)) return;
  void c.fxAt("massCast", c.pos(), "f");
  c.buffSelf({ status: "massCast", lv: 1, time: 3 });
}

export interface Choice {
  /** Whether a mass cast spreads it. */
  readonly mass?: boolean;
  readonly cap?: number;
  /** Who can be a victim; those who stand, when absent. */
  readonly accepts?: (foe: MaybeFoe) => foe is Foe;
}

/** Nobody when the target is unfit. */
export function batVictims(
  c: CastContext,
  { mass = true, cap = 6, accepts = isStanding }: Choice = {},
): Foe[] {
  const { target } = c;
  if (!accepts(target)) return [];
  return mass && c.mine("massCast") > 0 ? c.area(18, 12, target.pos).filter(accepts).slice(0, cap) : [target];
}

// Statuses ------------------------------------------------------------------------------------------------

interface Consequence {
  readonly hate?: (lv: number) => number;
  readonly mark?: (lv: number, team: number) => MonsterStatusPayload;
}

const allStats = (by: number) => Object.fromEntries(StatKeys.map((key) => [key, by]));

/** What a status does to a monster at once. */
// biome-ignore format: one status a line
const consequences = {
  phantomBane:    { hate: (lv) => 4 * lv },
  corruption:     { hate: (lv) => 5 * lv },
  curse:          { hate: (lv) => 10 * lv, mark: (lv) => ({ down: { key: "curse", ...allStats(3 * lv + 3) } }) },
  blind:          { hate: (lv) => 5 * lv,  mark: (lv) => ({ blind: lv }) },
  confuse:        { hate: (lv) => 5 * lv },
  doom:           { hate: () => 300 },
  shame:          { mark: (lv) => ({ down: { key: "shame", cha: 10 * lv } }) },
  amplifyDamage:  { mark: (lv) => ({ amp: lv }) },
  dissolute:      { mark: (lv) => ({ dissolve: lv + 2 }) },
  charm:          { mark: (lv, team) => ({ charm: { team, lv } }) },
  nightmare:      {},
  chiroptophobia: {},
} satisfies Record<string, Consequence>;

export type BatStatus = keyof typeof consequences;

/** False when the victim refuses it. */
export function putBatStatus(hero: HeroApi, victim: Foe, name: BatStatus, lv: number, time: number): boolean {
  if (!hero.status(victim, name, lv, time, name === "charm" ? hero.team : 0)) return false;
  if (!isMonster(victim)) return true;
  const { hate, mark }: Consequence = consequences[name];
  if (hate) hero.addHate(victim, hate(lv));
  if (mark) hero.markFoes([victim], { ...mark(lv, hero.team), time });
  return true;
}

// Tickers -------------------------------------------------------------------------------------------------

/** Takes over from an older watch. Gives the test whether this one is still in force, on a monster that is still there. */
export function claimWatch(hero: HeroApi, monster: MonsterRecord, name: BatStatus): () => boolean {
  const { batTicks } = memoryOf(hero);
  const key = `${monster.nr}:${name}`;
  const token = {};
  batTicks.set(key, token);
  return () => batTicks.get(key) === token && !monster.dead && hero.there(monster);
}

/** Calls `frame` with the status's level for as long as the status lasts, or until it gives false. */
export function watchStatus(
  hero: HeroApi,
  monster: MonsterRecord,
  name: BatStatus,
  frame: (lv: number) => unknown,
): void {
  const holds = claimWatch(hero, monster, name);
  hero.every(() => {
    const lv = holds() ? hero.statusLv(monster, name) : 0;
    return lv > 0 && frame(lv);
  });
}

/** Ticks fall a period apart, on the grid that goes through the time `at`. Players tick their statuses themselves. */
export function startStatusTicker(
  hero: HeroApi,
  victim: Foe,
  name: BatStatus,
  { every, at }: { readonly every: number; readonly at: number },
  tick: (lv: number) => unknown,
): void {
  if (!isMonster(victim)) return;
  let next = at + every * (Math.floor((hero.now() - at) / every + 1e-9) + 1);
  watchStatus(hero, victim, name, (lv) => {
    if (hero.now() < next) return true;
    next += every;
    return tick(lv);
  });
}
