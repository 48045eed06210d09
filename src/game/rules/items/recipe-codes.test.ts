import { expect, it } from "vitest";
import { recipeNumber } from "./recipe-codes";

it.each([
  ["r_wlf5", 105],
  ["r_bat7", 1207],
  ["r_atk2", 1412],
  ["r_all1", 1501],
  ["r_atk12", null],
  ["r_xyz1", null],
  ["w_wlf5", null],
])("%s teaches recipe %s", (code, number) => expect(recipeNumber(code)).toBe(number));
