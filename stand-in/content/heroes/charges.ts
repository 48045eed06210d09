// The charged moves: the way into each race's pose, the pose as it is held, and what comes out of it.
import { act, type Key, quick, slow, wave } from "./act";
import type { Movement } from "./motion";
import type { Arm, Pose } from "./pose";
import { type Full, guard, hanging, holdLeft, type Temper, temperOf } from "./temper";

type Clips = Record<string, Movement>;

const legs = (ahead: number, knee: number, out = 10): Pose => ({
  legL: { ahead, knee, toes: knee - ahead - 4, out },
  legR: { ahead, knee, toes: knee - ahead - 4, out },
});
const stride: Pose = {
  legL: { ahead: 48, knee: 54, toes: 4, out: 8 },
  legR: { ahead: -22, knee: 36, toes: -28, out: 10 },
};
const arms = (arm: Arm, aim: Arm["aim"]): Pose => ({ armL: arm, armR: { ...arm, aim } });

// biome-ignore format: one pose a line or two
const poses = {
  drawnBack: { ...stride, hips: [16, -44, 0], chest: [8, -24, 0], head: [-18, 60, 0], armR: { ahead: -24, up: -22, elbow: 30, aim: [-128, 4] }, armL: { ahead: 64, up: -14, elbow: 36 } },
  slashed:   { ...stride, hips: [22, 30, 0], chest: [12, 32, 0], head: [-16, -44, 0], armR: { ahead: 116, up: -4, elbow: 8, aim: [74, 4] }, armL: hanging(-40, 46, 30) },
  overhead:  { ...stride, hips: [-4, -20, 0], chest: [-14, -12, 0], head: [6, 26, 0], armR: { ahead: 24, up: 60, elbow: 40, aim: [-30, 104] }, armL: { ahead: 60, up: 40, elbow: 50 } },
  shouldered: { ...legs(30, 48, 16), hips: [8, -40, 0], chest: [0, -28, 0], head: [-8, 56, 0], armR: { ahead: -10, up: -4, elbow: 40, aim: [-120, 34] }, armL: { ahead: 96, up: -22, elbow: 56 } },
  whirling:  { ...legs(14, 24), chest: [-4, 0, 0], armR: { ahead: 20, up: -2, elbow: 4, aim: [-72, 2] }, armL: { ahead: 40, up: -8, elbow: 16 } },
  rooted:    { ...legs(40, 66, 22), hips: [6, 0, 0], chest: [2, 0, 0], head: [4, 0, 0], ...arms({ ahead: 62, up: -40, elbow: 70 }, [40, 30]) },
  shielded:  { ...stride, hips: [12, -22, 0], chest: [8, -10, 0], head: [-12, 26, 0], armL: { ahead: 70, up: -16, elbow: 64 }, armR: { ahead: -4, up: -36, elbow: 70, aim: [0, 14] } },
  bashing:   { ...stride, hips: [22, -40, 0], chest: [10, -22, 0], head: [-20, 46, 0], armL: { ahead: 44, up: 4, elbow: 26 }, armR: hanging(-36, 40, 40, [0, 0]) },
  whetting:  { ...legs(34, 56), hips: [16, 0, 0], chest: [8, 0, 0], head: [-8, 0, 6], armR: { ahead: 76, up: -26, elbow: 56, aim: [44, 34] }, armL: { ahead: 76, up: -26, elbow: 56, aim: [-44, 34] } },
  aiming:    { legL: { ahead: 72, knee: 82, toes: 8, out: 6 }, legR: { ahead: 6, knee: 92, toes: -44, out: 8 }, hips: [6, -12, 0], chest: [2, 12, 0], head: [-4, 0, -6], armR: { ahead: 72, up: -8, elbow: 30, aim: [0, 8] }, armL: { ahead: 92, up: -8, elbow: 20 } },
  drawing:   { legL: { ahead: 72, knee: 82, toes: 8, out: 6 }, legR: { ahead: 6, knee: 92, toes: -44, out: 8 }, hips: [6, -12, 0], chest: [2, 12, 0], head: [-4, 0, 6], armL: { ahead: 82, up: -8, elbow: 14, aim: [0, 8] }, armR: { ahead: 66, up: -10, elbow: 70, aim: [10, 8] } },
  shooting:  { ...stride, hips: [4, -14, 0], chest: [2, 14, 0], head: [-4, 0, 6], armL: { ahead: 84, up: -4, elbow: 12, aim: [0, 6] }, armR: { ahead: 66, up: -8, elbow: 70, aim: [10, 8] } },
  levelled:  { ...stride, hips: [4, 0, 0], chest: [2, 0, 0], head: [-4, 0, 0], armR: { ahead: 82, up: -8, elbow: 8, aim: [0, 4] }, armL: { ahead: 82, up: -8, elbow: 8, aim: [0, 4] } },
  digging:   { ...legs(64, 92), hips: [44, 0, 0], chest: [20, 0, 0], head: [0, 0, 0], ...arms({ ahead: 84, up: -6, elbow: 14 }, [0, -14]) },
  drilling:  { hips: [0, 0, 0], chest: [-6, 0, 0], head: [-20, 0, 0], ...arms({ ahead: 50, up: 76, elbow: 8 }, [0, 86]), legL: { toes: -30 }, legR: { toes: -30 } },
  reaching:  { ...stride, hips: [10, 0, 0], chest: [4, 0, 0], head: [-10, 0, 0], ...arms({ ahead: 80, up: 4, elbow: 8 }, [0, 30]) },
  hunched:   { ...legs(66, 100, 14), hips: [26, 0, 0], chest: [20, 0, 0], head: [10, 0, 0], ...arms({ ahead: 84, up: -4, elbow: 92 }, [60, 50]) },
  lifting:   { ...legs(6, 10), hips: [-2, 0, 0], chest: [-12, 0, 0], head: [-18, 0, 0], ...arms({ ahead: 30, up: 60, elbow: 22 }, [0, 84]) },
  hovering:  { hips: [0, 0, 0], chest: [-6, 0, 0], head: [-8, 0, 0], shift: [0, 0.07, 0], ...arms({ ahead: 16, up: -8, elbow: 14 }, [-30, 70]), legL: { toes: -22, out: 6 }, legR: { toes: -22, out: 6 } },
} satisfies Record<string, Pose>;

