// Where everything stands in the guild window: the guild at the left, the current tab at the right.

// biome-ignore format: a place a line
export const guildPlaces = {
  background: [0, 0, 950, 1024],
  close:      [168, 4],
  notice:     [310, 440],
  chat:       [176, 962, 756],
  // The guild
  summary:    [168, 78, 346, 300],
  emblem:     [186, 94, 96, 96],
  name:       [292, 94, 208, 40],
  level:      [320, 150],
  leave:      [362, 144, 140, 40],
  value:      [350, 202, 140, 26],
  // Its announcement
  board:      [168, 384, 346, 328],
  news:       [188, 402, 306, 292],
  shortNews:  [188, 402, 306, 190],
  note:       [184, 604, 240, 42],
  saveNote:   [430, 604, 68, 42],
  invite:     [184, 654, 240, 42],
  sendInvite: [430, 654, 68, 42],
  // In its place, what is chosen in the shop
  itemIcon:   [184, 400],
  itemName:   [254, 402, 244, 60],
  itemText:   [188, 470, 306, 76],
  fewer:      [220, 552, 52, 42],
  lots:       [274, 552, 134, 42],
  more:       [410, 552, 52, 42],
  status:     [184, 598, 314, 52],
  buy:        [293, 656, 96, 36],
  // Giving Gil
  giving:     [168, 718, 346, 148],
  lessGil:    [184, 764, 54, 42],
  gil:        [242, 764, 100, 42],
  moreGil:    [346, 764, 54, 42],
  giveGil:    [406, 764, 92, 42],
  gilRate:    [184, 816, 314, 32],
  // The tab
  tab:        [528, 82, 96, 40],
  head:       [528, 128, 406, 40],
  row:        [528, 174, 406, 54],
  foot:       [528, 748, 406, 54],
  empty:      [548, 300, 366, 120],
  pageBack:   [608, 806, 85, 57],
  pageNumber: [693, 814, 76, 40],
  pageNext:   [769, 806, 85, 57],
  room:       [528, 802, 406, 32],
} as const;

// biome-ignore format: a place a line
export const registerPlaces = {
  sheet:       [522, 78, 418, 788],
  preview:     [666, 140, 128, 128],
  name:        [560, 286, 220, 44],
  create:      [788, 286, 114, 44],
  backgrounds: [570, 400],
  emblems:     [570, 590],
  note:        [552, 790, 358, 60],
} as const;

export const guildMoney = { gilX: 700, jilX: 890, y: 40 } as const;
export const guildRows = 10;
export const guildRowStep = 57;
export const guildTabStep = 103;
export const summaryStep = 27;
export const pickerStep = 64;
export const memberMenu = {
  entries: ["promote", "demote", "kick", "leader"],
  width: 120,
  height: 32,
  /** Of the plate below it. */
  rim: 11,
} as const;
