// The few triangles over one small piece of the ground, in a flat list. Bodies ask about the same pieces frame after
// frame, and going through such a list is much quicker than climbing down the tree of every collider.
import { Box3, Vector3 } from "three";
import type { Collider, Probe } from "./collider";
import { wallNormalLimit } from "./collision-rules";

/** With more triangles the trees are quicker. */
const mostTriangles = 96;
/** Rounding never hides a triangle or a wall. */
const allowance = 0.001;
/** The low and the high corner of a triangle's box in the world, and its number in its collider. */
const rowLength = 7;

const around = new Box3();
const normal = new Vector3();

export class Patch {
  /** Walls come first. */
  private readonly rows: number[] = [];
  private readonly owners: Collider[] = [];
  private walls = 0;

  /** What some colliders have in a box of the world; null when that is too much. */
  static of(colliders: readonly Collider[], space: Box3): Patch | null {
    const patch = new Patch();
    const isCrowded = colliders.some((collider) =>
      collider.someNear(space, (number, triangle) => {
        around.makeEmpty().expandByPoint(triangle.a).expandByPoint(triangle.b).expandByPoint(triangle.c);
        if (around.expandByScalar(allowance).intersectsBox(space))
          patch.add(collider, number, Math.abs(triangle.getNormal(normal).y) < wallNormalLimit + allowance);
        return patch.owners.length > mostTriangles;
      }),
    );
    return isCrowded ? null : patch;
  }

  private add(owner: Collider, number: number, isWall: boolean): void {
    const { min, max } = around;
    const at = isWall ? this.walls++ : this.owners.length;
    this.rows.splice(at * rowLength, 0, min.x, min.y, min.z, max.x, max.y, max.z, number);
    this.owners.splice(at, 0, owner);
  }

  /** Casts a ray that runs within a box. */
  cast(probe: Probe, way: Box3): void {
    const { owners, rows } = this;
    for (let i = this.next(0, owners.length, way); i >= 0; i = this.next(i + 1, owners.length, way))
      owners[i].castAt(rows[i * rowLength + 6], probe);
  }

  mayHaveWall(box: Box3): boolean {
    return this.walls > 0 && this.next(0, this.walls, box) >= 0;
  }

  /** The first of some rows whose triangle may reach into a box, or -1. */
  private next(from: number, to: number, { min, max }: Box3): number {
    const { rows } = this;
    for (let i = from; i < to; i += 1) {
      const at = i * rowLength;
      if (rows[at] > max.x || rows[at + 3] < min.x || rows[at + 2] > max.z || rows[at + 5] < min.z) continue;
      if (rows[at + 1] <= max.y && rows[at + 4] >= min.y) return i;
    }
    return -1;
  }
}
