// Numbers from the skin's digits, small or big.
import { makeElement } from "../../../kit/elements";
import { placedImage } from "../../shared/placing";

export type DigitSet = "s" | "b";

const digitWidths = {
  s: [18, 16, 21, 19, 18, 19, 19, 19, 18, 19],
  b: [45, 41, 52, 48, 46, 47, 48, 45, 46, 47],
};
const digitHeights = { s: 26, b: 65 };
const minusWidths = { s: 18, b: 40 };
const overlap = 4;

/** Aligned to the right, x is where the last digit begins; to the left, the first. */
export function drawSpriteNumber(
  value: number,
  set: DigitSet,
  x: number,
  y: number,
  scale = 1,
  align: "left" | "right" = "right",
): HTMLElement {
  const whole = Math.floor(value);
  const glyphs = [...(value < 0 ? ["minus"] : []), ...String(Math.abs(whole))];
  if (align === "right") glyphs.reverse();
  const number = makeElement("div", "ng-number");
  number.role = "img";
  number.ariaLabel = String(whole);
  let at = x;
  for (const glyph of glyphs) {
    const width = glyph === "minus" ? minusWidths[set] : digitWidths[set][Number(glyph)];
    const place = [at, y, width * scale, digitHeights[set] * scale] as const;
    number.append(placedImage(`res/gamegui/number/${set}${glyph}`, place));
    at += (align === "right" ? -1 : 1) * (width - overlap) * scale;
  }
  return number;
}
