// What a screen's edge cuts off of a tall window can't be guessed: a shade with an arrow tells that it can be dragged.
import { makeElement } from "../kit/elements";
import { setVariable, showIf } from "../kit/show";
import { paintedPart } from "../kit/tall-window";

/** The painted windows, which follow a finger up and down. */
export const pannable = ".mwin, .sidepanel, .rwin, .ng-frame";
/** A window's border may leave the screen without a word. */
const leastHidden = 12;

const shades = { above: makeElement("div", "tmore above"), below: makeElement("div", "tmore below") };

/** To be called whenever such a window may have come, gone or moved. */
export function showMoreShades(on: boolean): void {
  const boxes = on
    ? [...document.querySelectorAll<HTMLElement>(`:is(${pannable}):not([hidden])`)].map((window) =>
        paintedPart(window).getBoundingClientRect(),
      )
    : [];
  const box = boxes.findLast(({ height }) => height > innerHeight);
  showIf(box !== undefined && box.top < -leastHidden, shades.above);
  showIf(box !== undefined && box.bottom > innerHeight + leastHidden, shades.below);
  for (const shade of Object.values(shades)) {
    if (!shade.isConnected) document.body.append(shade);
    if (!box || shade.hidden) continue;
    setVariable(shade, "left", `${box.left}px`);
    setVariable(shade, "width", `${box.width}px`);
  }
}
