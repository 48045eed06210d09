// The character window's item, quest and network menus.
import { type StatKey, StatKeys } from "../../../src/game/rules/characters/characters";
import { StatMarks } from "../../../src/game/rules/characters/stat-help";
import {
  backgroundOf,
  bagLayout,
  chatLogLayout,
  type DropTarget,
  dailyLayout,
  networkLayout,
  pagerLayout,
  questLayout,
  type Rect,
  radarPoint,
  recipeLayout,
  sheetLayout,
  type Tab,
} from "../../../src/ui/windows/character/geometry";
import { box, circle, flat, form, light, poly, put, stroke, type Tone } from "../pictures/draw";
import { button, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters } from "../pictures/letters";
import {
  background,
  buttonCut,
  caption,
  carving,
  cut,
  litTabs,
  page,
  pager,
  paintedButton,
  paper,
  rule,
  tabsOf,
  well,
  wood,
} from "../pictures/side-panel";
import { gem, type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

const times = (count: number, draw: (i: number) => string): string =>
  Array.from({ length: count }, (_, i) => draw(i)).join("");
const backgroundFor = (tab: Tab, tone: Tone, body: string): Picture =>
  background(backgroundOf(tab, ""), tone, body);

// The item menu ---------------------------------------------------------------------------------------------

// biome-ignore format: a table
const statSigns: Readonly<Record<StatKey, Sign>> = {
  atk: "sword", def: "shield", agi: "boot", vit: "heart", mag: "flame", cha: "smile", tal: "gear", lck: "clover",
};

// biome-ignore format: a table
const wornPlaces: readonly (readonly [name: string, sign: Sign])[] = [
  ["weapon", "sword"], ["armor", "shield"], ["accessory", "crown"], ["boots", "boot"], ["trinket", "feather"], ["pet", "paw"],
];

const emptyPlace = (at: Rect, mark: Sign): string =>
  well(at) + put(sign(mark, at[0] + 15, at[1] + 15, 34), { opacity: 0.3 });

function statRow(key: StatKey, i: number): string {
  const [x, y, size] = sheetLayout.statButton(i);
  const [valueX, valueY] = sheetLayout.statValue(i);
  return (
    flat(box(x - 3, y + 1, 166, size - 2, 15), "Sand", i % 2 ? 0.25 : 0.5) +
    sign(statSigns[key], x + 2, y + 2, size - 4) +
    caption(StatMarks[key], valueX - 42, valueY + 16, 15)
  );
}

function radarBed(): string {
  const [x, y, w, h] = sheetLayout.radar;
  const ring = (radius: number): string => poly(...StatKeys.flatMap((_, i) => radarPoint(i, radius)));
  const axis = (key: StatKey, i: number): string => {
    const [markX, markY] = radarPoint(i, i % 4 === 2 ? 87 : 86);
    return (
      stroke(`M0 0L${radarPoint(i, 75).join(" ")}`, "Bark", 1.2, 0.3) +
      sign(statSigns[key], markX - 10, markY - 10, 20)
    );
  };
  return put(
    form(ring(75), "#F8E8C6", { line: 2, depth: 0, ink: "#B98F62" }) +
      stroke(ring(50) + ring(25), "Bark", 1.2, 0.3) +
      StatKeys.map(axis).join(""),
    { x: x + w / 2, y: y + h / 2 },
  );
}

function figures(): string {
  const { speed, weight, exp } = sheetLayout;
  return (
    sign("wind", exp[0] - 24, speed[1] + 1, 19) +
    sign("bag", exp[0] - 24, weight[1] + 1, 19) +
    caption("EXP", exp[0] - 6, exp[1] + 16, 14, "end")
  );
}

/** The tools beside the bag, each in a square of 32 around the origin. */
const toolSigns = {
  trash:
    form("M-8 -4H8L6.500 11H-6.500Z", "Stone", { line: 2 }) +
    form(box(-10.5, -9, 21, 5, 2), "Stone", { line: 2 }) +
    stroke("M-3 -9.500V-12H3V-9.500M-2.800 0V7M2.800 0V7", "Ink", 1.8),
  splitHalf: letters("½", 0, 7, { size: 23, anchor: "middle" }),
  splitOne: letters("1", 0, 7.5, { size: 25, anchor: "middle" }),
  padlock: sign("lock", -12, -12, 24),
} as const;
type Tool = keyof typeof toolSigns;

function knob(name: Tool, tone: Tone): string {
  const [x, y, w, h] = bagLayout[name].hit;
  return put(form(box(-15, -15, 30, 30, 9), tone, { line: 2.4, depth: 0.6 }) + toolSigns[name], {
    x: x + w / 2,
    y: y + h / 2,
  });
}

/** A tool's own picture. Lit, it says in a word what a drop will do. */
function toolCut(name: Tool, tone: Tone, ending = "_h"): Picture {
  const { control, hit }: DropTarget = bagLayout[name];
  const [x, y, w, , , text] = control;
  const tag = text
    ? form(box(x + 1, hit[1] + 5, 44, 22, 8), "Cream", { line: 2, depth: 0.3 }) +
      letters(text, x + 23, hit[1] + 21, { size: 13, anchor: "middle" })
    : "";
  // The picture ends before the knob's right edge does, so only the knob's face is lit.
  const face = `<svg x="${x}" y="${y}" width="${w}" height="80" viewBox="${x} ${y} ${w} 80">${knob(name, tone)}</svg>`;
  return cut(control, put(face + tag, { x: -x, y: -y }), ending);
}

function purse([x, y]: readonly [number, number], left: number, coin: string, name: string): string {
  const right = x + 24;
  return (
    form(box(left, y - 3, right - left, 32, 12), "#57404F", { line: 2.6, depth: 0 }) +
    put(coin, { x: left + 2, y: y + 13 }) +
    letters(name, right - 6, y + 43, { size: 13, tone: "Cream", anchor: "end" })
  );
}

const bagTop = 579;
const bagBottom = 890;

const itemMenu = backgroundFor(
  "items",
  "Honey",
  page(128, 530) +
    caption("Stats", 150, 155, 16) +
    StatKeys.map(statRow).join("") +
    radarBed() +
    figures() +
    rule(454, 190) +
    wornPlaces.map(([, mark], i) => emptyPlace(sheetLayout.worn(i), mark)).join("") +
    stroke(box(40, bagTop, 364, bagBottom - bagTop, 12), "Ink", 5) +
    sheet(40, bagTop, 364, bagBottom - bagTop, 12) +
    tabsOf("item", bagTop, "items") +
    times(30, (i) => well(bagLayout.cell(i))) +
    (["trash", "splitHalf", "splitOne"] as const).map((name) => knob(name, "Cream")).join("") +
    purse(sheetLayout.gil, 30, sign("coin", -14, -14, 28), "Gil") +
    purse(sheetLayout.jil, 174, gem(0, -1, 12, "Water"), "Jil"),
);

function recipeBook(): Picture {
  const [x, y, w, h] = recipeLayout.book;
  const body =
    wood() +
    stroke(box(40, bagTop, 374, 316, 12), "Ink", 5) +
    sheet(40, bagTop, 374, 316, 12) +
    tabsOf("item", bagTop, "recipe") +
    times(recipeLayout.perPage, (i) => well(recipeLayout.cell(i))) +
    pager(recipeLayout) +
    paintedButton(recipeLayout.remove, { tone: "Rose" });
  return ["gamewindow/itemmenu/recipemenu_paged", w, h, put(body, { x: -x, y: -y })];
}

/** Only its right part is painted: the sort button lies over the rest. */
const fashionSwitch = (tone: Tone): string =>
  form(box(52, 1.2, 56, 24.6, 11), tone, { line: 2, depth: 0.6 }) + sign("mask", 68, 1, 24);

const pointsBadge = (tone: Tone): string =>
  form(box(2, 3, 63, 30, 15), tone, { line: 2.6 }) + stroke("M16 8H51", "Snow", 2, 0.55);

const itemPieces: readonly Picture[] = [
  itemMenu,
  recipeBook(),
  ...litTabs("item"),
  cut(sheetLayout.fashion, fashionSwitch("Sand"), ""),
  cut(sheetLayout.fashion, fashionSwitch(light("Rose", 0.3))),
  ["gamewindow/itemmenu/bonusbar", 67, 40, pointsBadge(light("Leaf", 0.2))],
  ["gamewindow/itemmenu/bonusbarc", 67, 40, pointsBadge("Sky")],
  buttonCut(recipeLayout.remove, { tone: "Rose" }),
  toolCut("trash", "Rose"),
  toolCut("splitHalf", "Honey"),
  toolCut("splitOne", "Honey"),
  toolCut("padlock", "Honey"),
  toolCut("padlock", "Cream", ""),
  ...wornPlaces.map(
    ([name, mark]): Picture => [
      `gamewindow/itemmenu/slot_${name}`,
      64,
      64,
      well([0, 0, 64, 64], 2) + sign(mark, 12, 12, 40),
    ],
  ),
  ...StatKeys.map(
    (key): Picture => [
      `gamewindow/itemmenu/stat_${StatMarks[key].toLowerCase()}`,
      32,
      32,
      sign(statSigns[key], 0, 0, 32),
    ],
  ),
];

// The quest and network menus -------------------------------------------------------------------------------

const pageTop = 156;
const pageBottom = 872;

const menuPage = (menu: "quest" | "network", open: Tab): string =>
  page(pageTop, pageBottom) + tabsOf(menu, pageTop, open) + carving(916);

const titleBand = ([x, y, w]: readonly [number, number, number], h = 40): string =>
  form(box(x - 6, y - 2, w + 12, h + 4, 14), light("Leaf", 0.55), { line: 2.4, depth: 0.4, ink: "Moss" });

const heading = (mark: Sign, [x, y, w]: Rect): string =>
  sign(mark, x - 4, y - 42, 32) + stroke(`M${x} ${y - 7}H${x + w}`, "Sand", 2.5);

const questTexts =
  titleBand(questLayout.title) +
  heading("scroll", questLayout.summary) +
  heading("flag", questLayout.objective);

const questPieces: readonly Picture[] = [
  backgroundFor(
    "mission",
    "Leaf",
    menuPage("quest", "mission") + questTexts + paintedButton(questLayout.quit, { tone: "Rose" }),
  ),
  backgroundFor(
    "quest",
    "Leaf",
    menuPage("quest", "quest") + questTexts + paintedButton(questLayout.abandon, { tone: "Rose" }),
  ),
  backgroundFor(
    "daily",
    "Leaf",
    menuPage("quest", "daily") +
      titleBand(dailyLayout.dailyHeading, 28) +
      titleBand(dailyLayout.bossHeading, 28),
  ),
  ...litTabs("quest"),
  buttonCut(questLayout.quit, { tone: "Rose" }),
  buttonCut(questLayout.abandon, { tone: "Rose" }),
];

const rows = times(networkLayout.rowsPerPage, (i) => {
  const [x, y, w, h] = networkLayout.row(i);
  return flat(box(x, y, w, h, 12), "Sand", i % 2 ? 0.22 : 0.45);
});

const { whisper, add, remove, block, invite, leave, online, friendNumber, guildName, guildLevel } =
  networkLayout;
const friendButtons = [whisper, add, remove, block];
const chatButtons = [chatLogLayout.area, chatLogLayout.party, chatLogLayout.guild, chatLogLayout.save];

const chatLines =
  flat(box(paper.left + 26, 248, 362, 492, 12), "Sand", 0.25) +
  caption("Show", 88, 205, 14) +
  Object.values(chatLogLayout.filters)
    .map(
      ([x, y, w, h, , text]) =>
        flat(box(x + 1, y + 1, w - 2, h - 2, 9), "Sand", 0.7) +
        caption(text, x + w / 2, y + 16.5, 13, "middle"),
    )
    .join("");

const presence = (tone: Tone, mark: Sign): string =>
  form(circle(15.5, 15.5, 14), tone, { line: 2.2 }) + sign(mark, 5.5, 5.5, 20);

const networkPieces: readonly Picture[] = [
  backgroundFor(
    "friends",
    "Sky",
    menuPage("network", "friends") +
      sign("smile", online[0] - 27, online[1] - 2, 22) +
      caption("ID", friendNumber[0] + friendNumber[2], friendNumber[1] - 3, 13, "end") +
      rows +
      pager(pagerLayout) +
      friendButtons.map((control) => paintedButton(control)).join(""),
  ),
  backgroundFor(
    "guild",
    "Sky",
    menuPage("network", "guild") +
      sign("flag", guildName[0] - 32, guildName[1] - 6, 28) +
      caption("Lv", guildLevel[0] + 9, guildLevel[1] - 5, 13, "middle") +
      rows +
      pager(pagerLayout),
  ),
  backgroundFor(
    "chatlog",
    "Sky",
    menuPage("network", "chatlog") +
      chatLines +
      pager(pagerLayout) +
      chatButtons.map((control) => paintedButton(control)).join(""),
  ),
  ...litTabs("network"),
  ...[...friendButtons, ...chatButtons, invite].map((control) => buttonCut(control)),
  buttonCut(invite, { over: false }),
  buttonCut(leave, { tone: "Rose" }),
  buttonCut(leave, { tone: "Rose", over: false }),
  [
    "gamewindow/networkmenu/button_list_h",
    380,
    52,
    button(0, 0, 380, 52, "", { tone: light("Honey", 0.5), r: 12 }),
  ],
  ["gamewindow/networkmenu/button_onlineicon", 31, 31, presence("Leaf", "smile")],
  ["gamewindow/networkmenu/button_offlineicon", 31, 31, presence("Stone", "moon")],
];

export const recipe: Recipe = {
  name: "pictures-character",
  make: (out) => hang(out, [...itemPieces, ...questPieces, ...networkPieces], 84),
};
