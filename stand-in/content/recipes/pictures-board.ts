// The skin of the mission board and of a mission's result, painted by the tables that place their controls.
import {
  boardCanvas,
  boardPlaces,
  boardTabSlots,
  categoryTabs,
  chapterTab,
  factCaptions,
} from "../../../src/ui/windows/board/geometry";
import { lootGrid, resultPlaces, resultSteps } from "../../../src/ui/windows/result/geometry";
import { box, circle, dark, flat, form, light, put, starPath, stroke, type Tone } from "../pictures/draw";
import { board, button, frame, ribbon, sheet, tube } from "../pictures/frames";
import { both, hang, type Picture } from "../pictures/gallery";
import { levelPill } from "../pictures/keeper-skin";
import { letters, textWidth } from "../pictures/letters";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/** A hollow in the paper, for what is laid into it. */
const bed = (x: number, y: number, w: number, h: number, r = 10): string =>
  flat(box(x, y, w, h, r), "Sand", 0.45) + stroke(box(x, y, w, h, r), "Bark", 1.6, 0.4);

const rule = (from: number, to: number, y: number): string => stroke(`M${from} ${y}H${to}`, "Sand", 2.4);
const pin = (x: number, y: number): string => form(circle(x, y, 6), "Honey", { line: 2 });

// The board --------------------------------------------------------------------------------------------------

function boardSkin(): string {
  const { leftPage, rightPage, list, chatLog, ruleIcon } = boardPlaces;
  const [left, , wide] = list;
  const facts = factCaptions.map(([words, top]) =>
    letters(words, left + 4, top + 21, { size: 20, tone: "Bark" }),
  );
  return (
    board(104, 26, 898, boardCanvas - 28, { r: 26 }) +
    sheet(...leftPage, 12) +
    sheet(...rightPage, 12) +
    bed(left - 8, list[1] - 6, wide + 16, list[3] + 12) +
    ribbon(left, 662, wide, 40, "Your Record", { tone: "Pine" }) +
    facts.join("") +
    [742, 818, 860, 908].map((y) => rule(left, left + wide, y)).join("") +
    bed(left - 8, ruleIcon[1] - 8, wide + 16, ruleIcon[3] + 16) +
    bed(chatLog[0], chatLog[1] - 2, chatLog[2], chatLog[3] + 4) +
    pin(leftPage[0] + 16, leftPage[1] + 16) +
    pin(leftPage[0] + leftPage[2] - 16, leftPage[1] + 16) +
    pin(rightPage[0] + 16, rightPage[1] + 16)
  );
}

/** Where the register's tabs lie on the board, evenly, though their places overlap and differ in height. */
const firstTab = 112;
const tabStep = 42.4;
const tabTall = 35;

/** A tab of the register, from 0: its head lies at the left, its foot under the page. The chosen one reaches further out. */
function tab(
  nth: number,
  [top, w]: readonly [top: number, w: number],
  caption: string,
  tone: Tone,
  look: "" | "_h" | "_i",
): string {
  const left = look === "_h" ? 2 : 10;
  const face = look === "_h" ? "Cream" : look === "_i" ? "#A8968A" : tone;
  const size = Math.min(22, (22 * (w - 22)) / textWidth(caption, 22));
  const y = firstTab + nth * tabStep - top;
  return (
    form(box(left, y, w + 20, tabTall, 11), face, { line: 2.6, depth: 0.6 }) +
    letters(caption, (left + w) / 2, y + tabTall / 2 + size * 0.34, {
      size,
      tone: look === "_i" ? "#6F5C5C" : "Ink",
      anchor: "middle",
    })
  );
}

const looks = ["", "_h", "_i"] as const;
const chapterTones: readonly Tone[] = ["Honey", light("Apricot", 0.15), light("Leaf", 0.2), "Sky"];
const categoryTones: readonly Tone[] = ["Rose", "Honey", "#C8A2DC", "#8FD0D8"];

const tabs: readonly Picture[] = [
  ...boardTabSlots.flatMap(([top, h], i) =>
    looks.map((look): Picture => {
      const tone = chapterTones[i % 4] ?? "Honey";
      const drawing = tab(i, [top, chapterTab.width], String(i + 1), tone, look);
      return [`missionwindow/tab_chapt${i + 1}${look}`, chapterTab.width, h, drawing];
    }),
  ),
  ...categoryTabs.flatMap(({ caption, place: [, top, w, h] }, i) =>
    looks.map(
      (look): Picture => [
        `missionwindow/tab_extra${i + 1}${look}`,
        w,
        h,
        tab(boardTabSlots.length + i, [top, w], caption, categoryTones[i] ?? "Rose", look),
      ],
    ),
  ),
];

