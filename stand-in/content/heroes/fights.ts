// The moves that every fight is made of, the tumbling of those who roll, and the casting of spells.
import { act, quick, slow, soft, wave } from "./act";
import type { Movement } from "./motion";
import type { Arm, Pose } from "./pose";
import { type Full, guard, hanging, holdLeft, type Temper, temperOf } from "./temper";

/**
 * "throw" has no test in strikeFreely: it is what the function ends with. A new move without a
 * branch of its own would be played as a throw.
 */
export type Move = "swing" | "thrust" | "raise" | "spin" | "leap" | "crouch" | "throw" | "tumble";

/**
 * Not every move heeds every field: side counts for the swing alone and turns for the spin alone,
 * while raise, crouch and tumble ignore high as well.
 */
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

/**
 * Builds the bare movement from a completed temper; strike then passes the result through
 * holdLeft. All times inside are shares of length, from 0 to 1.
 */
function strikeFreely(temper: Full, { move, length, side = 1, high = 0, turns = 1 }: Strike): Movement {
  const ready = guard(temper);
  // About 0.08 seconds as a share of the length: 0.1 for a strike of 0.8 seconds. Below 0.4
  // seconds the cap of 0.2 takes over, so that time is left for the return.
  const hold = Math.min(0.2, 0.08 / length);
  const both = temper.twoHands;
  // With a two-handed weapon the left arm follows the right at a fixed offset, so both hands move
  // together through wind-up and hit. Otherwise it gets a loose pose of its own.
  const left = (arm: Arm): Arm =>
    both ? { ahead: arm.ahead + 14, up: arm.up - 4, elbow: (arm.elbow ?? 0) + 14 } : hanging(-24, 40, 50);
  // Wind-up at 0.34, hit at 0.48, held until 0.48 + hold, then back to ready. The hold ends at
  // 0.68 at the latest, which keeps the keys in order before the last one at 1. Since after
  // defaults to hit, the pose stands still meanwhile.
  const played = (wind: Pose, hit: Pose, after: Pose = hit, wait = 0.34): Movement =>
    act(length, [
      [0, ready],
      [wait, wind, soft],
      [wait + 0.14, hit, quick],
      [wait + 0.14 + hold, after, soft],
      [1, ready, soft],
    ]);
  if (move === "swing") {
    // High tilts the whole path. At 1 the arm starts at 62 and ends at -44, a blow from above; at
    // -1 it starts at -34 and ends at 8, so that it rises.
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
    // The elbow goes from 96 to 2 while the arm comes from behind to the front, which makes a
    // straight push. A free left arm points ahead first and is pulled back on the hit.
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
    // Made by hand and not by act, because the turn of the hips runs on its own timing across the
    // blends of the body.
    return {
      length,
      pose(at) {
        const wind = Math.min(1, at / 0.16);
        // Winds back by 30 degrees until 0.16, then covers 360 * turns + 30 until 0.82. One turn
        // so ends at 360, the same heading as ready; turns must be whole, or the body would jump
        // at the end.
        const turn =
          at < 0.16 ? -30 * soft(wind) : -30 + (360 * turns + 30) * soft(Math.min(1, (at - 0.16) / 0.66));
        // Three phases: into the spinning pose, staying in it, and back to ready from 0.82 on. The
        // bounds have to match those of the turn above.
        const pose =
          at < 0.16
            ? { from: ready, to: body, t: soft(wind) }
            : at > 0.82
              ? { from: body, to: ready, t: soft((at - 0.82) / 0.18) }
              : { from: body, to: body, t: 0 };
        // Adds the turn to the heading that the pose already has, keeps its lean, and sets the
        // third angle to 0.
        const spun = (of: Pose): Pose => ({
          ...of,
          hips: [of.hips?.[0] ?? 0, (of.hips?.[1] ?? 0) + turn, 0],
        });
        // Two equal turns on both sides, so that the way round is never cut short.
        return { from: spun(pose.from), to: spun(pose.to), t: pose.t };
      },
    };
  }
  if (move === "tumble") {
    const curled: Pose = {
      spine: [22, 0, 0],
      chest: [26, 0, 0],
      head: [42, 0, 0],
      armR: { ahead: 84, up: -52, elbow: 66, aim: [-60, 0] },
      armL: { ahead: 84, up: -52, elbow: 66 },
      legL: { ahead: 112, knee: 128, toes: 10, out: 6 },
      legR: { ahead: 112, knee: 128, toes: 10, out: 6 },
    };
    // One roll for each length. The end at 360 degrees equals the start at 0, so the loop closes
    // without a jerk. The guard pose plays no part here.
    return { length, loop: true, pose: (at) => ({ ...curled, hips: [360 * at, 0, 0] }) };
  }
  if (move === "leap") {
    const up: Arm = { ahead: 56, up: 66, elbow: 44, aim: [0, 118] };
    const down: Arm = { ahead: 84, up: -34, elbow: 4, aim: [0, -30] };
    // Needs more keys than played offers: squat, top of the jump, landing, a slight sinking in,
    // return. The landing is held until 0.78 at the latest.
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
    // Both arms are set outright, so one-handed and two-handed fighters move alike.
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

/**
 * The clips of a spell are meant to follow one another: cast1 ends in gather, cast2 hovers round
 * it and cast3 starts from it; the big ones meet in heaven in the same way. Change these shared
 * poses in place, so that the joints stay closed. Expects a temper that is already completed.
 */
export function casts(temper: Full): Record<string, Movement> {
  const ready = guard(temper);
  // Both arms get the same angles, but only the right one gets an aim, 50 above its own height: an
  // up of -30 gives an aim of 20.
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
  // Endless floating round a base pose. While wave stays between -1 and 1, the height stays
  // between 0.2 and 1 of lift, so for 0.05 it runs from 0.01 to 0.05 and does not sink below the
  // ground.
  const hover = (base: Pose, lift: number): Movement => ({
    length: 1.2,
    loop: true,
    // Of the base's chest and head only the first angle is kept; turns and tilts given there are
    // lost.
    pose: (at) => ({
      ...base,
      chest: [(base.chest?.[0] ?? 0) + wave(at) * 3, 0, 0],
      head: [(base.head?.[0] ?? 0) + wave(at, 1, -0.1) * 3, wave(at) * 3, 0],
      shift: [0, lift * (0.6 + 0.4 * wave(at)), 0],
      ears: [wave(at, 2) * 4, 0, 0],
      tail: [wave(at, 2) * 6, 0, 0],
    }),
  });
  // The lift of 0.03 at the end of bigCast1 is the height of bigCast2 where its wave is 0: 0.05 *
  // 0.6.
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
