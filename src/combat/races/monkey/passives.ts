// The monkey's passives by what they do. Of a list the highest that is learned counts.

// biome-ignore format: one passive a line
export const passives = {
  damageCast:  [102, 103],
  rapidFire:   [221, 222, 223],
  intenseFire: [231, 232, 233],
  fireRune:    [261, 262, 263],
  longLock:    [331, 332, 333],
  earthRune:   [361, 362, 363],
  mikeBlink:   401,
  fireKeep:    402,
  secondStone: 403,
  instantCast: 431,
  whiteFire:   432,
  heavyMike:   433,
  greatFlash:  442,
  greatHammer: 443,
} as const;
