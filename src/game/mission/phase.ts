// How far a run has come: set up, held for a lost line, finished, left.
import { wallTime } from "../../core/clock";
import type { Scope } from "../../core/scope";
import type { PhaseView } from "./views";

export class Phase implements PhaseView {
  setUpDone = false;
  finished = false;
  private early: (() => void)[] = [];
  /** The time of day at which the hold began; the page's own clock stands still meanwhile. */
  private heldAt: number | null = null;

  constructor(
    private readonly life: Scope,
    public resuming: boolean,
  ) {}

  get hasLeft(): boolean {
    return this.life.disposed;
  }

  get ended(): boolean {
    return this.finished || this.hasLeft;
  }

  get held(): boolean {
    return this.heldAt !== null;
  }

  /** Runs now, or once the run has been set up and handed over. */
  whenSetUp(fn: () => void): void {
    if (this.setUpDone) fn();
    else this.early.push(fn);
  }

  /** Runs what had to wait for the set-up. */
  runEarly(): void {
    for (const fn of this.early.splice(0)) fn();
  }

  hold(): void {
    this.heldAt ??= wallTime();
  }

  /** Gives the seconds for which the run was held. */
  release(): number {
    const held = this.heldAt === null ? 0 : (wallTime() - this.heldAt) / 1000;
    this.heldAt = null;
    return held;
  }
}
