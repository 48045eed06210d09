// What the signs of the character window's skin say.
import type { TextKey } from "../../../core/text";
import { RaceCodes, raceWord } from "../../../game/rules/characters/races";
import type { NamedArea, Signs } from "../shared/signs";
import {
  backgroundOf,
  chatLogLayout,
  emoteTab,
  gameWindowTabs,
  headLayout,
  type Menu,
  networkLayout,
  pagerLayout,
  panelSize,
  questLayout,
  type Rect,
  radarPoint,
  recipeLayout,
  type Spot,
  sheetLayout as sheet,
  skillLayout,
  type Tab,
} from "./geometry";

const statNames: readonly TextKey[] = [
  "โจมตี",
  "ป้องกัน",
  "ว่องไว",
  "พลังชีวิต",
  "เวทมนตร์",
  "เสน่ห์",
  "พรสวรรค์",
  "โชค",
];

/** A text of the window's with the sign before it. */
const before = (name: TextKey, [x, y, w = 60]: Spot, reach = 34): NamedArea => [
  name,
  x - reach,
  y - 2,
  w + reach,
  24,
];

const money = (name: TextKey, [x, y]: readonly [number, number], left: number): NamedArea => [
  name,
  left,
  y - 3,
  x + 24 - left,
  32,
];

/** A control there says its own name. */
const control = ([x, y, w, h]: Rect): NamedArea => [null, x, y, w, h];
const tabsOf = (menu: Menu): NamedArea[] => [...gameWindowTabs[menu].values()].map(control);
const pageNumber = ([x, y]: Spot): NamedArea => ["หน้า", x - 38, y, 53, 40];

const head: readonly NamedArea[] = [
  before("เผ่า", headLayout.race, 55),
  before("กิลด์", headLayout.guild, 60),
  // A leaf is carved into the wood.
  [null, 200, 890, 60, 50],
];

function radar(): NamedArea[] {
  const [x, y, w, h] = sheet.radar;
  return statNames.map((name, i) => {
    const [dx, dy] = radarPoint(i, 86);
    return [name, x + w / 2 + dx - 12, y + h / 2 + dy - 12, 24, 24];
  });
}

const heading = (name: TextKey, [x, y]: Rect): NamedArea => [name, x - 6, y - 42, 40, 34];
const questTexts = [
  ...tabsOf("quest"),
  heading("เรื่องย่อ", questLayout.summary),
  heading("สิ่งที่ต้องทำ", questLayout.objective),
];

const treeNames: readonly TextKey[] = ["สกิลพื้นฐาน", "สกิล A", "สกิล B", "สกิล C", "ท่าทาง"];
const points = (name: TextKey, [x, y, w]: Rect): NamedArea => [name, x, y, w, 60];
const tree = (tab: number): NamedArea[] => [
  ...tabsOf("skill"),
  [treeNames[tab] ?? "ท่าทาง", 118, 824, 222, 38],
  points("แต้มสกิล", skillLayout.basicPoints),
  points("แต้มสกิล C", skillLayout.cPoints),
];

const pages: Readonly<Partial<Record<Tab, readonly NamedArea[]>>> = {
  items: [
    ["สเตตัส", 146, 134, 40, 30],
    ...statNames.map((_, i) => control(sheet.statButton(i))),
    ...statNames.slice(2).map((_, i) => control(sheet.worn(i))),
    ...tabsOf("item"),
    ...radar(),
    before("ความเร็ว", sheet.speed, 60),
    before("น้ำหนัก", sheet.weight, 60),
    money("Gil ของคุณ", sheet.gil, 30),
    money("Jil ของคุณ", sheet.jil, 174),
  ],
  mission: questTexts,
  quest: questTexts,
  daily: tabsOf("quest"),
  friends: [
    ...tabsOf("network"),
    pageNumber(pagerLayout.number),
    before("เพื่อนที่ออนไลน์", networkLayout.online),
  ],
  guild: [...tabsOf("network"), pageNumber(pagerLayout.number), before("กิลด์", networkLayout.guildName)],
  chatlog: [
    ...tabsOf("network"),
    ["ข้อความที่แสดง", 84, 186, 60, 26],
    ...Object.values(chatLogLayout.filters).map(control),
    pageNumber(pagerLayout.number),
  ],
};

const sheetOf = (tab: Tab, parts: readonly NamedArea[] = [], race = ""): [string, Signs[string]] => [
  `gamewindow/${backgroundOf(tab, race)}`,
  [[0, 0, panelSize.width, panelSize.height], ...head, ...parts],
];

/** What the chat log can show. */
export const filterNames = {
  area: "แชทพื้นที่",
  guild: "แชทกิลด์",
  private: "กระซิบ",
  system: "ข้อความระบบ",
} as const satisfies Record<keyof typeof chatLogLayout.filters, TextKey>;

export const characterSigns: Signs = Object.fromEntries([
  ...Object.entries(pages).map(([tab, parts]) => sheetOf(tab as Tab, parts)),
  ...RaceCodes.flatMap((race) => [0, 1, 2, 3].map((tab) => sheetOf(tab, tree(tab), raceWord(race)))),
  sheetOf(emoteTab, tree(emoteTab)),
  [
    "gamewindow/itemmenu/recipemenu_paged",
    [recipeLayout.book, ...tabsOf("item"), pageNumber(recipeLayout.number)],
  ],
  ...treeNames.map((_, i) => [
    `gamewindow/skillmenu/skillmenu_state${i + 1}`,
    [skillLayout.strip, ...tabsOf("skill")],
  ]),
  ...Object.entries(filterNames).map(([kind, name]) => [`gamewindow/networkmenu/button_show${kind}`, name]),
  ["gamewindow/networkmenu/button_onlineicon", "ออนไลน์"],
  ["gamewindow/networkmenu/button_offlineicon", "ออฟไลน์"],
]);

export const tabNames: Readonly<Record<Tab, TextKey>> = {
  items: "ไอเทม",
  recipe: "สมุดสูตร",
  ...treeNames,
  mission: "ภารกิจ",
  quest: "เควส",
  daily: "เควสรายวัน",
  friends: "เพื่อน",
  guild: "กิลด์",
  chatlog: "ประวัติแชท",
};
