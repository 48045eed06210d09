import { expect, test } from "vitest";
import { checkFishing } from "./check-fishing";

test("a line reaches deep, open water in every fishing area", async () => {
  expect(await checkFishing()).toEqual([]);
});
