// How the lucky wheel turns to the slice that the server has drawn. Angles are degrees, clockwise from the top.
import { clamp01, lerp } from "../../../core/numbers";

const windUp = { time: 220, pause: 230, degrees: 8 };
const turnTime = 4200;
/** In ms from the wind-up until the prize is told. */
export const spinTime = windUp.pause + turnTime + 50;

const withinTurn = (angle: number): number => ((angle % 360) + 360) % 360;

export const sliceUnderPointer = (rotation: number, slices: number): number =>
  Math.floor(withinTurn(-rotation) / (360 / slices));

/** Five turns and a part of one, ending in the middle 60 % of the slice; `chance` says where. */
export function wheelTarget(from: number, slice: number, slices: number, chance: number): number {
  const point = ((slice + 0.5 + (chance - 0.5) * 0.6) * 360) / slices;
  return from + 1800 + withinTurn(-point - from);
}

const bezier = (t: number, first: number, second: number): number =>
  3 * t * (1 - t) * ((1 - t) * first + t * second) + t ** 3;

/** The curve cubic-bezier(0.12, 0.66, 0.1, 1): a quick start and a long roll. */
function rollOut(part: number): number {
  if (part >= 1) return 1;
  let t = 0;
  for (let step = 0.5; step > 1e-6; step /= 2) if (bezier(t + step, 0.12, 0.1) <= part) t += step;
  return bezier(t, 0.66, 1);
}

/** The rotation so many ms into a spin. */
export function rotationAt(ms: number, from: number, target: number): number {
  const back = from - windUp.degrees;
  if (ms < windUp.pause) return lerp(from, back, clamp01(ms / windUp.time) ** 2);
  return lerp(back, target, rollOut((ms - windUp.pause) / turnTime));
}
