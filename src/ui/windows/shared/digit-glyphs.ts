// Numbers and grades drawn with the skin's pictures.
import { groupDigits } from "../../../core/numbers";
import { boardGrades } from "../../../game/rules/mission-result";
import { type Place, placedImage, placedText } from "./placing";
import "./digit-glyphs.css";

/** A digit moves the next one on by its width less the overlap. */
const digitOverlap = 4;

const digitFontMetrics = {
  b: { height: 65, widths: [45, 41, 52, 48, 46, 47, 48, 45, 46, 47], minus: 40, comma: 33 },
  s: { height: 26, widths: [18, 16, 21, 19, 18, 19, 19, 19, 18, 19], minus: 18, comma: 13 },
} as const;

/** Small or big. */
export type DigitFont = keyof typeof digitFontMetrics;

/** In groups of three. */
export const glyphsOf = (value: number): string[] =>
  [...groupDigits(value)].map((sign) => ({ ",": "comma", "-": "minus" })[sign] ?? sign);

/** Without one of its digits, a price would read as another one; so a text stands in for a picture that is late. */
function placeGlyph(skin: string, sign: string, place: Place): HTMLImageElement {
  const glyph = placedImage(skin, place);
  const text = placedText(sign, place, "lateglyph");
  text.style.fontSize = text.style.height;
  glyph.addEventListener("error", () => glyph.replaceWith(text));
  glyph.addEventListener("load", () => text.replaceWith(glyph));
  return glyph;
}

/** Glyphs side by side. `x` is the place of the first one, or from right to left that of the last. */
export function placeGlyphs(
  glyphs: readonly string[],
  font: DigitFont,
  x: number,
  y: number,
  leftToRight: boolean,
  scale: number,
): HTMLImageElement[] {
  const { height, widths, ...signs } = digitFontMetrics[font];
  let at = x;
  return (leftToRight ? glyphs : [...glyphs].reverse()).map((name) => {
    const width = name === "minus" || name === "comma" ? signs[name] : (widths[Number(name)] ?? 0);
    const sign = { comma: ",", minus: "-" }[name] ?? name;
    const place = [at, y, width * scale, height * scale] as const;
    const glyph = placeGlyph(`res/gamegui/number/${font}${name}`, sign, place);
    at += (leftToRight ? 1 : -1) * (width - digitOverlap) * scale;
    return glyph;
  });
}

export function digitGlyphs(
  value: number,
  font: DigitFont,
  x: number,
  y: number,
  leftToRight: boolean,
  scale = 1,
): HTMLImageElement[] {
  const digits = glyphsOf(Math.floor(Math.max(0, value)));
  const images = placeGlyphs(digits, font, x, y, leftToRight, scale);
  const shown = leftToRight ? digits : [...digits].reverse();
  images.forEach((image, i) => {
    image.alt = shown[i]?.replace("comma", ",") ?? "";
  });
  return images;
}

const gradeWidths = { S: 31, A: 36, B: 38, C: 34, D: 38 } as const;
const gradeHeight = 36;

/** A grade that isn't known reads as the best. */
export function gradeGlyph(grade: number | undefined, x: number, y: number): HTMLImageElement {
  const letter = boardGrades[grade ?? 0] ?? "S";
  const skin = `res/gamegui/number/rank_${letter.toLowerCase()}`;
  const glyph = placedImage(skin, [x, y, gradeWidths[letter], gradeHeight]);
  glyph.alt = letter;
  return glyph;
}
