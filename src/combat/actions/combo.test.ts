/*
 * Checks the attack chains, the turning towards the target, the hit boxes and the wolf's bonus
 * without a running game. A stub player fixes the skills, the passive level and the random roll,
 * so each outcome can be worked out by hand. The chains are asked directly with a command and a
 * time, and no state is kept between the calls.
 */
import { Vector3 } from "three";
import { expect, test } from "vitest";
import { type ComboContext, comboChains, reaims } from "./combo";
import { attackBoxes, attackPassiveBonus, buildHitBox } from "./hit-boxes";

/**
 * `roll` is in per cent and `passive` is the level of every passive. Rolls such as 30.5 keep clear
 * of rounding: 0.29 * 100 falls just below 29 and would be floored to 28.
 */
const player = (skills: number[], roll = 0, passive = 0): ComboContext => ({
  has: (id) => skills.includes(id),
  pas: () => passive,
  lckAdjust: (chance) => chance,
  say: () => {},
  random: () => roll / 100,
});

// biome-ignore format: a case a line
test.each([
  ["wlf", "nAttack1",             [101], 0.5,  ["nAttack2", 0.8]],
  ["wlf", "nAttack1",             [101], 0.3,  null],
  ["wlf", "nAttack1",             [101], 0.8,  null],
  ["wlf", "nAttack1",             [102], 0.5,  null],
  ["wlf", "nAttack4",             [401], 2.5,  ["nAttack1", 3.1, "nAttack5"]],
  ["wlf", "nAttack5",             [401], 3,    null],
  ["mol", "nAttack3",             [103], 0,    ["nAttack2", 1.7, "nAttack4"]],
  ["mnk", "gadinaArmor_nAttack1", [],    0.5,  ["gadinaArmor_nAttack2", 0.9]],
  ["rab", "nAttack",              [101], 0.5,  null],
])("%s after %s with %j at %f s", (race, command, skills, t, step) => {
  expect(comboChains[race]?.(player(skills), command, t)).toEqual(step);
});

test("the bison's heavy swing comes with a roll of at most its chance", () => {
  // Skill 102 opens the step itself. At passive level 1, skill 103 gives 25 + 5 = 30, so 30.5,
  // floored to 30, still hits and 31.5 misses; 104 adds 15, so 45.5 hits. Without either skill
  // even a roll of 0 must miss.
  const next = (skills: number[], roll: number) =>
    comboChains["bsn"]?.(player([102, ...skills], roll, 1), "nAttack2", 1.2)?.[0];
  expect([next([], 0), next([103], 30.5), next([103], 31.5), next([103, 104], 45.5)]).toEqual([
    "nAttack3",
    "nAttack4",
    "nAttack3",
    "nAttack4",
  ]);
});

test("who turns to the target within a chain", () => {
  const turns = [
    reaims("wlf", player([])),
    reaims("wlf", player([401])),
    reaims("bsn", player([401])),
    reaims("cat", player([])),
  ];
  // The bison doesn't turn even with skill 401, and the cat turns because it has no entry.
  expect(turns).toEqual([false, true, false, true]);
});

test("the range widens a box and moves it back, but not the legendary one", () => {
  const row = attackBoxes["wlf"]?.rows["nAttack1"]?.[0];
  if (!row) throw new Error("no row");
  const swinger = { pos: new Vector3(10, 2, 0), yaw: Math.PI / 2, rangeMod: 1.5, legendWeapon: "w_wlf59" };
  const plain = buildHitBox(row, { ...swinger, weapon: "w_wlf1" });
  const legend = buildHitBox(row, { ...swinger, weapon: "w_wlf59" });
  // Facing +x, the box starts 1 * 1.5 behind x = 10, at 8.5, and its length is 3 * 1.5 = 4.5. The
  // legendary one starts at 9 and keeps its length of 8.
  expect(plain).toMatchObject({ o: { x: 8.5, y: 2 }, w0: 3, w1: 3, len: 4.5, h: 3, legend: false });
  expect(legend).toMatchObject({ o: { x: 9 }, w0: 2, w1: 2, len: 8, h: 2, legend: true });
});

test("the wolf's instinct gives its level in place of one point", () => {
  // Level 3 gives a chance of 4 * 3 = 12 per cent, which lies between the two rolls.
  expect([11.5, 12.5].map((roll) => attackPassiveBonus["wlf"]?.(player([], roll, 3)))).toEqual([3, 1]);
});
