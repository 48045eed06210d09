// The triangles of one geometry, sorted into boxes within boxes, so that a ray meets only a few of them.
// Casting makes no garbage: all bodies of a place ask for the ground every frame.
import { BackSide, Box3, type BufferGeometry, DoubleSide, type Matrix4, type Side, Vector3 } from "three";

const leafSize = 6;

interface WorldRay {
  readonly from: Readonly<Vector3>;
  readonly direction: Readonly<Vector3>;
  readonly near: number;
  readonly distance: number;
}

/** A ray in the geometry's own frame. Its direction may have any length; distances count in that length. */
export class LocalRay {
  x = 0;
  y = 0;
  z = 0;
  dirX = 0;
  dirY = 0;
  dirZ = 0;
  /** One over the direction. */
  perX = 0;
  perY = 0;
  perZ = 0;
  near = 0;
  far = 0;

  /** Takes a ray of another frame, through the matrix that leads into this one. */
  set({ from, direction, near, distance }: WorldRay, into: Matrix4): void {
    const m = into.elements;
    this.x = m[0] * from.x + m[4] * from.y + m[8] * from.z + m[12];
    this.y = m[1] * from.x + m[5] * from.y + m[9] * from.z + m[13];
    this.z = m[2] * from.x + m[6] * from.y + m[10] * from.z + m[14];
    this.dirX = m[0] * direction.x + m[4] * direction.y + m[8] * direction.z;
    this.dirY = m[1] * direction.x + m[5] * direction.y + m[9] * direction.z;
    this.dirZ = m[2] * direction.x + m[6] * direction.y + m[10] * direction.z;
    // Nothing can be divided by 0. A named constant here would put all three numbers on the heap.
    this.perX = 1 / (this.dirX || 1e-30);
    this.perY = 1 / (this.dirY || 1e-30);
    this.perZ = 1 / (this.dirZ || 1e-30);
    this.near = near;
    this.far = distance;
  }
}

/** Boxes are this much larger than what they hold, so that no ray runs exactly along their sides. */
const boxMargin = 1e-4;

/** What is being measured while a tree is built. */
const low = new Float64Array(3);
const high = new Float64Array(3);

const plane = new Vector3();

export class TriangleTree {
  /** Nine numbers a triangle. */
  readonly corners: Float32Array;
  /** The box round everything; an empty one without triangles. */
  readonly bounds = new Box3();
  /** Low corner and high corner of each box. The first child follows its parent. */
  private readonly boxes: number[] = [];
  /** For each box its second child, or -1 for a leaf; and a leaf's first triangle and their number. */
  private readonly links: number[] = [];
  /** Boxes still to be looked at during a cast. */
  private readonly stack: number[] = [];

  constructor(geometry: BufferGeometry) {
    this.corners = cornersOf(geometry);
    const count = this.corners.length / 9;
    if (count === 0) return;
    this.build(0, count);
    this.bounds.min.fromArray(this.boxes, 0);
    this.bounds.max.fromArray(this.boxes, 3);
  }

  /** The direction that a triangle's front faces, of any length. */
  normal(triangle: number, out: Vector3): Vector3 {
    const c = this.corners;
    const at = triangle * 9;
    const ax = c[at + 3] - c[at];
    const ay = c[at + 4] - c[at + 1];
    const az = c[at + 5] - c[at + 2];
    const bx = c[at + 6] - c[at];
    const by = c[at + 7] - c[at + 1];
    const bz = c[at + 8] - c[at + 2];
    return out.set(ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx);
  }

  /** The nearest triangle that the ray hits from a drawn side, or -1. Sets the ray's `far` to its distance. */
  cast(ray: LocalRay, side: Side): number {
    const { boxes, links, stack } = this;
    let found = -1;
    let waiting = 0;
    if (boxes.length > 0) stack[waiting++] = 0;
    while (waiting > 0) {
      const box = stack[--waiting];
      // Boxes wait on the stack, so a nearer hit may have come in the meantime.
      if (!enters(ray, boxes, box)) continue;
      const second = links[box * 3];
      if (second >= 0) {
        const meetsFirst = enters(ray, boxes, box + 1);
        const toFirst = entry[0];
        const meetsSecond = enters(ray, boxes, second);
        const firstIsNearer = meetsFirst && (!meetsSecond || toFirst <= entry[0]);
        if (meetsFirst && meetsSecond) stack[waiting++] = firstIsNearer ? second : box + 1;
        if (meetsFirst || meetsSecond) stack[waiting++] = firstIsNearer ? box + 1 : second;
        continue;
      }
      const from = links[box * 3 + 1];
      const to = from + links[box * 3 + 2];
      for (let triangle = from; triangle < to; triangle += 1)
        if (meets(ray, this.corners, triangle * 9, side)) found = triangle;
    }
    return found;
  }

