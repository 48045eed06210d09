// All movements of the heroes: idle and gaits by each race's temper, emotes, casts, and the seven moves of every fight.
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

type Ease = (t: number) => number;
const soft: Ease = (t) => t * t * (3 - 2 * t);
const quick: Ease = (t) => 1 - (1 - t) ** 3;
const slow: Ease = (t) => t * t;

type Key = readonly [at: number, pose: Pose, ease?: Ease];

/** Poses at parts of the way (0 to 1); the ease leads to its key. */
const act = (length: number, keys: readonly Key[], loop = false): Movement => ({
  length,
  loop,
  pose(at) {
    const next = Math.max(
      1,
      keys.findIndex(([time]) => time >= at - 1e-6),
    );
    const [start, from] = keys[next - 1] ?? [0, {}];
    const [end, to, ease = soft] = keys[next] ?? [1, {}];
    return { from, to, t: ease(Math.min(1, Math.max(0, (at - start) / Math.max(1e-6, end - start)))) };
  },
});

const wave = (at: number, turns = 1, from = 0): number => Math.sin((at * turns + from) * Math.PI * 2);

/** A hanging arm swung forward (or back), and away from the body. */
function hanging(forward: number, out: number, elbow = 0, aim?: Arm["aim"]): Arm {
  const [f, o] = [(forward * Math.PI) / 180, (out * Math.PI) / 180];
  const [x, y, z] = [Math.sin(o), -Math.cos(o) * Math.cos(f), Math.cos(o) * Math.sin(f)];
  return {
    ahead: (Math.atan2(z, x) * 180) / Math.PI,
    up: (Math.asin(y) * 180) / Math.PI,
    elbow,
    ...(aim && { aim }),
  };
}

