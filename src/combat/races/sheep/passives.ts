// The sheep's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  /** Counted in any order. */
  charge:       [111, 112, 113, 114],
  gentle:       [121, 122, 123, 124],
  freeCast:     [131, 132],
  healPower:    [261, 262, 263],
  sealOfEarth:  343,
  sealOfHeaven: 344,
  thorns:       [361, 362, 363, 364],
  homingLight:  401,
  overflow:     402,
  firmBind:     403,
  gospel:       412,
  radiance:     413,
  steadyHeal:   422,
  angelWing:    423,
  returnCast:   431,
  pureWater:    442,
  greatOrb:     462,
} as const;