  /** Whether the ray hits one triangle from a drawn side. Sets the ray's `far` to its distance. */
  castAt(triangle: number, ray: LocalRay, side: Side): boolean {
    return meets(ray, this.corners, triangle * 9, side);
  }

  /** False when no triangle reaches into a box; true also for one that only comes close. */
  mayTouch(space: Box3): boolean {
    return this.someNear(space, this.planeCuts);
  }

  /** Whether a test holds for one of the triangles that lie in or near a box. */
  someNear(space: Box3, test: (triangle: number, space: Box3) => boolean): boolean {
    const { boxes, links, stack } = this;
    const { min, max } = space;
    let waiting = 0;
    if (boxes.length > 0) stack[waiting++] = 0;
    while (waiting > 0) {
      const box = stack[--waiting];
      const at = box * 6;
      if (boxes[at] > max.x || boxes[at + 1] > max.y || boxes[at + 2] > max.z) continue;
      if (boxes[at + 3] < min.x || boxes[at + 4] < min.y || boxes[at + 5] < min.z) continue;
      if (links[box * 3] >= 0) {
        stack[waiting++] = box + 1;
        stack[waiting++] = links[box * 3];
        continue;
      }
      const from = links[box * 3 + 1];
      const to = from + links[box * 3 + 2];
      for (let triangle = from; triangle < to; triangle += 1) if (test(triangle, space)) return true;
    }
    return false;
  }

  /** Whether the plane of a triangle runs through a box. That of the ground under a body doesn't. */
  private readonly planeCuts = (triangle: number, { min, max }: Box3): boolean => {
    const { x, y, z } = this.normal(triangle, plane);
    const { corners } = this;
    const at = triangle * 9;
    const away =
      x * (min.x + max.x - 2 * corners[at]) +
      y * (min.y + max.y - 2 * corners[at + 1]) +
      z * (min.z + max.z - 2 * corners[at + 2]);
    const reach =
      Math.abs(x) * (max.x - min.x) + Math.abs(y) * (max.y - min.y) + Math.abs(z) * (max.z - min.z);
    return Math.abs(away) <= reach;
  };

  private build(from: number, to: number): void {
    const box = this.links.length / 3;
    this.links.push(-1, from, to - from);
    this.measure(from, to);
    for (let axis = 0; axis < 3; axis += 1) this.boxes.push(low[axis] - boxMargin);
    for (let axis = 0; axis < 3; axis += 1) this.boxes.push(high[axis] + boxMargin);
    if (to - from <= leafSize) return;
    const middle = this.split(from, to);
    this.build(from, middle);
    this.links[box * 3] = this.links.length / 3;
    this.build(middle, to);
  }

  /** Sets `low` and `high` to the corners of the box round some triangles. */
  private measure(from: number, to: number): void {
    low.fill(Number.POSITIVE_INFINITY);
    high.fill(Number.NEGATIVE_INFINITY);
    const { corners } = this;
    for (let i = from * 9; i < to * 9; i += 3) {
      for (let axis = 0; axis < 3; axis += 1) {
        const value = corners[i + axis];
        if (value < low[axis]) low[axis] = value;
        if (value > high[axis]) high[axis] = value;
      }
    }
  }

  /** Parts the triangles at the middle of their longest spread; in halves when that would leave one side empty. */
  private split(from: number, to: number): number {
    low.fill(Number.POSITIVE_INFINITY);
    high.fill(Number.NEGATIVE_INFINITY);
    for (let triangle = from; triangle < to; triangle += 1) {
      for (let axis = 0; axis < 3; axis += 1) {
        const centre = this.centre(triangle, axis);
        if (centre < low[axis]) low[axis] = centre;
        if (centre > high[axis]) high[axis] = centre;
      }
    }
    let axis = 0;
    for (let other = 1; other < 3; other += 1)
      if (high[other] - low[other] > high[axis] - low[axis]) axis = other;
    const border = (low[axis] + high[axis]) / 2;
    let next = from;
    for (let triangle = from; triangle < to; triangle += 1) {
      if (this.centre(triangle, axis) < border) this.swap(triangle, next++);
    }
    return next > from && next < to ? next : (from + to) >> 1;
  }

