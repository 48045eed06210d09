// Numbers and texts as bytes, written one after the other and read back.

const largestCount = 32767;
// Below these lengths a loop beats the platform's text coders.
const shortText = 40;
const encoder = new TextEncoder();
const decoder = new TextDecoder("utf-8", { ignoreBOM: true });

/** The length of a text on the wire: a Thai letter takes three bytes. */
export const textBytes = (text: string): number => encoder.encode(text).length;

export const refuse = (what: string, value: unknown): never => {
  throw new RangeError(`The wire format can't carry ${what}: ${value}`);
};

/** An integer list of a fixed length: the first values, the rest filled up. */
export function intList(values: readonly number[], length: number, filler = 0): Int32Array {
  const list = new Int32Array(length).fill(filler);
  values.slice(0, length).forEach((value, i) => {
    list[i] = value;
    if (list[i] !== value) refuse("this number in a list of integers", value);
  });
  return list;
}

export class FrameWriter {
  private buffer = new Uint8Array(256);
  private view = new DataView(this.buffer.buffer);
  private length = 0;

  /** Starts over in the same buffer. */
  reset(): this {
    this.length = 0;
    return this;
  }

  private room(count: number): void {
    const needed = this.length + count;
    if (needed <= this.buffer.length) return;
    const grown = new Uint8Array(Math.max(this.buffer.length * 2, needed));
    grown.set(this.buffer.subarray(0, this.length));
    this.buffer = grown;
    this.view = new DataView(grown.buffer);
  }

  u8(value: number): void {
    if (this.length === this.buffer.length) this.room(1);
    this.buffer[this.length++] = value;
  }

  i16(value: number): void {
    if (!(value >= -0x8000 && value <= 0x7fff)) refuse("a 16-bit integer of this size", value);
    this.room(2);
    this.view.setInt16(this.length, value);
    this.length += 2;
  }

  i32(value: number): void {
    if (!(value >= -0x80000000 && value <= 0x7fffffff)) refuse("a 32-bit integer of this size", value);
    this.room(4);
    this.view.setInt32(this.length, value);
    this.length += 4;
  }

  i64(value: bigint): void {
    if (BigInt.asIntN(64, value) !== value) refuse("a 64-bit integer of this size", value);
    this.room(8);
    this.view.setBigInt64(this.length, value);
    this.length += 8;
  }

  f32(value: number): void {
    this.room(4);
    this.view.setFloat32(this.length, value);
    this.length += 4;
  }

  f64(value: number): void {
    this.room(8);
    this.view.setFloat64(this.length, value);
    this.length += 8;
  }

  bytes(value: Uint8Array): void {
    this.room(value.length);
    this.buffer.set(value, this.length);
    this.length += value.length;
  }

  /** The number of items that follow. */
  count(value: number): void {
    if (value > largestCount) refuse("a list of this length", value);
    this.i16(value);
  }

  str(text: string): void {
    if (text.length > largestCount) refuse("a text of this length", text.length);
    this.room(2 + text.length * 3);
    const start = this.length + 2;
    const end = this.putText(text, start);
    if (end - start > largestCount) refuse("a text of this many bytes", end - start);
    this.view.setInt16(this.length, end - start);
    this.length = end;
  }

  /** Writes the text from a position on, in UTF-8, and gives the position after it. */
  private putText(text: string, start: number): number {
    const buffer = this.buffer;
    let at = start;
    if (text.length <= shortText) {
      let i = 0;
      for (; i < text.length; i++) {
        const unit = text.charCodeAt(i);
        if (unit < 0x80) {
          buffer[at++] = unit;
        } else if (unit < 0x800) {
          buffer[at++] = (unit >> 6) | 0xc0;
          buffer[at++] = (unit & 0x3f) | 0x80;
        } else if (unit < 0xd800 || unit > 0xdfff) {
          buffer[at++] = (unit >> 12) | 0xe0;
          buffer[at++] = ((unit >> 6) & 0x3f) | 0x80;
          buffer[at++] = (unit & 0x3f) | 0x80;
        } else {
          break;
        }
      }
      if (i === text.length) return at;
    }
    return start + encoder.encodeInto(text, buffer.subarray(start)).written;
  }

