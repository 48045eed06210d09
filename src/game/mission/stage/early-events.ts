// What the party does with the monsters of a stage that this client is still loading. It is kept, and handed to the
// stage's director when that stands, so that a slow client meets the same monsters with the same hit points.
import type { EventKind, Payload } from "../../../combat/relay/types";
import { numberAt, optionalNumberAt } from "../../../combat/relay/values";
import type { Scope } from "../../../core/scope";
import { events, keys, relays } from "../../../net/codes";
import type { Line } from "../party/line";

interface Kept {
  readonly code: number;
  readonly actor: number;
  readonly frame: Payload;
}

/** More hits than that on a loading client are dropped; the spawns never are. */
const mostKept = 20_000;

const anyOf = (code: number): EventKind<Kept> => ({
  code,
  read: (payload, frame) => ({
    code,
    actor: optionalNumberAt(frame, keys.frame.actor) ?? numberAt(payload, keys.frame.actor),
    frame,
  }),
});

export class EarlyEvents {
  private kept: Kept[] | null = null;

  constructor(
    private readonly line: Pick<Line, "on" | "replay">,
    life: Scope,
  ) {
    const hear = (code: number, fn: (event: Kept) => void): void => line.on(anyOf(code), fn, life);
    hear(events.monster, (event) => this.kept?.push(event));
    hear(relays.hitMonster, (event) => {
      if (event.actor > 0) this.keep(event);
    });
    hear(relays.monsterStates, (event) => this.keep(event));
    hear(events.monsterGone, ({ actor }) => this.forget(actor));
    hear(events.gone, ({ actor }) => this.forget(actor));
  }

  /** A new, empty list: the party is on its way to another stage. */
  open(): void {
    this.kept = [];
  }

  /** Keeps what comes from now on, unless that is done already. */
  listen(): void {
    this.kept ??= [];
  }

  /** The present director has heard it all by itself. */
  drop(): void {
    this.kept = null;
  }

  handOver(): void {
    const kept = this.kept ?? [];
    this.kept = null;
    for (const { code, frame } of kept) this.line.replay(code, frame);
  }

  private keep(event: Kept): void {
    if (this.kept && this.kept.length < mostKept) this.kept.push(event);
  }

  private forget(actor: number): void {
    this.kept &&= this.kept.filter((event) => event.actor !== actor);
  }
}
