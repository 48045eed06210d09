// Numbers and grades drawn with the skin's pictures.
import { resultGrades } from "../../../game/rules/mission-result";
import { placedImage } from "./placing";

/** A digit moves the next one on by its width less the overlap. */
export const digitOverlap = 4;

export const digitFontMetrics = {
  b: { height: 65, widths: [45, 41, 52, 48, 46, 47, 48, 45, 46, 47] },
  s: { height: 26, widths: [18, 16, 21, 19, 18, 19, 19, 19, 18, 19] },
} as const;

/** `x` is the place of the first digit, or from right to left that of the last. */
export function digitGlyphs(
  value: number,
  font: keyof typeof digitFontMetrics,
  x: number,
  y: number,
  leftToRight: boolean,
  scale = 1,
): HTMLImageElement[] {
  const { height, widths } = digitFontMetrics[font];
  const digits = [...String(Math.floor(Math.max(0, value)))];
  let left = x;
  return (leftToRight ? digits : digits.reverse()).map((digit, i) => {
    const width = widths[Number(digit)] ?? 0;
    const advance = (width - digitOverlap) * scale;
    if (!leftToRight && i > 0) left -= advance;
    const glyph = placedImage(`res/gamegui/number/${font}${digit}`, [left, y, width * scale, height * scale]);
    glyph.alt = digit;
    if (leftToRight) left += advance;
    return glyph;
  });
}

const gradeWidths = { S: 31, A: 36, B: 38, C: 34, D: 38 } as const;
const gradeHeight = 36;

/** A grade that isn't known reads as the best. */
export function gradeGlyph(grade: number | undefined, x: number, y: number): HTMLImageElement {
  const letter = resultGrades[grade ?? 0] ?? "S";
  const skin = `res/gamegui/number/rank_${letter.toLowerCase()}`;
  const glyph = placedImage(skin, [x, y, gradeWidths[letter], gradeHeight]);
  glyph.alt = letter;
  return glyph;
}
