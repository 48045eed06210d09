// How monsters move. Each motion is written once for the joints that bodies share, as poses that are eased between.
import { type PartPose, swing } from "../kit/keyframes";
import type { Vec3 } from "../kit/mesh";
import type { JointName } from "./body";

type Pose = Partial<Record<JointName, PartPose>>;

export interface Motion {
  readonly seconds: number;
  readonly keys: number;
  /** At a part of the length; always the same joints. */
  pose(at: number): Pose;
}

/** The few numbers that make a pose; all are 0 at rest. */
interface Stance {
  /** Metres up and ahead. */
  readonly up?: number;
  readonly ahead?: number;
  /** Degrees forward, to its side and about itself. */
  readonly lean?: number;
  readonly tilt?: number;
  readonly spin?: number;
  /** Above 0 it is flat and wide, below 0 tall and thin. At a `shrink` of 1 nothing is left. */
  readonly squash?: number;
  readonly shrink?: number;
  /** Degrees by which the head and what grows on it nod, arms and wings rise, and both feet swing forward. */
  readonly nod?: number;
  readonly arms?: number;
  readonly kick?: number;
  /** Degrees by which the left foot is ahead of the right. */
  readonly stride?: number;
}

function poseOf(stance: Stance): Pose {
  const { up = 0, ahead = 0, lean = 0, tilt = 0, spin = 0, squash = 0, shrink = 0 } = stance;
  const { nod = 0, arms = 0, kick = 0, stride = 0 } = stance;
  const size = Math.max(0.001, 1 - shrink);
  const scale: Vec3 = [size * (1 + squash * 0.6), size * (1 - squash), size * (1 + squash * 0.6)];
  return {
    Body: { move: [0, up, ahead], turn: [lean, spin, tilt], scale },
    Head: { turn: [nod, 0, -tilt] },
    Top: { turn: [nod, 0, -2 * tilt] },
    Tail: { turn: [0, 4 * tilt, 0] },
    Arm_L: { turn: [0, stride * 0.6, arms] },
    Arm_R: { turn: [0, stride * 0.6, -arms] },
    Wing_L: { turn: [0, 0, arms] },
    Wing_R: { turn: [0, 0, -arms] },
    Foot_L: { turn: [-kick - stride, 0, 0] },
    Foot_R: { turn: [-kick + stride, 0, 0] },
  };
}

const cycle = (seconds: number, stance: (at: number) => Stance, keys = 8): Motion => ({
  seconds,
  keys,
  pose: (at) => poseOf(stance(at)),
});

/** Stances at equal steps of time. */
const steps = (seconds: number, ...stances: readonly Stance[]): Motion =>
  cycle(seconds, (at) => stances[Math.round(at * (stances.length - 1))], stances.length - 1);

const sitting: Stance = { lean: -32, up: 0.02, squash: 0.14, kick: 38, arms: -14, nod: 16 };

