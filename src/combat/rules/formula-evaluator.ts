// Works out the formulas of the skill and monster data: small expression trees in JSON.

import { clamp, roundDown, roundUp } from "../../core/numbers";
import { type Random, random, randomBetween } from "../../core/random";
import { numberOr, ownValue } from "../../core/read";
import {
  agilityScaledTime,
  charmScaled,
  luckAdjustedChance,
  type PassiveCounts,
  passiveCount,
  talentScaled,
} from "./formulas";

/** A number, the name of a variable, "?" for what the data does not know, or [operator, ...operands]. */
export type Formula = number | string | readonly Formula[];

/** The caster's numbers by name: the stats, sLv for the level of the skill, and what else a formula needs. */
export interface FormulaEnvironment {
  /** Learnt levels by skill key, or the levels of statuses by name. */
  readonly slv?: Pick<ReadonlyMap<string, number>, "get">;
  /** The learnt skills. */
  readonly skills?: Pick<ReadonlySet<number>, "has">;
  readonly passives?: PassiveCounts;
  readonly [variable: string]: unknown;
}

interface Call {
  /** The value of an operand, from 1, or the given one when the data does not know it. */
  of: (place: number, unknown: number) => number;
  /** The same without a stand-in. */
  may: (place: number) => number | null;
  /** The first operand as it stands. */
  key: Formula | undefined;
  env: FormulaEnvironment;
  /** A number of the environment. */
  own: (name: string) => number;
  source: Random;
}

function smaller(a: number | null, b: number | null): number | null {
  if (a === null || b === null) return a ?? b;
  return Math.min(a, b);
}

function quotient({ of }: Call): number {
  const divisor = of(2, 1);
  return divisor ? of(1, 0) / divisor : 0;
}

// Operands are worked out from left to right, because some of them roll.
// biome-ignore format: one operator a line
const operators: Readonly<Record<string, (call: Call) => number | null>> = {
  "+":    ({ of }) => of(1, 0) + of(2, 0),
  "-":    ({ of }) => of(1, 0) - of(2, 0),
  "*":    ({ of }) => of(1, 1) * of(2, 1),
  "/":    quotient,
  floor:  ({ of }) => roundDown(of(1, 0)),
  ceil:   ({ of }) => roundUp(of(1, 0)),
  round:  ({ of }) => Math.round(of(1, 0)),
  max:    ({ of }) => Math.max(of(1, 0), of(2, 0)),
  min:    ({ may }) => smaller(may(1), may(2)),
  clamp:  ({ of }) => clamp(of(1, 0), of(2, 0), of(3, Number.POSITIVE_INFINITY)),
  pow:    ({ of }) => of(1, 0) ** of(2, 0),
  rand:   ({ of, source }) => randomBetween(of(1, 0), of(2, 0), source),
  tal:    ({ of, own, source }) => talentScaled(of(1, 0), own("tal"), own("lck"), source),
  lckadj: ({ of, own }) => luckAdjustedChance(of(1, 0), own("lck")),
  chaadj: ({ of, own, source }) => charmScaled(of(1, 0), own("cha"), own("lck"), source),
  agiadj: ({ of, own, source }) => agilityScaledTime(of(1, 0), own("agi"), own("lck"), source),
  slv:    ({ key, env }) => env.slv?.get(String(key)) ?? 0,
  debuff: ({ of }) => of(1, 0),
  skill:  ({ key, env }) => (env.skills?.has(Number(key)) ? 1 : 0),
  if:     ({ of }) => (of(1, 0) ? of(2, 0) : of(3, 0)),
  pas:    ({ key, env }) => passiveCount(env.passives, String(key)),
};

/** The formula's value, or null where the data does not know it. A malformed formula throws. */
export function evalFormula(
  formula: Formula | undefined,
  env: FormulaEnvironment,
  source: Random = random,
): number | null {
  if (typeof formula === "number") return formula;
  const own = (name: string): number => numberOr(ownValue(env, name));
  if (typeof formula === "string") return formula === "?" ? null : own(formula);
  if (!Array.isArray(formula)) throw new TypeError(`no formula: ${JSON.stringify(formula)}`);

  const list: readonly Formula[] = formula;
  const operator = ownValue(operators, String(list[0]));
  if (!operator) return 0;
  const may = (place: number): number | null => {
    if (place >= list.length) throw new TypeError(`a formula lacks an operand: ${JSON.stringify(list)}`);
    return evalFormula(list[place], env, source);
  };
  const of = (place: number, unknown: number): number => may(place) ?? unknown;
  return operator({ of, may, key: list[1], env, own, source });
}

const reported = new Set<string>();

/** The formula's value, or the fallback when it has none. Broken data is told once and stops nobody. */
export function formulaOr(
  formula: Formula | undefined,
  env: FormulaEnvironment,
  fallback: number,
  source: Random = random,
): number {
  if (formula === undefined) return fallback;
  try {
    return numberOr(evalFormula(formula, env, source), fallback);
  } catch (error) {
    const text = String(error);
    if (!reported.has(text)) console.warn("[formula]", text);
    reported.add(text);
    return fallback;
  }
}
