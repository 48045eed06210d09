// Colour ramps over the whole view: their table, and the filter that maps brightness to the colours of a ramp's picture.
import { config } from "../../core/config";
import { lerp } from "../../core/numbers";
import { filterHolder, svg } from "./canvas-looks";

/** What a ramp is where it is not taken from its picture: a colour to lay through a mask, or a filter. */
export type ScreenRamp = { readonly colour: string; readonly blend: string } | { readonly filter: string };

// biome-ignore format: one ramp a line
export const screenRamps: Readonly<Record<string, ScreenRamp>> = {
  whiteRamp:    { colour: "#ffffff", blend: "screen" },
  blackRamp:    { colour: "#000000", blend: "normal" },
  redRamp:      { colour: "#d0242c", blend: "multiply" },
  greenRamp:    { colour: "#3bd04a", blend: "multiply" },
  crimsonRamp:  { colour: "#8a0f2a", blend: "multiply" },
  iceRamp:      { colour: "#7fd6ff", blend: "multiply" },
  shadowRamp:   { colour: "#2b1745", blend: "multiply" },
  kaiserRamp:   { colour: "#b0261e", blend: "color" },
  venomRamp:    { colour: "#5bd23c", blend: "color" },
  rustyRamp:    { colour: "#9a5b2e", blend: "color" },
  candyRamp:    { colour: "#ff7ad9", blend: "color" },
  contrastRamp: { filter: "contrast(1.6)" },
  darkRamp:     { filter: "brightness(0.45)" },
  deltaRamp:    { filter: "hue-rotate(160deg) saturate(1.4)" },
  sepiaRamp:    { filter: "sepia(1)" },
  lunarRamp:    { filter: "grayscale(0.6) brightness(0.8) hue-rotate(200deg)" },
  reverseRamp:  { filter: "invert(1)" },
};

export const screenPicture = (name: string): string =>
  `${config.assetBase}/ui/screen/${encodeURIComponent(name.toLowerCase())}.webp`;

/** A filter's text with each value moved from the one that changes nothing, by a level from 0 to 1. */
export const partialFilter = (filter: string, level: number): string =>
  filter.replace(/([a-z-]+)\(([\d.]+)/g, (_, name: string, value: string) => {
    const neutral = ["brightness", "contrast", "saturate"].includes(name) ? 1 : 0;
    return `${name}(${lerp(neutral, Number(value), level).toFixed(3)}`;
  });

const samples = 32;
const sampled = new Map<string, Promise<string[] | null>>();

function readTables(picture: HTMLImageElement): string[] | null {
  const { width, height } = picture;
  const context = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d");
  if (!context) return null;
  context.drawImage(picture, 0, 0);
  const { data } = context.getImageData(0, Math.floor(height / 2), width, 1);
  const columns = Array.from({ length: samples }, (_, i) => Math.round((i / (samples - 1)) * (width - 1)));
  return [0, 1, 2].map((channel) =>
    columns.map((x) => ((data[4 * x + channel] ?? 0) / 255).toFixed(3)).join(" "),
  );
}

/** The tables for red, green and blue; null when the picture cannot be had. */
function sampleRampPicture(name: string): Promise<string[] | null> {
  const known = sampled.get(name);
  if (known) return known;
  const picture = new Image();
  const tables = new Promise((loaded, failed) => {
    Object.assign(picture, {
      onload: loaded,
      onerror: failed,
      crossOrigin: "anonymous",
      src: screenPicture(name),
    });
  })
    .then(() => readTables(picture))
    .catch(() => null);
  sampled.set(name, tables);
  return tables;
}

export interface RampFilter {
  readonly id: string;
  /** Until its picture has come it would only make the view grey. */
  ready: boolean;
  mix(level: number): void;
  remove(): void;
}

const luminance = "0.22 0.707 0.071 0 0 ";
let filtersMade = 0;

export function makeLuminanceRampFilter(name: string): RampFilter {
  const id = `ramp${++filtersMade}`;
  const channels = ["R", "G", "B"].map((channel) =>
    svg(`feFunc${channel}`, { type: "table", tableValues: "0 1" }),
  );
  const blend = svg("feComposite", {
    in2: "SourceGraphic",
    operator: "arithmetic",
    k1: "0",
    k2: "1",
    k3: "0",
    k4: "0",
  });
  const element = svg(
    "filter",
    { id, "color-interpolation-filters": "sRGB" },
    svg("feColorMatrix", { in: "SourceGraphic", type: "matrix", values: `${luminance.repeat(3)}0 0 0 1 0` }),
    svg("feComponentTransfer", {}, ...channels),
    blend,
  );
  filterHolder().append(element);
  const filter: RampFilter = {
    id,
    ready: false,
    mix(level) {
      blend.setAttribute("k2", level.toFixed(3));
      blend.setAttribute("k3", (1 - level).toFixed(3));
    },
    remove: () => element.remove(),
  };
  void sampleRampPicture(name).then((tables) => {
    for (const [i, table] of tables?.entries() ?? []) channels[i]?.setAttribute("tableValues", table);
    filter.ready = tables !== null;
  });
  return filter;
}
