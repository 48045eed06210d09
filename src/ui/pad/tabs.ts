// The bumpers turn to a window's next tab.
import { centreX, centreY, columnOrder } from "./boxes";
import { type Candidate, isOnTop } from "./candidates";
import type { PadFocus } from "./focus";
import { padSelectedTab, padTabSelectors } from "./selectors";
import { syntheticClick } from "./synthetic-events";

const characterMenus = ["item", "skill", "quest", "network"];

const around = <T>(list: readonly T[], from: number, step: number): T | undefined =>
  list[(Math.max(0, from) + step + list.length) % list.length];

/** The chosen tab may be a mere picture, which nothing hits. */
const isOffered = ({ element, box }: Candidate): boolean =>
  element.matches(padSelectedTab) ? box.width > 0 : !element.matches(":disabled") && isOnTop(element, box);

function tabsOf(root: Element, selector: string): Candidate[] {
  return [...root.querySelectorAll<HTMLElement>(selector)]
    .map((element) => ({ element, box: element.getBoundingClientRect() }))
    .filter(isOffered)
    .sort((a, b) => columnOrder(a.box, b.box));
}

/** Where a window has two kinds of tabs, the kind that the focus is on turns, else the first kind. */
export function turnTab(focus: PadFocus, step: -1 | 1): void {
  const root = focus.scope ?? document.body;
  if (root.id === "sidepanel") {
    const menu = around(characterMenus, characterMenus.indexOf(root.getAttribute("data-menu") ?? ""), step);
    document.querySelector<HTMLElement>(`#gui .mbtn.${menu}`)?.click();
    focus.setFocus(null);
    return;
  }
  const isFocus = ({ element }: Candidate): boolean => element === focus.element;
  const kinds = padTabSelectors.map((selector) => tabsOf(root, selector));
  const focused = kinds.find((kind) => kind.some(isFocus));
  const tabs = focused ?? kinds.find((kind) => kind.length > 0) ?? [];
  const selected = tabs.findIndex(({ element }) => element.matches(padSelectedTab));
  const next = around(tabs, selected >= 0 ? selected : tabs.findIndex(isFocus), step);
  if (!next || !isOnTop(next.element, next.box)) return;
  focus.setFocus(focused ? next.element : null);
  syntheticClick(next.element, centreX(next.box), centreY(next.box));
}
