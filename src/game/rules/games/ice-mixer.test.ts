import { expect, test } from "vitest";
import { dragHandle, prizeAt, slowDown } from "./ice-mixer";

test("the handle goes round clockwise only, and each round counts once", () => {
  const turnsBy = (way: number): number => {
    const handle = { x: 0, y: 1 };
    let turns = 0;
    let swept = 0;
    for (let i = 0; i < 200; i++) {
      const { x, y } = handle;
      if (dragHandle(handle, -way * y, way * x, 0.03)) turns++;
      swept += Math.asin(x * handle.y - y * handle.x);
    }
    expect(Math.abs(turns - swept / (2 * Math.PI))).toBeLessThanOrEqual(0.5);
    return turns;
  };
  expect(turnsBy(1)).toBeGreaterThan(10);
  expect(turnsBy(-1)).toBe(0);
});

test("speed wears off, too much of it is lost, and only the fastest reach the last prize", () => {
  expect([10, 20, 60, 61].map((speed) => slowDown(speed, 1))).toEqual([8.5, 18, 58, 0]);
  expect([5.9, 62.9, 63].map(prizeAt)).toEqual([0, 11, 12]);
});
