// Which of several boxes on the screen is the next one in a direction, and which stands where another stood.
import { type PadDirection, padVectors } from "./reading";

export interface Box {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export const centreX = ({ left, right }: Box): number => (left + right) / 2;
export const centreY = ({ top, bottom }: Box): number => (top + bottom) / 2;

export const distance = (a: Box, b: Box): number =>
  Math.hypot(centreX(a) - centreX(b), centreY(a) - centreY(b));

/** Between their nearest edges; negative where both lie in one column, or in one row. */
const gapAside = (a: Box, b: Box): number => Math.max(a.left - b.right, b.left - a.right);
const gapAbove = (a: Box, b: Box): number => Math.max(a.top - b.bottom, b.top - a.bottom);

export const sharesRow = (a: Box, b: Box): boolean => gapAbove(a, b) < 0;
export const overlaps = (a: Box, b: Box): boolean => sharesRow(a, b) && gapAside(a, b) < 0;

/** Pixels by which boxes may be off and still count as level. */
const slack = 2;
const rimShare = 0.12;
/** How much farther aside than ahead something may lie and still be in that direction. */
const flattest = 3;
const never = Number.POSITIVE_INFINITY;

/** The first of those with the lowest score; none scores infinitely. */
export function lowest<T>(items: Iterable<T>, score: (item: T) => number): T | null {
  let best: T | null = null;
  let least = never;
  for (const item of items) {
    const value = score(item);
    if (value < least) [best, least] = [item, value];
  }
  return best;
}

function offset(from: Box, to: Box, direction: PadDirection): { along: number; across: number } {
  const { x, y } = padVectors[direction];
  const dx = centreX(to) - centreX(from);
  const dy = centreY(to) - centreY(from);
  return { along: dx * x + dy * y, across: Math.abs(dx * y + dy * x) };
}

/** Without its rim. The cells of a grid overlap a little, and must still count as side by side. */
function coreOf({ left, top, right, bottom }: Box): Box {
  const rim = rimShare * Math.min(right - left, bottom - top);
  return { left: left + rim, top: top + rim, right: right - rim, bottom: bottom - rim };
}

/** For controls of any size: what is in line comes before what is near. */
export function stepScore(start: Box, goal: Box, direction: PadDirection): number {
  const [from, to] = [coreOf(start), coreOf(goal)];
  const { along } = offset(from, to, direction);
  if (along <= slack) return never;
  const isSideways = padVectors[direction].x !== 0;
  const ahead = (isSideways ? gapAside : gapAbove)(from, to);
  const aside = (isSideways ? gapAbove : gapAside)(from, to);
  const far = ahead < -slack ? 400 : Math.max(0, ahead);
  if (aside < 0) return far;
  // What lies beside it, and only a little lower, isn't below it.
  if (aside > flattest * along) return never;
  // As far as from middle to middle between two of its size; a larger one begins nearer.
  const size = isSideways ? from.bottom - from.top : from.right - from.left;
  return far + 2.2 * (aside + size) + 30;
}

/** For the keyboard's staggered rows. */
export function keyStepScore(from: Box, to: Box, direction: PadDirection): number {
  const { along, across } = offset(from, to, direction);
  return along > slack ? along + 3 * across : never;
}

/** It stands over the other one's middle. */
export function covers(box: Box, old: Box): boolean {
  const [x, y] = [centreX(old), centreY(old)];
  return x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
}

/** How badly a control stands in for one that is gone. */
export function standInScore(old: Box, box: Box, sameKey: boolean): number {
  const place = covers(box, old) ? (sameKey ? -1_000_000 : -100_000) : sharesRow(old, box) ? 0 : 10_000;
  return distance(old, box) + place + (sameKey ? 0 : 20);
}

export function readingOrder(a: Box, b: Box): number {
  const dy = centreY(a) - centreY(b);
  return Math.abs(dy) > 12 ? dy : centreX(a) - centreX(b);
}
