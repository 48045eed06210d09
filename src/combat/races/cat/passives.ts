// The cat's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  /** Each counts by itself. */
  charge:       [111, 112, 113],
  treasureHunt: 123,
  /** One each for hit points that end in 1, 2, 3 and 7. */
  powerNumber:  [241, 242, 243, 244],
  nineLives:    [263, 264],
  hiddenBlade:  [331, 332, 333, 334, 433],
  /** Each counts by itself. */
  evasion:      [361, 362, 363],
  dodgeSp:      364,
  luckyBlows:   401,
  jokerCard:    402,
  threeDaggers: 403,
  highFate:     412,
  backstab:     413,
  insight:      421,
  evenOdds:     422,
  freeFlip:     423,
  loadedDice:   432,
  wideBlade:    433,
  superSeven:   442,
  openWound:    443,
} as const;
