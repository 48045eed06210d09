// The rabbit's stall in a mission: nothing can be sold, but he sits on his rug until he moves. So do the others'.
import type { Mate } from "../../../combat/bodies";
import { pageSeconds } from "../../../core/clock";
import { translate } from "../../../core/text";
import type { Lifetime } from "../../../world/engine/lifetime";
import { placeStallMat } from "../../../world/items/stall-mat";
import type { MotionRun } from "../../../world/player/skill-motion";
import type { Needs } from "../hero/parts";
import { endMateMotion } from "./common";

type Parts = Needs<"life" | "say" | "player" | "me" | "form" | "action" | "effects" | "mates" | "catchUp">;

/** For so long the steps that brought a player there may still be heard. */
const settleSeconds = 0.5;

export class Stalls {
  private own: Lifetime | null = null;
  private readonly remote = new Map<number, Lifetime>();

  constructor(private readonly parts: Parts) {}

  openStall(): void {
    const { say, player, me, form, action, effects } = this.parts;
    const { run } = player.motion;
    say(translate("เปิดแผงขายของในบริเวณนี้ไม่ได้"));
    this.own?.dispose();
    const life = this.parts.life.child();
    this.own = life;
    life.add(placeStallMat(effects, effects.scene, player.pos, player.yaw, form.character.skin));
    // Whoever has lost his line comes back to the others as a new body.
    this.parts.catchUp.word(() => action.send("mall", null, 0), life);
    life.every(() => {
      const isOwn = run !== null && player.motion.run === run;
      if (isOwn && !me.ko) return true;
      life.dispose();
      if (isOwn) player.stopSkill();
      // A skill that has cut it short keeps its effects.
      if (!player.motion.active) action.begin();
      action.send("mall_close", null, 0);
      return false;
    });
  }

  openRemoteStall(mate: Mate, run: MotionRun): void {
    const { effects, mates } = this.parts;
    const { actor, pos, yaw, avatar } = mate;
    const settledAt = pageSeconds() + settleSeconds;
    const life = this.parts.life.child();
    this.remote.set(actor, life);
    life.add(placeStallMat(effects, effects.scene, pos, yaw, avatar?.skin));
    life.add(() => {
      this.remote.delete(actor);
      endMateMotion(mate, run);
    });
    life.every(() => {
      const walks = pageSeconds() > settledAt && mate.vel.length() > 0.1;
      if (walks || mate.ko || mate.motion?.run !== run || mates.byActor.get(actor) !== mate) life.dispose();
      return !life.disposed;
    });
  }

  hasRemoteStall(actor: number): boolean {
    return this.remote.has(actor);
  }

  closeRemoteStall(actor: number): void {
    this.remote.get(actor)?.dispose();
  }
}
