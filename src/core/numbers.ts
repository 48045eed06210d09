// Small sums that every floor needs.

export const clamp = (value: number, low: number, high: number): number =>
  Math.min(high, Math.max(low, value));

export const sum = (numbers: readonly number[]): number => numbers.reduce((total, value) => total + value, 0);
