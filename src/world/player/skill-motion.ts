// Plays a skill timeline on a body: its clips at their times, and the way the body itself goes.
import type { ClipAction, PlayOptions } from "../body/clips";
import type { Flat } from "../space";
import type { MoveRow, SkillTimeline } from "../timelines/timelines";
import type { Steer } from "./moves";
import { defaultRunSpeed, speedScale } from "./speed-limits";

/** Whatever can play a clip by name: a hero, a transform body, an illusion. */
export interface ClipPlayer {
  play(clip: string, options?: PlayOptions): Pick<ClipAction, "timeScale"> | null;
}

/** A running timeline. Owners keep it to know whether what they started is still the one playing. */
export interface MotionRun {
  readonly tl: SkillTimeline;
  /** Seconds played. */
  t: number;
  /** When it ends; an owner may push it later. */
  end: number;
  onEnd: (() => void) | undefined;
  nextClip: number;
  nextMove: number;
  /** Metres per second now, and aimed at. */
  speed: number;
  want: number;
  ease: number;
  dir: string;
  perMod: string | null;
  /** Set by a skill whose player steers the body while it runs. */
  steer?: Steer;
}

/** [side, ahead] of each direction letter. */
const moveDirections: ReadonlyMap<string, readonly [side: number, ahead: number]> = new Map([
  ["f", [0, 1]],
  ["b", [0, -1]],
  ["r", [-1, 0]],
  ["l", [1, 0]],
  ["t", [0, 1]],
]);

const shortestFade = 0.05;
/** Rows are due a hair early, since the time is a sum of steps. */
const dueSlack = 1e-6;

export class MotionPlayer {
  run: MotionRun | null = null;
  /** The last run that reached its end. */
  finished: MotionRun | null = null;
  private readonly moved: Flat = { x: 0, z: 0 };

  constructor(readonly avatar: ClipPlayer) {}

  get active(): boolean {
    return this.run !== null;
  }

  start(timeline: SkillTimeline, { hold = 0, onEnd }: { hold?: number; onEnd?: () => void } = {}): void {
    this.run = {
      tl: timeline,
      t: 0,
      end: (timeline.dur ?? 0) + hold,
      onEnd,
      nextClip: 0,
      nextMove: 0,
      speed: 0,
      want: 0,
      ease: 0,
      dir: "f",
      perMod: null,
    };
    this.step(0);
  }

  /** Drops the run without a word to its owner. */
  stop(): void {
    this.run = null;
    this.finished = null;
  }

  /** The way the body goes in this step; null when nothing runs any more. The answer is reused by the next step. */
  step(dt: number, yaw = 0, speedMul = 1, runSpeed = defaultRunSpeed): Readonly<Flat> | null {
    const run = this.run;
    if (!run) return null;
    run.t += dt;
    this.playDueClips(run);
    this.takeDueMoves(run, runSpeed);
    if (run.ease > 0) run.speed += (run.want - run.speed) * Math.min(1, run.ease * dt);
    if (run.t >= run.end) {
      this.run = null;
      this.finished = run;
      run.onEnd?.();
      return null;
    }
    const direction = moveDirections.get(run.dir);
    if (!direction || run.speed === 0 || speedMul === 0) {
      this.moved.x = this.moved.z = 0;
      return this.moved;
    }
    const factor = speedScale(speedMul);
    const speed = run.perMod ? Math.floor(run.speed / factor) : run.speed;
    const distance = speed * factor * dt;
    const [side, ahead] = direction;
    const sin = Math.sin(yaw);
    const cos = Math.cos(yaw);
    this.moved.x = (ahead * sin + side * cos) * distance;
    this.moved.z = (ahead * cos - side * sin) * distance;
    return this.moved;
  }

  private playDueClips(run: MotionRun): void {
    const rows = run.tl.clips ?? [];
    for (let row = rows[run.nextClip]; row && row[0] <= run.t + dueSlack; row = rows[run.nextClip]) {
      run.nextClip += 1;
      const [, clip, fade = 0, loop, timeScale] = row;
      const action = this.avatar.play(clip, { loop: loop === 2, fade: Math.max(shortestFade, fade) });
      if (action) action.timeScale = timeScale || 1;
    }
  }

  private takeDueMoves(run: MotionRun, runSpeed: number): void {
    const rows = run.tl.move ?? [];
    for (let row = rows[run.nextMove]; row && row[0] <= run.t + dueSlack; row = rows[run.nextMove]) {
      run.nextMove += 1;
      run.want = speedOf(row, runSpeed);
      run.dir = row[2] ?? "";
      run.ease = row[3] ?? 0;
      run.perMod = row[4] ?? null;
      if (run.ease === 0) run.speed = run.want;
    }
  }
}

/** A row's speed in m/s; "run+1" is the body's own run speed and one more. */
function speedOf([, speed]: MoveRow, runSpeed: number): number {
  return typeof speed === "number" ? speed : runSpeed + (Number(speed.slice(3)) || 0);
}
