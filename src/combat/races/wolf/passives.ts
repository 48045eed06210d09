// The wolf's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  charge:        [111, 112, 113],
  longBlessing:  [121, 122],
  /** Counted in any order. */
  doubleArt:     [131, 132, 133, 134],
  steadyStance:  [251, 252, 253],
  grandMark:     264,
  /** The second counts only with the first. */
  autoCounter:   [333, 334],
  songFinisher:  354,
  moonHunt:      373,
  endlessChain:  401,
  greatFang:     403,
  ironWill:      421,
  deepBreaks:    422,
  firmCancel:    423,
  trueDoubleArt: 431,
} as const;
