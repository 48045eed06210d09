// Mana comes back by itself, and skill points drift to their level of rest while the player does nothing.
import { pageSeconds } from "../../../core/clock";
import { maskOf } from "../gates";
import type { Needs } from "./parts";

/** Seconds without an action after which skill points rise, and after which they fall. */
const riseAfter = 4;
const sinkAfter = 2;
const acting = maskOf("motion", "charging");

/** Gives the step for each frame. */
export function regeneration(
  parts: Needs<"vitals" | "form" | "buffs" | "fall" | "action" | "gates">,
): () => void {
  let nextMp = 0;
  let nextSp = 0;
  const mayGain = (): boolean => !parts.fall.dead && !parts.buffs.out.noRegen();
  return () => {
    const { vitals, form, action, gates } = parts;
    const now = pageSeconds();
    const pace = form.body ? 1 : 1 + vitals.guildRecoveryPct / 100;
    const { mp, maxMp, sp, msp: rest } = vitals;
    if (mp < maxMp && now > nextMp) {
      nextMp = now + 1024 / Math.max(1, form.stats().mag + 128) / pace;
      if (mayGain()) vitals.put({ mp: Math.min(maxMp, mp + 1) });
    }
    if (sp === rest || now <= nextSp || gates.any(acting)) return;
    const rested = now - action.lastActionAt;
    if (sp < rest && rested > riseAfter) {
      nextSp = now + Math.max(0, 1 + 0.1 * (sp - rest)) / pace;
      if (mayGain()) vitals.put({ sp: Math.min(rest, sp + 1) });
    } else if (sp > rest && rested > sinkAfter && !(form.race === "pnd" && parts.buffs.find("ashura"))) {
      nextSp = now + Math.max(0, 1 + 0.01 * (rest - sp));
      vitals.put({ sp: Math.max(rest, sp - 1) });
    }
  };
}
