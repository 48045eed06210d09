// What a client's request carries, read with the type that it must have. Anything else refuses the whole request.
import { type EncodedValue, encodedParam } from "../../src/net/wire";

/** Thrown for a request that no honest client sends; it is answered as refused. */
export class BadRequest extends Error {}

export type Entries = ReadonlyMap<unknown, unknown>;

export class Params {
  constructor(
    private readonly entries: Entries,
    private readonly frame: Uint8Array | null = null,
  ) {}

  /** A value of the request in the bytes that it came in. */
  encoded(key: number): EncodedValue | null {
    return this.frame && encodedParam(this.frame, key);
  }

  /** For what the server passes on, whatever it is. */
  any(key: number): unknown {
    return this.entries.get(key);
  }

  has(key: number): boolean {
    return this.entries.has(key);
  }

  private read<T>(
    key: number,
    fallback: T | undefined,
    test: (value: unknown) => value is T,
    what: string,
  ): T {
    const value = this.entries.get(key);
    if (test(value)) return value;
    if (!this.entries.has(key) && fallback !== undefined) return fallback;
    throw new BadRequest(`key ${key} is no ${what}`);
  }

  /** A whole number. */
  int(key: number, fallback?: number): number {
    return this.read(key, fallback, (value): value is number => Number.isInteger(value), "whole number");
  }

  /** A whole number of 16 bits. */
  short(key: number, fallback?: number): number {
    const value = this.int(key, fallback);
    if (value < -32_768 || value > 32_767) throw new BadRequest(`key ${key} is too large`);
    return value;
  }

  /** A whole number of 32 bits, which is all that an actor's can have. */
  actor(key: number, fallback?: number): number {
    const value = this.int(key, fallback);
    if (value !== (value | 0)) throw new BadRequest(`key ${key} is no actor`);
    return value;
  }

  /** A whole number from 1 to 2,000,000,000. */
  amount(key: number, fallback?: number): number {
    const value = this.int(key, fallback);
    if (value < 1 || value > 2_000_000_000) throw new BadRequest(`key ${key} is no amount`);
    return value;
  }

  flag(key: number, fallback?: boolean): boolean {
    const value = this.entries.get(key);
    if (typeof value === "boolean") return value;
    return this.int(key, fallback === undefined ? undefined : Number(fallback)) !== 0;
  }

  text(key: number, fallback?: string): string {
    return this.read(key, fallback, (value): value is string => typeof value === "string", "text");
  }

  /** A list of whole numbers, cut to the given length. */
  ints(key: number, length: number): number[] {
    const value = this.entries.get(key);
    const list = value instanceof Int32Array || Array.isArray(value) ? Array.from<unknown>(value) : null;
    if (!list?.every((item): item is number => Number.isInteger(item)))
      throw new BadRequest(`key ${key} is no list of numbers`);
    return list.slice(0, length);
  }

  /** A map inside the request. */
  inner(key: number): Params {
    const value = this.entries.get(key);
    if (!(value instanceof Map)) throw new BadRequest(`key ${key} is no map`);
    return new Params(value);
  }
}
