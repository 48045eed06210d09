// The monkey's support: his summons, the commands that he gives them, and the shapes that he takes himself.
import { translate } from "../../../core/text";
import type { StatKey, Stats } from "../../../game/rules/characters/characters";
import type { StatusRecord } from "../../rules/status-record";
import type { SummonCommand, SummonSpec } from "../../summons/types";
import { payCost, runIfStillCasting, spendRestSp } from "../helpers";
import type { RaceRules, SupportCastContext, SupportRule } from "../types";

/**
 * Turns each support skill into a rule that acts through the cast context: it calls a summon,
 * orders the one already out, or puts a status on the caster. Small builders make the repeated
 * kinds of rule, and the table binds them to skill names with their numbers. Summon specs are
 * spread over the companion defaults, so a spec can override them, as summonGaos does with its
 * distance. Commands and summonSoul look for an owned summon first, while the shapes and lavu drop
 * it shortly after the cast. A used soul is remembered on the summon itself, not here.
 */
const companion: SummonSpec = { owned: true, ahead: 2, time: Number.POSITIVE_INFINITY };

/**
 * The spec is built at cast time, so it can read the level and formula rows of that very cast. Its
 * fields are spread last and win over the companion defaults.
 */
const calling = (specOf: (ctx: SupportCastContext) => SummonSpec): SupportRule => ({
  who: "none",
  run: (ctx) => ctx.summon({ ...companion, ...specOf(ctx) }),
});

/** Without a summon to hear it, the command costs all the same. */
const commanding = (anim: string, command: SummonCommand): SupportRule => ({
  who: command === "attack" ? "none" : "self",
  run(ctx) {
    // The foe is read here, outside the callback, so the attack goes to the target of this moment,
    // whenever runIfStillCasting calls back. The other commands pass null.
    const foe = command === "attack" ? ctx.foe() : null;
    return ctx.ownedSummon() ? runIfStillCasting(ctx, anim, () => ctx.summonCmd(command, foe)) : payCost(ctx);
  },
});

/** A summon's own move, which it is asked about first. */
const specialMove = (anim: string, command: SummonCommand): SupportRule => ({
  who: "self",
  // With check set, the summon is asked whether it can do the move. A refusal makes the whole
  // expression false, which fails the cast before the second call gives the order.
  run(ctx) {
    const foe = ctx.foe();
    return (
      ctx.summonCmd(command, { foe, check: true }) &&
      runIfStillCasting(ctx, anim, () => ctx.summonCmd(command, { foe }))
    );
  },
});

const rune = (name: string): SupportRule => ({
  who: "self",
  // The duration is whatever spendRestSp returns, so it is worked out anew for each cast.
  run: (ctx) => ctx.buff({ name, lv: 1, time: spendRestSp(ctx) }),
});

const shape = (name: string, stats: Partial<Stats>): SupportRule => ({
  who: "self",
  // The status is given at once, but the summon goes 0.3 seconds later.
  run(ctx) {
    ctx.after(0.3, ctx.dropSummon);
    ctx.buff({ name, lv: 5, time: ctx.cha(120), stats });
  },
});

// biome-ignore format: one summon a line
const souls = new Map<string, readonly [status: string, stat: StatKey]>([
  ["Phoenix", ["phoenixSoul", "atk"]],
  ["Ja",      ["jaSoul",      "tal"]],
  ["Gadina",  ["gadinaSoul",  "def"]],
  ["Buiten",  ["buitenSoul",  "vit"]],
]);

/**
 * Splits a model name into a base and one last digit: "Ja3" gives jaSoul at level 3 with 30 tal.
 * Gaos has no digit and so is handled before the pattern. A missing name, an unknown base or a
 * name without exactly one closing digit gives null.
 */
