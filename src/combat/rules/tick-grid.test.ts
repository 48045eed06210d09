import { expect, it } from "vitest";
import { isTickPoint, nextTickTime, stepStatusTicks, type TickingStatus } from "./tick-grid";

it.each([
  [0, 0.5],
  [1, 1.5],
  [1.2, 1.5],
  [0.9999999999, 1.5],
])("after %d the grid goes on at %d", (time, next) => expect(nextTickTime(time)).toBe(next));

it.each([
  [1, 0, [8, 9, 10]],
  [1, 1, [8.5, 9.5]],
  [1, -1, [8.5, 9.5]],
  [0.3, 0, [8, 8.5, 9, 9.5, 10]],
  [1.5, 0, [8.5, 10]],
  [0, 0, []],
  [Number.NaN, 0, []],
])("every %d s in phase %d ticks at %j until 10", (every, phase, ticks) =>
  expect([8, 8.5, 9, 9.5, 10, 10.5].filter((point) => isTickPoint(point, 10, every, phase))).toEqual(ticks),
);

it("ticks at the same moments whatever the frames, and at the very end", () => {
  for (const frame of [0.016, 0.1, 0.7]) {
    const ticks: number[] = [];
    const status: TickingStatus = { until: 10 + 1e-10 };
    for (let now = 6.2; now < 12; now += frame)
      stepStatusTicks(status, Math.min(now, status.until), 1, 0, (point) => ticks.push(point));
    expect(ticks).toEqual([7, 8, 9, 10]);
  }
});

it("makes up for five seconds after a stall, and finds back after a jump of the clock", () => {
  const ticks: number[] = [];
  const status: TickingStatus = { until: 100, call: 10.5 };
  stepStatusTicks(status, 40, 1, 0, (point) => ticks.push(point));
  expect(ticks).toEqual([36, 37, 38, 39, 40]);
  stepStatusTicks(status, 20, 1, 0, () => expect.unreachable());
  expect(status.call).toBe(20.5);
});
