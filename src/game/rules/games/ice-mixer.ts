// The ice mixer's crank: the faster it goes round, the better the prize. The server replays the speed by the same rule.
import { clamp } from "../../../core/numbers";

// biome-ignore format: from the slowest to the fastest
export const iceMixerPrizes = [
  "d_ice1", "m_ice1", "m_gas4", "f_bmb6", "m_bro7", "m_fab13", "m_ice2",
  "d_dst8", "m_ice3", "f_qmp2", "c_all21", "c_all22", "p_sim1",
] as const;
export const iceMixerSeconds = 30;
/** In Jil. */
export const iceMixerFee = 5;

const topSpeed = 60;

/** The speed after some seconds. Who turns too fast loses it all. */
export function slowDown(speed: number, dt: number): number {
  const kept = speed > topSpeed ? 0 : speed;
  return clamp(kept - Math.min(1 + 0.05 * kept, 2) * dt, 0, topSpeed);
}

export const prizeAt = (speed: number): number =>
  clamp(Math.trunc((Math.trunc(speed) - 3) / 5), 0, iceMixerPrizes.length - 1);

/** From the crank's centre to its handle, of length 1; y grows downwards. */
export interface Handle {
  x: number;
  y: number;
}

/** Drags the handle by a movement of the pointer, clockwise only. True when it has passed the top. */
export function dragHandle(handle: Handle, dx: number, dy: number, dt: number): boolean {
  const scale = (30 * dt) / (Math.hypot(dx, dy) || Number.POSITIVE_INFINITY);
  const nearTop = handle.x < 0 && handle.y < 0;
  let { x, y } = handle;
  x += y < 0 ? clamp(-y * dx * scale, 0, 1) : clamp(y * dx * scale, -1, 0);
  y += x > 0 ? clamp(x * dy * scale, 0, 1) : clamp(-x * dy * scale, -1, 0);
  const length = Math.hypot(x, y);
  handle.x = x / length;
  handle.y = y / length;
  return nearTop && handle.x >= 0;
}
