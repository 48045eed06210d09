/*
 * Works out one sheet with heavy gear and one with gear of negative weight, where the total of -11
 * must slow or speed him no more than zero would.
 */
import { expect, test } from "vitest";
import { eachStat } from "../../../game/rules/characters/characters";
import { inspectSheet } from "./inspect-sheet";

const wolf = {
  race: "wlf",
  stats: eachStat(() => 22),
  equipment: "w_wlf1,a_wlf",
};

test.each([
  [12, 10, { weight: 35, speed: 3.1 }],
  [-30, 3, { weight: -11, speed: 4.5 }],
])("gear that weighs %d and a bag of %d", (weight, bag, figures) => {
  const sheet = inspectSheet({ ...wolf, bag }, { w_wlf1: { weight, stats: { agi: 3 } } });
  expect(sheet).toMatchObject({ ...figures, gear: { agi: 3, atk: 0 } });
});
