// Where everything stands in the window of the players' stalls.

// biome-ignore format: a place a line
export const stallPlaces = {
  background: [300, 0, 550, 1024],
  close:      [401, 1],
  notice:     [365, 380],
  used:       [0, 656],
  ownUsed:    [148, 762],
  townTab:    [390, 102, 204, 38],
  ownTab:     [601, 102, 204, 38],
  // The first row
  row:        [390, 148, 415, 49],
  rowIcon:    [390, 140],
  rowName:    [456, 148, 150, 49],
  rowCount:   [602, 148, 50, 49],
  rowPrice:   [654, 148, 144, 49],
  rowField:   [654, 152, 92, 41],
  rowUnit:    [748, 148, 56, 49],
  rowTitle:   [404, 148, 240, 49],
  rowSeller:  [644, 148, 150, 49],
  empty:      [410, 280, 375, 100],
  // The bar below them
  bar:        [384, 562, 428, 80],
  choose:     [400, 582, 300, 40],
  quantity:   [394, 582, 50, 40],
  more:       [446, 582, 42, 40],
  fewer:      [492, 582, 42, 40],
  total:      [540, 582, 168, 40],
  buy:        [714, 580, 84, 44],
  title:      [400, 572, 262, 42],
  titleCount: [400, 614, 262, 20],
  open:       [670, 580, 128, 44],
  refresh:    [528, 580, 140, 44],
  bag:        [418, 674],
} as const;

export const stallMoney = { gilX: 532, jilX: 730, y: 64 } as const;
export const stallRowStep = 51;
