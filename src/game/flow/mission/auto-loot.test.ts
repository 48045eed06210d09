import { expect, onTestFinished, test } from "vitest";
import { DefaultSettings, Settings } from "../../../core/settings";
import { applyLootFilterState } from "../../../net/lists/loot-filter";
import type { StaticData } from "../../rules/static-data";
import { lootRank, lootRule } from "./auto-loot";

const items = {
  pie: { cType: "food", price: 30 },
  sword: { cType: "equipment", price: -5 },
  herb: { price: 1 },
  gem: { price: 2 },
  junk: { price: 900 },
};
const quests = { 2: { request: "pie2%1", request2: "ore%1,herb%3" } };
const game = { data: { items, quests } as unknown as StaticData, quest: { id: -2 } };

// biome-ignore format: a case a line
test.for([
  [{},                     [30, 50, 1e9, 1e8 + 2, "never"]],
  [{ autoValuable: true }, ["valuable", 50, 1e9, 1e8 + 2, "never"]],
  [{ lootOnly: true },     ["only", "only", 1e9, 1e8 + 2, "never"]],
] as const)("with %o the loot is ranked or left by rule", ([settings, wanted]) => {
  Object.assign(Settings, { autoValuable: false }, settings);
  onTestFinished(() => void Object.assign(Settings, DefaultSettings));
  applyLootFilterState({ skip: ["herb", "junk"], keep: ["gem"] });
  expect(Object.keys(items).map((code) => lootRank(game, code) ?? lootRule(game, code))).toEqual(wanted);
});
