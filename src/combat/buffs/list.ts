// The statuses that lie on the player, in the order of their coming. One ends at the first look after its time.
import { pageSeconds } from "../../core/clock";
import type { StatusRecord } from "../rules/status-record";
import type { BuffRecord } from "./types";

type KeysOf<Value> = {
  [Key in keyof StatusRecord]-?: NonNullable<StatusRecord[Key]> extends Value ? Key : never;
}[keyof StatusRecord];
export type NumberKey = KeysOf<number>;
export type StatusTest = (status: BuffRecord) => unknown;

export const levelOf = ({ lv }: { readonly lv?: number }): number => lv ?? 1;

/** Two looks may fall on the same tick of the clock, and the second must find the status gone. */
const instant = 1e-6;

export interface StatusListOptions {
  /** The status has left the list already. */
  onExpired(status: BuffRecord): void;
  onChange(): void;
}

// What is asked for every frame counts by hand, so that it makes no garbage.
export class StatusList {
  changes = 0;
  private records: BuffRecord[] = [];

  constructor(private readonly options: StatusListOptions) {}

  /** A change makes a new list, so whoever walks this one may add and remove statuses meanwhile. */
  live(): readonly BuffRecord[] {
    const { records } = this;
    if (records.length === 0) return records;
    const now = pageSeconds();
    for (let i = 0; i < records.length; i += 1) if (records[i].until < now) return this.expire(now);
    return records;
  }

  private expire(now: number): readonly BuffRecord[] {
    const expired = this.records.filter(({ until }) => until < now);
    this.records = this.records.filter(({ until }) => until >= now);
    for (const status of expired.reverse()) this.options.onExpired(status);
    this.changed();
    return this.records;
  }

  find(name: string): BuffRecord | null {
    const live = this.live();
    for (let i = 0; i < live.length; i += 1) if (live[i].name === name) return live[i];
    return null;
  }

  /** The first status for which the field is set. */
  having(key: keyof StatusRecord): BuffRecord | null {
    const live = this.live();
    for (let i = 0; i < live.length; i += 1) if (live[i][key]) return live[i];
    return null;
  }

  any(key: keyof StatusRecord): boolean {
    return this.having(key) !== null;
  }

  sum(key: NumberKey): number {
    const live = this.live();
    let total = 0;
    for (let i = 0; i < live.length; i += 1) total += live[i][key] ?? 0;
    return total;
  }

  /** At least 0. */
  largest(key: NumberKey): number {
    const live = this.live();
    let most = 0;
    for (let i = 0; i < live.length; i += 1) most = Math.max(most, live[i][key] ?? 0);
    return most;
  }

  /** Says nothing of the change: the caller does, once he has made all of his. */
  append(status: BuffRecord): void {
    this.records = [...this.records, status];
  }

  /** Takes statuses off without what their end would bring. True when there was one. */
  remove(test: StatusTest): boolean {
    const kept = this.records.filter((status) => !test(status));
    const found = kept.length < this.records.length;
    this.records = kept;
    return found;
  }

  /** The same, and tells of it. */
  drop(test: StatusTest): void {
    if (this.remove(test)) this.changed();
  }

  unbuff(name: string): void {
    this.drop((status) => status.name === name);
  }

  /** Has a status run out now, with all that its end brings. */
  end(status: BuffRecord): void {
    status.until = Math.min(status.until, pageSeconds() - instant);
  }

  /** The same for all for which the field is set. True when there was one. */
  endAll(key: keyof StatusRecord): boolean {
    if (!this.any(key)) return false;
    for (const status of this.records) if (status[key]) this.end(status);
    return true;
  }

  changed(): void {
    this.changes += 1;
    this.options.onChange();
  }
}
