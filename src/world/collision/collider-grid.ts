// Colliders sorted into the squares of the ground that they cover, so that a short ray asks only those near it.
import type { Box3 } from "three";
import { Collider, type Probe } from "./collider";

/** Metres. */
const squareSize = 8;
/** What covers more squares is asked by every ray, and a ray that crosses more asks everything. */
const mostSquares = 36;

const squareOf = (metres: number): number => Math.floor(metres / squareSize);
const keyOf = (column: number, row: number): number => column * 4096 + row;

export class ColliderGrid {
  private list: readonly Collider[] = [];
  private readonly squares = new Map<number, Collider[]>();
  /** The large ones, and those that move. */
  private everywhere: Collider[] = [];
  /** The count of movers when they were last sorted; -1 while they aren't. */
  private sortedAt = -1;

  get all(): readonly Collider[] {
    return this.list;
  }

  set all(colliders: readonly Collider[]) {
    this.list = colliders;
    this.sortedAt = -1;
  }

  cast(probe: Probe): void {
    if (this.sortedAt !== Collider.movers) this.sort();
    const { from, direction, distance } = probe;
    const x = from.x + direction.x * distance;
    const z = from.z + direction.z * distance;
    const left = squareOf(Math.min(from.x, x));
    const right = squareOf(Math.max(from.x, x));
    const near = squareOf(Math.min(from.z, z));
    const far = squareOf(Math.max(from.z, z));
    if (!((right - left + 1) * (far - near + 1) <= mostSquares)) {
      castAt(this.list, probe);
      return;
    }
    castAt(this.everywhere, probe);
    for (let column = left; column <= right; column++)
      for (let row = near; row <= far; row++) castAt(this.squares.get(keyOf(column, row)), probe);
  }

  /** False when nothing reaches into a box. */
  mayTouch(box: Box3): boolean {
    if (this.sortedAt !== Collider.movers) this.sort();
    const left = squareOf(box.min.x);
    const right = squareOf(box.max.x);
    const near = squareOf(box.min.z);
    const far = squareOf(box.max.z);
    if (!((right - left + 1) * (far - near + 1) <= mostSquares) || anyMayTouch(this.everywhere, box))
      return true;
    for (let column = left; column <= right; column++)
      for (let row = near; row <= far; row++)
        if (anyMayTouch(this.squares.get(keyOf(column, row)), box)) return true;
    return false;
  }

  private sort(): void {
    this.sortedAt = Collider.movers;
    this.squares.clear();
    this.everywhere = [];
    for (const collider of this.list) {
      const { min, max } = collider.box;
      const [left, right, near, far] = [min.x, max.x, min.z, max.z].map(squareOf);
      if (collider.hasMoved || !((right - left + 1) * (far - near + 1) <= mostSquares)) {
        this.everywhere.push(collider);
        continue;
      }
      for (let column = left; column <= right; column++)
        for (let row = near; row <= far; row++) {
          const square = this.squares.get(keyOf(column, row));
          if (square) square.push(collider);
          else this.squares.set(keyOf(column, row), [collider]);
        }
    }
  }
}

function castAt(colliders: readonly Collider[] | undefined, probe: Probe): void {
  if (colliders) for (let i = 0; i < colliders.length; i++) colliders[i].cast(probe);
}

export function anyMayTouch(colliders: readonly Collider[] | undefined, box: Box3): boolean {
  if (colliders) for (let i = 0; i < colliders.length; i++) if (colliders[i].mayTouch(box)) return true;
  return false;
}
