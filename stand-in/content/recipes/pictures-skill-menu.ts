// The character window's skill menu: one page for each tree of each race, and one for the emotes.
import { type RaceCode, RaceCodes, Races } from "../../../src/game/rules/characters/races";
import {
  backgroundOf,
  emoteTab,
  gameWindowTabs,
  skillLayout,
} from "../../../src/ui/windows/character/geometry";
import { box, dark, flat, form, light, poly, put, stroke, type Tone } from "../pictures/draw";
import { ribbon } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters } from "../pictures/letters";
import { background, litTabs, page, tab, tabsOf } from "../pictures/side-panel";
import type { Recipe } from "../recipe";

// biome-ignore format: a table
const raceTones: Readonly<Record<RaceCode, Tone>> = {
  rab: "Rose", wlf: "#7F9CC4", cat: "Apricot", mnk: "#D9A441", pgn: "Water", shp: "#C8A2DC",
  mol: "#B58562", chm: "Leaf", bat: "#9A6C94", pnd: "Moss", bsn: "Brick", whl: "#5F8FC9",
};

/**
 * The page, its tabs and the open tab all start from this height; the open tab would no longer
 * meet the page if one of them used another.
 */
const pageTop = 156;
const pageBottom = 872;
/**
 * The order counts: the place in this list gives the number in the open tab's file name.
 */
const tabs = [...gameWindowTabs.skill];

/** A faint band for each row of skills. */
const shelves = (tone: Tone): string =>
  Array.from({ length: skillLayout.rows }, (_, i) =>
    flat(box(46, skillLayout.cell(i + 1, 1)[1] - 4, 360, 72, 14), light(tone, 0.5), 0.3),
  ).join("");

/**
 * Null means that no tab is drawn as open. The open one is a picture of its own, laid over the
 * strip, so one page serves whichever tab is chosen. The shelves come after the page, or its paper
 * would hide them.
 */
const treePage = (tone: Tone, title: string): string =>
  page(pageTop, pageBottom) +
  tabsOf("skill", pageTop, null) +
  shelves(tone) +
  ribbon(118, 824, 222, 38, title, { tone: dark(tone, 0.2), size: 18 });

/** The client lays a badge with the points on these, as long as there are any. */
const pointBeds = (
  [
    [skillLayout.basicPoints, "Skill"],
    [skillLayout.cPoints, "Skill C"],
  ] as const
)
  .map(
    ([[x, y, w], name]) =>
      form(box(x + 2, y + 3, w - 4, 30, 15), "#57404F", { line: 2.6, depth: 0 }) +
      letters("0", x + w / 2, y + 25, { size: 20, tone: "Sand", anchor: "middle" }) +
      letters(name, x + w / 2, y + 51, { size: 14, tone: "Cream", anchor: "middle" }),
  )
  .join("");

/**
 * One background for each pair of race and tree. The emote tab is left out because its page is the
 * same for every race and is made once, among the pieces. The race's name in small letters goes
 * into the path, so renaming a race also renames its files.
 */
const trees = RaceCodes.flatMap((race) => {
  const { name } = Races[race];
  const tone = raceTones[race];
  return tabs
    .filter(([key]) => key !== emoteTab)
    .map(([key, control]) =>
      background(backgroundOf(key, name.toLowerCase()), tone, treePage(tone, control[5]) + pointBeds),
    );
});

/**
 * The tabs are drawn in the window's coordinates. Shifting one back by the strip's corner brings
 * it into the small picture, and the rest falls outside.
 */
const [stripX, stripY, stripWidth, stripHeight] = skillLayout.strip;

/** The strip only holds the open tab, down to the page's edge. */
const openTabs = tabs.map(
  ([, control], i): Picture => [
    `gamewindow/skillmenu/skillmenu_state${i + 1}`,
    stripWidth,
    stripHeight,
    put(tab(control, pageTop, true), { x: -stripX, y: -stripY }),
  ],
);

/**
 * The line is 4 wide round a box from 2.5 to 61.5, so it reaches from 0.5 to 63.5 and just fits
 * the picture of 64. The little arrow is drawn round its own middle and then put into the lower
 * right corner.
 */
const upgrade = (tone: Tone): string =>
  stroke(box(2.5, 2.5, 59, 59, 11), tone, 4) +
  put(form(poly(0, -11, 11, 1, 5, 1, 5, 10, -5, 10, -5, 1, -11, 1), tone, { line: 2.4 }), { x: 50, y: 51 });

const pieces: readonly Picture[] = [
  background(backgroundOf(emoteTab, ""), "Honey", treePage("Apricot", "Emotes") + pointBeds),
  ...openTabs,
  ...litTabs("skill"),
  [
    "gamewindow/skillmenu/skillmenu_line",
    61,
    17,
    stroke("M2 11H59", "Bark", 6) + stroke("M2 11H59", "Sand", 2.4),
  ],
  ["gamewindow/skillmenu/button_upgrade", 64, 64, upgrade("Leaf")],
  ["gamewindow/skillmenu/button_upgrade_h", 64, 64, upgrade(light("Honey", 0.2))],
];

export const recipe: Recipe = {
  name: "pictures-skill-menu",
  make: (out) => hang(out, [...trees, ...pieces], 76),
};
