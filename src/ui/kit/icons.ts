// The line drawings that are part of the client, in a box of 40 by 40.
import { makeSvgElement } from "./elements";

export function drawIcon(lines: readonly (readonly [path: string, className?: string])[]): SVGSVGElement {
  const icon = makeSvgElement("svg", { viewBox: "0 0 40 40", "aria-hidden": "true", class: "lineicon" });
  icon.append(
    ...lines.map(([d, className]) => makeSvgElement("path", { d, ...(className && { class: className }) })),
  );
  return icon;
}

/** A speaker with sound arcs ("snd") and a cross ("mute"); the style sheet shows one of the two. */
export const muteIcon = (): SVGSVGElement =>
  drawIcon([
    ["M7 16v8h5l8 6.5v-21L12 16z", "solid"],
    ["M25.5 15.5a6.5 6.5 0 0 1 0 9M29.5 11a12.5 12.5 0 0 1 0 18", "snd"],
    ["M26 16l8 8m0-8l-8 8", "mute"],
  ]);

/** A small house: the home of the quick menu. */
export const quickMenuIcon = (): SVGSVGElement =>
  drawIcon([["M6 20.5L20 8l14 12.5M10.5 18v13.5h19V18M17 31.5v-8h6v8"]]);

/** An open eye; the style sheet shows the stroke across it ("slash") for what is hidden. */
export const eyeIcon = (): SVGSVGElement =>
  drawIcon([
    ["M4 20c4-7 9.500-10 16-10s12 3 16 10c-4 7-9.500 10-16 10S8 27 4 20z"],
    ["M16 20a4 4 0 1 0 8 0a4 4 0 1 0-8 0", "solid"],
    ["M8 33L32 7", "slash"],
  ]);
