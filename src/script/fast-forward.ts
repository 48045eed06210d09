// Hurries through a script that the player skips: in quick steps, for a few milliseconds of each frame.
import { realClock } from "../core/clock";
import type { StoryLine } from "../ui/story/story-box";
import type { ScriptHost } from "./host/host";

const frameBudgetMs = 8;
/** A clock may stand still within a frame, so the steps are counted too. */
const mostStepsAFrame = 200;
/** Simulated seconds: one step, how long a skip waits for a change, and its longest run. */
const stepSeconds = 0.05;
const idleSeconds = 15;
const mostSeconds = 600;

export class FastForward {
  /** Simulated seconds since it began. */
  now = 0;
  private movedAt = 0;
  private signature = "";

  constructor(
    readonly script: ScriptHost,
    /** The line that the story box would show. */
    public story: StoryLine | null,
  ) {}

  /**
   * One frame of it. `step` lets so many seconds pass, or gives false when no more can pass in this frame. A change of
   * state, of line or of what `view` gives is movement. False when nothing has moved for long: the script waits for
   * something that only the player can give.
   */
  frame(step: (seconds: number) => boolean, view?: () => number | undefined): boolean {
    const { script } = this;
    const until = realClock.now() + frameBudgetMs;
    for (let steps = 0; steps < mostStepsAFrame && (steps === 0 || realClock.now() < until); steps += 1) {
      if (!step(stepSeconds)) return true;
      this.now += stepSeconds;
      const signature = `${script.state}|${this.story?.[2] ?? ""}|${view?.() ?? ""}`;
      if (script.hasCoroutines || signature !== this.signature) this.movedAt = this.now;
      this.signature = signature;
      if (this.now - this.movedAt >= idleSeconds || this.now >= mostSeconds) return false;
    }
    return true;
  }
}
