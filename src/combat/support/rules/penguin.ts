// The penguin's support: more spells at once, shields of ice, and a vortex that gathers mana.
import { passives } from "../../races/penguin/passives";
import { bonus, payCost } from "../helpers";
import type { RaceRules, SupportCastContext, SupportRule } from "../types";

/**
 * Builds the rules for extra casts, mana gifts, ice shields and a vortex on the ground. manaVortex
 * and novaFlare work as a pair: the field's ticks fill the vortex with mana, and the burst reads
 * that store from the field's spec and ends the field. The other rules do not touch the vortex.
 */
const multiCast = (lv: number): SupportRule => ({
  who: "self",
  run: ({ buff, cha }) => buff({ name: "multiCast", lv, time: cha(12) }),
});

function manaVortex({ lv, cha, field }: SupportCastContext): void {
  const vortex = { hp: 200 * lv, mp: 0, mmp: 100 * lv };
  field({
    name: "manaVortex",
    single: true,
    ahead: 5,
    radius: 12 + 4 * lv,
    time: cha(60),
    every: 2,
    noDisc: true,
    dmg: 12 * lv + 12,
    fx: { rc: "pgn", name: "ManaVortex", scale: 0.4 + 0.2 * lv },
    vortex,
    // The store is changed in place, since novaFlare looks for it in the field's spec. At level 3
    // with four monsters inside, a tick adds 48, and the seventh stops at the cap of 300.
    tick(_, monsters) {
      vortex.mp = Math.min(vortex.mmp, vortex.mp + 4 * lv * monsters.length);
    },
  });
}

/**
 * Without a vortex the player gets a line and the result is left to payCost. Otherwise the blast
 * is centred on the field, not on the caster. At level 3, with 600 hp and a full 300 mana, each
 * monster takes 300 + 300 = 600.
 */
function novaFlare(ctx: SupportCastContext): boolean {
  const field = ctx.oldestField("manaVortex");
  if (!field?.spec.vortex) {
    ctx.line("Cannot use manaPool: no manaVortex in place");
    return payCost(ctx);
  }
  const { vortex, radius } = field.spec;
  for (const monster of ctx.foesNear(field.pos, radius))
    ctx.hurt(monster, Math.floor(0.5 * vortex.hp + vortex.mp));
  ctx.endField(field);
  return true;
}

export const penguin: RaceRules<"pgn"> = {
  doubleCast: multiCast(1),
  tripleCast: multiCast(2),
  dispell: {
    who: "near",
    range: ({ rm }) => 5 * rm(),
    run(ctx) {
      const dispell = 2 * ctx.lv + bonus(ctx, passives.deepDispell);
      ctx.give({ dispell });
      ctx.mark(ctx.foesAround(5 * ctx.rm()), { dispell, time: 1 });
    },
  },
  mpTransfer: {
    who: "ally",
    run: (ctx) =>
      ctx.give({
        mp:
          30 * ctx.lv +
          Math.floor(0.1 * ctx.me.maxMp) +
          bonus(ctx, passives.manaMaster, Math.floor(0.5 * ctx.level())),
      }),
  },
  manaVortex: { who: "none", run: manaVortex },
  novaFlare: { who: "none", run: novaFlare },
  iceShield: {
    who: "ally",
    run(ctx) {
      const time = ctx.cha(30);
      // The frostSpike bonus is added after the tal scaling, so tal does not raise it. Focus comes
      // last and works on the sum.
      const strength = ctx.tal(10 + 20 * ctx.lv) + bonus(ctx, passives.frostSpike, ctx.level());
      ctx.buff({ name: "iceShield", time, absorb: Math.floor(ctx.focus(strength)) });
    },
  },
  focusIntellect: {
    who: "self",
    run: (ctx) =>
      ctx.after(0.8, () => {
        // Read after the delay, so it is the mag of that moment that counts. It takes at least
        // 101: 130.7 gives 30, while 100.5 rounds down to 0 and brings just the message.
        const value = Math.floor(ctx.st().mag - 100);
        if (value > 0) ctx.buff({ name: "focusIntellect", lv: 5, time: ctx.cha(6), value });
        else ctx.line("This penguin is too stupid!");
      }),
  },
  cosmicRift: {
    who: "self",
    run: ({ buff, cha }) => buff({ name: "cosmicRift", lv: 5, time: cha(12), block: true, noAttack: true }),
  },
};
