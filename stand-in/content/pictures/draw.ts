// Vector drawing in the style of the interface: round forms with an ink line, lit from the upper left.
import { type Colour, hex, lighter, mix, type PaletteName, palette, toHex } from "../kit/palette";

/** A name of the palette or any colour as "#rrggbb". */
export type Tone = PaletteName | `#${string}`;

export const hexOf = (tone: Tone): string => (tone.startsWith("#") ? tone : hex[tone as PaletteName]);
const rgb = (tone: Tone): Colour => {
  const value = Number.parseInt(hexOf(tone).slice(1), 16);
  return [(value >> 16) / 255, ((value >> 8) & 255) / 255, (value & 255) / 255];
};

/** Between two tones. */
export const blendTone = (a: Tone, b: Tone, t: number): Tone => toHex(mix(rgb(a), rgb(b), t)) as Tone;
export const light = (tone: Tone, by = 0.3): Tone => toHex(lighter(rgb(tone), by)) as Tone;
/** Shade is violet, not black. */
export const dark = (tone: Tone, by = 0.25): Tone =>
  toHex(mix(rgb(tone), mix(palette.Plum, palette.Ink, 0.5), by)) as Tone;

/** A number as short as a drawing needs it. */
export const n = (value: number): string => String(Math.round(value * 100) / 100);

