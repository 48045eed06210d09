// What can be done to the colours of the drawn picture. Functions of a CSS filter are left to the page as long as they are
// alone; as soon as another look is among them, all are drawn.
import { type Matrix3, Matrix4, type Texture } from "three";
import { lerp } from "../../core/numbers";

export const tintBlends = ["normal", "screen", "multiply", "color"] as const;

/** Brightness becomes the colours of a ramp's picture. */
export interface RampLook {
  readonly ramp: Texture;
  /** From 0 to 1. */
  level: number;
}

/** A colour over the view, as strong as a mask lets it be. */
export interface TintLook {
  /** Red, green and blue from 0 to 1. */
  readonly tint: readonly [number, number, number];
  readonly blend: (typeof tintBlends)[number];
  readonly mask: Texture;
  /** The mask works by its brightness, not by what is seen through it. */
  readonly byLight: boolean;
  level: number;
}

/** Mixes the light of the three colours. */
export interface SightLook {
  readonly sight: Matrix3;
}

export type ColourLook = string | RampLook | TintLook | SightLook;

/** The steps of one drawing, in their order: ramp, filter, tint, sight. */
export function lookStep(look: ColourLook): number {
  if (typeof look === "string") return 1;
  if ("ramp" in look) return 0;
  return "tint" in look ? 2 : 3;
}

const functionPattern = /([a-z-]+)\(([\d.]+)/g;

/** A filter's text with each value moved from the one that changes nothing, by a level from 0 to 1. */
export const partialFilter = (filter: string, level: number): string =>
  filter.replace(functionPattern, (_, name: string, value: string) => {
    const neutral = ["brightness", "contrast", "saturate"].includes(name) ? 1 : 0;
    return `${name}(${lerp(neutral, Number(value), level).toFixed(3)}`;
  });

/** Three rows for red, green and blue, and a shift that all have. */
const rows = (values: readonly number[], shift = 0): Matrix4 => {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0, g = 0, h = 0, i = 0] = values;
  return new Matrix4(a, b, c, shift, d, e, f, shift, g, h, i, shift, 0, 0, 0, 1);
};
const scaled = (by: number, shift = 0): Matrix4 => rows([by, 0, 0, 0, by, 0, 0, 0, by], shift);
/** One matrix plus others by shares. */
const mixed = (...parts: readonly (readonly [share: number, matrix: readonly number[]])[]): Matrix4 =>
  rows(
    Array.from({ length: 9 }, (_, i) => parts.reduce((sum, [share, values]) => sum + share * values[i], 0)),
  );

const same = [1, 0, 0, 0, 1, 0, 0, 0, 1];
const grey = [0.213, 0.715, 0.072, 0.213, 0.715, 0.072, 0.213, 0.715, 0.072];
const brown = [0.393, 0.769, 0.189, 0.349, 0.686, 0.168, 0.272, 0.534, 0.131];
const turned = [-0.213, -0.715, 0.928, 0.143, 0.14, -0.283, -0.787, 0.715, 0.072];

/** What the functions of a CSS filter do to a colour, as the standard has it. */
const functions: Readonly<Record<string, (value: number) => Matrix4>> = {
  brightness: (value) => scaled(value),
  contrast: (value) => scaled(value, 0.5 - 0.5 * value),
  saturate: (value) => mixed([value, same], [1 - value, grey]),
  grayscale: (value) => mixed([1 - value, same], [value, grey]),
  sepia: (value) => mixed([1 - value, same], [value, brown]),
  invert: (value) => scaled(1 - 2 * value, value),
  "hue-rotate": (degrees) => {
    const angle = (degrees * Math.PI) / 180;
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return mixed([1 - cos, grey], [cos, same], [sin, turned]);
  },
};

/** The functions of a filter, one after the other. */
export function filterMatrix(filter: string, out = new Matrix4()): Matrix4 {
  out.identity();
  for (const [, name = "", value] of filter.matchAll(functionPattern)) {
    const matrix = functions[name]?.(Number(value));
    if (matrix) out.premultiply(matrix);
  }
  return out;
}
