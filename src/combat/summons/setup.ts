// The stats, script fields and entrance with which each class of summons with a brain begins.
import type { Random } from "../../core/random";
import { numberOr } from "../../core/read";
import { eachStat, StatKeys, type Stats } from "../../game/rules/characters/characters";
import type { MonsterStats } from "../monsters/record";
import { passives as mole } from "../races/mole/passives";
import { passives as monkey } from "../races/monkey/passives";
import { talentScaled } from "../rules/formulas";
import { passiveTier } from "../support/helpers";

// biome-ignore format: one tier a line
const summonStatTable = [
  // hp   atk  def  agi  vit  mag  cha  tal  lck
  [  90,  16,  12,  28,   9,  12,  12,  24,   8],
  [ 180,  26,  22,  40,  18,  32,  24,  44,  16],
  [ 270,  36,  32,  52,  27,  52,  36,  64,  24],
  [ 360,  46,  42,  64,  36,  72,  48,  84,  32],
  [ 720,  92,  82, 128,  72, 144,  96, 168,  62],
  [1440, 184, 164, 256, 144, 288, 192, 336, 124],
] as const;
const summonFollowDistances = [2.5, 3, 3.5, 4, 4, 4] as const;

/** Per cent, by the phoenix's level. */
export const phoenixRebirthChance = (level: number): number => 6 + 6 * Math.min(4, level);

interface Entrance {
  /** For so long the summon does nothing else. */
  readonly secs: number;
  readonly clip?: string;
  readonly ring?: string;
  readonly ringScale?: number;
  /** A blow on all foes in a radius and height, with its push upward. */
  readonly blow?: Readonly<Record<"r" | "h" | "dmg" | "ko", number>> & { readonly up?: number };
  /** An effect at the owner. */
  readonly soul?: string | false;
  readonly shake?: number;
}

export interface SummonSetup {
  readonly stats: MonsterStats;
  hp: number;
  maxHp: number;
  lv: number;
  /** For its script. */
  readonly fields: Record<string, unknown>;
  readonly skills: Set<number>;
  entrance: Entrance | null;
  /** It dies with its owner. */
  bound: boolean;
}

export interface Summoner {
  readonly base: Readonly<Stats>;
  has(id: number): boolean;
  /** Of the skill that called it. */
  readonly level: number;
  readonly ownerLv: number;
  readonly random?: Random;
}

type Prefab = Readonly<Record<string, unknown>>;
type ClassSetup = (setup: SummonSetup, prefab: Prefab, owner: Summoner) => void;

function setHp(setup: SummonSetup, hp: number): void {
  setup.hp = hp;
  setup.maxHp = hp;
}

const hpByVitality = (setup: SummonSetup): void => setHp(setup, Math.floor(10 * (setup.stats.vit ?? 0)));

/** The model says which tier it is. */
function takeTier(setup: SummonSetup, type: unknown, highest: number): number {
  const tier = Math.max(0, Math.min(highest, Math.trunc(numberOr(type))));
  setup.lv = tier + 1;
  setup.fields["followDistance"] = summonFollowDistances[tier];
  return tier;
}

function shareStats({ stats, lv }: SummonSetup, { base }: Summoner): void {
  for (const key of StatKeys) stats[key] = (stats[key] ?? 0) + Math.floor(0.1 * lv * base[key]);
}

const phoenix: ClassSetup = (setup, prefab, owner) => {
  const { stats, fields } = setup;
  const { has } = owner;
  const tier = takeTier(setup, prefab["PhoenixType"], 5);
  const row = summonStatTable[tier];
  const { lv } = setup;
  setHp(setup, row[0]);
  Object.assign(
    stats,
    eachStat((_, i) => row[i + 1]),
  );
  if (has(monkey.fireSoul)) {
    shareStats(setup, owner);
    hpByVitality(setup);
  }
  fields["mRapidFireLv"] = passiveTier(owner, monkey.rapidFire);
  fields["mIntenseFireLv"] = passiveTier(owner, monkey.intenseFire);
  fields["shotScale"] = Math.min(2, 0.5 * lv);
  if (has(monkey.phoenixLore) && owner.level === 4) setup.skills.add(monkey.phoenixLore);
  const dmg = Math.max(1, Math.floor(talentScaled(15 * lv, stats.tal ?? 0, stats.lck, owner.random)));
  setup.entrance = {
    secs: 1,
    ring: "@summon_ring",
    ringScale: 0.5 * lv,
    blow: { r: 3 + 0.5 * lv, h: 3, dmg, ko: 1 },
    soul: has(monkey.fireSoul) && "fireSoul_ring",
  };
};

