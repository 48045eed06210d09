// The statuses that the other players have put on monsters, as each of them has told them last.
import type { DotDetails, ListedMonsterStatus } from "../../../combat/relay/status-sync";

export interface HeardStatus {
  /** Who keeps it, and the monster that has it. */
  readonly actor: number;
  readonly nr: number;
  readonly name: string;
  readonly lv: number;
  readonly until: number;
  /** Only for one that deals damage. */
  readonly details?: DotDetails | undefined;
}

const none: readonly HeardStatus[] = [];

export class HeardStatuses {
  /** Grows with every list that is heard, and when a status runs out. */
  changes = 0;
  /** By the monster's number. */
  byMonster: ReadonlyMap<number, readonly HeardStatus[]> = new Map();
  private statuses: readonly HeardStatus[] = [];
  private nextEnd = Number.POSITIVE_INFINITY;

  on(nr: number): readonly HeardStatus[] {
    return this.byMonster.get(nr) ?? none;
  }

  /** Replaces what the player has listed before. An end that is only heard a little differently stays as it was. */
  hear(actor: number, listed: readonly ListedMonsterStatus[], now: number): void {
    const heard = listed.map(({ nr, name, lv, left, details }): HeardStatus => {
      const old = this.on(nr).find((status) => status.actor === actor && status.name === name);
      const until = now + left;
      return old?.lv === lv && Math.abs(old.until - until) < 1
        ? old
        : { actor, nr, name, lv, until, details };
    });
    this.keep([...this.statuses.filter((status) => status.actor !== actor), ...heard]);
  }

  /** Takes the statuses off the lists that pass the test, and gives them. */
  take(test: (status: HeardStatus) => boolean): HeardStatus[] {
    const taken = this.statuses.filter(test);
    if (taken.length > 0) this.keep(this.statuses.filter((status) => !test(status)));
    return taken;
  }

  update(now: number): void {
    if (now >= this.nextEnd) this.take(({ until }) => until <= now);
  }

  private keep(statuses: readonly HeardStatus[]): void {
    const byMonster = new Map<number, HeardStatus[]>();
    for (const status of statuses) byMonster.set(status.nr, [...(byMonster.get(status.nr) ?? []), status]);
    this.statuses = statuses;
    this.byMonster = byMonster;
    this.nextEnd = statuses.reduce((first, { until }) => Math.min(first, until), Number.POSITIVE_INFINITY);
    this.changes += 1;
  }
}
