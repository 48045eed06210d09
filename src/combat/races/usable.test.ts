/*
 * Checks three kinds of lookup by skill and race: whether a skill can be used, which contract a
 * number of skill points gives, and which effects are skipped in another player's cast.
 */
import { expect, it } from "vitest";
import { raceEntry, remoteFxSkipOf, SkillLevelPicks } from "./tables";
import { skillUsable } from "./usable";

// biome-ignore format: one case a line
it.each([
  ["one with code",              { code: "wlf_crusader1", anim: "crusader", mode: 1 },       true],
  ["a passive with code",        { code: "wlf_crusader1", anim: "crusader", mode: 0 },       false],
  ["another race's name",        { code: "bsn_crusader1", anim: "crusader", mode: 1 },       false],
  ["one that aims at foes",      { code: "wlf_new1", anim: "new", mode: 1, target: 2 },      true],
  ["a support skill",            { code: "wlf_braveSpirit1", anim: "braveSpirit", mode: 1 }, true],
  ["one without a race",         { code: "", anim: "crusader", mode: 1 },                    false],
  ["none",                       null,                                                       false],
])("tells whether %s is usable", (_, skill, usable) => {
  expect(skillUsable(skill)).toBe(usable);
});

it("picks a contract by the skill points at hand", () => {
  const pick = raceEntry(SkillLevelPicks, "rab", "contract");
  // Values on both sides of each step: 34 still gives 1 and 35 gives 2, 64 still gives 2 and 65
  // gives 3.
  expect([34, 35, 64, 65].map((sp) => pick?.({ sp }))).toEqual([1, 2, 2, 3]);
});

// Undefined means that the race's lists say nothing. Plain objects inherit "constructor", so that
// case shows that only a list's own names count.
it("skips in another player's cast what his race's own lists say, else what the caster skips", () => {
  expect(remoteFxSkipOf("pgn", "frozenBlast_cast")).toBeUndefined();
  expect(remoteFxSkipOf("pnd", "threeStep")).toEqual(["whiteRamp"]);
  expect(remoteFxSkipOf("pnd", "constructor")).toBeUndefined();
});
