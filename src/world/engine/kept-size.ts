// How large an element of the page is. To ask the element itself in the middle of a frame, after styles were written,
// makes the browser lay the whole page out anew.

export interface KeptSize {
  width: number;
  height: number;
}

const sizes = new WeakMap<Element, KeptSize>();

/** In CSS pixels, as the last frame was laid out. The record is kept up to date. */
export function keptSize(element: Element): Readonly<KeptSize> {
  const known = sizes.get(element);
  if (known) return known;
  const size = { width: element.clientWidth, height: element.clientHeight };
  sizes.set(element, size);
  new ResizeObserver(() => {
    size.width = element.clientWidth;
    size.height = element.clientHeight;
  }).observe(element);
  return size;
}
