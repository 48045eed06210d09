// The life of a mission's run, of a stage or of anything shorter: a scope with timers and jobs for every frame.
// Unlike a plain scope it forgets what has run out, so an hour of fighting leaves it no larger.
import { type Clock, realClock } from "../../core/clock";
import { Scope, type Undo } from "../../core/scope";

/** Gets the frame's time step in seconds. Giving false ends the job. */
export type FrameJob = (dt: number) => unknown;

export interface LifetimeOptions {
  readonly clock?: Clock;
  /** Hears of a job or timer that threw; the others go on. */
  readonly onError?: (error: unknown) => void;
}

interface Job {
  readonly run: FrameJob;
  readonly number: number;
}

const logError = (error: unknown): void => console.error("[frame]", error);

export class Lifetime extends Scope {
  private readonly clock: Clock;
  private readonly onError: (error: unknown) => void;
  /** One list for a lifetime and all its children, so that jobs run in the order in which they began. */
  private jobs = new Map<Job, Undo>();
  private begun = { count: 0 };
  private lastDue = 0;
  private dt = 0;

  constructor({ clock = realClock, onError = logError }: LifetimeOptions = {}) {
    super();
    this.clock = clock;
    this.onError = onError;
  }

  /** Like `add`, for what may end sooner: the result undoes it now, once, and takes it off the list. */
  own(undo: Undo): Undo {
    let done = false;
    const end = (): void => {
      if (done) return;
      done = true;
      this.forget(end);
      undo();
    };
    return this.add(end);
  }

  /** Runs once after that many seconds, also while the world is held. The result calls it off. */
  later(seconds: number, fn: () => void): Undo {
    const timer = this.clock.setTimeout(() => {
      end();
      try {
        fn();
      } catch (error) {
        this.onError(error);
      }
    }, seconds * 1000);
    const end = this.own(() => this.clock.clearTimeout(timer));
    return end;
  }

  /** Runs at every `step` until the job gives false or the result is called. */
  every(run: FrameJob): Undo {
    const job = { run, number: ++this.begun.count };
    const end = this.own(() => this.jobs.delete(job));
    if (!this.disposed) this.jobs.set(job, end);
    return end;
  }

  /** A shorter life that ends with this one at the latest. */
  child(): Lifetime {
    const child = new Lifetime({ clock: this.clock, onError: this.onError });
    child.jobs = this.jobs;
    child.begun = this.begun;
    child.add(this.own(() => child.dispose()));
    return child;
  }

  /** Runs the jobs of the whole family. Whoever made the first lifetime calls it once a frame. */
  step(dt: number): void {
    this.dt = dt;
    this.lastDue = this.begun.count;
    this.jobs.forEach(this.runJob);
  }

  private readonly runJob = (end: Undo, job: Job): void => {
    // A job that another one has just begun waits for the next frame.
    if (job.number > this.lastDue) return;
    try {
      if (job.run(this.dt) === false) end();
    } catch (error) {
      this.onError(error);
    }
  };
}
