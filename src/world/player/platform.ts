// Standing on a scene object that moves: its change since the last frame carries whoever stands on it.
import { Matrix4, type Object3D } from "three";
import type { OwnState } from "./controller";

export interface PlatformRider {
  rideOn?: Object3D | null;
  /** The object's place at the last frame. */
  rideAt?: Matrix4 | null;
}

const change = new Matrix4();

/** The object's change since the last frame, or null. The matrix is only valid until the next call. */
export function platformMotion(rider: PlatformRider): Matrix4 | null {
  const { rideOn, rideAt } = rider;
  if (!rideOn) return null;
  rideOn.updateWorldMatrix(true, false);
  const now = rideOn.matrixWorld;
  if (!rideAt) {
    rider.rideAt = now.clone();
    return null;
  }
  if (rideAt.equals(now)) return null;
  change.copy(rideAt).invert().premultiply(now);
  rideAt.copy(now);
  return change;
}

/** The turn of a change about the vertical axis. */
export const turnOf = (matrix: Matrix4): number =>
  Math.atan2(matrix.elements[8] ?? 0, matrix.elements[0] ?? 1);

/** Carries the player along. Answers whether it moved him. */
export function rideStep(player: OwnState): boolean {
  const motion = platformMotion(player);
  if (!motion) return false;
  player.pos.applyMatrix4(motion);
  player.yaw += turnOf(motion);
  return true;
}
