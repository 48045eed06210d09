// How a race carries itself, and the poses from which its movements start.
import { each } from "./act";
import type { Movement } from "./motion";
import type { Arm, Pose } from "./pose";

/** How a race carries itself. */
export interface Temper {
  /** Degrees below level at which its arms hang; round bodies need room. */
  hang?: number;
  gait?: "stride" | "hop" | "waddle" | "glide" | "charge";
  /** Seconds of one running cycle: small ones are quick. */
  pace?: number;
  /** How much it bounces and sways: 1 is common. */
  bounce?: number;
  sway?: number;
  /** Degrees above level at which it carries its weapon when nothing happens. */
  carry?: number;
  /** The same for a weapon in the other hand; a shield hangs as it will. */
  carryLeft?: number | "free";
  /** It holds its weapon in both hands. */
  twoHands?: boolean;
}

/** A hanging arm swung forward (or back), and away from the body. */
export function hanging(forward: number, out: number, elbow = 0, aim?: Arm["aim"]): Arm {
  const [f, o] = [(forward * Math.PI) / 180, (out * Math.PI) / 180];
  const [x, y, z] = [Math.sin(o), -Math.cos(o) * Math.cos(f), Math.cos(o) * Math.sin(f)];
  return {
    ahead: (Math.atan2(z, x) * 180) / Math.PI,
    up: (Math.asin(y) * 180) / Math.PI,
    elbow,
    ...(aim && { aim }),
  };
}

export const temperOf = (temper: Temper) => ({
  hang: 68,
  gait: "stride" as const,
  pace: 0.5,
  bounce: 1,
  sway: 1,
  carry: -11,
  carryLeft: temper.carry ?? -11,
  twoHands: false,
  ...temper,
});

export type Full = ReturnType<typeof temperOf>;

export const standing = ({ hang, carry }: Full, more: Pose = {}): Pose => ({
  armL: hanging(4, 90 - hang, 16),
  armR: hanging(4, 90 - hang, 16, [0, carry]),
  legL: { out: 2 },
  legR: { out: 2 },
  ...more,
});

/** Ready to fight: knees soft, weapon before the body. */
export const guard = ({ hang, twoHands }: Full, more: Pose = {}): Pose => ({
  hips: [6, -16, 0],
  chest: [4, 4, 0],
  head: [-8, 12, 0],
  armL: twoHands ? { ahead: 88, up: -38, elbow: 48 } : hanging(30, 100 - hang, 62),
  armR: { ahead: 55, up: -42, elbow: 46, aim: [14, 34] },
  legL: { ahead: 22, knee: 26, toes: 4, out: 6 },
  legR: { ahead: -6, knee: 26, toes: -20, out: 8 },
  ...more,
});

/** Sitting on the ground, legs out. */
export const seated = (more: Pose = {}): Pose => ({
  hips: [-8, 0, 0],
  spine: [6, 0, 0],
  armL: hanging(-14, 34, 14),
  // The fishing rod lies in this hand.
  armR: hanging(14, 30, 40, [0, 10]),
  legL: { ahead: 88, out: 16, knee: 10, toes: 12 },
  legR: { ahead: 88, out: 16, knee: 10, toes: 12 },
  ...more,
});

/** Free hands keep a weapon out of the hero's own face. */
export const holdAway = (movement: Movement, { carry }: Full): Movement =>
  each(movement, (pose) =>
    pose.armR && !pose.armR.aim
      ? { ...pose, armR: { ...pose.armR, aim: carry > 30 ? [-34, 64] : [-52, -22] } }
      : pose,
  );

/** The left hand holds its weapon as the right one does, unless a pose says more. */
export const holdLeft = (movement: Movement, { carryLeft }: Full): Movement =>
  each(movement, (pose) =>
    carryLeft !== "free" && pose.armL && !pose.armL.aim
      ? { ...pose, armL: { ...pose.armL, aim: [12, carryLeft] } }
      : pose,
  );
