// A status on its way from a monster's attack to a player: the attacker works out his half, the victim the rest.
import type { StatusTuple } from "../relay/hits";
import { type Formula, type FormulaEnvironment, formulaOr } from "../rules/formula-evaluator";
import { charmScaledTime } from "../rules/formulas";
import type { AttackRow } from "./attack-table";

const asksForLevels = (formula: Formula | undefined): formula is readonly Formula[] =>
  Array.isArray(formula) && (formula[0] === "slv" || formula.some(asksForLevels));

export function statusTuple(row: AttackRow, env: FormulaEnvironment & { readonly cha: number }): StatusTuple {
  const { time, lv } = row;
  const isDebuff = Array.isArray(time) && time[0] === "debuff";
  const plain = [
    row.status ?? "",
    Math.round(formulaOr(lv, env, 1)),
    formulaOr(isDebuff ? time[1] : time, env, 3),
    formulaOr(row.value, env, 0),
  ] as const;
  const charm = isDebuff ? env.cha : null;
  if (asksForLevels(lv)) return [...plain, charm, lv];
  return isDebuff ? [...plain, charm] : plain;
}

export interface StatusVictim {
  readonly cha: number;
  /** The levels of the statuses that he has now. */
  readonly levels: Pick<ReadonlyMap<string, number>, "get">;
}

/** The status as it lands on the hero. */
export function receivedStatus(
  [name, level, seconds, value, charm, levelFormula]: StatusTuple,
  victim: StatusVictim,
): [name: string, level: number, seconds: number, value: number] {
  return [
    name,
    levelFormula === undefined ? level : Math.round(formulaOr(levelFormula, { slv: victim.levels }, level)),
    typeof charm === "number" ? charmScaledTime(seconds, charm, victim.cha) : seconds,
    value,
  ];
}
