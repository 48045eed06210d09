// Finds the controls that the gamepad can be on at this moment: those that a mouse could click.
import { isOnTop } from "../input/on-top";
import {
  padCellSelectors,
  padDialogSelectors,
  padFocusTargets,
  padHudAreas,
  padNeverFocused,
} from "./selectors";

export interface Candidate {
  readonly element: HTMLElement;
  readonly box: DOMRect;
}

const leastSize = 4;
/** What takes up more of the screen is a backdrop. */
const largestShare = 0.3;

/** The lists that pop up from the HUD are windows. */
export const isOnHud = (element: Element): boolean =>
  element.closest(padHudAreas) !== null && element.closest(padDialogSelectors) === null;

function candidateOf(element: HTMLElement): Candidate | null {
  const box = element.getBoundingClientRect();
  if (box.width < leastSize || box.height < leastSize) return null;
  const isHuge = box.width * box.height > largestShare * innerWidth * innerHeight;
  if (isHuge && !isTextArea(element) && !element.matches(padCellSelectors)) return null;
  if (element.matches(":disabled") || element.closest(padNeverFocused) || !isOnTop(element, box)) return null;
  const { visibility, opacity } = getComputedStyle(element);
  return visibility === "hidden" || opacity === "0" ? null : { element, box };
}

const isTextArea = (element: Element): boolean => element instanceof HTMLTextAreaElement;

/** Of controls within controls the innermost counts. */
function usable(elements: readonly HTMLElement[]): Candidate[] {
  const found = elements.flatMap((element) => candidateOf(element) ?? []);
  // In the page's order, whatever an element holds comes right after it.
  return found.filter(
    ({ element }, i) => !element.contains(found[i + 1]?.element ?? null) || element.matches(padCellSelectors),
  );
}

/** In the page's order. */
export function collect(): Candidate[] {
  const controls = [...document.body.querySelectorAll<HTMLElement>(padFocusTargets)];
  const inWindows = usable(controls.filter((element) => !isOnHud(element)));
  return inWindows.length > 0 ? inWindows : usable(controls);
}
