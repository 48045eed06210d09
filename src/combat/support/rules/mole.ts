// The mole's support: his machines, and the bunker that he digs into.
import { passives } from "../../races/mole/passives";
import { handledElsewhere, machineTiers, passiveTier } from "../helpers";
import type { RaceRules, SupportCastContext } from "../types";

const forEver = Number.POSITIVE_INFINITY;

function autoGyroGun(ctx: SupportCastContext): void {
  // Capped first, because the model's name, the stats and the range below all use it.
  const lv = Math.min(4, ctx.lv);
  // With this passive the gun grows with its owner, and monsters do not see it.
  const grows = ctx.has(passives.hiddenGun);
  // With the passive the gun follows its owner's level: at level 60 and skill level 2 this is 15,
  // against a fixed 20 without it.
  const other = grows ? Math.trunc(0.125 * lv * ctx.level()) : 10 * lv;
  const main = grows ? Math.trunc(0.25 * lv * ctx.level()) : 10 * lv;
  // The hit points build on the lesser stat when the gun grows: 10 * 15 = 150, and two hull tiers
  // double that to 300. The same number serves as current and maximum hit points.
  const hp = Math.ceil((grows ? 10 * other : 50 * lv) * (1 + 0.5 * passiveTier(ctx, passives.heavyHull)));
  ctx.summon({
    name: "autoGyroGun",
    model: `AutoGyroGun${lv}`,
    ahead: 0.7,
    fixed: true,
    time: ctx.cha(120),
    gyro: true,
    hide: grows,
    lv,
    hp,
    stats: {
      atk: main,
      def: main,
      agi: other,
      vit: other,
      mag: other,
      cha: other,
      tal: other,
      lck: other,
      mhp: hp,
    },
    attackClip: "fire",
    range: 8 + 4 * lv,
  });
}

export const mole: RaceRules<"mol"> = {
  flameTurret: handledElsewhere("self"),
  kingKaiser: handledElsewhere("self"),
  reload: {
    who: "self",
    run({ lv, me, has, resetCooldowns }) {
      // The places match those of machineTiers, so a new tier there needs its condition here. The
      // first tier is ready at any level, the second from level 2, the third by the passive alone.
      const reached = [true, lv > 1, has(passives.fullReload)];
      resetCooldowns(machineTiers.filter((_, tier) => reached[tier]).flat());
      // Adds half of restSp per level, rounded up, and stops at 100.
      me.setSp(Math.min(100, me.sp + Math.ceil(0.5 * lv * me.restSp)));
    },
  },
  bunker: {
    who: "self",
    run: ({ n, buff }) =>
      buff({ name: "bunker", time: 600, reduce: n(0, 50), noKo: true, root: true, breakOnMove: true }),
  },
  synchroMole: {
    who: "self",
    run(ctx) {
      // Worked out once for both calls, so that the synchro outlasts the status by exactly one
      // second.
      const time = ctx.cha(30);
      ctx.buff({ name: "synchroMole", time });
      ctx.synchro(ctx.lv, ctx.st().tal, time + 1);
    },
  },
  barrelBot: {
    who: "none",
    // The bot has no end of its own, so keep is the limit on how many stand. The model stops at 4,
    // while the level is passed on uncapped.
    run: ({ lv, has, summon }) =>
      summon({
        name: "barrelBot",
        model: `BarrelBot${Math.min(4, lv)}`,
        ai: "BarrelBot",
        lv,
        mind: true,
        skipMoves: ["cannon"],
        keep: has(passives.twinBots) ? 2 : 1,
        ahead: 0.7,
        time: forEver,
        every: 1.5,
        range: 9,
      }),
  },
  barrelCannon: { who: "none", run: ({ cannonForm }) => cannonForm() },
  autoGyroGun: { who: "none", run: autoGyroGun },
  warCapital: {
    who: "none",
    // It has no time limit either, and its first volley is set to come sooner than the later ones,
    // after 12 instead of 24.
    run: ({ summon }) =>
      summon({
        name: "warCapital",
        fx: ["mol", "warCapital"],
        keep: 1,
        ahead: 2,
        fixed: true,
        passive: true,
        time: forEver,
        volley: { first: 12, every: 24, range: 36 },
      }),
  },
};
