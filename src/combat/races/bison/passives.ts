// The bison's passives by what they do. A list counts by how many are learned in a row.

// biome-ignore format: one passive a line
export const passives = {
  bloodSp:      [121, 122],
  power:        [131, 132, 133, 134],
  berserk:      [251, 252, 253, 254],
  lastGift:     261,
  /** The three levels of the trance, each learned by itself. */
  fury:         [262, 263, 264],
  /** The higher one counts by itself. */
  heavyCleave:  [302, 304],
  overLord:     [313, 314],
  stun:         [321, 322, 323, 324],
  nearGuard:    [331, 332],
  farGuard:     [341, 342],
  splash:       [361, 362],
  thorns:       [363, 364],
  longBerserk:  402,
  pullCleave:   403,
  firmCharge:   411,
  wideStamp:    412,
  doubleBlood:  421,
  afterShock:   422,
  rawStrength:  431,
  wideNear:     433,
  wideStun:     442,
  wideFar:      443,
} as const;
