// Writes the texts of a script's windows onto a canvas.
import { fieldOf, isRecord, num, type ScriptValue, type Tint, textOf, tintOf } from "../core/values";
import type { Placement } from "./zoom";

type Pen = CanvasRenderingContext2D;

export interface TextLook {
  readonly size: number;
  readonly typeface: string;
  readonly colour: Tint;
  /** Nine places, row by row from the upper left. */
  readonly alignment: number;
  readonly wordWrap: boolean;
}

const usualFontSize = 16;
const lineHeight = 1.25;

/** A style's own size, else the one that its font is named by. */
export function fontSizeOf(style: ScriptValue): number {
  const font = fieldOf(style, "font");
  const named = /(\d+)$/.exec(textOf(fieldOf(font, "name") ?? fieldOf(font, "path")));
  return num(fieldOf(style, "fontSize")) || Number(named?.[1]) || usualFontSize;
}

export const textColourOf = (style: ScriptValue): Tint =>
  tintOf(fieldOf(fieldOf(style, "normal"), "textColor"));

export const contentText = (content: ScriptValue): string =>
  textOf(isRecord(content) ? content["text"] : content);

/** A word that is wider than the limit stays whole, on a line of its own. */
function wrap(pen: Pick<Pen, "measureText">, text: string, width: number | null): string[] {
  const paragraphs = text.split(/\r?\n/);
  if (width === null) return paragraphs;
  return paragraphs.flatMap((paragraph) => {
    const lines: string[] = [];
    let line = "";
    for (const piece of paragraph.match(/\s+|\S+/g) ?? []) {
      if (line && pen.measureText(line + piece).width > width) {
        lines.push(line.trimEnd());
        line = piece.trimStart();
      } else line += piece;
    }
    return [...lines, line];
  });
}

export function drawText(pen: Pen, place: Placement, text: string, look: TextLook): void {
  const { size, colour, alignment } = look;
  pen.font = `${Math.round(size)}px ${look.typeface}`;
  pen.textBaseline = "top";
  pen.fillStyle = `rgba(${255 * colour.r}, ${255 * colour.g}, ${255 * colour.b}, ${colour.a})`;
  const lines = wrap(pen, text, look.wordWrap ? place.w : null);
  const step = lineHeight * size;
  const anchor = alignment >= 0 && alignment <= 8 ? Math.floor(alignment) : 0;
  const top = place.y + ((place.h - lines.length * step) * Math.floor(anchor / 3)) / 2;
  lines.forEach((line, i) => {
    pen.fillText(
      line,
      place.x + ((place.w - pen.measureText(line).width) * (anchor % 3)) / 2,
      top + i * step,
    );
  });
}

/** A hint in a dark box across the foot of a guide's page. */
export function pageCaption(pen: Pen, page: Placement, text: string, typeface: string): void {
  const pad = Math.max(5, 0.018 * page.w);
  const size = Math.max(11, Math.round(0.031 * page.h));
  pen.font = `600 ${size}px ${typeface}`;
  const lines = wrap(pen, text, page.w - 4 * pad);
  const step = Math.round(1.35 * size);
  const height = lines.length * step + 2 * pad;
  const x = page.x + pad;
  const y = page.y + page.h - height - pad;
  pen.beginPath();
  if (pen.roundRect) pen.roundRect(x, y, page.w - 2 * pad, height, 8);
  else pen.rect(x, y, page.w - 2 * pad, height);
  pen.fillStyle = "rgba(28, 22, 12, 0.92)";
  pen.fill();
  pen.strokeStyle = "#b08a4a";
  pen.lineWidth = 2;
  pen.stroke();
  pen.fillStyle = "#ffe9b8";
  pen.textBaseline = "alphabetic";
  lines.forEach((line, i) => {
    pen.fillText(line, x + pad, y + pad + i * step + size);
  });
}
