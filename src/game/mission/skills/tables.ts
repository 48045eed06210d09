// What is special about single skills when they are used: other clips, shared cooldowns, prices, items.
import { shotDiscountSteps } from "../../../combat/actions/skill-checks";
import { passives as rabbit } from "../../../combat/races/rabbit/passives";
import { clamp } from "../../../core/numbers";

type ByRace<T> = Readonly<Record<string, Readonly<Record<string, T>>>>;

/** By the skill's code without its digits. */
export const specialSkillClips: Readonly<Record<string, string>> = {
  wlf_artBreaker: "artBreaker",
  pnd_rollAround: "rollAround",
  whl_homingShield: "homingShield",
  cat_finishingBlow: "finishingBlow1",
  chm_skinShift: "skinShift",
  pgn_parallelShift: "parallelShift",
};

export const sharedSkillClips: ByRace<string> = {
  rab: {
    immuneShot: "medicalShot",
    boostShot: "medicalShot",
    heatShot: "medicalShot",
    lifeShot: "medicalShot",
  },
  pgn: { doubleCast: "multiCast", tripleCast: "multiCast" },
  mnk: { titanicEarthPulse: "earthPulse" },
  pnd: { tigerToss: "grab" },
};

export const sharedCooldowns: ByRace<readonly string[]> = {
  pgn: { doubleCast: ["tripleCast"], tripleCast: ["doubleCast"] },
};

/** What the war factory builds, in turn. */
export const warFactoryMachines = [
  "sawMachine",
  "bazooka",
  "teslaCoil",
  "rollerMachine",
  "cartBomb",
] as const;

/** The mole's machines that are put together first, and the seconds that this takes at a level. */
export const assembledMachines: Readonly<Record<string, (level: number) => number>> = {
  autoGyroGun: (level) => 1 + level,
  barrelBot: (level) => 3 + level,
  warCapital: () => 24,
};
export const usualAssembleTime = 3;

const names = (list: string): ReadonlySet<string> => new Set(list.split(" "));

/** They don't turn the player to his target. */
// biome-ignore format: a race a line
export const selfAimedSkills: Readonly<Record<string, ReadonlySet<string>>> = {
  cat: names("luckyDice doubleDown powerShuffle lifeGamble skillGamble backflip moonBlade swiftPace grandCasinoArcade reverseThrust"),
  chm: names("immunity allSlayer1 allSlayer2 allSlayer3 allSlayer4 allSlain rustyDecay thunderDragon tent markOfSlayer finalEntrapment campFire leftStride rightStride tormentRain"),
  rab: names("bounce stickyGum acidicField healingField backpack fourShot circleShot millionaire mix shake miracleBlend"),
  pgn: names("blink parallelShift"),
  mol: names("mine stunMine missile timeNuke detonate kingKaiser bunker autoGyroGun barrelBot warCapital"),
  mnk: names("phoenix ja gadina buiten lavu summonGaos"),
};

/** Seconds for which a motion holds its last pose. Moving ends an open one. */
export const heldMotions: ByRace<{ readonly hold: number; readonly open?: boolean }> = {
  bat: { nightmare: { hold: 60, open: true }, mindControl: { hold: 1_000_000 } },
  mol: { flameTurret: { hold: 60 }, bunker: { hold: 600, open: true } },
  rab: { mall: { hold: 600, open: true } },
};

/** What a skill uses up. */
export const campItems: Readonly<Record<string, string>> = { chm_campFire: "m_flt1", chm_tent: "m_fab14" };

/** Seconds after the start, and the talent of that hit: for each level, and besides. */
// biome-ignore format: one row
export const soulOfArmsSchedule = [
  [4.6, 20, 10], [5.1, 20, 10], [5.3, 20, 10], [5.5, 20, 10], [5.7, 20, 10], [6.2, 20, 10], [9.5, 50, 50],
] as const;
export const soulOfArmsLength = 9.8;

/** In whole numbers, so that no price is a Gil too high. */
export function gilCost(stem: string, level: number, gil: number, has: (skill: number) => boolean): number {
  const steps = shotDiscountSteps(has);
  const cut = (price: number): number => (has(rabbit.haggler) ? Math.floor((6 * price) / 10) : price);
  if (stem === "rab_gilShot") return Math.ceil((level * (5 - steps)) / 5);
  if (stem === "rab_diamondShot") return 1000 - 100 * steps;
  if (stem === "rab_millionaire") return cut(250 * level);
  return stem === "rab_extravagance" ? cut(clamp(Math.floor(gil / 100), 1, 512)) : 0;
}
