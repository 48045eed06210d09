// How the bot gets somewhere: straight on, and along a searched path once that brings him no closer.
import { Vector3 } from "three";
import { GridPathSearch } from "../../world/collision/path-search";
import type { Errand } from "../../world/player/errand";
import type { Point } from "../../world/space";
import { Route } from "../space/route";
import { flatDist } from "../space/shapes";
import type { AutoHuntContext } from "./types";

/** Metres. */
const farGoal = 40;
const stride = 0.6;
/** On the usual grid a goal this near counts as reached, even with a tree between; on the fine one not even with a wall. */
const nearGoal = 3;
const cells = { usual: 2, fine: 0.6 };
/** A way on the fine grid leads close round small things: whoever turned before its corners would be caught by them. */
const corner = 0.1;
const bodyReach = 4;
/** Milliseconds a frame. */
const budget = 4;

const searchFor = (distance: number) => ({
  cell: distance < nearGoal ? cells.fine : cells.usual,
  maxExp: distance > farGoal ? 20_000 : 6000,
});

export class HuntWalk {
  readonly route = new Route({
    straight: 1.5,
    patience: 4,
    refresh: 10,
    slack: 6,
    nearest: false,
    budget,
    search: searchFor,
    reach: (cell) => (this.ctx.getBody()?.ownAuto ? bodyReach : cell === cells.fine ? corner : 0.45 * cell),
  });
  private readonly goal = new Vector3();
  private goes = false;
  private scout: GridPathSearch | null = null;

  constructor(
    private readonly ctx: Pick<AutoHuntContext, "player" | "getNav" | "getBody">,
    /** Walks him straight at a point. */
    private readonly lead: Errand["toward"],
  ) {}

  stop(): void {
    this.goes = false;
    this.route.drop();
    this.lead(null);
    this.ctx.getBody()?.setGoal(null);
  }

  /** Where he goes next has nothing to do with where he went before. */
  turn(): void {
    this.route.drop();
  }

  moveTo(goal: Readonly<Point>): void {
    this.goes = true;
    this.goal.copy(goal);
  }

  /** Each frame. False when there is no way. */
  step(): boolean {
    const { ctx, route, goal } = this;
    if (!this.goes) return true;
    if (!route.steer(ctx.getNav(), ctx.player, goal)) return false;
    const body = ctx.getBody();
    if (body?.ownAuto) body.setGoal(route.next);
    else this.lead(route.next, corner / 2);
    return true;
  }

  /** Whether there is a way now, looked for while he stands still; null until that is known. */
  findsWay(goal: Readonly<Vector3>): boolean | null {
    const { pos } = this.ctx.player;
    this.scout ??= new GridPathSearch(this.ctx.getNav(), pos, goal, searchFor(flatDist(pos, goal)));
    const found = this.scout.step(budget);
    if (found) this.scout = null;
    return found?.reached ?? null;
  }

  /** Where he would stand after walking straight to a point; null when a wall, a drop or a climb lies between. */
  walkable(point: Readonly<Point>): Vector3 | null {
    const { pos } = this.ctx.player;
    const nav = this.ctx.getNav();
    const at = pos.clone();
    for (let steps = Math.ceil(flatDist(pos, point) / stride) + 3; steps > 0; steps -= 1) {
      const left = flatDist(at, point);
      if (left < 0.4) return Math.abs(at.y - pos.y) <= 1.5 ? at : null;
      const part = Math.min(stride, left) / left;
      const { y } = at;
      if (!nav.move(at, { x: (point.x - at.x) * part, z: (point.z - at.z) * part }) || at.y < y - 1) break;
    }
    return null;
  }
}
