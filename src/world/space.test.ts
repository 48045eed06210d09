import { Quaternion, Vector3 } from "three";
import { expect, it } from "vitest";
import { config } from "../core/config";
import {
  contentAnglesToQuat,
  contentPoint,
  turnBetween,
  wireDirection,
  wirePoint,
  wireYaw,
  yawDirection,
  yawOf,
} from "./space";

type Triple = [number, number, number];

// Content space is left-handed: a positive yaw turns ahead to the right, a positive pitch looks down, a positive roll
// lifts the right side. Everything here is a direction in content space, before and after the rotation.
it.each<[string, Triple, Triple, Triple]>([
  ["yaw turns ahead to the right", [0, 90, 0], [0, 0, 1], [1, 0, 0]],
  ["yaw turns right to the back", [0, 90, 0], [1, 0, 0], [0, 0, -1]],
  ["pitch looks down", [90, 0, 0], [0, 0, 1], [0, -1, 0]],
  ["roll lifts the right side", [0, 0, 90], [1, 0, 0], [0, 1, 0]],
  ["pitch comes before yaw", [90, 90, 0], [0, 1, 0], [1, 0, 0]],
  ["roll comes before pitch", [90, 0, 90], [1, 0, 0], [0, 0, 1]],
  ["roll comes before yaw", [0, 90, 90], [0, 1, 0], [0, 0, 1]],
])("%s", (_, angles, before, after) => {
  const turned = contentPoint(...before).applyQuaternion(contentAnglesToQuat(...angles));
  expect(turned.distanceTo(contentPoint(...after))).toBeLessThan(1e-9);
});

it("gives a proper rotation for any angles", () => {
  expect(contentAnglesToQuat(10, 200, -30, new Quaternion()).length()).toBeCloseTo(1);
});

it("leads from the wire to the scene and back", () => {
  const { positionScale, directionScale } = config;
  expect(wirePoint(2 * positionScale, 48 * positionScale, 3 * positionScale)).toEqual(new Vector3(2, 48, -3));
  // A step to the scene's +x and -z is east and north in content space.
  expect(wireDirection({ x: 1, z: 1 }, { x: 4, z: -3 })).toEqual([
    0.6 * directionScale,
    0.8 * directionScale,
  ]);
  expect(wireDirection({ x: 1, z: 1 }, { x: 1.0005, z: 1 })).toBeNull();
});

it("faces where the direction on the wire leads", () => {
  const step = wireDirection({ x: 0, z: 0 }, { x: 3, z: -4 }) ?? [0, 0];
  const { x, z } = yawDirection(wireYaw(...step));
  expect([x, z].map((part) => part.toFixed(3))).toEqual(["0.600", "-0.800"]);
  expect(yawOf(0, 1)).toBe(0);
});

it("turns the short way round", () => {
  expect(turnBetween(3, -3)).toBeCloseTo(2 * Math.PI - 6);
  expect(turnBetween(-3, 3)).toBeCloseTo(6 - 2 * Math.PI);
  expect(turnBetween(0.5, 20 * Math.PI + 1)).toBeCloseTo(0.5);
});
