// The time and the speed limits of players and their mounts.
import { pageClock } from "../../core/clock";
import { clamp } from "../../core/numbers";

/** The page clock in seconds. */
export const seconds = (): number => pageClock.now() / 1000;

/** How buffs scale a speed; at 0 nothing moves, which each caller tests. */
export const speedScale = (speedMul: number): number => clamp(speedMul, 0.1, 2);

/** m/s when no body, mount or character record gives a run speed. */
export const defaultRunSpeed = 6.5;
/** The fastest that anybody walks or rides by himself, m/s. */
export const topSpeed = 12;
/** A slowing speed below this share of the run speed ends. */
export const stopSpeedFraction = 0.1;
