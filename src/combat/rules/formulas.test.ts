/*
 * Checks the combat arithmetic, the chaining of skills and the counting of passives against worked
 * values. Fixed rolls take the place of chance: the two extremes show the bounds of a range, and a
 * roll that throws shows that a calculation draws nothing. The skill tests share one small table,
 * whose gaps and odd entries are there for particular cases.
 */
import { describe, expect, it } from "vitest";
import { randomBetween } from "../../core/random";
import type { SkillTable } from "../../game/rules/static-data";
import {
  agilityScaledTime,
  baseDamage,
  charmScaled,
  charmScaledTime,
  comboFactor,
  comboPredecessor,
  gearCritBonus,
  hitDamage,
  luckAdjustedChance,
  luckBonus,
  passiveCount,
  passiveCounts,
  reduceByDefence,
  talentScaled,
} from "./formulas";

const lowest = (): number => 0;
/**
 * Just under 1, as Math.random never returns 1 itself. Over a range of 3 it gives 2.999997, which
 * rounds down to the last step, 2.
 */
const highest = (): number => 0.999999;
/**
 * Passing this as the source proves more than the result: the row fails if the calculation rolls
 * at all, for instance with luck 0.
 */
const never = (): number => {
  throw new Error("nothing is rolled here");
};

// The calls in the table run while the tests are collected, so a throw in one of them breaks the
// whole collection, not just its own row. Two rows guard against floating point: 50 * 1.1 comes
// out slightly above 55 and must not be rounded up to 56, and 0.7 * 90 comes out slightly below 63
// and must not be cut to 62. The gear rows mark the edge of a 7% chance: a roll of 0.069 lifts 99
// to 178, while 0.07 leaves it at 99.
describe("numbers", () => {
  // biome-ignore format: one case a line
  it.each([
    ["damage without luck",            baseDamage(10.2, 0, 1, never),                          11],
    ["a multiplier of at most 5",      baseDamage(10, 0, 7, never),                            50],
    ["a multiplier of at least 0",     baseDamage(10, 0, -2, never),                            0],
    ["damage with luck",               baseDamage(10, 50, 1, highest),                         19],
    ["a tenth more, which is whole",   baseDamage(50, 0, 1.1, never),                          55],
    ["a share that is whole",          hitDamage(0.7 * 90, {}, {}, never),   hitDamage(63, {}, {}, never)],
    ["no defence",                     reduceByDefence(100, 0, 0, never),                      99],
    ["a good defence",                 reduceByDefence(100, 64, 0, never),                     57],
    ["the best defence",               reduceByDefence(1000, 512, 0, never),                  333],
    ["defence counts to 512",          reduceByDefence(1000, 9000, 0, never),                 333],
    ["a blow always lands",            reduceByDefence(0, 400, 0, never),                       1],
    ["a hit without stats",            hitDamage(100.9, {}, {}, never),                        99],
    ["a hit on defence",               hitDamage(100, { lck: 0 }, { def: 64, lck: 0 }, never), 57],
    ["chance, luck 0",                 luckAdjustedChance(10, 0),                              10],
    ["chance, luck 100",               luckAdjustedChance(10, 100),                            18],
    ["a third, luck 100",              luckAdjustedChance(30, 100),                            46],
    ["a fifth, luck 512",              luckAdjustedChance(20, 512),                            60],
    ["certainty stays",                luckAdjustedChance(100, 512),                          100],
    ["impossibility stays",            luckAdjustedChance(0, 512),                              0],
    ["no talent counts as 1",          talentScaled(15, 0, 0, never),                          15],
    ["talent",                         talentScaled(40, 100, 0, never),                       120],
    ["talent that is whole",           talentScaled(15, 360, 0, never),                       123],
    ["talent for a loss",              talentScaled(-3.5, 100, 0, never),                      -3],
    ["talent with luck",               talentScaled(100, 100, 50, highest),                   318],
    ["charm",                          charmScaled(100, 100, 0, never),                       250],
    ["even charm",                     charmScaledTime(10, 7, 7),                              10],
    ["64 less charm",                  charmScaledTime(10, 0, 64),                              5],
    ["100 more charm",                 charmScaledTime(4, 100, 0),                              8],
    ["10 less charm",                  charmScaledTime(10, 50, 60),                             8],
    ["no agility",                     agilityScaledTime(180, 0, 0, never),                   180],
    ["agility 128",                    agilityScaledTime(180, 128, 0, never),                  90],
    ["the last step of a chain",       comboFactor("pnd", 4),                                1.25],
    ["a chain starts over",            comboFactor("pnd", 5),                                 0.3],
    ["a race without a chain",         comboFactor("mnk", 3),                                 0.5],
    ["no race",                        comboFactor("constructor", 1),                         0.5],
    ["gear without a bonus",           gearCritBonus(99, "wlf", { weapon: "w_bsn43", armor: "a_wlf43" }, 0, never), 99],
    ["a lucky blow",                   gearCritBonus(99, "wlf", { weapon: "w_wlf58" }, 0, () => 0.069),            178],
    ["no lucky blow",                  gearCritBonus(99, "wlf", { weapon: "w_wlf58" }, 0, () => 0.07),              99],
    ["three pieces together",          gearCritBonus(10, "cat", { weapon: "w_cat44", armor: "a_all58", accessory: "c_all43" }, 0, () => 0.139), 18],
  ])("%s", (_, actual, expected) => expect(actual).toBe(expected));

  it("stays finite and above 0 however low agility falls", () => {
    // These values lie around -128 because agility 128 halves a time. A plain 128 / (128 + agi)
    // fits that, but would divide by 0 at -128 and turn negative at -129.
    for (const agi of [-127, -128, -129, -5000]) {
      const time = agilityScaledTime(2, agi, 0);
      expect(time).toBeGreaterThan(2);
      // This also refuses NaN, since no comparison with NaN holds.
      expect(time).toBeLessThan(Number.POSITIVE_INFINITY);
    }
  });

  it("never draws the upper bound", () => {
    expect([randomBetween(3, 6, lowest), randomBetween(3, 6, highest)]).toEqual([3, 5]);
    // An empty or reversed range gives its first bound without a roll, here 6 both times.
    expect([randomBetween(6, 6, never), randomBetween(6, 2, never)]).toEqual([6, 6]);
    // Luck 11 adds from 0 to 2, and negative luck adds 0 without a roll.
    expect([luckBonus(11, lowest), luckBonus(11, highest), luckBonus(-3, never)]).toEqual([0, 2, 0]);
  });
});