const temperOf = (temper: Temper) => ({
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

type Full = ReturnType<typeof temperOf>;

const standing = ({ hang, carry }: Full, more: Pose = {}): Pose => ({
  armL: hanging(4, 90 - hang, 16),
  armR: hanging(4, 90 - hang, 16, [0, carry]),
  legL: { out: 2 },
  legR: { out: 2 },
  ...more,
});

/** Ready to fight: knees soft, weapon before the body. */
const guard = ({ hang, twoHands }: Full, more: Pose = {}): Pose => ({
  hips: [6, -16, 0],
  chest: [4, 4, 0],
  head: [-8, 12, 0],
  armL: twoHands ? { ahead: 88, up: -38, elbow: 48 } : hanging(30, 100 - hang, 62),
  armR: { ahead: 55, up: -42, elbow: 46, aim: [14, 34] },
  legL: { ahead: 22, knee: 26, toes: 4, out: 6 },
  legR: { ahead: -6, knee: 26, toes: -20, out: 8 },
  ...more,
});

const idle = (temper: Full): Movement => ({
  length: 2.8,
  loop: true,
  pose(at) {
    const breath = wave(at);
    const late = wave(at, 1, -0.12);
    const shift = wave(at, 1, 0.2) * temper.sway;
    return standing(temper, {
      hips: [0, 0, shift * 1.4],
      spine: [-1 - breath * 1.6, 0, -shift],
      chest: [-breath * 2.2, 0, -shift * 0.8],
      head: [late * 2.4 + 1, wave(at, 1, 0.35) * 3, shift * 1.8],
      armL: hanging(4 + late * 3, 92 - temper.hang + breath * 2.5, 18 + late * 5),
      armR: hanging(4 + late * 3, 92 - temper.hang + breath * 2.5, 18 + late * 5, [0, temper.carry]),
      legL: { out: 2 + shift, knee: 3 - breath * 2.5, ahead: 2 - breath * 1.3 },
      legR: { out: 2 - shift, knee: 3 - breath * 2.5, ahead: 2 - breath * 1.3 },
      tail: [0, wave(at, 2) * 8, 0],
      // One ear twitches now and then.
      ears: [0, 0, Math.max(0, wave(at, 3)) * (at > 0.66 ? 9 : 0)],
    });
  },
});

/** Thigh and knee of one running leg: the knee folds while the leg comes forward. */
const runningLeg = (at: number, reach: number, fold: number) => {
  const swing = wave(at);
  const lift = (0.5 + 0.5 * Math.cos((at + 0.07) * Math.PI * 2)) ** 1.4;
  return { ahead: swing * reach + 8, knee: 12 + lift * fold, toes: swing * 16 - lift * 20, out: 3 };
};

function run(temper: Full): Movement {
  const { gait, pace, bounce, sway, hang } = temper;
  if (gait === "hop") {
    // Both feet push off together; the body stretches in the air and gathers on the ground.
    return {
      length: pace,
      loop: true,
      pose(at) {
        const air = Math.sin(Math.min(1, at / 0.72) * Math.PI);
        const push = wave(at, 1, 0.14);
        const legs = (from: number) => ({
          ahead: 14 - wave(at, 1, from) * 48,
          knee: 74 - air * 52,
          toes: 10 - air * 38,
          out: 5,
        });
        return {
          hips: [16 + push * 10, 0, 0],
          chest: [-4 - push * 6, wave(at, 1) * 3, 0],
          head: [-14 - push * 5, 0, 0],
          shift: [0, air * 0.13 * bounce, 0],
          armL: hanging(-18 + push * 34, 26, 62),
          armR: hanging(-12 + push * 34, 26, 62, [10, 10 + temper.carry * 0.6]),
          legL: legs(0.05),
          legR: legs(0.02),
          ears: [-14 + push * 10, 0, 0],
          tail: [push * 10, 0, 0],
        };
      },
    };
  }
  if (gait === "glide") {
    // Wings out, feet hardly touching the ground.
    return {
      length: pace * 1.5,
      loop: true,
      pose(at) {
        const beat = wave(at);
        return {
          hips: [26, 0, wave(at, 1, 0.25) * 5],
          chest: [-4 + beat * 4, 0, 0],
          head: [-20 - beat * 2, 0, 0],
          shift: [0, 0.05 - wave(at, 1, -0.15) * 0.025, 0],
          armL: { ahead: -24, up: -6 + beat * 26, elbow: 10 },
          armR: { ahead: -24, up: -6 + beat * 26, elbow: 10, aim: [10, 4 + temper.carry * 0.3] },
          legL: { ahead: -14 + wave(at, 1, 0.1) * 16, knee: 34 - beat * 12, toes: -34 },
          legR: { ahead: -14 - wave(at, 1, 0.1) * 16, knee: 34 + beat * 12, toes: -34 },
          ears: [-12, 0, 0],
          tail: [beat * 9, 0, 0],
        };
      },
    };
  }
  const charge = gait === "charge";
  const waddle = gait === "waddle";
  const [reach, fold] = waddle ? [34, 46] : charge ? [46, 62] : [52, 78];
  const lean = waddle ? 8 : charge ? 22 : 14;
  return {
    length: pace,
    loop: true,
    pose(at) {
      const side = wave(at);
      const roll = wave(at, 1, 0.25) * sway * (waddle ? 11 : 4);
      const elbow = waddle ? 12 : 78;
      const arm = (swing: number, aim?: Arm["aim"]) =>
        waddle
          ? { ahead: -38, up: -30 + swing * 13, elbow, ...(aim && { aim }) }
          : hanging(swing * (charge ? 34 : 46) + 4, 108 - hang, elbow, aim);
      return {
        hips: [lean, side * 9, roll],
        spine: [2, -side * 5, -roll * 0.5],
        chest: [wave(at, 2, 0.1) * 2.5, -side * 12, -roll * 0.4],
        head: [-lean * 0.8 + wave(at, 2, -0.05) * 3 + (charge ? 12 : 0), side * 6, -roll * 0.35],
        shift: [0, Math.abs(wave(at, 1, 0.04)) * 0.05 * bounce, 0],
        armL: arm(-side),
        armR: arm(side, [4, 10 + temper.carry * 0.75]),
        legL: runningLeg(at, reach, fold),
        legR: runningLeg(at + 0.5, reach, fold),
        ears: [-8, 0, 0],
        tail: [wave(at, 2) * 6, side * 9, 0],
      };
    },
  };
}

const walk = (temper: Full): Movement => ({
  length: temper.pace * 1.7,
  loop: true,
  pose(at) {
    const side = wave(at);
    const roll = wave(at, 1, 0.25) * temper.sway * 3;
    return {
      hips: [3, side * 6, roll],
      chest: [0, -side * 8, -roll],
      head: [-2 + wave(at, 2) * 1.5, side * 3, 0],
      shift: [0, Math.abs(wave(at, 1, 0.02)) * 0.012, 0],
      armL: hanging(-side * 28 + 6, 94 - temper.hang, 26),
      armR: hanging(side * 28 + 6, 94 - temper.hang, 26, [0, temper.carry]),
      legL: runningLeg(at, 28, 40),
      legR: runningLeg(at + 0.5, 28, 40),
      tail: [0, side * 12, 0],
    };
  },
});

const falling = (temper: Full): Movement => ({
  length: 0.7,
  loop: true,
  pose(at) {
    const flap = wave(at, 2);
    return {
      hips: [-8, 0, wave(at) * 3],
      chest: [6, 0, 0],
      head: [14, 0, 0],
      armL: { ahead: 0, up: 24 + flap * 20, elbow: 10 },
      armR: { ahead: 0, up: 24 - flap * 20, elbow: 10 },
      legL: { ahead: 26 + flap * 12, knee: 44, toes: -20, out: 10 },
      legR: { ahead: 6 - flap * 12, knee: 38, toes: -20, out: 10 },
      ears: [0, 0, -temper.bounce * 6],
      tail: [-24, 0, 0],
    };
  },
});

/** Sitting on the ground, legs out. */
const seated = (more: Pose = {}): Pose => ({
  hips: [-8, 0, 0],
  spine: [6, 0, 0],
  armL: hanging(-14, 34, 14),
  // The fishing rod lies in this hand.
  armR: hanging(14, 30, 40, [0, 10]),
  legL: { ahead: 88, out: 16, knee: 10, toes: 12 },
  legR: { ahead: 88, out: 16, knee: 10, toes: 12 },
  ...more,
});

/** Changes every pose of a movement. */
const each = ({ length, loop, pose }: Movement, change: (pose: Pose) => Pose): Movement => ({
  length,
  loop,
  pose(at) {
    const now = pose(at);
    return "from" in now ? { from: change(now.from), to: change(now.to), t: now.t } : change(now);
  },
});

/** Free hands keep a weapon out of the hero's own face. */
const holdAway = (movement: Movement, { carry }: Full): Movement =>
  each(movement, (pose) =>
    pose.armR && !pose.armR.aim
      ? { ...pose, armR: { ...pose.armR, aim: carry > 30 ? [-34, 64] : [-52, -22] } }
      : pose,
  );

/** The left hand holds its weapon as the right one does, unless a pose says more. */
const holdLeft = (movement: Movement, { carryLeft }: Full): Movement =>
  each(movement, (pose) =>
    carryLeft !== "free" && pose.armL && !pose.armL.aim
      ? { ...pose, armL: { ...pose.armL, aim: [12, carryLeft] } }
      : pose,
  );

function emotes(temper: Full): Record<string, Movement> {
  const stand = standing(temper);
  const high = (flap: number): Arm => ({ ahead: -4, up: 44 + flap, elbow: 8 });
  return {
    wave: act(1.6, [
      [0, stand],
      [0.18, { ...stand, chest: [0, 0, -6], head: [-4, 0, 8], armR: { ahead: -6, up: 30, elbow: 12 } }],
      [0.33, { ...stand, chest: [0, 0, -7], head: [-5, 0, 10], armR: { ahead: -6, up: 52, elbow: -8 } }],
      [0.48, { ...stand, chest: [0, 0, -5], head: [-4, 0, 6], armR: { ahead: -2, up: 26, elbow: 34 } }],
      [0.63, { ...stand, chest: [0, 0, -7], head: [-5, 0, 10], armR: { ahead: -6, up: 52, elbow: -8 } }],
      [0.78, { ...stand, chest: [0, 0, -5], head: [-4, 0, 6], armR: { ahead: -2, up: 28, elbow: 32 } }],
      [1, stand],
    ]),
    bow: act(1.5, [
      [0, stand],
      [0.12, { ...stand, chest: [-6, 0, 0], head: [-6, 0, 0] }],
      [
        0.42,
        {
          ...stand,
          hips: [34, 0, 0],
          chest: [14, 0, 0],
          head: [18, 0, 0],
          armR: { ahead: 84, up: -56, elbow: 84 },
          armL: hanging(-26, 26, 8),
          legL: { ahead: 34 },
          legR: { ahead: 34 },
        },
      ],
      [
        0.66,
        {
          ...stand,
          hips: [34, 0, 0],
          chest: [14, 0, 0],
          head: [20, 0, 0],
          armR: { ahead: 84, up: -56, elbow: 84 },
          armL: hanging(-26, 26, 8),
          legL: { ahead: 34 },
          legR: { ahead: 34 },
        },
      ],
      [1, stand],
    ]),
    laugh: act(1.8, [
      [0, stand],
      ...[0.14, 0.26, 0.38, 0.5, 0.62, 0.74].map(
        (at, i): Key => [
          at,
          {
            ...stand,
            spine: [-10, 0, 0],
            chest: [i % 2 ? -4 : -14, 0, 0],
            head: [i % 2 ? -10 : -20, 0, 4],
            armL: { ahead: 74, up: -52, elbow: 70 },
            armR: { ahead: 74, up: -52, elbow: 70 },
            shift: [0, i % 2 ? 0.012 : 0, 0],
          },
        ],
      ),
      [1, stand],
    ]),
    sit: {
      length: 3,
      loop: true,
      pose: (at) =>
        seated({
          chest: [wave(at) * 2, 0, 0],
          head: [wave(at, 1, -0.1) * 3, wave(at, 1, 0.3) * 7, 0],
          legL: { ahead: 88, out: 16, knee: 10, toes: 12 + wave(at, 2) * 14 },
          legR: { ahead: 88, out: 16, knee: 10, toes: 12 - wave(at, 2) * 14 },
          tail: [10, wave(at) * 12, 0],
        }),
    },
    sleep: {
      length: 3.4,
      loop: true,
      pose: (at) =>
        seated({
          hips: [-4, 0, 0],
          spine: [12 + wave(at) * 2, 0, 0],
          chest: [12 + wave(at) * 2.5, 0, 4],
          head: [26 + wave(at, 1, -0.08) * 5, 6, 12],
          armL: hanging(34, 20, 30),
          armR: hanging(34, 20, 30),
          ears: [8, 0, 10],
        }),
    },
    cry: {
      length: 1.2,
      loop: true,
      pose: (at) =>
        standing(temper, {
          spine: [8, 0, 0],
          chest: [10 + wave(at, 3) * 2.5, 0, 0],
          head: [16 + wave(at, 3, 0.1) * 3, wave(at) * 8, 0],
          armL: { ahead: 82, up: 0 + wave(at, 3) * 3, elbow: 104 },
          armR: { ahead: 82, up: 0 - wave(at, 3) * 3, elbow: 104 },
          ears: [6, 0, 14],
        }),
    },
    cheer: {
      length: 0.9,
      loop: true,
      pose(at) {
        const jump = Math.max(0, wave(at, 1, -0.08));
        const bend = Math.max(0, wave(at, 1, 0.42));
        return standing(temper, {
          chest: [-8 * jump + bend * 10, 0, 0],
          head: [-10, 0, wave(at) * 5],
          shift: [0, jump * 0.11 * temper.bounce, 0],
          armL: high(jump * 18 - bend * 50),
          armR: high(jump * 18 - bend * 50),
          legL: {
            out: 4 + jump * 10,
            ahead: bend * 30,
            knee: bend * 56 + jump * 12,
            toes: bend * 24 - jump * 26,
          },
          legR: {
            out: 4 + jump * 10,
            ahead: bend * 30,
            knee: bend * 56 + jump * 12,
            toes: bend * 24 - jump * 26,
          },
        });
      },
    },
    beg: {
      length: 1.6,
      loop: true,
      pose: (at) => ({
        hips: [6, 0, 0],
        chest: [4 + wave(at, 2) * 3, 0, 0],
        head: [-16, 0, wave(at) * 9],
        armL: { ahead: 84, up: -20 + wave(at, 2) * 6, elbow: 70 },
        armR: { ahead: 84, up: -20 + wave(at, 2) * 6, elbow: 70 },
        legL: { ahead: 8, knee: 98, toes: -50, out: 4 },
        legR: { ahead: 8, knee: 98, toes: -50, out: 4 },
        tail: [0, wave(at, 4) * 16, 0],
        ears: [0, 0, 8],
      }),
    },
    talk: {
      length: 2.4,
      loop: true,
      pose: (at) =>
        standing(temper, {
          chest: [wave(at, 2) * 2, wave(at) * 5, 0],
          head: [wave(at, 3) * 4, wave(at) * 7, wave(at, 1, 0.2) * 5],
          armR: { ahead: 58, up: -34 + wave(at, 2) * 12, elbow: 52 + wave(at, 3) * 14 },
          armL:
            at > 0.5
              ? {
                  ahead: 58,
                  up: -62 + Math.sin((at - 0.5) * Math.PI * 2) * 26,
                  elbow: 20 + Math.sin((at - 0.5) * Math.PI * 2) * 40,
                }
              : { ahead: 58, up: -62, elbow: 20 },
        }),
    },
    pose: {
      length: 2.4,
      loop: true,
      pose: (at) =>
        standing(temper, {
          hips: [0, -12, 6],
          chest: [-4 - wave(at) * 1.5, 6, -6],
          head: [-4, 14, 8 + wave(at, 1, -0.1) * 2],
          armR: { ahead: -30, up: -44, elbow: 92 },
          armL: { ahead: 20, up: 40 + wave(at) * 3, elbow: 66 },
          legL: { ahead: 12, out: 12, toes: 4 },
          legR: { out: 2 },
        }),
    },
    pose1: {
      length: 2.4,
      loop: true,
      pose: (at) =>
        guard(temper, {
          hips: [2, -30, 0],
          chest: [-6 - wave(at) * 1.5, 12, 0],
          head: [-6, 20, -4],
          armR: { ahead: 34, up: 52 + wave(at) * 2, elbow: 18, aim: [30, 62] },
          armL: { ahead: -20, up: -44, elbow: 88 },
        }),
    },
    dance: {
      length: 1.6,
      loop: true,
      pose(at) {
        const beat = wave(at, 2);
        const side = wave(at);
        const bend = 0.5 - 0.5 * Math.cos(at * Math.PI * 8);
        return {
          hips: [2, side * 18, side * 9],
          spine: [0, -side * 8, -side * 7],
          chest: [0, -side * 12, -side * 8],
          head: [beat * 4, side * 8, side * 10],
          armL: { ahead: 34, up: -8 + side * 46, elbow: 62 },
          armR: { ahead: 34, up: -8 - side * 46, elbow: 62 },
          legL: { out: 8 + side * 4, ahead: bend * 18, knee: bend * 34, toes: bend * 16 },
          legR: { out: 8 - side * 4, ahead: bend * 18, knee: bend * 34, toes: bend * 16 },
          tail: [0, beat * 20, 0],
        };
      },
    },
  };
}

function downAndUp(temper: Full): Record<string, Movement> {
  const stand = standing(temper);
  // The seat on the ground after a fall: head low, everything limp.
  const dazed = seated({
    hips: [-16, 0, 0],
    spine: [14, 0, 0],
    chest: [12, 0, 4],
    head: [24, -8, 14],
    armL: hanging(-8, 38, 8),
    armR: hanging(-8, 38, 8),
    ears: [10, 0, 16],
  });
  return {
    ko: act(1.3, [
      [0, stand],
      [
        0.1,
        {
          ...stand,
          chest: [18, 0, 0],
          head: [22, 0, 0],
          legL: { ahead: 20, knee: 36, toes: 16 },
          legR: { ahead: 20, knee: 36, toes: 16 },
        },
        quick,
      ],
      [
        0.3,
        {
          hips: [-26, 0, 0],
          chest: [-14, 0, 0],
          head: [-18, 0, 0],
          shift: [0, 0.1, 0],
          armL: { ahead: 6, up: 34 },
          armR: { ahead: 6, up: 34 },
          legL: { ahead: 56, knee: 14, out: 12 },
          legR: { ahead: 44, knee: 20, out: 12 },
        },
        quick,
      ],
      [
        0.46,
        seated({ chest: [14, 0, 0], head: [20, 0, 0], armL: hanging(-4, 44, 4), armR: hanging(-4, 44, 4) }),
        slow,
      ],
      [0.56, seated({ shift: [0, 0.022, 0], chest: [-2, 0, 0], head: [-6, 8, -8] }), quick],
      [0.7, seated({ chest: [8, 0, -4], head: [12, 10, -12] }), slow],
      [1, dazed],
    ]),
    getUp: act(0.9, [
      [0, dazed],
      [0.2, seated({ head: [-8, 12, 0] })],
      [0.36, seated({ head: [-4, -12, 0], spine: [14, 0, 0] })],
      [
        0.62,
        {
          ...stand,
          hips: [28, 0, 0],
          head: [-16, 0, 0],
          legL: { ahead: 76, knee: 96, toes: 18 },
          legR: { ahead: 76, knee: 96, toes: 18 },
        },
      ],
      [0.82, { ...stand, chest: [-7, 0, 0], shift: [0, 0.02, 0] }],
      [1, stand],
    ]),
  };
}

export type Move = "swing" | "thrust" | "raise" | "spin" | "leap" | "crouch" | "throw";

export interface Strike {
  move: Move;
  /** Seconds. */
  length: number;
  /** 1 starts on the right, as most do; -1 on the left. */
  side?: 1 | -1;
  /** -1 low, 0 level, 1 from above. */
  high?: number;
  /** Whole turns of a spin. */
  turns?: number;
}

/** One of the seven moves: a wind-up, the strike, a pose that holds for a moment, a soft return. */
export const strike = (given: Temper, what: Strike): Movement =>
  holdLeft(strikeFreely(temperOf(given), what), temperOf(given));

function strikeFreely(temper: Full, { move, length, side = 1, high = 0, turns = 1 }: Strike): Movement {
  const ready = guard(temper);
  const hold = Math.min(0.2, 0.08 / length);
  const both = temper.twoHands;
  const left = (arm: Arm): Arm =>
    both ? { ahead: arm.ahead + 14, up: arm.up - 4, elbow: (arm.elbow ?? 0) + 14 } : hanging(-24, 40, 50);
  const played = (wind: Pose, hit: Pose, after: Pose = hit, wait = 0.34): Movement =>
    act(length, [
      [0, ready],
      [wait, wind, soft],
      [wait + 0.14, hit, quick],
      [wait + 0.14 + hold, after, soft],
      [1, ready, soft],
    ]);
  if (move === "swing") {
    const start: Arm = {
      ahead: side > 0 ? -12 : 118,
      up: 14 + high * 48,
      elbow: 58,
      aim: [side * -120, 36 + high * 30],
    };
    const end: Arm = {
      ahead: side > 0 ? 112 : 8,
      up: -18 - high * 26,
      elbow: 12,
      aim: [side * 66, -8 - high * 34],
    };
    return played(
      {
        ...ready,
        hips: [0, side * -30, 0],
        chest: [-4 - high * 8, side * -26, 0],
        head: [-2, side * 34, 0],
        armR: start,
        armL: left(start),
      },
      {
        ...ready,
        hips: [12, side * 22, 0],
        chest: [10 + high * 10, side * 30, 0],
        head: [-8, side * -30, 0],
        armR: end,
        armL: left(end),
        legL: { ahead: 38, knee: 42, toes: 4, out: 6 },
        legR: { ahead: -24, knee: 20, toes: -24, out: 8 },
      },
    );
  }
  if (move === "thrust") {
    const start: Arm = { ahead: -30, up: -30, elbow: 96, aim: [0, 2 + high * 12] };
    const end: Arm = { ahead: 86, up: 2 + high * 20, elbow: 2, aim: [0, high * 14] };
    return played(
      {
        ...ready,
        hips: [2, -30, 0],
        chest: [0, -24, 0],
        head: [-2, 40, 0],
        armR: start,
        armL: both ? left(start) : { ahead: 70, up: -6, elbow: 14 },
      },
      {
        ...ready,
        hips: [16, 16, 0],
        chest: [8, 24, 0],
        head: [-12, -24, 0],
        armR: end,
        armL: both ? left(end) : hanging(-50, 40, 30),
        legL: { ahead: 46, knee: 46, toes: 0, out: 4 },
        legR: { ahead: -32, knee: 14, toes: -26, out: 8 },
      },
    );
  }
  if (move === "raise") {
    const up: Arm = { ahead: 48, up: 74, elbow: 10, aim: [0, 80] };
    return played(
      {
        ...ready,
        hips: [12, 0, 0],
        chest: [16, 0, 0],
        head: [10, 0, 0],
        armR: { ahead: 80, up: -50, elbow: 60, aim: [0, 10] },
        armL: { ahead: 80, up: -50, elbow: 60 },
        legL: { ahead: 30, knee: 56, toes: 22 },
        legR: { ahead: 30, knee: 56, toes: 22 },
      },
      {
        ...ready,
        hips: [-4, 0, 0],
        chest: [-14, 0, 0],
        head: [-14, 0, 0],
        shift: [0, 0.03, 0],
        armR: up,
        armL: { ahead: 48, up: 70, elbow: 14 },
        legL: { out: 8, toes: -14 },
        legR: { out: 8, toes: -14 },
      },
    );
  }
  if (move === "spin") {
    const out: Arm = { ahead: 14, up: 0 + high * 20, elbow: 6, aim: [-76, 0] };
    const body: Pose = {
      ...ready,
      chest: [4, 0, 0],
      head: [0, 0, 0],
      armR: out,
      armL: both ? { ahead: 60, up: -8, elbow: 20 } : { ahead: 14, up: -4, elbow: 8 },
    };
    return {
      length,
      pose(at) {
        const wind = Math.min(1, at / 0.16);
        const turn =
          at < 0.16 ? -30 * soft(wind) : -30 + (360 * turns + 30) * soft(Math.min(1, (at - 0.16) / 0.66));
        const pose =
          at < 0.16
            ? { from: ready, to: body, t: soft(wind) }
            : at > 0.82
              ? { from: body, to: ready, t: soft((at - 0.82) / 0.18) }
              : { from: body, to: body, t: 0 };
        const spun = (of: Pose): Pose => ({
          ...of,
          hips: [of.hips?.[0] ?? 0, (of.hips?.[1] ?? 0) + turn, 0],
        });
        // Two equal turns on both sides, so that the way round is never cut short.
        return { from: spun(pose.from), to: spun(pose.to), t: pose.t };
      },
    };
  }
  if (move === "leap") {
    const up: Arm = { ahead: 56, up: 66, elbow: 44, aim: [0, 118] };
    const down: Arm = { ahead: 84, up: -34, elbow: 4, aim: [0, -30] };
    return act(length, [
      [0, ready],
      [
        0.18,
        {
          ...ready,
          hips: [22, 0, 0],
          chest: [10, 0, 0],
          legL: { ahead: 52, knee: 86, toes: 26 },
          legR: { ahead: 52, knee: 86, toes: 26 },
        },
      ],
      [
        0.4,
        {
          ...ready,
          hips: [-6, 0, 0],
          chest: [-14, 0, 0],
          head: [8, 0, 0],
          shift: [0, 0.34 + high * 0.1, 0],
          armR: up,
          armL: left(up),
          legL: { ahead: 44, knee: 80, toes: -20, out: 6 },
          legR: { ahead: 10, knee: 70, toes: -20, out: 6 },
        },
        quick,
      ],
      [
        0.58,
        {
          ...ready,
          hips: [30, 0, 0],
          chest: [16, 0, 0],
          head: [-20, 0, 0],
          armR: down,
          armL: left(down),
          legL: { ahead: 66, knee: 84, toes: 16 },
          legR: { ahead: 8, knee: 70, toes: -40 },
        },
        slow,
      ],
      [
        0.58 + hold,
        {
          ...ready,
          hips: [32, 0, 0],
          chest: [18, 0, 0],
          head: [-20, 0, 0],
          armR: down,
          armL: left(down),
          legL: { ahead: 70, knee: 90, toes: 18 },
          legR: { ahead: 8, knee: 76, toes: -40 },
        },
      ],
      [1, ready],
    ]);
  }
  if (move === "crouch") {
    return played(
      {
        ...ready,
        chest: [-8, 0, 0],
        armR: { ahead: 40, up: 20, elbow: 50, aim: [0, 60] },
        armL: { ahead: 40, up: 20, elbow: 50 },
      },
      {
        ...ready,
        hips: [26, 0, 0],
        chest: [16, 0, 0],
        head: [-18, 0, 0],
        armR: { ahead: 84, up: -60, elbow: 14, aim: [0, -40] },
        armL: { ahead: 84, up: -60, elbow: 14 },
        legL: { ahead: 72, knee: 104, toes: 30, out: 10 },
        legR: { ahead: 72, knee: 104, toes: 30, out: 10 },
      },
    );
  }
  return played(
    {
      ...ready,
      hips: [-6, -26, 0],
      chest: [-12, -20, 0],
      head: [0, 34, 0],
      armR: { ahead: -8, up: 40, elbow: 92, aim: [0, 70] },
      armL: { ahead: 76, up: 6, elbow: 10 },
    },
    {
      ...ready,
      hips: [16, 18, 0],
      chest: [16, 18, 0],
      head: [-14, -24, 0],
      armR: { ahead: 92, up: -4 + high * 20, elbow: 6, aim: [0, -20] },
      armL: hanging(-30, 40, 40),
      legL: { ahead: 40, knee: 40, out: 6 },
      legR: { ahead: -26, knee: 24, toes: -26, out: 8 },
    },
  );
}

function casts(temper: Full): Record<string, Movement> {
  const ready = guard(temper);
  const hands = (up: number, elbow: number): Pick<Pose, "armL" | "armR"> => ({
    armL: { ahead: 70, up, elbow },
    armR: { ahead: 70, up, elbow, aim: [0, up + 50] },
  });
  const gather: Pose = {
    ...ready,
    hips: [0, 0, 0],
    chest: [8, 0, 0],
    head: [10, 0, 0],
    ...hands(-30, 74),
    legL: { ahead: 8, knee: 16, out: 6 },
    legR: { ahead: 8, knee: 16, out: 6 },
  };
  const release: Pose = { ...ready, hips: [10, 0, 0], chest: [6, 0, 0], head: [-10, 0, 0], ...hands(6, 4) };
  const heaven: Pose = {
    ...ready,
    hips: [-2, 0, 0],
    chest: [-12, 0, 0],
    head: [-16, 0, 0],
    armL: { ahead: 30, up: 58, elbow: 24 },
    armR: { ahead: 30, up: 58, elbow: 24, aim: [0, 84] },
    legL: { out: 8 },
    legR: { out: 8 },
  };
  const hover = (base: Pose, lift: number): Movement => ({
    length: 1.2,
    loop: true,
    pose: (at) => ({
      ...base,
      chest: [(base.chest?.[0] ?? 0) + wave(at) * 3, 0, 0],
      head: [(base.head?.[0] ?? 0) + wave(at, 1, -0.1) * 3, wave(at) * 3, 0],
      shift: [0, lift * (0.6 + 0.4 * wave(at)), 0],
      ears: [wave(at, 2) * 4, 0, 0],
      tail: [wave(at, 2) * 6, 0, 0],
    }),
  });
  return {
    cast1: act(0.7, [
      [0, ready],
      [0.4, { ...gather, chest: [12, 0, 0] }],
      [1, gather],
    ]),
    cast2: hover(gather, 0.008),
    cast3: act(0.8, [
      [0, gather],
      [0.18, { ...gather, chest: [-8, 0, 0], ...hands(-10, 104) }],
      [0.34, release, quick],
      [0.5, release],
      [1, ready],
    ]),
    channel: hover(release, 0.006),
    bigCast1: act(1, [
      [0, ready],
      [0.4, { ...gather, chest: [16, 0, 0] }],
      [1, { ...heaven, shift: [0, 0.03, 0] }],
    ]),
    bigCast2: hover(heaven, 0.05),
    bigCast3: act(1.2, [
      [0, heaven],
      [0.16, { ...heaven, chest: [-20, 0, 0], shift: [0, 0.05, 0] }],
      [
        0.3,
        {
          ...release,
          hips: [22, 0, 0],
          legL: { ahead: 50, knee: 56 },
          legR: { ahead: -20, knee: 40, toes: -30 },
        },
        quick,
      ],
      [
        0.46,
        {
          ...release,
          hips: [22, 0, 0],
          legL: { ahead: 50, knee: 56 },
          legR: { ahead: -20, knee: 40, toes: -30 },
        },
      ],
      [1, ready],
    ]),
  };
}

/** Every movement that all races share; only those that creep also walk. */
export function commonClips(given: Temper, walks: boolean): Record<string, Movement> {
  const temper = temperOf(given);
  const fight: Movement = {
    length: 1.4,
    loop: true,
    pose: (at) =>
      guard(temper, {
        chest: [4 + wave(at) * 2.5, 4, 0],
        head: [-8 + wave(at, 1, -0.12) * 2.5, 12, 0],
        legL: { ahead: 22 + wave(at) * 4, knee: 26 + wave(at) * 7, toes: 4 + wave(at) * 3, out: 6 },
        legR: { ahead: -6 + wave(at) * 4, knee: 26 + wave(at) * 7, toes: -20 + wave(at) * 3, out: 8 },
        tail: [0, wave(at) * 9, 0],
      }),
  };
  const all: Record<string, Movement> = {
    root: idle(temper),
    run: run(temper),
    ...(walks && { walk: walk(temper) }),
    falling: falling(temper),
    battle: fight,
    standby: {
      length: 2,
      loop: true,
      pose: (at) =>
        standing(temper, {
          chest: [2 + wave(at) * 2, 0, 0],
          head: [-2, wave(at) * 6, 0],
          armR: { ahead: 50, up: -54, elbow: 30, aim: [8, 20] },
          legL: { ahead: 8, knee: 10, out: 5 },
          legR: { ahead: 2, knee: 10, out: 5 },
        }),
    },
    ...downAndUp(temper),
    ...Object.fromEntries(
      Object.entries(emotes(temper)).map(([name, emote]) => [name, holdAway(emote, temper)]),
    ),
    ...casts(temper),
  };
  return Object.fromEntries(
    Object.entries(all).map(([name, movement]) => [name, holdLeft(movement, temper)]),
  );
}
