// The page often knows an outcome before the player has been shown it: a wheel still turns, a bar still fills.
// Whatever would give it away is told at the end of the show.
import type { Undo } from "../../core/scope";

const shows = new Set<object>();
let waiting: (() => void)[] = [];

/** The result ends the show. It must be called in any case, also when the show's window closes. */
export function beginSuspense(): Undo {
  const show = {};
  shows.add(show);
  return () => {
    if (!shows.delete(show) || shows.size > 0) return;
    const due = waiting;
    waiting = [];
    for (const tell of due) tell();
  };
}

/** Only what is shown may wait here: what the page knows is always true at once. */
export function afterSuspense(tell: () => void): void {
  if (shows.size > 0) waiting.push(tell);
  else tell();
}
