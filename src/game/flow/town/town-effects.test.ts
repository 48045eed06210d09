import { Mesh, PlaneGeometry, type Quaternion, Vector3 } from "three";
import { beforeEach, expect, it, vi } from "vitest";
import { CollisionWorld } from "../../../world/collision/collision";
import type { Client, TownRecord } from "../client";
import { townSkillContext } from "./town-effects";

const ground = new Mesh(new PlaneGeometry(20, 20));
ground.rotation.x = -Math.PI / 2;

const spawned: unknown[][] = [];
const town = {
  id: 52,
  nav: new CollisionWorld(ground),
  effects: () => ({ spawn: (...args: unknown[]) => spawned.push(args) }),
} as unknown as TownRecord;
const client = { engine: {}, state: { town } } as unknown as Client;
const world = townSkillContext(client, town, { me: true, actor: 7, ally: true });

beforeEach(() => {
  spawned.length = 0;
  client.state.town = town;
});

it("turns an effect about the vertical, or leaves it as it is", () => {
  const at = new Vector3(1, 2, 3);
  world.fx("item", "rocket", at);
  world.fx("item", "rocket", at, Math.PI / 2);
  expect(spawned[0]).toEqual(["item", "rocket", at, null]);
  const ahead = new Vector3(0, 0, 1).applyQuaternion(spawned[1]?.[3] as Quaternion);
  expect(ahead.distanceTo(new Vector3(1, 0, 0))).toBeCloseTo(0);
});

it("finds the ground on a ray, as far as it reaches", () => {
  const down = new Vector3(0, -1, 0);
  expect(world.ray(new Vector3(2, 5, 1), down, 10)?.distanceTo(new Vector3(2, 0, 1))).toBeCloseTo(0);
  expect(world.ray(new Vector3(2, 5, 1), down, 4)).toBeNull();
});

it("drops what was to happen later when the town has been left", () => {
  vi.useFakeTimers();
  const happened: string[] = [];
  world.later(1, () => happened.push("here"));
  vi.advanceTimersByTime(1000);
  world.later(1, () => happened.push("elsewhere"));
  client.state.town = null;
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  expect(happened).toEqual(["here"]);
  expect(world.gone()).toBe(true);
});