// biome-ignore format: the stances of one motion in a row
export const motions = {
  idle:  cycle(1.8, (at) => ({ squash: 0.03 * swing(at, 2), tilt: 3 * swing(at), arms: 7 * swing(at, 2, -0.2) })),
  run:   cycle(0.5, (at) => ({ up: 0.09 * Math.abs(swing(at)), lean: 9, tilt: 7 * swing(at), stride: 42 * swing(at), squash: 0.06 * swing(at, 2, 0.25), nod: -8 })),
  fly:   cycle(0.4, (at) => ({ up: 0.35 + 0.04 * swing(at), lean: 12, arms: 15 - 40 * swing(at), kick: -25 })),
  sleep: cycle(2.4, (at) => ({ squash: 0.14 + 0.04 * swing(at), lean: 8, nod: 22, arms: -22 }), 4),
  // The damage comes with the first frame, so the wind-up is short and the held pose long.
  bite:  steps(0.64, {}, { lean: -20, ahead: -0.12, squash: 0.18, arms: 45, nod: -20 }, { lean: 30, ahead: 0.5, up: 0.16, squash: -0.14, arms: -20, nod: 22, kick: -30 },
    { lean: 34, ahead: 0.58, up: 0.06, squash: 0.1, arms: -25, nod: 26 }, { lean: 24, ahead: 0.5, up: 0.04, nod: 10 }, { lean: -6, ahead: 0.26, up: 0.14, arms: 25, kick: 20 },
    { ahead: 0.05, squash: 0.12 }, { squash: -0.03 }, {}),
  // A bite of those who are taller than a player's camera: their head stays out of his view.
  stamp: steps(0.64, {}, { lean: -6, arms: 70, squash: -0.04, stride: 30 }, { lean: 8, arms: -15, squash: 0.12, nod: 8 }, { lean: 10, arms: -20, squash: 0.09, nod: 10 }, { lean: 8, arms: -15, squash: 0.06, nod: 8 },
    { lean: 3, arms: 10 }, { squash: -0.02 }, {}),
  slam:  steps(0.7, {}, { squash: 0.25, arms: -20 }, { up: 0.4, squash: -0.2, arms: 65, nod: -15 }, { up: 0.58, ahead: 0.15, arms: 80, kick: 35 }, { up: 0.45, ahead: 0.25, lean: 12, squash: -0.15, arms: 70 },
    { ahead: 0.3, squash: 0.38, arms: -15, nod: 20 }, { ahead: 0.2, up: 0.05, squash: -0.06 }, {}),
  spit:  steps(0.6, {}, { lean: -16, squash: -0.14, nod: -28, arms: 35 }, { lean: 20, ahead: 0.14, squash: 0.16, nod: 18, arms: -20 }, { lean: 12, ahead: 0.1, squash: 0.08, nod: 10 }, { lean: -5, squash: -0.04 }, { lean: 2 }, {}),
  cast:  steps(0.9, {}, { squash: 0.16, arms: -15 }, { up: 0.18, squash: -0.12, arms: 65, nod: -20 }, { up: 0.22, tilt: 8, arms: 75, nod: -24 }, { up: 0.2, tilt: -8, arms: 60, nod: -22 }, { squash: 0.12, arms: 10 }, {}),
  whirl: steps(0.7, {}, { spin: -30, squash: 0.12 }, { spin: 80, up: 0.1, arms: 35 }, { spin: 200, up: 0.14, arms: 40 }, { spin: 310, up: 0.06, arms: 30 }, { spin: 372, squash: 0.1 }, { spin: 360 }),
  hurt:  steps(0.4, {}, { lean: -14, squash: 0.16, arms: 30, nod: -14 }, { lean: 7, squash: -0.05, nod: 10 }, { lean: -3 }, {}),
  ko:    steps(0.9, {}, { lean: -30, up: 0.24, squash: -0.12, arms: 60, kick: 40 }, { ...sitting, lean: -48, squash: 0.26 }, { ...sitting, up: 0.09, tilt: 10 }, { ...sitting, tilt: -9 }, { ...sitting, tilt: 5 }, sitting),
  getUp: steps(0.8, sitting, { lean: 14, squash: 0.24 }, { up: 0.2, squash: -0.12, arms: 45 }, { squash: 0.1, tilt: 9 }, { tilt: -8 }, { tilt: 4 }, {}),
  // It is gone before it is taken out of the scene.
  dead:  steps(1.6, {}, { lean: -28, up: 0.42, ahead: -0.15, squash: -0.15, arms: 70, kick: 40 }, { ...sitting, ahead: -0.3, lean: -55, squash: 0.3 }, { ...sitting, ahead: -0.34, up: 0.1, tilt: 12 },
    { ...sitting, ahead: -0.35, tilt: -10 }, { ...sitting, ahead: -0.35, tilt: 6 }, { ...sitting, ahead: -0.35, shrink: -0.12 }, { ahead: -0.35, up: 0.4, spin: 120, shrink: 0.55 }, { ahead: -0.35, up: 0.6, spin: 240, shrink: 1 }),
  stand: cycle(3, (at) => ({ squash: 0.003 * swing(at) }), 4),
  // A wreck stays.
  crumble: steps(1, {}, { tilt: 4, squash: -0.03 }, { tilt: -5, squash: 0.1 }, { tilt: 9, lean: -6, up: -0.1, squash: 0.4, nod: 25 }, { tilt: 8, lean: -7, up: -0.08, squash: 0.36, nod: 30 }),
  rise:  steps(0.8, { shrink: 1 }, { shrink: 0.5, squash: 0.3 }, { up: 0.25, squash: -0.2, arms: 60 }, { squash: 0.18 }, { squash: -0.04 }, {}),
  // Somebody has climbed in, and it stands up.
  awaken: steps(0.8, { squash: 0.06, nod: 20 }, { squash: 0.16, nod: 25, arms: -8 }, { squash: -0.07, up: 0.04, arms: 30, nod: -12 }, { squash: 0.06, tilt: 3, arms: 12 }, { squash: -0.02, tilt: -2 }, {}),
  sink:  steps(0.6, {}, { up: 0.2, squash: -0.15, arms: 50 }, { up: -0.2, spin: 120, shrink: 0.2 }, { up: -0.6, spin: 240, shrink: 0.6 }, { up: -0.6, spin: 360, shrink: 1 }),
  // The moves of summons, and of the bodies that players wear
  tremble:   cycle(0.3, (at) => ({ lean: -12, squash: 0.1, tilt: 2 * swing(at), arms: 70 }), 4),
  // In the water nothing has to hold itself up, and its name stays over its back.
  swim:      cycle(0.4, (at) => ({ up: 0.04 * swing(at), lean: 12, arms: 15 - 40 * swing(at), kick: -25 })),
  bankLeft:  cycle(0.4, (at) => ({ lean: 12, tilt: -22, arms: 15 - 40 * swing(at), kick: -25 })),
  bankRight: cycle(0.4, (at) => ({ lean: 12, tilt: 22, arms: 15 - 40 * swing(at), kick: -25 })),
  recoil:    steps(0.5, {}, { lean: 22, ahead: 0.1, squash: -0.15, arms: -35, kick: -30 }, { lean: 16, squash: -0.08, arms: -30, kick: -25 }),
  swell:     steps(1, {}, { squash: 0.15 }, { shrink: -0.2, tilt: 10 }, { shrink: -0.35, tilt: -10 }, { shrink: -0.7, arms: 70 }),
  flurry:    steps(1, {}, { lean: -10, arms: 30 }, { lean: -14, spin: -30, arms: 45 }, { lean: 18, ahead: 0.15, spin: 40, stride: 60 }, { lean: 18, ahead: 0.15, spin: -40, stride: -60 }, { squash: 0.1 }, {}),
  salvo:     steps(1.8, {}, { squash: 0.15, arms: 60 }, { lean: -20, arms: 80 }, { lean: -28, ahead: -0.1, squash: 0.2, arms: 85 }, { lean: -20, arms: 80 }, { lean: -28, ahead: -0.1, squash: 0.2, arms: 85 }, {}),
  punches:   steps(2.8, {}, { spin: -30, lean: -8, arms: 30 }, { spin: 40, lean: 16, stride: 70, arms: 25 }, { spin: 25, arms: 20 }, { lean: -14, arms: 75, squash: -0.1 }, { lean: 26, squash: 0.2, arms: -10 },
    { spin: 35, arms: 30 }, { spin: -45, lean: 16, stride: -70, arms: 25 }, {}),
  heavySlam: steps(2, {}, { squash: 0.12, arms: 30 }, { lean: -14, squash: -0.1, arms: 75, nod: -15 }, { up: 0.25, lean: -18, arms: 85 }, { lean: 20, squash: 0.3, arms: -15, nod: 20 }, {}),
  longWhirl: cycle(5, (at) => ({ spin: 1440 * at, up: 0.15 * Math.sin(Math.PI * at), arms: 70 * Math.sqrt(Math.abs(Math.sin(Math.PI * at))) }), 16),
} as const satisfies Record<string, Motion>;

export type MotionName = keyof typeof motions;
