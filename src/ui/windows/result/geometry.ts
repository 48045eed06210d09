// Where everything stands on the result's canvas: left, top, width, height. Its pictures are painted by the same table.

export const resultCanvas = { width: 1024, height: 761, fitWidth: 1060, fitHeight: 820 } as const;

/** What a phone shows: first what each member has gained, then the loot and the way out. */
export const resultUsed = { players: [8, 400], loot: [112, 716] } as const;

/** The steps between grades, rows of the party and cells of the loot. */
export const resultSteps = { grade: 41, member: 90, cell: 52 } as const;
export const lootGrid = { columns: 7, rows: 3 } as const;

// biome-ignore format: one place a line
export const resultPlaces = {
  window:      [0, 0, 1024, 761],
  passBanner:  [104, 66, 380, 30],
  grade:       [388, 136],
  // Counters grow to the left of their units.
  gil:         [650, 630],
  rp:          [865, 630],
  // The first row of the party.
  memberFrame: [530, 120, 267, 89],
  face:        [537, 130, 75, 75],
  name:        [618, 122, 172, 22],
  expFill:     [611, 170, 184, 11],
  level:       [655, 140],
  gained:      [880, 140],
  gainedWord:  [884, 174, 48, 24],
  expText:     [550, 182, 238, 22],
  levelUp:     [800, 120, 128, 105],
  // The loot page.
  chatFrame:   [513, 66, 422, 512],
  chatLines:   [571, 154, 350, 340],
  chatInput:   [555, 534, 300, 30],
  chatSend:    [874, 528, 49, 43],
  fee:         [270, 649],
  feeWord:     [282, 648, 48, 24],
  feeBed:      [210, 645, 116, 32],
  toGuild:     [104, 640, 95, 42],
  toCamp:      [333, 640, 133, 42],
  hint:        [282, 352, 186, 24],
  bagLine:     [250, 554, 218, 24],
  cell:        [104, 394, 52, 52],
  takenCell:   [104, 583, 52, 52],
} as const;
