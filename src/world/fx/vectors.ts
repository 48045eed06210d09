// Moving vectors about, for code that does it thousands of times in a frame. The methods of three.js for this have seen
// so many kinds of points and lists that each number which passes through them becomes garbage.
import type { Vector3 } from "three";

export function copyVector(from: Readonly<Vector3>, to: Vector3): Vector3 {
  to.x = from.x;
  to.y = from.y;
  to.z = from.z;
  return to;
}

export function readVector(list: Float64Array | readonly number[], at: number, to: Vector3): Vector3 {
  to.x = list[at];
  to.y = list[at + 1];
  to.z = list[at + 2];
  return to;
}

export function writeVector(from: Readonly<Vector3>, list: Float64Array | Float32Array, at: number): void {
  list[at] = from.x;
  list[at + 1] = from.y;
  list[at + 2] = from.z;
}
