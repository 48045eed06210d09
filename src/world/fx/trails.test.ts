/*
 * Ticks ribbons, motion trails and bolts by hand in a small world and compares the vertices they
 * leave in their meshes with numbers that can be worked out on paper. The points are relative to
 * the node where it stands now, so what was left behind shows up on the far side of a move.
 * Ribbons and trails give their newest place first, two vertices to a place. The numbers are
 * rounded to three decimals, which lets most tests ask for exact equality.
 */
import { Object3D, Vector3 } from "three";
import { expect, it } from "vitest";
import { Bolt } from "./bolt";
import { drawnBelow, TrialWorld } from "./test-kit";
import { MotionTrail, Ribbon } from "./trails";

const shades = [0, 1, 0, 1].map((alpha) => [1, 1, 1, alpha]);
/**
 * Gives Color1 to Color4, all white, clear and full by turns, so that an alpha shows which third
 * of the life it comes from.
 */
const thirds = Object.fromEntries(shades.map((shade, i) => [`Color${i + 1}`, shade]));

it("draws a ribbon across the node's up axis, which narrows, rises and fades in thirds", () => {
  const world = new TrialWorld();
  const node = world.node();
  const look = { life: 1, minDistance: 0.5, startWidth: 2, worldVelocity: 2, uvHeight: 2, ...thirds };
  const ribbon = new Ribbon(node, { ...look, TrailEmitterMode: 1 }, world.material, world);
  // A tick of no length still records where the node stands. Without it the ribbon would have no
  // place at the origin to start from.
  world.pass(ribbon, 0);
  node.position.set(3, 0, 0);
  world.pass(ribbon, 0.5);
  const { points, uvs, alphas } = drawnBelow(node);
  expect(points).toEqual([
    [0, -1, 0],
    [0, 1, 0],
    [-3, 0.5, 0],
    [-3, 1.5, 0],
  ]);
  // The way of 3 divided by a uvHeight of 2 gives 1.5 at the newest place; the oldest one begins
  // at 0.
  expect([uvs[0], uvs[3]]).toEqual([
    [1.5, 0],
    [0, 1],
  ]);
  // Half way, in the second third: 3 x (0.5 - 0.33) of the way from full to clear.
  expect([alphas[0], alphas[2]]).toEqual([0, 0.49]);
});

it("draws no ribbon behind what stands still, and keeps the last one when its timer has ended", () => {
  const world = new TrialWorld();
  const node = world.node();
  const timed = { isTimer: true, easeIn: 0.5, easeOut: 0.5, life: 5 };
  const ribbon = new Ribbon(node, { startWidth: 1, endWidth: 1, ...timed }, world.material, world);
  world.pass(ribbon, 0.2, 4);
  expect(drawnBelow(node).points).toEqual([]);
  // The ticks end at 0.4, 0.6, 0.8, 1.3 and 6.3 seconds. A second place is recorded at 0.4 and
  // none after 0.5. At 1.3 the timer is over, so at 6.3 the old picture stays, although both
  // places have outlived their 5 seconds.
  const counts = [0.2, 0.2, 0.2, 0.5, 5].map((seconds) => {
    node.position.x += 1;
    world.pass(ribbon, seconds);
    return drawnBelow(node).points.length;
  });
  expect(counts).toEqual([4, 4, 4, 4, 4]);
});

it("keeps the wake of what circles round at few frames a second", () => {
  const world = new TrialWorld();
  const node = world.node();
  const trail = new MotionTrail(node, { time: 9, startWidth: 0.02, endWidth: 0.02 }, world.material);
  for (let sixth = 0; sixth < 12; sixth += 1) {
    node.position.set(Math.sin((sixth * Math.PI) / 3), 0, Math.cos((sixth * Math.PI) / 3));
    world.pass(trail, 0.1);
  }
  // Back in the world, with the height left out: the width runs up and down here, so both vertices
  // of a place fall on its middle.
  const places = drawnBelow(node).points.map(([x, , z]) => node.position.clone().add({ x, y: 0, z: -z }));
  // Straight between its six places it would come 13 cm too near to the middle.
  const gaps = places.map((place, i) => place.lerp(places[Math.min(i + 2, places.length - 1)], 0.5).length());
  // Of its first step nobody knows the curve yet.
  expect(Math.min(...gaps.slice(0, -4))).toBeGreaterThan(0.96);
});

