// The bat's curses: statuses that last long, grow on a victim in shame, and pile up when he has learned to stack them.
import { clamp } from "../../../core/numbers";
import { isMonster, type MonsterRecord } from "../../bodies";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { charmScaledTime } from "../../rules/formulas";
import { bonus, passiveTier } from "../common";
import { passives } from "./passives";
import {
  type BatStatus,
  batVictims,
  claimWatch,
  putBatStatus,
  rollMassCast,
  startStatusTicker,
  watchStatus,
} from "./victims";

/**
 * At 0 a recast does not stack. Above 0 it sets how far stackedLevel climbs, and batTimeout reads
 * the same tier to take the wait off the curses.
 */
const stackTier = (c: CastContext): number => passiveTier(c, passives.stacking);

/** The cast's level, and one more on a victim in shame. */
const shameBonus = (c: CastContext, victim: Foe, lv = c.sLv): number =>
  lv + (c.statusOn(victim, "shame") ? 1 : 0);

/** A curse that is no higher than the victim's raises that one. */
function stackedLevel(
  c: CastContext,
  victim: Foe,
  name: BatStatus,
  lv: number,
  max = c.sLv + stackTier(c),
  min = c.sLv,
): number {
  const tier = stackTier(c);
  const current = c.statusOn(victim, name) ?? 0;
  // With sLv 3, tier 1 and an old level of 3, the new level is 4, and the next cast stays at 4
  // because max is 3 + 1. The limits bind only this raise: a first cast, or one above the old
  // level, passes lv through unclamped.
  return tier > 0 && lv <= current ? clamp(current + tier, min, max) : lv;
}

const cursing =
  (put: (c: CastContext, victim: Foe) => unknown, spreads = (_: CastContext) => true): SkillFn =>
  (c) => {
    // The roll comes before the victims are chosen at 0.4, so a lucky one can already spread this
    // very cast.
    rollMassCast(c);
    c.at(0.4, () => {
      for (const victim of batVictims(c, { mass: spreads(c) })) put(c, victim);
    });
  };

export const phantomBane = cursing((c, victim) => {
  const demon = bonus(c, passives.demonBane);
  const lv = stackedLevel(c, victim, "phantomBane", shameBonus(c, victim) + demon, 6);
  if (demon) c.say("Demon Bane");
  putBatStatus(c, victim, "phantomBane", lv, c.debuff(12, victim) + demon * c.debuff(6, victim));
  // The ticks keep to 0.5, 2.5, 4.5 and so on by the hero's clock, so a recast neither hastens nor
  // delays them. The level is read anew at each tick: 3 gives 21, and a raised curse hurts more
  // from the next tick on.
  startStatusTicker(c, victim, "phantomBane", { every: 2, at: 0.5 }, (level) => {
    c.effect(victim, 6 * level + 3);
    void c.fxAt("phantomBane_hit", c.center(victim));
  });
});

export const dissolute = cursing((c, victim) => {
  const lv = stackedLevel(
    c,
    victim,
    "dissolute",
    shameBonus(c, victim) + bonus(c, passives.deepDissolute),
    4,
  );
  putBatStatus(c, victim, "dissolute", lv, c.debuff(6, victim));
});

/**
 * The null test keeps a monster without an attack clip from counting as acting when current is
 * null too.
 */
const isActing = ({ act, attackClip, current }: MonsterRecord): boolean =>
  !!act || (attackClip !== null && current === attackClip);

/** It hurts the monster each time that it begins a move. */
export const corruption = cursing((c, victim) => {
  const lv = stackedLevel(c, victim, "corruption", shameBonus(c, victim));
  putBatStatus(c, victim, "corruption", lv, c.debuff(15, victim));
  if (!isMonster(victim)) return;
  // A move already under way when the curse lands is not counted as a beginning.
  let acted = isActing(victim);
  watchStatus(c, victim, "corruption", (level) => {
    // This must be worked out before acted is overwritten. Moves that follow each other with no
    // idle frame between them count as one.
    const begins = isActing(victim) && !acted;
    acted = isActing(victim);
    if (!begins) return;
    c.effect(victim, 15 + 15 * level);
    c.markFoes([victim], { sap: { sp: 5 * level }, time: 0.1 });
    void c.fxAt("corruption_hit", c.center(victim));
  });
});

export const curse = cursing((c, victim) => {
  const lv = stackedLevel(c, victim, "curse", shameBonus(c, victim) + bonus(c, passives.deepCurse));
  putBatStatus(c, victim, "curse", lv, c.debuff(15, victim));
});

/**
 * Indexed by level from 1, so level 3 gives 666, and levels past the seventh keep the last value.
 */
const doomBursts = [330, 450, 666, 999, 1199, 1300, 1599];

/** Here the victim's charm is what makes the time longer. */
export const doom = cursing((c, victim) => {
  const lv = stackedLevel(c, victim, "doom", shameBonus(c, victim));
  const time = charmScaledTime(60, c.statsOf(victim).cha ?? 0, c.s.cha);
  // When the status is refused, no watch is claimed, so the timer of an earlier doom stays in
  // force.
  if (!putBatStatus(c, victim, "doom", lv, time) || !isMonster(victim)) return;
  const holds = claimWatch(c, victim, "doom");
  c.later(time, () => {
    // A recast takes the token, which makes the older timer do nothing here: one burst comes, from
    // the latest cast. A dead or vanished monster fails the same test.
    if (!holds() || c.hp <= 0) return;
    void c.fxAt("doom_hit", victim.pos);
    c.effect(victim, doomBursts[clamp(lv, 1, doomBursts.length) - 1] ?? 0);
    c.endStatus(victim, "doom");
  });
});

/**
 * These do not stack on a recast, but shame still adds its level. Blind and confuse levels are
 * summed by fearOf in the hooks.
 */
const clouding = (name: BatStatus): SkillFn =>
  cursing((c, victim) => putBatStatus(c, victim, name, shameBonus(c, victim), c.debuff(15, victim)));

export const blind = clouding("blind");
export const confusion = clouding("confuse");

export const shame = cursing(
  (c, victim) => {
    // The skill's level plays no part: a first cast gives 5, and a second on a victim still in
    // shame gives 6.
    const lv = stackedLevel(c, victim, "shame", shameBonus(c, victim, 5), 4 + stackTier(c), 4);
    putBatStatus(c, victim, "shame", lv, c.debuff(15, victim));
  },
  (c) => c.has(passives.massCast),
);

export const charm = cursing((c, victim) => {
  void c.fxAt("charm_hit", victim.pos, "f");
  // An immune victim is not rolled for. For the others the chance before lck is 50 at level 2,
  // rolled for each victim of a mass cast apart.
  if (isMonster(victim) && victim.extern && !victim.mine && victim.name === "Bat") c.word(victim, "IMMUNE");
  else if (c.roll(c.lck(20 * c.sLv + 10))) putBatStatus(c, victim, "charm", c.sLv, c.debuff(12, victim));
  else c.word(victim, "RESIST");
});
