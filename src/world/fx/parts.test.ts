import { Vector3 } from "three";
import { expect, it } from "vitest";
import { setUpNode } from "./parts";
import { TrialWorld } from "./test-kit";
import type { LiveEffect } from "./types";

it.each([
  ["over a slope", (x: number) => 0.5 * x, 1],
  ["over a hole", () => null, 5],
  ["where no ground is known", undefined, 5],
])("lays what belongs on the ground there, however high the blow was: %s", (_where, ground, height) => {
  const world = Object.assign(new TrialWorld(), {
    groundBelow: ground && (({ x }: Readonly<Vector3>) => ground(x)),
  });
  const blow = world.node();
  blow.position.set(2, 4, 0);
  const ring = world.node();
  ring.position.set(0, 1, 0);
  blow.add(ring);
  const making = { world, effect: {} as LiveEffect, owner: null, target: null };
  setUpNode(ring, { i: 0, c: { OnGround: {} } }, making, []);
  expect(ring.getWorldPosition(new Vector3()).y).toBe(height);
});
