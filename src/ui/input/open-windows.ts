// What counts as an open window, and how to close the topmost one: for fingers and gamepads, which have no Escape.
import { fakeKeyTap } from "./fake-keys";

/**
 * Escape closes a "window", for which the controls on the screen step aside, and a "panel", beside which the game goes on. A
 * "cover" has a way out of its own. A "state" is a class of the page's body while a window is up; "none" is no window at all.
 */
type Kind = "window" | "panel" | "cover" | "state" | "none";

/** What a key opens, from the back to the front. */
const openers = ["chat", "panel", "window", "map"] as const;
type Opener = (typeof openers)[number];

const resultWindow = ".rwin";
const quickList = "#gui .quicklist:not([hidden])";

/**
 * Everything that opens over the game. The third column is the foremost thing that nobody would see open behind it, as little as
 * what lies further back.
 */
// biome-ignore format: a table
const everything: readonly (readonly [root: string, kind: Kind, hides?: Opener])[] = [
  [".win",                        "window"],
  [".mwin",                       "window"],
  [resultWindow,                  "window"],
  [".npcgui",                     "window", "panel"],
  [".evroot",                     "window", "panel"],
  [".inwin",                      "window"],
  [".rpwin",                      "window"],
  [".smmapwin",                   "window", "window"],
  [".sysmenu:not([hidden])",      "window", "map"],
  [quickList,                     "window"],
  ["#gui .chpop:not([hidden])",   "window"],
  [".tsheet",                     "window", "map"],
  [".tqi",                        "window", "map"],
  [".tmenu",                      "window", "map"],
  [".temo",                       "panel",  "map"],
  [".amroot",                     "panel",  "window"],
  ["#sidepanel:not([hidden],[inert])", "panel"],
  ["#chatform:not([hidden])",     "panel"],
  [".padosk",                     "panel"],
  [".pdroot",                     "panel",  "map"],
  [".gdroot",                     "panel",  "map"],
  [".smorderpanel",               "panel",  "map"],
  [".askdim",                     "panel",  "map"],
  [".dialogdim",                  "cover",  "map"],
  [".hledit:not([hidden])",       "cover",  "map"],
  [".tlight",                     "cover",  "map"],
  [".result-open",                "state"],
  [".altar-open",                 "state",  "chat"],
  [".changing",                   "state",  "chat"],
  [".hide-all",                   "none",   "chat"],
  [".cutskip",                    "none",   "chat"],
];

type Row = (typeof everything)[number];
const rootsWhere = (test: (row: Row) => boolean): string =>
  everything
    .filter(test)
    .map(([root]) => root)
    .join();
const rootsOf = (...kinds: readonly Kind[]): string => rootsWhere(([, kind]) => kinds.includes(kind));

export const openWindowSelectors = rootsOf("window");
export const touchWindowSelectors = rootsOf("window", "panel");
export const allWindowSelectors = rootsOf("window", "panel", "cover");
const windowBodyClasses = rootsOf("state");
/** Fingers and gamepads leave a result to its own buttons, and the quick list goes before anything else. */
const closeTopSkips = `${resultWindow},${quickList}`;

/** What a style sheet hides doesn't count. */
const isDrawn = (element: Element): boolean => element.getClientRects().length > 0;
const allOf = (selectors: string): Element[] => [...document.querySelectorAll(selectors)];

export const isShown = (selectors: string): boolean => allOf(selectors).some(isDrawn);
export const countShown = (selectors: string): number => allOf(selectors).filter(isDrawn).length;

/** Whether nobody would see such a thing open. */
export const isCovered = (what: Opener): boolean =>
  isShown(
    rootsWhere(([, , hides]) => hides !== undefined && openers.indexOf(hides) >= openers.indexOf(what)),
  );

export const bodyHasWindow = (): boolean => document.body.matches(windowBodyClasses);
export const isWindowOpen = (): boolean => bodyHasWindow() || isShown(openWindowSelectors);

const isOnlyResult = (selectors: string): boolean =>
  isShown(resultWindow) &&
  !allOf(selectors).some((element) => !element.matches(closeTopSkips) && isDrawn(element));

/** While there is one, Escape is meant for it. */
export const hasClosableWindow = (): boolean =>
  (bodyHasWindow() || isShown(touchWindowSelectors)) && !isOnlyResult(touchWindowSelectors);

/** False when it did nothing: unless forced, a mission's result is left to its own buttons. */
export function closeTopWindow(selectors = openWindowSelectors, force = false): boolean {
  const list = document.querySelector<HTMLElement>(quickList);
  if (list && isShown(quickList)) {
    list.hidden = true;
    list.parentElement?.firstElementChild?.classList.remove("on");
    return true;
  }
  if (!force && isOnlyResult(selectors)) return false;
  fakeKeyTap("Escape");
  return true;
}