it("turns a trail to the camera and forgets where it was too long ago", () => {
  const world = new TrialWorld();
  const node = world.node();
  const trail = new MotionTrail(node, { time: 1, startWidth: 1, endWidth: 1 }, world.material);
  world.pass(trail, 0);
  node.position.set(2, 0, 0);
  world.pass(trail, 0.5);
  // The camera stands before the first point; from the second it is seen from the side.
  expect(drawnBelow(node).points.slice(2)).toEqual([
    [-2, -0.5, 0],
    [-2, 0.5, 0],
  ]);
  // At 1.1 seconds the place from 0 is forgotten and a new one comes in, which leaves two. At 1.7
  // the one from 0.5 goes as well, and one place alone draws nothing.
  node.position.set(4, 0, 0);
  world.pass(trail, 0.6);
  expect(drawnBelow(node).points).toHaveLength(4);
  world.pass(trail, 0.6);
  expect(drawnBelow(node).points).toEqual([]);
});

const widths = Object.fromEntries([1, 2, 3, 4, 5].map((i) => [`Width${i}`, 1]));
const strike = { Height: 1, StartWidth: 0.5, EndWidth: 0.5, TargetPosition: [0, 4.5, 0], ...widths };

it("strikes towards its target in steps, and swings no farther than it may", () => {
  const world = new TrialWorld();
  const node = world.node();
  const bolt = new Bolt(node, { ...strike, rndZigg: 0.6 }, world.material, new Vector3(2.5, 0, 0));
  world.pass(bolt, 0.1);
  expect(drawnBelow(node).points).toEqual([
    [0, 0.5, 0],
    [0, -0.5, 0],
    [1, 0.5, 0],
    [1, -0.5, 0],
    [2, 0.5, 0],
    [2, -0.5, 0],
  ]);
  // The highest lot moves the middles of the three places to -0.6, -1 and -1: the first by
  // rndZigg, the others no farther than 1.
  world.lot = 1;
  world.pass(bolt, 0.1);
  expect(drawnBelow(node).points.map(([, y]) => y)).toEqual([-0.1, -1.1, -0.5, -1.5, -0.5, -1.5]);
});

it("strikes a place of its own without a target, and its marked sibling before anything else", () => {
  const world = new TrialWorld();
  const free = world.node();
  world.pass(new Bolt(free, strike, world.material, null), 0.1);
  expect(drawnBelow(free).points.at(-1)?.[1]).toBe(4);

  const parent = world.node();
  const node = new Object3D();
  const end = new Object3D();
  end.name = "BoltTarget1";
  end.position.set(0, -3.5, 0);
  parent.add(node, end);
  // The sibling at -3.5 wins over the target that is handed in and over TargetPosition, so the
  // last step ends at -3.
  world.pass(new Bolt(node, strike, world.material, new Vector3(2.5, 0, 0)), 0.1);
  expect(drawnBelow(node).points.at(-1)?.[1]).toBe(-3);
});

it("lies across its own way also on a turned node", () => {
  const world = new TrialWorld();
  const node = world.node();
  node.rotation.set(0.4, 1, 0.7);
  world.pass(new Bolt(node, strike, world.material, new Vector3(2.5, 0, 0)), 0.1);
  // The z is turned round again, since the points come in effect space and the node reckons in
  // that of three.
  const points = drawnBelow(node).points.map(([x, y, z]) => node.localToWorld(new Vector3(x, y, -z)));
  for (const [i, y] of [0.5, -0.5, 0.5, -0.5].entries())
    expect(points[i].distanceTo(new Vector3(i >> 1, y, 0))).toBeCloseTo(0, 2);
});
