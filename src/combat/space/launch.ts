// In which direction to throw something so that it comes down at a point.
import { Vector3 } from "three";
import type { Point } from "../../world/space";
import { gravity } from "./flight";
import { flatDist } from "./shapes";

/** A metre short of the farthest throw. */
const inReach = (distance: number, speed: number): boolean => distance < speed ** 2 / gravity - 1;

/** The unit direction that leans from the vertical toward `to`, by radians. */
function leaningToward(from: Readonly<Point>, to: Readonly<Point>, lean: number): Vector3 {
  const distance = flatDist(from, to);
  if (distance < 1e-6) return new Vector3(0, Math.cos(lean) < 0 ? -1 : 1, 0);
  const flat = Math.sin(lean) / distance;
  return new Vector3((to.x - from.x) * flat, Math.cos(lean), (to.z - from.z) * flat);
}

/** The low arc. What is out of reach is thrown at about 24 degrees. */
export function throwDirection(from: Readonly<Point>, to: Readonly<Point>, speed: number): Vector3 {
  const distance = flatDist(from, to);
  if (!inReach(distance, speed)) return leaningToward(from, to, 1.15);
  const rise = to.y - from.y;
  const room = speed ** 4 - (gravity * distance) ** 2 + 2 * gravity * speed ** 2 * Math.max(0, rise);
  let lean = Math.atan2(speed ** 2 + Math.sqrt(Math.max(0, room)), gravity * distance);
  // What is not above the thrower is aimed at more directly.
  if (rise < 0.1) lean += lean - lean * Math.cos(2 * Math.atan2(rise, distance)) + (0.1 * distance) / speed;
  return leaningToward(from, to, lean);
}

/** The high arc. What is out of reach is thrown at about 61 degrees. */
export function lobDirection(from: Readonly<Point>, to: Readonly<Point>, speed: number): Vector3 {
  const distance = flatDist(from, to);
  const lean = inReach(distance, speed) ? 0.5 * Math.asin((distance * gravity) / speed ** 2) : 0.5;
  return leaningToward(from, to, lean);
}
