// Movement that doesn't come from walking: jumps, knock-back and throws, and the steps of skills.
import { actionHeld } from "../../core/bindings";
import { type Flat, yawDirection, yawOf } from "../space";
import type { OwnState } from "./controller";
import { dropWhereGroundEnds, gravity, groundStickSpeed, topFallSpeed } from "./ground";
import { axis, cameraDirection } from "./input";
import { seconds, speedScale } from "./speed-limits";
import { settleBody } from "./stair-easing";

export interface Jump {
  /** Seconds since the start. */
  t: number;
  /** The facing at the start. */
  dir: Flat;
  speed: number;
}

/** How a skill lets the player steer while its timeline runs. */
export interface Steer {
  speed: number;
  /** Radians per second: the keys only turn the body. Without it they drive it freely. */
  turn?: number;
  /** The highest speed of free steering, else the run speed. */
  max?: number;
}

const jumpDuration = 0.8;
const jumpHeight = 1.8;
const jumpCooldown = 2;
/** Late in a jump the feet still clear this much. */
const jumpLeastLift = 0.6;

const forceTick = 1 / 60;
const forceMost = 0.25;
const steerRate = 4;

/** Starts a jump. Answers true, false, or a text that says why not. */
export function jump(player: OwnState): boolean | string {
  const now = seconds();
  if (player.jumping || player.flight || player.air || now < player.jumpReady) return false;
  const { drive } = player;
  if (drive?.jump !== undefined) {
    if (player.moveSpeed < drive.jump) return "Not enough speed to jump";
    if (player.sideHit) return "Not enough room to jump";
  } else if (!player.running) return false;
  const run = player.runNow();
  player.jumping = {
    t: 0,
    dir: yawDirection(player.yaw),
    speed: drive?.leap !== undefined ? run + drive.leap : 2 * run,
  };
  player.jumpReady = now + jumpCooldown;
  return true;
}

const delta = { x: 0, z: 0 };

export function jumpStep(player: OwnState, dt: number): void {
  const { jumping } = player;
  if (!jumping) return;
  jumping.t = Math.min(jumpDuration, jumping.t + dt);
  const part = jumping.t / jumpDuration;
  const height = jumpHeight * 4 * part * (1 - part);
  if (player.speedMul > 0) {
    const step = jumping.speed * speedScale(player.speedMul) * dt;
    delta.x = jumping.dir.x * step;
    delta.z = jumping.dir.z * step;
    // The rays start higher, so a jump clears low walls and comes down on top of them.
    player.nav.move(player.pos, delta, part < 0.5 ? jumpHeight : Math.max(height, jumpLeastLift));
  }
  if (part >= 1) {
    player.jumping = null;
    if (player.drive) player.moveSpeed = jumping.speed;
  }
  player.moving = true;
  settleBody(player, dt);
  player.placeAvatar(height);
  player.advanceAvatar(dt);
  player.sync(true, jumping.dir.x, jumping.dir.z);
  player.camera.update(dt);
}

/** A barred knock-back creeps up to what bars it, in eighths. */
function creep(player: OwnState): boolean {
  delta.x = player.force.x / 8;
  delta.z = player.force.z / 8;
  let moved = false;
  for (let i = 0; i < 8 && !player.blocked?.(player.pos, delta); i++) {
    moved = player.walk(delta, forceTick) || moved;
  }
  player.force.x = 0;
  player.force.z = 0;
  return moved;
}

function pushTick(player: OwnState): boolean {
  const { force, weight } = player;
  force.multiplyScalar(1 - (weight >= 1 ? Math.min(1, 0.25 + 0.01 * weight) : 0.11));
  if (force.length() < 0.01) force.set(0, 0, 0);
  let acted = false;
  if (force.x !== 0 || force.z !== 0) {
    if (player.blocked?.(player.pos, force)) acted = creep(player);
    else acted = player.walk(force, forceTick);
  }
  if (force.y !== 0 || player.thrown > 0) {
    if (player.thrown === 0) player.thrownVy = groundStickSpeed;
    player.thrown = Math.max(0, player.thrown + force.y + player.thrownVy * forceTick);
    player.thrownVy = player.thrown > 0 ? Math.max(-topFallSpeed, player.thrownVy - gravity * forceTick) : 0;
    acted = true;
  }
  return acted;
}

/** Knock-back, in fixed ticks. Answers whether it moved the character. */
export function pushStep(player: OwnState, dt: number): boolean {
  const { force } = player;
  if (force.x === 0 && force.y === 0 && force.z === 0 && player.thrown === 0) {
    player.forceT = 0;
    return false;
  }
  player.forceT = Math.min(forceMost, player.forceT + dt);
  let acted = false;
  while (player.forceT >= forceTick - 0.000001) {
    player.forceT -= forceTick;
    acted = pushTick(player) || acted;
  }
  return acted;
}

/** The keys drive the body in place of the timeline's own steps. */
function steerFreely(player: OwnState, steer: Steer, run: number, dt: number, out: Flat): void {
  const { keys } = player;
  const sign = player.reverse ? -1 : 1;
  const free = player.enabled && !actionHeld(keys, "still");
  const across = free ? sign * axis(keys, "right", "left") : 0;
  const back = free ? sign * axis(keys, "back", "forward") : 0;
  const ease = Math.min(1, steerRate * dt);
  if (across !== 0 || back !== 0) {
    cameraDirection(player, across, back, out);
    player.yaw = yawOf(out.x, out.z);
    steer.speed += ((steer.max ?? run * player.speedMul) - steer.speed) * ease;
  } else steer.speed -= steer.speed * ease;
  if (player.speedMul === 0) steer.speed = 0;
  out.x = Math.sin(player.yaw) * steer.speed * dt;
  out.z = Math.cos(player.yaw) * steer.speed * dt;
}

const step = { x: 0, z: 0 };

/** One frame of a running skill timeline. */
export function skillStep(player: OwnState, dt: number, pushed: boolean): void {
  const { keys, motion } = player;
  const steer = motion.run?.steer;
  const run = player.runNow();
  if (steer?.turn !== undefined && player.enabled && !actionHeld(keys, "still")) {
    player.yaw -= steer.turn * dt * axis(keys, "right", "left") * (player.reverse ? -1 : 1);
  }
  const { busyUntil } = player;
  const root = motion.step(dt, player.yaw, player.speedMul, run);
  step.x = root?.x ?? 0;
  step.z = root?.z ?? 0;
  if (steer && steer.turn === undefined && motion.active) steerFreely(player, steer, run, dt, step);

  const length = Math.hypot(step.x, step.z);
  const moved = length > 0 && !player.blocked?.(player.pos, step) && player.walk(step, dt);
  if (!moved && !pushed && !player.floating && !player.air) dropWhereGroundEnds(player, dt);
  const fell = player.fall(dt);
  if (!motion.active) {
    // The end of a motion may have started something new.
    if (player.busyUntil === busyUntil) player.busyUntil = 0;
    player.anim = null;
    player.moveSpeed = 0;
  }
  player.moving = moved;
  player.running = false;
  settleBody(player, dt);
  player.placeAvatar();
  player.advanceAvatar(dt);
  if (!moved && fell) player.sync(true, Math.sin(player.yaw), Math.cos(player.yaw), 0);
  else if (length > 0) player.sync(moved, step.x / length, step.z / length, length / dt);
  else player.sync(moved, 0, 0, 0);
  player.camera.update(dt);
}
