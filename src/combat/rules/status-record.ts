// The record in which a status travels: its name, level and time, and what it does while it lasts.
import type { Stats } from "../../game/rules/characters/characters";
import type { Formula } from "./formula-evaluator";
import { statusModifiers } from "./status-table";

export interface Regeneration {
  hp?: number;
  mp?: number;
  sp?: number;
  /** Per cent of the maximum HP. */
  hpPct?: number;
  /** Seconds from one time to the next. */
  every: number;
  /** Seconds to the first time, when that is not the same. */
  first?: number;
  /** What plays at the body each time: the effect set and the name in it. */
  fx?: readonly [set: string, name: string];
}

/** One row of the damage over time that the skill data gives for a status. */
export interface TickRow {
  /** The level that the row is for; absent for all others. */
  lv?: number;
  /** Seconds from tick to tick. */
  every?: number;
  /** By how many half seconds the ticks are shifted. */
  k?: number;
  dmg?: Formula;
  /** The body's defence lessens the damage. */
  def?: unknown;
  add?: unknown;
}

/** What a status changes on a body. Whatever is absent changes nothing. */
export interface StatusModifiers {
  stats?: Partial<Stats>;
  /** Per cent of outgoing damage, of reach, of knock-back and of speed, added to 100. */
  dmg?: number;
  range?: number;
  force?: number;
  speed?: number;
  /** Added to the run speed. */
  run?: number;
  weight?: number;
  regen?: Regeneration;
  /** All damage is blocked; all hits miss. */
  block?: boolean;
  evade?: boolean;
  /** Monsters do not see the body. */
  hide?: boolean;
  halve?: boolean;
  /** Per cent taken off incoming damage, and a number taken off each hit. */
  reduce?: number;
  flat?: number;
  /** Incoming damage is multiplied by 1 and the sum of these. */
  hitMul?: number;
  /** Hits heal instead, by half of the damage for each point. */
  reverseHeal?: number;
  /** HP with which the body comes back once. */
  autoLife?: number;
  noAttack?: boolean;
  /** Told to the player when the status comes. */
  say?: string;
}

/** What only some givers set: bad statuses and items. */
export interface StatusHandicaps {
  /** A cleanse takes the status off. */
  bad?: boolean;
  noMove?: boolean;
  /** Neither attacks nor skills. */
  noAct?: boolean;
  /** Slowed to a crawl. */
  root?: boolean;
  /** The knock-out gauge stays as it is. */
  noKo?: boolean;
  /** No HP, MP or SP comes back in any way. */
  noRegen?: boolean;
  /** True: controls work the wrong way round. A number: so much damage heals instead. */
  reverse?: boolean | number;
  /** The run speed at most and at least, and what is taken off it. */
  speedCap?: number;
  speedFloor?: number;
  runLess?: number;
  /** The maximum HP is at least this. */
  maxHp?: number;
  /** Per cent of attacks that miss and of skills that fail. */
  miss?: number;
  skillFail?: number;
  /** What each normal attack costs the attacker, as a level. */
  corruption?: number;
  /** The side that the player fights for. */
  side?: number;
  /** Somebody else's hands steer the player; the player is a dead body raised to serve. */
  hands?: boolean;
  servant?: boolean;
  /** A shell that takes this much damage; with breakAll the hit that breaks it does no more. */
  absorb?: number;
  breakAll?: boolean;
  onBreak?: () => void;
  /** A hit of at least this much ends the sleep. */
  wakeAt?: number;
  dot?: { ticks: readonly TickRow[]; value: number };
  /** Ticks only while the player runs; ticks once more at the end. */
  whileRunning?: boolean;
  burstAtEnd?: boolean;
  /** The hit points that come back when a coma ends. */
  hpBefore?: number;
  onStart?: () => void;
  onEnd?: () => void;
}

/** What only skills, pets and summons give. */
interface StatusBoons {
  /** Per cent by which stats change, after all additions. */
  pct?: Partial<Stats>;
  /** Normal attacks strike as effect damage. */
  effectDmg?: boolean;
  noForce?: boolean;
  /** The race's quick skills have no cooldown. */
  rapid?: boolean;
  immune?: boolean;
  /** Damage added to the next attacks. */
  extraHit?: { count: number; dmg: number };
  /** For the next skill: no cooldown, how often it is cast, magic added to its damage. With once, for that one alone. */
  instant?: boolean;
  casts?: number;
  focus?: boolean;
  once?: boolean;
  breakOnAttack?: boolean;
  breakOnMove?: boolean;
  /** Hits from at most, or from more than, so many metres are blocked. */
  blockWithin?: number;
  blockBeyond?: number;
  /** Per cent of hits that go elsewhere. */
  redirect?: number;
  /** The number of the summon that takes the body's hits. */
  buitenOf?: number;
  /** Damage that a striking monster takes. */
  reflect?: number;
  /** Takes half of each hit until it is spent, and bursts with what is left. */
  bubble?: number;
}

export interface StatusRecord extends StatusModifiers, StatusHandicaps, StatusBoons {
  name: string;
  /** 1 when absent. */
  lv?: number;
  /** Seconds from the moment it is taken. */
  time?: number;
  /** Whatever the giver attaches: points of a stat, the size of a shield, damage. */
  value?: number;
}

/** Makes the status that skills, support and items give. */
export const makeStatus = (name: string, lv = 1, time = 1, value = 0): StatusRecord => ({
  name,
  lv,
  time,
  value,
  ...statusModifiers.get(name)?.(lv, value, time),
});