const gadina: ClassSetup = (setup, prefab, owner) => {
  const { stats, fields } = setup;
  const { has } = owner;
  const tier = takeTier(setup, prefab["GadinaType"], 3);
  const { lv } = setup;
  const shield = passiveTier(owner, monkey.stoneShield);
  fields["mSwordLv"] = passiveTier(owner, monkey.stoneSword);
  fields["mShieldLv"] = shield;
  if (shield > 0) stats.vit = (stats.vit ?? 0) + Math.floor((0.1 * shield + 0.1) * owner.base.vit);
  if (has(monkey.earthSoul)) shareStats(setup, owner);
  hpByVitality(setup);
  if (has(monkey.gadinaLore) && owner.level === 4) setup.skills.add(monkey.gadinaLore);
  setup.entrance = {
    secs: [1, 1, 1.2, 1.5][tier],
    ring: "@summonEffect",
    blow: { r: 4 * lv + 8, h: 2, dmg: 5 * lv, ko: 5 * lv, up: 0.2 },
    soul: has(monkey.earthSoul) && "earthSoul_ring",
  };
};

const ja: ClassSetup = (setup, prefab) => {
  takeTier(setup, prefab["JaType"], 3);
  setup.hp = 100 * setup.lv;
  setup.fields["mSummonLv"] = setup.lv;
  setup.entrance = { secs: 1, ring: "@summon_ring", ringScale: 0.5 * setup.lv };
};

const barrelBot: ClassSetup = (setup, _, owner) => {
  const { stats } = setup;
  const { has, level } = owner;
  setup.lv = level;
  setup.bound = false;
  if (has(mole.twinBots)) {
    for (const key of StatKeys) stats[key] = Math.trunc((stats[key] ?? 0) + 0.5 * owner.ownerLv);
    hpByVitality(setup);
  }
  const plating = passiveTier(owner, mole.heavyHull);
  if (plating > 0) setHp(setup, Math.ceil(setup.maxHp * (1 + 0.5 * plating)));
  Object.assign(setup.fields, {
    isCreate: 1,
    mCreator: "@summoner",
    mCreatorChar: "@summonerChar",
    BarrelBotLv: level,
    PunchLv: passiveTier(owner, mole.botPunch),
    HammerLv: passiveTier(owner, mole.botHammer),
    ChopperLv: passiveTier(owner, mole.botChopper),
    MissileLv: passiveTier(owner, mole.botMissile),
    DrillLv: Number(has(mole.heavyArms)),
    CannonLv: Number(has(mole.fullArsenal)),
  });
  setup.entrance = { secs: 0.8, clip: "getUp" };
};

const lightBeast: ClassSetup = (setup) => {
  setup.bound = false;
  Object.assign(setup.fields, { isSummon: 1, mSummoner: null });
};

const gaos: ClassSetup = (setup, _, { has }) => {
  setHp(setup, 24_000);
  setup.entrance = {
    secs: 1.5,
    ring: "@summon_ring",
    shake: 3,
    soul: has(monkey.fireSoul) && "volcanicSoul_ring",
  };
};

export const brainSummons: ReadonlyMap<string, ClassSetup> = new Map([
  ["Phoenix", phoenix],
  ["Gadina", gadina],
  ["Gaos", gaos],
  ["Ja", ja],
  ["BarrelBot", barrelBot],
  ["LightPanther", lightBeast],
  ["LightLeopard", lightBeast],
  ["LightGolem", lightBeast],
]);

/** `prefab` holds the fields of the summon's model. */
export function setupSummon(
  cls: string,
  prefab: Prefab,
  { mko: _, ...given }: MonsterStats,
  owner: Summoner,
): SummonSetup {
  const stats = { runSpeed: 5, ...given };
  const setup: SummonSetup = {
    stats,
    hp: stats.mhp,
    maxHp: stats.mhp,
    lv: 1,
    fields: { followDistance: 0 },
    skills: new Set(),
    entrance: null,
    bound: true,
  };
  brainSummons.get(cls)?.(setup, prefab, owner);
  stats.tal ??= stats.mag;
  stats.cha ??= stats.mag;
  return setup;
}
