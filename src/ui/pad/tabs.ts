// The bumpers turn to a window's next tab.

import { isOnTop } from "../input/on-top";
import { centreX, centreY } from "./boxes";
import type { PadFocus } from "./focus";
import { reveal } from "./scrolling";
import { padSelectedPattern, padTabSelectors } from "./selectors";
import { syntheticClick } from "./synthetic-events";

/**
 * The order here is the turning order. Each entry is compared with the panel's data-menu and also
 * picks the button by its class.
 */
const characterMenus = ["item", "skill", "quest", "network"];

/**
 * Wraps at both ends: in a list of four, a step of -1 from 0 gives (0 - 1 + 4) % 4 = 3. A from of
 * -1 counts as 0, and an empty list gives undefined.
 */
const around = <T>(list: readonly T[], from: number, step: number): T | undefined =>
  list[(Math.max(0, from) + step + list.length) % list.length];

/** Also those that are scrolled out of sight. */
const tabsOf = (root: Element, selector: string): HTMLElement[] =>
  [...root.querySelectorAll<HTMLElement>(selector)].filter(
    (tab) =>
      tab.getClientRects().length > 0 && (tab.matches(padSelectedPattern) || !tab.matches(":disabled")),
  );

export function hasTabs({ scope }: PadFocus): boolean {
  const root = scope ?? document.body;
  return root.id === "sidepanel" || padTabSelectors.some((selector) => tabsOf(root, selector).length > 1);
}

/** Where a window has two kinds of tabs, the kind that the focus is on turns, else the first kind. */
export function turnTab(focus: PadFocus, step: -1 | 1): void {
  const root = focus.scope ?? document.body;
  if (root.id === "sidepanel") {
    const menu = around(characterMenus, characterMenus.indexOf(root.getAttribute("data-menu") ?? ""), step);
    document.querySelector<HTMLElement>(`#gui .mbtn.${menu}`)?.click();
    focus.forget();
    return;
  }
  const isFocus = (tab: Element): boolean => tab === focus.element;
  const kinds = padTabSelectors.map((selector) => tabsOf(root, selector));
  const focused = kinds.find((kind) => kind.some(isFocus));
  const tabs = focused ?? kinds.find((kind) => kind.length > 0) ?? [];
  const selected = tabs.findIndex((tab) => tab.matches(padSelectedPattern));
  // With no tab selected the turn starts at the focused one; with neither, a step of 1 lands on
  // the second tab.
  const next = around(tabs, selected >= 0 ? selected : tabs.findIndex(isFocus), step);
  // Scrolling comes before measuring, since the click below uses the box's centre and a box taken
  // earlier could be out of date.
  if (next) reveal(next);
  const box = next?.getBoundingClientRect();
  // Stops before focus or click, so a covered tab changes neither.
  if (!next || !box || !isOnTop(next, box)) return;
  if (focused) focus.setFocus(next);
  else focus.forget();
  syntheticClick(next, centreX(box), centreY(box));
}
