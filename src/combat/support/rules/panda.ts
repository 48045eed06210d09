// The panda's support: his skill points for a friend, and strength from a long combo.
import { clamp } from "../../../core/numbers";
import { passives } from "../../races/panda/passives";
import { bonus } from "../helpers";
import type { RaceRules } from "../types";

export const panda: RaceRules<"pnd"> = {
  spTransfer: {
    who: "ally",
    run: (ctx) =>
      ctx.give({ sp: 15 * ctx.lv + bonus(ctx, passives.heavenBreath, Math.floor(0.25 * ctx.level())) }),
  },
  comboLink: {
    who: "self",
    run(ctx) {
      const atk = clamp(ctx.combo(), 0, 512);
      if (atk === 0) return ctx.fail("ComboLink is not available.");
      ctx.buff({ name: "atkUp", lv: 5, time: ctx.cha(6), stats: { atk } });
      ctx.say(`ComboLink: +${atk} combo`);
      return true;
    },
  },
};
