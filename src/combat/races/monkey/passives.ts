// The monkey's passives by what they do. Of a list the highest that is learned counts.

// biome-ignore format: one passive a line
export const passives = {
  damageCast:    [102, 103],
  charge:        [111, 112, 113, 114, 411],
  rapidFire:     [221, 222, 223],
  intenseFire:   [231, 232, 233],
  fireRune:      [261, 262, 263],
  stoneSword:    [321, 322, 323],
  stoneShield:   [331, 332, 333],
  earthRune:     [361, 362, 363],
  mikeBlink:     401,
  fireKeep:      402,
  secondStone:   403,
  phoenixLore:   412,
  gadinaLore:    413,
  fireSoul:      422,
  earthSoul:     423,
  instantCast:   431,
  whiteFire:     432,
  heavyMike:     433,
  blazingFire:   442,
  stoneSentinel: 443,
} as const;
