// The whale's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  /** They count in a row, and each by itself lessens a hit that he blocks. */
  charge:       [111, 112, 113],
  shieldBash:   114,
  /** Each of these three counts by itself. */
  bigEater:     [121, 122],
  block:        [261, 262, 263],
  hardenSkin:   [351, 352, 353, 354],
  /** The highest one counts. */
  wallPuncture: [251, 252, 253, 254],
  bigMouth:     233,
  lastHope:     264,
  roundTable:   273,
  presence:     313,
  deepPresence: 314,
  quickCast:    373,
  longLance:    401,
  heavyLance:   402,
  thickBubble:  403,
  firmHonor:    412,
  greatWeight:  413,
  gourmet:      421,
  washOut:      423,
  belly:        432,
  deepSpring:   433,
  peninsula:    442,
  highTide:     443,
} as const;
