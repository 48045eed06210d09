// What holds a monster still, and until when.

/** One thing that holds a monster, as a status or a shell of snow does. */
export interface Hold {
  lv: number;
  /** Seconds on the mission's clock. */
  until: number;
  /** No action. */
  lock?: boolean;
  /** No movement. */
  root?: boolean;
  /** The factor of its speed, 0.1 to 1. */
  slow?: number | null;
  /** No knock-back at all, or none along the ground. */
  force?: "all" | "flat" | null;
  sleep?: boolean;
}

/** The part of a monster's effects that holds it. */
export interface MonsterHolds {
  /** By status, by shell, or by a made-up key. */
  held?: Map<string, Hold>;
  /** The shell that the monster is stuck in. */
  shell?: { kind: string } | null;
  awakeUntil?: number;
  lockUntil?: number;
  rootUntil?: number;
  slowUntil?: number;
  slow?: number;
  zeroForceUntil?: number;
  flatForceUntil?: number;
  sleepUntil?: number;
  /** When the next hold ends and all this must be worked out again. */
  reholdAt?: number;
}

const isShell = (key: string): boolean => key === "snowMan" || key === "snowBall";

/** Drops the holds that are over and those that the test names, and works out what the others do. */
export function recomputeHolds(
  monster: MonsterHolds,
  now: number,
  drop?: (key: string, hold: Hold) => boolean,
): void {
  monster.held ??= new Map();
  const isAwake = (monster.awakeUntil ?? 0) > now;
  const holds = { lock: 0, root: 0, slow: 0, allForce: 0, flatForce: 0, sleep: 0 };
  let slow = 1;
  let next = Number.POSITIVE_INFINITY;
  for (const [key, hold] of monster.held) {
    const { until } = hold;
    if (
      until <= now ||
      drop?.(key, hold) ||
      (isShell(key) && monster.shell?.kind !== key) ||
      (hold.sleep && isAwake)
    ) {
      monster.held.delete(key);
      continue;
    }
    if (hold.lock) holds.lock = Math.max(holds.lock, until);
    if (hold.root) holds.root = Math.max(holds.root, until);
    if (hold.slow) {
      holds.slow = Math.max(holds.slow, until);
      slow = Math.min(slow, hold.slow);
    }
    if (hold.force === "all") holds.allForce = Math.max(holds.allForce, until);
    if (hold.force === "flat") holds.flatForce = Math.max(holds.flatForce, until);
    if (hold.sleep) holds.sleep = Math.max(holds.sleep, until);
    next = Math.min(next, until);
  }
  monster.lockUntil = holds.lock;
  monster.rootUntil = holds.root;
  monster.slowUntil = holds.slow;
  monster.slow = slow;
  monster.zeroForceUntil = holds.allForce;
  monster.flatForceUntil = holds.flatForce;
  monster.sleepUntil = holds.sleep;
  monster.reholdAt = next;
}
