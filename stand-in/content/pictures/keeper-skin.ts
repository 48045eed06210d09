// What the keepers' windows have in common, painted at the places of a window's geometry table.
import { box, circle, dark, flat, form, poly, put, stroke, type Tone } from "./draw";
import { board, button, frame, ribbon, sheet } from "./frames";
import type { Picture } from "./gallery";
import { type Lettering, letters } from "./letters";
import { turnArrow } from "./side-panel";
import { type Sign, sign } from "./signs";

type At = readonly [x: number, y: number, ...rest: number[]];
type Rect = readonly [x: number, y: number, w: number, h: number];

/** A background whose body is drawn in the frame's coordinates. */
export const background = (path: string, [x, y, w, h]: Rect, ...body: string[]): Picture => [
  path,
  w,
  h,
  put(body.join(""), { x: -x, y: -y }),
];

/** A picture and its look under the pointer. */
export const withHover = (path: string, w: number, h: number, draw: (over: boolean) => string): Picture[] => [
  [path, w, h, draw(false)],
  [`${path}_h`, w, h, draw(true)],
];

export const captionButton = (
  path: string,
  [, , w, h]: Rect,
  text: string,
  tone: Tone = "Honey",
): Picture[] => withHover(path, w, h, (over) => button(0, 0, w, h, text, { over, tone }));

/** The wooden frame with its sheet. It runs off the screen's top and foot. */
export const panel = (left: number, right: number, tone: Tone = "Bark"): string =>
  frame(left, -14, right - left, 1052, 14, { tone, r: 18 });

export const heading = (x: number, w: number, text: string, tone: Tone = "Brick"): string =>
  ribbon(x, 2, w, 58, text, { tone, size: 28 });

export const caption = (text: string, x: number, y: number, options: Partial<Lettering> = {}): string =>
  letters(text, x, y, { size: 16, tone: "Bark", ...options });

/** A hollow in the sheet. */
export const bed = ([x, y, w, h]: Rect, r = 10): string =>
  flat(box(x, y, w, h, r), "Sand", 0.55) + stroke(box(x, y, w, h, r), dark("Sand", 0.3), 1.6, 0.6);

/** A lighter sheet on the sheet. */
export const card = ([x, y, w, h]: Rect): string =>
  board(x, y, w, h, { r: 14, tone: "Sand", line: 2 }) + sheet(x + 6, y + 6, w - 12, h - 12, 9, "Snow");

export const cellBed = ([x, y]: At): string => bed([x + 4, y + 4, 56, 56]);

export const cellBeds = ([x, y]: At, columns = 6, rows = 5): string =>
  Array.from({ length: columns * rows }, (_, i) =>
    cellBed([x + (i % columns) * 60, y + Math.floor(i / columns) * 60]),
  ).join("");

export const rowBeds = ([x, y, w, h]: Rect, rows: number, step: number): string =>
  Array.from({ length: rows }, (_, i) =>
    flat(box(x, y + i * step + 1, w, h - 2, 10), "Sand", i % 2 ? 0.25 : 0.5),
  ).join("");

/** Lies over a row that is chosen, or under the pointer. */
export const rowMark = (w: number, h: number, chosen: boolean): string =>
  flat(box(1, 1, w - 2, h - 2, 11), "Honey", chosen ? 0.6 : 0.25) +
  stroke(box(2, 2, w - 4, h - 4, 10), chosen ? "Brick" : "Honey", 3);

const closeMark = (over: boolean): string =>
  flat(circle(28.5, 28, 23), "Ink") +
  form(circle(28.5, 25.5, 22), over ? "Brick" : "Cream", { line: 3 }) +
  stroke("M20.5 17.5l16 16M36.5 17.5l-16 16", over ? "Cream" : "Brick", 6);

export const closeBed = ([x, y]: At): string => put(closeMark(false), { x, y });
export const closeHover = (folder: string): Picture => [`${folder}/button_close_h`, 57, 52, closeMark(true)];

