// The skins of the four crafting stations.
import {
  craftPlaces as at,
  craftingStations,
  craftMoney,
  madeStatStep,
  materialGrid,
  recipeGrid,
} from "../../../src/ui/windows/npc/crafting/geometry";
import { box, flat, stroke, type Tone } from "../pictures/draw";
import { button, liquid, ribbon, tube } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import {
  background,
  bed,
  caption,
  captionButton,
  card,
  cellBed,
  cellBeds,
  chatBed,
  closeBed,
  closeHover,
  heading,
  moneyBeds,
  pageArrow,
  panel,
  rowMark,
  statBeds,
  stepper,
  tabBed,
  tabPicture,
  withHover,
} from "../pictures/keeper-skin";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

// biome-ignore format: a station a line
const looks: readonly (readonly [title: string, tone: Tone, deed: string, mark: Sign, money: string])[] = [
  ["Blacksmith", "Brick", "Forge", "sword",  "Jil"],
  ["Bistro",     "Moss",  "Cook",  "mug",    "Gil"],
  ["Alchemy",    "Plum",  "Mix",   "potion", "Gil"],
  ["Workshop",   "Water", "Build", "gear",   "Gil"],
];

/**
 * Only the first letter changes. The key must not be empty, since key[0] would then be undefined
 * and the call would throw.
 */
const titled = (key: string): string => key[0].toUpperCase() + key.slice(1);

/**
 * Cells run along a row before the next row starts. With four columns, i = 5 gives column 1 and
 * row 1, so the cell lies at x + across, y + down. A grid with no columns or no rows gives an
 * empty string.
 */
const grid = (
  [x, y]: readonly number[],
  { columns, rows, across, down }: typeof recipeGrid | typeof materialGrid,
): string =>
  Array.from({ length: columns * rows }, (_, i) =>
    cellBed([x + (i % columns) * across, y + Math.floor(i / columns) * down]),
  ).join("");

/**
 * This runs as the module loads, and each station yields its window, both looks of its make button
 * and its tabs. The stations share the places in at; only the tabs and the make button have places
 * of their own.
 */
const stations = craftingStations.flatMap(({ skin, tabs, make: [picture, [x, y, w, h]] }, i): Picture[] => {
  // Stations and looks are matched by position alone, so both lists must keep the same order. A
  // fifth station without a fifth line in looks would stop the module from loading, because
  // undefined cannot be taken apart.
  const [title, tone, deed, mark, money] = looks[i];
  // Drawn from the picture's own corner. The button's inset of 4, its width of w - 8, its height
  // of 82 and its rounding of 22 repeat the bed in the window, so a picture laid at x, y covers
  // that bed exactly.
  const makeButton = (over: boolean): string =>
    // The picture reaches over the card below it.
    button(4, 4, w - 8, 82, "", { tone: "Leaf", over, r: 22 }) +
    sign(mark, w / 2 - 21, 10, 42) +
    caption(deed, w / 2, 74, { size: 23, tone: "Ink", anchor: "middle" });
  // The line at 609 parts the halves: the left card ends at 176 + 420 = 596 and the right one
  // begins at 640. The chance field spans 834 to 904, between a word that ends at 822 and a
  // percent sign that starts at 910.
  const window = background(
    `compound/${skin}`,
    at.background,
    panel(150, 1038),
    heading(250, 320, title, tone),
    closeBed(at.close),
    ...tabs.map(([key, place]) => tabBed(place, titled(key))),
    caption("Recipes", 194, 128),
    grid(at.firstRecipe, recipeGrid),
    pageArrow(at.pageBack, false),
    pageArrow(at.pageNext, true),
    card([176, 570, 420, 244]),
    bed([x + 4, y + 4, w - 8, 82], 22),
    bed(at.luck),
    caption(`Luck (${money})`, at.luck[0] + 53, 522, { anchor: "middle" }),
    stepper(at.moreLuck, true),
    stepper(at.lessLuck, false),
    cellBed(at.madeIcon),
    statBeds(at.madeStat, madeStatStep, 4),
    stroke("M609 76V846", "Sand", 3),
    moneyBeds(craftMoney),
    card([640, 76, 356, 398]),
    stroke("M670 132H966", "Sand", 2.5),
    grid(at.material, materialGrid),
    caption("Chance", 822, 443, { size: 20, anchor: "end" }),
    flat(box(834, 419, 70, 32, 16), "#5A4450"),
    caption("%", 910, 443, { size: 20 }),
    cellBeds(at.bag),
    chatBed(at.chat),
  );
  return [
    window,
    ...withHover(`compound/${picture}`, w, h, makeButton),
    ...tabs.map(([key, place, path]) => tabPicture(path, place, titled(key))),
  ];
});

/**
 * The flag that serves as hover elsewhere here means a filled slot. The box leaves 5 free on both
 * sides, 5 + 62 + 5 = 72, and the 16 above it make room for the word.
 */
const drop = (name: string, text: string): Picture[] =>
  withHover(
    `compound/${name}`,
    72,
    81,
    (filled) =>
      flat(box(5, 16, 62, 62, 10), filled ? "Honey" : "Sky", 0.6) +
      stroke(box(5, 16, 62, 62, 10), filled ? "Brick" : "Water", 3) +
      caption(text, 36, 12, { size: 13, anchor: "middle" }),
  );

/**
 * The three progress pictures belong together: the bar is 150 by 10, the same size that is given
 * to the tube, and the outline of 154 by 14 leaves 2 around it. Resize them as one.
 */
const pictures: readonly Picture[] = [
  ...stations,
  closeHover("compound"),
  ["compound/recipe_a", 75, 75, rowMark(75, 75, true)],
  ["compound/recipe_h", 75, 75, stroke(box(3, 3, 69, 69, 10), "Brick", 3)],
  ["compound/recipe_p", 75, 75, flat(box(10, 10, 56, 56, 10), "Leaf", 0.6)],
  ["compound/plus_h", 20, 20, stroke("M10 5V15M5 10H15", "Bark", 3)],
  ...drop("drop", "Work On"),
  ...drop("replica", "Copy"),
  ["compound/numup", 22, 18, stepper([0, 0], true) + flat(box(1, 1, 20, 16, 4), "Honey", 0.5)],
  ["compound/numdown", 22, 18, stepper([0, 0], false) + flat(box(1, 1, 20, 16, 4), "Honey", 0.5)],
  ["compound/progressbg", 190, 44, tube(21, 17, 150, 10)],
  ["compound/progressbar", 150, 10, liquid(0, 0, 150, 10, "Honey")],
  ["compound/progresstop", 182, 34, stroke(box(13, 12, 154, 14, 7), "Ink", 2.5)],
  ["compound/success", 166, 40, ribbon(0, 0, 166, 40, "Success!", { tone: "Moss" })],
  ["compound/fail", 134, 40, ribbon(0, 0, 134, 40, "Failed")],
  ...captionButton("compound/ok", at.ok, "OK"),
];

export const recipe: Recipe = { name: "pictures-crafting", make: (out) => hang(out, pictures) };
