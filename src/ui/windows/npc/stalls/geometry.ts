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
  rowName:    [456, 148, 176, 49],
  rowCount:   [628, 148, 56, 49],
  rowPrice:   [686, 152, 112, 41],
  rowTitle:   [404, 148, 240, 49],
  rowSeller:  [644, 148, 150, 49],
  empty:      [410, 280, 375, 100],
  // The bar below them
  bar:        [384, 562, 428, 80],
  unit:       [396, 582, 84, 40],
  quantity:   [480, 582, 44, 40],
  more:       [526, 582, 42, 40],
  fewer:      [572, 582, 42, 40],
  total:      [616, 582, 96, 40],
  buy:        [714, 580, 84, 44],
  title:      [400, 580, 262, 44],
  open:       [670, 580, 128, 44],
  refresh:    [528, 580, 140, 44],
  bag:        [418, 674],
} as const;

export const stallMoney = { gilX: 532, jilX: 730, y: 64 } as const;
export const stallRowStep = 51;
