import { expect, it } from "vitest";
import { recipeItemCode, recipeNumber } from "./recipe-codes";

it.each([
  ["r_wlf5", 105],
  ["r_bat7", 1207],
  ["r_atk2", 1412],
  ["r_all1", 1501],
  ["r_atk12", null],
  ["r_xyz1", null],
  ["w_wlf5", null],
])("%s teaches recipe %s", (code, number) => expect(recipeNumber(code)).toBe(number));

it("finds the scroll of a number in the book, and none for a number between the families", () => {
  const codes = [99, 105, 1207, 1300, 1495, 1505].map(recipeItemCode);
  expect(codes).toEqual([null, "r_wlf5", "r_bat7", null, null, "r_all5"]);
});
