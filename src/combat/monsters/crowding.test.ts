import { Object3D, Vector3 } from "three";
import { expect, test } from "vitest";
import { drawApart } from "./crowding";
import { newMonsterRecord } from "./record";

const stats = { lv: 1, mhp: 10, atk: 1, def: 1, lck: 1 };
const bodyAt = (nr: number, x: number, bodyR: number) =>
  newMonsterRecord({ nr, name: "Bug", root: new Object3D(), pos: new Vector3(x, 0, 0), stats, bodyR });

test("bodies on one spot are drawn side by side, a giant stays, and the rules see them where they were", () => {
  const bugs = [1, 2, 3].map((nr) => bodyAt(nr, 0, 0.5));
  const [giant, beside] = [bodyAt(4, 50, 3), bodyAt(5, 51, 0.5)];
  const all = [...bugs, giant, beside];
  const pass = (seconds: number): void => {
    for (let t = 0; t < seconds; t += 1 / 30) {
      for (const { root, pos } of all) root.position.copy(pos);
      drawApart(all, [{ pos: new Vector3(0, 0, 0.2) }], 1 / 30);
    }
  };
  pass(2);
  const gaps = bugs.map(({ root }, i) => root.position.distanceTo(bugs[(i + 1) % 3].root.position));
  expect(Math.min(...gaps)).toBeGreaterThan(0.4);
  for (const { root, pos, bodyR } of all)
    expect(root.position.distanceTo(pos)).toBeLessThanOrEqual((bodyR ?? 0) + 1e-6);
  expect([giant.root.position.x, beside.root.position.x > 51.3, bugs[0].pos.x]).toEqual([50, true, 0]);
  for (const [i, { pos }] of bugs.entries()) pos.x = 10 * (i + 1);
  pass(4);
  expect(bugs.every(({ root, pos }) => root.position.equals(pos))).toBe(true);
});
