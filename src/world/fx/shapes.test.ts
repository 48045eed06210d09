/*
 * Builds effect parts (rings, streaks, cards and a spiral) in a trial world, lets time go by and
 * compares what they have drawn with worked-out corner points. A test takes a node and a material
 * from a TrialWorld, hands the part its settings, moves it on with `pass` and reads points, uvs
 * and alphas through `drawnBelow`. Time adds up over the passes of a test, so their order and
 * lengths decide what is expected. Settings that a test leaves out are up to the part.
 */
import { expect, it } from "vitest";
import { Cards } from "./cards";
import { Rings } from "./rings";
import { Spiral } from "./spiral";
import { Streaks } from "./streaks";
import { drawnBelow, TrialWorld } from "./test-kit";

const clear = [1, 1, 1, 0];
const full = [1, 1, 1, 1];
/**
 * Alpha runs 0, 1, 1, 1, 0 over a life while the colour stays white, so an alpha tells how far a
 * part has come in its life.
 */
const comes = { Color1: clear, Color2: full, Color3: full, Color4: full, Color5: clear };

it("grows a ring after its delay, lifts its outer edge and lets it drift", () => {
  const world = new TrialWorld();
  const node = world.node();
  const ring = new Rings(
    node,
    {
      Delay: 1,
      Life: 2,
      Emission: 1,
      EmissionPeriod: 0.5,
      ringTri: 4,
      startRadius: 1,
      endRadius: 3,
      startWidth: 0.5,
      endWidth: 0.5,
      endHeight: 2,
      localVelocity: [0, 4, 0],
      uvTile: 2,
      ...comes,
    },
    world.material,
  );
  world.pass(ring, 0.5);
  expect(drawnBelow(node).points).toEqual([]);
  // The time is now 2, which is 1 after the delay and half of the life. The radius is 2 on its way
  // from 1 to 3, the drift is 4 * 0.5 = 2 and the outer edge stands 2 * 0.5 = 1 above the inner
  // one. Four corners need five pairs, because the first pair comes again to close the ring.
  world.pass(ring, 1.5);
  const { points, uvs, alphas } = drawnBelow(node);
  expect(points).toEqual([
    [0, 2, 2],
    [0, 3, 2.5],
    [2, 2, 0],
    [2.5, 3, 0],
    [0, 2, -2],
    [0, 3, -2.5],
    [-2, 2, 0],
    [-2.5, 3, 0],
    [0, 2, 2],
    [0, 3, 2.5],
  ]);
  // The second pair is a quarter of the way round, and two tiles make 0.5 of that.
  expect(uvs.slice(2, 4)).toEqual([
    [0.5, 0],
    [0.5, 1],
  ]);
  expect(alphas[0]).toBe(1);
  // At 3.25 the life that began at 1 is over, so nothing is drawn, but the ring isn't dead before
  // 3.5, which is delay, life and emission period together.
  world.pass(ring, 1.25);
  expect([drawnBelow(node).points, ring.dead]).toEqual([[], false]);
  world.pass(ring, 0.25);
  expect([ring.dead, node.children]).toEqual([true, []]);
});

it("scales a ring by its node inside its points, gives it three corners at least, and starts it again", () => {
  const world = new TrialWorld();
  const node = world.node();
  node.scale.set(2, 5, 1);
  const look = { Life: 1, ringTri: 2, repeatForever: true, startRadius: 1, endRadius: 1, endWidth: 1 };
  const ring = new Rings(node, look, world.material);
  world.pass(ring, 0.5);
  const { points } = drawnBelow(node);
  // Two corners are raised to three, and the closing pair makes four pairs, or eight points.
  expect(points).toHaveLength(8);
  // The second corner lies at 120 degrees: its sine 0.866 times the x scale 2 is 1.732, and its
  // cosine -0.5 keeps the z scale 1.
  expect(points[2]).toEqual([1.732, 0, -0.5]);
  world.pass(ring, 0.5);
  expect(drawnBelow(node).points).toEqual([]);
  world.pass(ring, 0.5);
  expect(drawnBelow(node).points).toEqual(points);
});

