// The sheep's support: healing, blessings, and seals on the ground.
import { translate } from "../../../core/text";
import type { SupportPayload } from "../../buffs/payloads";
import { passives } from "../../races/sheep/passives";
import { makeStatus } from "../../rules/status-record";
import { bonus, cleanseSpec, freeCastRoll, healHate, healPower } from "../helpers";
import type { RaceRules, SupportCastContext, SupportRule } from "../types";

/** A spell that may turn out to cost nothing. */
const spell = (
  who: SupportRule["who"],
  run: (ctx: SupportCastContext) => void,
  range?: SupportRule["range"],
): SupportRule => ({
  who,
  range,
  run(ctx) {
    // The roll is made for each spell built here, before its effect. Nothing is returned from run,
    // so such a spell cannot fail the cast; rules that must be able to fail are written out in
    // full.
    freeCastRoll(ctx);
    run(ctx);
  },
});

const forAlly = (payloadOf: (ctx: SupportCastContext) => SupportPayload): SupportRule =>
  spell("ally", (ctx) => ctx.give(payloadOf(ctx)));

/** For the whole party, with an effect at each. */
const forTeam = (effect: string, payloadOf: (ctx: SupportCastContext) => SupportPayload): SupportRule =>
  spell("team", (ctx) =>
    ctx.each(({ pos }) => {
      // This runs once for each recipient, so the payload is also worked out anew for each.
      ctx.fxAt(effect, pos);
      return payloadOf(ctx);
    }),
  );

/**
 * The angelWing passive changes which status is given, but not its level or time.
 */
const lightness = ({ lv, has, cha }: SupportCastContext): SupportPayload => ({
  buff: makeStatus(has(passives.angelWing) ? "wing" : "feather", lv, cha(15)),
});

export const sheep: RaceRules<"shp"> = {
  heal: spell("ally", (ctx) => {
    // The main target gets the full amount, and with overflow the party near him gets 40 percent,
    // rounded up: a heal of 101 splashes 41. The hate is passed on uncut in the splash.
    const heal = healPower(ctx, 10 + 15 * ctx.lv);
    const hate = healHate(ctx, heal);
    ctx.give({ heal, hate });
    if (ctx.has(passives.overflow)) ctx.splash(8, { heal: Math.ceil(0.4 * heal), hate });
  }),
  quickHeal: spell(
    "near",
    (ctx) =>
      ctx.each(() => {
        // Worked out inside the callback, so each recipient has his own heal, and the hate is
        // reckoned from that same amount. The steadyHeal passive counts twice in this skill: for
        // the ko and for the wider range.
        const heal = healPower(ctx, 10 * ctx.lv);
        return { heal, ko: bonus(ctx, passives.steadyHeal, ctx.lv), hate: healHate(ctx, heal) };
      }),
    ({ has }) => (has(passives.steadyHeal) ? 7 : 5),
  ),
  allHeal: forTeam("heal", (ctx) => ({
    heal: healPower(ctx, 10 + 15 * ctx.lv),
    ko: bonus(ctx, passives.steadyHeal, 10 * ctx.lv),
  })),
  revive: forAlly((ctx) => ({ revive: 100, heal: healPower(ctx, 50 * ctx.lv) })),
  revert: forAlly(() => ({ healPct: 100, mpPct: 100, koPct: 100 })),

  clear: forAlly((ctx) => ({
    buff: {
      name: "clear",
      lv: 2 * ctx.lv + bonus(ctx, passives.pureWater),
      time: ctx.has(passives.pureWater) ? 6 : 1,
    },
  })),
  cleanse: forAlly((ctx) => ({ buff: cleanseSpec(ctx) })),
  allCleanse: forTeam("cleanse", (ctx) => ({ buff: cleanseSpec(ctx) })),

  bless: forAlly((ctx) => ({ buff: makeStatus("bless", ctx.lv + bonus(ctx, passives.gospel), ctx.cha(30)) })),
  illuminate: spell("ally", (ctx) => {
    // The position belongs to the recipient and setY changes a vector in place, so it must be
    // cloned before it is raised by 1.
    const { pos } = ctx.first();
    ctx.fxAt("illuminate", pos.clone().setY(pos.y + 1));
    ctx.give({ buff: makeStatus("illuminate", ctx.lv + bonus(ctx, passives.radiance, 2), ctx.cha(12)) });
  }),
  feather: forAlly(lightness),
  allFeather: spell(
    "near",
    (ctx) => ctx.each(() => lightness(ctx)),
    ({ rm }) => 12 * rm(),
  ),
  repel: forAlly(({ lv, cha }) => ({ buff: makeStatus("repel", lv, cha(6)) })),
  reverse: forAlly(({ lv, cha }) => ({ buff: makeStatus("reverse", lv, cha(3)) })),

  pacify: spell("ally", (ctx) => {
    // The foes are sought around the recipient, not the sheep, and the cut names him as the one it
    // is for. At level 3 it is 0.45 + 0.05 = 0.5.
    const { actor, pos } = ctx.first();
    ctx.mark(ctx.foesNear(pos, 40), { hateCut: 0.15 * ctx.lv + 0.05, of: actor, time: 0.1 });
  }),
  purifyingTear: {
    who: "none",
    // Not built with spell, because here the roll depends on the returnCast passive. The foes are
    // gathered after 0.4 seconds, so those who have come within 40 by then count too.
    run(ctx) {
      if (ctx.has(passives.returnCast)) freeCastRoll(ctx);
      ctx.after(0.4, () => ctx.mark(ctx.foesAround(40), { unhate: true, time: 0.1 }));
    },
  },

  seal: { who: "none", ownFx: ["redSeal", "blueSeal"], run: ({ after, seal }) => after(0.2, seal) },
  edenSanctuary: {
    who: "none",
    // The sanctuary is tried first and answers false without a combo of seals. The roll is
    // therefore made just for a cast that goes through.
    run: (ctx) => (ctx.sanctuary() ? freeCastRoll(ctx) : ctx.fail(translate("ต้องวางตราก่อน"))),
  },
};
