// On a phone, a guide's page and the buttons around it are enlarged until they fill the screen.

/** A rectangle in the page's pixels, from the top left corner of the 3D view. */
export interface Placement {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

export interface Spot {
  x: number;
  y: number;
}

/** The point (cx, cy) is drawn at (X, Y), and everything is z times as large around it. */
export interface PageZoom {
  readonly z: number;
  readonly cx: number;
  readonly cy: number;
  readonly X: number;
  readonly Y: number;
}

const screenShare = 0.96;
const mostZoom = 2.4;
const leastZoom = 1.05;

/** The edges count as inside. */
export const inside = (point: Spot | null, { x, y, w, h }: Placement): boolean =>
  point !== null && point.x >= x && point.x <= x + w && point.y >= y && point.y <= y + h;

export function zoomed(place: Placement, zoom: PageZoom | null): Placement {
  if (!zoom) return place;
  const { z, cx, cy, X, Y } = zoom;
  return { x: X + (place.x - cx) * z, y: Y + (place.y - cy) * z, w: place.w * z, h: place.h * z };
}

export const unzoomed = (place: Placement, zoom: PageZoom | null): Placement =>
  zoomed(place, zoom && { z: 1 / zoom.z, cx: zoom.X, cy: zoom.Y, X: zoom.cx, Y: zoom.cy });

/** The zoom for a page and those buttons that lie near it; none when they fill the screen already. */
export function fitPage(
  page: Placement,
  buttons: readonly Placement[],
  width: number,
  height: number,
): PageZoom | null {
  const isNear = ({ x, y, w, h }: Placement): boolean =>
    x + w >= page.x - page.w / 2 &&
    x <= page.x + 1.5 * page.w &&
    y + h >= page.y - page.h / 2 &&
    y <= page.y + 1.5 * page.h;
  const all = [page, ...buttons.filter(isNear)];
  const left = Math.min(...all.map(({ x }) => x));
  const top = Math.min(...all.map(({ y }) => y));
  const right = Math.max(...all.map(({ x, w }) => x + w));
  const bottom = Math.max(...all.map(({ y, h }) => y + h));
  const z = Math.min(
    (screenShare * height) / (bottom - top),
    (screenShare * width) / (right - left),
    mostZoom,
  );
  return z > leastZoom
    ? { z, cx: (left + right) / 2, cy: (top + bottom) / 2, X: width / 2, Y: height / 2 }
    : null;
}
