// Long walks on the sample town: whatever way somebody takes, the ground stays under the feet and walls stay outside.
import { readFileSync } from "node:fs";
import { DoubleSide, type Mesh, type Object3D, Raycaster, Vector3 } from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { beforeAll, expect, it, vi } from "vitest";
import { type Random, seededRandom } from "../src/core/random";
import { CollisionWorld, stepHeight } from "../src/world/collision";
import { convertSceneGltf } from "../src/world/scene";

const steps = 10_000;
let town: Object3D;

beforeAll(async () => {
  // Pictures cannot be read without a page, and a walk needs none.
  vi.stubGlobal("self", globalThis);
  vi.spyOn(console, "error").mockImplementation(() => {});
  const file = readFileSync("out/assets/maps/town30.glb");
  town = (await convertSceneGltf(await new GLTFLoader().parseAsync(new Uint8Array(file).buffer, ""))).root;
  vi.restoreAllMocks();
});

/** Steps of walkers and fast mounts, in a direction that changes now and then. */
function nextStep(random: Random, way: { yaw: number }, turn: boolean): { x: number; z: number } {
  if (turn || random() < 0.02) way.yaw = random() * 2 * Math.PI;
  const length = [6.5 / 144, 6.5 / 60, 8 / 60, 0.25][Math.floor(random() * 4)];
  return { x: Math.sin(way.yaw) * length, z: Math.cos(way.yaw) * length };
}

/** Whether a point is within something solid: what is seen first from there, all round, are backs. */
function isInside(at: Vector3, colliders: Mesh[]): boolean {
  const caster = new Raycaster();
  return [0, 1, 2, 3, 4].every((side) => {
    const yaw = (side / 5) * 2 * Math.PI + 0.1;
    caster.set(at, new Vector3(Math.sin(yaw), 0, Math.cos(yaw)));
    const [hit] = caster.intersectObjects(colliders, false);
    if (!hit?.face) return false;
    return hit.face.normal.transformDirection(hit.object.matrixWorld).dot(caster.ray.direction) > 0;
  });
}

it.each([1, 2, 3, 4])("never leaves the walkable world from start point %i", (number) => {
  const world = new CollisionWorld(town);
  const random = seededRandom(number);
  const start = town.getObjectByName(`StartPoint${number}`) as Object3D;
  const at = start.getWorldPosition(new Vector3());
  at.y = world.standAt(at.x, at.y, at.z);
  const way = { yaw: 0 };
  const places: Vector3[] = [];
  const faults: string[] = [];
  for (let i = 0; i < steps; i += 1) {
    const before = at.clone();
    const step = nextStep(random, way, world.slid);
    const moved = world.move(at, step);
    if (!moved && !at.equals(before)) faults.push(`refused step ${i} moved ${before.toArray()}`);
    const ground = world.groundAt(at.x, at.y, at.z);
    // Over an edge the feet rest on its higher side for a step.
    if (ground === null || ground - at.y > 0.01 || at.y - ground > stepHeight)
      faults.push(`ground at ${ground} after step ${i} at ${at.toArray()}`);
    if (at.y - before.y > stepHeight + 0.001) faults.push(`climbed ${at.y - before.y} m in step ${i}`);
    if (i % 50 === 0) places.push(at.clone().setY(at.y + 1));
  }
  expect(faults).toEqual([]);
  // The walk has to go somewhere to prove anything.
  expect(Math.max(...places.map((place) => place.distanceTo(start.position)))).toBeGreaterThan(15);

  const { colliders } = world;
  const sides = colliders.flatMap(({ material }) =>
    [material].flat().map((each) => [each, each.side] as const),
  );
  for (const [material] of sides) material.side = DoubleSide;
  const inside = places.filter((place) => isInside(place, colliders)).map((place) => place.toArray());
  for (const [material, side] of sides) material.side = side;
  expect(inside).toEqual([]);
});
