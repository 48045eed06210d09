// Whether a window is open, and how to close the topmost one: for fingers and gamepads, which have no Escape.

const resultWindow = ".rwin";
const quickList = "#gui .quicklist:not([hidden])";

/** The roots of everything that counts as an open window. */
// biome-ignore format: a list
export const openWindowSelectors = [
  ".win", ".mwin", resultWindow, ".npcgui", ".inwin", ".rpwin", ".smmapwin", ".sysmenu:not([hidden])", ".evroot",
  quickList, "#gui .chpop:not([hidden])", ".tsheet", ".tqi", ".tmenu",
].join(", ");

/** With the panels and forms beside which the game goes on. */
// biome-ignore format: a list
export const touchWindowSelectors = [
  openWindowSelectors, "#sidepanel:not([hidden])", ".temo", ".pdroot:not([hidden])", ".gdroot:not([hidden])",
  ".amroot:not([hidden])", ".smorderpanel", "#chatform:not([hidden])", ".padosk", ".askdim",
].join(", ");

/** What covers the whole screen, from the front to the back. */
const covers = ".sysmenu, .dialogdim, .hledit, .tlayer, .tlight";
const maps = ".smmap, .amroot";
const fullWindows = ".npcgui, .evroot";

/** Behind what nobody would see such a thing open. */
const hidesBehind = {
  map: covers,
  window: [covers, maps].join(),
  panel: [covers, maps, fullWindows].join(),
  chat: [covers, maps, fullWindows, ".altar-open", ".changing", ".hide-all", ".cutskip"].join(),
};

/** Classes of the page's body that count as an open window too. */
export const windowBodyClasses = ["result-open", "altar-open", "changing"] as const;

const closeTopSkips: readonly string[] = [resultWindow, quickList];

/** What a style sheet hides doesn't count. */
export function isShown(selectors: string): boolean {
  if (!selectors) return false;
  for (const element of document.querySelectorAll(selectors))
    if (element.getClientRects().length > 0) return true;
  return false;
}

export const countShown = (selectors: string): number =>
  [...document.querySelectorAll(selectors)].filter((element) => element.getClientRects().length > 0).length;

export const isCovered = (what: keyof typeof hidesBehind): boolean => isShown(hidesBehind[what]);

const bodyHasWindow = (): boolean => windowBodyClasses.some((name) => document.body.classList.contains(name));

export const isWindowOpen = (): boolean => bodyHasWindow() || isShown(openWindowSelectors);

const isOnlyResult = (selectors: string): boolean =>
  isShown(resultWindow) &&
  !isShown(
    selectors
      .split(",")
      .filter((one) => !closeTopSkips.includes(one.trim()))
      .join(),
  );

export const hasClosableWindow = (selectors: string): boolean =>
  (bodyHasWindow() || isShown(selectors)) && !isOnlyResult(selectors);

export function sendKeyTap(code: string, key = code): void {
  for (const type of ["keydown", "keyup"])
    document.body.dispatchEvent(new KeyboardEvent(type, { code, key, bubbles: true, cancelable: true }));
}

/** False when it did nothing: unless forced, a mission's result is left to its own buttons. */
export function closeTopWindow(selectors = openWindowSelectors, force = false): boolean {
  const list = document.querySelector<HTMLElement>(quickList);
  if (list && isShown(quickList)) {
    list.hidden = true;
    list.parentElement?.firstElementChild?.classList.remove("on");
    return true;
  }
  if (!force && isOnlyResult(selectors)) return false;
  sendKeyTap("Escape");
  return true;
}
