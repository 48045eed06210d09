/*
 * Checks what plainClone keeps, drops or turns into null.
 */
import { Vector3 } from "three";
import { expect, test } from "vitest";
import { plainClone } from "./plain-clone";

test("only plain data is copied, and not beyond its depth and length", () => {
  expect(plainClone({ a: Number.NaN, b() {}, c: [1, () => {}], d: new Vector3(), e: new Map() })).toEqual({
    a: null,
    c: [1, null],
  });
  expect(plainClone(Array(401).fill(0))).toBeUndefined();
  // Both the innermost list and the 2 sit at depth 7, but numbers return before the depth check.
  expect(plainClone([[[[[[[[1], 2]]]]]]])).toEqual([[[[[[[null, 2]]]]]]]);
});
