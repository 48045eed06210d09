// The timelines of charged moves, and the runner that calls the steps of a move's body at their times.
import { type ComingEffect, endEffect } from "../../world/fx/end-effect";
import type { MotionRun } from "../../world/player/skill-motion";
import type { SkillTimeline } from "../../world/timelines/timelines";
import type { ChargeMoveContext } from "./context";
import type { ChargeMove } from "./types";

/** Seconds: the length of a move that only its release ends. */
export const untilReleased = 3600;
export const looped = 2;

type Clip = readonly [at: number, clip: string, fade?: number, loop?: number];
type Speed = readonly [at: number, speed: number];

export const chargeTimeline = (
  dur: number,
  clips: readonly Clip[],
  speeds?: readonly Speed[],
): SkillTimeline => ({
  dur,
  clips: clips.map(([at, clip, fade = 0, loop = 1]) => [at, clip, fade, loop, 1]),
  ...(speeds && { move: speeds.map(([at, speed]) => [at, speed, "f"]) }),
});

/** The usual charge: into the pose, which then loops. */
export const heldPose = (loopAt: number, loopFade = 0, speeds?: readonly Speed[]): SkillTimeline =>
  chargeTimeline(
    untilReleased,
    [
      [0, "cAttack1"],
      [loopAt, "cAttack2", loopFade, looped],
    ],
    speeds,
  );

/** Only returns to the resting pose. */
export const rootMove = (dur = 0.2, fade = 0.2): ChargeMove => ({
  tl: chargeTimeline(dur, [[0, "root", fade, 0]]),
});

export const moveTimeline = ({ tl }: ChargeMove, c: ChargeMoveContext): SkillTimeline =>
  (typeof tl === "function" ? tl(c) : tl) ?? chargeTimeline(0.2, []);

interface Job {
  readonly t: number;
  fn(): void;
}

/** The steps of one move. A context is one, so that a body schedules on what it acts through. */
export class MoveSchedule {
  elapsed = 0;
  done = false;
  jobs: Job[] = [];
  readonly frames: ((dt: number) => void)[] = [];
  readonly ends: (() => void)[] = [];
  /** Effects that end with the move. */
  readonly live: ComingEffect[] = [];

  time(): number {
    return this.elapsed;
  }

  at(t: number, fn: () => void): void {
    this.jobs.push({ t, fn });
  }

  /** `fn` gets the number of the time, from 1. Times that are past already are all caught up. */
  each(step: number, fn: (tick: number) => void, first = step): void {
    const plan = (tick: number): void =>
      this.at(first + (tick - 1) * step, () => {
        fn(tick);
        plan(tick + 1);
      });
    plan(1);
  }

  frame(fn: (dt: number) => void): void {
    this.frames.push(fn);
  }

  onEnd(fn: () => void): void {
    this.ends.push(fn);
  }
}

export interface MoveRun {
  readonly def: ChargeMove;
  readonly c: ChargeMoveContext;
  /** The move lasts as long as this is its body's motion. */
  readonly motion: MotionRun | null;
}

export function startMoveRun(def: ChargeMove, c: ChargeMoveContext, motion: MotionRun | null): MoveRun {
  const run = { def, c, motion };
  c.run = run;
  def.run?.(c);
  return run;
}

const mostPasses = 64;
/** Jobs are due a hair early, since the time is a sum of steps. */
export const dueSlack = 1e-6;

function takeDueJobs(c: MoveSchedule): Job[] | null {
  const now = c.elapsed + dueSlack;
  let due: Job[] | null = null;
  for (const job of c.jobs) {
    if (job.t > now) continue;
    due ??= [];
    due.push(job);
  }
  if (due) c.jobs = c.jobs.filter(({ t }) => t > now);
  return due;
}

export function stepMoveRun({ c }: { readonly c: MoveSchedule }, dt: number): void {
  if (c.done) return;
  c.elapsed += dt;
  for (let pass = 0; pass < mostPasses; pass++) {
    const due = takeDueJobs(c);
    if (!due) break;
    for (const job of due) if (!c.done) job.fn();
  }
  for (const fn of c.frames) if (!c.done) fn(dt);
}

export function endMoveRun(run: { readonly c: MoveSchedule } | null | undefined): void {
  if (!run || run.c.done) return;
  run.c.done = true;
  for (const fn of run.c.ends) fn();
  for (const effect of run.c.live) endEffect(effect);
}

/** Its motion has played to the end. The steps of that last frame must not be lost with it. */
export function finishMoveRun(run: MoveRun): void {
  stepMoveRun(run, Math.max(0, (run.motion?.end ?? 0) - run.c.elapsed));
  endMoveRun(run);
}
