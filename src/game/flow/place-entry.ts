// One place at a time: whoever enters a town, a mission or the lobby ends what was there before, also when that is
// only half built. Each entry owns the scope of everything that it builds.
import { Listeners } from "../../core/listeners";
import { Scope } from "../../core/scope";

/** Called as a mission is entered: what may stay open between two towns must not lie over a fight. */
export const missionBegins = new Listeners();

/** Ends an entry that something newer has overtaken. Nobody needs to hear of it. */
export class Overtaken extends Error {
  constructor() {
    super("overtaken");
  }
}

export class Entry {
  readonly scope = new Scope();

  get stale(): boolean {
    return this.scope.disposed;
  }

  /** The result of a wait; throws when the entry was overtaken meanwhile, whether or not the wait succeeded. */
  async after<T>(wait: Promise<T>): Promise<T> {
    try {
      return await wait;
    } finally {
      this.check();
    }
  }

  private check(): void {
    if (this.stale) throw new Overtaken();
  }
}

let current: Entry | null = null;

/** The place that is shown or being built. */
export const currentEntry = (): Entry | null => current;

/** Ends what is there, and starts something new. */
export function enterPlace(): Entry {
  leavePlace();
  current = new Entry();
  return current;
}

export function leavePlace(): void {
  const ended = current;
  current = null;
  ended?.scope.dispose();
}
