// What a moving thing leaves behind: records of a few numbers each, which are added at one end and age out at the other.

/** Every record begins with the time at which it was made. */
export const TIME = 0;

export class Wake {
  /** The records, the oldest first. */
  data: Float64Array;
  /** The place of the oldest record, and the place behind the newest. */
  start = 0;
  end = 0;

  constructor(private readonly perRecord: number) {
    this.data = new Float64Array(32 * perRecord);
  }

  get count(): number {
    return (this.end - this.start) / this.perRecord;
  }

  /** Drops the records that were made before a time. */
  forget(before: number): void {
    while (this.start < this.end && this.data[this.start + TIME] < before) this.start += this.perRecord;
  }

  /** Adds a record, and gives its place. */
  add(time: number): number {
    if (this.end === this.data.length) this.makeRoom();
    const at = this.end;
    this.end += this.perRecord;
    this.data[at + TIME] = time;
    return at;
  }

  private makeRoom(): void {
    const { data, start, end } = this;
    if (2 * start < end) this.data = new Float64Array(2 * end);
    this.data.set(data.subarray(start, end));
    this.start = 0;
    this.end = end - start;
  }
}