const heading = (name: string, caption: string, tone: Tone): Picture => [
  `missionwindow/title_${name}`,
  427,
  50,
  ribbon(2, 5, 423, 42, caption, { tone, size: 23 }),
];

/** The same colours as the teams' banners in the arenas. */
const teamTones: readonly Tone[] = ["Brick", dark("Water", 0.15), "Moss", dark("Honey", 0.3), "Plum", "Bark"];

const badge = (name: string, caption: string, tone: Tone, mark: Sign): Picture => [
  `missionwindow/other_${name}`,
  96,
  28,
  form(box(1.5, 1.5, 93, 25, 12.5), tone, { line: 2, depth: 0.5 }) +
    sign(mark, caption ? 6 : 37, caption ? 4 : 3, caption ? 20 : 22) +
    letters(caption, 58, 19.5, { size: 16, anchor: "middle" }),
];

const allowed = (name: string, mark: Sign): Picture => [
  `missionwindow/allow_${name}`,
  32,
  32,
  form(circle(16, 16, 14.6), "Cream", { line: 2 }) + sign(mark, 5, 5, 22),
];

const chatMode = (name: string, mark: Sign, [, , w, h]: readonly [number, number, number, number]) =>
  both(
    `missionwindow/${name}`,
    w,
    h,
    (over) => button(0, 0, w, h, "", { tone: over ? "Honey" : "Sand" }) + sign(mark, w / 2 - 13, 4, 26),
  );

const boardPictures: readonly Picture[] = [
  ["missionwindow/missionwindow", boardCanvas, boardCanvas, boardSkin()],
  ...tabs,
  heading("summary", "Summary", "Pine"),
  heading("objective", "Objective", "Brick"),
  heading("team0", "Party", "Pine"),
  ...teamTones.map((tone, i) => heading(`team${i + 1}`, `Team ${i + 1}`, tone)),
  ["missionwindow/liststar", 32, 32, form(starPath(16, 17, 14.5), "Honey")],
  allowed("item", "potion"),
  allowed("mount", "boot"),
  allowed("change", "people"),
  allowed("revive", "heart"),
  allowed("coin", "coin"),
  badge("leader", "", "Honey", "crown"),
  badge("ready", "Ready", light("Leaf", 0.25), "tick"),
  badge("wait", "", "Sand", "hourglass"),
  ...chatMode("chatareabutton", "house", boardPlaces.chatArea),
  ...chatMode("chatmissionbutton", "flag", boardPlaces.chatRoom),
];

// The result -------------------------------------------------------------------------------------------------

function resultSkin(): string {
  const { grade, cell, takenCell, gil, rp, hint } = resultPlaces;
  const [left] = cell;
  const right = left + lootGrid.columns * resultSteps.cell;
  const marks: readonly Sign[] = ["clock", "heart", "sword", "people", "crown"];
  const grades = marks.map((mark, i) => {
    const top = grade[1] + i * resultSteps.grade;
    const isTotal = i === marks.length - 1;
    return (
      (isTotal
        ? flat(box(left - 6, top - 2, right - left + 12, 40, 12), "Honey", 0.4)
        : rule(left, right, top + 38)) + sign(mark, left + 4, top + 1, 34)
    );
  });
  const cells = (top: number, rows: number): string =>
    Array.from({ length: lootGrid.columns * rows }, (_, i) =>
      bed(
        left + (i % lootGrid.columns) * resultSteps.cell + 2,
        top + Math.floor(i / lootGrid.columns) * resultSteps.cell + 2,
        48,
        48,
      ),
    ).join("");
  const counter = ([x, y]: readonly [number, number], wide: number, word: string): string =>
    bed(x + 80 - wide, y - 10, wide, 60, 16) + letters(word, x + 34, y + 32, { size: 24, tone: "Bark" });
  return (
    frame(56, 30, 912, 690, 18, { r: 28 }) +
    stroke("M494 76V680", "Sand", 3) +
    // The banner of a pass lies between the ribbon and the grades.
    ribbon(left - 14, 8, right - left + 28, 54, "Mission Complete", { size: 27 }) +
    letters("Grades", left, grade[1] - 10, { size: 26, tone: "Pine" }) +
    grades.join("") +
    letters("Rewards", left, hint[1] + 24, { size: 26, tone: "Pine" }) +
    cells(cell[1], lootGrid.rows) +
    letters("Yours", left, takenCell[1] - 8, { size: 20, tone: "Pine" }) +
    cells(takenCell[1], 1) +
    counter(gil, 216, "Gil") +
    counter(rp, 200, "RP")
  );
}

