// The grid of half seconds on which every status ticks, so that all clients tick it at the same moments.

const step = 0.5;
/** After a stall, only the ticks of the last seconds are made up for. */
const catchUp = 5;
/** Times on the grid come out of sums, and may lie a hair beside it. */
const hair = 1e-9;

/** The first point of the grid after a time. */
export const nextTickTime = (time: number): number => (Math.floor(time / step + hair) + 1) * step;

/** Whether a status ticks at a point of the grid. Ticks are counted back from its end, which is one. */
export function isTickPoint(point: number, until: number, every: number, phase = 0): boolean {
  if (!(every > 0) || point > until + hair) return false;
  const steps = Math.max(1, Math.round(every / step));
  const left = Math.floor((until - point) / step + 1e-6);
  return left % steps === ((phase % steps) + steps) % steps;
}

export interface TickingStatus {
  /** When it ends, and the next point of the grid to look at. */
  readonly until: number;
  call?: number | null;
}

/** Runs the action at each tick that is due. The time is now, or the status's end when that has passed. */
export function stepStatusTicks(
  status: TickingStatus,
  time: number,
  every: number,
  phase: number,
  action: (point: number) => void,
): void {
  let point = status.call ?? nextTickTime(time);
  if (point < time - catchUp) point = nextTickTime(time - catchUp);
  if (point > time + 1) point = nextTickTime(time);
  status.call = point;
  while (point <= time + hair) {
    status.call = point + step;
    if (point > status.until + hair) return;
    if (isTickPoint(point, status.until, every, phase)) action(point);
    point = status.call;
  }
}
