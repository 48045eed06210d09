// The cat's support: sharp senses, and luck.
import { passives } from "../../races/cat/passives";
import { makeStatus } from "../../rules/status-record";
import { bonus } from "../helpers";
import type { RaceRules } from "../types";

export const cat: RaceRules<"cat"> = {
  awareness: {
    who: "self",
    run(ctx) {
      const { lv, has, cha } = ctx;
      // Marks foes within 12 metres per level, with or without passives.
      ctx.mark(ctx.foesAll(12 * lv), { reveal: true, time: 1 });
      if (has(passives.insight)) ctx.buff(makeStatus("insight", 1, cha(3)));
      // The treasure call is made in either case; without the passive its time is 0.
      ctx.treasure(12 * lv, has(passives.treasureHunt) ? cha(5) : 0);
    },
  },
  fateDraw: {
    who: "near",
    range: ({ rm }) => 15 * rm(),
    run(ctx) {
      // Being 0 or 1, this raises the level by one and doubles the base time: 30 * 1.75 gives 52
      // seconds.
      const high = bonus(ctx, passives.highFate);
      ctx.buff(makeStatus("fortune", ctx.lv + high, ctx.cha(15 + 15 * high)));
    },
  },
  damageRoulette: {
    who: "self",
    run: ({ lv, after, buff, cha }) => after(0.2, () => buff(makeStatus("damageRoulette", lv, cha(12)))),
  },
};
