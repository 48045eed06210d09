// Moves that heal, curse or drain life instead of striking.
import { random } from "../../../core/random";
import { ownValue } from "../../../core/read";
import { everyPart, monsterAttackEvent } from "../../relay/hits";
import { type Formula, formulaOr } from "../../rules/formula-evaluator";
import { flatDist } from "../../space/shapes";
import { replay } from "../clips";
import { gainHp } from "../hit-points";
import type { MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import { attackEnvironment, pooled } from "../stats";
import { statusTuple } from "../status-tuple";
import { attackRows, positionOf } from "./look-ups";
import type { CurseRow, Drain, HealRow } from "./move-data";
import { partHeadHeal } from "./move-tables";
import type { Act, Brains } from "./types";
import { teamNear } from "./victims";

function healOne(
  { monsters }: Brains,
  healer: MonsterRecord,
  target: MonsterRecord,
  formula: Formula | undefined,
  part: number | null = null,
): boolean {
  const { stats } = healer;
  const env = { ...stats, tal: stats.tal ?? stats.mag ?? 0, hp: target.hp, mhp: target.maxHp };
  // An amount that goes by hit points has shrunk with them already.
  const goesByHp = JSON.stringify(formula ?? 0).includes("hp");
  const amount = formulaOr(formula, env, 0);
  const heal = Math.max(0, Math.round(goesByHp ? amount : pooled(target, amount)));
  if (heal === 0 || (healer.summon && target !== healer)) return false;
  if (healer.summon) gainHp(healer, heal);
  else monsters.line.send(monsterAttackEvent, { nr: healer.nr, target: target.nr, heal, part });
  return true;
}

function healAllies(brains: Brains, monster: MonsterRecord, act: Act, row: HealRow): void {
  const amount = row.amount ?? attackRows(brains, monster, act.name).rows[0]?.heal;
  const hurt = teamNear(brains, monster, monster.pos, row.radius)
    .filter(({ hidden, hp, maxHp }) => !hidden && hp < row.below * maxHp)
    .sort((a, b) => flatDist(a.pos, monster.pos) - flatDist(b.pos, monster.pos));
  for (const ally of row.nearestOnly ? hurt.slice(0, 1) : hurt)
    if (healOne(brains, monster, ally, amount)) act.healed = true;
}

export function heal(brains: Brains, monster: MonsterRecord, act: Act, row: HealRow): void {
  if (row.who === "ally") {
    healAllies(brains, monster, act, row);
    return;
  }
  const amounts = act.name === "surface" ? ownValue(partHeadHeal, monster.moveCls ?? "") : undefined;
  const head = monster.parts?.find(({ bone }) => bone.toLowerCase() === "head");
  if (amounts && head) {
    if (row.who === "self" && head.hp >= head.mhp)
      healOne(brains, monster, monster, amounts[monster.name.endsWith("2") ? 1 : 0], everyPart);
    return;
  }
  const other = row.who === "target" && act.tid !== null ? brains.monsters.byActor.get(act.tid) : null;
  const target = row.who === "self" ? monster : other;
  if (target && !target.dead) healOne(brains, monster, target, row.amount);
}

/** One of a list that this move hasn't picked yet, as long as there is one. */
export function pick(act: Act, list: readonly string[]): string {
  act.picked ??= new Set();
  const { picked } = act;
  const fresh = list.filter((name) => !picked.has(name));
  const choice = fresh.length > 0 ? fresh : list;
  const name = choice[Math.floor(random() * choice.length)] ?? "";
  picked.add(name);
  return name;
}

export function curse(brains: Brains, monster: MonsterRecord, act: Act, row: CurseRow): void {
  const { hits, statuses } = attackRows(brains, monster, act.name);
  const victim = playerAmong(brains.players, act.tid ?? act.target);
  if (hits.length > 0 || !victim || (row.unlessHealed && act.healed)) return;
  const status =
    row.statuses.length > 0
      ? { status: pick(act, row.statuses), lv: row.lv, time: row.seconds, value: 0 }
      : statuses[Math.floor(random() * statuses.length)];
  if (!status) return;
  const tuple = statusTuple(status, attackEnvironment(monster));
  brains.monsters.line.send(monsterAttackEvent, { nr: monster.nr, target: victim.actor, statuses: [tuple] });
}

/** One frame of a drain. False when the victim has got away, which ends the move. */
export function drain(
  brains: Brains,
  monster: MonsterRecord,
  act: Act,
  spec: Drain,
  elapsed: number,
): boolean {
  const { line, byActor } = brains.monsters;
  const target = act.tid ?? act.target;
  const pos = positionOf(brains, target);
  const other = target === null ? undefined : byActor.get(target);
  if (!pos || (other && (other.dead || other.hp <= 0)) || flatDist(pos, monster.pos) > spec.reach) {
    brains.endAct(monster, true);
    replay(monster, "root");
    return false;
  }
  const due = act.nextDrain ?? spec.from;
  if (elapsed < due || elapsed >= spec.until) return true;
  act.nextDrain = due + spec.every;
  const formula = attackRows(brains, monster, act.name).hits[0]?.dmg ?? "atk";
  const damage = Math.max(1, Math.round(formulaOr(formula, attackEnvironment(monster), 1)));
  line.send(monsterAttackEvent, { nr: monster.nr, target, damage });
  healOne(brains, monster, monster, damage);
  return true;
}
