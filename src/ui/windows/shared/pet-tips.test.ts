import { expect, test } from "vitest";
import { petLevelInfo, setPetLevelInfo } from "./pet-tips";

const record = {
  max: 5,
  kinds: { p_fox: [3, 240], p_owl: [2, 10], p_bee: [9, 70] },
  code: "p_owl2",
  lv: 4,
  exp: -3,
  table: [100, 200, 400],
  next: 900,
  per: 5,
};

test.each([
  ["p_fox1", { lv: 3, exp: 240, next: 400, bonus: 10, out: false }],
  ["p_owl1", { lv: 4, exp: 0, next: 900, bonus: 15, out: false }],
  ["p_owl2", { lv: 4, out: true }],
  ["p_bee1", { lv: 5, exp: 0, next: 0, bonus: 20 }],
  ["p_new1", { lv: 1, exp: 0, next: 100, bonus: 0, max: 5 }],
])("%s stands at %o", (code, info) => {
  setPetLevelInfo(record);
  expect(petLevelInfo(code)).toMatchObject(info);
});

test("other pets, and all of them before the server has told, have no level", () => {
  setPetLevelInfo(record);
  expect(["p_all", "p_Fox1", "p_a1b1", "w_fox1"].map(petLevelInfo)).toEqual([null, null, null, null]);
  setPetLevelInfo(null);
  expect(petLevelInfo("p_fox1")).toBeNull();
});
