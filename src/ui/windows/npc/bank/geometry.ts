// Where everything stands in the bank's window.

// biome-ignore format: a place a line
export const bankPlaces = {
  background: [300, 0, 550, 1024],
  close:      [401, 1],
  notice:     [365, 400],
  used:       [0, 622],
  asked:      [550, 187],
  paid:       [740, 187],
  // The first bar
  row:        [390, 297, 415, 51],
  rowIcon:    [398, 295, 56, 56],
  rowName:    [480, 296, 210, 51],
  rowPrice:   [695, 306, 102, 32],
  // The deal
  sellBar:    [412, 502, 396, 103],
  icon:       [436, 542],
  quantity:   [500, 545, 52, 42],
  more:       [556, 547, 22, 18],
  fewer:      [556, 566, 22, 18],
  total:      [580, 554, 104, 26],
  deal:       [685, 547, 106, 48],
  bagHint:    [470, 640, 322, 28],
  bag:        [418, 674],
} as const;

export const bankMoney = { gilX: 532, jilX: 730, y: 64 } as const;
export const bankRowStep = 51;
