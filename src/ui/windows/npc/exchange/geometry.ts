// Where the exchange stands in the collector's window, whose skin and rows it shares.

// biome-ignore format: a place a line
export const exchangePlaces = {
  title:   [446, 9, 268, 40],
  tabs:    [384, 98, 452, 50],
  receive: [392, 160, 80, 28],
  info:    [476, 160, 340, 28],
  message: [388, 300, 430, 40],
  // The first row
  coin:    [413, 197, 46, 32],
  amount:  [398, 229, 76, 24],
  more:    [450, 193],
  bound:   [392, 192],
  status:  [392, 211, 92, 40],
} as const;

export const usualTabWidth = 128;
export const listTabWidth = (lists: number): number =>
  Math.min(160, Math.floor((exchangePlaces.tabs[2] - usualTabWidth - 8) / lists)) - 4;
