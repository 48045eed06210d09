// Where everything stands in the crafting window, and what differs between its four stations.

// biome-ignore format: a place a line
export const craftPlaces = {
  background:  [74, 0, 950, 1024],
  close:       [185, -2],
  notice:      [395, 570],
  used:        [0, 596],
  resultUsed:  [466, 756],
  chat:        [254, 942, 732],
  firstRecipe: [190, 140, 64, 64],
  noRecipes:   [200, 200, 370, 120],
  pageBack:    [266, 397],
  pageNext:    [420, 397],
  pageNumber:  [351, 408, 69, 36],
  luck:        [430, 468, 106, 34],
  moreLuck:    [542, 466, 22, 18],
  lessLuck:    [542, 484, 22, 18],
  // The chosen recipe
  name:        [680, 68, 280, 64],
  description: [700, 160, 240, 100],
  yield:       [700, 232, 240, 26],
  material:    [668, 276],
  plus:        [650, 298, 20, 20],
  missing:     [654, 410, 126, 50],
  chance:      [876, 422],
  bag:         [631, 486],
  // The result
  progressBed: [187, 713, 190, 44],
  progress:    [208, 730, 150, 10],
  progressTop: [193, 716, 182, 34],
  madeName:    [345, 575, 245, 36],
  madeText:    [360, 615, 225, 72],
  madeIcon:    [245, 613],
  madeStat:    [396, 694, 130, 26],
  success:     [205, 712, 166, 40],
  fail:        [210, 627, 134, 40],
  failText:    [350, 612, 236, 70],
  ok:          [236, 712, 80, 37],
} as const;

export const craftMoney = { gilX: 745, jilX: 920, y: 40 } as const;
export const recipeGrid = { columns: 6, rows: 4, across: 66, down: 65 } as const;
export const materialGrid = { columns: 4, rows: 2, across: 80, down: 66 } as const;
export const madeStatStep = 100;

const tab = (key: string, x: number, y: number, width: number) =>
  [key, [x, y, width, 29], `compound/tab_${key}`] as const;

// biome-ignore format: a station a block
export const craftingStations = [
  {
    skin: "blacksmithwindow", portrait: ["crocodile", 441, 570, 454], make: ["compound", [207, 480, 138, 104]],
    tabs: [tab("weapon", 185, 65, 74), tab("armor", 272, 65, 59), tab("accessory", 340, 65, 81), tab("material", 430, 65, 75), tab("special", 515, 65, 65)],
  },
  {
    skin: "bistrowindow", portrait: ["humpback", 555, 711, 313], make: ["cook", [196, 480, 166, 104]],
    tabs: [tab("food", 190, 66, 58), tab("drink", 265, 66, 69), tab("dessert", 344, 66, 68)],
  },
  { skin: "alchemistwindow", portrait: ["rabbit", 324, 440, 584], make: ["mix", [210, 480, 130, 104]], tabs: [] },
  { skin: "workshopwindow", portrait: ["mole", 329, 360, 664], make: ["workshop", [207, 480, 138, 104]], tabs: [] },
] as const;
