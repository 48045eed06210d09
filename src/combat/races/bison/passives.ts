// The bison's passives by what they do. A list counts by how many are learned in a row.

// biome-ignore format: one passive a line
export const passives = {
  /** A higher chance each that his third blow is a heavy one. */
  heavySwing:     [103, 104],
  /** The higher one counts by itself. */
  charge:         [111, 112],
  holdCharge:     113,
  bloodSp:        [121, 122],
  power:          [131, 132, 133, 134],
  berserk:        [251, 252, 253, 254],
  lastGift:       261,
  /** The three levels of the trance, each learned by itself. */
  fury:           [262, 263, 264],
  overSwing:      273,
  /** The higher one counts by itself. */
  heavyCleave:    [302, 304],
  overLord:       [313, 314],
  stun:           [321, 322, 323, 324],
  nearGuard:      [331, 332],
  farGuard:       [341, 342],
  splash:         [361, 362],
  thorns:         [363, 364],
  fifthBlow:      401,
  longRage:       402,
  pullCleave:     403,
  wideStamp:      412,
  doubleBlood:    421,
  afterShock:     422,
  rawStrength:    431,
  spinHack:       432,
  greatNearGuard: 433,
  wideStun:       442,
  greatFarGuard:  443,
} as const;
