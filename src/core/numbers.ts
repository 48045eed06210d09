// Small sums that every floor needs.

export const clamp = (value: number, low: number, high: number): number =>
  Math.min(high, Math.max(low, value));

export const sum = (numbers: readonly number[]): number => numbers.reduce((total, value) => total + value, 0);

export const clamp01 = (value: number): number => Math.min(1, Math.max(0, value));

/** That part of the way from one number to another, never beyond either. */
export const lerp = (from: number, to: number, part: number): number => from + (to - from) * clamp01(part);

/** Whole where it should be: a factor such as 1.15 lies a hair off, which rounding then makes a point too much or too few. */
export const percentOf = (amount: number, percent: number): number => (amount * percent) / 100;

const withoutHair = (value: number): number => Math.round(1e6 * value) / 1e6;

/** For products of such factors, where no percentage is at hand. */
export const roundDown = (value: number): number => Math.floor(withoutHair(value));
export const roundUp = (value: number): number => Math.ceil(withoutHair(value));

/** 1234567 as "1,234,567", in both languages. */
export const groupDigits = (value: number): string => value.toLocaleString("en-US");
