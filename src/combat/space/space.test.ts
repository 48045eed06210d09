import { Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { forward, localOffset } from "./directions";
import { fall, turnToward } from "./flight";
import { lobDirection, throwDirection } from "./launch";
import { rayCylinder } from "./rays";
import { inArea, inTrapezoid, inWedge } from "./shapes";

const at = (x: number, y: number, z: number) => new Vector3(x, y, z);
const origin = at(7, 1, -3);

describe.each([0, 90, 200])("shapes at a yaw of %i degrees", (degrees) => {
  const yaw = (degrees * Math.PI) / 180;
  const place = (right: number, up: number, ahead: number) => localOffset(right, up, ahead, yaw).add(origin);

  // biome-ignore format: one case a line
  it.each([
    [0, 0, -0.4, true], [0, 0, -0.6, false], [0, 0, 4.4, true], [0, 0, 4.6, false],
    [1.4, 0, 0, true], [-1.6, 0, 0, false], [-2.4, 0, 2, true], [2.6, 0, 2, false], [3.4, 0, 4.3, true],
    [0, 2.9, 1, true], [0, 3.1, 1, false], [0, -3.4, 1, true], [0, -3.6, 1, false],
  ])("a trapezoid holds (%f, %f, %f): %s", (right, up, ahead, inside) => {
    const shape = { start: origin, yaw, near: 1, far: 3, length: 4, height: 3 };
    expect(inTrapezoid(place(right, up, ahead), shape, 0.5)).toBe(inside);
  });

  // biome-ignore format: one case a line
  it.each([
    [0, 0, 90, true], [0, 5.4, 90, true], [0, 5.6, 90, false], [1.9, 2, 90, true], [-2.1, 2, 90, false],
    [3, -0.2, 190, true], [-3, -0.3, 190, false],
  ])("a wedge holds (%f, %f) within %i degrees: %s", (right, ahead, angle, inside) => {
    const wedge = { origin, dir: forward(yaw), range: 5, angle, height: 2 };
    expect(inWedge(place(right, 0, ahead), wedge, 0.5)).toBe(inside);
  });
});

it("has a fighter's right at -x while he looks along +z", () => {
  expect(localOffset(1, 2, 3, 0).toArray()).toEqual([-1, 2, 3]);
});

it("counts a body's width into an area", () => {
  expect([2.9, 3.1].map((x) => inArea(at(x, 0, 0), at(0, 0, 0), 2, 1, 1))).toEqual([true, false]);
});

// biome-ignore format: one case a line
it.each([
  ["its side",           at(-5, 1, 0),   at(1, 0, 0),  0,   4],
  ["its top",            at(0, 5, 0),    at(0, -1, 0), 0,   3],
  ["it from within",     at(0, 1, 0.5),  at(1, 0, 0),  0,   0],
  ["nothing above it",   at(-5, 2.1, 0), at(1, 0, 0),  0,   null],
  ["its padding",        at(-5, 2.1, 0), at(1, 0, 0),  0.2, 4],
  ["nothing behind",     at(5, 1, 0),    at(1, 0, 0),  0,   null],
  ["nothing too far",    at(-12, 1, 0),  at(1, 0, 0),  0,   null],
  ["nothing beside it",  at(2, 5, 0),    at(0, -1, 0), 0,   null],
])("a ray at a cylinder meets %s", (_, from, dir, pad, distance) => {
  expect(rayCylinder(from, dir, 10, at(0, 0, 0), 1, 2, pad)).toBe(distance);
});

it("turns a heading no further than allowed or needed, and keeps its speed", () => {
  const heading = at(0, 0, 8);
  turnToward(heading, at(0, 0, 0), at(3, 0, 0), 0.3);
  expect(Math.atan2(heading.x, heading.z)).toBeCloseTo(0.3);
  turnToward(heading, at(0, 0, 0), at(3, 0, 0), 3);
  expect(heading.distanceTo(at(8, 0, 0))).toBeCloseTo(0);
  turnToward(heading, at(0, 0, 0), at(-3, 0, 0), 1);
  expect(heading.distanceTo(at(8, 0, 0))).toBeCloseTo(0);
});

describe("throws", () => {
  const elevation = ({ y }: Vector3) => Math.round((Math.asin(y) * 180) / Math.PI);

  it("bring a lob down on its point", () => {
    const place = at(0, 0, 0);
    const velocity = lobDirection(place, at(6, 0, -8), 15).multiplyScalar(15);
    do {
      fall(velocity, 0.001);
      place.addScaledVector(velocity, 0.001);
    } while (place.y > 0);
    expect(place.distanceTo(at(6, 0, -8))).toBeLessThan(0.05);
  });

  it("have fixed angles for what is out of reach, and a direction for the thrower's own place", () => {
    expect(elevation(throwDirection(origin, at(900, 0, 0), 20))).toBe(24);
    expect(elevation(lobDirection(origin, at(900, 0, 0), 20))).toBe(61);
    expect(throwDirection(origin, origin, 20).length()).toBe(1);
  });

  it("aim a level throw a little under its arc", () => {
    // The arc to 10 m at 24 m/s rises by 4.90 degrees; a tenth of a radian for each second of flight comes off.
    const { x, y } = throwDirection(at(0, 0, 0), at(10, 0, 0), 24);
    expect((Math.atan2(y, x) * 180) / Math.PI).toBeCloseTo(4.9 - 2.39, 1);
  });
});
