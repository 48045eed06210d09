// The bat's nightmare: he and his illusions keep their rings on a victim for as long as the status holds it.
import type { Vector3 } from "three";
import { isMonster } from "../../../combat/bodies";
import type { Foe } from "../../../combat/hero-api";
import { raised, yawTurn } from "../../../combat/space/directions";
import type { OwnSummon } from "../../../combat/summons/types";
import { pageSeconds } from "../../../core/clock";
import type { Undo } from "../../../core/scope";
import type { Lifetime } from "../../../world/engine/lifetime";
import { aimEffect, fadeEffect, keepEffect } from "../../../world/fx/end-effect";
import type { Needs } from "../hero/parts";

type Parts = Needs<"life" | "phase" | "player" | "form" | "action" | "effects" | "buffs" | "statuses">;

const reach = 40;
/** Seconds that another player's page gets to tell that the status has taken. */
const wordTakes = 2;

export function nightmares(parts: Parts): (target: Foe, copies?: readonly OwnSummon[]) => void {
  let running: Lifetime | null = null;

  function ring(life: Lifetime, from: { pos: Vector3; yaw: number }, aim: Vector3): Undo {
    const effect = parts.effects.spawn(
      parts.form.race,
      "nightmare_ring",
      from.pos,
      yawTurn(from.yaw),
      null,
      aim,
    );
    keepEffect(effect);
    aimEffect(effect, aim);
    return life.own(() => fadeEffect(effect));
  }

  return (target, copies = []) => {
    const { player, phase, action, buffs, statuses } = parts;
    running?.dispose();
    const life = parts.life.child();
    running = life;
    const { run } = player.motion;
    const began = pageSeconds();
    const aim = raised(target.pos, 1);
    ring(life, player, aim);
    const rings = copies.map((copy) => ({ copy, fade: ring(life, copy, aim) }));
    let seen = false;

    function isHeld(now: number): boolean {
      if (isMonster(target)) return !target.dead && statuses.levelOf(target, "nightmare") > 0;
      const shows = !!target.statuses?.some(
        ({ name, lv, until }) => name === "nightmare" && lv > 0 && until > now,
      );
      seen ||= shows;
      return !target.ko && (shows || (!seen && now - began < wordTakes));
    }

    life.every(() => {
      const now = pageSeconds();
      aim.copy(target.pos).y += 1;
      for (const { copy, fade } of rings)
        if (!buffs.summons.illusions().includes(copy) || (copy.downUntil ?? 0) > now) fade();
      const isOwn = run !== null && player.motion.run === run;
      if (isOwn && isHeld(now) && target.pos.distanceTo(player.pos) <= reach) return true;
      life.dispose();
      if (isOwn) player.stopSkill();
      else if (isMonster(target)) statuses.remove(target, "nightmare");
      if (!phase.ended) action.send("nightmare0", null, 1);
      return false;
    });
  };
}
