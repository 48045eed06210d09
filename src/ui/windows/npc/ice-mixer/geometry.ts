// Where everything stands on the ice mixer.

// biome-ignore format: a place a line
export const mixerPlaces = {
  background: [0, 140, 512, 666],
  close:      [81, 163],
  notice:     [70, 480],
  used:       [140, 806],
  ring:       [158, 381, 196, 196],
  lever:      [219, 290, 74, 214],
  itemBox:    [215, 430, 86, 86],
  prize:      [226, 448, 64, 64],
  hand:       [250, 440, 45, 45],
  seconds:    [256, 505],
  jil:        [279, 700],
  spin:       [185, 653, 152, 41],
  help:       [131, 642, 256, 88],
  messageBar: [70, 620, 380, 100],
  refusal:    [70, 645, 380, 40],
  line:       [100, 645, 320, 40],
  complete:   [70, 284, 370, 61],
} as const;

/** The lever turns about this point of its own picture. */
export const leverPivot = [38, 190] as const;
/** How far the hand is from the middle of its round. */
export const handReach = 90;
