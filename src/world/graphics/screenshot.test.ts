import { expect, it } from "vitest";
import { screenshotName } from "./screenshot";

it("names a picture by the local time, with all digits", () => {
  expect(screenshotName(new Date(2026, 1, 3, 9, 5, 7))).toBe("brindlemoor_20260203_090507.png");
});
