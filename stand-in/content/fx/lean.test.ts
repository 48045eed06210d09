import { Matrix4, Vector3 } from "three";
import { expect, test } from "vitest";
import { turnToQuaternion, type Vec3 } from "../kit/mesh";
import { folded } from "./lean";
import type { Part } from "./parts";

const scaleOf = ({ scale = 1 }: Part): Vec3 => (typeof scale === "number" ? [scale, scale, scale] : scale);

/** Where the innermost part lies. */
function placeOf(part: Part): Matrix4 {
  const own = new Matrix4().compose(
    new Vector3(...(part.at ?? [0, 0, 0])),
    turnToQuaternion(part.turn ?? [0, 0, 0]),
    new Vector3(...scaleOf(part)),
  );
  const [child] = part.k ?? [];
  return child ? own.multiply(placeOf(child)) : own;
}

const depth = ({ k = [] }: Part): number => (k[0] ? 1 + depth(k[0]) : 1);
const spinning = { name: "spins", keys: [{ path: "rotation" as const, times: [0], values: [0, 0, 0, 1] }] };

test.each<[what: string, part: Part, nodes: number]>([
  ["two places", { name: "a", at: [1, 2, 3], k: [{ name: "b", at: [0, 1, 0], scale: 2 }] }, 1],
  ["a place and a turn", { name: "a", at: [1, 0, 0], k: [{ name: "b", turn: [0, 90, 20] }] }, 1],
  ["a place below a turn", { name: "a", turn: [0, 90, 0], k: [{ name: "b", at: [1, 0, 0] }] }, 2],
  ["two turns", { name: "a", turn: [0, 90, 0], k: [{ name: "b", turn: [45, 0, 0] }] }, 2],
  ["a turn over a sized part", { name: "a", turn: [90, 0, 0], k: [{ name: "b", scale: [1, 2, 3] }] }, 1],
  ["a turn over one that spins", { name: "a", turn: [90, 0, 0], k: [spinning] }, 2],
  ["a place over one that spins", { name: "a", at: [0, 1, 0], k: [spinning] }, 1],
  ["a sized part", { name: "a", scale: 3, k: [{ name: "b", at: [1, 0, 0] }] }, 2],
])("%s: all stays where it is, on as few nodes as may be", (_what, part, nodes) => {
  const lean = folded(part);
  expect(depth(lean)).toBe(nodes);
  for (const [i, value] of placeOf(lean).elements.entries())
    expect(value).toBeCloseTo(placeOf(part).elements[i] ?? 0);
});
