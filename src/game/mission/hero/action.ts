// What the local player is doing: the count of his actions, who must hear when one is cut, and telling the party.
import type { Vector3 } from "three";
import { actionEvent } from "../../../combat/relay/party";
import { pageSeconds } from "../../../core/clock";
import { Listeners } from "../../../core/listeners";
import type { Undo } from "../../../core/scope";
import type { EffectOwner } from "../../../world/fx/types";
import { maskOf } from "../gates";
import type { Needs } from "./parts";
import type { Action, CancelReason } from "./types";

type Points = readonly Readonly<Vector3>[];

const acting = maskOf("motion", "casting", "icon");

export class HeroAction implements Action {
  number = 0;
  lastActionAt = Number.NEGATIVE_INFINITY;
  toldAs = 0;
  readonly caster: Required<EffectOwner>;
  /** The action has no motion that could say how long its effects follow it. */
  private holdsEffects = false;
  private told = "none";
  private readonly cancels = new Listeners<[CancelReason]>();

  constructor(
    private readonly parts: Needs<"line" | "effects" | "player" | "form" | "book" | "buffs" | "gates">,
  ) {
    this.caster = {
      local: true,
      get root() {
        return parts.player.avatar.root;
      },
      // Effects ask each frame, so the two states of an action are two numbers rather than texts.
      state: () => (this.holdsEffects || parts.gates.any(acting) ? this.number : this.number + 0.5),
      has: (name) => parts.buffs.find(name) !== null,
      hasSkill: (id) => parts.book.has(id),
      pas: (name) => parts.book.pas(String(name)),
      motionRun: () => parts.player.motion.run ?? -1,
    };
  }

  get command(): string {
    const { run } = this.parts.player.motion;
    if (!run) return "none";
    return run.tl["emotion"] ? "emotion" : this.told;
  }

  begin(holdEffects = false): void {
    this.number += 1;
    this.holdsEffects = holdEffects;
    this.touch();
  }

  touch(): void {
    this.lastActionAt = pageSeconds();
  }

  cancel(reason: CancelReason): void {
    this.parts.player.stopSkill();
    this.cancels.call(reason);
  }

  onCancel(fn: (reason: CancelReason) => void): Undo {
    return this.cancels.add(fn);
  }

  send(
    action: string,
    clip: string | null,
    phase: 0 | 1,
    points: Points = [],
    level = 1,
    arg: number | string | null = null,
  ): void {
    const { line, effects, form, player } = this.parts;
    if (phase === 0) this.told = action;
    this.toldAs = line.myActor;
    const gates = effects.gates(form.race, action, this.caster);
    line.send(actionEvent, {
      action,
      clip: clip || action,
      phase,
      points,
      level,
      gates,
      yaw: player.yaw,
      arg,
    });
  }

  showHits(name: string, clip: string | null, points: Points, level = 1): void {
    if (points.length === 0) return;
    void this.parts.effects.hit(this.parts.form.race, name, this.caster, points, { lv: level });
    this.send(name, clip, 1, points, level);
  }
}

/** Where hit effects are shown on those who were struck. */
export const hitPoints = (struck: readonly { readonly pos: Readonly<Vector3> }[]): Vector3[] =>
  struck.map(({ pos }) => pos.clone().setY(pos.y + 1));
