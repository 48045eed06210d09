// A monster's stats that players have lowered for a while.
import { StatKeys, type Stats } from "../../game/rules/characters/characters";
import type { MonsterRecord } from "../bodies";

type Lowered = Pick<MonsterRecord, "fx" | "stats">;

/** Drops the stat-downs that are over, and works the stats out from those that are left. */
export function rebuildStats({ fx, stats }: Lowered, now: number): void {
  const { downs, base8 } = fx;
  if (!downs || !base8) return;
  for (const [key, { until }] of downs) if (until <= now) downs.delete(key);
  for (const key of StatKeys) {
    let value = base8[key];
    if (value === undefined) continue;
    for (const { by } of downs.values()) value -= by[key] ?? 0;
    stats[key] = Math.max(0, value);
  }
  if (downs.size > 0) return;
  fx.downs = undefined;
  fx.base8 = undefined;
}

/** Replaces an earlier one of the same key. */
export function lowerStats(
  monster: Lowered,
  key: string,
  by: Partial<Stats>,
  until: number,
  now: number,
): void {
  const { fx, stats } = monster;
  if (!fx.downs) {
    fx.downs = new Map();
    fx.base8 = Object.fromEntries(
      StatKeys.filter((stat) => stats[stat] !== undefined).map((stat) => [stat, stats[stat]]),
    );
  }
  fx.downs.set(key, { by, until });
  rebuildStats(monster, now);
}

export function hasExpiredDown({ fx }: Lowered, now: number): boolean {
  if (fx.downs) for (const { until } of fx.downs.values()) if (until <= now) return true;
  return false;
}
