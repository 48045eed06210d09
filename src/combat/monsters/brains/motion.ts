// The frame of a scripted monster's body: it goes where its script steers, its pools fill, and the party is told.

import { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { vectorOf } from "../../../script/core/values";
import { type Flat, yawDirection } from "../../../world/space";
import { monsterPositionEvent } from "../../relay/monsters";
import { isSendDue } from "../drive";
import { lasts, type MonsterRecord } from "../record";
import type { MonsterWorld } from "../types";
import type { CombatControl } from "./control";
import { isProvoked } from "./statuses";

/** A clip that only the script knows of. The others learn of attacks and falls by their own relays. */
function scriptedClip({ brain, act, current, runClip, downUntil }: MonsterRecord): string | null {
  return brain && !act && downUntil === 0 && current !== "root" && current !== runClip ? current : null;
}

export function sendPos(
  world: MonsterWorld,
  monster: MonsterRecord,
  moving: boolean,
  now: number,
  forced: boolean,
  speed: number,
): void {
  if (monster.summon) {
    monster.moving &&= moving;
    return;
  }
  const isFree = forced || monster.pilot;
  const isDue = forced || (moving ? isSendDue(world, monster, now) : monster.moving);
  if (!isDue || (!isFree && world.sendTokens < 1)) return;
  if (!monster.pilot) world.sendTokens -= 1;
  monster.lastSend = now * 1000;
  // A stop goes out once.
  monster.moving &&= moving;
  const { nr, pos, lift, yaw, flight } = monster;
  const clip = flight?.on ? "fly" : scriptedClip(monster);
  // The others tell by this clip that it is in the air, and so must this page.
  monster.flying = clip === "fly";
  world.line.send(monsterPositionEvent, {
    nr,
    pos: { x: pos.x, y: pos.y + lift, z: pos.z },
    speed: moving ? speed : 0,
    dir: monster.dir ?? yawDirection(yaw),
    clip,
    yaw,
  });
}

function refillMana(monster: MonsterRecord, cc: CombatControl, now: number): void {
  if (cc.mp >= cc.mmp) {
    cc.mp = cc.mmp;
    cc.mpTimer = now;
  } else if (now > cc.mpTimer) {
    cc.mpTimer = now + Math.floor(1024 / (Math.max(0, monster.stats.mag ?? 0) + 128));
    if (!isProvoked(monster, now)) cc.mp += 1;
  }
}

/** Skill points drift toward their maximum from both sides, while it does nothing special. */
function settleSkillPoints(monster: MonsterRecord, cc: CombatControl, now: number): void {
  if (cc.actionState !== "standby" && cc.actionState !== "run") return;
  const over = cc.sp - cc.msp;
  const waited = now - cc.spTimer;
  const rested = now - cc.actionTime;
  if (over > 0 && waited > 1 - 0.01 * over && rested > 2) cc.sp = Math.max(0, cc.sp - 1);
  else if (over < 0 && waited > 1 + 0.1 * over && rested > 4 && !isProvoked(monster, now))
    cc.sp = Math.min(100, cc.sp + 1);
  else if (over !== 0) return;
  cc.spTimer = now;
}

function speedOf({ fx }: MonsterRecord, cc: CombatControl, now: number): number {
  if (lasts(fx.rootUntil, now)) return 0;
  const awe = lasts(fx.presenceUntil, now) ? 1 - (fx.presence ?? 1) : 0;
  return cc.moveSpeed * (lasts(fx.slowUntil, now) ? (fx.slow ?? 1) : 1) * clamp(cc.moveMod - awe, 0.1, 2);
}

const step: Flat = { x: 0, z: 0 };

export function integrate(
  world: MonsterWorld,
  monster: MonsterRecord,
  cc: CombatControl,
  dt: number,
  now: number,
) {
  const speed = speedOf(monster, cc, now);
  const { x, z } = vectorOf(cc.vMovement);
  const length = Math.sqrt(x * x + z * z);
  let moved = false;
  if (Math.abs(speed) > 0.02 && !monster.hidden && length > 0.00001) {
    step.x = (x / length) * speed * dt;
    step.z = (-z / length) * speed * dt;
    moved = world.nav.move(monster.pos, step);
  }
  if (moved) {
    monster.dir = (monster.dir ?? new Vector3()).set(step.x, 0, step.z).normalize();
    monster.moving = true;
  }
  refillMana(monster, cc, now);
  settleSkillPoints(monster, cc, now);
  sendPos(world, monster, moved, now, monster.teleported ?? false, Math.abs(speed));
  monster.teleported = false;
}
