import { describe, expect, it } from "vitest";
import { parseBag } from "../items/items";
import {
  canRaiseStat,
  carryWeight,
  freeStatPoints,
  levelStatGrowth,
  runSpeedAndWeight,
  setBonusStats,
  statBase,
  statBonus,
  totalStats,
} from "./characters";

const none = [0, 0, 0, 0, 0, 0, 0, 0];

describe("growth and load", () => {
  it("grows with the level and gives two points for each", () => {
    expect(Object.values(levelStatGrowth("wlf", 1))).toEqual(none);
    expect(levelStatGrowth("wlf", 50).atk).toBe(40);
    expect(levelStatGrowth("constructor", 50)).toEqual(levelStatGrowth("rab", 50));
    expect(freeStatPoints(0, none)).toBe(0);
    expect(freeStatPoints(10, [3, 3, 0, 0, 0, 0, 0, 0])).toBe(12);
    expect(canRaiseStat(3, [3, 0, 0, 0, 0, 0, 0, 0], 0)).toBe(false);
    expect(canRaiseStat(3, [3, 0, 0, 0, 0, 0, 0, 0], 1)).toBe(true);
  });

  it.each([
    ["Rabbit", [322], [2, -1], 10, 15],
    ["Rabbit", [322, 324], [], 10, 11],
    ["Whale", [131, 134, 431], [], 0, 36],
    ["Cat", [131, 132], [], 0, 8],
    ["Dragon", [], [], 0, 10],
  ])("loads a %s with skills %j and gear %j", (race, skills, weights, bagSize, load) => {
    expect(carryWeight(race, skills, weights, bagSize)).toBe(load);
  });

  it("lets light gear lighten the run, not the shown load", () => {
    expect(runSpeedAndWeight("Wolf", 10, [], [-3], 0)).toEqual({ run: 3.6, weight: 18 });
    expect(runSpeedAndWeight("Wolf", 10, [], [-30], 0).run).toBeCloseTo(4.2);
  });
});

describe("totals", () => {
  const items = { w_a: { stats: { atk: 10 } }, a_a: { stats: { def: 25 } }, p_a1: { stats: { lck: 3 } } };

  it("adds gear, forged stats, the pet and passive skills", () => {
    const bag = parseBag("w_a%n1%s0%a5,w_a%n1%s1%a40%e1");
    const stats = totalStats({ atk: 7 }, "w_a,a_a,c_lost", items, ["234", 241, 141], "wlf", bag, "p_a1");
    // 7 + 10 + 40, + 2 for 141, + 4 tenths of the weapon's 50
    expect(stats).toEqual({ atk: 79, def: 39, agi: 12, vit: 12, mag: 12, cha: 12, tal: 12, lck: 15 });
  });

  it("knows what each race's own skills add", () => {
    const bonus = (race: string, ...skills: number[]) => setBonusStats(race, skills, () => null);
    expect(bonus("whl", 131, 132, 431).vit).toBe(70);
    expect(bonus("cat", 131, 132).agi).toBe(10);
    expect(bonus("pgn", 121, 261)).toMatchObject({ mag: 10, tal: 10 });
    expect(bonus("rab", 131, 441)).toMatchObject({ vit: 10, agi: 10 });
  });
});

describe("stat pairs", () => {
  it("are a base and a bonus for each stat", () => {
    const pairs = "6%1,4%0,7%2,7%0,5%0,6%0,5%0,8%9";
    expect(statBase(pairs)).toEqual([6, 4, 7, 7, 5, 6, 5, 8]);
    expect(statBonus(pairs)).toEqual([1, 0, 2, 0, 0, 0, 0, 9]);
    expect(statBase("6%1,4%0,7%2,7%0,5%0,6%0,5%5")).toBeNull();
    expect(statBonus("6%1,4%0,7%x,7%0,5%0,6%0,5%5")).toEqual([1, 0, 0, 0, 0, 0, 5, 0]);
    expect(statBonus(undefined)).toEqual(none);
  });
});
