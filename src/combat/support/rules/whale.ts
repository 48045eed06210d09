// The whale's support: he draws the foes, shields and mends the others, and comes to the weakest.
import { passives } from "../../races/whale/passives";
import type { StatusRecord } from "../../rules/status-record";
import { bonus } from "../helpers";
import type { RaceRules, SupportCastContext } from "../types";

/**
 * Provides the rules for drawing foes, shielding and mending allies, and leaping to one in need.
 * Each takes its numbers from the cast context and gives its statuses, marks or summons back
 * through it. Both healing skills share one builder, so their regen ticks alike and differs in
 * level, percentage and recipients. Many effects wait half a second, and lookups inside such a
 * step see the field as it is then.
 */
const rejuvenation = ({ cha }: SupportCastContext, lv: number, hpPct: number): StatusRecord => ({
  name: "rejuvenate",
  lv,
  time: cha(18),
  regen: { hp: 6 * lv + 6, hpPct, every: 4, first: 0.5 },
});

export const whale: RaceRules<"whl"> = {
  honor: {
    who: "near",
    range: ({ rm }) => 15 * rm(),
    // Allies and foes have separate reaches: the range above is for the buff, the radius below for
    // the hate. At level 2 with 101 cha the hate is 1.5 * 101, rounded down to 151, before the
    // firmHonor bonus.
    run(ctx) {
      const { lv } = ctx;
      ctx.buff({ name: "honor", time: ctx.cha(12), stats: { cha: 10 * lv } });
      ctx.mark(ctx.foesAround(18 + 6 * lv), {
        hate: Math.floor((0.5 * lv + 0.5) * ctx.st().cha) + bonus(ctx, passives.firmHonor, 500),
      });
    },
  },
  "12thKingdomKnight": {
    who: "none",
    // The count grows by two a level, so level 1 brings four knights and level 2 six, with the
    // second effect from level 2 on.
    run: ({ lv, cha, after, summon }) =>
      after(0.5, () =>
        summon({
          name: "knight",
          knight: true,
          lv,
          passive: true,
          fx: ["whl", lv > 1 ? "kingdomKnight2" : "kingdomKnight1"],
          clips: true,
          time: cha(60),
          count: 2 + 2 * lv,
        }),
      ),
  },
  bubbleShield: {
    who: "ally",
    // The thickBubble passive counts twice: for the status level and, inside the tal scaling, for
    // the strength of the bubble.
    run: (ctx) =>
      ctx.buff({
        name: "bubbleShield",
        lv: ctx.lv + bonus(ctx, passives.thickBubble),
        time: ctx.cha(12),
        bubble: ctx.tal(10 * ctx.lv + 20 + bonus(ctx, passives.thickBubble, 20)),
      }),
  },
  bubbleBurst: { who: "team", run: ({ give }) => give({ burstBubble: 1 }) },
  rejuvenate: {
    who: "ally",
    run(ctx) {
      // The raised level feeds both the flat and the percentage healing. Level 3 gives 24 hp and
      // 1.2, the same strength that revitalize gives at any level.
      const lv = ctx.lv + bonus(ctx, passives.deepSpring);
      ctx.buff(rejuvenation(ctx, lv, 0.4 * lv));
    },
  },
  revitalize: { who: "team", run: (ctx) => ctx.after(0.5, () => ctx.buff(rejuvenation(ctx, 3, 1.2))) },
  callToArm: {
    who: "none",
    // The jump comes first, and without an ally the cast fails before any blow is planned. The
    // foes are sought half a second later, so around the place where he has landed.
    run(ctx) {
      if (!ctx.jumpToAlly()) return ctx.fail("Cannot find ally target");
      ctx.after(0.5, () => {
        for (const monster of ctx.foesAround(12)) ctx.hurt(monster, ctx.tal(30), 10);
      });
      return true;
    },
  },
  salvation: {
    who: "others",
    range: Number.POSITIVE_INFINITY,
    run: ({ lv, cha, after, buff }) =>
      after(0.5, () => buff({ name: "salvation", time: cha(2 * lv + 2), block: true })),
  },
};
