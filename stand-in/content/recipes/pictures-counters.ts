// The skins of the narrow windows: bank, collector, pet shop, storage box and mailbox.
import { bankMoney, bankPlaces, bankRowStep } from "../../../src/ui/windows/npc/bank/geometry";
import {
  collectorClose,
  collectorTabs,
  petShopClose,
  petShopTabs,
  tradeMoney,
  tradePlaces,
  tradeRowStep,
  tradeRows,
  trainingPlaces,
} from "../../../src/ui/windows/npc/collector/geometry";
import { letterPlaces, mailMoney, mailPlaces } from "../../../src/ui/windows/npc/mailbox/geometry";
import { storagePlaces } from "../../../src/ui/windows/npc/storage/geometry";
import { box, circle, flat, form, put, stroke, type Tone } from "../pictures/draw";
import { button, frame, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import {
  background,
  bagBeds,
  bed,
  buttonBed,
  buttonHover,
  caption,
  captionButton,
  card,
  cellBed,
  cellBeds,
  closeBed,
  closeHover,
  counter,
  heading,
  pageArrow,
  panel,
  purse,
  rowBeds,
  rowMark,
  statNames,
  stepper,
  tabBed,
  tabPicture,
  withHover,
} from "../pictures/keeper-skin";
import { letters } from "../pictures/letters";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/**
 * The window picture holds the whole counter with the buying bar in place. The other five pictures
 * are made to the same measures, so a change of word, place or size here has to be made for them
 * as well.
 */
function bank(): Picture[] {
  const at = bankPlaces;
  const [, , w, h] = at.row;
  // The card is laid around the given point, not from it. It runs from x - 140 to x + 46, so its
  // middle is x - 140 + 93 = x - 47, which is where the text is anchored. A new width needs new
  // offsets for both.
  const quote = ([x, y]: readonly number[], text: string): string =>
    card([x - 140, y - 46, 186, 98]) + caption(text, x - 47, y - 14, { anchor: "middle" });
  // Draws the bar both inside the window and as the separate bank/sellbar picture, so the two
  // agree part for part and differ only in word and tone. All of it is in window coordinates, and
  // the bed at 504, 547 is a fixed number that does not follow at.sellBar.
  const deal = (text: string, tone: Tone): string =>
    card(at.sellBar) +
    caption(text, at.sellBar[0] + 26, at.sellBar[1] + 32) +
    cellBed([at.icon[0], at.icon[1]]) +
    bed([504, 547, 48, 38]) +
    stepper(at.more, true) +
    stepper(at.fewer, false) +
    buttonBed(at.deal, text, tone);
  return [
    background(
      "bank/bankwindow",
      at.background,
      counter("Bank", "Pine", at.close),
      purse(bankMoney),
      quote(at.asked, "Buy Gold +"),
      quote(at.paid, "Sell Gold +"),
      caption("Gold Bars", at.row[0] + 8, at.row[1] - 8),
      rowBeds(at.row, 3, bankRowStep),
      deal("Buy", "Leaf"),
      bagBeds(at.bag),
    ),
    background("bank/sellbar", at.sellBar, deal("Sell", "Honey")),
    ["bank/button_highlight_a", w, h, rowMark(w, h, true)],
    ["bank/button_highlight_h", w, h, rowMark(w, h, false)],
    buttonHover("bank/button_buy_h", at.deal, "Buy", "Leaf"),
    buttonHover("bank/button_sell_h", at.deal, "Sell"),
  ];
}

/**
 * Both shops share tradePlaces, so moving a place there moves it in both. The caller brings what
 * differs: the path, the tabs, and a head that is already finished markup with panel, title and
 * cross.
 */
function trades(path: string, head: string, tabs: typeof collectorTabs | typeof petShopTabs): Picture[] {
  const at = tradePlaces;
  // The part before the first slash names the folder for the marks and the trade button:
  // "petshop/window_petshop" gives "petshop". The tab pictures do not use it, because each tab
  // entry carries its own full path.
  const [folder] = path.split("/");
  const [x, y, w, h] = at.row;
  // The dividing line starts 8 below the top of the first row and is 16 shorter than all the row
  // steps together, which leaves 8 free at either end. The suffixes differ from the bank's: here
  // rowMark with true goes to _h, there it goes to _a.
  return [
    background(
      path,
      at.background,
      head,
      purse(tradeMoney),
      ...tabs.map(([, place, , text]) => tabBed(place, text)),
      caption("You Get", x + 18, y - 10),
      caption("You Give", at.material[0] + 6, y - 10),
      rowBeds(at.row, tradeRows, tradeRowStep),
      stroke(`M${at.material[0] - 14} ${y + 8}v${tradeRows * tradeRowStep - 16}`, "Sand", 3),
      pageArrow(at.pageBack, false),
      pageArrow(at.pageNext, true),
      bagBeds(at.bag),
    ),
    ...tabs.map(([, place, picture, text]) => tabPicture(picture, place, text)),
    [`${folder}/button_highlight_h`, w, h, rowMark(w, h, true)],
    [`${folder}/button_highlight_a`, w, h, flat(box(0, 1, w, h - 2, 10), "Stone", 0.3)],
    ...captionButton(`${folder}/button_trade`, at.trade, "Trade", "Leaf"),
  ];
}

function training(): Picture[] {
  const at = trainingPlaces;
  const [x, y, w, h] = at.panel;
  // Names fill four columns, 62 apart, and then drop 24 to the next line. For i = 5 the column is
  // 1 and the line is 1, so the text stands at stat[0] + 72 and stat[1] + 41.
  const pet = ({ icon, stat }: typeof at.now | typeof at.next): string =>
    cellBed(icon) +
    caption("Lv", icon[0] + 24, icon[1] + 84) +
    statNames
      .map((name, i) =>
        caption(name, stat[0] + 62 * (i % 4) + 10, stat[1] + 24 * Math.floor(i / 4) + 17, { size: 12 }),
      )
      .join("");
  const [, , trainWidth, trainHeight] = at.train;
  // The window is drawn from the corner of at.panel, but the button is a picture of its own and
  // starts at zero. It begins 22 down and is 52 high, so trainHeight must be at least 74 or its
  // lower edge is cut off.
  return [
    background(
      "petshop/window_petupgrade",
      at.panel,
      flat(box(x + 2, y + 10, w - 4, h - 10), "Cream"),
      card([x + 12, y + 14, w - 24, 222]),
      card([x + 12, y + 372, w - 24, 136]),
      pet(at.now),
      pet(at.next),
      ...[0, 1, 2, 3].map((i) => cellBed([at.material[0] + 80 * i, at.material[1]])),
      caption("Next", x + 28, y + 400),
    ),
    ...withHover("petshop/button_upgrade", trainWidth, trainHeight, (over) =>
      button(0, 22, trainWidth, 52, "Train", { tone: "Leaf", over }),
    ),
  ];
}

/**
 * Storage and mailbox stand on the same panel, and their headings start at the same 166. Only the
 * heading's width is fitted to the title, 156 for "Box" and 330 for "Mail".
 */
const boxFrame = (title: string, tone: Tone, width: number, close: readonly [number, number]): string =>
  panel(84, 592) + heading(166, width, title, tone) + closeBed(close);

function storage(): Picture[] {
  const at = storagePlaces;
  // The order is the numbering: Bark becomes storage/key1 and Honey storage/key5. A tone put in
  // the middle would recolour each key after it.
  const tones: readonly Tone[] = ["Bark", "Stone", "Apricot", "Sky", "Honey"];
  // The key sign is centred on its disc: 19 + 13 = 32 and 15 + 13 = 28, the centre of the circle.
  return [
    background(
      "storage/window",
      at.background,
      boxFrame("Box", "Bark", 156, at.close),
      cellBeds(at.firstCell, 6, 7),
      pageArrow(at.pageBack, false),
      pageArrow(at.pageNext, true),
      bagBeds(at.bag),
    ),
    closeHover("storage"),
    ...tones.map(
      (tone, i): Picture => [
        `storage/key${i + 1}`,
        64,
        64,
        form(circle(32, 28, 17), tone) + sign("key", 19, 15, 26),
      ],
    ),
  ];
}

function mailbox(): Picture[] {
  const at = mailPlaces;
  const [x, y, w, h] = at.sheet;
  const [, , rowWidth, rowHeight] = at.row;
  // The two sheets share all but the height of the ruled line and the attachments. Plain mail
  // passes an empty part, which keeps the list of parts all strings. The back arrow, 21 wide and
  // set in by 4, has its middle at 14.5, as its circle does.
  const letter = (kind: "item" | "mail"): Picture =>
    background(
      `mailbox/mailbox_${kind}`,
      at.sheet,
      frame(x + 4, y + 22, w - 8, h - 24, 6, { tone: "Sand" }),
      stroke(`M190 ${letterPlaces[kind].text[1] - 6}h300`, "Sand", 2.5),
      form(circle(at.back[0] + 14.5, at.back[1] + 14.5, 14), "Cream", { line: 2 }),
      sign("arrowLeft", at.back[0] + 4, at.back[1] + 4, 21),
      kind === "item" ? cellBeds(at.attached, 2, 1) + buttonBed(at.takeAll, "Take All", "Leaf") : "",
      buttonBed(at.discard, "Throw Away", "Sand"),
    );
  const icon = (name: string, mark: Sign): Picture => [
    `mailbox/mailbox_${name}`,
    64,
    64,
    sign(mark, 8, 8, 48),
  ];
  // The take-all and discard buttons are already painted at rest on the letter sheets, so only
  // their hover looks are made here, with the same words and tones. The row has no such bed and
  // gets both looks. Its fold reaches down to 6 + 58 = 64, which rowHeight has to cover.
  return [
    background(
      "mailbox/mailbox_window",
      at.background,
      boxFrame("Mail", "Water", 330, at.close),
      purse(mailMoney),
      bagBeds(at.bag),
    ),
    closeHover("mailbox"),
    ...withHover(
      "mailbox/button_mail",
      rowWidth,
      rowHeight,
      (over) =>
        sheet(0, 3, rowWidth, rowHeight - 7, 10, over ? "Honey" : "Snow") +
        put(stroke("M0 0L34 29 0 58", "Sand", 2.5), { x: 92, y: 6 }),
    ),
    icon("mailicon", "letter"),
    icon("itemicon", "chest"),
    icon("cashicon", "money"),
    letter("item"),
    letter("mail"),
    buttonHover("mailbox/button_getall_h", at.takeAll, "Take All", "Leaf"),
    buttonHover("mailbox/button_discard_h", at.discard, "Throw Away", "Sand"),
  ];
}

const [usableX, usableY] = tradePlaces.usableOnly;
/**
 * The title box runs from 464 to 464 + 232 = 696, so its middle is 580, the anchor of the letters.
 * Move one and the other must move too.
 */
const collectorHead =
  panel(362, 864) +
  // The exchange lays its own title over this one. Beside the cross there is no room for a ribbon's ends.
  form(box(464, 6, 232, 48, 12), "Moss") +
  letters("Collector", 580, 40, { size: 28, tone: "Cream", edge: "Ink", edgeWidth: 2.4, anchor: "middle" }) +
  closeBed(collectorClose) +
  caption("useable", usableX + 27, usableY + 17);

export const recipe: Recipe = {
  name: "pictures-counters",
  // The pictures are built when make is called, apart from collectorHead, which is ready once the
  // module has loaded. Since trades adds no hover for the cross, the pet shop's is listed here,
  // while storage and mailbox bring their own.
  make: (out) =>
    hang(out, [
      ...bank(),
      ...trades("collector/collectorwindow", collectorHead, collectorTabs),
      ...trades("petshop/window_petshop", counter("Pet Shop", "Apricot", petShopClose), petShopTabs),
      closeHover("petshop"),
      ...training(),
      ...storage(),
      ...mailbox(),
    ]),
};
