// Long walks at random on a map: whatever way somebody takes, the ground stays under the feet and walls stay outside.
import { DoubleSide, type Mesh, type Object3D, Raycaster, Vector3 } from "three";
import { type Random, seededRandom } from "../../src/core/random";
import { CollisionWorld, stepHeight } from "../../src/world/collision/collision";

const steps = 10_000;

/** Steps of walkers and fast mounts, in a direction that changes now and then. */
function nextStep(random: Random, way: { yaw: number }, turn: boolean): { x: number; z: number } {
  if (turn || random() < 0.02) way.yaw = random() * 2 * Math.PI;
  const length = [6.5 / 144, 6.5 / 60, 8 / 60, 0.25][Math.floor(random() * 4)] ?? 0;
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

/** Walks from each start point of a map; what went wrong, a line each. */
export function strollFromStarts(root: Object3D): string[] {
  const world = new CollisionWorld(root);
  const starts: Object3D[] = [];
  root.traverse((node) => {
    if (/^StartPoint\d$/.test(node.name)) starts.push(node);
  });
  if (starts.length === 0) return ["no start point"];
  return starts.flatMap((start, number) => stroll(world, start, seededRandom(number + 1)));
}

function stroll(world: CollisionWorld, start: Object3D, random: Random): string[] {
  const faults: string[] = [];
  const fault = (text: string, at: Vector3) =>
    faults.push(`from ${start.name}: ${text} at ${at.toArray().map((value) => value.toFixed(2))}`);
  const at = start.getWorldPosition(new Vector3());
  at.y = world.standAt(at.x, at.y, at.z);
  const first = at.clone();
  const way = { yaw: 0 };
  const places: Vector3[] = [];
  for (let i = 0; i < steps; i++) {
    const before = at.clone();
    const moved = world.move(at, nextStep(random, way, world.slid));
    if (!moved && !at.equals(before)) fault("a refused step moved", before);
    const ground = world.groundAt(at.x, at.y, at.z);
    // Over an edge the feet rest on its higher side for a step.
    if (ground === null || ground - at.y > 0.01 || at.y - ground > stepHeight)
      fault(`ground at ${ground}`, at);
    if (at.y - before.y > stepHeight + 0.001) fault(`climbed ${at.y - before.y} m in one step`, at);
    if (i % 50 === 0) places.push(at.clone().setY(at.y + 1));
  }
  // The walk has to go somewhere to prove anything.
  const farthest = Math.max(...places.map((place) => place.distanceTo(first)));
  if (farthest < 12) fault(`came only ${farthest.toFixed(1)} m far`, first);

  const { colliders } = world;
  const sides = colliders.flatMap(({ material }) =>
    [material].flat().map((each) => [each, each.side] as const),
  );
  for (const [material] of sides) material.side = DoubleSide;
  for (const place of places) if (isInside(place, colliders)) fault("inside a wall", place);
  for (const [material, side] of sides) material.side = side;
  return faults;
}
