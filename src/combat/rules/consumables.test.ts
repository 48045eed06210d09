/*
 * Runs item codes and records through consumableEffect and compares the whole effect with the
 * expected one. Each row also holds isUsableItem to the same verdict, so the two cannot drift
 * apart over what counts as usable.
 */
import { expect, test } from "vitest";
import { eachStat } from "../../game/rules/characters/characters";
import { consumableEffect, isUsableItem } from "./consumables";

/**
 * Only the bless row needs it: level 3 gives 4 + 4 * 3 = 16 for every stat. Its time is 30
 * although the status text says 20.
 */
const everyStat = (value: number) => eachStat(() => value);

// biome-ignore format: one case a line
test.each([
  ["f_key1", { cType: "key" }, {}],
  ["o_x", { cType: "mount" }, null],
  ["f_x", undefined, null],
  ["f_x", {}, null],
  ["f_x", { cType: "constructor" }, null],
  ["f_cam1", { cType: "camera", hp: 0, mp: 20, sp: 5 }, { mp: 20, sp: 5 }],
  ["f_hpb1", { cType: "potion", hp: 0, des_en: "Heals you (25% HP)" }, { hpPct: 25 }],
  ["f_x", { cType: "potion", des_en: "(10% mp) and (0% SP)" }, { mpPct: 10 }],
  ["f_x", { cType: "boost", status: "lifeBoost2%60" }, { buff: { name: "lifeBoost2", time: 60, maxHp: 800 } }],
  ["f_x", { cType: "boost", status: "lifeBoost%3%45" }, { buff: { name: "lifeBoost", time: 45, maxHp: 1200 } }],
  ["f_x", { cType: "boost", status: "magicBoost1%30%0" }, { buff: { name: "magicBoost1", time: 30 } }],
  ["f_x", { cType: "boost", status: "speedBoost" }, { buff: { name: "speedBoost", time: 30, speedFloor: 5 } }],
  ["f_x", { cType: "drug", status: "bless3%20" }, { buff: { name: "bless", time: 30, stats: everyStat(16) } }],
  ["f_x", { cType: "drug", status: "invisible1%15" }, { buff: { name: "invisible1", time: 15, hide: true } }],
  ["f_x", { cType: "drug", status: "noKo1%15" }, { buff: { name: "noKo1", time: 15 } }],
  ["f_x", { cType: "drug", status: "noHate" }, { buff: { name: "noHate", time: 30 } }],
  ["f_x", { cType: "drug", status: "poison1%99" }, { buff: { name: "poison", time: 10, bad: true, regen: { hpPct: -2, every: 1 } } }],
  ["f_x", { cType: "drug", status: "sleep" }, { buff: { name: "sleep", time: 3, bad: true, root: true } }],
  ["d_x", { cType: "food", stats: { atk: 4 }, status: "remedy" }, { buff: { name: "food", time: 180, stats: { atk: 4 } } }],
  ["d_x", { cType: "food", stats: { atk: 4 }, status: "noKo" }, { buff: { name: "noKo", time: 30 } }],
  ["f_exl1", { cType: "elixir", des_en: "(5% hp)" }, { hpPct: 100, mpPct: 100, spPct: 100 }],
  ["f_ton1", { cType: "tonic" }, { hpPct: 30, mpPct: 30, spPct: 30 }],
  ["f_exl2", { cType: "elixir", des_en: "Nothing hurts (45 SEC)" }, { buff: { name: "resilient", time: 45 } }],
  ["f_ton2", { cType: "tonic" }, { buff: { name: "resilient", time: 30 } }],
])("using %s: %j", (code, item, effect) => {
  // Compares by value, so a pool of 0 must be left out, not set to 0. The rows also fix who wins:
  // a noKo status replaces the food buff, the unknown remedy leaves it alone, and the fixed 100 of
  // f_exl1 beats the 5% in its description.
  expect(consumableEffect(code, item)).toEqual(effect);
  // An empty effect is not null: the key fills nothing and still has to count as usable.
  expect(isUsableItem(item)).toBe(effect !== null);
});
