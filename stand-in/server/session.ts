// One live socket: who is logged in on it, which character is in play, and what it is told.
import type { WireFields } from "../../src/net/wire";
import type { Account } from "./accounts/records";
import { eventFrame } from "./frames";
import type { Frame, Player } from "./game/places";

/** A socket without a heartbeat for so long is dead: even a hidden page sends one a minute. */
export const deadAfter = 90_000;

export interface Socket {
  send(frame: Uint8Array): void;
  close(): void;
  /** Ends it without waiting for the other side. */
  terminate(): void;
}

export class Session {
  account: Account | null = null;
  player: Player | null = null;
  /** The three character slots are read one after another, without saying which. */
  nextSlot = 1;
  /** The hash of the resume ticket, and whether older ones are still good. */
  resumeHash = "";
  oldTicketsHold = false;
  /** This log-in called a deletion off; told once. */
  calledOff = false;
  /** Money as last told. */
  told = { gil: 0, jil: 0, rp: 0 };
  readonly openedAt: number;
  lastBeat: number;
  /** When its player last did something by hand. */
  activeAt: number;
  /** The frames that have come while an answer waits for a hash; null while none does. */
  queue: Uint8Array<ArrayBuffer>[] | null = null;
  /** When this player last did things that are allowed only so often, by kind. */
  readonly done = new Map<string, number[]>();
  private readonly later: (() => void)[] = [];

  constructor(
    readonly socket: Socket,
    readonly address: string,
    now: number,
    private readonly log: (line: string) => void,
  ) {
    this.openedAt = now;
    this.lastBeat = now;
    this.activeAt = now;
  }

  readonly hear = (frame: Frame): void => this.socket.send(frame);

  /** The news comes after the deed, which holds even when a frame can't carry the words for it. */
  push(code: number, payload: WireFields): void {
    try {
      this.hear(eventFrame(code, payload));
    } catch (error) {
      this.log(`Event ${code} failed: ${error instanceof Error ? error.stack : error}`);
    }
  }

  /** For the few things that the client must hear after the answer to its request. */
  afterReply(fn: () => void): void {
    this.later.push(fn);
  }

  runLater(): void {
    for (const fn of this.later.splice(0)) fn();
  }

  /** True when the player may do this now: at most `count` times within `ms`. */
  mayDo(kind: string, count: number, ms: number, now: number): boolean {
    const times = (this.done.get(kind) ?? []).filter((time) => now - time < ms);
    this.done.set(kind, times);
    if (times.length >= count) return false;
    times.push(now);
    return true;
  }
}
