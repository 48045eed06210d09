// Where everything stands in the windows of the collector and of the pet shop, which share their rows.

// biome-ignore format: a place a line
export const tradePlaces = {
  background: [300, 0, 550, 1024],
  notice:     [365, 400],
  used:       [0, 650],
  usableOnly: [684, 102],
  info:       [580, 160, 236, 28],
  // The first row
  row:        [388, 191, 430, 68],
  rowButton:  [388, 191, 110, 68],
  product:    [404, 191],
  material:   [498, 191],
  pageNumber: [653, 606, 67, 36],
  pageBack:   [568, 595],
  pageNext:   [720, 595],
  trade:      [439, 603, 106, 40],
  bag:        [418, 674],
} as const;

export const tradeMoney = { gilX: 532, jilX: 730, y: 64 } as const;
export const tradeRows = 6;
export const tradeRowStep = 68;
export const materialStep = 78;

export const collectorClose = [401, 1] as const;
// biome-ignore format: key, place, picture, caption
export const collectorTabs = [
  ["item",      [393, 104, 64, 40],  "collector/tab_item_h",      "Item"],
  ["equipment", [467, 104, 100, 40], "collector/tab_equipment_h", "Equipment"],
  ["coin",      [574, 104, 68, 40],  "collector/tab_coin_h",      "Coin"],
] as const;

export const petShopClose = [400, 2] as const;
// biome-ignore format: key, place, picture, caption
export const petShopTabs = [
  ["trade",   [397, 103, 72, 40], "petshop/tab_trade_h",   "Trade"],
  ["upgrade", [477, 103, 90, 40], "petshop/tab_upgrade_h", "Upgrade"],
] as const;

// biome-ignore format: a place a line
export const trainingPlaces = {
  panel:       [376, 136, 464, 515],
  name:        [420, 164, 320, 32],
  level:       [750, 164, 60, 32],
  description: [545, 200, 270, 52],
  material:    [421, 381],
  train:       [556, 430, 118, 96],
  // The pet as it is, and as it will be
  now:  { icon: [446, 236], level: [496, 298], stat: [552, 258, 62, 24], special: [570, 310, 240, 50] },
  next: { icon: [446, 525], level: [496, 590], stat: [552, 519, 62, 24], special: [570, 572, 240, 50] },
} as const;
