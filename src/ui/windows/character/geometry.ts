// Where everything of the character window lies, in pixels of a panel of 450 by 1024. The window places its controls by
// these numbers and the sample content paints its pictures by them, so this file imports nothing.

/** Left, top, and a width where the thing has one of its own. */
export type Spot = readonly [x: number, y: number, w?: number];
export type Rect = readonly [x: number, y: number, w: number, h: number, ...more: unknown[]];
/** A painted control. Its picture lies below gamewindow/; with "_h" it is the look under the pointer. */
export type Control = readonly [x: number, y: number, w: number, h: number, picture: string, caption: string];

/** Below `shown` the background is cut off. */
export const panelSize = { width: 450, height: 1024, shown: 958 } as const;

export type Menu = "item" | "skill" | "quest" | "network";
export type Tab =
  "items" | "recipe" | number | "mission" | "quest" | "daily" | "friends" | "guild" | "chatlog";

/** The first tab of a menu is the one that it opens on. */
// biome-ignore format: a tab a line
export const gameWindowTabs: Readonly<Record<Menu, ReadonlyMap<Tab, Control>>> = {
  item: new Map<Tab, Control>([
    ["items",   [ 54, 550, 69, 23, "itemmenu/tab_item",        "Items"]],
    ["recipe",  [172, 550, 78, 23, "itemmenu/tab_recipe",      "Recipe"]],
  ]),
  skill: new Map<Tab, Control>([
    [0,         [ 41, 132, 55, 20, "skillmenu/skillmenu_tab1", "Basic"]],
    [1,         [130, 132, 55, 20, "skillmenu/skillmenu_tab2", "Skill A"]],
    [2,         [211, 132, 55, 20, "skillmenu/skillmenu_tab3", "Skill B"]],
    [3,         [298, 132, 55, 20, "skillmenu/skillmenu_tab4", "Skill C"]],
    [4,         [381, 132, 30, 20, "skillmenu/skillmenu_tab5", "Emotes"]],
  ]),
  quest: new Map<Tab, Control>([
    ["mission", [ 34, 125, 94, 24, "questmenu/tab1",           "Mission"]],
    ["quest",   [158, 125, 78, 24, "questmenu/tab2",           "Quest"]],
    ["daily",   [271, 125, 78, 24, "questmenu/tab3daily",      "Daily"]],
  ]),
  network: new Map<Tab, Control>([
    ["friends", [ 54, 127, 60, 21, "networkmenu/button_tab1",  "Friends"]],
    ["guild",   [173, 127, 48, 21, "networkmenu/button_tab2",  "Guild"]],
    ["chatlog", [277, 127, 65, 21, "networkmenu/button_tab3",  "Chat Log"]],
  ]),
};

/** What a phone shows first: the bag itself, and the lists of all other menus from their top. */
export const usedPart = (menu: Menu): readonly [top: number, bottom: number] =>
  menu === "item" ? [430, 958] : [0, 0];

export const emoteTab = 4;

const backgrounds: Readonly<Record<string, string>> = {
  items: "itemmenu/itemmenubg",
  recipe: "itemmenu/itemmenubg",
  [emoteTab]: "skillmenu/skill_default",
  mission: "questmenu/missionmenu_daily",
  quest: "questmenu/questmenu_daily",
  daily: "questmenu/dailymenubg",
  friends: "networkmenu/friendmenubg",
  guild: "networkmenu/guildmenubg",
  chatlog: "networkmenu/chatlogmenubg",
};

/** The skill trees have one for each race. */
export const backgroundOf = (tab: Tab, raceWord: string): string =>
  backgrounds[tab] ?? `skillmenu/skill_${raceWord}${tab}`;

// biome-ignore format: a place a line
export const headLayout = {
  rank:     [318,   7, 130, 130],
  name:     [ 40,  24, 215],
  level:    [312,  31],
  race:     [ 90,  77, 80],
  guild:    [ 95,  97, 76],
  sword:    [166,  77, 36, 36],
  wins:     [202,  90, 32],
  rp:       [258,  87, 70],
  rpEarned: [264, 105, 70],
} as const;

// biome-ignore format: a place a line
export const pagerLayout = {
  number: [247, 764, 50],
  back:   [107, 754, 85, 57],
  next:   [262, 754, 85, 57],
} as const;

export const askNameSpot: Spot = [60, 690, 330];

// biome-ignore format: a place a line
export const sheetLayout = {
  statValue:  (stat: number): Spot => [124, 169 + 34.6 * stat],
  statButton: (stat: number): Rect => [47, 163 + 35 * stat, 32, 32],
  points:     [ 75, 130,  67,  40],
  radar:      [202, 168, 200, 200],
  speed:      [290, 366,  60],
  weight:     [290, 387,  60],
  exp:        [257, 410],
  worn:       (place: number): Rect => [24 + 68 * place, 462, 64, 64],
  fashion:    [310, 534, 110,  27, "itemmenu/fashion", "Fashion"],
  gil:        [128, 907],
  jil:        [255, 907],
} as const;

/** Where a stat's axis of the radar chart points, at that distance from its middle: attack up, then counter-clockwise. */
export function radarPoint(stat: number, radius: number): [x: number, y: number] {
  const angle = (stat * Math.PI) / 4;
  return [-Math.sin(angle) * radius, -Math.cos(angle) * radius];
}