const leaning = (pose: Pose, degrees: number): Pose => ({
  ...pose,
  chest: [(pose.chest?.[0] ?? 0) + degrees, pose.chest?.[1] ?? 0, 0],
});

/** He breathes in it, and trembles by so many degrees with what he gathers. */
const holding = (pose: Pose, tremble = 0): Movement => ({
  length: 1,
  loop: true,
  pose: (at) => ({
    ...leaning(pose, 2.5 * wave(at) + tremble * wave(at, 7)),
    tail: [wave(at, 2) * 8, 0, 0],
  }),
});

/** Whole turns at one pace, with the hips so high at each part of the way. */
const turning = (pose: Pose, length: number, turns: number, up?: (at: number) => number): Movement => ({
  length,
  loop: !up,
  pose: (at) => ({ ...pose, hips: [pose.hips?.[0] ?? 0, 360 * turns * at, 0], shift: [0, up?.(at) ?? 0, 0] }),
});

function clipsOf(code: string, temper: Full): Clips {
  const ready = guard(temper);
  const into = (pose: Pose, seconds: number): Movement =>
    act(seconds, [
      [0, ready],
      [0.6, leaning(pose, 5), quick],
      [1, pose],
    ]);
  const charge = (pose: Pose, seconds: number, tremble = 0): Clips => ({
    cAttack1: into(pose, seconds),
    cAttack2: holding(pose, tremble),
  });
  const outOf = (pose: Pose, seconds: number, ...keys: Key[]): Movement =>
    act(seconds, [[0, pose], ...keys, [1, ready]]);
  const recoil = (pose: Pose, seconds: number): Movement =>
    outOf(pose, seconds, [0.15, leaning(pose, -16), quick], [0.5, pose]);
  const sinking = (seconds: number): Movement => turning(poses.digging, seconds, 3, (at) => -0.9 * slow(at));

  switch (code) {
    case "wlf":
      return {
        ...charge(poses.drawnBack, 0.8, 0.8),
        cAttack3: outOf(
          poses.drawnBack,
          1.5,
          [0.1, leaning(poses.drawnBack, -8)],
          [0.2, poses.slashed, quick],
          [0.66, leaning(poses.slashed, 4)],
        ),
      };
    case "bsn":
      return {
        ...charge(poses.shouldered, 0.8, 1),
        ...Object.fromEntries(
          [0, 1, 2, 3].map((lv) => [`cAttack${3 + lv}`, turning(poses.whirling, 0.4 - 0.066 * lv, 1)]),
        ),
      };
    case "pnd":
      return charge(poses.rooted, 0.7);
    case "whl":
      return {
        ...charge(poses.shielded, 0.7),
        shieldBash: outOf(
          poses.shielded,
          0.6,
          [0.16, leaning(poses.shielded, -10)],
          [0.34, poses.bashing, quick],
          [0.6, poses.bashing],
        ),
      };
    case "cat":
      return charge(poses.whetting, 0.5, 1.2);
    case "chm":
      return {
        ...charge(poses.drawing, 0.8),
        cAttack3: act(0.2, [
          [0, poses.drawing],
          [0.3, leaning(poses.drawing, -7), quick],
          [1, poses.drawing],
        ]),
        cAttack4: recoil(poses.drawing, 0.5),
        nAttack1: recoil(poses.shooting, 0.5),
        quickFire2: recoil(poses.shooting, 0.25),
        slayer1: recoil(poses.shooting, 1),
      };
    case "rab":
      return {
        ...charge(poses.aiming, 1),
        cAttack3: recoil(poses.aiming, 0.7),
        // The shot falls at 0.3 s.
        nAttack: outOf(
          poses.levelled,
          0.7,
          [0.4, poses.levelled],
          [0.52, leaning(poses.levelled, -16), quick],
          [0.76, poses.levelled],
        ),
      };
    case "mol":
      return {
        dig1: sinking(1.2),
        superDig: sinking(0.7),
        skyDrill: turning(poses.drilling, 1, 3, (at) => 1.8 * Math.sin(Math.PI * at)),
      };
    case "mnk":
      return {
        ...charge(poses.reaching, 0.7),
        sentinalGuard1: into(poses.hunched, 0.5),
        sentinalGuard2: holding(poses.hunched),
        sentinalGuard0: outOf(poses.hunched, 0.3),
        upheaval: act(0.5, [
          [0, poses.digging],
          [0.6, poses.lifting],
          [1, poses.digging, slow],
        ]),
      };
    case "pgn":
      return charge(poses.hovering, 0.7);
    case "shp":
      return {
        cAttack1: into(poses.lifting, 0.8),
        cAttack0: holding(poses.lifting),
        cAttack2: outOf(
          poses.lifting,
          1,
          [0.36, poses.overhead],
          [0.52, leaning(poses.reaching, 14), quick],
          [0.7, poses.reaching],
        ),
      };
    case "bat":
      return charge({ ...poses.reaching, shift: [0, 0.04, 0] }, 0.7, 0.6);
    default:
      return {};
  }
}

export function chargeClips(code: string, given: Temper): Clips {
  const temper = temperOf(given);
  return Object.fromEntries(
    Object.entries(clipsOf(code, temper)).map(([name, clip]) => [name, holdLeft(clip, temper)]),
  );
}
