// Scrolls the list that the gamepad is in.
import { type PadDirection, type PadReading, padVectors } from "./reading";

/** Pixels a second at full tilt. */
const stickSpeed = 900;
const pageShare = 0.6;

const scrolls = (overflow: string): boolean => overflow === "auto" || overflow === "scroll";

const scrollsDown = (element: Element): boolean =>
  element.scrollHeight > element.clientHeight + 1 && scrolls(getComputedStyle(element).overflowY);
const scrollsSideways = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth + 1 && scrolls(getComputedStyle(element).overflowX);
const isScrollable = (element: Element): boolean => scrollsDown(element) || scrollsSideways(element);

/** The element itself, or the nearest one around it. */
export function scrollerAround(element: Element | null, fits = isScrollable): Element | null {
  for (let at = element; at && at !== document.body; at = at.parentElement) if (fits(at)) return at;
  return null;
}

export const scrollerInside = (root: Element | null): Element | null =>
  [...(root?.querySelectorAll("*") ?? [])].find(isScrollable) ?? null;

/** Into view within its lists. The page itself stays: it would jump for what is still sliding in. */
export function reveal(element: Element): void {
  const page = document.documentElement;
  const { scrollLeft, scrollTop } = page;
  element.scrollIntoView({ block: "nearest", inline: "nearest", behavior: "instant" });
  page.scrollTo({ left: scrollLeft, top: scrollTop, behavior: "instant" });
}

/** It has more to show that way. */
export function canScroll(element: Element, direction: PadDirection): boolean {
  const { x, y } = padVectors[direction];
  if (!(x ? scrollsSideways(element) : scrollsDown(element))) return false;
  const at = x ? element.scrollLeft : element.scrollTop;
  const most = x ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight;
  return x + y < 0 ? at >= 1 : at <= most - 2;
}

export function scrollPage(element: Element, direction: PadDirection): void {
  const { x, y } = padVectors[direction];
  const [left, top] = [x * pageShare * element.clientWidth, y * pageShare * element.clientHeight];
  element.scrollBy({ left, top, behavior: "instant" });
}

export function scrollByStick(element: Element, { right }: PadReading, dt: number): void {
  element.scrollBy({ left: right.x * stickSpeed * dt, top: right.y * stickSpeed * dt, behavior: "instant" });
}
