// What a strike does to those it reaches. Only the driving page works it out; the result goes to the whole party.
import type { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { random } from "../../../core/random";
import { contentPoint, type Point, turnBetween } from "../../../world/space";
import { blindMissMarker, hitKinds } from "../../bodies";
import { monsterAttackEvent, monsterDamageEvent } from "../../relay/hits";
import { markEvent } from "../../relay/support";
import { type Formula, formulaOr } from "../../rules/formula-evaluator";
import { baseDamage, hitDamage, rollPercent } from "../../rules/formulas";
import { flatDirectionTo, forward, localOffset } from "../../space/directions";
import { type AttackRow, rollStatuses, type StatusChance } from "../attack-table";
import { loseHp } from "../hit-points";
import { lasts, type MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import { attackEnvironment, attackOf, refuses } from "../stats";
import { statusTuple } from "../status-tuple";
import { layHitRows } from "./effects";
import { firstSureKind, hitKindOf } from "./hit-kinds";
import { attackRows, entryFor, runningStatus } from "./look-ups";
import type { MoveShape } from "./move-data";
import { type MoveFlags, moveFlags, type Pull } from "./move-tables";
import type { Act, Brains } from "./types";
import { relationTo, searchFrom, teamNear, type Victim, victims } from "./victims";

/** One strike, for all whom it reaches. */
export interface Blow {
  /** A summon works out the damage of its shots itself. */
  readonly row: Omit<AttackRow, "dmg"> & { readonly dmg?: Formula | (() => number) };
  /**
   * Rolled by land for each victim separately; a blow without them, such as a shot's, lays none.
   */
  readonly statuses?: readonly AttackRow[];
  readonly chance?: StatusChance | null;
  /** The clip that others see, and the move whose hit effects they see. */
  readonly move: string;
  readonly effectMove: string;
  /**
   * Counts the strikes of a move from 0. It helps to find the hit kind, and its parity turns
   * alternating pushes around.
   */
  readonly index: number;
}

/**
 * Unlike Math.sign this never gives 0, so the push keeps its full strength at the border.
 */
const signOf = (isPositive: boolean): number => (isPositive ? 1 : -1);

/**
 * Adds up the row's forces in scene space, or gives null when there is nothing to push with. What
 * a shot hits is pushed away from the shot by the last part of force, and from the shooter by the
 * part before it.
 */
function pushOf(monster: MonsterRecord, { row, index }: Blow, victim: Victim): Vector3 | null {
  const { force, forceWorld, forceSide = 0, forceLine = 0 } = row;
  if (!force && !forceWorld && !forceLine) return null;
  const { pos, yaw } = monster;
  const origin = victim.from ?? pos;
  const [ahead = 0, up = 0, side = 0, away = 0, awayFromOrigin = 0] = force ?? [];
  const fromOrigin = victim.pos.clone().sub(origin);
  // How far the monster lies to the side of the victim, along its own side axis. A victim 2 to the
  // positive side gives -2, so a forceLine of 5 pushes by -5, back to the line on which the
  // monster faces. On that line the sign is 0 and nothing is added.
  const toLine = pos
    .clone()
    .sub(victim.pos)
    .dot(localOffset(1, 0, 0, yaw));
  const push = localOffset(
    side + forceLine * Math.sign(toLine),
    up,
    ahead + forceSide * signOf(fromOrigin.dot(forward(yaw)) > 0),
    yaw,
  )
    .addScaledVector(flatDirectionTo(pos, victim.pos, yaw), away)
    .addScaledVector(flatDirectionTo(origin, victim.pos, yaw), awayFromOrigin);
  if (forceWorld) push.add(contentPoint(forceWorld[0] ?? 0, forceWorld[1] ?? 0, forceWorld[2] ?? 0));
  // Strikes 0, 2 and so on get the whole push reversed, its height included; odd ones keep it.
  if (row.forceAlt) push.multiplyScalar(signOf(index % 2 === 1));
  return push.lengthSq() > 0 ? push : null;
}

/**
 * Foes are monsters and get a damage event with 0 damage, in the name of the player for whom a
 * summon strikes. Players and wards get an attack event that leaves the damage out.
 */
function pushOnly(
  { monsters: { line } }: Brains,
  { nr, hitAs }: MonsterRecord,
  victim: Victim,
  push: Readonly<Point> | null,
  { move, effectMove }: Pick<Blow, "move" | "effectMove">,
): void {
  if (!push) return;
  if (victim.as === "foe")
    line.send(monsterDamageEvent, { nr: victim.actor, damage: 0, attacker: hitAs ?? nr, ko: 0, push });
  else line.send(monsterAttackEvent, { nr, target: victim.actor, clip: move, move: effectMove, push });
}

/**
 * Pulls the target towards a point ahead of the monster. A dead monster or an unknown target ends
 * it without a push.
 */
export function pullTarget(brains: Brains, monster: MonsterRecord, act: Act, pull: Pull): void {
  const player = playerAmong(brains.players, act.target);
  const other = act.target === null ? undefined : brains.monsters.byActor.get(act.target);
  const pos = player?.pos ?? (other && !other.dead ? other.pos : null);
  if (!pos || act.target === null) return;
  const push = localOffset(0, 0, pull.ahead, monster.yaw).add(monster.pos).sub(pos);
  // With ahead 2 and the target 10 in front, the way is 8 long. If that is more than min, the push
  // gets the length of strength, however far the target is.
  if (push.length() <= pull.min) return;
  const isWard = other && relationTo(brains.monsters, monster, other) === "ward";
  const victim: Victim = { as: player ? "player" : isWard ? "ward" : "foe", actor: act.target, pos };
  pushOnly(brains, monster, victim, push.setLength(pull.strength), { move: act.name, effectMove: act.name });
}

const thorns: ReadonlyMap<string, number> = new Map([
  ["Deadbull", 1],
  ["BisonCult", 2],
]);

/**
 * Two answers that do not depend on each other: thorns cost the attacker hit points and leave the
 * damage as it is, while a FireBot's wall replaces the damage.
 */
export function struckBy(
  brains: Brains,
  attacker: MonsterRecord,
  monster: MonsterRecord,
  damage: number,
): number {
  const cls = monster.moveCls ?? monster.cls ?? "";
  // Rounded down after scaling: a BisonCult takes floor(1.4 * 2) = 2 from a summon with hitMod
  // 1.4, and a Deadbull takes nothing at 0.5.
  const loss = Math.floor(clamp(attacker.hitMod ?? 1, 0, 3) * (thorns.get(cls) ?? 0));
  const canBeHurt = !attacker.dead && attacker.hp > 0 && !attacker.hidden;
  if (loss > 0 && canBeHurt && !runningStatus(attacker, "noDamage", brains.now)) {
    loseHp(attacker, loss);
    brains.monsters.show(attacker, loss, "ally");
  }
  // The wall needs an idle FireBot that is not down and an attacker more than 10 away; otherwise
  // the damage passes unchanged.
  if (
    cls !== "FireBot" ||
    monster.act ||
    monster.downUntil !== 0 ||
    monster.pos.distanceTo(attacker.pos) <= 10
  )
    return damage;
  brains.fireWall(monster, attacker.pos, true);
  return 2;
}

function missesBlindly(
  { now }: Brains,
  monster: MonsterRecord,
  { row, move, effectMove, index }: Blow,
): boolean {
  const { blind = 0, blindUntil } = monster.fx;
  if (row.sink || !lasts(blindUntil, now)) return false;
  // The roll comes last, so kinds from firstSureKind on never miss. Level 2 misses in 30 percent
  // of cases.
  return hitKindOf(monster.cls, effectMove || move, index) < firstSureKind && rollPercent(10 * blind + 10);
}

/**
 * What formulas can refer to, made for each victim because dist differs; for a shot it is measured
 * from the shot. A weakTal of 0.2 turns a tal of 50 into 40.
 */
function environmentOf({ now }: Brains, monster: MonsterRecord, victim: Victim) {
  const { fx, hp, maxHp, pos } = monster;
  const env = attackEnvironment(monster, attackOf(monster, now));
  const tal = lasts(fx.weakTalUntil, now) ? Math.round(env.tal * (1 - (fx.weakTal ?? 0))) : env.tal;
  return { ...env, tal, hp, mhp: maxHp, dist: victim.pos.distanceTo(victim.from ?? pos) };
}

/**
 * A hit as worked out before the foe's own stats come in.
 */
interface Dealt {
  readonly amount: number;
  readonly ko: number;
  readonly push: Vector3 | null;
}

function hitFoe(brains: Brains, monster: MonsterRecord, foe: MonsterRecord, blow: Blow, dealt: Dealt): void {
  const { line, structures, hooks } = brains.monsters;
  const { amount, ko, push } = dealt;
  // A structure whose barrier answers takes nothing: no event, no score and no hit effects.
  if (foe.struct && structures.barrier(foe)) return;
  let damage = blow.row.sink ? amount : hitDamage(amount, monster.stats, foe.stats);
  // Has to come before the send, as the struck monster may change the damage that goes out.
  if (monster.summon && monster.mine && !blow.row.sink) damage = struckBy(brains, monster, foe, damage);
  line.send(monsterDamageEvent, { nr: foe.nr, damage, attacker: monster.hitAs ?? monster.nr, ko, push });
  if (!monster.summon) return;
  // 45 damage and 3 ko make 51 / 10, rounded up to 6 points.
  hooks.onScore?.(Math.ceil((damage + 2 * ko) / 10));
  layHitRows(brains, monster, blow.effectMove, foe.pos);
  monster.onHit?.(foe, blow.effectMove);
}

/**
 * Takes one victim through the blow: the blind miss first, then rows that only push, then damage,
 * ko and statuses. Monsters that count as foes go on to hitFoe, where the stats of both sides come
 * in; others get one attack event with everything in it.
 */
export function land(brains: Brains, monster: MonsterRecord, blow: Blow, victim: Victim): void {
  const { row } = blow;
  const { line } = brains.monsters;
  const { lck } = monster.stats;
  const told = { nr: monster.nr, target: victim.actor, clip: blow.move, move: blow.effectMove };
  if (missesBlindly(brains, monster, blow)) {
    // Players and wards are told of the miss by a marker in place of the damage; a foe gets no
    // event at all.
    if (victim.as !== "foe") line.send(monsterAttackEvent, { ...told, damage: blindMissMarker });
    return;
  }
  const push = pushOf(monster, blow, victim);
  // A negative number is no damage but the sign of a row that only pushes. It leaves before
  // statuses are rolled and before sp goes up.
  if (typeof row.dmg === "number" && row.dmg < 0) {
    pushOnly(brains, monster, victim, push, blow);
    return;
  }
  const env = environmentOf(brains, monster, victim);
  const statuses = rollStatuses(blow.statuses ?? [], blow.chance ?? null, lck).map((one) =>
    statusTuple(one, env),
  );
  const value = typeof row.dmg === "function" ? row.dmg() : formulaOr(row.dmg, env, env.atk);
  // An ordinary blow deals at least 1, even if its formula gives 0.4; a sink may come to 0.
  const amount = Math.max(row.sink ? 0 : 1, Math.floor(value));
  const ko = Math.max(0, Math.round(formulaOr(row.ko, env, 1)));
  // Goes up once for each victim, so a strike that reaches three adds 3.
  if (monster.brain) monster.brain.cc.sp += 1;
  if (victim.as === "foe" && victim.monster)
    hitFoe(brains, monster, victim.monster, blow, { amount, ko, push });
  else {
    // Sinks take the amount as it is, without the part that lck plays in other blows.
    const damage = row.sink ? amount : baseDamage(amount, lck);
    line.send(monsterAttackEvent, {
      ...told,
      damage,
      ko,
      statuses,
      push,
      kind: hitKinds[row.sink ?? "blow"],
    });
  }
}

function chosenPlayers(brains: Brains, monster: MonsterRecord, all: Victim[], flags: MoveFlags): Victim[] {
  let players = all.filter(({ as }) => as === "player");
  // Keeps players who look towards the monster: their heading has to differ from its own by more
  // than a quarter turn.
  if (flags.facing)
    players = players.filter(({ yaw = 0 }) => Math.abs(turnBetween(yaw, monster.yaw)) > Math.PI / 2);
  if (!flags.one) return players;
  // Players who are down are passed over only when a single one is picked.
  const standing = players.filter(({ actor }) => !brains.monsters.hooks.downOf?.(actor));
  // Picks one at random: of three, a roll of 0.5 takes index 1. An empty list stays empty.
  return standing.splice(Math.floor(random() * standing.length), 1);
}

/** A strike without damage. */
function layStatuses(
  brains: Brains,
  monster: MonsterRecord,
  act: Act,
  shape: MoveShape,
  rows: readonly AttackRow[],
) {
  const world = brains.monsters;
  const { nr } = monster;
  const flags = entryFor(moveFlags, monster, act.name) ?? {};
  const env = attackEnvironment(monster);
  // Worked out once from the monster alone, so every chosen player gets the same tuples.
  const statuses = rows.map((row) => statusTuple(row, env));
  for (const { actor } of chosenPlayers(brains, monster, victims(brains, monster, shape, act), flags))
    world.line.send(monsterAttackEvent, { nr, target: actor, clip: act.name, move: act.name, statuses });
  if (!flags.ownSide) return;
  // The level comes from the first dispell row, or is 1 without one.
  const dispell = Math.round(formulaOr(rows.find(({ status }) => status === "dispell")?.lv, env, 1));
  // Monsters that refuse statuses are passed over unless they have parts; external ones are left
  // out in any case.
  for (const other of teamNear(brains, monster, monster.pos, flags.ownSide))
    if (!other.extern && (other.parts || !refuses(world, other, "status")))
      world.line.send(markEvent, { to: other.nr, from: nr, payload: { dispell, time: 1 } });
}

/**
 * Carries out one strike of a running move. A summon's own handler for the move replaces all that
 * follows; otherwise the attack rows decide between a blow and statuses alone.
 */
export function strike(
  brains: Brains,
  monster: MonsterRecord,
  act: Act,
  shape: MoveShape | null,
  index: number,
) {
  const { name, tl } = act;
  // Asking for an own key keeps a move named like an inherited object member from being taken for
  // a handler.
  if (monster.strikeAs && Object.hasOwn(monster.strikeAs, name)) {
    monster.strikeAs[name](act, shape, index);
    return;
  }
  const { hits, statuses, chance } = attackRows(brains, monster, name);
  // With friend shapes the statuses are for its own side.
  const forFoes = tl.fshapes.length === 0 ? statuses : [];
  // Without hit rows there is no blow to land. Statuses then go out by themselves, unless the
  // timeline has curse entries or there is no shape to search with.
  if (hits.length === 0) {
    if (shape && forFoes.length > 0 && tl.curse.length === 0)
      layStatuses(brains, monster, act, shape, forFoes);
    return;
  }
  // A move with more strikes than rows repeats its last row: with 3 rows, strike 5 uses row 2.
  const row = hits[Math.min(index, hits.length - 1)];
  // Only the first strike carries statuses, so a move of many strikes does not roll them again
  // each time.
  const blow = { row, statuses: index === 0 ? forFoes : [], chance, move: name, effectMove: name, index };
  for (const victim of victims(brains, monster, shape, act)) land(brains, monster, blow, victim);
}

/** Every page gives these to its own monsters, so nothing in them may roll. */
function plainNumber(formula: Formula | undefined, fallback: number): number {
  // Of a list the second entry counts, so [2, 5] gives 5 on each page; anything else that is not a
  // number gives the fallback.
  const value = Array.isArray(formula) ? formula[1] : formula;
  return typeof value === "number" ? value : fallback;
}

/**
 * Gives the move's statuses to its own side within friendRadius of the place that searchFrom
 * finds. Missing numbers become level 1, 10 seconds and value 0. Nothing is sent from here, so the
 * pages agree only while the values come out the same on each.
 */
export function buffFriends(brains: Brains, monster: MonsterRecord, act: Act, shape: MoveShape): void {
  const { statuses } = attackRows(brains, monster, act.name);
  for (const friend of teamNear(brains, monster, searchFrom(brains, monster, shape, act), shape.friendRadius))
    for (const { status = "", lv, time, value } of statuses)
      brains.addSelf(friend, status, plainNumber(lv, 1), plainNumber(time, 10), plainNumber(value, 0));
}
