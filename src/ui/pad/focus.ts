// The control that the gamepad is on: where it starts, how it moves, and how it is found again after a redraw.
import { isShown } from "../input/open-windows";
import { centreX, centreY, lowest, readingOrder, standInScore, stepScore } from "./boxes";
import { type Candidate, collect, isOnHud, isOnTop } from "./candidates";
import type { PadDirection } from "./reading";
import { canScroll, scrollerAround, scrollPage } from "./scrolling";
import { padDialogSelectors, padElementKey, padFirstFocus, padModalDialogs } from "./selectors";
import { moveHover } from "./synthetic-events";

interface FocusMemory {
  readonly element: HTMLElement;
  box: DOMRect;
  readonly key: string;
  /** Its window or screen. */
  readonly scope: Element | null;
}

/** Milliseconds in which a dialog that has just come ignores presses: they were meant for the fight. */
const dialogGuard = 500;

const isDisplayed = (element: Element | null): element is Element =>
  Boolean(element?.getClientRects().length);

function isScrolledAway(element: Element, box: DOMRect): boolean {
  const [x, y] = [centreX(box), centreY(box)];
  const hides = (around: Element): boolean => {
    const { left, right, top, bottom } = around.getBoundingClientRect();
    return scrollerAround(around) === around && (x < left || x >= right || y < top || y >= bottom);
  };
  return box.height > 0 && scrollerAround(element, hides) !== null;
}

export class PadFocus {
  element: HTMLElement | null = null;
  private at: FocusMemory | null = null;
  /** Where the focus was when something else came over it. */
  private before: FocusMemory | null = null;
  private dialog: Element | null = null;
  private dialogAt = Number.NEGATIVE_INFINITY;

  /** The window that it is in. */
  get scope(): Element | null {
    return this.element ? (this.at?.scope ?? null) : null;
  }

  setFocus(element: HTMLElement | null, reveal = true): void {
    const old = this.element;
    if (element === old) return;
    this.element = element;
    if (element && reveal)
      element.scrollIntoView({ block: "nearest", inline: "nearest", behavior: "instant" });
    if (element) {
      const scope = element.closest(`${padDialogSelectors}, .screen`);
      this.at = { element, box: element.getBoundingClientRect(), key: padElementKey(element), scope };
    }
    const box = this.at?.box;
    moveHover(old, element, box && { clientX: centreX(box), clientY: centreY(box) });
  }

  clear(): void {
    this.setFocus(null);
    this.at = this.before = this.dialog = null;
  }

  pickFirst(candidates = this.collect()): void {
    for (const selector of padFirstFocus) {
      const first = candidates.find(({ element }) => element.matches(selector));
      if (!first) continue;
      this.setFocus(first.element);
      return;
    }
    this.setFocus(candidates.toSorted((a, b) => readingOrder(a.box, b.box))[0]?.element ?? null);
  }

  isGuarded(now: number): boolean {
    return now - this.dialogAt < dialogGuard;
  }

  /** Goes into a modal dialog that has just appeared. */
  followDialog(now: number): void {
    const selector = padModalDialogs.find(isShown);
    const dialog = selector ? ([...document.querySelectorAll(selector)].findLast(isDisplayed) ?? null) : null;
    if (dialog === this.dialog) return;
    this.dialog = dialog;
    this.dialogAt = dialog ? now : Number.NEGATIVE_INFINITY;
    if (!dialog || dialog.contains(this.element)) return;
    if (this.element) this.before = this.at;
    const all = this.collect();
    const inside = all.filter(({ element }) => dialog.contains(element));
    this.pickFirst(inside.length > 0 ? inside : all);
  }

  /** False when the focus has to be found anew. On the HUD it only waits for a window that is still sliding in. */
  holds(): boolean {
    const { element, at } = this;
    if (!element || !at) return false;
    const box = element.getBoundingClientRect();
    if (box.height > 0) at.box = box;
    return isOnTop(element, box) && !isOnHud(element);
  }

  recover(): void {
    const { element, at, before } = this;
    const candidates = this.collect();
    if (element && candidates.some((candidate) => candidate.element === element)) return;
    if (element && at) {
      const isReplaced = !element.isConnected || isScrolledAway(element, at.box);
      if (isReplaced && this.refocus(at, candidates)) return;
      const isGone = !isDisplayed(element);
      this.before = null;
      if (isGone && before && this.refocus(before, candidates)) return;
      this.before = isGone ? before : at;
    }
    this.pickFirst(candidates);
  }

  /** A list is scrolled to its end before the focus leaves it: its other rows couldn't be reached otherwise. */
  move(direction: PadDirection): void {
    const from = this.element;
    if (!from) {
      this.pickFirst();
      return;
    }
    let next = this.nextFrom(from, direction);
    const list = scrollerAround(from, (around) => canScroll(around, direction));
    if (list && !list.contains(next)) {
      scrollPage(list, direction);
      next = this.nextFrom(from, direction, list);
    }
    if (next) this.setFocus(next);
  }

  /** A dialog that is still sliding in is waited for: a press must not go to the HUD meanwhile. */
  private collect(): Candidate[] {
    return collect().filter(({ element }) => !this.dialog || !isOnHud(element));
  }

  private nextFrom(
    from: Element,
    direction: PadDirection,
    within: Element = document.body,
  ): HTMLElement | null {
    const start = from.getBoundingClientRect();
    const others = this.collect().filter(({ element }) => element !== from && within.contains(element));
    return lowest(others, ({ box }) => stepScore(start, box, direction))?.element ?? null;
  }

  /** Takes the control that stands where the remembered one stood. It scrolls nothing: the player may be at that. */
  private refocus({ scope, box: old, key }: FocusMemory, candidates: readonly Candidate[]): boolean {
    if (!isDisplayed(scope)) return false;
    const best = lowest(
      candidates.filter(({ element }) => scope.contains(element)),
      ({ element, box }) => standInScore(old, box, padElementKey(element) === key),
    );
    if (best) this.setFocus(best.element, false);
    return best !== null;
  }
}
