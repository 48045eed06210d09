// The skins of the guild window, the auction house and the players' stalls.
import { auctionTopics } from "../../../src/game/rules/economy/auctions";
import {
  auctionColumns,
  auctionMenus,
  auctionMoney,
  auctionPlaces,
  menuLineStep,
  statsAcross,
} from "../../../src/ui/windows/npc/auction/geometry";
import {
  guildMoney,
  guildPlaces,
  memberMenu,
  registerPlaces,
  summaryStep,
} from "../../../src/ui/windows/npc/guild/geometry";
import { stallMoney, stallPlaces } from "../../../src/ui/windows/npc/stalls/geometry";
import { circle, form, poly, type Tone } from "../pictures/draw";
import { button } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import {
  background,
  bagBeds,
  bed,
  buttonBed,
  caption,
  captionButton,
  card,
  cellBed,
  chatBed,
  closeBed,
  closeHover,
  counter,
  heading,
  levelPill,
  moneyBeds,
  pageArrow,
  panel,
  pressedButton,
  purse,
  statBeds,
  withHover,
} from "../pictures/keeper-skin";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/** Its second look is also that of the current one. */
const tab = (path: string, w: number, h: number, text: string): Picture[] =>
  withHover(path, w, h, (over) => button(0, 0, w, h, text, { tone: over ? "Honey" : "Sand", size: 16 }));

/**
 * The window and the register sheet are both drawn in the coordinates of their geometry, while
 * tabs, arrows and buttons start at their own corner. This must not be called while the module
 * loads: it uses capital, a const declared further down, which would still be unset.
 */
function guild(): Picture[] {
  const at = guildPlaces;
  // The order is the order of the lines in the summary, from the top down. Values written beside
  // them by place have to follow the same order.
  const figures = ["Members", "Total Level", "Guild Money", "Achievements", "Guild Items", "Alliance"];
  // The key becomes part of the picture's path and the value is the word painted on it, and the
  // two need not agree: recipe shows "Bosses" and achievement shows "Lv". Change a word freely,
  // but a changed key renames the file.
  const tabs = {
    members: "Members",
    achievement: "Lv",
    shop: "Shop",
    recipe: "Bosses",
    register: "Found",
  };
  const { sheet, preview, backgrounds, emblems } = registerPlaces;
  // Leave, register and manage are all cut to the size of at.leave, so a change there resizes the
  // three. Register draws its second look with pressedButton instead of a change of tone. The menu
  // entries have no place in the window, so they pass a rectangle at 0, 0 that carries only their
  // size.
  return [
    background(
      "guildwindow/guildwindow",
      at.background,
      panel(150, 964),
      heading(236, 270, "Guild", "Plum"),
      closeBed(at.close),
      moneyBeds(guildMoney),
      card(at.summary),
      bed(at.emblem),
      levelPill(at.level),
      ...figures.map((text, i) => {
        // The first figure stands at at.value[1] itself and each later one a summaryStep lower, so
        // "Alliance", with i = 5, stands five steps down.
        const y = at.value[1] + i * summaryStep;
        // The bed covers y + 1 to y + 25 and the text's baseline is at y + 19, inside it. A
        // summaryStep below 24 would make the beds overlap.
        return bed([186, y + 1, 312, 24]) + caption(text, 198, y + 19, { size: 15 });
      }),
      card(at.board),
      card(at.giving),
      caption("Give Gil", at.giving[0] + 20, at.giving[1] + 34),
      chatBed(at.chat),
    ),
    background(
      "guildwindow/register",
      sheet,
      card(sheet),
      caption("Found a Guild", sheet[0] + sheet[2] / 2, sheet[1] + 44, { size: 24, anchor: "middle" }),
      bed(preview),
      caption("Shield", backgrounds[0], backgrounds[1] - 12),
      caption("Emblem", emblems[0], emblems[1] - 14),
      bed([emblems[0] - 6, emblems[1] - 6, 328, 136]),
    ),
    closeHover("guildwindow"),
    ["guildwindow/pageback", 85, 57, pageArrow([0, 0], false)],
    ["guildwindow/pagenext", 85, 57, pageArrow([0, 0], true)],
    ...Object.entries(tabs).flatMap(([key, text]) => tab(`guildwindow/tab_${key}`, 96, 40, text)),
    ...captionButton("guildwindow/button_leave", at.leave, "Leave", "Sand"),
    ...withHover("guildwindow/button_register", at.leave[2], at.leave[3], (pressed) =>
      pressed ? pressedButton(at.leave, "Found") : button(0, 0, at.leave[2], at.leave[3], "Found"),
    ),
    ...captionButton("guildwindow/button_manage", at.leave, "Manage", "Sand"),
    ...memberMenu.entries.flatMap((entry) =>
      captionButton(`guildwindow/menu_${entry}`, [0, 0, memberMenu.width, memberMenu.height], capital(entry)),
    ),
    ...captionButton("guildwindow/buy", at.buy, "Buy", "Leaf"),
    ...captionButton("guildwindow/buy_off", at.buy, "Buy", "Stone"),
  ];
}

