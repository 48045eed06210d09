import { expect, test } from "vitest";
import { petCodeLevel, petKind } from "./pet-codes";

test.each([
  ["p_lcr3", "p_lcr", 3],
  ["p_lcr0", "p_lcr", 1],
  ["p_all12", "p_all12", 1],
  ["p_lcr", "p_lcr", 1],
  ["", null, 1],
])("the code %s is of the kind %s at level %d", (code, kind, level) => {
  expect(petKind(code)).toBe(kind);
  expect(petCodeLevel(code)).toBe(level);
});
