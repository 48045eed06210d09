// The common body of the heroes in clay: trunk, arms with mittens, legs with soft feet. Heads, ears and tails are each race's own.
import { ball, type Lump, limb, pair } from "../kit/clay";
import type { Vec3 } from "../kit/mesh";
import { type JointPlaces, makeSkeleton } from "./skeleton";

export interface Build {
  joints?: JointPlaces;
  /** Half width, height and depth of the three parts of the trunk. */
  hips?: Vec3;
  belly?: Vec3;
  chest?: Vec3;
  arm?: readonly [shoulder: number, elbow: number, wrist: number];
  hand?: number;
  leg?: readonly [hip: number, knee: number, ankle: number];
  /** Half width, height and length. */
  foot?: Vec3;
}

export function makeBody(build: Build): Lump[] {
  const places = Object.fromEntries(makeSkeleton(build.joints).map(({ name, at }) => [name, at]));
  const at = (name: string): Vec3 => places[name] ?? [0, 0, 0];
  const raised = (name: string, by: number, ahead = 0): Vec3 => [0, at(name)[1] + by, at(name)[2] + ahead];
  const [shoulder, elbow, wrist] = build.arm ?? [0.05, 0.045, 0.043];
  const [hip, knee, ankle] = build.leg ?? [0.07, 0.058, 0.054];
  const foot = build.foot ?? [0.06, 0.04, 0.09];
  const hand = build.hand ?? 0.06;
  return [
    ball({
      at: raised("Hips", 0.01),
      radius: build.hips ?? [0.13, 0.095, 0.115],
      paint: "fur",
      bone: "Hips",
    }),
    ball({
      at: raised("Spine", 0.015, 0.012),
      radius: build.belly ?? [0.138, 0.112, 0.127],
      paint: "fur",
      bone: "Spine",
      blend: 0.05,
    }),
    ball({
      at: raised("Chest", 0.03),
      radius: build.chest ?? [0.118, 0.102, 0.103],
      paint: "fur",
      bone: "Chest",
      blend: 0.05,
    }),
    limb({
      from: raised("Chest", 0.05),
      to: raised("Neck", 0.04),
      radius: 0.062,
      paint: "fur",
      bone: "Neck",
      blend: 0.05,
    }),
    ...pair((side, end) => {
      const [arm, fore, wristAt] = [at(`Arm${end}`), at(`Fore${end}`), at(`Hand${end}`)];
      const [legAt, shin, footAt] = [at(`Leg${end}`), at(`Shin${end}`), at(`Foot${end}`)];
      const palm = at(`mount_Hand${end}`);
      return [
        limb({
          from: arm,
          to: fore,
          radius: [shoulder, elbow],
          paint: "fur",
          bone: `Arm${end}`,
          blend: 0.025,
        }),
        limb({
          from: fore,
          to: wristAt,
          radius: [elbow, wrist],
          paint: "fur",
          bone: `Fore${end}`,
          blend: 0.01,
        }),
        ball({
          at: palm,
          radius: [hand * 0.82, hand, hand * 0.95],
          turn: [0, 0, side * 62],
          paint: "hand",
          bone: `Hand${end}`,
          blend: 0.015,
        }),
        // The thumb makes a mitten of the ball.
        limb({
          from: [palm[0] - side * hand * 0.2, palm[1] + hand * 0.2, palm[2] + hand * 0.5],
          to: [palm[0] - side * hand * 0.55, palm[1] - hand * 0.15, palm[2] + hand * 0.95],
          radius: [hand * 0.36, hand * 0.3],
          paint: "hand",
          bone: `Hand${end}`,
          blend: 0.012,
        }),
        limb({ from: legAt, to: shin, radius: [hip, knee], paint: "fur", bone: `Leg${end}`, blend: 0.02 }),
        limb({
          from: shin,
          to: [footAt[0], footAt[1] + 0.005, footAt[2]],
          radius: [knee, ankle],
          paint: "fur",
          bone: `Shin${end}`,
          blend: 0.01,
        }),
        ball({
          at: [footAt[0] + side * 0.004, foot[1] * 0.98, footAt[2] + foot[2] * 0.45],
          radius: foot,
          turn: [0, side * 8, 0],
          paint: "foot",
          bone: `Foot${end}`,
          blend: 0.018,
        }),
      ];
    }),
  ];
}
