// The wolf's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  grandMark:    264,
  songFinisher: 354,
  greatFang:    403,
  deepBreaks:   422,
  firmCancel:   423,
} as const;
