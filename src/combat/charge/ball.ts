// The sheep's ball of light, which flies slowly and bends toward its target.
import { Vector3 } from "three";
import { type Arena, isTargetable, runFlight } from "../arena/arena";
import { isMonster, type MonsterRecord } from "../bodies";
import { sharedPassives } from "../races/passives";
import { chargeText, readBall, writeBall } from "../relay/charge";
import { forward } from "../space/directions";
import { EffectNode, sweep, turnToward } from "../space/flight";
import { wallRay } from "../space/rays";
import { inDisc } from "../space/shapes";
import type { ChargeMoveContext } from "./context";
import type { PeerAction } from "./types";

const speed = 8;
const usualLife = 5;
const throwHeight = 3;
/** It turns by so many radians every so many seconds. */
const homing = { turn: 0.1, every: 0.1 };
/** With the deep charge it bursts. */
const whiteBurst = { radius: 6, more: 100, share: 0.4 };

interface Flight {
  readonly from: Readonly<Vector3>;
  readonly yaw: number;
  readonly target: MonsterRecord | null;
  readonly life: number;
  readonly radius: number;
  impact?(monster: MonsterRecord | null, point: Vector3, dir: Vector3): void;
}

const aim = new Vector3();
const way = new Vector3();

function touched(
  arena: Arena,
  ball: Readonly<Vector3>,
  radius: number,
  target: MonsterRecord | null,
): MonsterRecord | null {
  for (const monster of arena.monsters.values()) {
    const { pos } = monster;
    // It begins above her, and sinks too slowly for a target that stands close.
    const depth = monster === target ? throwHeight : 2;
    const level = pos.y >= ball.y - depth - radius && pos.y <= ball.y + radius;
    if (level && isTargetable(monster) && inDisc(pos, ball, radius, arena.sizeOf(monster).margin))
      return monster;
  }
  return null;
}

function fly(arena: Arena, { from, yaw, target, life, radius, impact }: Flight): void {
  const dir = forward(yaw);
  const node = new EffectNode(arena.effects, "shp", "cAttack", from).aim(dir);
  const { pos } = node;
  let age = 0;
  let sinceTurn = 0;
  const touch = (): MonsterRecord | null => touched(arena, pos, radius, target);
  runFlight(arena, node, (dt) => {
    age += dt;
    sinceTurn += dt;
    if (target && !target.dead && sinceTurn >= homing.every) {
      sinceTurn = 0;
      turnToward(dir, pos, aim.copy(target.pos).setY(target.pos.y + 1), homing.turn);
    }
    const wall = wallRay(arena.nav, pos, dir, speed * dt + radius);
    // Nobody behind a wall is struck.
    const step = Math.min(speed * dt, wall?.d ?? Number.POSITIVE_INFINITY);
    const monster = touch() ?? sweep(pos, way.copy(dir).multiplyScalar(step), touch);
    // Also from above it bursts on him.
    if (monster) pos.y = Math.min(pos.y, monster.pos.y + arena.sizeOf(monster).height);
    node.aim(dir);
    const point = monster ? pos : wall?.point;
    if (point) impact?.(monster, point, dir);
    return !point && age < life;
  });
}

export function throwBall(c: ChargeMoveContext, damage: number): void {
  const { own, target: chosen } = c;
  if (!own) return;
  const target = isMonster(chosen) && !chosen.dead ? chosen : null;
  const from = c
    .pos()
    .clone()
    .setY(c.pos().y + throwHeight);
  own.sendAction(chargeText.ball, writeBall(c.yaw(), target?.nr ?? null), 0, [from]);
  fly(own.arena, {
    from,
    yaw: c.yaw(),
    target,
    life: usualLife * c.rangeMod,
    radius: 0.3 + Math.min(2.5, 0.004 * damage) / 2,
    impact(struck, point, dir) {
      const force = dir.clone().multiplyScalar(0.3);
      if (c.has(sharedPassives.deepCharge)) {
        const full = damage + whiteBurst.more;
        c.fxAt("whiteBurst_hit", point);
        for (const body of c.area(whiteBurst.radius, whiteBurst.radius, point))
          if (body === struck) c.hit(body, full, { ko: 1, force });
          else c.hit(body, Math.floor(whiteBurst.share * full), { ko: 1 });
      } else if (struck) {
        c.hitFx("cAttack", [point]);
        c.hit(struck, damage, { ko: 1, force });
      }
    },
  });
}

/** A peer's ball: the same flight, which strikes nobody. */
export function replayBall(arena: Arena, { clip, points: [from] }: PeerAction): void {
  const told = readBall(clip);
  if (!from || !told) return;
  const target = told.monster === null ? null : (arena.monsters.get(told.monster) ?? null);
  fly(arena, { from, yaw: told.yaw, target, life: usualLife, radius: 0.6 });
}
