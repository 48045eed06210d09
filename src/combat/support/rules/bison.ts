// The bison's support, all of it for himself: rage, shields, and a giant's size.
import { passives } from "../../races/bison/passives";
import { makeStatus } from "../../rules/status-record";
import { bonus, shieldUpgrade } from "../helpers";
import type { RaceRules, SupportRule } from "../types";

/**
 * Each shield names the other one, so the upgrade works in whichever order the two are cast.
 */
const shield = (name: string, other: string, longerWith: number): SupportRule => ({
  who: "self",
  // The passive's 2 seconds are added after charm and are not multiplied by it: 6 * 1.75 + 2 =
  // 12.5 gives 12.
  run: (ctx) =>
    ctx.buff(
      makeStatus(
        shieldUpgrade(ctx, other) ?? name,
        ctx.lv,
        Math.floor(ctx.cha(6) + bonus(ctx, longerWith, 2)),
      ),
    ),
});

export const bison: RaceRules<"bsn"> = {
  enrage: {
    who: "self",
    run(ctx) {
      // Either 0 or 1, so it adds one level and also doubles the base time from 12 to 24.
      const long = bonus(ctx, passives.longRage);
      ctx.buff(makeStatus("enrage", ctx.lv + long, ctx.cha(12 + 12 * long)));
    },
  },
  overPower: {
    who: "self",
    // Half the attack per level, but at most 256 per level: level 2 with 50 attack gives 50, far
    // below 512.
    run: ({ lv, st, cha, buff }) =>
      buff(makeStatus("overPower", lv, cha(9), Math.min(Math.ceil(0.5 * lv * st().atk), 256 * lv))),
  },
  ironShield: shield("ironShield", "diamondShield", passives.greatNearGuard),
  diamondShield: shield("diamondShield", "ironShield", passives.greatFarGuard),
  titanForm: {
    who: "self",
    run({ lv, cha, tal, buff, heal }) {
      buff(makeStatus("titanForm", lv, cha(60)));
      heal(tal(120 * lv + 80));
    },
  },
};
