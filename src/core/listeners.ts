// Whoever wants to hear of one kind of change.
import type { Undo } from "./scope";

export class Listeners<Args extends unknown[] = []> {
  private readonly fns = new Set<(...args: Args) => void>();

  add(fn: (...args: Args) => void): Undo {
    this.fns.add(fn);
    return () => {
      this.fns.delete(fn);
    };
  }

  call(...args: Args): void {
    for (const fn of this.fns) fn(...args);
  }
}
