// A hero's pose in words of a body (arms ahead and up, knees bent) and the joint rotations that it means.
import { Euler, Quaternion, Vector3 } from "three";
import type { Vec3 } from "../kit/mesh";
import type { Bone, Joint } from "./skeleton";

/** Degrees: nodding forward, turning to the left, leaning to the left. */
type Turn = readonly [nod: number, turn: number, lean: number];

export interface Arm {
  /** Where the upper arm points: 0 to the side, 90 ahead, above 90 across the chest. */
  ahead: number;
  /** -90 hangs down, 0 is level, 90 points up. */
  up: number;
  elbow?: number;
  /** Where the hand points a weapon, seen from the chest: to the left and up. Without it the hand follows the arm. */
  aim?: readonly [left: number, up: number];
}

export interface Leg {
  /** Thigh forward, and out to its side. */
  ahead?: number;
  out?: number;
  knee?: number;
  /** Toes up. */
  toes?: number;
}

export interface Pose {
  hips?: Turn;
  /** Moves the hips: to the left, up, ahead, on a body of height 1. */
  shift?: Vec3;
  spine?: Turn;
  chest?: Turn;
  head?: Turn;
  armL?: Arm;
  armR?: Arm;
  legL?: Leg;
  legR?: Leg;
  tail?: Turn;
  ears?: Turn;
}

const radians = Math.PI / 180;

const rotation = ([nod, turn, lean]: Turn): Quaternion =>
  new Quaternion().setFromEuler(new Euler(nod * radians, turn * radians, -lean * radians, "YXZ"));

/** The direction that is so many degrees ahead of one side, and so many up. */
function direction(side: number, ahead: number, up: number): Vector3 {
  const flat = Math.cos(up * radians);
  return new Vector3(
    side * Math.cos(ahead * radians) * flat,
    Math.sin(up * radians),
    Math.sin(ahead * radians) * flat,
  );
}

/** Turns poses into rotations for one skeleton. */
export class Poser {
  private readonly places: Map<Bone, Vector3>;

  constructor(skeleton: readonly Joint[]) {
    this.places = new Map(skeleton.map(({ name, at }) => [name, new Vector3(...at)]));
  }

  /** Bones that the pose leaves at rest are missing. */
  solve(pose: Pose): Map<Bone, Quaternion> {
    const out = new Map<Bone, Quaternion>();
    if (pose.hips) out.set("Hips", rotation(pose.hips));
    if (pose.spine) out.set("Spine", rotation(pose.spine));
    if (pose.chest) out.set("Chest", rotation(pose.chest));
    if (pose.head) {
      // The neck takes a third, so that the head doesn't break off.
      const whole = rotation(pose.head);
      out.set("Neck", new Quaternion().slerp(whole, 0.33));
      out.set("Head", new Quaternion().slerp(whole, 0.67));
    }
    if (pose.tail) {
      out.set("Tail", rotation(pose.tail));
      out.set("Tail2", rotation(pose.tail));
    }
    if (pose.ears) {
      const [nod, turn, lean] = pose.ears;
      out.set("Ear_L", rotation([nod, turn, lean]));
      out.set("Ear_R", rotation([nod, -turn, -lean]));
    }
    if (pose.armL) this.arm(out, "_L", pose.armL);
    if (pose.armR) this.arm(out, "_R", pose.armR);
    if (pose.legL) this.leg(out, "_L", pose.legL);
    if (pose.legR) this.leg(out, "_R", pose.legR);
    return out;
  }

  private arm(out: Map<Bone, Quaternion>, end: "_L" | "_R", { ahead, up, elbow = 0, aim }: Arm): void {
    const side = end === "_L" ? 1 : -1;
    const rest = this.between(`Arm${end}`, `Fore${end}`);
    const upper = new Quaternion().setFromUnitVectors(rest, direction(side, ahead, up));
    out.set(`Arm${end}`, upper);
    // The elbow bends towards the front of the resting arm.
    const fore = this.between(`Fore${end}`, `Hand${end}`);
    const hinge = fore
      .clone()
      .cross(new Vector3(0, 0, 1))
      .normalize();
    const lower = new Quaternion().setFromAxisAngle(hinge, elbow * radians);
    out.set(`Fore${end}`, lower);
    if (!aim) return;
    const held = upper.clone().multiply(lower).invert();
    const wanted = new Vector3(
      Math.sin(aim[0] * radians) * Math.cos(aim[1] * radians),
      Math.sin(aim[1] * radians),
      Math.cos(aim[0] * radians) * Math.cos(aim[1] * radians),
    ).applyQuaternion(held);
    out.set(`Hand${end}`, new Quaternion().setFromUnitVectors(new Vector3(0, 0, 1), wanted));
  }

  private leg(
    out: Map<Bone, Quaternion>,
    end: "_L" | "_R",
    { ahead = 0, out: aside = 0, knee = 0, toes = 0 }: Leg,
  ): void {
    const side = end === "_L" ? 1 : -1;
    out.set(
      `Leg${end}`,
      new Quaternion().setFromEuler(new Euler(-ahead * radians, 0, side * aside * radians, "ZXY")),
    );
    out.set(`Shin${end}`, new Quaternion().setFromEuler(new Euler(knee * radians, 0, 0)));
    out.set(`Foot${end}`, new Quaternion().setFromEuler(new Euler(-toes * radians, 0, 0)));
  }

  private between(from: Bone, to: Bone): Vector3 {
    const a = this.places.get(from) ?? new Vector3();
    const b = this.places.get(to) ?? new Vector3();
    return b.clone().sub(a).normalize();
  }
}
