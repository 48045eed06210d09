// Random numbers that rules take as an argument, so that tests can script them.

/** A uniform number from 0 (inclusive) to 1 (exclusive). */
export type Random = () => number;

export const random: Random = () => Math.random();

/** A whole number from low to high, both inclusive. */
export const randomInt = (low: number, high: number, source: Random = random): number =>
  low + Math.floor(source() * (high - low + 1));

/** Any number between the two. */
export const randomFloat = (from: number, to: number, source: Random = random): number =>
  from + source() * (to - from);

/** A whole step above a, never as far as b; a itself when b is not above it. */
export const randomBetween = (a: number, b: number, source: Random = random): number =>
  b > a ? a + Math.floor(source() * (b - a)) : a;

/** A repeatable source: the same seed gives the same numbers. */
export function seededRandom(seed: number): Random {
  let state = seed >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let t = state;
    t = Math.imul(t ^ (t >>> 15), t | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/** Any one of a list that isn't empty. */
export const pick = <T>(list: readonly T[], source: Random = random): T =>
  list[Math.floor(source() * list.length)];
