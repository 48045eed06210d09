// The wolf's double art: now and then a skill leaves no cooldown.
import { passives } from "../../../combat/races/wolf/passives";
import type { Needs } from "../hero/parts";

export type DoubleArtParts = Needs<"life" | "phase" | "effects" | "form" | "book" | "me" | "action">;

/** It reaches them only with the higher passive, which also gives mana and skill points. */
export const doubleArtSkills: ReadonlySet<string> = new Set([
  "holySword",
  "holyArmor",
  "mirrorBlade",
  "dualBrand",
  "feralAssault",
  "artBreaker",
]);

/** Rolls it, and shows it when it comes. */
export function doubleArt({ life, phase, effects, form, book, me, action }: DoubleArtParts): boolean {
  if (form.race !== "wlf" || !form.lucky(6 * passives.doubleArt.filter((id) => book.has(id)).length))
    return false;
  void effects.play("wlf", "doubleArt", action.caster);
  action.send("doubleArt", null, 0);
  if (book.has(passives.trueDoubleArt))
    life.later(0.02, () => {
      if (phase.finished || me.ko) return;
      me.setMp(me.mp + 5);
      me.setSp(me.sp + 5);
    });
  return true;
}
