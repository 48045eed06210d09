// Balls that players kick, and the goals and lines of the game that is played with one.
import { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { forward } from "../../space/directions";
import { drive } from "../drive";
import type { MonsterRecord } from "../record";
import { playerAmong } from "../sides";
import type { MonsterWorld } from "../types";

const kickSpeed = 6;
const topSpeed = 8;
const field = { halfWidth: 15, halfLength: 30, goalHalfWidth: 5, goalLine: 29.5, throwIn: 16 } as const;
const cheeringSeconds = 3;
const dropHeight = 55;

export const isBall = (name: string): boolean => name.startsWith("SmashBall") || name.startsWith("IronBall");

const way = new Vector3();

export function kick(
  world: MonsterWorld,
  { ball, pos }: MonsterRecord,
  actor: number | null,
  ko: number,
): void {
  const player = playerAmong(world.players(), actor);
  if (!ball || !player || ball.goalAt !== 0) return;
  if (player.yaw === undefined) way.subVectors(pos, player.pos).setY(0);
  else forward(player.yaw, way);
  if (way.length() >= 0.01) ball.v.add(way.setLength(kickSpeed * Math.max(1, ko))).clampLength(0, topSpeed);
}

function putOnMiddleLine(world: MonsterWorld, monster: MonsterRecord, z: number): void {
  monster.target.copy(monster.pos.set(0, world.nav.standAt(0, dropHeight, z), z));
  monster.ball?.v.set(0, 0, 0);
  // It stops at its next step, which tells the others.
  monster.moving = true;
  monster.lastSend = 0;
}

function referee(
  world: MonsterWorld,
  monster: MonsterRecord,
  ball: NonNullable<MonsterRecord["ball"]>,
  now: number,
) {
  const { x, z } = monster.pos;
  if (ball.goalAt !== 0) {
    if (now < ball.goalAt + cheeringSeconds) return;
    ball.goalAt = 0;
    putOnMiddleLine(world, monster, 0);
  } else if (Math.abs(x) <= field.goalHalfWidth && Math.abs(z) >= field.goalLine) {
    ball.goalAt = now;
    ball.v.set(0, 0, 0);
    // The script counts the sides along its own z, which runs the other way.
    world.hooks.onScript?.("onSmashGoal", z < 0 ? 1 : 2);
  } else if (Math.abs(x) > field.halfWidth || Math.abs(z) > field.halfLength) {
    putOnMiddleLine(world, monster, clamp(z, -field.throwIn, field.throwIn));
    world.hooks.onScript?.("onOutOfBound");
  }
}

export function roll(world: MonsterWorld, monster: MonsterRecord, dt: number, now: number): void {
  const { ball } = monster;
  if (!ball) return;
  if (monster.name.startsWith("SmashBall")) referee(world, monster, ball, now);
  const speed = ball.v.multiplyScalar(Math.max(0, 1 - dt)).length();
  const dir = speed < 0.1 ? null : way.copy(ball.v).divideScalar(speed);
  if (!drive(world, monster, dir, speed, dt, now)) ball.v.set(0, 0, 0);
}
