import { Vector3 } from "three";
import { expect, it } from "vitest";
import { SparksSwitch } from "./controls";
import { CurveParticles } from "./curve-particles";
import { type ColourValue, evalColour, evalValue, type Value } from "./curves";
import { PooledParticleMesh } from "./mesh";
import { Sparks } from "./sparks";
import { drawnBelow, TrialWorld } from "./test-kit";
import { trackCapacity } from "./tracks";

const one = {
  emit: true,
  enabled: true,
  oneShot: true,
  minEmission: 1,
  maxEmission: 1,
  minEnergy: 4,
  maxEnergy: 4,
};

function sparksOf(world: TrialWorld, emitter: object, more: object = {}) {
  const node = world.node();
  return {
    node,
    sparks: new Sparks(node, { emitter: { ...one, ...emitter }, ...more }, world.material, world),
  };
}

/** The middle of the first square. */
function middle(points: readonly number[][]): number[] {
  const [first, , , last] = points;
  return first.map((value, i) => (value + last[i]) / 2 + 0);
}

it("throws sparks where the node looks, and leaves them in the world when the node moves on", () => {
  const world = new TrialWorld();
  const { node, sparks } = sparksOf(world, { worldSpace: true, localVelocity: [0, 0, 2] });
  // The node's front, +z in effect space and -z in the scene, comes to lie along -x.
  node.rotation.y = Math.PI / 2;
  world.pass(sparks, 1);
  expect(middle(drawnBelow(world.scene).points)).toEqual([-2, 0, 0]);
  node.position.set(9, 9, 9);
  world.pass(sparks, 1);
  expect(middle(drawnBelow(world.scene).points)).toEqual([-4, 0, 0]);
});

it("bursts again each time its sparks have died, for as long as it emits", () => {
  const world = new TrialWorld();
  const { node, sparks } = sparksOf(world, { minEmission: 3, maxEmission: 3, minEnergy: 1, maxEnergy: 1 });
  const counts = [0.4, 0.4, 0.4, 0.4].map((seconds) => {
    world.pass(sparks, seconds);
    return drawnBelow(node).points.length / 4;
  });
  // The tick in which the last ones die shows nothing.
  expect(counts).toEqual([3, 3, 0, 3]);
  sparks.emit = false;
  world.pass(sparks, 2, 4);
  expect(drawnBelow(node).points).toEqual([]);
});

it.each([1, 10, 60])(
  "halves the speed in a second of %i ticks, and draws it out along the flight",
  (ticks) => {
    const world = new TrialWorld();
    const { node, sparks } = sparksOf(
      world,
      { localVelocity: [8, 0, 0] },
      { animator: { damping: 0.5 }, renderer: { stretch: 3, lengthScale: 0, velocityScale: 1 } },
    );
    world.pass(sparks, 1, ticks);
    const { points } = drawnBelow(node);
    expect(points[2][0] - points[0][0]).toBeCloseTo(4);
    expect(points[0][1] - points[1][1]).toBeCloseTo(1);
  },
);

it("plays the frames of a picture and the five colours over a spark's life", () => {
  const world = new TrialWorld();
  const colors = [0, 0.5, 1, 0.5, 0].map((alpha) => [1, 1, 1, alpha]);
  const { node, sparks } = sparksOf(
    world,
    {},
    { animator: { animateColor: true, colors }, renderer: { uvTiles: [2, 2], uvCycles: 1 } },
  );
  const seen = [1, 1, 1].map((seconds) => {
    world.pass(sparks, seconds);
    const { uvs, alphas } = drawnBelow(node);
    return [...uvs[0], ...uvs[3], alphas[0]];
  });
  expect(seen).toEqual([
    [0.5, 0.5, 1, 1, 0.5],
    [0, 0, 0.5, 0.5, 1],
    [0.5, 0, 1, 0.5, 0.5],
  ]);
});

