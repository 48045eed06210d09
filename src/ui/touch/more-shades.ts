// What a screen's edge cuts off of a tall window can't be guessed: a shade with an arrow tells that it can be dragged.
import { makeElement } from "../kit/elements";
import { setVariable, showIf } from "../kit/show";
import { paintedPart } from "../kit/tall-window";

/** The painted windows, which follow a finger up and down. */
export const pannable = ".mwin, .sidepanel, .rwin, .ng-frame";
/** The arrow lies on the frame, half outside, and not on what one reads or presses. */
const arrowRoom = 9;
/** A window's border may leave the screen without a word. */
const leastHidden = 12;

const shades = { above: makeElement("div", "tmore above"), below: makeElement("div", "tmore below") };

/** To be called whenever such a window may have come, gone or moved. */
export function showMoreShades(on: boolean): void {
  const windows = on ? [...document.querySelectorAll<HTMLElement>(`:is(${pannable}):not([hidden])`)] : [];
  const window = windows.findLast((one) => paintedPart(one).getBoundingClientRect().height > innerHeight);
  const box = window && paintedPart(window).getBoundingClientRect();
  showIf(box !== undefined && box.top < -leastHidden, shades.above);
  showIf(box !== undefined && box.bottom > innerHeight + leastHidden, shades.below);
  for (const shade of Object.values(shades)) {
    if (!shade.isConnected) document.body.append(shade);
    if (!box || shade.hidden) continue;
    // Beside some frames the picture is empty.
    const bare = Number(getComputedStyle(window).getPropertyValue("--bare-side")) * box.width;
    setVariable(shade, "left", `${box.left}px`);
    setVariable(shade, "width", `${Math.min(box.right - bare + arrowRoom, innerWidth) - box.left}px`);
  }
}
