// What all backgrounds of the character window share: the board, the head, tabs, wells and painted buttons.
import {
  type Control,
  gameWindowTabs,
  headLayout,
  type Menu,
  panelSize,
  type Rect,
  type Spot,
  type Tab,
} from "../../../src/ui/windows/character/geometry";
import { box, circle, dark, flat, form, light, put, starPath, stroke, type Tone } from "./draw";
import { type ButtonOptions, board, button, sheet } from "./frames";
import type { Picture } from "./gallery";
import { letters, textWidth } from "./letters";
import { sign } from "./signs";

const { width, height, shown } = panelSize;

/** The left and right edge of the paper that a tab's content lies on. */
export const paper = { left: 22, right: 436 } as const;

export const page = (top: number, bottom: number, tone: Tone = "Cream"): string =>
  stroke(box(paper.left, top, paper.right - paper.left, bottom - top, 12), "Ink", 5) +
  sheet(paper.left, top, paper.right - paper.left, bottom - top, 12, tone);

/** A word that names a number or a text of the client's; y is its base line. */
export const caption = (
  text: string,
  x: number,
  y: number,
  size = 13,
  anchor: "start" | "middle" | "end" = "start",
): string => letters(text, x, y, { size, tone: "Bark", anchor });

/** A hollow in the paper that takes an icon. */
export const well = ([x, y, w, h]: Rect, inset = 5): string =>
  form(box(x + inset, y + inset, w - 2 * inset, h - 2 * inset, 10), "#F0DCB4", {
    line: 2,
    depth: 0,
    ink: "#B98F62",
  }) + stroke(`M${x + inset + 8} ${y + inset + 3}H${x + w - inset - 8}`, "Bark", 2.5, 0.18);

/** A line across the paper with a star in its middle. */
export const rule = (y: number, half = 150, tone: Tone = "Sand"): string =>
  stroke(`M${229 - half} ${y}H${229 - 14}M${229 + 14} ${y}H${229 + half}`, dark(tone, 0.12), 2.5) +
  form(starPath(229, y, 8, 4, 0.42), "Honey", { line: 1.6, ink: "Bark" });

/** Carved into the board below a page that ends early. */
export const carving = (y: number): string =>
  stroke(
    `M96 ${y}C134 ${y - 20} 172 ${y + 16} 206 ${y}M362 ${y}C324 ${y - 20} 286 ${y + 16} 252 ${y}`,
    dark("Bark", 0.5),
    5,
  ) +
  [84, 374].map((x) => flat(circle(x, y + 4, 4.5), "Honey")).join("") +
  put(sign("leaf", -20, -20, 40), { x: 229, y: y - 2 });

export const wood = (): string =>
  board(8, 0, width - 8, shown, { r: 22, seed: 7 }) +
  [30, 428].map((x) => form(circle(x, shown - 13, 3.5), "Honey", { line: 1.4 })).join("");

function head(tone: Tone): string {
  const { name, race, guild, rp, level, rank } = headLayout;
  const base = ([, y]: Spot): number => y + 16;
  return (
    page(12, 120) +
    flat(box(paper.left + 4, 16, paper.right - paper.left - 8, 56, 9), light(tone, 0.45)) +
    stroke(`M${name[0] - 6} 72H${rank[0] + 10}`, dark(tone, 0.1), 2, 0.5) +
    letters("Lv", level[0] - 24, level[1] + 28, { size: 18, anchor: "end" }) +
    caption("Race", name[0], base(race), 11) +
    caption("Guild", name[0], base(guild), 11) +
    caption("RP", rp[0] - 4, base(rp), 14, "end")
  );
}

const tabCaption = (text: string, w: number, h: number, tone: Tone): string => {
  if (text === "Emotes") return sign("smile", w / 2 - 10, h / 2 - 10, 20);
  const size = Math.min(14.5, (14.5 * w) / textWidth(text, 14.5));
  return letters(text, w / 2, h / 2 + size * 0.3, { size, tone, anchor: "middle" });
};

/** A tab stands on the top edge of its page; the open one is of the same paper. */
export function tab([x, y, w, h, , text]: Control, pageTop: number, open: boolean): string {
  const [left, right, top] = [x - 9, x + w + 9, y - 1];
  const foot = open ? pageTop + 2 : pageTop - 2;
  const shape = `M${left} ${foot}V${top + 9}q0 -9 9 -9H${right - 9}q9 0 9 9V${foot}`;
  return (
    flat(`${shape}Z`, open ? light("Cream", 0.7) : "#D2A877") +
    stroke(
      shape.replaceAll(` ${foot}V`, ` ${pageTop - 2}V`).replace(/V\d+$/, `V${pageTop - 2}`),
      "Ink",
      2.6,
    ) +
    put(tabCaption(text, w, h, open ? "#A53F2B" : "Ink"), { x, y: y + 1 })
  );
}

export const tabsOf = (menu: Menu, pageTop: number, open: Tab | null): string =>
  [...gameWindowTabs[menu]].map(([key, control]) => tab(control, pageTop, key === open)).join("");

/** Under the pointer a tab's caption turns light. */
export const litTabs = (menu: Menu): Picture[] =>
  [...gameWindowTabs[menu].values()].map((control) => {
    const [, , w, h, , text] = control;
    return cut(
      control,
      flat(box(0, 1, w, h - 1, 6), light("Honey", 0.35)) + put(tabCaption(text, w, h, "Ink"), { y: 1 }),
    );
  });

export const background = (path: string, tone: Tone, body: string): Picture => [
  `gamewindow/${path}`,
  width,
  height,
  wood() + head(tone) + body,
];

/** The picture of a control, by default its look under the pointer. */
export const cut = ([, , w, h, path]: Control, body: string, ending = "_h"): Picture => [
  `gamewindow/${path}${ending}`,
  w,
  h,
  body,
];

export const paintedButton = ([x, y, w, h, , text]: Control, options: ButtonOptions = {}): string =>
  button(x, y, w, h, text, { size: 16, r: 9, ...options });

export const buttonCut = (control: Control, options: ButtonOptions = {}): Picture =>
  cut(
    control,
    put(paintedButton(control, { over: true, ...options }), { x: -control[0], y: -control[1] }),
    options.over === false ? "" : "_h",
  );

/** An arrow that turns a page. The common kit has its lit picture, which must cover it. */
export function turnArrow([x, y, w, h]: Rect, next: boolean): string {
  const shape = form("M15 28L41 8V20H74V37H41V49Z", "Sand", { line: 3, ink: "Bark" });
  return put(shape, { x: next ? x + w : x, y, scale: [(next ? -w : w) / 85, h / 57] });
}

/** The two arrows and the word before the page's number. */
export function pager({ number, back, next }: { number: Spot; back: Rect; next: Rect }): string {
  return (
    turnArrow(back, false) + turnArrow(next, true) + caption("Page", number[0] - 6, number[1] + 25, 18, "end")
  );
}
