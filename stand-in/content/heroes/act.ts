// Acting in general: poses at key moments, and the ways from one to the next.
import type { Movement } from "./motion";
import type { Pose } from "./pose";

type Ease = (t: number) => number;
export const soft: Ease = (t) => t * t * (3 - 2 * t);
export const quick: Ease = (t) => 1 - (1 - t) ** 3;
export const slow: Ease = (t) => t * t;

export type Key = readonly [at: number, pose: Pose, ease?: Ease];

/** Poses at parts of the way (0 to 1); the ease leads to its key. */
export const act = (length: number, keys: readonly Key[], loop = false): Movement => ({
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

export const wave = (at: number, turns = 1, from = 0): number => Math.sin((at * turns + from) * Math.PI * 2);

/** Changes every pose of a movement. */
export const each = ({ length, loop, pose }: Movement, change: (pose: Pose) => Pose): Movement => ({
  length,
  loop,
  pose(at) {
    const now = pose(at);
    return "from" in now ? { from: change(now.from), to: change(now.to), t: now.t } : change(now);
  },
});