describe("skills", () => {
  // The 200s are for chains, the 300s for passives. 212 stands between 211 and 213 so that the
  // search has to step over a skill of another chain, and 305 has an empty anim, which must not be
  // counted as a passive.
  const skills: SkillTable = {
    201: { code: "wlf_slash1", anim: "slash" },
    202: { code: "wlf_slash2", anim: "slash" },
    203: { code: "wlf_other1", anim: "slash" },
    211: { code: "wlf_leap2", anim: "leap2" },
    212: { code: "wlf_far1", anim: "far" },
    213: { code: "wlf_leap3", anim: "leap3" },
    301: { code: "wlf_a1", anim: "feralInstinct" },
    302: { code: "wlf_b1", anim: "wildHeart" },
    303: { code: "wlf_b2", anim: "wildHeart" },
    304: { code: "wlf_c1", anim: "lawBringer" },
    305: { code: "wlf_d1", anim: "" },
    306: { code: "wlf_e1", anim: "bruteStrength" },
  };

  // A skill follows one below it with the same anim, or with the anim one number lower, as leap3
  // follows leap2. When codes matter, 203 finds nothing, because wlf_other differs from wlf_slash.
  // When they do not, it takes 202 and not 201, the nearest one below. A missing predecessor and
  // an unknown id both give null.
  it.each([
    ["the level before", 202, true, 201],
    ["another code", 203, true, null],
    ["another code, when codes do not matter", 203, false, 202],
    ["past another chain", 213, true, 211],
    ["the first of a chain", 201, true, null],
    ["no such skill", 999, true, null],
  ])("finds what chains into a skill: %s", (_, id, samePrefix, expected) =>
    expect(comboPredecessor(skills, id, samePrefix)).toBe(expected),
  );

  it("counts passives, with what wolves have of their own", () => {
    // 999 is not in the table and has to be passed over without an error.
    const learnt = [301, 302, 303, 304, 305, 306, 999];
    const wolf = passiveCounts(learnt, skills, { race: "wlf", level: 40 });
    // The whole map is compared, so an entry for 305 or 999 would fail. Names are kept in lower
    // case. wildHeart is learnt twice and counts 2, while for a wolf a single feralInstinct counts
    // 3 and a single lawBringer counts as much as the level, 40.
    expect(Object.fromEntries(wolf)).toEqual({
      feralinstinct: 3,
      wildheart: 2,
      lawbringer: 40,
      brutestrength: 1,
    });
    // At the same level another race gets the plain count of 1.
    expect(passiveCounts(learnt, skills, { race: "cat", level: 40 }).get("lawbringer")).toBe(1);
    // A lookup ignores case and is content with part of the name, so BRUTE finds brutestrength. An
    // unknown name gives 0.
    expect([
      passiveCount(wolf, "BRUTE"),
      passiveCount(wolf, "wildHeart"),
      passiveCount(wolf, "none"),
    ]).toEqual([1, 2, 0]);
  });
});
