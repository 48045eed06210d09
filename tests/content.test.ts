// The finished sample content keeps its promises: every code, picture, sound, effect and way leads somewhere.
import { expect, it } from "vitest";
import { checkContent } from "../stand-in/content/check";

it("has no gaps", () => {
  expect(checkContent()).toEqual([]);
});