  /** Three times the middle of a triangle along an axis, which sorts as well. */
  private centre(triangle: number, axis: number): number {
    const at = triangle * 9 + axis;
    const { corners } = this;
    return corners[at] + corners[at + 3] + corners[at + 6];
  }

  private swap(a: number, b: number): void {
    if (a === b) return;
    for (let i = 0; i < 9; i += 1) {
      const kept = this.corners[a * 9 + i];
      this.corners[a * 9 + i] = this.corners[b * 9 + i];
      this.corners[b * 9 + i] = kept;
    }
  }
}

function cornersOf(geometry: BufferGeometry): Float32Array {
  const position = geometry.getAttribute("position");
  const { index } = geometry;
  const count = position ? (index?.count ?? position.count) : 0;
  const corners = new Float32Array((count - (count % 3)) * 3);
  for (let i = 0; i < corners.length / 3; i += 1) {
    const vertex = index ? index.getX(i) : i;
    corners[i * 3] = position.getX(vertex);
    corners[i * 3 + 1] = position.getY(vertex);
    corners[i * 3 + 2] = position.getZ(vertex);
  }
  return corners;
}

/** Where the ray entered the last box. An answered distance would be a new object for each box and ray. */
const entry = new Float64Array(1);
/** Rays that run along the seam of two triangles hit both rather than neither. */
const seam = 1e-6;

/** Whether the ray runs through a box. */
function enters(
  { x, y, z, perX, perY, perZ, near, far }: LocalRay,
  boxes: readonly number[],
  box: number,
): boolean {
  const at = box * 6;
  const x1 = (boxes[at] - x) * perX;
  const y1 = (boxes[at + 1] - y) * perY;
  const z1 = (boxes[at + 2] - z) * perZ;
  const x2 = (boxes[at + 3] - x) * perX;
  const y2 = (boxes[at + 4] - y) * perY;
  const z2 = (boxes[at + 5] - z) * perZ;
  const from = Math.max(near, Math.min(x1, x2), Math.min(y1, y2), Math.min(z1, z2));
  const to = Math.min(far, Math.max(x1, x2), Math.max(y1, y2), Math.max(z1, z2));
  entry[0] = from;
  return from <= to;
}

/** Whether the ray meets a triangle from a drawn side. It then reaches no farther. */
function meets(ray: LocalRay, corners: Float32Array, at: number, side: Side): boolean {
  const ax = corners[at];
  const ay = corners[at + 1];
  const az = corners[at + 2];
  const e1x = corners[at + 3] - ax;
  const e1y = corners[at + 4] - ay;
  const e1z = corners[at + 5] - az;
  const e2x = corners[at + 6] - ax;
  const e2y = corners[at + 7] - ay;
  const e2z = corners[at + 8] - az;
  const { dirX, dirY, dirZ } = ray;
  const px = dirY * e2z - dirZ * e2y;
  const py = dirZ * e2x - dirX * e2z;
  const pz = dirX * e2y - dirY * e2x;
  /** Positive when the ray meets the front. */
  const facing = e1x * px + e1y * py + e1z * pz;
  if (facing === 0 || (side !== DoubleSide && facing > 0 === (side === BackSide))) return false;
  const sx = ray.x - ax;
  const sy = ray.y - ay;
  const sz = ray.z - az;
  const u = (sx * px + sy * py + sz * pz) / facing;
  if (u < -seam || u > 1 + seam) return false;
  const qx = sy * e1z - sz * e1y;
  const qy = sz * e1x - sx * e1z;
  const qz = sx * e1y - sy * e1x;
  const v = (dirX * qx + dirY * qy + dirZ * qz) / facing;
  if (v < -seam || u + v > 1 + seam) return false;
  const distance = (e2x * qx + e2y * qy + e2z * qz) / facing;
  if (distance < ray.near || distance > ray.far) return false;
  ray.far = distance;
  return true;
}