function memberFrame(): string {
  const { memberFrame: own, expFill, level } = resultPlaces;
  return (
    form(box(1.5, 1.5, own[2] - 3, own[3] - 3, 16), "#FFFAF0", { depth: 0.4, ink: "Bark" }) +
    flat(circle(44.5, 47.5, 36), "Sand", 0.7) +
    levelPill([level[0] - own[0], level[1] - own[1]]) +
    tube(expFill[0] - own[0] + 3, expFill[1] - own[1] + 2, expFill[2] - 6, expFill[3] - 4)
  );
}

function chatFrame(): string {
  const { chatFrame: own, chatLines } = resultPlaces;
  const top = chatLines[1] - own[1];
  return (
    ribbon(20, 10, own[2] - 30, 52, "Chat", { tone: "Pine" }) +
    bed(36, top - 12, own[2] - 38, chatLines[3] + 24, 14)
  );
}

const word = (text: string, tone: Tone): string =>
  letters(text, 32, 24, { size: 25, tone, edge: "Ink", edgeWidth: 2.4, anchor: "middle" });

/** A broad banner with three signs, the middle one in front. */
function title(
  name: string,
  [left, middle, right]: readonly [Sign, Sign, Sign],
  tone: Tone,
  glad: boolean,
): Picture {
  const sparkle = [
    [38, 40, 18],
    [602, 34, 20],
    [150, 20, 11],
    [486, 18, 12],
  ]
    .map(([x = 0, y = 0, r = 0]) => form(starPath(x, y, r, 5, 0.5, x), "Cream"))
    .join("");
  const drawing =
    ribbon(40, 46, 560, 84, "", { tone }) +
    sign(left, 150, 32, 100) +
    sign(right, 390, 32, 100) +
    sign(middle, 250, 8, 140);
  return [`title/${name}`, 640, 160, drawing + (glad ? sparkle : "")];
}

const resultPictures: readonly Picture[] = [
  ["complete/window", resultPlaces.window[2], resultPlaces.window[3], resultSkin()],
  ["complete/player_bar", resultPlaces.memberFrame[2], resultPlaces.memberFrame[3], memberFrame()],
  ["complete/chat_bar", resultPlaces.chatFrame[2], resultPlaces.chatFrame[3], chatFrame()],
  [
    "complete/levelup",
    128,
    105,
    form(starPath(64, 48, 46, 12, 0.8), "Honey", { line: 3 }) +
      letters("Lv", 54, 57, { size: 30, tone: "Cream", edge: "Brick", anchor: "middle" }) +
      put(sign("arrowRight", -20, -20, 40), { x: 84, y: 47, turn: -90 }),
  ],
  ...both(
    "complete/button_chat",
    49,
    43,
    (over) => button(0, 0, 49, 43, "", { over }) + sign("letter", 10, 6, 29),
  ),
  ...both("complete/button_guild", 95, 42, (over) => button(0, 0, 95, 42, "Guild", { over })),
  ...both("complete/button_mission", 133, 42, (over) =>
    button(0, 0, 133, 42, "To Camp", { over, tone: "Leaf" }),
  ),
  [
    "complete/randomitem",
    52,
    52,
    form(box(4, 4, 44, 44, 10), "Plum") + letters("?", 26, 38, { size: 34, tone: "Cream", anchor: "middle" }),
  ],
  ["complete/button_reward_h", 52, 52, stroke(box(2, 2, 48, 48, 10), "Honey", 4)],
  ["complete/button_reward_i", 52, 52, flat(box(2, 2, 48, 48, 10), "Sand", 0.55)],
  ["complete/exp", 64, 32, word("EXP", "Honey")],
  ["complete/rp", 64, 32, word("RP", "Sky")],
  [
    "complete/stamp",
    64,
    64,
    flat(circle(32, 32, 28), "Cream", 0.55) +
      stroke(circle(32, 32, 28), "Brick", 4) +
      stroke(circle(32, 32, 22), "Brick", 1.5) +
      stroke("M20 33L29 42L45 23", "Brick", 6),
  ],
  ["complete/gil", 64, 32, word("Gil", "Cream")],
  title("missioncomplete", ["star", "crown", "star"], "Brick", true),
  title("youwin", ["sword", "crown", "sword"], "Leaf", true),
  title("youlose", ["sword", "skull", "sword"], "Water", false),
  title("failed", ["cross", "flag", "cross"], "Plum", false),
];

export const recipe: Recipe = {
  name: "pictures-board",
  make: (out) => hang(out, [...boardPictures, ...resultPictures]),
};
