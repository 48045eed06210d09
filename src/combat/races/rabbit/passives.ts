// The rabbit's passives by what they do. Of a list the highest that is learned counts.

// biome-ignore format: one passive a line
export const passives = {
  range:        [101, 102, 103, 104],
  hyper:        [131, 132, 133, 134],
  medical:      [261, 262, 263],
  shotgun:      [353, 354],
  ricochet:     401,
  kneeShot:     402,
  heavyCoin:    403,
  haggler:      413,
  skyShot:      421,
  richBlend:    422,
  fullPack:     423,
  sniper:       431,
  gunDance:     433,
  goodContract: 444,
} as const;
