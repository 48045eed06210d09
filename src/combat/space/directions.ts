// Directions and offsets as a fighter means them: ahead, to his right, away from somebody.
import { Quaternion, Vector3 } from "three";
import type { Point } from "../../world/space";

export const upAxis: Readonly<Vector3> = new Vector3(0, 1, 0);

export const yawTurn = (yaw: number): Quaternion => new Quaternion().setFromAxisAngle(upAxis, yaw);

export const forward = (yaw: number, out = new Vector3()): Vector3 =>
  out.set(Math.sin(yaw), 0, Math.cos(yaw));

/** An offset of somebody who faces `yaw`: x to his right, y up, z ahead. */
export function localOffset(x: number, y: number, z: number, yaw: number, out = new Vector3()): Vector3 {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  return out.set(z * sin - x * cos, y, z * cos + x * sin);
}

/** The unit direction between two points; the way that `yaw` faces when they are all but the same. */
export function directionTo(
  from: Readonly<Point>,
  to: Readonly<Point>,
  yaw: number,
  out = new Vector3(),
): Vector3 {
  out.set(to.x - from.x, to.y - from.y, to.z - from.z);
  return out.length() < 0.001 ? forward(yaw, out) : out.normalize();
}

/** The same on the ground. */
export function flatDirectionTo(
  from: Readonly<Point>,
  to: Readonly<Point>,
  yaw: number,
  out = new Vector3(),
): Vector3 {
  out.set(to.x - from.x, 0, to.z - from.z);
  return out.length() < 0.001 ? forward(yaw, out) : out.normalize();
}

export const raised = ({ x, y, z }: Readonly<Point>, height: number): Vector3 =>
  new Vector3(x, y + height, z);
