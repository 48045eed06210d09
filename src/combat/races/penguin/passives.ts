// The penguin's passives by what they do. Of a list the highest that is learned counts.

// biome-ignore format: one passive a line
export const passives = {
  charge:      [111, 112, 113, 114],
  frostWind:   314,
  typhoon:     344,
  chill:       [351, 352, 353, 354],
  spreadShot:  401,
  manaBarrage: 402,
  frozenBreak: 403,
  greatArc:    412,
  deadlyFrost: 413,
  deepDispell: 422,
  frostSpike:  423,
  multiCast:   431,
  manaMaster:  432,
  giantStars:  442,
  wildWinds:   443,
} as const;
