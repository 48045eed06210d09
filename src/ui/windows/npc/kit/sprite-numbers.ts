// Numbers from the skin's digits, small or big.
import { makeElement } from "../../../kit/elements";
import { type DigitFont, glyphsOf, placeGlyphs } from "../../shared/digit-glyphs";

/** Aligned to the right, x is where the last digit begins; to the left, the first. */
export function drawSpriteNumber(
  value: number,
  set: DigitFont,
  x: number,
  y: number,
  scale = 1,
  align: "left" | "right" = "right",
): HTMLElement {
  const whole = Math.floor(value);
  const number = makeElement("div", "ng-number");
  number.role = "img";
  number.ariaLabel = String(whole);
  number.append(...placeGlyphs(glyphsOf(whole), set, x, y, align === "left", scale));
  return number;
}
