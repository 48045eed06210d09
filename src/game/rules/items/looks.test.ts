import { afterEach, expect, it } from "vitest";
import { Settings } from "../../../core/settings";
import {
  armorModelCode,
  lookArmor,
  lookHat,
  lookTrinket,
  lookWeapon,
  mergeFashion,
  shownFashion,
} from "./looks";

it.each([
  ["w_wlf1,a_wlf1,c_wlf1", "a_wlf7,t_all1", "w_wlf1,a_wlf7,c_wlf1,t_all1"],
  ["w_wlf1,,a_wlf1", "", "w_wlf1,a_wlf1"],
  ["a_wlf1,w_wlf1,a_wlf2", "", "a_wlf2,w_wlf1"],
  ["", "c_all1", "c_all1"],
])("lays over %s the fashion %s", (look, fashion, merged) => {
  expect(mergeFashion(look, fashion)).toBe(merged);
});

it("picks what a model shows, and leaves shoes out", () => {
  const look = "b_all1,w_cat2,a_cat3,c_all1,t_all1";
  expect([lookArmor(look, "cat"), lookWeapon(look), lookHat(look), lookTrinket(look)]).toEqual([
    "a_cat3",
    "w_cat2",
    "c_all1",
    "t_all1",
  ]);
  expect([lookArmor("b_all1", "cat"), lookWeapon(""), lookHat(""), lookTrinket("")]).toEqual([
    "a_cat",
    null,
    null,
    null,
  ]);
});

it.each([
  ["", "none"],
  ["a_cat", "none"],
  ["a_none", "none"],
  ["a_cat4", "a_cat4"],
])("builds the look %o from the armour %s", (look, code) => {
  expect(armorModelCode(look, "cat")).toBe(code);
});

afterEach(() => {
  Settings.hideMyFashion = false;
});

it("hides fashion by the setting and by the character", () => {
  const fashion = "a_cat7";
  expect([
    shownFashion({ fashion }),
    shownFashion({ fashion, fashionShow: false }),
    shownFashion({}),
  ]).toEqual(["a_cat7", "", ""]);
  Settings.hideMyFashion = true;
  expect(shownFashion({ fashion })).toBe("");
});
