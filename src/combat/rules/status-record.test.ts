import { describe, expect, it } from "vitest";
import { eachStat } from "../../game/rules/characters/characters";
import { makeStatus } from "./status-record";
import { statusModifiers } from "./status-table";

describe("what a status changes", () => {
  const everyStat = (value: number) => eachStat(() => value);

  // biome-ignore format: one case a line
  it.each([
    [["enrage", 3, 20],        { lv: 3, time: 20, value: 0, dmg: 16, range: 10, force: 10 }],
    [["titanForm", 2],         { lv: 2, time: 1, value: 0, stats: { def: 80, vit: 80 }, range: 60, weight: 30 }],
    [["defDown", 2, 10, 35],   { lv: 2, time: 10, value: 35, stats: { def: -35 } }],
    [["atkUp"],                { lv: 1, time: 1, value: 0, stats: { atk: 0 } }],
    [["sleep", 2, 4],          { lv: 2, time: 4, value: 0 }],
    [["Enrage"],               { lv: 1, time: 1, value: 0 }],
    [["constructor"],          { lv: 1, time: 1, value: 0 }],
    [["autoLife", 2],          { lv: 2, time: 1, value: 0, autoLife: 201 }],
    [["worldEncarta", 5, 9, 44], { lv: 5, time: 9, value: 44, stats: { def: 8 } }],
    [["bless", 2],             { lv: 2, time: 1, value: 0, stats: everyStat(12), say: "You have been bless" }],
  ] as [Parameters<typeof makeStatus>, object][])("%j", (given, made) =>
    expect(makeStatus(...given)).toEqual({ name: given[0], ...made }),
  );

  it.each([
    [10, 1],
    [9, 0],
    [7.5, 1.5],
  ])("lights up so that the last time falls on the end: %d s", (time, first) =>
    expect(makeStatus("illuminate", 1, time).regen).toMatchObject({ hp: 4, mp: 1, sp: 1, every: 3, first }),
  );

  it("has a rule for 53 statuses, the changes of each stat among them", () =>
    expect(statusModifiers.size).toBe(53));
});
