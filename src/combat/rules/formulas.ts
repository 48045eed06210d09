// The numbers of a fight: damage, chances, and how luck, talent, charm and agility change them.
import { clamp, roundDown, roundUp } from "../../core/numbers";
import { type Random, random, randomBetween } from "../../core/random";
import { ownValue } from "../../core/read";
import type { Stats } from "../../game/rules/characters/characters";
import type { SkillTable } from "../../game/rules/static-data";

/** How far a stat counts. */
const clampStat = (value: number): number => clamp(value, 1, 512);

/** What luck adds to another stat, anew for each use. */
export const luckBonus = (luck = 0, source: Random = random): number =>
  randomBetween(0, Math.ceil(0.2 * luck), source);

/** A roll that succeeds in that many of a hundred cases. */
export const rollPercent = (chance: number, source: Random = random): boolean =>
  Math.floor(source() * 100) < chance;

// Damage --------------------------------------------------------------------------------------------------

export const baseDamage = (atk: number, luck: number, multiplier = 1, source: Random = random): number =>
  roundUp(clamp(multiplier, 0, 5) * atk + luckBonus(luck, source));

/** A blend of two cuts: a flat one by half the defence, and a share that grows with it. */
export function reduceByDefence(damage: number, def: number, luck: number, source: Random = random): number {
  const guard = clampStat(def + luckBonus(luck, source));
  const flat = Math.max(1, Math.trunc(damage - 0.5 * guard));
  const share = Math.max(1, roundDown(damage * (1 - guard / (guard + 64))));
  return roundUp(0.35 * flat + 0.65 * share);
}

export function hitDamage(
  atk: number,
  attacker: Partial<Stats>,
  target: Partial<Stats>,
  source: Random = random,
): number {
  const damage = baseDamage(Math.max(1, roundDown(atk)), attacker.lck ?? 0, 1, source);
  return reduceByDefence(damage, target.def ?? 0, target.lck ?? 0, source);
}

// Chances, amounts and times ------------------------------------------------------------------------------

/** Luck raises a chance in per cent, the less the higher it is; 0 stays 0 and 100 stays 100. */
export function luckAdjustedChance(chance: number, luck: number): number {
  if (chance <= 0) return 0;
  const raised = chance * (1 + 0.01 * clampStat(luck));
  return roundDown((100 * raised) / (raised - chance + 100));
}

function scaled(value: number, perPoint: number, stat: number, luck: number, source: Random): number {
  if (value <= 0) return Math.ceil(value);
  return roundDown(value * (1 + perPoint * clampStat(stat + luckBonus(luck, source))));
}

export const talentScaled = (value: number, tal: number, luck: number, source: Random = random): number =>
  scaled(value, 0.02, tal, luck, source);

export const charmScaled = (value: number, cha: number, luck: number, source: Random = random): number =>
  scaled(value, 0.015, cha, luck, source);

/** Shortens a wait. Heavy curses push agility far below 0: where the formula would break, it stops. */
export function agilityScaledTime(time: number, agi: number, luck: number, source: Random = random): number {
  const speed = Math.max(agi + luckBonus(luck, source), -127);
  return time * (1 - speed / (speed + 128));
}

/** How long a status lasts that one side puts on the other. */
export function charmScaledTime(time: number, cha: number, other: number): number {
  const lead = cha - other;
  return roundDown(time * (1 + (lead > 0 ? 0.01 * lead : lead / (Math.abs(lead) + 64))));
}

// Normal attacks and skills -------------------------------------------------------------------------------

/** What each step of the normal attack deals, of the whole damage. */
const comboFactors: Readonly<Record<string, readonly number[]>> = {
  bsn: [0.5, 0.5, 0.6, 0.5, 0.4],
  cat: [0.5, 0.5, 0.4, 0.6],
  pnd: [0.3, 0.3, 0.25, 0.65, 1.25],
  whl: [0.5, 0.35, 0.6],
  wlf: [0.5, 0.5, 0.5, 0.6, 0.5],
  rab: [0.5],
  pgn: [0.5, 0.5, 0.5],
};

/** The factor of a step, from 0. A chain that goes on starts over. */
export function comboFactor(race: string, step: number): number {
  const factors = ownValue(comboFactors, race) ?? [];
  return factors[step % factors.length] ?? 0.5;
}

const withoutDigits = (code: string): string => code.replace(/\d+$/, "");

/** The skill that chains into this one, or null. Following it leads to the first skill of a chain. */
export function comboPredecessor(skills: SkillTable, id: number, samePrefix = true): number | null {
  const skill = ownValue(skills, id);
  if (!skill) return null;
  const before = ownValue(skills, id - 1);
  if (
    before &&
    before.anim === skill.anim &&
    (!samePrefix || withoutDigits(before.code) === withoutDigits(skill.code))
  )
    return id - 1;
  const last = skill.code.slice(-1);
  const lower = /\d/.test(last) ? `${skill.code.slice(0, -1)}${Number(last) - 1}` : null;
  return lower !== null && ownValue(skills, id - 2)?.code === lower ? id - 2 : null;
}

/** How often each passive skill is learnt, by its name in lower case. */
export type PassiveCounts = ReadonlyMap<string, number>;

export function passiveCounts(
  ids: Iterable<number>,
  skills: SkillTable,
  { race, level = 1 }: { race: string; level?: number },
): PassiveCounts {
  const counts = new Map<string, number>();
  const count = (name: string): number => counts.get(name) ?? 0;
  for (const id of ids) {
    const name = ownValue(skills, id)?.anim?.toLowerCase();
    if (name) counts.set(name, count(name) + 1);
  }
  if (race === "wlf") {
    if (count("feralinstinct") > 0) counts.set("feralinstinct", count("feralinstinct") + count("wildheart"));
    if (count("lawbringer") > 0) counts.set("lawbringer", level);
  }
  return counts;
}

/** How often a passive is learnt. Data writes its name in any case, and one of them short. */
export function passiveCount(counts: PassiveCounts | undefined, name: string): number {
  const key = name.toLowerCase();
  return counts?.get(key === "brute" ? "brutestrength" : key) ?? 0;
}

// Gear that strikes hard ----------------------------------------------------------------------------------

/** Item codes of the worn pieces. */
export interface WornGear {
  weapon?: string | null;
  armor?: string | null;
  accessory?: string | null;
  trinket?: string | null;
}

/** What a piece of each series adds to the chance, in per cent. */
const critSeries = [
  { number: 43, weapon: 5, armor: 4, accessory: 3 },
  { number: 44, weapon: 5, armor: 4, accessory: 3 },
  { number: 58, weapon: 7, armor: 6, accessory: 5 },
] as const;

/** Certain gear makes a blow land 1.8 times as hard now and then. */
export function gearCritBonus(
  damage: number,
  race: string,
  gear: WornGear,
  luck: number,
  source: Random = random,
): number {
  let chance = 0;
  for (const { number, weapon, armor, accessory } of critSeries) {
    if (gear.weapon === `w_${race}${number}`) chance += weapon;
    if (gear.armor === `a_all${number}`) chance += armor;
    if (gear.accessory === `c_all${number}`) chance += accessory;
  }
  return chance > 0 && rollPercent(luckAdjustedChance(chance, luck), source)
    ? Math.floor(1.8 * damage)
    : damage;
}
