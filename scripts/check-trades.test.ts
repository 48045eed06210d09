import { expect, test } from "vitest";
import { checkTrades } from "./check-trades";

test("no trade of the sample content makes money from nothing", () => {
  expect(checkTrades()).toEqual([]);
});
