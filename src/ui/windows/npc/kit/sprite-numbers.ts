// Numbers from the skin's digits, small or big.
import { makeElement } from "../../../kit/elements";
import { digitFontMetrics, digitOverlap } from "../../shared/digit-glyphs";
import { placedImage } from "../../shared/placing";

export type DigitSet = "s" | "b";

const minusWidths = { s: 18, b: 40 };

/** Aligned to the right, x is where the last digit begins; to the left, the first. */
export function drawSpriteNumber(
  value: number,
  set: DigitSet,
  x: number,
  y: number,
  scale = 1,
  align: "left" | "right" = "right",
): HTMLElement {
  const { height, widths } = digitFontMetrics[set];
  const whole = Math.floor(value);
  const glyphs = [...(value < 0 ? ["minus"] : []), ...String(Math.abs(whole))];
  if (align === "right") glyphs.reverse();
  const number = makeElement("div", "ng-number");
  number.role = "img";
  number.ariaLabel = String(whole);
  let at = x;
  for (const glyph of glyphs) {
    const width = glyph === "minus" ? minusWidths[set] : widths[Number(glyph)];
    const place = [at, y, width * scale, height * scale] as const;
    number.append(placedImage(`res/gamegui/number/${set}${glyph}`, place));
    at += (align === "right" ? -1 : 1) * (width - digitOverlap) * scale;
  }
  return number;
}
