// The way of walking that both auto-walkers share: plan a path, follow it, and plan again when it is old or stalls.
import { Vector3 } from "three";
import { flatDistance } from "../../../combat/space/shapes";
import { pageSeconds } from "../../../core/clock";
import {
  type Circle,
  GridPathSearch,
  type SearchResult,
  type Walkable,
} from "../../../world/collision/path-search";
import type { PlayerController } from "../../../world/player/controller";
import type { Errand, OnTaken } from "../../../world/player/errand";

/** Who walks, and on what. */
export interface WalkScene {
  readonly player: Pick<PlayerController, "pos" | "send">;
  readonly nav: Walkable;
}

export interface RouteOptions {
  readonly onTaken: OnTaken;
  /** Seconds after which a plan is made anew. */
  readonly refresh: number;
  /** Metres that the target may move before it is. */
  readonly slack: number;
  /** What a plan has to go round. */
  avoid?(target: Vector3): Circle[];
}

/** Metres. */
const waypointReach = 1.3;
const leastProgress = 0.3;
const farTarget = 40;
/** Seconds. */
const stallTime = 2.5;
/** The search counts a target behind a thin fence as reached. So many stalls on its last stretch show that it isn't. */
const mostLastStalls = 3;
/** Milliseconds a frame. */
const searchBudget = 8;

export class Route {
  private player: WalkScene["player"] | null = null;
  private errand: Errand | null = null;
  private aim: Vector3 | null = null;
  private path: readonly Vector3[] | null = null;
  private search: GridPathSearch | null = null;
  private wp = 0;
  private reached = false;
  private planned = 0;
  private best = Number.POSITIVE_INFINITY;
  private stall = 0;
  private lastStalls = 0;
  private readonly heading = new Vector3();

  constructor(private readonly options: RouteOptions) {}

  /** Takes the player in hand, and plans from scratch. */
  begin({ player }: WalkScene): void {
    this.aim = null;
    if (player === this.player && this.errand?.over === false) return;
    this.player = player;
    this.errand = player.send(this.options.onTaken);
  }

  /** Waits, and plans from scratch afterwards. */
  halt(): void {
    this.aim = null;
    this.errand?.toward(null);
  }

  end(): void {
    this.errand?.end();
    this.errand = null;
  }

  /** One frame. False when the player stands as close as he will get. */
  steer(scene: WalkScene, target: Vector3): boolean {
    const { player } = scene;
    const now = pageSeconds();
    if (!this.aim || flatDistance(this.aim, target) > this.options.slack) this.aimAt(target);
    const distance = flatDistance(player.pos, target);
    if (distance < this.best - leastProgress) {
      this.best = distance;
      this.stall = now;
      this.lastStalls = 0;
    }
    const stalled = now - this.stall > stallTime;
    if (stalled && this.isAtEnd(player.pos)) return false;
    if (!this.search && (!this.path || stalled || now - this.planned > this.options.refresh)) {
      const avoid = this.options.avoid?.(target) ?? [];
      const cell = distance > farTarget ? 3 : 2;
      this.search = new GridPathSearch(scene.nav, player.pos, target, { cell, maxExp: 20_000, avoid });
      if (stalled) this.noteStall(now);
    }
    const result = this.search?.step(searchBudget);
    if (result) this.adopt(result, player.pos, now);
    this.errand?.toward(this.waypoint(player.pos, target));
    return true;
  }

  private aimAt(target: Vector3): void {
    this.aim = target.clone();
    this.path = null;
    this.search = null;
    this.best = Number.POSITIVE_INFINITY;
  }

  private noteStall(now: number): void {
    this.stall = now;
    if (this.path && this.wp === this.path.length - 1) this.lastStalls += 1;
  }

  private isAtEnd(pos: Vector3): boolean {
    const end = this.path?.at(-1);
    if (!end) return false;
    return (!this.reached && flatDistance(pos, end) < waypointReach) || this.lastStalls >= mostLastStalls;
  }

  /** The player has walked on while the search ran. */
  private adopt({ path: found, reached }: SearchResult, pos: Vector3, now: number): void {
    const path = reached ? found : found.slice(0, -1);
    const distances = path.map((point) => point.distanceTo(pos));
    this.wp = Math.min(distances.indexOf(Math.min(...distances)) + 1, path.length - 1);
    this.path = path;
    this.reached = reached;
    this.planned = now;
    this.search = null;
  }

  private waypoint(pos: Vector3, target: Vector3): Vector3 | null {
    const { path } = this;
    if (!path) return null;
    const last = path.length - 1;
    while (this.wp < last && flatDistance(pos, path[this.wp]) < waypointReach) this.wp += 1;
    return this.heading.copy(this.wp === last && this.reached ? target : path[this.wp]);
  }
}
