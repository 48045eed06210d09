// What the local player's skills have left in the stage, for later skills to find.
import type { Vector3 } from "three";
import type { SkillStore } from "../../../combat/hero-api";
import type { Undo } from "../../../core/scope";
import { endEffect, keepEffect } from "../../../world/fx/end-effect";
import type { Needs } from "../hero/parts";
import type { Marks, TimedPoint } from "./types";

/** Seconds. */
export const grandMarkLife = 60;

export class SkillMarks implements Marks {
  grand: Marks["grand"] = null;
  cage: TimedPoint | null = null;
  nuke: TimedPoint | null = null;
  swallowUntil = 0;
  readonly mem: SkillStore = {};
  private endGrand: Undo | null = null;

  constructor(private readonly parts: Needs<"life" | "effects" | "action">) {}

  placeGrandMark(position: Readonly<Vector3>, level: number): void {
    const { life, effects, action } = this.parts;
    this.clearGrand();
    const effect = effects.spawn("wlf", "grandCross_mark", position);
    keepEffect(effect);
    const stopTimer = life.later(grandMarkLife, () => this.clearGrand());
    this.grand = Object.assign(position.clone(), { lv: level });
    this.endGrand = () => {
      stopTimer();
      endEffect(effect);
    };
    action.send("grandMark", null, 1, [position], level);
  }

  clearGrand(): void {
    this.endGrand?.();
    this.endGrand = null;
    this.grand = null;
  }

  newStage(): void {
    this.clearGrand();
    this.cage = null;
    this.nuke = null;
    this.swallowUntil = 0;
  }
}
