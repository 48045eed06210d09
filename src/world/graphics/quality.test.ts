import { expect, test } from "vitest";
import { guessQualityLevel } from "../engine/quality-guess";
import { FrameJudge, targetFrameTime } from "./quality-tuner";

test.each([
  ["ANGLE (Google, Vulkan 1.3.0 (SwiftShader Device (Subzero)))", 0, false, 0],
  ["Adreno (TM) 650", 3, true, 2],
  ["Adreno (TM) 650", 0, true, 3],
  ["Adreno (TM) 6100", 8, true, 2],
  ["Adreno (TM) 610", 8, true, 1],
  ["Mali-G57 MC2", 8, true, 1],
  ["Mali-G710", 8, true, 3],
  ["Apple GPU", 0, true, 2],
  ["Apple A17 GPU", 0, true, 3],
  ["Apple GPU", 2, true, 1],
  ["Intel(R) UHD Graphics 620", 8, false, 3],
  ["Intel(R) Iris(R) Xe Graphics", 8, false, 4],
  ["Intel(R) Arc(TM) A770", 8, false, 5],
  ["NVIDIA GeForce RTX 3060", 4, false, 3],
  ["NVIDIA GeForce RTX 3060", 8, false, 5],
])("%s with %i GB, on a phone: %s, starts at level %i", (gpu, mem, mobile, level) => {
  expect(guessQualityLevel(gpu, { mem, mobile })).toBe(level);
});

test.each([
  [0, 0, 16.7],
  [144, 0, 16.7],
  [30, 0, 33.3],
  [30, 1000 / 144, 34.7],
  [30, 1000 / 60, 33.3],
])("a cap of %i frames at a refresh of %d ms makes frames of %d ms", (cap, vsync, time) => {
  expect(targetFrameTime(cap, vsync)).toBeCloseTo(time, 1);
});

/** Draws frames of one length for some seconds, and adds up the steps that came of them. */
function draw(judge: FrameJudge, from: number, seconds: number, length: number): number {
  let steps = 0;
  for (let now = from; now < from + 1000 * seconds; now += length) steps += judge.frame(now, 16.7, true);
  return steps;
}

test("two slow windows lower the quality, ten fast ones raise it, and anything between leaves it", () => {
  expect(draw(new FrameJudge(), 0, 5, 40)).toBe(0);
  expect(draw(new FrameJudge(), 0, 6.2, 40)).toBe(-1);
  expect(draw(new FrameJudge(), 0, 29, 16.7)).toBe(0);
  expect(draw(new FrameJudge(), 0, 31, 16.7)).toBe(1);
  expect(draw(new FrameJudge(), 0, 60, 20)).toBe(0);
});

test("frames after a long one are not judged at once", () => {
  const judge = new FrameJudge();
  draw(judge, 0, 5, 40);
  expect(draw(judge, 6000, 5, 40)).toBe(0);
  expect(draw(judge, 11_000, 4, 40)).toBe(-1);
});
