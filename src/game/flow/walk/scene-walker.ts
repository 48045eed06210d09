// Walks the player of a mission to something that may move.
import type { Vector3 } from "three";
import { flatDistance } from "../../../combat/space/shapes";
import { translate } from "../../../core/text";
import type { RenderEngine } from "../../../world/engine/engine";
import { hearOwnMoves, Route, type WalkScene } from "./route";

export interface SceneWalkGoal {
  readonly key?: string;
  readonly label: string;
  /** Null when the target is gone. */
  at(): Vector3 | null;
  /** Metres. */
  readonly near?: number;
  readonly lost?: string;
  /** May give a text that says what went wrong. */
  onArrive?(): string | null;
}

export interface SceneWalkerOptions {
  readonly engine: Pick<RenderEngine, "canvas" | "onUpdate">;
  scene(): WalkScene | null;
  held(): boolean;
  onStatus(text: string, bad: boolean): void;
  onCancel(): void;
}

export class SceneAutoWalker {
  private goal: SceneWalkGoal | null = null;
  private readonly route = new Route({ refresh: 4, slack: 3 });

  /** It lives as long as the page. */
  constructor(private readonly options: SceneWalkerOptions) {
    options.engine.onUpdate(() => this.update());
    hearOwnMoves(options.engine.canvas, (by) =>
      this.stop(translate(by === "key" ? "หยุดเดิน (ขยับเอง)" : "หยุดเดิน"), true),
    );
  }

  get active(): boolean {
    return this.goal !== null;
  }

  get key(): string | null {
    return this.goal?.key ?? null;
  }

  go(goal: SceneWalkGoal): void {
    this.goal = goal;
    this.route.drop();
    this.options.onStatus(`→ ${goal.label}`, false);
  }

  stop(text?: string, cancel = false): void {
    if (!this.goal) return;
    this.goal = null;
    const scene = this.options.scene();
    if (scene) this.route.halt(scene);
    if (text !== undefined) this.options.onStatus(text, cancel);
    if (cancel) this.options.onCancel();
  }

  private update(): void {
    const { goal, options, route } = this;
    if (!goal) return;
    const scene = options.scene();
    if (!scene) {
      this.stop("");
      return;
    }
    const { player } = scene;
    if (options.held()) {
      route.halt(scene);
      route.drop();
      return;
    }
    const target = goal.at();
    if (!target) this.stop(goal.lost ?? translate("ไม่พบเป้าหมายในฉากนี้"));
    else if (
      flatDistance(player.pos, target) <= (goal.near ?? 1.2) &&
      Math.abs(player.pos.y - target.y) < 4
    ) {
      this.stop("");
      const refusal = goal.onArrive?.();
      if (refusal) options.onStatus(refusal, true);
    } else if (!route.steer(scene, target)) this.stop(translate("ตรงนั้นเดินไปไม่ได้ (ใกล้สุดแค่นี้)"));
  }
}
