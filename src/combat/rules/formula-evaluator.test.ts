/*
 * Evaluates small formulas against one shared environment, with a fixed roll of 0.5 so that random
 * operators give known results. Further tests count rolls to pin down which operands are worked
 * out, and tell the throwing evalFormula from the forgiving formulaOr.
 */
import { afterEach, expect, test, vi } from "vitest";
import { evalFormula, type Formula, formulaOr } from "./formula-evaluator";

// Gives console.warn back after the test that silences it.
afterEach(() => vi.restoreAllMocks());

/**
 * Without lck the variable reads as 0 and luck adds nothing: tal 100 turns 40 into 120, and agi
 * 128 halves 180 to 90.
 */
const env = {
  atk: 40,
  x: 7,
  tal: 100,
  cha: 100,
  agi: 128,
  slv: new Map([["fireBall", 3]]),
  skills: new Set([404]),
  passives: new Map([["brutestrength", 2]]),
};

// biome-ignore format: one case a line
test.each<[Formula, number | null]>([
  [5, 5],
  ["atk", 40],
  ["foo", 0],
  ["constructor", 0],
  ["skills", 0],
  ["?", null],
  [["*", "atk", "?"], 40],
  [["+", "?", 5], 5],
  [["-", 2, 5], -3],
  [["/", 10, 4], 2.5],
  [["/", 10, 0], 0],
  [["/", 10, "?"], 10],
  [["floor", 2.7], 2],
  [["ceil", 2.2], 3],
  [["round", 2.5], 3],
  [["round", -2.5], -2],
  [["min", "?", "?"], null],
  [["min", "?", 4], 4],
  [["min", 4, "?"], 4],
  [["min", 4, -1], -1],
  [["max", "?", 4], 4],
  [["max", "?", -4], 0],
  [["clamp", "x", 0, "?"], 7],
  [["clamp", "x", 0, 5], 5],
  [["clamp", "x", 9, 12], 9],
  [["pow", 2, 10], 1024],
  [["rand", 3, 3], 3],
  [["rand", 0, 2], 1],
  [["tal", "atk"], 120],
  [["lckadj", 10], 10],
  [["chaadj", 100], 250],
  [["agiadj", 180], 90],
  [["slv", "fireBall"], 3],
  [["slv", "atk"], 0],
  [["debuff", "x"], 7],
  [["skill", 404], 1],
  [["skill", 405], 0],
  [["if", "?", 1, 2], 2],
  [["if", "x", 1, 2], 1],
  [["pas", "bRuTe"], 2],
  [["pas", "speed"], 0],
  [["toString", 1], 0],
  [["+", ["*", 2, "x"], ["floor", ["/", "atk", 3]]], 27],
])("%j is %j", (formula, value) => expect(evalFormula(formula, env, () => 0.5)).toBe(value));

test("rolls for both sides of a maximum, but only in the chosen branch", () => {
  const roll = vi.fn(() => 0.9);
  expect(evalFormula(["max", ["rand", 0, 2], ["rand", 0, 10]], {}, roll)).toBe(9);
  expect(roll).toHaveBeenCalledTimes(2);
  evalFormula(["if", 1, 5, ["rand", 0, 2]], {}, roll);
  // The divisor is worked out first, and a 0 ends the division before the dividend can roll.
  evalFormula(["/", ["rand", 0, 2], 0], {}, roll);
  expect(roll).toHaveBeenCalledTimes(2);
});

test("refuses what is no formula, and offers a way around it", () => {
  const told = vi.spyOn(console, "warn").mockImplementation(() => {});
  // The last one has all its operands, but the null among them throws when it is evaluated in
  // turn.
  const broken = [["floor"], ["+", 1], ["clamp", 1, 2], null, true, {}, undefined, ["+", 1, null]];
  for (const formula of broken) expect(() => evalFormula(formula as Formula, env)).toThrow(TypeError);
  expect(formulaOr(["floor"], env, 10)).toBe(10);
  expect(formulaOr(["floor"], env, 10)).toBe(10);
  // Two failures, one warning: texts already told are kept for as long as the module lives.
  expect(told).toHaveBeenCalledTimes(1);
  expect(formulaOr("?", env, 1)).toBe(1);
  expect(formulaOr(undefined, env, 3)).toBe(3);
  // The square root of -8 is NaN, which throws nothing and still has to yield the fallback.
  expect(formulaOr(["pow", -8, 0.5], env, 4)).toBe(4);
  expect(formulaOr("x", env, 1)).toBe(7);
});
