// Rays against bodies, which are upright cylinders, and against the map.
import { type Object3D, Vector3 } from "three";
import type { CollisionWorld } from "../../world/collision/collision";
import type { Point } from "../../world/space";

const tiny = 1e-9;

/**
 * How far a ray of unit direction goes until it is inside a cylinder: 0 from within, null for a miss. The pad makes the
 * cylinder longer at both ends.
 */
export function rayCylinder(
  from: Readonly<Point>,
  dir: Readonly<Point>,
  far: number,
  base: Readonly<Point>,
  radius: number,
  height: number,
  pad = 0,
): number | null {
  const x = from.x - base.x;
  const z = from.z - base.z;
  const flat = dir.x ** 2 + dir.z ** 2;
  const outside = x ** 2 + z ** 2 - radius ** 2;
  let entry = Number.NEGATIVE_INFINITY;
  let exit = Number.POSITIVE_INFINITY;
  if (flat > tiny) {
    const along = x * dir.x + z * dir.z;
    const disc = along ** 2 - flat * outside;
    if (disc < 0) return null;
    entry = (-along - Math.sqrt(disc)) / flat;
    exit = (-along + Math.sqrt(disc)) / flat;
  } else if (outside > 0) return null;
  const bottom = base.y - pad - from.y;
  const top = base.y + height + pad - from.y;
  if (Math.abs(dir.y) > tiny) {
    entry = Math.max(entry, Math.min(bottom / dir.y, top / dir.y));
    exit = Math.min(exit, Math.max(bottom / dir.y, top / dir.y));
  } else if (bottom > 0 || top < 0) return null;
  if (entry > exit || exit < 0 || entry > far) return null;
  return Math.max(0, entry);
}

export interface WallHit {
  readonly point: Vector3;
  /** Faces against the ray. */
  readonly normal: Vector3;
  readonly d: number;
  /** The mesh that was hit. */
  readonly hit: Object3D;
}

/** What rays need of the collision world. */
export type Walls = Pick<CollisionWorld, "surfaceBetween">;

const start = new Vector3();
const unit = new Vector3();
const end = new Vector3();

/** The first surface of the map along a direction of any length. Only a hit makes garbage. */
export function wallRay(
  walls: Walls | null,
  from: Readonly<Point>,
  dir: Readonly<Point>,
  far: number,
): WallHit | null {
  if (!walls) return null;
  start.copy(from);
  unit.copy(dir).normalize();
  const hit = walls.surfaceBetween(start, end.copy(start).addScaledVector(unit, Math.min(far, 1e6)), null);
  if (!hit) return null;
  const normal = hit.normal.clone();
  if (normal.dot(unit) > 0) normal.negate();
  return { point: hit.point.clone(), normal, d: hit.distance, hit: hit.object };
}
