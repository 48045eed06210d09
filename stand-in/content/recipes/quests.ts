// What the quests need beside their table: their talk, the board's skin, and a picture of everybody who asks for one.
import sharp from "sharp";
import {
  questPlaces as at,
  questBanners,
  questCellStep,
  questCells,
  rewardPlaces,
} from "../../../src/ui/windows/quest/geometry";
import { castFigure } from "../pictures/cast";
import {
  box,
  circle,
  flat,
  form,
  inside,
  oval,
  put,
  starPath,
  stroke,
  svg,
  type Tone,
} from "../pictures/draw";
import { ribbon } from "../pictures/frames";
import { hang, type Picture, toWebp } from "../pictures/gallery";
import {
  background,
  bed,
  caption,
  captionButton,
  card,
  cellBed,
  cellBeds,
  closeBed,
  closeHover,
  heading,
  moneyBed,
  panel,
} from "../pictures/keeper-skin";
import { outlined, printed } from "../pictures/post-processing";
import { sign } from "../pictures/signs";
import { Film } from "../pictures/studio";
import type { Output, Recipe } from "../recipe";
import { writeScripts } from "../scripts/bundle";
import { quests } from "../tables/quests";

type Point = readonly [x: number, y: number];
type Rect = readonly [x: number, y: number, w: number, h: number];

const folder = "questwindow";

const cellRow = (title: string, [x, y]: Point): string =>
  caption(title, x + 6, y - 6, { size: 18 }) +
  Array.from({ length: questCells }, (_, i) => cellBed([x + i * questCellStep, y])).join("");

const pay = ({ gil, exp }: { gil: Point; exp: Point }): string =>
  moneyBed(...gil, "coin", "Gil") + moneyBed(...exp, "star", "EXP");

const paper = ([x, y, w, h]: Rect): string => card([x - 16, y - 14, w + 32, h + 28]);

function board(): Picture {
  const figure = (text: string, y: number): string => caption(text, 270, y, { size: 20 });
  return background(
    `${folder}/questwindow`,
    at.background,
    panel(110, 566),
    panel(556, 1030),
    heading(292, 250, "Quests", "Moss"),
    closeBed(at.close),
    card(at.record),
    flat(box(at.number[0] - 56, at.number[1] - 2, 84, 30, 15), "#5A4450"),
    figure("Quest No.", at.number[1] + 21),
    figure("Completed", at.total[1] + 23),
    figure("Highest", at.highest[1] + 23),
    bed(at.picture, 16),
    paper(at.description),
    caption("Objective", at.objective[0], at.objective[1] - 20, { size: 18 }),
    paper(at.objective),
    pay(at),
    cellRow("Bring", at.request),
    cellRow("Reward", at.reward),
  );
}

function rewardPanel(): Picture {
  const to = rewardPlaces;
  const [x, y, w, h] = to.expBar;
  return background(
    `${folder}/rewardpanel`,
    to.panel,
    flat(box(...to.panel, 8), "Cream"),
    ribbon(638, 20, 300, 58, "Reward", { tone: "Brick", size: 28 }),
    bed([x - 3, y - 3, w + 6, h + 6], 13),
    pay(to),
    cellRow("Yours to Take", to.owed),
    caption("Bag", to.bag[0] + 6, to.bag[1] - 4, { size: 12 }),
    cellBeds(to.bag),
  );
}

function banner(kind: keyof typeof questBanners, text: string, tone: Tone): Picture {
  const [w, h] = questBanners[kind];
  return [`${folder}/quest${kind}`, w, h, ribbon(3, 3, w - 6, h - 6, text, { tone, size: h * 0.42 })];
}

const stamp = put(
  flat(circle(0, 0, 43), "Cream", 0.9) +
    stroke(circle(0, 0, 43), "Brick", 5) +
    stroke(circle(0, 0, 35), "Brick", 2) +
    caption("TAKEN", 0, 7, { size: 19, tone: "Brick", anchor: "middle" }),
  { x: 48, y: 48, turn: -16 },
);

const skin = (): Picture[] => [
  board(),
  rewardPanel(),
  closeHover(folder),
  ...captionButton(`${folder}/button_accept`, at.action, "Accept"),
  ...captionButton(`${folder}/button_cancel`, at.action, "Cancel", "Rose"),
  ...captionButton(`${folder}/button_getreward`, at.action, "Get Reward"),
  ...captionButton(`${folder}/button_getall`, rewardPlaces.getAll, "Get All", "Leaf"),
  ...captionButton(`${folder}/button_finish`, rewardPlaces.finish, "Finish"),
  [`${folder}/star`, 24, 24, form(starPath(12, 13, 10.5), "Honey", { line: 1.6 })],
  [`${folder}/stamp`, 96, 96, stamp],
  [`${folder}/rank`, 96, 96, form(starPath(48, 48, 44, 12, 0.84), "Moss") + sign("scroll", 22, 22, 52)],
  banner("accept", "Quest Accepted", "Moss"),
  banner("fail", "Quest Cancelled", "Plum"),
  banner("complete", "Quest complete!", "Brick"),
];

/** The upper half of somebody, in front of hills. */
async function requester(out: Output, name: string): Promise<void> {
  const [, , width, height] = at.picture;
  const edge = box(2, 2, width - 4, height - 4, 14);
  const hills =
    flat(edge, "Sky") +
    flat(circle(262, 46, 24), "Honey") +
    flat(oval(60, 210, 170, 90), "Moss") +
    flat(oval(270, 225, 190, 85), "Leaf");
  const film = new Film({ width, height, at: [0, 0.72, 0], tall: 1.05, turn: 16, tilt: 3 });
  film.clay(await castFigure(name));
  const figure = await printed(outlined({ width, height, pixels: film.develop() }, 2))
    .png()
    .toBuffer();
  const drawing = (body: string): Buffer => Buffer.from(svg(width, height, body));
  const picture = sharp(drawing(inside(edge, hills))).composite([
    { input: figure, blend: "atop" },
    { input: drawing(stroke(edge, "Ink", 3)) },
  ]);
  out.write(`assets/ui/questimage/${name.toLowerCase()}.webp`, await toWebp(picture));
}

export const recipe: Recipe = {
  name: "quests",
  async make(out) {
    await hang(out, skin());
    await writeScripts(out, "quests", {
      Q3_Juni: new URL("../scripts/quests/juni.ts", import.meta.url),
      Q4_Mill: new URL("../scripts/quests/mill.ts", import.meta.url),
      Q5_Cat: new URL("../scripts/quests/cat.ts", import.meta.url),
      Q9_Book: new URL("../scripts/quests/book.ts", import.meta.url),
      Q11_Light: new URL("../scripts/quests/light.ts", import.meta.url),
      Q13_Picnic: new URL("../scripts/quests/picnic.ts", import.meta.url),
    });
    for (const name of new Set(Object.values(quests).map(({ img }) => img))) await requester(out, name);
  },
};