const gridCell =
  (top: number) =>
  (i: number): Rect => [45 + 59 * (i % 6), top + 60 * Math.floor(i / 6), 64, 64];

/** Something beside the bag to drop an item on: its picture, and the part of it that takes the drop. */
export interface DropTarget {
  readonly control: Control;
  readonly hit: Rect;
}

// biome-ignore format: a place a line
export const bagLayout = {
  cell:       gridCell(582),
  trash:      { control: [364, 560, 73, 52, "itemmenu/button_trash", "Trash"], hit: [412, 578, 32, 32] },
  splitHalf:  { control: [361, 682, 75, 57, "itemmenu/splithalf",    "Half"],  hit: [407, 701, 32, 32] },
  splitOne:   { control: [361, 729, 75, 51, "itemmenu/splitone",     "One"],   hit: [407, 742, 32, 32] },
  padlock:    { control: [401, 785, 40, 50, "itemmenu/button_lock",  ""],      hit: [407, 790, 30, 40] },
  sort:       [292, 552,  66,  24],
  lockedPage: [ 45, 584, 360, 176],
  // Clear of the last cell's count.
  pageButton: [403, 850,  40,  26],
  strip:      [ 45, 548, 244,  30],
} as const;

// biome-ignore format: a place a line
export const recipeLayout = {
  book:    [ 23, 542, 427, 361],
  perPage: 24,
  cell:    gridCell(598),
  note:    [ 60, 660, 330],
  number:  [180, 843, 30],
  back:    [ 45, 833, 60, 54],
  next:    [225, 833, 60, 54],
  remove:  [302, 847, 96, 33, "itemmenu/recipe_delete", "Delete"],
} as const;

/** Rows and columns count from 1. */
// biome-ignore format: a place a line
export const skillLayout = {
  rows:        8,
  columns:     4,
  strip:       [ 24, 130, 400, 26],
  cell:        (row: number, column: number): Rect => [88 * column - 26, 110 + 80 * row, 64, 64],
  line:        (row: number, column: number): Rect => [88 * column - 60, 130 + 80 * row, 61, 17],
  note:        [ 60, 280, 330],
  // At the foot: in the head they would lie on the guild's name and the RP.
  basicPoints: [ 85, 890, 67, 40],
  cPoints:     [285, 890, 67, 40],
  back:        [ 52, 818, 64, 43],
  next:        [334, 818, 64, 43],
} as const;

// biome-ignore format: a place a line
export const questLayout = {
  title:     [ 68, 181, 314],
  summary:   [ 76, 283, 300, 200],
  objective: [ 76, 527, 300, 265],
  note:      [ 60, 600, 330],
  quit:      [277, 819, 120, 34, "questmenu/button_quitmission",  "Quit Mission"],
  abandon:   [258, 819, 138, 34, "questmenu/button_abandonquest", "Abandon Quest"],
} as const;

// biome-ignore format: a place a line
export const dailyLayout = {
  dailyHeading: [ 68, 197, 314],
  bossHeading:  [ 68, 452, 314],
  row:          (top: number, pitch: number): Rect => [66, top, 320, pitch - 1],
  note:         (top: number): Spot => [76, top, 300],
  detail:       [ 72, 704, 312, 96],
  reset:        [ 76, 797, 300],
  swap:         [ 60, 819, 138, 34],
  claim:        [258, 819, 138, 34],
} as const;

// biome-ignore format: a place a line
export const networkLayout = {
  rowsPerPage:  10,
  row:          (i: number): Rect => [40, 210 + 54 * i, 380, 52],
  online:       [ 60, 186],
  friendNumber: [260, 186, 120],
  whisper:      [ 50, 818,  89, 30, "networkmenu/button_whisper",     "Whisper"],
  add:          [144, 818,  80, 30, "networkmenu/button_addid",       "Add"],
  remove:       [230, 818,  83, 30, "networkmenu/button_remove",      "Remove"],
  block:        [320, 818,  69, 30, "networkmenu/button_block",       "Block"],
  guildName:    [ 75, 186, 260],
  guildLevel:   [360, 190],
  emptyNote:    [ 60, 280, 330],
  invite:       [ 74, 822, 131, 31, "networkmenu/button_guildinvite", "Invite"],
  leave:        [210, 822, 160, 31, "networkmenu/button_guildremove", "Leave / Remove"],
} as const;

// biome-ignore format: a place a line
export const chatLogLayout = {
  filters: {
    area:    [ 88, 214, 59, 24, "networkmenu/button_showarea",    "Area"],
    guild:   [149, 214, 59, 24, "networkmenu/button_showguild",   "Guild"],
    private: [210, 214, 71, 24, "networkmenu/button_showprivate", "Private"],
    system:  [284, 214, 65, 24, "networkmenu/button_showsystem",  "System"],
  },
  linesPerPage: 16,
  line:      (i: number): Spot => [70, 256 + 30 * i, 340],
  lineWidth: 330,
  area:      [ 62, 819, 72, 34, "networkmenu/button_area",    "Area"],
  party:     [135, 819, 74, 34, "networkmenu/button_party",   "Party"],
  guild:     [210, 819, 72, 34, "networkmenu/button_guild",   "Guild"],
  save:      [284, 819, 99, 34, "networkmenu/button_savelog", "Save Log"],
} as const;