it.each([
  [
    0,
    [0, 0, 2],
    [
      [-0.5, 0, 1],
      [0.5, 0, 1],
      [-0.5, 0, 3],
      [0.5, 0, 3],
    ],
  ],
  [
    1,
    [0, 0, 2],
    [
      [0, -0.5, 1],
      [0, 0.5, 1],
      [0, -0.5, 3],
      [0, 0.5, 3],
    ],
  ],
  [
    2,
    [0, 0, 2],
    [
      [-0.5, 0, 1],
      [0.5, 0, 1],
      [-0.5, 0, 3],
      [0.5, 0, 3],
    ],
  ],
  [
    3,
    [2, 0, 0],
    [
      [1, -0.5, 0],
      [1, 0.5, 0],
      [3, -0.5, 0],
      [3, 0.5, 0],
    ],
  ],
  [
    4,
    [0, 0, 2],
    [
      [0, 0, 1],
      [0, 0.5, 1],
      [0, 0, 3],
      [0, 0.5, 3],
    ],
  ],
])("draws a streak of mode %i along %j", (lineEmitterMode, localVelocity, points) => {
  const world = new TrialWorld();
  const node = world.node();
  // The streak begins 1 from the middle and is 2 long, so it reaches from 1 to 3, and its width of
  // 1 gives 0.5 to either side. Mode 4 puts the first edge on the axis instead. The velocity gives
  // the direction here; the expected points aren't moved on by it.
  const size = { startRadius: 1, endRadius: 1, startWidth: 1, endWidth: 1, startHeight: 2, endHeight: 2 };
  const streak = new Streaks(node, { lineEmitterMode, localVelocity, ...size, ...comes }, world.material);
  world.pass(streak, 0.2);
  expect(drawnBelow(node).points).toEqual(points);
  // Streaks that start together take their colours at 2.5 instead of 4 steps a life.
  expect(drawnBelow(node).alphas[0]).toBe(0.5);
});

it("turns the node of streaks about its own axes", () => {
  const world = new TrialWorld();
  const node = world.node();
  const streak = new Streaks(node, { localRotation: [0, 1, 0], Life: 9 }, world.material);
  // 90 / 115 seconds make a quarter turn, so a localRotation of 1 stands for 115 degrees a second,
  // against the sign of the setting.
  world.pass(streak, 90 / 115, 5);
  expect(node.rotation.y).toBeCloseTo(-Math.PI / 2);
});

it.each([
  [
    "upright in the node's plane",
    3,
    0,
    [
      [3, -2, 0],
      [5, -2, 0],
      [3, 2, 0],
      [5, 2, 0],
    ],
  ],
  [
    "a quarter turned",
    3,
    Math.PI / 2,
    [
      [6, -1, 0],
      [6, 1, 0],
      [2, -1, 0],
      [2, 1, 0],
    ],
  ],
  [
    "flat on the ground",
    1,
    0,
    [
      [3, 0, -2],
      [5, 0, -2],
      [3, 0, 2],
      [5, 0, 2],
    ],
  ],
])("lays a picture %s", (_how, ImageEmitterMode, startAngle, points) => {
  const world = new TrialWorld();
  world.lot = 1;
  const node = world.node();
  const size = { startWidth: 2, endWidth: 2, startHeight: 4, endHeight: 4 };
  // The middle starts at 3 and has moved 2 * 0.5 = 1 further out by the time of the check. The
  // corners therefore lie round x = 4, half of 2 and half of 4 away.
  const flight = { startPosition: [3, 0, 0], localVelocity: 2 };
  const card = new Cards(node, { ImageEmitterMode, startAngle, ...size, ...flight }, world.material);
  world.pass(card, 0.5);
  expect(drawnBelow(node).points).toEqual(points);
});

