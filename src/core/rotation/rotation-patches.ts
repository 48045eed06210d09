// Lets the page read sizes, points and rectangles as if the screen were turned with it.
import { flipMediaCondition, pageX, pageY, screenX, screenY, type Turn } from "./rotation-rules";

type PointRule = (turn: Turn, x: number, y: number) => number;

/** Reads a number that the platform keeps on a prototype; null where it has none. */
function reader(prototype: object, name: string): ((target: object) => number) | null {
  const get = Object.getOwnPropertyDescriptor(prototype, name)?.get;
  return get ? (target) => get.call(target) as number : null;
}

/** Replaces a pair of readings. What code made itself already counts as the page does. */
function patchPair(
  turn: Turn,
  prototype: object,
  [xName, yName]: readonly [string, string],
  [toX, toY]: readonly [PointRule, PointRule],
): void {
  const readX = reader(prototype, xName);
  const readY = reader(prototype, yName);
  if (!readX || !readY) return;
  const patch = (name: string, plain: typeof readX, rule: PointRule): void => {
    Object.defineProperty(prototype, name, {
      configurable: true,
      enumerable: true,
      get(this: object) {
        if (turn.deg === 0 || ("isTrusted" in this && !this.isTrusted)) return plain(this);
        return rule(turn, readX(this), readY(this));
      },
    });
  };
  patch(xName, readX, toX);
  patch(yName, readY, toY);
}

const point = [pageX, pageY] as const;
const movement = [
  ({ deg }: Turn, _dx: number, dy: number) => (deg === 90 ? dy : -dy),
  ({ deg }: Turn, dx: number) => (deg === 90 ? -dx : dx),
] as const;

function pageRect(turn: Turn, rect: DOMRect): DOMRect {
  if (turn.deg === 0) return rect;
  const x1 = pageX(turn, rect.left, rect.top);
  const y1 = pageY(turn, rect.left, rect.top);
  const x2 = pageX(turn, rect.right, rect.bottom);
  const y2 = pageY(turn, rect.right, rect.bottom);
  return new DOMRect(Math.min(x1, x2), Math.min(y1, y2), Math.abs(x2 - x1), Math.abs(y2 - y1));
}

function patchRects(turn: Turn, prototype: Element | Range): void {
  const { getBoundingClientRect, getClientRects } = prototype;
  prototype.getBoundingClientRect = function (this: Element | Range) {
    return pageRect(turn, getBoundingClientRect.call(this));
  };
  prototype.getClientRects = function (this: Element | Range) {
    const rects = getClientRects.call(this);
    if (turn.deg === 0) return rects;
    const turned = Array.from(rects, (rect) => pageRect(turn, rect));
    return Object.assign(turned, { item: (i: number) => turned[i] ?? null });
  };
}

function patchHitTests(turn: Turn): void {
  const { elementFromPoint, elementsFromPoint } = Document.prototype;
  Document.prototype.elementFromPoint = function (x, y) {
    return elementFromPoint.call(this, screenX(turn, x, y), screenY(turn, x, y));
  };
  Document.prototype.elementsFromPoint = function (x, y) {
    return elementsFromPoint.call(this, screenX(turn, x, y), screenY(turn, x, y));
  };
}

/** The window's own readings of its size, whatever the page is told. */
export interface RealSize {
  width(): number;
  height(): number;
}

function patchWindowSize(turn: Turn): RealSize {
  const patch = (name: "innerWidth" | "innerHeight", turned: () => number): (() => number) => {
    const get = Object.getOwnPropertyDescriptor(window, name)?.get;
    const real = (): number => (get ? (get.call(window) as number) : 0);
    Object.defineProperty(window, name, {
      configurable: true,
      enumerable: true,
      get: () => (turn.deg === 0 ? real() : turned()),
      set: () => undefined,
    });
    return real;
  };
  return { width: patch("innerWidth", () => turn.H), height: patch("innerHeight", () => turn.W) };
}

/** Patches the platform once; everything reads as always while turn.deg is 0. */
export function patchReadings(turn: Turn): RealSize {
  for (const names of [
    ["clientX", "clientY"],
    ["pageX", "pageY"],
    ["x", "y"],
  ] as const)
    patchPair(turn, MouseEvent.prototype, names, point);
  patchPair(turn, MouseEvent.prototype, ["movementX", "movementY"], movement);
  if (typeof Touch !== "undefined") {
    patchPair(turn, Touch.prototype, ["clientX", "clientY"], point);
    patchPair(turn, Touch.prototype, ["pageX", "pageY"], point);
  }
  patchRects(turn, Element.prototype);
  patchRects(turn, Range.prototype);
  patchHitTests(turn);
  const { matchMedia } = window;
  window.matchMedia = (query) => matchMedia.call(window, turn.deg === 0 ? query : flipMediaCondition(query));
  return patchWindowSize(turn);
}
