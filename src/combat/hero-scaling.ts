// Amounts, chances and times as the hero's present stats change them.
import { clamp } from "../core/numbers";
import type { Random } from "../core/random";
import { isMonster, type Stats } from "./bodies";
import type { MaybeFoe, ScalingApi } from "./hero-api";
import {
  agilityScaledTime,
  charmScaled,
  charmScaledTime,
  luckAdjustedChance,
  luckBonus,
  rollPercent,
  talentScaled,
} from "./rules/formulas";

/** A player's charm isn't known to the others. */
export const charmOf = (target: MaybeFoe): number => (isMonster(target) ? (target.stats.cha ?? 0) : 0);

export function scalingApi(stats: () => Readonly<Stats>, random: Random): ScalingApi {
  const mag = (time: number): number => {
    const magic = clamp(stats().mag + luckBonus(stats().lck, random), 1, 512);
    return clamp(time - Math.floor(magic / 32), 0.1, 600);
  };
  return {
    tal: (value) => talentScaled(value, stats().tal, stats().lck, random),
    cha: (value) => charmScaled(value, stats().cha, stats().lck, random),
    lck: (chance) => luckAdjustedChance(chance, stats().lck),
    agi: (time) => agilityScaledTime(time, stats().agi, stats().lck, random),
    debuff: (time, target) => charmScaledTime(time, stats().cha, charmOf(target)),
    mag,
    magAdj: mag,
    roll: (pct) => rollPercent(pct, random),
    random,
  };
}
