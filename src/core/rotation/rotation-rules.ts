// The arithmetic of a page turned by a quarter: points, media queries and viewport units.

/** The turn of the page in degrees, and the real size of the viewport. */
export interface Turn {
  deg: 0 | 90 | -90;
  W: number;
  H: number;
}

/** A place on the screen as the turned page counts it: x. */
export const pageX = ({ deg, H }: Turn, x: number, y: number): number =>
  deg === 90 ? y : deg === -90 ? H - y : x;
export const pageY = ({ deg, W }: Turn, x: number, y: number): number =>
  deg === 90 ? W - x : deg === -90 ? x : y;

/** And back: where a place of the page is on the screen. */
export const screenX = ({ deg, W }: Turn, x: number, y: number): number =>
  deg === 90 ? W - y : deg === -90 ? y : x;
export const screenY = ({ deg, H }: Turn, x: number, y: number): number =>
  deg === 90 ? x : deg === -90 ? H - x : y;

const ratio = /(min-|max-)?(device-)?aspect-ratio\s*:\s*(\d*\.?\d+)\s*\/\s*(\d*\.?\d+)/g;
const otherLimit: Readonly<Record<string, string>> = { "min-": "max-", "max-": "min-" };
const otherSide: Readonly<Record<string, string>> = {
  width: "height",
  height: "width",
  portrait: "landscape",
  landscape: "portrait",
};

/** The media condition that says of the real screen what the given one says of the turned page. */
export const flipMediaCondition = (condition: string): string =>
  condition
    .replace(
      ratio,
      (_, limit = "", device = "", width: string, height: string) =>
        `${otherLimit[limit] ?? ""}${device}aspect-ratio: ${height}/${width}`,
    )
    .replace(/\b(?:width|height|portrait|landscape)\b/g, (word) => otherSide[word] ?? word);

const viewportUnit = /(?<=[\d.])([sld]?v)([wh])\b/g;

/** 100vw becomes 100vh, 50dvh becomes 50dvw. */
const swapViewportUnits = (value: string): string =>
  value.replace(viewportUnit, (_, unit: string, side: string) => unit + (side === "w" ? "h" : "w"));

/**
 * A declaration's value on a turned page. Chromium takes a finger's way on the screen for its way in the box, so it scrolls no
 * box of which one side is closed. Where nothing sticks out on that side, an open one looks and behaves the same.
 */
export const turnValue = (property: string, value: string): string =>
  property === "overflow" && /^(?:hidden auto|auto hidden)$/.test(value) ? "auto" : swapViewportUnits(value);
