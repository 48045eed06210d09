// How mounts are steered: their driving record, the stick, and the rate of a turn.
import { MathUtils } from "three";
import { turnBetween, yawOf } from "../space";
import type { OwnState } from "./controller";

/** How a mount drives. Turn rates are degrees a tick of 1/60 s. */
export interface DriveSpec {
  /** Run speed, m/s. */
  run?: number;
  /** Easing rate of the speed under throttle. */
  accel?: number;
  turn?: number;
  /** Turn rate on the spot. */
  spin?: number;
  /** Shows "walk" at low speed. */
  walk?: boolean;
  /** The clip while coasting: the last one, walk or run by speed, or run. */
  coast?: "keep" | "pick" | "run";
  /** The back key drives backwards. */
  reverse?: boolean;
  /** The least speed for a jump. */
  jump?: number;
  /** A jump is this much faster than the run. */
  leap?: number;
  /** A radial blur shows at speed. */
  blur?: boolean;
  /** The least speed for a float. */
  float?: number;
  /** Moves like a character on foot. */
  hero?: boolean;
  boat?: boolean;
  /** Boat: the way leads the bow by these degrees while steering. */
  curve?: number;
  /** Boat: decay rate of the speed between strokes. */
  glide?: number;
  /** Boat: the steepest rise of the ground that it can move up, in degrees. */
  slope?: number;
  /** Stands still; the movement keys aim. */
  turret?: boolean;
}

const stickIdle = 0.05;
/** Toward a clicked target, a mount sets off once it lies within this cosine ahead. */
export const aheadCosine = 0.5;

export const stickAxis = (value: number): number => (Math.abs(value) < stickIdle ? 0 : value);

/** Turns the player by a steering value (right is positive); the rate is in degrees a tick. */
export function steer(player: OwnState, rate: number, h: number, dt: number): void {
  player.yaw -= MathUtils.degToRad(rate) * h * dt * 60;
}

/** The turn that leads to the clicked target; null without one, and once it is within reach. */
export function turnToTarget(player: OwnState, reach: number): number | null {
  const { target, pos } = player;
  if (!target) return null;
  const x = target.x - pos.x;
  const z = target.z - pos.z;
  if (Math.hypot(x, z) < reach) {
    player.halt();
    return null;
  }
  return turnBetween(player.yaw, yawOf(x, z));
}

/** The steering value for a turn. One smaller than the turn of a tick would swing to and fro. */
export const steeringFor = (turn: number, { turn: rate = 0 }: DriveSpec): number =>
  Math.abs(turn) > MathUtils.degToRad(rate) ? -Math.sign(turn) : 0;
