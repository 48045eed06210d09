import { expect, it } from "vitest";
import { guideNumberOf } from "./elements";
import { portraitKeys } from "./portraits";
import { uiScales } from "./scale";

it("looks a portrait up by shorter and shorter names", () => {
  expect(portraitKeys("Boss2_Fire")).toEqual([
    "boss2_fire",
    "boss2_fire",
    "boss2_fire",
    "boss2",
    "boss_fire",
  ]);
  expect(portraitKeys("Thornling_p")[1]).toBe("thornling");
  expect(portraitKeys("Pebblit12")[2]).toBe("pebblit");
  expect(portraitKeys("x2")[4]).toBe("x");
});

it.each([
  ["guide_12.jpg?v=3", 12],
  ["img/GUIDE_7", 7],
  ["guide_0.png", null],
  ["guide_5_old.png", null],
])("reads the number of %s", (name, number) => {
  expect(guideNumberOf(name)).toBe(number);
});

it.each([
  [1920, 1080, false, 1, 1.0547, 1.0547],
  [1100, 1000, false, 1, 0.9766, 0.9766],
  [800, 400, true, 1, 0.491, 0.3906],
  [1920, 1080, false, 1.2, 1.2656, 1.2656],
])("scales a screen of %i by %i (touch: %s, own scale %d)", (width, height, touch, own, s, sp) => {
  const scales = uiScales(width, height, touch, own);
  expect(scales.s).toBeCloseTo(s, 3);
  expect(scales.sp).toBeCloseTo(sp, 3);
});
