// For tests: a clock that moves only when a test says so.
import type { Clock, TimerId } from "./clock";

interface Timer {
  readonly id: number;
  readonly fn: () => void;
  due: number;
  /** 0 for one that runs once. */
  readonly every: number;
}

/** Lets everything go on that waits for a settled promise. */
const settle = (): Promise<void> => new Promise((done) => setImmediate(done));

export class ScriptedClock implements Clock {
  private time = 1000;
  private lastId = 0;
  private timers: Timer[] = [];

  now(): number {
    return this.time;
  }

  private start(fn: () => void, ms: number, every: number): TimerId {
    this.lastId++;
    this.timers.push({ id: this.lastId, fn, due: this.time + ms, every });
    return this.lastId as unknown as TimerId;
  }

  setTimeout(fn: () => void, ms: number): TimerId {
    return this.start(fn, ms, 0);
  }

  setInterval(fn: () => void, ms: number): TimerId {
    return this.start(fn, ms, ms);
  }

  clearTimeout(id: TimerId | null | undefined): void {
    this.timers = this.timers.filter((timer) => timer.id !== (id as unknown));
  }

  clearInterval(id: TimerId | null | undefined): void {
    this.clearTimeout(id);
  }

  wait(ms: number): Promise<void> {
    return new Promise((done) => this.setTimeout(done, ms));
  }

  get pending(): number {
    return this.timers.length;
  }

  /** Lets time pass while the page sleeps: what falls due runs late, when time passes again. */
  sleep(ms: number): void {
    this.time += ms;
  }

  /** Runs the next timer that is due until then; false when there is none. */
  private runNext(end: number): boolean {
    const [next] = this.timers.filter(({ due }) => due <= end).sort((a, b) => a.due - b.due || a.id - b.id);
    if (!next) return false;
    this.time = Math.max(this.time, next.due);
    if (next.every > 0) next.due = this.time + next.every;
    else this.clearTimeout(next.id as unknown as TimerId);
    next.fn();
    return true;
  }

  /** Lets time pass at once, running each timer at its moment. */
  advance(ms: number): void {
    const end = this.time + ms;
    while (this.runNext(end));
    this.time = end;
  }

  /** The same, and whoever waits for a promise goes on before the next timer runs. */
  async pass(ms: number): Promise<void> {
    const end = this.time + ms;
    do await settle();
    while (this.runNext(end));
    this.time = end;
  }
}
