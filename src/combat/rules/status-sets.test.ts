import { describe, expect, it } from "vitest";
import {
  berserkerRushResists,
  floatResists,
  negativeStatuses,
  positiveStatuses,
  rootStatuses,
  shieldStatuses,
  statusClearSet,
  statusDispelSet,
  statusNames,
  systemStatuses,
  unresistableStatuses,
  wingResists,
} from "./status-sets";

describe("kinds of statuses", () => {
  // biome-ignore format: one set a line
  it.each([
    ["good",                 positiveStatuses,     119],
    ["bad",                  negativeStatuses,      80],
    ["unresistable",         unresistableStatuses,  56],
    ["system",               systemStatuses,        25],
    ["cleared",              statusClearSet,        49],
    ["dispelled",            statusDispelSet,       76],
    ["shield",               shieldStatuses,         9],
    ["rooting",              rootStatuses,           5],
    ["kept off in the air",  floatResists,           7],
    ["kept off by wings",    wingResists,            8],
    ["kept off in a rush",   berserkerRushResists,  10],
  ])("%s", (_, set, size) => expect(set.size).toBe(size));

  it("knows 206 statuses", () => expect(statusNames).toHaveLength(206));
});
