// The sheep's passives by what they do. Of a list the highest one counts.

// biome-ignore format: one passive a line
export const passives = {
  gentle:      [121, 122, 123, 124],
  freeCast:    [131, 132],
  healPower:   [261, 262, 263],
  thorns:      [361, 362, 363, 364],
  homingLight: 401,
  firmBind:    403,
  lightBreath: 404,
  quickBless:  412,
  clearMind:   414,
  returnCast:  431,
} as const;