/** A field for sprite digits whose last one begins at x. */
export const moneyBed = (
  x: number,
  y: number,
  mark: Sign,
  name: string,
  label: "above" | "before" = "above",
): string =>
  flat(box(x - 122, y - 3, 148, 32, 16), "Ink") +
  flat(box(x - 120, y - 1, 144, 28, 14), "#5A4450") +
  (label === "above"
    ? sign(mark, x - 122, y - 32, 26) + caption(name, x - 92, y - 12)
    : caption(name, x - 127, y + 19, { anchor: "end" }));

export const moneyBeds = ({ gilX, jilX, y }: { gilX: number; jilX: number; y: number }): string =>
  moneyBed(gilX, y, "coin", "Gil") + moneyBed(jilX, y, "gem", "Jil");

export const pageArrow = ([x, y]: At, next: boolean): string => turnArrow([x, y, 85, 57], next);

export const stepper = ([x, y]: At, up: boolean): string =>
  form(box(x + 1, y + 1, 20, 16, 4), "Sand", { line: 1.6 }) +
  flat(
    up
      ? poly(x + 6, y + 12, x + 11, y + 5, x + 16, y + 12)
      : poly(x + 6, y + 6, x + 11, y + 13, x + 16, y + 6),
    "Ink",
  );

/** Three lines of chat over the place of the input. */
export const chatBed = ([x, y, w = 0]: At): string => card([x - 4, y - 84, w + 8, 126]);

/** A tab as the background has it, and as it looks when it is the current one. */
export const tabBed = ([x, y, w, h]: Rect, text: string): string =>
  button(x, y, w, h, text, { tone: "Sand", size: 16 });
export const tabPicture = (path: string, [, , w, h]: Rect, text: string): Picture => [
  path,
  w,
  h,
  button(0, 0, w, h, text, { size: 16 }),
];

/** A button that is held down, as a sign of where one is: nothing to press. */
export const pressedButton = ([, , w, h]: Rect, text: string): string =>
  flat(box(1, 4, w - 2, h - 5, 10), "Sand") +
  stroke(box(1.5, 4.5, w - 3, h - 6, 10), dark("Sand", 0.3), 2) +
  caption(text, w / 2, h / 2 + 8, { size: h * 0.45, anchor: "middle" });

/** The dark ground that light digits need, for a level whose first one begins at x. */
export const levelPill = ([x, y]: At): string =>
  flat(box(x - 30, y, 67, 26, 13), "Ink") +
  flat(box(x - 28, y + 2, 63, 22, 11), "#5A4450") +
  caption("Lv", x - 21, y + 19, { tone: "Cream", size: 15 });

/** The same for a button that the background shows and the client only lights up. */
export const buttonBed = ([x, y, w, h]: Rect, text: string, tone: Tone = "Honey"): string =>
  button(x, y, w, h, text, { tone });
export const buttonHover = (path: string, [, , w, h]: Rect, text: string, tone: Tone = "Honey"): Picture => [
  path,
  w,
  h,
  button(0, 0, w, h, text, { tone, over: true }),
];

export const statNames = ["ATK", "DEF", "AGI", "VIT", "INT", "CHA", "TAL", "LCK"];

/** The names beside eight stats in two columns. */
export const statBeds = ([left, top]: At, across: number, reach = 22): string =>
  statNames
    .map((name, i) => {
      const [x, y] = [left + across * Math.floor(i / 4), top + 26 * (i % 4)];
      return (
        flat(box(x - reach, y + 2, across - 10, 22, 11), "Sand", 0.4) +
        caption(name, x - reach + 10, y + 19, { size: 15 })
      );
    })
    .join("");

/** Where the ribbon hangs over the money, the signs stand before the fields. */
export const purse = ({ gilX, jilX, y }: { gilX: number; jilX: number; y: number }): string =>
  moneyBed(gilX, y, "coin", "Gil", "before") + moneyBed(jilX, y, "gem", "Jil", "before");

export const bagBeds = (place: readonly [number, number]): string =>
  caption("Bag", place[0] + 6, place[1] - 6) + cellBeds(place);

/** The frame of a narrow window. */
export const counter = (title: string, tone: Tone, close: readonly [number, number], left = 468): string =>
  panel(362, 864) + heading(left, 340, title, tone) + closeBed(close);
