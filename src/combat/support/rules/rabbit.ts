// The rabbit's support: what he pours on the ground, and his trance.
import type { FieldSpec } from "../../buffs/types";
import { passives } from "../../races/rabbit/passives";
import { bonus, handledElsewhere } from "../helpers";
import type { RaceRules, SupportCastContext, SupportRule } from "../types";

/** A field ahead of him. The skill's own effect shows it, for as long as the result says. */
const puddle = (specOf: (ctx: SupportCastContext) => Omit<FieldSpec, "time">): SupportRule => ({
  who: "none",
  run(ctx) {
    const time = ctx.cha(12);
    ctx.field({ time, first: 0.5, ahead: 2, noDisc: true, single: true, fall: true, ...specOf(ctx) });
    return { arg: time };
  },
});

export const rabbit: RaceRules<"rab"> = {
  mix: handledElsewhere("none"),
  shake: handledElsewhere("none"),
  mall: handledElsewhere("self"),
  stickyGum: puddle(({ lv }) => ({
    name: "sticky",
    radius: lv + 0.5,
    every: 0.5,
    mark: { slow: 0.2, time: 1 },
  })),
  acidicField: puddle((ctx) => {
    const dmg = 10 * (ctx.lv + bonus(ctx, passives.strongAcid));
    return {
      name: "acid",
      radius: 12,
      every: 2,
      tickEnd: true,
      dmg,
      flat: true,
      effect: true,
      mark: { defDown: dmg, time: 3 },
    };
  }),
  healingField: puddle(() => ({ name: "healingField", radius: 12, every: 2, tickEnd: true, heal: 70 })),
  rapidTrance: {
    who: "self",
    run: ({ buff, cha }) => buff({ name: "rapidTrance", time: cha(12), rapid: true }),
  },
};
