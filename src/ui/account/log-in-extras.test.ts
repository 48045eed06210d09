/*
 * Checks that buildDay reads a stamp as milliseconds in base 36, and gives null for malformed, too
 * early or out-of-range ones.
 */
import { describe, expect, it } from "vitest";
import { buildDay } from "./log-in-extras";

describe("the day of a build", () => {
  it.each([
    [Date.UTC(2026, 11, 5, 23, 59).toString(36), "2026-12-05"],
    [(1_500_000_000_000).toString(36), null],
    ["dev", null],
    ["7fcd-9007", null],
    ["zzzzzzzzzzzzzzzz", null],
  ])("of stamp %s is %s", (stamp, day) => {
    expect(buildDay(stamp)).toBe(day);
  });
});
