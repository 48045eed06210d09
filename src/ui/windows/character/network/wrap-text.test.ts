import { expect, test } from "vitest";
import { wrapText } from "./wrap-text";

test.each([
  ["one two three", ["one two", "three"]],
  ["a abcdefghijk b", ["a", "abcdefg", "hijk b"]],
  ["ที่นี่ที่นั่น", ["ที่นี่", "ที่นั่น"]],
  ["", [""]],
])("wraps %j to seven characters", (text, lines) => {
  expect(wrapText(text, 7, (part) => part.length)).toEqual(lines);
});