function soulOf(model = ""): StatusRecord | null {
  if (model === "Gaos") return { name: "gaosSoul", lv: 5, stats: { atk: 40, def: 40 } };
  const [, base = "", digit] = /^(\D+)(\d)$/.exec(model) ?? [];
  const soul = souls.get(base);
  // Levels above 4 count as 4, so "Phoenix6" gives 40 atk. Without a match this is NaN, which does
  // no harm because soul is then undefined and null is returned.
  const lv = Math.min(4, Number(digit));
  return soul ? { name: soul[0], lv, stats: { [soul[1]]: 10 * lv } } : null;
}

/**
 * Fails just when no summon is out. A second use on the same summon tells the player so and still
 * returns true, but gives no status.
 */
function summonSoul(ctx: SupportCastContext): boolean {
  const summon = ctx.ownedSummon();
  if (!summon) return ctx.fail(translate("ต้องมีสัตว์อัญเชิญอยู่ก่อน"));
  // The flag must be read before it is set below, or no summon would ever yield a soul. It is set
  // even for a model that has none.
  const soul = summon.souled ? null : soulOf(summon.spec.model);
  if (summon.souled) ctx.say("SummonSoul has already been used");
  summon.souled = true;
  if (soul) ctx.after(0.4, () => ctx.buff({ ...soul, time: 240 }));
  return true;
}

export const monkey: RaceRules<"mnk"> = {
  summonDefense: commanding("summonDefense", "recall"),
  summonAttack: commanding("summonAttack", "attack"),
  unsummon: commanding("unsummon", "dismiss"),
  summonRelease: commanding("summonRelease", "release"),
  instantBlaze: specialMove("instantBlaze", "blaze"),
  earthGuard: specialMove("earthGuard", "guard"),
  summonSoul: { who: "ally", run: summonSoul },

  phoenix: calling(({ lv }) => ({
    name: "phoenix",
    model: `Phoenix${lv}`,
    every: 1.5,
    range: 10,
    lv,
    mind: true,
  })),
  gadina: calling(({ lv }) => ({
    name: "gadina",
    model: `Gadina${lv}`,
    every: 1.6,
    range: 9,
    lv,
    mind: true,
  })),
  ja: calling(({ lv, n, ilDmg }) => ({
    name: "ja",
    model: `Ja${lv}`,
    passive: true,
    lv,
    grows: true,
    mind: true,
    aura: { stats: { tal: n(0, 10) } },
    burst: ilDmg() ?? 200 * lv,
  })),
  buiten: calling(({ lv }) => {
    // The cap keeps the model name and the buiten value in step: a level 5 cast still asks for
    // Buiten4.
    const buiten = Math.min(4, lv);
    return { name: "buiten", model: `Buiten${buiten}`, passive: true, fixed: true, buiten };
  }),
  lavu: {
    who: "self",
    ownFx: ["lavu"],
    // The old summon is dropped at 0.3 seconds and lavu comes at 0.4. Turned round, the drop could
    // fall on lavu itself. The time is worked out once, so that the summon and the status get the
    // same length.
    run(ctx) {
      const time = ctx.cha(60);
      ctx.after(0.3, ctx.dropSummon);
      ctx.after(0.4, () =>
        ctx.summon({
          name: "lavu",
          fx: ["mnk", "lavu"],
          ahead: 3,
          owned: true,
          passive: true,
          flying: true,
          time,
          lv: ctx.lv,
        }),
      );
      ctx.buff({ name: "lavu", time });
    },
  },
  summonGaos: {
    who: "none",
    // The item is taken inside the delayed step, together with the summoning, and not at the start
    // of the cast.
    run: (ctx) =>
      ctx.after(0.4, () => {
        ctx.take("m_spo5");
        ctx.summon({
          ...companion,
          name: "gaos",
          model: "Gaos",
          ahead: 9,
          every: 1.4,
          range: 12,
          mind: true,
        });
      }),
  },

  instantCast: { who: "self", run: ({ buff, cha }) => buff({ name: "instantCast", time: cha(12) }) },
  runicFlame: rune("runicFlame"),
  runicSand: rune("runicSand"),
  fireAvatar: shape("fireAvatar", { agi: 100, tal: 100 }),
  earthForm: shape("earthForm", { atk: 100, def: 100 }),
};
