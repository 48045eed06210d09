// The whale's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  /** Each of these three counts by itself. */
  blockCut:     [111, 112, 113],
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
  lightBreath:  404,
  firmHonor:    412,
  greatWeight:  413,
  clearMind:    414,
  washOut:      423,
  belly:        432,
  peninsula:    442,
  highTide:     443,
} as const;
