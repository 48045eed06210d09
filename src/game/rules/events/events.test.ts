/*
 * Runs the wheel, the boost queue and the time texts on plain numbers: elapsed time and chance are
 * passed in, so the expected results can be exact.
 */
import { expect, test } from "vitest";
import { boostsAfter, readBoostState } from "./boosts";
import { formatClock, formatHundredths, formatThaiWeekTime } from "./time-texts";
import { rotationAt, sliceUnderPointer, spinTime, wheelTarget } from "./wheel-turn";

test("the wheel makes five to six turns and stops in the drawn slice, wherever it stood", () => {
  let from = 0;
  for (const slices of [1, 2, 7, 8, 12])
    for (let slice = 0; slice < slices; slice++)
      for (const chance of [0, 0.37, 0.999]) {
        const end = rotationAt(spinTime, from, wheelTarget(from, slice, slices, chance));
        expect([sliceUnderPointer(end, slices), Math.floor((end - from) / 360)]).toEqual([slice, 5]);
        // The next spin starts where this one stopped, so the starting angle varies over the run.
        from = end % 360;
      }
});

test("a boost's waiting parts follow each other, never above the cap", () => {
  const queue = [
    { pct: 400, left: 20 },
    { pct: 150, left: 30 },
  ];
  // No cap is sent, so 300 applies. After 35 seconds the 10 and 20 of the first two parts are
  // spent, and 5 of the third's 30, which leaves 25.
  const state = readBoostState({ boosts: [{ kind: "exp", pct: 500, left: 10, queue }] });
  expect([4, 10, 35, 60].map((gone) => boostsAfter(state, gone))).toEqual([
    [{ kind: "exp", pct: 300, left: 6, rest: 50, next: 300 }],
    [{ kind: "exp", pct: 300, left: 20, rest: 30, next: 150 }],
    [{ kind: "exp", pct: 150, left: 25, rest: 0, next: 0 }],
    [],
  ]);
});

test("multipliers, clocks and the week's times are told as in Thailand", () => {
  expect([150, 200, 125, 1000].map(formatHundredths)).toEqual(["1.5", "2", "1.25", "10"]);
  expect([90_061.9, -5].map(formatClock)).toEqual(["25:01:01", "0:00:00"]);
  // Months count from 0, so this is 13 June: Saturday 18:05 UTC is Sunday 01:05 in Thailand.
  expect(formatThaiWeekTime(Date.UTC(2026, 5, 13, 18, 5) / 1000)).toBe("อา. 01:05 น.");
});
