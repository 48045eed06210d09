// Distances and directions of a town's plan. Plans are drawn in content space: x to the east, z to the north.

export type Spot = readonly [x: number, z: number];

/** Metres from a place to the border of a shape, below 0 inside. */
export type Shape = (x: number, z: number) => number;

export const circle =
  (x: number, z: number, radius: number): Shape =>
  (px, pz) =>
    Math.hypot(px - x, pz - z) - radius;

export const oval =
  (x: number, z: number, rx: number, rz: number, turn = 0): Shape =>
  (px, pz) => {
    const [c, s] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
    const u = ((px - x) * c + (pz - z) * s) / rx;
    const v = (-(px - x) * s + (pz - z) * c) / rz;
    const k0 = Math.hypot(u, v);
    const k1 = Math.hypot(u / rx, v / rz);
    return k1 < 1e-6 ? -Math.min(rx, rz) : (k0 * (k0 - 1)) / k1;
  };

/** A box with round corners, turned by degrees. */
export const rectangle =
  (x: number, z: number, wide: number, deep: number, turn = 0, round = 0): Shape =>
  (px, pz) => {
    const [c, s] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
    const u = Math.abs((px - x) * c + (pz - z) * s) - wide / 2 + round;
    const v = Math.abs(-(px - x) * s + (pz - z) * c) - deep / 2 + round;
    return Math.hypot(Math.max(0, u), Math.max(0, v)) + Math.min(0, Math.max(u, v)) - round;
  };

/** A lane along its middle line; the corners are rounded by drawing it as a soft curve. */
export function lane(points: readonly Spot[], width: number): Shape {
  const line = curve(points);
  return (x, z) => {
    let best = 1e9;
    for (let i = 0; i + 1 < line.length; i++) best = Math.min(best, toSegment(x, z, line[i], line[i + 1]));
    return best - width / 2;
  };
}

export const union =
  (...shapes: readonly Shape[]): Shape =>
  (x, z) =>
    Math.min(...shapes.map((shape) => shape(x, z)));

/** What lies between two distances round a shape: kerbs, shores, rings. */
export const rim =
  (shape: Shape, from: number, to: number): Shape =>
  (x, z) => {
    const d = shape(x, z);
    return Math.max(from - d, d - to);
  };

function toSegment(x: number, z: number, a: Spot = [0, 0], b: Spot = a): number {
  const [dx, dz] = [b[0] - a[0], b[1] - a[1]];
  const t = Math.min(1, Math.max(0, ((x - a[0]) * dx + (z - a[1]) * dz) / (dx * dx + dz * dz || 1)));
  return Math.hypot(x - a[0] - dx * t, z - a[1] - dz * t);
}

/** A soft curve through the points, as short straight pieces. */
export function curve(points: readonly Spot[], pieces = 8): Spot[] {
  const at = (i: number): Spot => points[Math.min(points.length - 1, Math.max(0, i))] ?? [0, 0];
  const out: Spot[] = [];
  for (let i = 0; i + 1 < points.length; i++) {
    const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    for (let k = 0; k < pieces; k++) {
      const t = k / pieces;
      const of = (axis: 0 | 1) =>
        0.5 *
        (2 * b[axis] +
          (c[axis] - a[axis]) * t +
          (2 * a[axis] - 5 * b[axis] + 4 * c[axis] - d[axis]) * t * t +
          (3 * b[axis] - a[axis] - 3 * c[axis] + d[axis]) * t ** 3);
      out.push([of(0), of(1)]);
    }
  }
  out.push(at(points.length - 1));
  return out;
}

export const smooth = (from: number, to: number, value: number): number => {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
};

export const blend = (a: number, b: number, t: number): number => a + (b - a) * t;

/** Degrees about y that turn a thing whose front is +z in the scene towards a spot of the plan. */
export const towards = (from: Spot, to: Spot): number =>
  (Math.atan2(to[0] - from[0], -(to[1] - from[1])) * 180) / Math.PI;

/** Gentle waves without any pattern that the eye could find. */
export const rolling = (x: number, z: number, seed = 0): number =>
  Math.sin(x * 0.061 + seed) * Math.cos(z * 0.053 - seed * 1.7) * 0.6 +
  Math.sin(x * 0.113 + z * 0.097 + seed * 2.3) * 0.3 +
  Math.cos(x * 0.023 - z * 0.031 + seed * 0.9) * 0.5;
