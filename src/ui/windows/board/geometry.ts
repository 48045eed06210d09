// Where everything stands on the mission board's canvas: left, top, width, height. Its pictures are painted by the
// same table.

export const boardCanvas = 1024;
/** What a phone shows first: the list of missions, and the buttons of the chosen one. */
export const boardUsed = [112, 676] as const;

// biome-ignore format: one tab a line
export const topTabs = [
  { tab: "mission", caption: "Mission", place: [155, 62, 76, 31] },
  { tab: "area",    caption: "Area",    place: [240, 62, 68, 31] },
  { tab: "friend",  caption: "Friend",  place: [314, 62, 68, 31] },
] as const;

/** Top and height of the chapters' tabs; they overlap like the tabs of a register. */
// biome-ignore format: six tabs a line
export const boardTabSlots = [
  [94, 67], [151, 53], [190, 55], [232, 47], [272, 51], [314, 45],
  [354, 50], [397, 55], [447, 45], [484, 52], [532, 46], [574, 44],
] as const;
export const chapterTab = { left: 45, width: 80 } as const;

// biome-ignore format: one tab a line
export const categoryTabs = [
  { caption: "Boss",    place: [29, 614, 96, 56] },
  { caption: "Event",   place: [29, 662, 96, 45] },
  { caption: "Dungeon", place: [29, 699, 96, 51] },
  { caption: "PvP",     place: [29, 742, 96, 49] },
] as const;

// biome-ignore format: one place a line
export const boardPlaces = {
  leftPage:      [122, 90, 352, 900],
  rightPage:     [482, 40, 500, 968],
  close:         [944, 22, 60, 60],
  // The left page.
  listTitle:     [160, 128, 290],
  questHint:     [156, 116, 290, 50],
  list:          [156, 170, 284, 480],
  levelRange:    [240, 708, 190],
  record:        [220, 780, 200],
  winRate:       [220, 826, 200],
  bestGrade:     [382, 862],
  ruleIcon:      [180, 924, 32, 32],
  // The right page.
  number:        [520, 66],
  title:         [640, 66, 310],
  picture:       [540, 112, 400, 222],
  summaryHead:   [518, 338, 427, 50],
  summary:       [530, 386, 412, 104],
  objectiveHead: [518, 488, 427, 50],
  objective:     [530, 536, 412, 58],
  levelNote:     [530, 594, 412],
  roomsHead:     [524, 122, 290],
  refresh:       [822, 116, 120, 42],
  roomColumns:   [524, 168, 418, 30],
  rooms:         [518, 200, 430, 410],
  teamHead:      [518, 342, 427, 50],
  buttons:       [518, 622, 427, 44],
  option:        [524, 670, 420],
  bagLine:       [524, 696, 420],
  pass:          [686, 284, 248, 44],
  passUnderList: [706, 668, 239, 30],
  passPanel:     [522, 96, 426, 616],
  touchPassPanel: [522, 160, 426, 556],
  message:       [505, 722, 445],
  chatLog:       [512, 796, 440, 146],
  chatArea:      [512, 948, 48, 38],
  chatRoom:      [562, 948, 48, 38],
  chatInput:     [614, 948, 340, 38],
  chatSend:      [888, 946, 66, 40],
} as const;

export const ruleIconStep = 48;
/** Beside the send button of the touch layout. */
export const touchInputWidth = 270;

/** What is painted beside the facts of the left page: the words, and the top of their line. */
export const factCaptions = [
  ["Lv", 708],
  ["Won / Lost / Left", 748],
  ["Wins %", 826],
  ["Best Rank", 868],
] as const;

/** The list of a room's slots. */
export const teamList = {
  left: 518,
  width: 436,
  bottom: 616,
  row: 45,
  head: 50,
  gap: 5,
  highTop: 77,
  oneTeamTop: 395,
} as const;
export const slotMenu = { left: 560, below: 35, option: 26, padding: 10, width: 140 } as const;
