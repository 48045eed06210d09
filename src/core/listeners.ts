// Who wants to hear that a list changed which the server keeps and the page mirrors.
import type { Undo } from "./scope";

export class Listeners {
  private readonly fns = new Set<() => void>();

  add(fn: () => void): Undo {
    this.fns.add(fn);
    return () => {
      this.fns.delete(fn);
    };
  }

  call(): void {
    for (const fn of this.fns) fn();
  }
}
