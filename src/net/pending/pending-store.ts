// A request that costs money, written down in the tab before it is sent and kept until it is answered.
import { wallTime } from "../../core/clock";
import { shapedLike } from "../../core/read";
import { tabStore } from "../../core/storage";
import { jsonOf } from "../replies";

/** The server remembers request ids for longer than this, so that a repeat is never carried out anew. */
const pendingReplaySeconds = 540;

export const isTooOldToReplay = ({ at }: { at: number }): boolean =>
  wallTime() / 1000 - at > pendingReplaySeconds;

export class PendingStore<T extends { rid: string } & Record<string, number | string>> {
  /** Counts in place of a storage that is full or forbidden, until a write works again. */
  private unwritten: T | null = null;

  /** `shape` is a record with every field, and an empty request id. */
  constructor(
    private readonly key: string,
    private readonly shape: T,
  ) {}

  read(): T | null {
    const record = this.unwritten ?? shapedLike(this.shape, jsonOf(tabStore.get(this.key)));
    return record.rid ? record : null;
  }

  write(record: T): void {
    tabStore.remove(this.key);
    this.unwritten = tabStore.set(this.key, JSON.stringify(record)) ? null : record;
  }

  /** A newer request stays. */
  clear(rid: string): void {
    if (this.read()?.rid !== rid) return;
    this.unwritten = null;
    tabStore.remove(this.key);
  }
}
