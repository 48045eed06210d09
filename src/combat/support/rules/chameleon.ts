// The chameleon's support: ways not to be seen, and a fire to rest at.
import { passives } from "../../races/chameleon/passives";
import { bonus } from "../helpers";
import type { RaceRules } from "../types";

export const chameleon: RaceRules<"chm"> = {
  immunity: {
    who: "self",
    // The level is doubled before the passive adds one, so a cast at level 2 gives 4 or 5.
    run: (ctx) =>
      ctx.buff({
        name: "immunity",
        lv: 2 * ctx.lv + bonus(ctx, passives.thickSkin),
        time: ctx.cha(12),
        immune: true,
      }),
  },
  perfectBlend: {
    who: "self",
    // No level is given here, and the tests expect the cast's own level in the status.
    run: (ctx) =>
      ctx.buff({
        name: "blend",
        time: ctx.cha(2 * ctx.lv + bonus(ctx, passives.longShade, 4)),
        hide: true,
        breakOnAttack: true,
      }),
  },
  trueInvisibility: {
    who: "ally",
    // The passive's 4 seconds go in before charm and grow with it: at level 2, (8 + 4 + 4) * 1.75
    // = 28.
    run: (ctx) =>
      ctx.buff({
        name: "invisible",
        time: ctx.cha(4 * ctx.lv + 4 + bonus(ctx, passives.longShade, 4)),
        value: ctx.tal(10 * ctx.lv),
        hide: true,
      }),
  },
  massInvisibility: {
    who: "team",
    // Twice the value of the single form, but the passive for longer shade does not count here.
    run: ({ lv, cha, tal, buff }) =>
      buff({ name: "invisible", time: cha(4 * lv + 4), value: tal(20 * lv), hide: true }),
  },
  fatalStrike: {
    who: "self",
    run: (ctx) =>
      ctx.buff({
        name: "fatalStrike",
        lv: ctx.lv + bonus(ctx, passives.deadlyAim),
        time: ctx.cha(12),
        value: ctx.has(passives.deadlyAim) ? 10 : 5,
      }),
  },
  campFire: {
    who: "none",
    // The look stops at the second model while the effect goes on growing: at level 3 it shows
    // campFire2 with a posing of 7.
    run: ({ lv, cha, after, field }) =>
      after(0.4, () =>
        field({
          name: "campFire",
          radius: 9,
          time: cha(30),
          every: 4,
          first: 0,
          ahead: 2,
          noDisc: true,
          fx: { rc: "chm", name: `campFire${Math.min(2, lv)}`, rot: [270, 90, 0] },
          posing: 1 + 2 * lv,
        }),
      ),
  },
  bloodBurn: {
    who: "self",
    run({ lv, me, after, fail }) {
      // Exactly 40 is refused too, and returning here means that no exchange is scheduled.
      if (me.hp <= 40) return fail("Not enough hp");
      after(0.2, () => {
        // The same amount leaves the hit points and enters both mana and skill points: 30 each at
        // level 2.
        me.damage(15 * lv);
        me.setMp(me.mp + 15 * lv);
        me.setSp(me.sp + 15 * lv);
      });
      return true;
    },
  },
};
