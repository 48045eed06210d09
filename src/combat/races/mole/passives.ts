// The mole's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  charge:          [111, 112, 113],
  /** They count in a row. */
  dynamite:        [222, 223, 224],
  blast:           [261, 262, 263],
  /** Friends take half of a blast, and foes a little more. */
  smartShells:     264,
  botPunch:        [331, 332],
  botHammer:       [333, 334],
  botChopper:      [341, 342, 343],
  botMissile:      [351, 352, 353, 354],
  heavyHull:       [361, 362],
  kaiserArms:      [371, 372, 373],
  heavyShells:     401,
  heavyMines:      402,
  hiddenGun:       403,
  skyShaker:       413,
  geniusInvention: 421,
  superTnt:        422,
  twinBots:        423,
  fullReload:      431,
  heavyStun:       432,
  heavyArms:       433,
  fullArsenal:     443,
} as const;
