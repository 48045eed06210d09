// The bank's gold bars, whose prices move with one unit.

export const goldBars = [
  { code: "k_gld1", base: 10_000, units: 1 },
  { code: "k_gld2", base: 30_000, units: 3 },
  { code: "k_gld3", base: 70_000, units: 7 },
] as const;

export type GoldBar = (typeof goldBars)[number];

/** The bank pays so much less for a bar than it asks. */
export const bankMargin = 20;

export const goldBarOf = (code: string): GoldBar | undefined => goldBars.find((bar) => bar.code === code);
export const barPrice = ({ base, units }: GoldBar, unit: number): number => base + units * unit;
