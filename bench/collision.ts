// A player's step on the sample town, beside the bare ray casts that it needs, done with three.js and the
// bounding-volume hierarchy that is made for it.
import { type Intersection, type Mesh, type Object3D, Raycaster, Vector3 } from "three";
import { acceleratedRaycast, computeBoundsTree } from "three-mesh-bvh";
import { readMapFile } from "../scripts/map-file";
import { seededRandom } from "../src/core/random";
import {
  CollisionWorld,
  heroBodyRadius,
  stepHeight,
  wallRayHeights,
  wallSideOffset,
} from "../src/world/collision/collision";
import type { OwnState } from "../src/world/player/controller";
import { walk as stepOver } from "../src/world/player/ground";

const steps = 20_000;
/**
 * The way gone in one 60th of a second at 6.5 units a second, about 0.108; it matches the 1 / 60
 * handed to stepOver.
 */
const stepLength = 6.5 / 60;

interface Step {
  readonly from: Vector3;
  readonly x: number;
  readonly z: number;
}

/** A walk about the town that turns now and then. */
function walk(world: CollisionWorld, town: Object3D): Step[] {
  const random = seededRandom(1);
  const at = town.getObjectByName("StartPoint1")?.getWorldPosition(new Vector3()) ?? new Vector3();
  // Without a StartPoint1 the walk begins at the origin; either way the height comes from standAt.
  at.y = world.standAt(at.x, at.y, at.z);
  const walked: Step[] = [];
  let yaw = 0;
  for (let i = 0; i < steps; i += 1) {
    // Here slid still tells of the move before, so a walk that met a wall turns at once; otherwise
    // it turns about every 50 steps.
    if (world.slid || random() < 0.02) yaw = random() * 2 * Math.PI;
    // The place is cloned because at moves on with the walk. Sine and cosine make the step exactly
    // stepLength long, which castBare relies on to get a unit direction by division.
    const step = { from: at.clone(), x: Math.sin(yaw) * stepLength, z: Math.cos(yaw) * stepLength };
    walked.push(step);
    world.move(at, step);
  }
  return walked;
}

/** The rays of one free step: three at each height against walls, and one down to the ground. */
function castBare(caster: Raycaster, colliders: Mesh[], { from, x, z }: Step, hits: Intersection[]): void {
  const cast = (far: number): void => {
    caster.far = far;
    // intersectObjects appends to the list it is given, so the reused list must be emptied before
    // each cast.
    hits.length = 0;
    caster.intersectObjects(colliders, false, hits);
  };
  for (const height of wallRayHeights) {
    for (const side of [0, wallSideOffset, -wallSideOffset]) {
      caster.ray.direction.set(x / stepLength, 0, z / stepLength);
      // The origin shifts at right angles to the step: for a step along +z, a side of s moves x by
      // -s and leaves z alone.
      caster.ray.origin.set(
        from.x - (z / stepLength) * side,
        from.y + height,
        from.z + (x / stepLength) * side,
      );
      cast(stepLength + heroBodyRadius);
    }
  }
  caster.ray.direction.set(0, -1, 0);
  // The ray starts stepHeight above the feet at the step's end, so it also finds ground up to that
  // much higher, and it reaches 30 below the feet.
  caster.ray.origin.set(from.x + x, from.y + stepHeight, from.z + z);
  cast(stepHeight + 30);
}

function microseconds(run: (step: Step) => void, walked: readonly Step[]): number {
  // These steps are not timed; they let the engine compile the code first.
  for (const step of walked.slice(0, 2000)) run(step);
  const began = performance.now();
  for (const step of walked) run(step);
  return ((performance.now() - began) / walked.length) * 1000;
}

export default async function benchCollision(): Promise<void> {
  const town = await readMapFile("town30");
  const world = new CollisionWorld(town);
  const { colliders } = world;
  const walked = walk(world, town);
  const pos = new Vector3();
  // The cast hides that only these fields exist: another field read by stepOver would be undefined
  // here.
  const player = { pos, nav: world, air: false, floating: false } as OwnState;
  const takeStep = (step: Step): void => {
    pos.copy(step.from);
    player.air = false;
    stepOver(player, step, 1 / 60);
  };
  const own = microseconds(takeStep, walked);

  // These meshes belong to the world, so they are changed only after its own steps have been
  // timed.
  for (const mesh of colliders) {
    computeBoundsTree.call(mesh.geometry);
    mesh.raycast = acceleratedRaycast;
  }
  const caster = Object.assign(new Raycaster(), { firstHitOnly: true });
  const hits: Intersection[] = [];
  const bare = microseconds((step) => castBare(caster, colliders, step, hits), walked);

  console.log(`${colliders.length} colliders`);
  console.log(`a step               ${own.toFixed(1)} µs`);
  console.log(`its bare ray casts   ${bare.toFixed(1)} µs (three.js)`);
  console.log(`ratio                ${(own / bare).toFixed(2)} (at most 1.5)`);
}