  /** A copy of what has been written. */
  done(): Uint8Array<ArrayBuffer> {
    return this.buffer.slice(0, this.length);
  }
}

// Reals are put together here.
const real = new DataView(new ArrayBuffer(8));

export class FrameReader {
  private items = 0;

  constructor(
    private data: Uint8Array,
    /** Where the next value begins. */
    public position = 0,
  ) {}

  /** Goes on with another frame. */
  reset(data: Uint8Array, position = 0): this {
    this.data = data;
    this.position = position;
    this.items = 0;
    return this;
  }

  /** Steps over so many bytes and gives their start; fails when the frame ends before. */
  private take(count: number): number {
    const start = this.position;
    if (count < 0 || start + count > this.data.length) throw new RangeError("The frame ends inside a value");
    this.position = start + count;
    return start;
  }

  u8(): number {
    return this.data[this.take(1)] as number;
  }

  i16(): number {
    const at = this.take(2);
    return (((this.data[at] as number) << 24) >> 16) | (this.data[at + 1] as number);
  }

  i32(): number {
    const at = this.take(4);
    const data = this.data;
    return (
      ((data[at] as number) << 24) |
      ((data[at + 1] as number) << 16) |
      ((data[at + 2] as number) << 8) |
      (data[at + 3] as number)
    );
  }

  i64(): bigint {
    real.setInt32(0, this.i32());
    real.setInt32(4, this.i32());
    return real.getBigInt64(0);
  }

  f32(): number {
    real.setInt32(0, this.i32());
    return real.getFloat32(0);
  }

  f64(): number {
    real.setInt32(0, this.i32());
    real.setInt32(4, this.i32());
    return real.getFloat64(0);
  }

  bytes(count: number): Uint8Array {
    const start = this.take(count);
    return new Uint8Array(this.data.subarray(start, start + count));
  }

  ints(count: number): Int32Array {
    // Tested before the memory is taken.
    this.position = this.take(count * 4);
    const list = new Int32Array(count);
    for (let i = 0; i < count; i++) list[i] = this.i32();
    return list;
  }

  /** The number of items that follow. */
  count(): number {
    const count = this.i16();
    this.items += count;
    // An item may take no byte at all, so a few bytes could ask for more values than memory holds.
    if (count < 0 || this.items > this.data.length + largestCount)
      throw new RangeError("The frame holds no such list");
    return count;
  }

  str(): string {
    const length = this.i16();
    const start = this.take(length);
    const text = length > shortText ? null : shortTextOf(this.data, start, start + length);
    return text ?? decoder.decode(this.data.subarray(start, start + length));
  }
}

// Short texts are gathered here and then made from a list of just their length, so that nothing is left over.
const units = new Uint16Array(shortText);
const unitLists = Array.from({ length: shortText + 1 }, (_, length) => new Array<number>(length).fill(0));

/** A short text of letters of up to three bytes, else null. */
function shortTextOf(data: Uint8Array, start: number, end: number): string | null {
  let count = 0;
  for (let at = start; at < end; count++) {
    const first = data[at++] as number;
    if (first < 0x80) {
      units[count] = first;
      continue;
    }
    const three = first >= 0xe0;
    if (first < 0xc2 || first > 0xef || at + (three ? 2 : 1) > end) return null;
    let unit = first & (three ? 0x0f : 0x1f);
    for (let left = three ? 2 : 1; left > 0; left--) {
      const next = data[at++] as number;
      if ((next & 0xc0) !== 0x80) return null;
      unit = (unit << 6) | (next & 0x3f);
    }
    if (three && (unit < 0x800 || (unit >= 0xd800 && unit <= 0xdfff))) return null;
    units[count] = unit;
  }
  const list = unitLists[count] as number[];
  for (let i = 0; i < count; i++) list[i] = units[i] as number;
  return String.fromCharCode.apply(null, list);
}
