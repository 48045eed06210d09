// The rows that the skill data gives for a status's damage over time.
import { roundDown } from "../../core/numbers";
import { type Random, random } from "../../core/random";
import { type FormulaEnvironment, formulaOr } from "./formula-evaluator";
import type { TickRow } from "./status-record";

/** The row of the level, else the one for all levels, else the first. */
export const tickRowOf = (rows: readonly TickRow[], level: number): TickRow | undefined =>
  rows.find(({ lv }) => lv === level) ?? rows.find(({ lv }) => lv === undefined) ?? rows.at(0);

/** At least 1, also where the data does not know it. */
export const tickDamage = (
  row: TickRow | undefined,
  env: FormulaEnvironment,
  source: Random = random,
): number => Math.max(1, roundDown(formulaOr(row?.dmg, env, 1, source)));
