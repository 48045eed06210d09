// How the bot gets somewhere: straight on, and along a searched path once that brings him no closer.
import { Vector3 } from "three";
import { GridPathSearch } from "../../world/collision/path-search";
import type { Errand } from "../../world/player/errand";
import type { Point } from "../../world/space";
import { flatDistance } from "../space/shapes";
import type { AutoHuntContext } from "./types";

/** Seconds. */
const patience = 1.5;
const pathPatience = 4;
const pathLife = 10;
/** Metres. */
const leastProgress = 0.3;
const goalSlack = 6;
const farGoal = 40;
const stride = 0.6;
/** On the usual grid a goal this near counts as reached, even with a tree between; on the fine one not even with a wall. */
const nearGoal = 3;
const cells = { usual: 2, fine: 0.6 };
const waypointReach = 0.36;
/** Milliseconds a frame. */
const searchBudget = 4;

export class HuntWalk {
  path: readonly Vector3[] | null = null;
  index = 0;
  private search: GridPathSearch | null = null;
  private readonly goal = new Vector3();
  private readonly plannedGoal = new Vector3();
  private cell = cells.usual;
  private plannedAt = 0;
  private best = Number.POSITIVE_INFINITY;
  private progressAt = 0;
  private readonly heading = new Vector3();

  constructor(
    private readonly ctx: Pick<AutoHuntContext, "player" | "getNav" | "getBody">,
    /** Walks him straight at a point. */
    private readonly lead: Errand["toward"],
  ) {}

  get planning(): boolean {
    return this.search !== null;
  }

  stop(): void {
    this.lead(null);
    this.ctx.getBody()?.setGoal(null);
    this.dropPath();
  }

  dropPath(): void {
    this.path = null;
    this.search = null;
  }

  resetProgress(now: number): void {
    this.dropPath();
    this.best = Number.POSITIVE_INFINITY;
    this.progressAt = now;
  }

  moveTo(goal: Readonly<Point>, now: number): void {
    this.goal.copy(goal);
    if (this.path) {
      this.follow(now);
      return;
    }
    const { pos } = this.ctx.player;
    const distance = flatDistance(pos, goal);
    if (!this.noteProgress(distance, now) && !this.search && now - this.progressAt > patience) {
      const maxExp = distance > farGoal ? 20_000 : 6000;
      this.cell = distance < nearGoal ? cells.fine : cells.usual;
      this.search = new GridPathSearch(this.ctx.getNav(), pos, goal, { maxExp, cell: this.cell });
      this.plannedGoal.copy(goal);
      this.best = Number.POSITIVE_INFINITY;
    }
    this.headFor(goal);
  }

  private noteProgress(distance: number, now: number): boolean {
    if (distance >= this.best - leastProgress) return false;
    this.best = distance;
    this.progressAt = now;
    return true;
  }

  /** Goes on along the path, if there is one. */
  follow(now: number): void {
    const { path, ctx } = this;
    if (!path) return;
    const last = path.length - 1;
    const reach = ctx.getBody()?.ownAuto ? 4 : Math.max(waypointReach, 0.45 * this.cell);
    while (this.index < last && flatDistance(ctx.player.pos, path[this.index]) < reach) {
      this.index += 1;
      this.best = Number.POSITIVE_INFINITY;
    }
    this.noteProgress(flatDistance(ctx.player.pos, this.index < last ? path[this.index] : this.goal), now);
    // The path ends where the goal was, and a monster may have stepped aside since.
    this.headFor(this.index < last ? path[this.index] : this.goal);
    if (now - this.plannedAt > pathLife || flatDistance(this.goal, this.plannedGoal) > goalSlack)
      this.resetProgress(now);
  }

  /** A frame's share of the running search. False when it has ended without a way, or the way was none. */
  plan(now: number): boolean {
    if (this.path && now - this.progressAt > pathPatience) {
      this.resetProgress(now);
      return false;
    }
    const result = this.search?.step(searchBudget);
    if (!result) return true;
    this.resetProgress(now);
    if (!result.reached) return false;
    this.path = result.path;
    this.index = 1;
    this.plannedAt = now;
    return true;
  }

  headFor(point: Readonly<Point>): void {
    const body = this.ctx.getBody();
    this.heading.copy(point);
    if (body?.ownAuto) body.setGoal(this.heading);
    else this.lead(this.heading);
  }

  /** Where he would stand after walking straight to a point; null when a wall, a drop or a climb lies between. */
  walkable(point: Readonly<Point>): Vector3 | null {
    const { pos } = this.ctx.player;
    const nav = this.ctx.getNav();
    const at = pos.clone();
    for (let steps = Math.ceil(flatDistance(pos, point) / stride) + 3; steps > 0; steps -= 1) {
      const left = flatDistance(at, point);
      if (left < 0.4) return Math.abs(at.y - pos.y) <= 1.5 ? at : null;
      const part = Math.min(stride, left) / left;
      const { y } = at;
      if (!nav.move(at, { x: (point.x - at.x) * part, z: (point.z - at.z) * part }) || at.y < y - 1) break;
    }
    return null;
  }
}
