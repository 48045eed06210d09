import { expect, test } from "vitest";
import { dealCards, whackSchedule } from "./mini-games";

test("a seed gives the deal and the pops that every server builds from it", () => {
  expect(dealCards(1).join()).toBe("5,2,1,3,6,6,0,0,4,2,4,7,3,5,7,1");
  expect(dealCards(-2)).toEqual(dealCards(2 ** 32 - 2));
  const pops = whackSchedule(1, 30);
  expect(
    [pops, pops.filter(({ bomb }) => bomb), pops.filter(({ gold }) => gold)].map(({ length }) => length),
  ).toEqual([47, 5, 4]);
});
