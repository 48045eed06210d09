// The panda's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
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
  mysticSage:   371,
  quickSage:    372,
  closeSpin:    401,
  chainCount:   402,
  drunkFoes:    403,
  farQi:        412,
  deepWater:    413,
  heavyRush:    422,
  windWalker:   423,
  monolith:     432,
  wideShadow:   433,
} as const;