it("keeps the size of sparks whose node is scaled to nothing", () => {
  const world = new TrialWorld();
  const node = world.node();
  node.position.set(1, 2, 3);
  node.scale.set(1, 0, 1);
  const sparks = new Sparks(node, { emitter: { ...one, minSize: 2, maxSize: 2 } }, world.material, world);
  world.pass(sparks, 1);
  const { points } = drawnBelow(world.scene);
  expect([points[0], points[3]]).toEqual([
    [-1, -1, 0],
    [1, 1, 0],
  ]);
  world.scene.updateMatrixWorld();
  const mesh = world.scene.getObjectByProperty("renderOrder", 3);
  expect(mesh?.localToWorld(new Vector3()).toArray()).toEqual([1, 2, 3]);
});

it("dies with its last spark when it should", () => {
  const world = new TrialWorld();
  const { node, sparks } = sparksOf(world, {}, { animator: { autodestruct: true } });
  world.pass(sparks, 3);
  expect(sparks.dead).toBe(false);
  world.pass(sparks, 1);
  expect([sparks.dead, node.children]).toEqual([true, []]);
});

it("lets sparks fly in a window of their own, and drops them at its end", () => {
  const world = new TrialWorld();
  const { node, sparks } = sparksOf(world, { oneShot: false, minEmission: 10, maxEmission: 10 });
  const control = new SparksSwitch(node, { Delay: 1, Life: 1, AfterLife: 1 }, sparks);
  const counts = [1, 0.5, 0.5, 0.5, 0.5].map((seconds) => {
    world.pass(sparks, seconds);
    control.update(seconds);
    return drawnBelow(node).points.length / 4;
  });
  expect(counts).toEqual([0, 0, 5, 5, 0]);
  expect(control.dead).toBe(true);
});

it.each([
  [{ oneShot: true, maxEmission: 10 }, 15],
  [{ maxEmission: 100, maxEnergy: 3 }, 256],
  [{ maxEmission: 1, maxEnergy: 1 }, 4],
])("makes room for the sparks of %j: %i", (emitter, quads) => {
  expect(trackCapacity(emitter)).toBe(quads);
});

it("drops the sparks that a thing has no room for", () => {
  const world = new TrialWorld();
  const node = world.node();
  const pool = new PooledParticleMesh(node, world.material, 4);
  const emitter = { ...one, minEmission: 9, maxEmission: 9 };
  const sparks = new Sparks(node, { emitter }, world.material, pool);
  world.pass(sparks, 1);
  pool.showWritten();
  expect(drawnBelow(node).points).toHaveLength(16);
});

const smooth = [
  [0, 0, 0, 0],
  [1, 1, 0, 0],
] as const;
const slope = [
  [0, 2, 1, 1],
  [2, 4, 1, 1],
] as const;

it.each<[Value, number, number, number]>([
  [7, 0.3, 0.5, 7],
  [["r", 2, 4], 0, 0.5, 3],
  [["c", 2, smooth], 0.25, 0, 0.3125],
  [["c", 1, slope], 0.5, 0, 2.5],
  [["c", 1, []], 0.5, 0, 0],
  [["c", 1, slope], 3, 0, 4],
  [["any" as "m", 2, smooth, slope], 1, 0.25, 3],
])("gives the value of %j at %d of the life for the lot %d", (value, t, lot, result) => {
  expect(evalValue(value, t, lot)).toBeCloseTo(result);
});

const gradient = {
  c: [
    [0.5, 1, 0, 0],
    [1, 0, 1, 0],
  ],
  a: [
    [0, 0],
    [0.5, 1],
  ],
} as const;

it.each<[ColourValue, number, number, number[]]>([
  [["rk", [0, 0, 0, 0], [1, 1, 1, 1]], 0, 0.25, [0.25, 0.25, 0.25, 0.25]],
  [["g", gradient], 0.25, 0, [1, 0, 0, 0.5]],
  [["g", gradient], 0.75, 0, [0.5, 0.5, 0, 1]],
  [["any" as "m", gradient, { c: [[0, 0, 0, 1]], a: [[0, 0]] }], 1, 0.5, [0, 0.5, 0.5, 0.5]],
])("gives the colour of %j at %d of the life for the lot %d", (colour, t, lot, result) => {
  expect(evalColour(colour, t, lot, [9, 9, 9, 9])).toEqual(result);
});

