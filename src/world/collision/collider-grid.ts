// Colliders sorted into the squares of the ground that they cover, so that a short ray asks only those near it.
// The very short rays of feet and shoulders ask a patch instead.
import { Box3 } from "three";
import { Collider, type Probe } from "./collider";
import { Patch } from "./patch";

/** Metres. */
const squareSize = 8;
/** What covers more squares is asked by every ray, and a ray that crosses more asks everything. */
const mostSquares = 36;

/** A patch serves a square of this size, and holds what lies within the margin round it too. */
const patchSize = 2;
const patchMargin = 1.25;
/** Then they are all forgotten, and made again where somebody still walks. */
const mostPatches = 4096;

const way = new Box3();
const patchSpace = new Box3();

const squareOf = (metres: number): number => Math.floor(metres / squareSize);
/** Farther out two squares share a key. Their colliders may stand in one list, but a patch is for one place. */
const mostRows = 4096;
/** Beyond whole numbers a loop over squares would never end. */
const isFew = (left: number, right: number, near: number, far: number): boolean =>
  (right - left + 1) * (far - near + 1) <= mostSquares &&
  Number.isSafeInteger(left) &&
  Number.isSafeInteger(right + 1) &&
  Number.isSafeInteger(near) &&
  Number.isSafeInteger(far + 1);
const keyOf = (column: number, row: number): number => column * mostRows + row;

export class ColliderGrid {
  private list: readonly Collider[] = [];
  private readonly squares = new Map<number, Collider[]>();
  /** The large ones, and those that move. */
  private everywhere: Collider[] = [];
  private resting: Collider[] = [];
  private moving: Collider[] = [];
  /** Of the resting ones. Null where they have too many triangles. */
  private readonly patches = new Map<number, Patch | null>();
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
    const y = from.y + direction.y * distance;
    const z = from.z + direction.z * distance;
    way.min.set(Math.min(from.x, x), Math.min(from.y, y), Math.min(from.z, z));
    way.max.set(Math.max(from.x, x), Math.max(from.y, y), Math.max(from.z, z));
    const patch = this.patchRound(way);
    if (patch) {
      patch.cast(probe, way);
      castAt(this.moving, probe);
    } else this.castBySquares(probe);
  }

  private castBySquares(probe: Probe): void {
    const left = squareOf(way.min.x);
    const right = squareOf(way.max.x);
    const near = squareOf(way.min.z);
    const far = squareOf(way.max.z);
    if (!isFew(left, right, near, far)) {
      castAt(this.list, probe);
      return;
    }
    castAt(this.everywhere, probe);
    for (let column = left; column <= right; column++)
      for (let row = near; row <= far; row++) castAt(this.squares.get(keyOf(column, row)), probe);
  }

  /** False when no wall reaches into a box. */
  mayHaveWall(box: Box3): boolean {
    if (this.sortedAt !== Collider.movers) this.sort();
    const patch = this.patchRound(box);
    if (patch) return patch.mayHaveWall(box) || anyMayTouch(this.moving, box);
    const left = squareOf(box.min.x);
    const right = squareOf(box.max.x);
    const near = squareOf(box.min.z);
    const far = squareOf(box.max.z);
    if (!isFew(left, right, near, far) || anyMayTouch(this.everywhere, box)) return true;
    for (let column = left; column <= right; column++)
      for (let row = near; row <= far; row++)
        if (anyMayTouch(this.squares.get(keyOf(column, row)), box)) return true;
    return false;
  }

  /** The patch that holds all that rests in a box, if the box is narrow enough for one. */
  private patchRound({ min, max }: Box3): Patch | null {
    if (!(max.x - min.x <= 2 * patchMargin && max.z - min.z <= 2 * patchMargin)) return null;
    const column = Math.floor((min.x + max.x) / 2 / patchSize);
    const row = Math.floor((min.z + max.z) / 2 / patchSize);
    if (Math.abs(row) >= mostRows / 2) return null;
    const known = this.patches.get(keyOf(column, row));
    return known === undefined ? this.makePatch(column, row) : known;
  }

  private makePatch(column: number, row: number): Patch | null {
    if (this.patches.size >= mostPatches) this.patches.clear();
    patchSpace.min.set(column * patchSize, Number.NEGATIVE_INFINITY, row * patchSize);
    patchSpace.max.set((column + 1) * patchSize, Number.POSITIVE_INFINITY, (row + 1) * patchSize);
    const patch = Patch.of(this.resting, patchSpace.expandByScalar(patchMargin));
    this.patches.set(keyOf(column, row), patch);
    return patch;
  }

  private sort(): void {
    this.sortedAt = Collider.movers;
    this.resting = this.list.filter(({ hasMoved }) => !hasMoved);
    this.moving = this.list.filter(({ hasMoved }) => hasMoved);
    this.patches.clear();
    this.squares.clear();
    this.everywhere = [];
    for (const collider of this.list) {
      const { min, max } = collider.box;
      const [left, right, near, far] = [min.x, max.x, min.z, max.z].map(squareOf);
      if (collider.hasMoved || !isFew(left, right, near, far)) {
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
