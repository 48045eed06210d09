import { expect, test } from "vitest";
import { Shelves, type Spot } from "./shelves";

const corner = (spot: Spot | null) => spot && [spot.x, spot.y];

test("pictures of one height stand side by side, and no two overlap", () => {
  const shelves = new Shelves(64, 128);
  const spots = [shelves.place(20, 10), shelves.place(30, 16), shelves.place(5, 17), shelves.place(1, 1)];
  expect(spots.map(corner)).toEqual([
    [0, 0],
    [32, 0],
    [0, 16],
    [0, 48],
  ]);
  expect(shelves.place(64, 1)).toBeNull();
  expect(corner(shelves.place(10, 5))).toEqual([16, 48]);
});

test("a sheet that is cleared has room again, and grows only so far", () => {
  const shelves = new Shelves(64, 128);
  shelves.place(64, 64);
  expect([shelves.place(1, 1), shelves.fits(128, 128), shelves.fits(129, 1)]).toEqual([null, true, false]);
  shelves.clear(false);
  expect([corner(shelves.place(64, 64)), shelves.place(100, 100)]).toEqual([[0, 0], null]);
  for (let i = 0; i < 3; i++) shelves.clear(true);
  expect([shelves.size, corner(shelves.place(100, 100))]).toEqual([128, [0, 0]]);
});
