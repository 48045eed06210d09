import { describe, expect, it } from "vitest";
import { autoPause, lettersTyped, nextStorySpeed, storySpeed } from "./story-pace";

describe("the pace of story lines", () => {
  it.each([
    [2.4, 2],
    [1.25, 1],
    [0, 1],
    [Number.NaN, 1],
    [9, 3],
  ])("takes a stored speed of %d for %d", (stored, speed) => {
    expect(storySpeed(stored)).toBe(speed);
  });

  it("goes through the speeds in a circle", () => {
    expect([1, 1.5, 2, 3].map(nextStorySpeed)).toEqual([1.5, 2, 3, 1]);
  });

  it("shows the first letter at once, and fifty a second after it", () => {
    expect([0, 0.019, 0.021, 1.001].map((seconds) => lettersTyped(seconds, 1))).toEqual([1, 1, 2, 51]);
    expect(lettersTyped(1.001, 3)).toBe(151);
  });

  it("leaves longer lines more time", () => {
    expect(autoPause(1, 40)).toBeCloseTo(3.2);
    expect(autoPause(3, 100)).toBeCloseTo(2.4);
  });
});
