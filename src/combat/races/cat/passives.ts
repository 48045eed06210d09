// The cat's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  powerSeven:    244,
  nineLives:     [263, 264],
  hiddenBlade:   [331, 332, 333, 334, 433],
  /** Each counts by itself. */
  evasion:       [361, 362, 363],
  dodgeSp:       364,
  luckyBlows:    401,
  jokerCard:     402,
  threeDaggers:  403,
  lightBreath:   404,
  backstab:      413,
  evenOdds:      422,
  freeFlip:      423,
  loadedDice:    432,
  wideBlade:     433,
  superSeven:    442,
  openWound:     443,
} as const;