function curvesOf(world: TrialWorld, component: object, look?: object) {
  const node = world.node();
  const made = { life: 9, local: true, len: 2, bursts: [[0, 1]], ...component };
  return { node, particles: new CurveParticles(node, made, look, world.material, world) };
}

it("keeps a steady stream of particles within its limit", () => {
  const world = new TrialWorld();
  const { node, particles } = curvesOf(world, { bursts: [], rate: 100, max: 5 });
  world.pass(particles, 1, 10);
  expect(drawnBelow(node).points).toHaveLength(5 * 4);
});

it("lets gravity, forces and brakes work on particles, also in a turned node", () => {
  const end = (component: object, turn = 0): number[] => {
    const world = new TrialWorld();
    const { node, particles } = curvesOf(world, component);
    node.rotation.y = turn;
    world.pass(particles, 1);
    return middle(drawnBelow(node).points).map((value) => Math.round(value * 100) / 100 + 0);
  };
  expect(end({ v0: 2 })).toEqual([0, 0, 2]);
  expect(end({ v0: 2, grav: 1 })).toEqual([0, -9.81, 2]);
  expect(end({ v0: 2, clamp: { mag: 1, dampen: 0.5 } })).toEqual([0, 0, 1.5]);
  expect(end({ velOL: [3, 0, 0] })).toEqual([3, 0, 0]);
  // The world's x axis, seen from a node whose front has come to lie along -x.
  expect(end({ force: [3, 0, 0, true] }, Math.PI / 2)).toEqual([0, 0, -3]);
  expect(end({ force: [3, 0, 0] }, Math.PI / 2)).toEqual([3, 0, 0]);
});

it.each([
  [false, [2, 2, 5, 5, 5]],
  [true, [2, 2, 5, 6, 6]],
])(
  "with repeating %s emits bursts only in its cycles, and no more than there is room for",
  (loop, counts) => {
    const world = new TrialWorld();
    const bursts = [
      [0, 2],
      [0.5, 3],
    ];
    const { node, particles } = curvesOf(world, { loop, bursts, max: 6, len: 1 });
    particles.update(0, world);
    const seen = counts.map(() => {
      const count = drawnBelow(node).points.length / 4;
      world.pass(particles, 0.45);
      return count;
    });
    expect(seen).toEqual(counts);
  },
);

it("throws particles out of a cone of at most 89 degrees", () => {
  const world = new TrialWorld();
  world.lot = 0;
  // Without luck the cone's middle is drawn; half way out the slope counts.
  const { node, particles } = curvesOf(world, { v0: 1, shape: { type: 4, r: 1, angle: 45 } });
  world.pass(particles, 1);
  expect(middle(drawnBelow(node).points)).toEqual([0, 0, 1]);
  world.lot = 0.25;
  const wide = curvesOf(world, { v0: 1, shape: { type: 4, r: 1, angle: 90 } });
  world.pass(wide.particles, 1);
  // A quarter round, half way out: from (0, 0.5, 0) nearly level along y.
  const [, y, z] = middle(drawnBelow(wide.node).points);
  expect((y - 0.5) / z).toBeCloseTo(Math.tan((89 * Math.PI) / 180) / 2, 0);
});

it("plays one row of a picture, and keeps near particles within their share of the view", () => {
  const world = new TrialWorld();
  const { node, particles } = curvesOf(
    world,
    { size: 100, uv: { type: 1, tiles: [4, 2], frame: 0.5, cycles: 1, row: 1 } },
    { maxSize: 0.1 },
  );
  world.pass(particles, 1);
  const { points, uvs } = drawnBelow(node);
  // Ten metres off, a tenth of the half view of 90 degrees.
  expect([points[0], points[3]]).toEqual([
    [-1, -1, 0],
    [1, 1, 0],
  ]);
  expect([uvs[0], uvs[3]]).toEqual([
    [0.5, 0],
    [0.75, 0.5],
  ]);
});
