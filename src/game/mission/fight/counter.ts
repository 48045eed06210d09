// The wolf's counter: his answer to a heavy hit, by itself or out of the counter stance.

import { isMate, isMonster } from "../../../combat/bodies";
import { passives } from "../../../combat/races/wolf/passives";
import { forward } from "../../../combat/space/directions";
import { percentOf } from "../../../core/numbers";
import type { Flat } from "../../../world/space";
import { hitPoints } from "../hero/action";
import type { Needs } from "../hero/parts";
import { type DoubleArtParts, doubleArt } from "../skills/double-art";
import type { Striker } from "./types";

export type CounterParts = DoubleArtParts &
  Needs<"options" | "sides" | "player" | "monsters" | "buffs" | "cooldowns" | "hits">;

const [counter, betterCounter] = passives.autoCounter;
const helpless = ["sleep", "snowMan", "petrify", "paralysis"];

/** For a wolf who stood idle when he was hit. */
export function tryAutoCounter(parts: CounterParts, damage: number, attacker: Striker): void {
  const { form, book, me, buffs, cooldowns, player, sides } = parts;
  if (form.race !== "wlf" || form.body || !book.has(counter) || !attacker) return;
  if (damage <= Math.floor(percentOf(me.maxHp, 7)) || helpless.some((name) => buffs.find(name))) return;
  const level = book.has(betterCounter) ? 2 : 1;
  if (!form.lucky(20 * level + 10) || cooldowns.left("counter") > 0) return;
  // He is no foe of his own.
  if ("self" in attacker || (isMonster(attacker) && (attacker.friendly || attacker.ally))) return;
  if (isMate(attacker) && sides.isAlly(attacker)) return;
  const offset = attacker.pos.clone().sub(player.pos);
  if (offset.length() < 3) wolfCounter(parts, level, damage, offset);
}

function wolfCounter(parts: CounterParts, level: number, factor: number, direction?: Flat): void {
  const { player, cooldowns, options, form, action, effects, life, phase, me, buffs, hits } = parts;
  if (direction && (direction.x !== 0 || direction.z !== 0))
    player.turnTo(Math.atan2(direction.x, direction.z));
  if (!doubleArt(parts)) cooldowns.set("counter", cooldowns.skillTimeout("counter", level));
  options.onSlots();
  const timeline = form.timeline("counter2", { lv: level });
  action.begin();
  action.send("counter2", "counter2", 0, [], level);
  void effects.play("wlf", "counter2", action.caster, { lv: level });
  if (timeline) player.playSkill(timeline);

  const { run } = player.motion;
  const damage = Math.max(1, Math.floor(0.5 * form.stats().atk + level * factor));
  life.later(timeline?.hits?.at(-1) ?? 0.3, () => {
    if (phase.finished || me.ko || player.motion.run !== run) return;
    const r = buffs.out.rangeMul();
    const origin = player.pos.clone().addScaledVector(forward(player.yaw), -2 * r);
    const struck =
      parts.monsters?.rect(origin, player.yaw, 2 * r, 2 * r, 5 * r, 3 * r).filter(({ ally }) => !ally) ?? [];
    action.showHits("counter", "counter2", hitPoints(struck), level);
    for (const monster of struck) hits.sendMonsterHit(monster, damage, { ko: 0, kind: "effect" });
  });
}

/** Seconds in which the stance answers a hit. */
export const counterStanceTime = 0.8;

/** While the stance's motion plays, the first loss of hit points is answered. */
export function wolfCounterWatch(parts: CounterParts, level: number): void {
  const { life, me, player } = parts;
  const { run } = player.motion;
  const { hp } = me;
  life.every(() => {
    if (me.ko || !run || player.motion.run !== run) return false;
    if (me.hp >= hp) return true;
    wolfCounter(parts, level, hp - me.hp);
    return false;
  });
}
