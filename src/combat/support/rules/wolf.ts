// The wolf's support: courage for the party, and blessings on his sword and armour.
import { translate } from "../../../core/text";
import { luckAdjustedChance } from "../../rules/formulas";
import type { RaceRules, SupportRule } from "../types";

/** Counts what a worn piece gives a second time. */
const holy = (name: string, family: string, stat: "atk" | "def"): SupportRule => ({
  who: "self",
  // An empty slot or a piece without the stat counts as 0 and gives no status. Nothing is
  // returned, so the cast goes through even then.
  run({ gear, buff, cha }) {
    const amount = gear(family)?.[stat] ?? 0;
    if (amount > 0) buff({ name, time: cha(24), stats: { [stat]: amount } });
  },
});

export const wolf: RaceRules<"wlf"> = {
  braveSpirit: {
    who: "near",
    range: ({ rm }) => 15 * rm(),
    run(ctx) {
      // The skill's own formula rows win, and the plain level is used where they say nothing. At
      // level 3 this gives 8 dmg and 0.3 run.
      const lv = ctx.ilLv("valor") ?? ctx.lv;
      ctx.buff({ name: "valor", lv, time: ctx.ilTime("valor") ?? 15, dmg: 2 + 2 * lv, run: 0.1 * lv });
    },
  },
  secondWind: {
    who: "self",
    // Works strictly below a quarter of the hp. The heal is the smaller of half the hp and ten
    // times the character level: with 1000 hp at level 30 it is 300, not 500.
    run: ({ me, level, give, fail }) =>
      me.hp < 0.25 * me.maxHp
        ? give({ heal: Math.min(Math.ceil(0.5 * me.maxHp), 10 * level()), ko: Math.ceil(0.5 * me.mko) })
        : fail(translate("ใช้ได้เมื่อ HP ต่ำกว่า 25%")),
  },
  massResurrection: {
    who: "near",
    range: 40,
    // The chance before luck is 25 a level, so 50 at level 2.
    run: ({ lv, st, give }) => give({ revive: luckAdjustedChance(25 * lv, st().lck), healPct: 50, after: 5 }),
  },
  darkEdge: {
    who: "self",
    // Only a null from the formula rows falls back to two seconds a level; a 0 would be kept.
    run: ({ lv, ilTime, buff }) =>
      buff({ name: "darkEdge", time: ilTime("darkEdge") ?? 2 * lv, effectDmg: true }),
  },
  lunarEclipse: {
    who: "self",
    run: ({ n, ilTime, buff }) =>
      buff({
        name: "lunarEclipse",
        time: ilTime("lunarEclipse") ?? n(1, 12),
        speed: n(0, 40),
        range: n(0, 40),
      }),
  },
  holySword: holy("holySword", "w", "atk"),
  holyArmor: holy("holyArmor", "a", "def"),
};