export const svg = (width: number, height: number, body: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" stroke-linecap="round" stroke-linejoin="round" fill="none">${body}</svg>`;

// Outlines -----------------------------------------------------------------------------------------------

export const circle = (x: number, y: number, r: number): string => oval(x, y, r, r);

export const oval = (x: number, y: number, rx: number, ry: number): string =>
  `M${n(x - rx)} ${n(y)}a${n(rx)} ${n(ry)} 0 1 0 ${n(2 * rx)} 0a${n(rx)} ${n(ry)} 0 1 0 ${n(-2 * rx)} 0Z`;

export const box = (x: number, y: number, w: number, h: number, r = 0): string => {
  const k = Math.min(r, w / 2, h / 2);
  const corner = (dx: number, dy: number) =>
    k > 0 ? `a${n(k)} ${n(k)} 0 0 1 ${n(dx * k)} ${n(dy * k)}` : "";
  return `M${n(x + k)} ${n(y)}H${n(x + w - k)}${corner(1, 1)}V${n(y + h - k)}${corner(-1, 1)}H${n(x + k)}${corner(-1, -1)}V${n(y + k)}${corner(1, -1)}Z`;
};

/** A closed line through points, given as x, y, x, y ... */
export const poly = (...at: readonly number[]): string => `M${at.map(n).join(" ")}Z`;

/** A round line through points; closed when it ends where it began. */
export function smoothLine(...at: readonly number[]): string {
  const points = Array.from(
    { length: at.length / 2 },
    (_, i) => [at[i * 2] ?? 0, at[i * 2 + 1] ?? 0] as const,
  );
  const count = points.length;
  const [first, last] = [points[0], points[count - 1]];
  const closed = first !== undefined && last !== undefined && first[0] === last[0] && first[1] === last[1];
  const get = (i: number) => {
    const k = closed ? (i + count - 1) % (count - 1) : Math.min(count - 1, Math.max(0, i));
    return points[k] ?? [0, 0];
  };
  let path = `M${n(get(0)[0])} ${n(get(0)[1])}`;
  for (let i = 0; i < count - 1; i++) {
    const [a, b, c, d] = [get(i - 1), get(i), get(i + 1), get(i + 2)];
    path += `C${n(b[0] + (c[0] - a[0]) / 6)} ${n(b[1] + (c[1] - a[1]) / 6)} ${n(c[0] - (d[0] - b[0]) / 6)} ${n(c[1] - (d[1] - b[1]) / 6)} ${n(c[0])} ${n(c[1])}`;
  }
  return closed ? `${path}Z` : path;
}

export const starPath = (x: number, y: number, r: number, points = 5, inner = 0.5, turn = 0): string =>
  poly(
    ...Array.from({ length: points * 2 }, (_, i) => {
      const angle = ((i / points - 0.5) * 180 + turn) * (Math.PI / 180);
      const reach = i % 2 === 0 ? r : r * inner;
      return [x + Math.cos(angle) * reach, y + Math.sin(angle) * reach];
    }).flat(),
  );

export const heartPath = (x: number, y: number, r: number): string =>
  `M${n(x)} ${n(y + r)}C${n(x - r * 1.7)} ${n(y - r * 0.1)} ${n(x - r * 0.9)} ${n(y - r * 1.35)} ${n(x)} ${n(y - r * 0.45)}C${n(x + r * 0.9)} ${n(y - r * 1.35)} ${n(x + r * 1.7)} ${n(y - r * 0.1)} ${n(x)} ${n(y + r)}Z`;

// Painting -----------------------------------------------------------------------------------------------

let names = 0;

interface FormOptions {
  /** Width of its ink line. */
  line?: number;
  /** How round it looks: 0 is flat paper. */
  depth?: number;
  ink?: Tone;
}

/** A filled outline in the common light. */
export function form(
  path: string,
  tone: Tone,
  { line = 2.6, depth = 1, ink = "Ink" }: FormOptions = {},
): string {
  const name = `f${names++}`;
  return (
    `<linearGradient id="${name}" x1=".15" y1="0" x2=".7" y2="1"><stop stop-color="${hexOf(light(tone, 0.32 * depth))}"/><stop offset=".45" stop-color="${hexOf(tone)}"/><stop offset="1" stop-color="${hexOf(dark(tone, 0.3 * depth))}"/></linearGradient>` +
    `<path d="${path}" fill="url(#${name})"${line > 0 ? ` stroke="${hexOf(ink)}" stroke-width="${n(line)}"` : ""}/>`
  );
}

export const flat = (path: string, tone: Tone, opacity = 1): string =>
  `<path d="${path}" fill="${hexOf(tone)}"${opacity < 1 ? ` opacity="${n(opacity)}"` : ""}/>`;

export const stroke = (path: string, tone: Tone, width: number, opacity = 1): string =>
  `<path d="${path}" stroke="${hexOf(tone)}" stroke-width="${n(width)}"${opacity < 1 ? ` opacity="${n(opacity)}"` : ""}/>`;

/** A band or stick with an ink line along both sides. */
export const rod = (path: string, tone: Tone, width: number, line = 2.6): string =>
  stroke(path, "Ink", width + line * 2) +
  stroke(path, tone, width) +
  stroke(path, "Snow", width * 0.28, 0.25);

/** What of a drawing lies inside an outline. */
export function inside(path: string, body: string): string {
  const name = `f${names++}`;
  return `<clipPath id="${name}"><path d="${path}"/></clipPath><g clip-path="url(#${name})">${body}</g>`;
}

interface Put {
  x?: number;
  y?: number;
  turn?: number;
  scale?: number | readonly [number, number];
  opacity?: number;
}

/** A drawing moved, turned about its own origin and scaled. */
export function put(body: string, { x = 0, y = 0, turn = 0, scale = 1, opacity = 1 }: Put): string {
  const size = typeof scale === "number" ? n(scale) : scale.map(n).join(" ");
  return `<g transform="translate(${n(x)} ${n(y)}) rotate(${n(turn)}) scale(${size})"${opacity < 1 ? ` opacity="${n(opacity)}"` : ""}>${body}</g>`;
}

export function gradient(
  stops: readonly (readonly [at: number, tone: Tone, opacity?: number])[],
  { x1 = 0, y1 = 0, x2 = 0, y2 = 1 } = {},
): { fill: string; def: string } {
  const name = `f${names++}`;
  return {
    fill: `url(#${name})`,
    def: `<linearGradient id="${name}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stopsOf(stops)}</linearGradient>`,
  };
}

export function glow(
  x: number,
  y: number,
  r: number,
  stops: readonly (readonly [at: number, tone: Tone, opacity?: number])[],
): string {
  const name = `f${names++}`;
  return `<radialGradient id="${name}">${stopsOf(stops)}</radialGradient><circle cx="${n(x)}" cy="${n(y)}" r="${n(r)}" fill="url(#${name})"/>`;
}

const stopsOf = (stops: readonly (readonly [at: number, tone: Tone, opacity?: number])[]): string =>
  stops
    .map(
      ([at, tone, opacity = 1]) =>
        `<stop offset="${at}" stop-color="${hexOf(tone)}"${opacity < 1 ? ` stop-opacity="${opacity}"` : ""}/>`,
    )
    .join("");
