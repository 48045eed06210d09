import { expect, test } from "vitest";
import { type WeaponProcInput, weaponProcs } from "./weapon-procs";

/** Luck adds one point, a debuff lasts 100 s longer and a charm 200 s, so that each shows where it was used. */
function rolled(roll: number, given: Partial<WeaponProcInput>): string[] {
  const input: WeaponProcInput = {
    race: "wlf",
    weapon: null,
    accessory: null,
    double: false,
    cha: 0,
    targetCha: 0,
    targetPlayer: false,
    targetStill: false,
    mmp: 150,
    mhp: 600,
    only: null,
    lckAdjust: (chance) => chance + 1,
    getDebuff: (time) => time + 100,
    chaAdjust: (time) => time + 200,
    tal: (value) => 2 * value,
    ...given,
  };
  return weaponProcs(input, () => (roll + 0.5) / 100).map(({ on, status, time, value, msg }) =>
    [on, status, time, value, msg].join(" "),
  );
}

// biome-ignore format: a case a line
test.each<[number, Partial<WeaponProcInput>, string[]]>([
  [6,  { weapon: "w_wlf15" },                                    ["target blind 115 0 blind1"]],
  [7,  { weapon: "w_wlf15" },                                    []],
  [0,  { race: "bsn", weapon: "w_wlf15" },                       []],
  [12, { race: "rab", weapon: "w_rab79", double: true },         ["target effectDamage 0 666 "]],
  [13, { race: "rab", weapon: "w_rab79", double: true },         []],
  [12, { race: "chm", weapon: "w_chm15", double: true },         ["target sticky 4 10 sticky1"]],
  [12, { race: "chm", weapon: "w_chm3", double: true },          ["target happy 2 0 happy3"]],
  [13, { race: "chm", weapon: "w_chm3", double: true },          []],
  [0,  { race: "whl", weapon: "w_whl39" },                       ["self bubbleShield 212 80 bubbleShield2"]],
  [20, { race: "mnk", weapon: "w_mnk46", accessory: "c_all46" }, ["target plague 130 layer plague1"]],
  [21, { race: "mnk", weapon: "w_mnk46", accessory: "c_all46" }, []],
  [0,  { weapon: "w_wlf3", accessory: "c_all66", only: [15] },   ["target hpDrain 1 12 hpDrain2"]],
  [0,  { race: "cat", weapon: "w_cat15" },                       []],
  [0,  { race: "cat", weapon: "w_cat15", targetStill: true },    ["target paralysis 103 0 paralysis1"]],
  [0,  { weapon: "w_wlf14" },                                    []],
  [0,  { race: "shp", weapon: "w_shp69" },                       ["self revert 0 0 "]],
])("a roll of %i with %j", (roll, given, procs) => {
  expect(rolled(roll, given)).toEqual(procs);
});
