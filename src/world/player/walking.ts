// Moving on foot, and running as another body or on a mount that has no driving of its own.
import { clamp } from "../../core/numbers";
import { turnBetween, yawOf } from "../space";
import type { OwnState, StepResult } from "./controller";
import { walk } from "./ground";
import type { Heading } from "./input";
import { defaultRunSpeed, speedScale, stopSpeedFraction, topSpeed } from "./speed-limits";

const townRunSpeedRange = { least: 4, most: 8 } as const;
/** Races that walk at a low run speed instead of running slowly. */
export const walkingRaces: ReadonlySet<string> = new Set(["wlf", "cat"]);
export const walkingSpeed = 5;
/** Below this vertical speed a character is seen to fall. */
const fallingSpeedThreshold = -9.18;
/** Easing rates per second. */
export const walkAccel = 4;
const bodyTurnRate = 12;
const catTurnRate = 10;

export function runNow(player: OwnState): number {
  const own = player.bodyRun ?? player.drive?.run ?? player.runBase?.() ?? defaultRunSpeed;
  const run = own + player.runAdd;
  return player.town && player.bodyRun === null && !player.drive
    ? clamp(run, townRunSpeedRange.least, townRunSpeedRange.most)
    : run;
}

/** Everybody turns at once; only a cat's small turns are soft. */
function turnTo(player: OwnState, want: number, dt: number): void {
  const turn = turnBetween(player.yaw, want);
  if (player.avatar.race === "cat" && Math.cos(turn) > 0.5)
    player.yaw += turn * Math.min(1, catTurnRate * dt);
  else player.yaw = want;
}

/** Slows down, and stops at a crawl. */
function slowDown(player: OwnState, run: number, ease: number): void {
  player.moveSpeed -= player.moveSpeed * ease;
  if (player.moveSpeed < stopSpeedFraction * run) player.moveSpeed = 0;
}

export function applyRunLimits(player: OwnState, run: number, wants: boolean): void {
  const limits = player.runLimits;
  if (limits) {
    // This also ends a vehicle's reverse.
    if (limits.less) player.moveSpeed = clamp(player.moveSpeed, 0, Math.max(0, run - limits.less));
    if (wants && limits.cap != null) player.moveSpeed = Math.min(player.moveSpeed, limits.cap);
    if (wants && limits.floor != null) player.moveSpeed = Math.max(player.moveSpeed, limits.floor);
  }
  if (player.speedMul === 0) player.moveSpeed = 0;
}

const delta = { x: 0, z: 0 };

/** A step along a direction; a refused one drops the clicked target, so that nobody pushes against a wall for ever. */
function stepAlong(player: OwnState, heading: Heading, length: number, dt: number): boolean {
  const reach = heading.toTarget ? Math.min(length, heading.length) : length;
  delta.x = heading.x * reach;
  delta.z = heading.z * reach;
  const moved = walk(player, delta, dt);
  if (!moved) player.halt();
  return moved;
}

export function footStep(
  player: OwnState,
  dt: number,
  heading: Heading,
  run: number,
  wants: boolean,
  result: StepResult,
): void {
  const ease = Math.min(1, walkAccel * dt);
  const aim = clamp(run, 0, topSpeed);
  if (player.air) {
    if (player.vSpeed < fallingSpeedThreshold) player.moveSpeed -= player.moveSpeed * ease;
  } else if (wants) {
    player.moveSpeed += (aim - player.moveSpeed) * ease;
    turnTo(player, yawOf(heading.x, heading.z), dt);
  } else slowDown(player, run, ease);
  applyRunLimits(player, run, wants);

  let speed = 0;
  result.moved = false;
  if (heading.length > 0 && !player.air && player.moveSpeed > 0 && player.speedMul > 0) {
    speed = player.moveSpeed * speedScale(player.speedMul);
    result.moved = stepAlong(player, heading, speed * dt, dt);
  }
  // Others are told the speed aimed at: they ease toward it by themselves.
  result.speed = wants ? aim * speedScale(player.speedMul) : speed;
  result.sx = heading.x;
  result.sz = heading.z;
  result.tell = false;
}

export function bodyRunStep(
  player: OwnState,
  dt: number,
  heading: Heading,
  run: number,
  result: StepResult,
): void {
  result.moved = false;
  result.speed = 0;
  result.sx = heading.x;
  result.sz = heading.z;
  result.tell = false;
  if (heading.length === 0 || heading.still) return;
  result.speed = run * player.speedMul;
  if (player.air) player.halt();
  else result.moved = stepAlong(player, heading, result.speed * dt, dt);
  const want = yawOf(heading.x, heading.z);
  player.yaw += turnBetween(player.yaw, want) * Math.min(1, bodyTurnRate * dt);
}

/** The clip of somebody in the air: falling once the fall is one, else what he did before. */
export function airClip(player: OwnState, fallSpeed: number): string {
  if (fallSpeed < fallingSpeedThreshold && player.avatar.clips.has("falling")) return "falling";
  return player.anim && player.anim !== "busy" ? player.anim : "root";
}

export function footClip(player: OwnState, wants: boolean, run: number): string {
  if (!wants) return "root";
  return run <= walkingSpeed && walkingRaces.has(player.avatar.race) ? "walk" : "run";
}

/** Plays a base clip when it isn't the one chosen last. "busy" leaves the body to a skill. */
export function showClip(player: OwnState, clip: string): void {
  if (clip === player.anim) return;
  if (clip !== "busy") player.avatar.play(clip, { fade: clip === "run" || clip === "falling" ? 0.05 : 0.2 });
  player.anim = clip;
}
