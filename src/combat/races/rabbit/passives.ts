// The rabbit's passives by what they do. Of a list the highest that is learned counts.

// biome-ignore format: one passive a line
export const passives = {
  range:         [101, 102, 103, 104],
  charge:        [111, 112, 113],
  hyper:         [131, 132, 133, 134],
  /** Each counts by itself. */
  alchemy:       [231, 232, 233, 234],
  medical:       [261, 262, 263],
  /** Each counts by itself. */
  bargain:       [311, 312, 313, 314],
  herbFinder:    321,
  betterFinder:  323,
  shotgun:       [353, 354],
  ricochet:      401,
  kneeShot:      402,
  heavyCoin:     403,
  massMix:       412,
  haggler:       413,
  skyShot:       421,
  richBlend:     422,
  collector:     423,
  sniper:        431,
  masterChemist: 432,
  gunDance:      433,
  strongAcid:    442,
  goodContract:  444,
} as const;
