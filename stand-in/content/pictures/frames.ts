// Cream paper on dark wood: the boards, sheets, buttons, bars and ribbons that all windows are made of.
import { seededRandom } from "../../../src/core/random";
import {
  box,
  dark,
  flat,
  form,
  gradient,
  inside,
  light,
  n,
  poly,
  smoothLine,
  stroke,
  type Tone,
} from "./draw";
import { letters, textWidth } from "./letters";

interface BoardOptions {
  r?: number;
  tone?: Tone;
  line?: number;
  seed?: number;
}

/** A painted plank with its grain. */
export function board(
  x: number,
  y: number,
  w: number,
  h: number,
  { r = 12, tone = "Bark", line = 3, seed = 1 }: BoardOptions = {},
): string {
  const edge = box(x + line / 2, y + line / 2, w - line, h - line, r);
  const { fill, def } = gradient([
    [0, light(tone, 0.16)],
    [0.5, tone],
    [1, dark(tone, 0.24)],
  ]);
  const random = seededRandom(seed + w * 3 + h);
  const grain = Array.from({ length: Math.ceil(h / 16) }, () => {
    const at = y + random() * h;
    const points = Array.from({ length: 6 }, (_, i) => [
      x + (w * (i - 0.5 + random() * 0.4)) / 4,
      at + (random() - 0.5) * Math.min(10, h * 0.16),
    ]).flat();
    return stroke(smoothLine(...points), dark(tone, 0.4), 1 + random() * 1.6, 0.22);
  }).join("");
  return (
    def +
    `<path d="${edge}" fill="${fill}"/>` +
    inside(edge, grain) +
    stroke(
      box(x + line + 1, y + line + 1, w - line * 2 - 2, h - line * 2 - 2, r - 2),
      light(tone, 0.55),
      1.6,
      0.5,
    ) +
    (line > 0 ? `<path d="${edge}" stroke="#3A2E39" stroke-width="${n(line)}"/>` : "")
  );
}

/** A sheet of cream paper that lies in the light. */
export function sheet(x: number, y: number, w: number, h: number, r = 9, tone: Tone = "Cream"): string {
  const { fill, def } = gradient(
    [
      [0, light(tone, 0.7)],
      [0.35, tone],
      [1, dark(tone, 0.07)],
    ],
    { x1: 0, y1: 0, x2: 0.3, y2: 1 },
  );
  return (
    def +
    `<path d="${box(x, y, w, h, r)}" fill="${fill}"/>` +
    stroke(box(x + 1, y + 1, w - 2, h - 2, r - 1), dark(tone, 0.4), 2, 0.35)
  );
}

/** A window: a wooden frame round a sheet. */
export const frame = (
  x: number,
  y: number,
  w: number,
  h: number,
  wood = 9,
  options: BoardOptions = {},
): string =>
  board(x, y, w, h, { r: 14, ...options }) + sheet(x + wood, y + wood, w - wood * 2, h - wood * 2, 8);

export interface ButtonOptions {
  tone?: Tone;
  /** The look under the pointer. */
  over?: boolean;
  r?: number;
  /** Height of the letters. */
  size?: number;
  ink?: Tone;
}

/** A raised button; its shade takes the last 3 pixels. */
export function button(
  x: number,
  y: number,
  w: number,
  h: number,
  caption = "",
  { tone = "Honey", over = false, r = 11, size = Math.min(h * 0.5, 24), ink = "Ink" }: ButtonOptions = {},
): string {
  const face = over ? light(tone, 0.35) : tone;
  const line = h < 30 ? 2 : 2.6;
  const { fill, def } = gradient([
    [0, light(face, 0.4)],
    [0.55, face],
    [1, dark(face, 0.12)],
  ]);
  const high = h - 3;
  const fits = Math.min(size, (size * (w - 14)) / Math.max(1, textWidth(caption, size)));
  return (
    def +
    flat(box(x, y + 3, w, high, r), "Ink") +
    `<path d="${box(x + line / 2, y + line / 2, w - line, high - line, r)}" fill="${fill}" stroke="#3A2E39" stroke-width="${line}"/>` +
    stroke(
      smoothLine(x + r, y + line + 1.6, x + w / 2, y + line + 1.4, x + w - r, y + line + 1.6),
      "Snow",
      2,
      0.55,
    ) +
    (over
      ? stroke(box(x + line + 1, y + line + 1, w - line * 2 - 2, high - line * 2 - 2, r - 2), "Cream", 2, 0.8)
      : "") +
    (caption
      ? letters(caption, x + w / 2, y + high / 2 + fits * 0.34, { size: fits, tone: ink, anchor: "middle" })
      : "")
  );
}

/** A folded ribbon with a caption, its ends behind it. */
export function ribbon(
  x: number,
  y: number,
  w: number,
  h: number,
  caption: string,
  { tone = "Brick" as Tone, size = h * 0.5, ink = "Cream" as Tone } = {},
): string {
  const end = Math.min(h * 0.8, w * 0.12);
  const drop = h * 0.16;
  const tail = (side: 1 | -1): string => {
    const at = (from: number) => (side < 0 ? x + from : x + w - from);
    return (
      form(
        poly(
          at(0),
          y + drop,
          at(end * 1.5),
          y + drop,
          at(end * 1.5),
          y + h,
          at(0),
          y + h,
          at(end * 0.5),
          y + drop + (h - drop) / 2,
        ),
        dark(tone, 0.22),
      ) + flat(poly(at(end), y + h - drop, at(end * 1.5), y + h - drop, at(end * 1.5), y + h), "Ink", 0.75)
    );
  };
  const band = `M${n(x + end)} ${n(y + 2)}Q${n(x + w / 2)} ${n(y - 1)} ${n(x + w - end)} ${n(y + 2)}V${n(y + h - drop)}Q${n(x + w / 2)} ${n(y + h - drop - 3)} ${n(x + end)} ${n(y + h - drop)}Z`;
  const fits = Math.min(size, (size * (w - end * 2 - 20)) / Math.max(1, textWidth(caption, size)));
  return (
    tail(-1) +
    tail(1) +
    form(band, tone) +
    letters(caption, x + w / 2, y + (h - drop) / 2 + fits * 0.34, {
      size: fits,
      tone: ink,
      edge: dark(tone, 0.5),
      edgeWidth: fits * 0.07,
      anchor: "middle",
    })
  );
}

/** The bed of a bar and its liquid are separate, so that the client can cut the liquid to length. */
export function tube(x: number, y: number, w: number, h: number): string {
  return flat(box(x - 3, y - 3, w + 6, h + 6, h / 2 + 3), "Ink") + flat(box(x, y, w, h, h / 2), "#5A4450");
}

export function liquid(x: number, y: number, w: number, h: number, tone: Tone, r = h / 2): string {
  const { fill, def } = gradient([
    [0, light(tone, 0.42)],
    [0.45, tone],
    [1, dark(tone, 0.3)],
  ]);
  return (
    def +
    `<path d="${box(x, y, w, h, r)}" fill="${fill}"/>` +
    flat(box(x + r * 0.6, y + h * 0.16, w - r * 1.2, h * 0.2, h), "Snow", 0.5)
  );
}
