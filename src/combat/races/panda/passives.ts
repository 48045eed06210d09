// The panda's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  /** They count in a row. */
  charge:       [111, 112, 113],
  steadyMind:   [131, 132, 133, 134],
  delayQi:      214,
  tigerPounce:  232,
  climbing:     233,
  crumbling:    234,
  comboPlus:    241,
  /** Each of these counts by itself. */
  comboLevels:  [242, 243, 244],
  attackSp:     [261, 262],
  skillSp:      [263, 264],
  drunken:      [303, 304],
  shadow:       [331, 332, 333, 334],
  sacredSage:   [343, 344],
  mysticSage:   371,
  quickSage:    372,
  closeSpin:    401,
  chainCount:   402,
  drunkFoes:    403,
  farQi:        412,
  deepWater:    413,
  heavyRush:    422,
  windWalker:   423,
  safeGuard:    431,
  monolith:     432,
  wideShadow:   433,
  heavenBreath: 443,
} as const;
