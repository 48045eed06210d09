// Whether a control could be pressed where it lies.

/** Nothing lies over its middle, and no list has scrolled that out of sight. */
export function isOnTop(element: Element, box = element.getBoundingClientRect()): boolean {
  const { left, top, width, height } = box;
  const there = (): Element | null => document.elementFromPoint(left + width / 2, top + height / 2);
  return width > 0 && height > 0 && element.contains(there());
}
