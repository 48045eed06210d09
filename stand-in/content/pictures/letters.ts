// Lettering as outlines, from the typeface that the page ships: text in a drawing would take any font of the machine.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { create, type Font } from "fontkit";
import { hexOf, n, type Tone } from "./draw";

const { resolve } = createRequire(import.meta.url);

const open = (file: string): Font => {
  const font = create(readFileSync(file));
  if (!("layout" in font)) throw new Error(`${file} holds more than one font`);
  return font;
};
const latin = open(resolve("@fontsource/mali/files/mali-latin-700-normal.woff2"));
const thai = open(resolve("@fontsource/mali/files/mali-thai-700-normal.woff2"));
const isThai = /[\u0e00-\u0e7f]/;

export interface Lettering {
  size: number;
  tone?: Tone;
  /** An edge round the letters. */
  edge?: Tone;
  edgeWidth?: number;
  anchor?: "start" | "middle" | "end";
  /** Pixels between letters. */
  gap?: number;
}

interface Glyph {
  path: string;
  x: number;
}

function set(text: string, size: number, gap: number): { glyphs: Glyph[]; width: number } {
  const glyphs: Glyph[] = [];
  let x = 0;
  for (const run of text.split(/([\u0e00-\u0e7f]+)/)) {
    if (run === "") continue;
    const font = isThai.test(run) ? thai : latin;
    const scale = size / font.unitsPerEm;
    const { glyphs: found, positions } = font.layout(run);
    found.forEach((glyph, i) => {
      const { xAdvance = 0, xOffset = 0, yOffset = 0 } = positions[i] ?? {};
      const path = glyph.path
        .scale(scale, -scale)
        .translate(x + xOffset * scale, -yOffset * scale)
        .toSVG();
      if (path) glyphs.push({ path, x });
      x += xAdvance * scale + (xAdvance > 0 ? gap : 0);
    });
  }
  return { glyphs, width: x - gap };
}

export const textWidth = (text: string, size: number, gap = 0): number => set(text, size, gap).width;

/** A line of text; y is its base line. */
export function letters(text: string, x: number, y: number, options: Lettering): string {
  const { size, tone = "Ink", edge, edgeWidth = size * 0.16, anchor = "start", gap = 0 } = options;
  const { glyphs, width } = set(text, size, gap);
  const left = x - (anchor === "middle" ? width / 2 : anchor === "end" ? width : 0);
  const path = glyphs.map((glyph) => glyph.path).join("");
  const back = edge ? `<path d="${path}" stroke="${hexOf(edge)}" stroke-width="${n(edgeWidth * 2)}"/>` : "";
  return `<g transform="translate(${n(left)} ${n(y)})">${back}<path d="${path}" fill="${hexOf(tone)}"/></g>`;
}

/** Each letter for itself with the place where it begins, for lettering that dances. */
export const letterPaths = (text: string, size: number, gap = 0): { glyphs: Glyph[]; width: number } =>
  set(text, size, gap);