it("draws what faces the camera as it would look in its place, but nearer, so that no ground cuts it", () => {
  const world = new TrialWorld();
  world.lot = 1;
  const node = world.node();
  const size = { startWidth: 2, endWidth: 2, startHeight: 4, endHeight: 4 };
  world.pass(new Cards(node, { startPosition: [4, 0, 0], ...size }, world.material), 0.5);
  // Multiplying by 10 / (10 + z) follows the line from the camera through a corner to the plane z
  // = 0, where the plain card would lie. Rounding to hundredths takes away the noise of the
  // division.
  const { points } = drawnBelow(node);
  // The camera is at -10. Seen from there, the corners lie before those of the plain card.
  const seen = points.map(([x, y, z]) => [x, y].map((at) => Math.round((100 * 10 * at) / (10 + z)) / 100));
  expect(seen).toEqual([
    [3, -2],
    [5, -2],
    [3, 2],
    [5, 2],
  ]);
  expect(points.every(([, , z]) => z < -1.5)).toBe(true);
});

it("leaves a great light behind the player whom the camera follows", () => {
  const world = new TrialWorld();
  const size = { startWidth: 10, endWidth: 10, startHeight: 10, endHeight: 10 };
  // Gives the z of the first corner. Without a subject the card comes forward by 5, half of its
  // size. With one 7 away from the camera at -10, it stops at -10 + 7 + 0.6 = -2.4.
  const nearest = (subject: number): number => {
    const node = world.node();
    world.cam.subject = subject;
    world.pass(new Cards(node, size, world.material), 0.5);
    return drawnBelow(node).points[0][2];
  };
  // Seven metres off, and 60 cm for his own body.
  expect([nearest(0), nearest(7)]).toEqual([-5, -2.4]);
});

it("leaves pictures where in the world they have appeared", () => {
  const world = new TrialWorld();
  const node = world.node();
  node.position.set(5, 0, 0);
  const card = new Cards(node, { useWorldSpace: true, ImageEmitterMode: 3 }, world.material);
  world.pass(card, 0.2);
  expect(drawnBelow(node).points[0]).toEqual([0, 0, 0]);
  // The node has moved by 2 along x, so a card that stays in its place in the world must move by
  // -2 as seen from the node.
  node.position.set(7, 0, 1);
  world.pass(card, 0.2);
  expect(drawnBelow(node).points[0]).toEqual([-2, 0, 1]);
});

it.each([
  [500, 0, 99],
  [5000, 2, 1998],
  [0, 0, 1],
])("shows of %i pictures in %i s at most %i", (Emission, EmissionTime, most) => {
  const world = new TrialWorld();
  const node = world.node();
  // A life of 4 outlasts the 2 seconds, so no picture has gone when they are counted. Each has
  // four corners.
  const cards = new Cards(node, { Emission, EmissionTime, Life: 4 }, world.material);
  world.pass(cards, 2);
  expect(drawnBelow(node).points).toHaveLength(4 * most);
});

it("winds a spiral of two arms, the newest points first, for so many ticks and one", () => {
  const world = new TrialWorld();
  const node = world.node();
  const look = {
    Life: 1,
    vortexCount: 2,
    vortexRadian: Math.PI,
    length: 2,
    startRadius: 2,
    endRadius: 2,
    startWidth: 1,
    endWidth: 1,
    localVelocity: [0, 10, 0],
  };
  const spiral = new Spiral(node, look, world.material, world);
  world.pass(spiral, 0.1);
  // Nothing is joined yet.
  expect(drawnBelow(node).points).toEqual([]);
  // The arms are half a turn apart, so their points lie opposite each other, the last arm first.
  // The older pair has an age of 0.1 in a life of 1 and has drifted 10 * 0.1 = 1 upwards.
  world.pass(spiral, 0.1);
  expect(drawnBelow(node).points).toEqual([
    [-2, 0, -2],
    [-2.5, 0, -2.5],
    [2, 0, 2],
    [2.5, 0, 2.5],
    [-2, 1, -2],
    [-2.5, 1, -2.5],
    [2, 1, 2],
    [2.5, 1, 2.5],
  ]);
  // A length of 2 gives three ticks. Three ticks of two arms are six points, each drawn as a pair,
  // hence 12.
  world.pass(spiral, 0.6, 6);
  expect(drawnBelow(node).points).toHaveLength(12);
  // At 1.5 even the points of the third tick, from about 0.3, are older than the life of 1.
  world.pass(spiral, 0.7, 7);
  expect([spiral.dead, node.children]).toEqual([true, []]);
});
