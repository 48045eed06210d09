// Times and limits as the player's files count them.
import { pageClock } from "../../core/clock";

/** The page clock in seconds. */
export const seconds = (): number => pageClock.now() / 1000;

export const clamp = (value: number, low: number, high: number): number =>
  Math.min(high, Math.max(low, value));

/** How buffs scale a speed; at 0 nothing moves, which each caller tests. */
export const speedScale = (speedMul: number): number => clamp(speedMul, 0.1, 2);

/** The fastest that anybody walks or rides by himself, m/s. */
export const topSpeed = 12;
/** A slowing speed below this share of the run speed ends. */
export const stopSpeedFraction = 0.1;
