import { afterEach, expect, it } from "vitest";
import { RaceCodes } from "./races";
import {
  applyCreationRules,
  autoSpreadStats,
  canStepStat,
  raceCreationRule,
  SuggestedBuilds,
  validStatSpread,
} from "./start-stats";

afterEach(() => applyCreationRules({ races: {} }));
const start = [5, 5, 5, 5, 5, 5, 5, 5];
const addRule = { mode: "add", points: 4, min: 3, max: 12, start };

it("has a usual rule", () => {
  expect(raceCreationRule("pgn")).toEqual({
    mode: "move",
    points: 4,
    min: 3,
    max: 12,
    start: [4, 7, 6, 4, 10, 8, 10, 7],
  });
  expect(raceCreationRule("new")).toEqual(raceCreationRule("rab"));
});

it("takes the server's rules and names the races that changed", () => {
  expect(applyCreationRules(JSON.stringify({ races: { wlf: addRule, cat: addRule } }))).toEqual([
    "wlf",
    "cat",
  ]);
  expect(applyCreationRules({ races: { wlf: addRule, cat: { ...addRule, points: 5 } } })).toEqual(["cat"]);
  for (const broken of ["{", "7", "{}", { races: null }]) expect(applyCreationRules(broken)).toEqual([]);
  expect(raceCreationRule("cat").points).toBe(5);
  expect(applyCreationRules({ races: { wlf: addRule, cat: { ...addRule, start: [1] } } })).toEqual(["cat"]);
  expect(raceCreationRule("cat").mode).toBe("move");
});

it("judges spreads and steps where points are moved", () => {
  const stats = raceCreationRule("wlf").start; // 8 9 8 8 7 6 6 4
  const spread = (...moves: number[]) => stats.map((stat, i) => stat + (moves[i] ?? 0));
  expect(validStatSpread("wlf", spread(2, -2))).toBe(true);
  expect(validStatSpread("wlf", spread(2, -1))).toBe(false);
  expect(validStatSpread("wlf", spread(2, -3, 3, -2))).toBe(false); // five points
  expect(validStatSpread("wlf", spread(0, 0, 0, 0, 0, 0, 2, -2))).toBe(false); // luck 2
  expect(validStatSpread("wlf", [...stats.slice(0, 7), Number.NaN])).toBe(false);
  expect(validStatSpread("wlf", [])).toBe(false);
  const spent = spread(4, -4);
  expect(canStepStat("wlf", spent, 2, 1)).toBe(false);
  expect(canStepStat("wlf", spent, 2, -1)).toBe(false);
  expect(canStepStat("wlf", spent, 0, -1)).toBe(true);
  expect(canStepStat("wlf", spent, 0, 1)).toBe(false); // above the most
});

it("judges spreads and steps where points are added", () => {
  applyCreationRules({ races: { wlf: addRule } });
  expect(validStatSpread("wlf", [8, 5, 5, 5, 5, 5, 5, 5])).toBe(false);
  expect(validStatSpread("wlf", [9, 5, 5, 5, 5, 5, 5, 5])).toBe(true);
  expect(validStatSpread("wlf", [10, 4, 5, 5, 5, 5, 5, 5])).toBe(false);
  expect(canStepStat("wlf", start, 0, -1)).toBe(false);
  expect(canStepStat("wlf", start, 0, 1)).toBe(true);
});

it("spreads the points of a race change as the old ones were", () => {
  applyCreationRules({ races: { wlf: addRule, cat: addRule, bat: { ...addRule, max: 5 } } });
  expect(autoSpreadStats("wlf", [7, 5, 5, 5, 5, 5, 5, 7], "cat")).toEqual([7, 5, 5, 5, 5, 5, 5, 7]);
  expect(autoSpreadStats("wlf", start, "cat")).toEqual([6, 6, 6, 6, 5, 5, 5, 5]);
  expect(autoSpreadStats("wlf", start, "bat")).toEqual(start);
  expect(autoSpreadStats("wlf", start, "mol")).toEqual(raceCreationRule("mol").start);
});

it("suggests only builds that the usual rule allows to the point", () => {
  for (const race of RaceCodes)
    for (const [, stats] of SuggestedBuilds[race])
      expect([race, stats, validStatSpread(race, stats)]).toEqual([race, stats, true]);
});
