// Reads a status that comes from outside: from another player, or from a saved run.
import { listOr, recordOr } from "../../core/read";
import { type StatKey, StatKeys, type Stats } from "../../game/rules/characters/characters";
import type { Formula } from "../rules/formula-evaluator";
import { plainClone } from "../rules/plain-clone";
import type { Regeneration, StatusRecord, TickRow } from "../rules/status-record";
import {
  aCount,
  aFlag,
  aListOf,
  aNumber,
  aRecordOf,
  aText,
  either,
  type Reader,
  type Readers,
} from "./records";

export const statReaders = Object.fromEntries(StatKeys.map((key) => [key, aNumber])) as Record<
  StatKey,
  Reader<number>
>;
const someStats = aRecordOf<Partial<Stats>>(statReaders);

const anEffectName: Reader<readonly [string, string]> = (value) => {
  const [set, name] = listOr(value);
  return typeof set === "string" && typeof name === "string" ? [set, name] : undefined;
};

// A broken formula is found out when it is worked out, and counts as none.
const aFormula: Reader<Formula> = (value) =>
  Array.isArray(value) ? (value as Formula) : (aNumber(value) ?? aText(value));

const aTickRow = aRecordOf<TickRow>({
  lv: aNumber,
  every: aNumber,
  k: aNumber,
  dmg: aFormula,
  def: Boolean,
  add: Boolean,
});

/** Code never comes from outside. */
const never: Reader<never> = () => undefined;

// biome-ignore format: a line for each group
const readers: Readers<StatusRecord> = {
  name: aText, lv: aCount, time: aNumber, value: aNumber, say: aText, bad: aFlag,
  stats: someStats, pct: someStats, maxHp: aNumber, weight: aCount, side: aNumber, hands: aFlag, servant: aFlag,
  dmg: aNumber, range: aNumber, force: aNumber, miss: aNumber, skillFail: aNumber, corruption: aNumber,
  effectDmg: aFlag, rapid: aFlag, instant: aFlag, casts: aCount, focus: aFlag, once: aFlag,
  extraHit: aRecordOf({ count: aCount, dmg: aNumber }, "count", "dmg"),
  speed: aCount, run: aCount, speedCap: aCount, speedFloor: aCount, runLess: aCount,
  noAttack: aFlag, noAct: aFlag, noMove: aFlag, root: aFlag, noKo: aFlag, noRegen: aFlag, noForce: aFlag,
  hide: aFlag, immune: aFlag, breakOnAttack: aFlag, breakOnMove: aFlag,
  block: aFlag, evade: aFlag, halve: aFlag, blockWithin: aNumber, blockBeyond: aNumber,
  reduce: aNumber, flat: aNumber, hitMul: aNumber, redirect: aNumber, buitenOf: aNumber, reflect: aNumber,
  bubble: aNumber, absorb: aNumber, breakAll: aFlag, reverse: either(aNumber, aFlag), reverseHeal: aNumber,
  autoLife: aNumber, wakeAt: aNumber, hpBefore: aNumber, whileRunning: aFlag, burstAtEnd: aFlag,
  regen: aRecordOf<Regeneration>({
    hp: aNumber, mp: aNumber, sp: aNumber, hpPct: aNumber, every: aNumber, first: aNumber, fx: anEffectName,
  }),
  dot: aRecordOf({ ticks: aListOf(aTickRow), value: aNumber }, "ticks", "value"),
  onStart: never, onEnd: never, onBreak: never,
};

const knownFields = aRecordOf(readers, "name");

/** Fields that no rule here knows are kept as plain data, for the skill that put them there. */
export const aStatus: Reader<StatusRecord> = (value) => {
  const known = knownFields(value);
  if (!known) return undefined;
  const others = Object.entries(recordOr(plainClone(value))).filter(([key]) => !Object.hasOwn(readers, key));
  return { ...Object.fromEntries(others), ...known };
};
