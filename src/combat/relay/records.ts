// Reads the records inside a payload's JSON key by key. A value of the wrong kind is left out, as if it had not come.
import { listOr, recordOr } from "../../core/read";
import { countOf, saneNumber } from "./values";

/** Gives undefined for a value of another kind. */
export type Reader<T> = (value: unknown) => T | undefined;
/** A reader for each key of a record, so that a key without one does not compile. */
export type Readers<T> = { readonly [Key in keyof T]-?: Reader<T[Key]> };

export const aNumber: Reader<number> = (value) =>
  typeof value === "number" && Number.isFinite(value) ? saneNumber(value) : undefined;

/** A moment, told as the seconds until then. */
export const aTime: Reader<number> = (value) => aNumber(value);

/** A level, a count or a speed. */
export const aCount: Reader<number> = (value) =>
  typeof value === "number" && Number.isFinite(value) ? countOf(value) : undefined;

export const aText: Reader<string> = (value) => (typeof value === "string" ? value : undefined);

export const aFlag: Reader<true> = (value) => (value === true || value === 1 ? true : undefined);

export const either =
  <A, B>(first: Reader<A>, second: Reader<B>): Reader<A | B> =>
  (value) =>
    first(value) ?? second(value);

export const aTriple: Reader<readonly [number, number, number]> = (value) => {
  const [x, y, z] = listOr(value).map(aNumber);
  return x === undefined || y === undefined || z === undefined ? undefined : [x, y, z];
};

/** Longer than any honest list. */
const longestList = 64;

export const aListOf =
  <T>(read: Reader<T>): Reader<T[]> =>
  (value) =>
    Array.isArray(value)
      ? value
          .slice(0, longestList)
          .map(read)
          .filter((item) => item !== undefined)
      : undefined;

/** A record that lacks one of the needed keys reads as none. */
export function aRecordOf<T>(readers: Readers<T>, ...needed: (keyof T & string)[]): Reader<T> {
  const byKey = new Map<string, Reader<unknown>>(Object.entries(readers));
  return (value) => {
    if (recordOr(value) !== value) return undefined;
    const record: Record<string, unknown> = {};
    for (const [key, given] of Object.entries(recordOr(value))) {
      const read = byKey.get(key)?.(given);
      if (read !== undefined) record[key] = read;
    }
    return needed.every((key) => key in record) ? (record as T) : undefined;
  };
}
