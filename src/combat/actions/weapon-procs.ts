// The statuses that certain weapons and hats may set off when a normal attack strikes, and their roll.
import { type Random, random } from "../../core/random";
import { ownValue } from "../../core/read";
import { rollPercent } from "../rules/formulas";

/** Seconds: as they stand, weighed against the target's charm, or grown by the attacker's. */
type ProcTime = number | { readonly debuff: number } | { readonly cha: number };
const debuff = (seconds: number): ProcTime => ({ debuff: seconds });
const cha = (seconds: number): ProcTime => ({ cha: seconds });

/** A chance below 0 is that many per cent, whatever the luck. "layer" is filled in by whoever applies the proc. */
type ProcRow = readonly [
  chance: number,
  on: "target" | "self",
  status: string,
  lv: number,
  time: ProcTime,
  value: number | "layer" | "tal40",
  message: string | null,
  condition?: "player" | "still" | null,
  noDouble?: 1,
];

// biome-ignore format: one weapon a line
const weaponProcTable: Readonly<Record<number, ProcRow>> = {
  3:  [12,  "target", "happy",        3, 1,          0,       "happy3", null, 1],
  14: [14,  "target", "charm",        1, debuff(3),  "layer", "charm1", "player"],
  19: [3,   "self",   "heal",         0, 0,          300,     "heal",   null, 1],
  49: [6,   "target", "heavy",        2, debuff(15), 0,       "heavy2!"],
  69: [1,   "self",   "revert",       0, 0,          0,       "Revert!"],
  79: [-13, "target", "effectDamage", 0, 0,          666,     null],
};

// biome-ignore format: one weapon a line
const racialWeaponProcTable: Readonly<Record<string, Readonly<Record<number, ProcRow>>>> = {
  wlf: { 15: [6,  "target", "blind",        1, debuff(15), 0,       "blind1"],
         39: [12, "target", "bleed",        1, debuff(12), 0,       "bleed1"] },
  bsn: { 15: [6,  "target", "confuse",      1, debuff(15), 0,       "confuse1"],
         39: [12, "target", "frost",        1, cha(2),     0,       "frost1"] },
  pnd: { 15: [6,  "target", "ko",           1, 1,          5,       "+5 ko!"],
         39: [12, "self",   "defUp",        2, cha(12),    20,      "+20 def"] },
  whl: { 15: [6,  "target", "defDown",      1, debuff(12), 10,      "defDown -10"],
         39: [12, "self",   "bubbleShield", 2, cha(12),    "tal40", "bubbleShield2"] },
  cat: { 15: [6,  "target", "paralysis",    1, debuff(3),  0,       "paralysis1", "still"],
         39: [12, "self",   "lckUp",        2, cha(12),    20,      "+20 lck"] },
  chm: { 15: [6,  "target", "sticky",       1, 2,          10,      "sticky1"],
         39: [12, "target", "burn",         2, debuff(4),  0,       "burn2"] },
  rab: { 15: [6,  "self",   "clear",        1, cha(6),     0,       "clear1!"],
         39: [12, "target", "poison",       2, debuff(8),  0,       "poison2!"] },
  mol: { 15: [6,  "self",   "talUp",        1, cha(12),    10,      "+10 tal!"],
         39: [12, "target", "phantomBane",  2, debuff(12), 0,       "phantomBane2"] },
  mnk: { 15: [6,  "target", "needlePrison", 1, 2,          0,       "needlePrison1!"],
         39: [12, "target", "heavy",        1, debuff(15), 0,       "heavy1!"] },
  pgn: { 15: [6,  "target", "manaBurn",     1, 1,          25,      "manaBurn!"],
         39: [12, "self",   "talUp",        2, cha(12),    20,      "+20 tal!"] },
  shp: { 15: [6,  "target", "sleep",        1, debuff(6),  0,       "Sleep1!"],
         39: [12, "target", "artCancel",    1, 1,          0,       "ArtCancel!"] },
  bat: { 15: [6,  "target", "charm",        1, debuff(6),  "layer", "charm1"],
         39: [12, "self",   "illuminate",   2, cha(12),    0,       "illuminate2"] },
};

/** The number of a weapon or a hat, and what it drains. */
const accessoryProcs = { 46: "plague", 56: "mpDrain", 66: "hpDrain" } as const;

export interface WeaponProcInput {
  readonly race: string;
  readonly weapon: string | null | undefined;
  readonly accessory: string | null | undefined;
  /** Chances and times count twice. */
  readonly double: boolean;
  readonly cha: number;
  readonly targetCha: number;
  readonly targetPlayer: boolean;
  readonly targetStill: boolean;
  readonly mmp: number;
  readonly mhp: number;
  /** The weapon numbers whose rows count; null for all. */
  readonly only: readonly number[] | null;
  lckAdjust(chance: number): number;
  getDebuff(time: number, cha: number, targetCha: number): number;
  chaAdjust(time: number): number;
  tal(value: number): number;
}

export interface WeaponProc {
  readonly on: "target" | "self";
  readonly status: string;
  readonly lv: number;
  readonly time: number;
  readonly value: number | "layer";
  readonly msg: string | null;
}

/** Rolls everything that one hit on one target may set off. */
export function weaponProcs(input: WeaponProcInput, source: Random = random): WeaponProc[] {
  const { race, only } = input;
  const times = input.double ? 2 : 1;
  const seconds = (time: ProcTime): number => {
    if (typeof time === "number") return race === "chm" ? time * times : time;
    return "cha" in time
      ? input.chaAdjust(time.cha)
      : input.getDebuff(time.debuff, input.cha, input.targetCha) * times;
  };
  const rolls = (chance: number, noDouble?: 1): boolean =>
    rollPercent(chance < 0 ? -chance : input.lckAdjust((noDouble ? 1 : times) * chance), source);

  const [, weaponRace, digits] = /^w_([a-z]{3})(\d+)$/.exec(input.weapon ?? "") ?? [];
  const number = weaponRace === race ? Number(digits) : 0;
  const procs: WeaponProc[] = [];

  const row = ownValue(racialWeaponProcTable, race)?.[number] ?? weaponProcTable[number];
  if (row && (!only || only.includes(number))) {
    const [chance, on, status, lv, time, value, message, condition, noDouble] = row;
    const fits = !condition || (condition === "player" ? input.targetPlayer : input.targetStill);
    if (fits && rolls(chance, noDouble)) {
      const msg = race === "shp" && number === 69 ? null : message;
      procs.push({
        on,
        status,
        lv,
        time: seconds(time),
        value: value === "tal40" ? input.tal(40) : value,
        msg,
      });
    }
  }

  for (const [key, status] of Object.entries(accessoryProcs)) {
    const chance = (number === Number(key) ? 12 : 0) + (input.accessory === `c_all${key}` ? 8 : 0);
    if (chance === 0 || !rolls(chance)) continue;
    if (status === "plague")
      procs.push({ on: "target", status, lv: 1, time: seconds(debuff(30)), value: "layer", msg: "plague1" });
    else {
      const value = Math.floor(0.02 * (status === "mpDrain" ? input.mmp : input.mhp));
      procs.push({ on: "target", status, lv: 2, time: 1, value, msg: `${status}2` });
    }
  }
  return procs;
}
