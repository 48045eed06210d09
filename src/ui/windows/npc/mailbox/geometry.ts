// Where everything stands in the mailbox and on an open letter.

// biome-ignore format: a place a line
export const mailPlaces = {
  background: [0, 0, 578, 1024],
  close:      [101, 1],
  notice:     [92, 295],
  write:      [156, 62, 64, 24],
  turn:       [450, 62, 54, 24],
  empty:      [137, 310, 390, 40],
  // The first letter of the list
  row:        [156, 94, 352, 71],
  rowIcon:    [168, 96, 64, 64],
  rowSubject: [300, 101, 200, 28],
  rowSender:  [300, 126, 108, 28],
  rowDate:    [408, 132, 92, 22],
  bag:        [151, 639],
  // The sheet
  sheet:      [123, 49, 418, 475],
  subject:    [189, 108, 300, 48],
  back:       [490, 94, 29, 29],
  attached:   [182, 336],
  takeAll:    [347, 388, 137, 43],
  discard:    [240, 444, 185, 38],
} as const;

// biome-ignore format: with and without something attached
export const letterPlaces = {
  item: { text: [200, 164, 280, 92],  sender: [260, 260, 220, 30] },
  mail: { text: [200, 164, 280, 190], sender: [260, 360, 220, 30] },
} as const;

export const mailMoney = { gilX: 256, jilX: 450, y: 526 } as const;
export const mailRows = 6;
export const mailRowStep = 68;
