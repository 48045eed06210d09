// The chameleon's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  attackSpeed:  [101, 102, 103, 104],
  charge:       [111, 112, 113],
  range:        [131, 132, 133, 134],
  poisonArrow:  [231, 232, 233, 234],
  poisonCap:    [241, 242, 243],
  poisonBonus:  [244, 442],
  critical:     [311, 312, 313, 314],
  slayer:       [351, 352, 353, 354],
  clearArrow:   263,
  slainArrows:  371,
  swiftArrow:   401,
  longFire:     402,
  deadlyAim:    403,
  longShade:    412,
  deepCrit:     413,
  thickSkin:    421,
  wideShots:    422,
  strideGhost:  423,
  doubleEffect: 431,
  rust:         432,
  deadlyVenom:  442,
} as const;
