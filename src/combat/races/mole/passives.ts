// The mole's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  /** They count in a row. */
  dynamite:     [222, 223, 224],
  /** The highest one counts. */
  blast:        [261, 262, 263],
  smartShells:  264,
  heavyShells:  401,
  heavyMines:   402,
  superTnt:     422,
  heavyStun:    432,
  heavyArms:    433,
  chopperField: 443,
} as const;
