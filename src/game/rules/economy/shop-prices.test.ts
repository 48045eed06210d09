/*
 * Checks prices of either sign and none, with their rounding: 35 with one skill costs 33, from
 * 33.25, and sells for 12, from 11.025.
 */
import { expect, test } from "vitest";
import { sellPrice, shopCost } from "./shop-prices";

test.each([
  [100, 0, 100, 31],
  [100, 5, 75, 38],
  [35, 1, 33, 12],
  [-100, 5, 100, 37],
  [-100, 0, 100, 30],
  [-1, 0, 1, 0],
  [0, 0, 0, null],
])("an item of price %d with %d bargain skills costs %d and sells for %s", (price, bargain, cost, sale) => {
  expect([shopCost({ price }, bargain, false).unit, sellPrice({ price }, bargain)]).toEqual([cost, sale]);
});