// biome-ignore format: in the order of the topics
const topicSigns: readonly Sign[] = [
  "sword", "shield", "crown", "boot", "clover", "paw", "wing", "mug", "rock", "scroll", "bag",
];

// biome-ignore format: a mark a line
const marks: readonly (readonly [name: string, sign: Sign, tone: Tone])[] = [
  ["result_won",   "tick",      "Leaf"],
  ["result_sold",  "coin",      "Leaf"],
  ["result_lose",  "cross",     "Stone"],
  ["result_nobid", "hourglass", "Stone"],
  ["star_highbid", "star",      "Leaf"],
  ["star_outbid",  "cross",     "Apricot"],
  ["star_bid",     "star",      "Sand"],
  ["star_nobid",   "clock",     "Cream"],
];

/**
 * Unlike indexing, charAt gives an empty string for an empty word, so such a word comes back empty
 * and nothing throws.
 */
const capital = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1);

/**
 * The window holds the still parts, and whatever changes with the state of the house is a picture
 * of its own: tabs, topic signs, sort arrows, result marks, action buttons and menus.
 */
function auction(): Picture[] {
  const at = auctionPlaces;
  // The four share the one place at.action, so they come out equal in size. As with the guild's
  // tabs, the key names the file and the word may differ: edit reads "Manage" and remove reads
  // "Result".
  const actions = { sell: "Sell", edit: "Manage", openbid: "Bid", remove: "Result" };
  // Topic signs are matched to auctionTopics by position, so a new topic needs its sign at the
  // same index. In the marks, a sign of 20 set in by 6 has its middle at 16, the centre of the
  // disc. Menu lines start 15 below at.line[1] and go down by menuLineStep, which keeps them level
  // with text placed by the same geometry.
  return [
    background(
      "auction/auction_window",
      at.background,
      panel(84, 1038),
      heading(180, 400, "Auction House", "Water"),
      closeBed(at.close),
      moneyBeds(auctionMoney),
      buttonBed(at.topic, "", "Sand"),
      buttonBed(at.refresh, "", "Sand"),
      sign("turnRight", at.refresh[0] + 13, at.refresh[1] + 5, 28),
      ...auctionColumns.map(
        ([, [x, y, w, h], text]) =>
          bed([x, y, w, h]) + caption(text, x + w / 2, y + 22, { size: 14, anchor: "middle" }),
      ),
      pageArrow(at.pageBack, false),
      pageArrow(at.pageNext, true),
      card(at.entry),
      cellBed(at.icon),
      statBeds(at.stat, statsAcross, 46),
      bagBeds(at.bag),
    ),
    closeHover("auction"),
    ...["All", "My Bids", "My Sales"].flatMap((text, i) => tab(`auction/tab${i + 1}`, 110, 40, text)),
    ...auctionTopics.map(
      (topic, i): Picture => [`auction/type_${topic}`, 32, 32, sign(topicSigns[i], 1, 1, 30)],
    ),
    ["auction/sort_up", 16, 16, form(poly(2, 13, 8, 3, 14, 13), "Brick", { line: 1.5 })],
    ["auction/sort_down", 16, 16, form(poly(2, 3, 8, 13, 14, 3), "Brick", { line: 1.5 })],
    ...marks.map(
      ([name, mark, tone]): Picture => [
        `auction/${name}`,
        32,
        32,
        form(circle(16, 16, 14), tone, { line: 2 }) + sign(mark, 6, 6, 20),
      ],
    ),
    ...Object.entries(actions).flatMap(([key, text]) =>
      captionButton(`auction/button_${key}`, at.action, text),
    ),
    ...Object.entries(auctionMenus).map(([menu, lines]) =>
      background(
        `auction/menu_${menu}`,
        at.menu,
        card(at.menu),
        // The client writes the word below.
        ...lines.map((text, i) =>
          caption(text, at.lineWord[0], at.line[1] + 15 + i * menuLineStep, { size: 12 }),
        ),
      ),
    ),
  ];
}

function stalls(): Picture[] {
  const at = stallPlaces;
  // The stall sign hangs outside the window and has its own size: the button is 45 high with 2
  // free above and below, which makes the 49 of the picture.
  return [
    background(
      "mall/mallwindow",
      at.background,
      counter("Stalls", "Apricot", at.close),
      purse(stallMoney),
      card(at.bar),
      bagBeds(at.bag),
    ),
    ...withHover(
      "gamewindow/targetarea/targetmall",
      117,
      49,
      (over) =>
        button(0, 2, 117, 45, "", { over }) +
        sign("coin", 9, 8, 30) +
        caption("Stall", 46, 31, { size: 22, tone: "Ink" }),
    ),
  ];
}

export const recipe: Recipe = {
  name: "pictures-dealing",
  // The three builders run only at this call, when the tables and helpers declared between them
  // are all set. Their order decides nothing but the order of the pictures in the list.
  make: (out) => hang(out, [...guild(), ...auction(), ...stalls()]),
};
