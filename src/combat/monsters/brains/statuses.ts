// The statuses that monsters give themselves and each other, and what they and the players' marks do to a hit.
import { percentOf } from "../../../core/numbers";
import { monsterAttackEvent, monsterDamageEvent } from "../../relay/hits";
import { recomputeHolds } from "../../rules/monster-holds";
import { positiveStatuses, unresistableStatuses } from "../../rules/status-sets";
import { flatDist } from "../../space/shapes";
import { setFaded } from "../looks";
import { lasts, type MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import { pooled } from "../stats";
import { runningStatus } from "./look-ups";
import type { Brains, MonsterStatusInfo } from "./types";

/**
 * Keeps the timed statuses of monsters and works out how much of a hit gets through them. Statuses
 * that a monster has from itself or its side lie in selfStatus with an end time, while the
 * players' marks are read from fx. Adding a fading status also changes the monster's look and sets
 * a timer that undoes it. A hit goes through incoming, which asks the shell first, then the
 * statuses that stop it whole, and last the shields, whose stored values shrink with what they
 * absorb.
 */
const shields = ["bubbleShield", "iceShield"];
const fades = ["invisible", "blend", "hide"];
const spinningGuardReach = 24;

/** Until when a mark of the players holds that scripts know by a status's name. */
function markUntil({ fx }: MonsterRecord, name: string): number | undefined {
  if (name === "lock" || name === "groundLock") return fx.rootUntil;
  // A taunt counts as provoking too, and the later of the two ends decides.
  if (name === "provoke") return Math.max(fx.tauntUntil ?? 0, fx.provokeUntil ?? 0);
  return name === "sleep" ? fx.sleepUntil : 0;
}

export const isProvoked = (monster: MonsterRecord, now: number): boolean =>
  lasts(markUntil(monster, "provoke"), now);

/**
 * An own status goes before a mark of the same name, even if the mark lasts longer. A mark has no
 * level or value here: with rootUntil 12 at time 10, "lock" gives level 1, value 0 and 2 seconds
 * left.
 */
export function statusOf(monster: MonsterRecord, name: string, now: number): MonsterStatusInfo | null {
  const own = runningStatus(monster, name, now);
  const left = (own?.until ?? markUntil(monster, name) ?? 0) - now;
  return left > 0 ? { lv: own?.lv ?? 1, value: own?.value ?? 0, left } : null;
}

function unfade(monster: MonsterRecord): void {
  monster.untargetable = false;
  setFaded(monster, false);
}

/**
 * Expects the status to be in selfStatus already, because the timer looks it up there. A blending
 * monster looks faded but can still be targeted.
 */
function fade(brains: Brains, monster: MonsterRecord, status: string, seconds: number): void {
  setFaded(monster, true);
  if (status !== "blend") monster.untargetable = true;
  // Looking 0.05 seconds ahead keeps a timer that fires a little early from taking the ending
  // status for a renewed one.
  const end = (): void => {
    // Given again meanwhile: that one's timer ends it.
    if (brains.disposed || !runningStatus(monster, status, brains.now + 0.05)) unfade(monster);
  };
  const { life } = brains.monsters;
  life.later(seconds, life.own(end));
}

export function addSelf(
  brains: Brains,
  monster: MonsterRecord,
  status: string,
  lv: number,
  seconds: number,
  value: number,
): void {
  const { now } = brains;
  const { dissolve = 0, dissolveUntil } = monster.fx;
  const isResisted = positiveStatuses.has(status) && !unresistableStatuses.has(status);
  // Dissolve blocks levels up to its own: at 3 it stops a status of level 3 but lets level 4
  // through.
  if (isResisted && lasts(dissolveUntil, now) && dissolve >= lv) {
    brains.monsters.show(monster, "RESIST");
    return;
  }
  const scaled = shields.includes(status) ? Math.round(pooled(monster, value)) : value;
  // Replaces a running status of the same name, so neither values nor times add up.
  monster.selfStatus.set(status, { lv, value: scaled, until: now + seconds });
  if (fades.includes(status)) fade(brains, monster, status, seconds);
}

/** Instead of all that it has here. */
export function layOwnStatuses(
  brains: Brains,
  monster: MonsterRecord,
  own: readonly { name: string; lv: number; value: number; left: number }[],
): void {
  // The search stops at the first fade that it deletes; the clear below removes the others. It has
  // to run before that clear, or nothing would tell that the monster was faded.
  const wasFaded = fades.some((name) => monster.selfStatus.delete(name));
  monster.selfStatus.clear();
  if (wasFaded) unfade(monster);
  for (const { name, lv, value, left } of own) {
    // Values go in as they come, without the dissolve check and the shield scaling of addSelf.
    monster.selfStatus.set(name, { lv, value, until: brains.now + left });
    if (fades.includes(name)) fade(brains, monster, name, left);
  }
}

/**
 * Both deletes run as statements of their own, since joining them with || would skip the second
 * after a success. A monster that also hides stays faded.
 */
export function reveal(monster: MonsterRecord, now: number): void {
  const blended = monster.selfStatus.delete("blend");
  const wasInvisible = monster.selfStatus.delete("invisible");
  if ((blended || wasInvisible) && !runningStatus(monster, "hide", now)) unfade(monster);
}

/**
 * Only the master sends, so that the party gets the answer once, and only to an actor who is among
 * the players. At least 1 damage goes back.
 */
function backAt({ monsters }: Brains, { nr }: MonsterRecord, actor: number | null, amount: number): void {
  if (monsters.master && playerAmong(monsters.players(), actor))
    monsters.line.send(monsterAttackEvent, { nr, target: actor, damage: Math.max(1, Math.round(amount)) });
}

/** Answers whether a shell took the hit. One that breaks takes it too. */
function hitsShell({ monsters, now }: Brains, { fx, nr }: MonsterRecord, damage: number): boolean {
  const { shell } = fx;
  if (!shell) return false;
  const holds = shell.until > now;
  // Only a shell worth more than the hit survives it: 100 takes 30 and keeps 70, and a further hit
  // of 70 breaks it.
  if (holds && shell.value > damage) {
    shell.value -= damage;
    return true;
  }
  fx.shell = null;
  recomputeHolds(fx, now);
  // Bursts only when a hit breaks it, not when its time ran out: level 2 deals 300 damage and 30
  // ko.
  if (holds && shell.kind === "snowBall" && monsters.master)
    monsters.line.send(monsterDamageEvent, {
      nr,
      damage: 150 * shell.lv,
      attacker: shell.by ?? 0,
      ko: 15 * shell.lv,
    });
  return holds;
}

/**
 * Gives null when nobody is closer than the limit; a player exactly at that distance is left out.
 */
function nearestPlayer({ monsters }: Brains, { pos }: MonsterRecord, within: number): number | null {
  let nearest: number | null = null;
  let least = within;
  for (const player of monsters.players()) {
    const distance = flatDist(player.pos, pos);
    if (distance >= least) continue;
    least = distance;
    nearest = player.actor;
  }
  return nearest;
}

/** What is left of the damage. */
export function incoming(
  brains: Brains,
  monster: MonsterRecord,
  dealt: number,
  attacker: number | null,
): number {
  const { now } = brains;
  const { name, fx } = monster;
  const has = (status: string) => runningStatus(monster, status, now);
  // Runs before the checks below, so a shell wears down even when the monster is out of reach or
  // takes no damage.
  monster.shellHit = hitsShell(brains, monster, dealt);
  // What a whale has swallowed is out of sight, but not out of his reach.
  const outOfReach = monster.hidden && !monster.swallow;
  if (monster.shellHit || outOfReach || has("noDamage")) return 0;
  if (dealt > 0 && has("reflect")) {
    backAt(brains, monster, attacker, dealt);
    return 0;
  }
  // Strikes back at the nearest player within reach, whoever dealt the hit.
  if (name.startsWith("PharaohCat") && has("spinningGuard")) {
    backAt(brains, monster, nearestPlayer(brains, monster, spinningGuardReach), dealt);
    return 0;
  }
  let damage = name.startsWith("Gadina4") && has("earthGuard") ? Math.ceil(0.3 * dealt) : dealt;
  // Each level adds 10 percentage points: 5 gives 150 percent, and from 20 on the cap of 300
  // holds.
  if (fx.ignite && fx.ignite > 0 && lasts(fx.igniteUntil, now))
    damage = Math.ceil(percentOf(damage, Math.min(300, 100 + 10 * fx.ignite)));
  // Comes after the ignite bonus, so shields pay for the raised damage. With 50 damage, a bubble
  // of 30 is used up and deleted, and an ice shield of 40 takes the other 20 and keeps 20.
  for (const status of shields) {
    const shield = has(status);
    if (!shield || damage <= 0) continue;
    const taken = Math.min(shield.value, damage);
    damage -= taken;
    shield.value -= taken;
    if (shield.value <= 0) monster.selfStatus.delete(status);
  }
  return damage;
}
