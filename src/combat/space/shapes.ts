// Whether a body stands in a shape on the ground. Margins are the body's own width; nothing here makes garbage.
import type { Vector3 } from "three";
import { clamp } from "../../core/numbers";
import type { Flat, Point } from "../../world/space";

/** A player as shapes and rays see him: an upright cylinder. */
export const playerRadius = 0.5;
export const playerHeight = 2;

export const flatDistanceSq = (a: Readonly<Flat>, b: Readonly<Flat>): number =>
  (a.x - b.x) ** 2 + (a.z - b.z) ** 2;

export const flatDist = (a: Readonly<Flat>, b: Readonly<Flat>): number => Math.sqrt(flatDistanceSq(a, b));

/**
 * The same for loops over all bodies. The engine reads slowly, and makes garbage, where it has seen many kinds of
 * points; here it only sees vectors.
 */
export function vectorGapSq(a: Readonly<Vector3>, b: Readonly<Vector3>): number {
  const x = a.x - b.x;
  const z = a.z - b.z;
  return x * x + z * z;
}

/** A shape of some height reaches that far above its base and half as far below. The body stands at `y`. */
export const inBand = (y: number, baseY: number, height: number, bodyHeight = playerHeight): boolean =>
  y <= baseY + height && y + bodyHeight >= baseY - 0.5 * height;

/** Seen from above, without a band. */
export const inDisc = (p: Readonly<Flat>, centre: Readonly<Flat>, radius: number, margin = 0): boolean =>
  radius + margin > 0 && flatDistanceSq(p, centre) < (radius + margin) ** 2;

/** A disc with its band. */
export const inArea = (
  p: Readonly<Point>,
  centre: Readonly<Point>,
  radius: number,
  height: number,
  margin = 0,
): boolean => inDisc(p, centre, radius, margin) && inBand(p.y, centre.y, height);

export interface Wedge {
  readonly origin: Readonly<Point>;
  /** Of any length. */
  readonly dir: Readonly<Flat>;
  readonly range: number;
  /** From edge to edge, in degrees. */
  readonly angle: number;
  readonly height: number;
}

/** The margin widens the range, not the angle. */
export function inWedge(p: Readonly<Point>, wedge: Wedge, margin = 0): boolean {
  const { origin, dir } = wedge;
  if (!inArea(p, origin, wedge.range, wedge.height, margin)) return false;
  const x = p.x - origin.x;
  const z = p.z - origin.z;
  if (Math.hypot(x, z) < 0.001) return true;
  const off = Math.abs(Math.atan2(x * dir.z - z * dir.x, x * dir.x + z * dir.z));
  return off <= (wedge.angle * Math.PI) / 360;
}

export interface Trapezoid {
  readonly start: Readonly<Point>;
  readonly yaw: number;
  /** Half of the width at the start and at the far end. */
  readonly near: number;
  readonly far: number;
  readonly length: number;
  readonly height: number;
}

export function inTrapezoid(p: Readonly<Point>, shape: Trapezoid, margin = 0): boolean {
  const { start, near, far, length } = shape;
  if (!inBand(p.y, start.y, shape.height)) return false;
  const x = p.x - start.x;
  const z = p.z - start.z;
  const sin = Math.sin(shape.yaw);
  const cos = Math.cos(shape.yaw);
  const along = x * sin + z * cos;
  if (along <= -margin || along >= length + margin) return false;
  const share = length > 0 ? clamp(along / length, 0, 1) : 0;
  return Math.abs(x * cos - z * sin) < near + (far - near) * share + margin;
}

/** Whether a flying ball touches a body that stands at `base`. */
export const touchesBody = (
  ball: Readonly<Vector3>,
  ballRadius: number,
  base: Readonly<Vector3>,
  radius: number,
  height: number,
): boolean =>
  vectorGapSq(ball, base) < Math.max(0, radius + ballRadius) ** 2 &&
  ball.y > base.y - ballRadius &&
  ball.y < base.y + height + ballRadius;
