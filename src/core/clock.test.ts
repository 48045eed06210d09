import { expect, test, vi } from "vitest";
import { hearServerTime, serverTime } from "./clock";

test("the server's time goes on when the device's clock is set back, and when the device has slept", () => {
  let [wall, real] = [5_000_000, 1000];
  vi.spyOn(Date, "now").mockImplementation(() => wall);
  vi.spyOn(performance, "now").mockImplementation(() => real);
  const pass = (ms: number, more = 0): number => {
    real += ms;
    wall += ms + more;
    return serverTime();
  };
  hearServerTime(9_000_000);
  expect([pass(2000), pass(3000, -3_600_000), pass(3000)]).toEqual([9_002_000, 9_005_000, 9_008_000]);
  expect(pass(1000, 60_000)).toBe(9_069_000);
  wall -= 3_600_000;
  hearServerTime(9_070_000);
  expect(pass(0)).toBe(9_070_000);
  vi.restoreAllMocks();
});
