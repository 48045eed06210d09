// Finds a way on foot: A* over a grid whose nodes are places that a body has really slid to, a slice of time a frame.
import { Vector3 } from "three";
import { realClock } from "../../core/clock";
import type { Flat, Point } from "../space";

/** Moves a position along the ground; false when it can't. */
export interface Walkable {
  move(position: Vector3, step: Readonly<Flat>): boolean;
}

export interface Circle extends Flat {
  r: number;
}

export interface SearchOptions {
  /** Metres. */
  readonly cell?: number;
  /** The most nodes to expand. */
  readonly maxExp?: number;
  readonly avoid?: readonly Circle[];
}

export interface SearchResult {
  /** From the start to the place nearest the goal, and then the goal itself. */
  readonly path: readonly Vector3[];
  readonly reached: boolean;
}

interface SearchNode {
  readonly i: number;
  readonly j: number;
  readonly pos: Vector3;
  readonly g: number;
  readonly f: number;
  readonly prev: SearchNode | null;
}

/** Metres. Places of one cell that lie a band apart in height are on different floors. */
const band = 2.5;
const stride = 0.5;
const mostStrides = 12;
/** A slice also ends by count, since a coarse clock may stand still through a whole frame. */
const expansionsPerMs = 40;

const gridNodeKey = (i: number, j: number, y: number): number =>
  (i * 100_003 + j) * 64 + (Math.round(y / band) & 63);

class MinHeap<T extends { readonly f: number }> {
  private readonly items: T[] = [];

  push(item: T): void {
    const { items } = this;
    let at = items.length;
    for (let parent = (at - 1) >> 1; at > 0 && items[parent].f > item.f; parent = (at - 1) >> 1) {
      items[at] = items[parent];
      at = parent;
    }
    items[at] = item;
  }

  pop(): T | undefined {
    const { items } = this;
    const [least] = items;
    const last = items.pop();
    if (!last || items.length === 0) return last;
    let at = 0;
    for (let child = 1; child < items.length; child = 2 * at + 1) {
      if (child + 1 < items.length && items[child + 1].f < items[child].f) child += 1;
      if (items[child].f >= last.f) break;
      items[at] = items[child];
      at = child;
    }
    items[at] = last;
    return least;
  }
}

const walker = new Vector3();
const stepAhead: Flat = { x: 0, z: 0 };

export class GridPathSearch {
  private readonly goal: Vector3;
  private readonly cell: number;
  private readonly maxExp: number;
  private readonly avoid: readonly Circle[];
  private readonly open = new MinHeap<SearchNode>();
  /** By key, the shortest way found so far. */
  private readonly lengths = new Map<number, number>();
  private readonly closed = new Set<number>();
  private expansions = 0;
  private best: SearchNode;
  private result: SearchResult | null = null;

  constructor(
    private readonly nav: Walkable,
    start: Readonly<Point>,
    goal: Readonly<Point>,
    { cell = 2, maxExp = 8000, avoid = [] }: SearchOptions = {},
  ) {
    this.goal = new Vector3().copy(goal);
    this.cell = cell;
    this.maxExp = maxExp;
    this.avoid = avoid;
    this.best = this.record(Math.round(start.x / cell), Math.round(start.z / cell), start, 0, null);
  }

  /** Works for so many milliseconds; null while there is more to do. */
  step(budget = 4): SearchResult | null {
    const deadline = realClock.now() + budget;
    for (let left = budget * expansionsPerMs; !this.result; left -= 1) {
      if (left <= 0 || realClock.now() > deadline) return null;
      const node = this.expansions++ < this.maxExp ? this.open.pop() : undefined;
      if (!node || this.expand(node)) this.result = this.finish();
    }
    return this.result;
  }

  /** True at the goal. */
  private expand(node: SearchNode): boolean {
    const { closed, cell } = this;
    const own = gridNodeKey(node.i, node.j, node.pos.y);
    if (closed.has(own)) return false;
    closed.add(own);
    const arrived = this.isNearGoal(node, 1.2);
    if (arrived || node.f - node.g < this.best.f - this.best.g) this.best = node;
    if (arrived) return true;
    for (let i = node.i - 1; i <= node.i + 1; i += 1)
      for (let j = node.j - 1; j <= node.j + 1; j += 1) {
        if ((i === node.i && j === node.j) || !this.walk(node.pos, i * cell, j * cell)) continue;
        const key = gridNodeKey(i, j, walker.y);
        const g = node.g + node.pos.distanceTo(walker);
        if (!closed.has(key) && g < (this.lengths.get(key) ?? Number.POSITIVE_INFINITY))
          this.record(i, j, walker, g, node);
      }
    return false;
  }

  private record(i: number, j: number, at: Readonly<Point>, g: number, prev: SearchNode | null): SearchNode {
    const pos = new Vector3().copy(at);
    const node = { i, j, pos, g, f: g + pos.distanceTo(this.goal), prev };
    this.lengths.set(gridNodeKey(i, j, pos.y), g);
    this.open.push(node);
    return node;
  }

  /** Leaves the place that was reached in `walker`. */
  private walk(from: Vector3, x: number, z: number): boolean {
    walker.copy(from);
    let left = Math.hypot(x - walker.x, z - walker.z);
    for (let strides = 0; strides < mostStrides && left >= 0.35; strides += 1) {
      const part = Math.min(stride, left) / left;
      stepAhead.x = (x - walker.x) * part;
      stepAhead.z = (z - walker.z) * part;
      if (!this.nav.move(walker, stepAhead)) return false;
      left = Math.hypot(x - walker.x, z - walker.z);
    }
    for (const circle of this.avoid)
      if (Math.hypot(circle.x - walker.x, circle.z - walker.z) < circle.r) return false;
    return left <= 0.6;
  }

  private isNearGoal({ pos }: SearchNode, cells: number): boolean {
    const { x, y, z } = this.goal;
    return Math.hypot(pos.x - x, pos.z - z) <= cells * this.cell && Math.abs(pos.y - y) <= band;
  }

  private finish(): SearchResult {
    const path = [this.goal];
    for (let node: SearchNode | null = this.best; node; node = node.prev) path.push(node.pos);
    return { path: path.reverse(), reached: this.isNearGoal(this.best, 1.5) };
  }
}
