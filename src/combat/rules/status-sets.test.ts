import { expect, it } from "vitest";
import {
  berserkerRushResists,
  floatResists,
  negativeStatuses,
  positiveStatuses,
  shieldStatuses,
  statusClearSet,
  statusDispelSet,
  systemStatuses,
  unresistableStatuses,
  wingResists,
} from "./status-sets";

// biome-ignore format: a line for each kind
it.each([
  ["good",                positiveStatuses,     "atkUp holyWolf bubbleShield blueFlag",   "poison sleep"],
  ["bad",                 negativeStatuses,     "poison sleep atkDown blueFlag",          "atkUp holyWolf"],
  ["unresistable",        unresistableStatuses, "petrify grab tent cosmicRift",           "poison sleep"],
  ["system",              systemStatuses,       "hpDrain death mount lock",               "poison petrify"],
  ["cleared",             statusClearSet,       "bleed atkUp atkDown acid",               "burn charm petrify"],
  ["dispelled",           statusDispelSet,      "burn charm bubbleShield confuse",        "bleed atkUp petrify"],
  ["shield",              shieldStatuses,       "bubbleShield perfectArmor reverse repel", "holyWolf"],
  ["kept off in the air", floatResists,         "groundLock frost heavy maim",            "ice sleep snowMan"],
  ["kept off by wings",   wingResists,          "groundLock frost heavy maim ice",        "sleep snowMan"],
  ["kept off in a rush",  berserkerRushResists, "groundLock frost heavy maim ice sleep snowMan", "poison"],
])("%s", (_, set, some, others) => {
  const names = `${some} ${others}`.split(" ");
  expect(names.filter((name) => set.has(name)).join(" ")).toBe(some);
});
