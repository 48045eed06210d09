/*
 * Runs the path search over a made-up floor, slice by slice until it answers, and checks the route
 * round a wall, the fallback when the goal can't be reached, and the spreading over slices.
 */
import type { Vector3 } from "three";
import { expect, test } from "vitest";
import type { Flat } from "../space";
import { GridPathSearch, type SearchOptions } from "./path-search";

/** A floor of 40 by 40 m with a wall along x = 5, open only beyond z = 12. */
const nav = {
  move(at: Vector3, step: Flat): boolean {
    const [x, z] = [at.x + step.x, at.z + step.z];
    if (Math.max(Math.abs(x), Math.abs(z)) > 20 || (Math.abs(x - 5) < 0.6 && z < 12)) return false;
    at.set(x, 0, z);
    return true;
  },
};

function search(goal: [number, number, number], options?: SearchOptions) {
  const [x, y, z] = goal;
  const running = new GridPathSearch(nav, { x: 0, y: 0, z: 0 }, { x, y, z }, options);
  for (let slices = 1; ; slices += 1) {
    const result = running.step(1);
    if (result) return { ...result, slices };
  }
}

test("the way leads through the gap, by about its shortest length", () => {
  const { path, reached } = search([10, 0, 0]);
  // Straight lines by way of the wall's end at (5, 12) take 13 + 13 = 26 m; the rest is leeway for
  // the grid's eight directions.
  const length = path.slice(1).reduce((sum, point, i) => sum + point.distanceTo(path[i]), 0);
  expect([reached, path.some(({ z }) => z >= 11.5), length < 32]).toEqual([true, true, true]);
});

test.for([
  ["the gap is to be avoided", 0, { avoid: [{ x: 5, z: 16, r: 6 }] }],
  ["the goal is on another floor", 4, {}],
  ["the expansions are used up", 0, { maxExp: 10 }],
] as const)("it ends short of the goal when %s", ([, y, options]) => {
  const { path, reached } = search([10, y, 0], options);
  // The goal closes every path, even one that falls short, so the place really reached is the last
  // but one.
  expect([reached, path.at(-1)?.x, (path.at(-2)?.x ?? 0) > 3]).toEqual([false, 10, true]);
});

test("a long search is spread over several slices", () => {
  // Height 4 is beyond the band of 2.5, so every reachable cell gets expanded, at most 40 a slice.
  expect(search([10, 4, 0]).slices).toBeGreaterThan(5);
});
