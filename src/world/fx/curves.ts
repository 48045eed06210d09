// The values of curve-driven particles: numbers and colours that are fixed, drawn by lot, or run along curves over a life.
import type { Rgba } from "./types";

/** The tangents are slopes on the way into the key and out of it. */
type CurveKey = readonly [time: number, value: number, inTangent: number, outTangent: number];
type Curve = readonly CurveKey[];

// A value or a colour between two that both run over the life may have any other word in front than "m".

export type Value =
  | number
  | readonly ["r", from: number, to: number]
  | readonly ["c", factor: number, curve: Curve]
  | readonly ["m", factor: number, one: Curve, other: Curve];

interface Gradient {
  readonly c: readonly (readonly [time: number, r: number, g: number, b: number])[];
  readonly a: readonly (readonly [time: number, alpha: number])[];
}

export type ColourValue =
  | readonly ["k", Rgba]
  | readonly ["rk", Rgba, Rgba]
  | readonly ["g", Gradient]
  | readonly ["m", Gradient, Gradient];

function evalCurve(keys: Curve, t: number): number {
  if (keys.length === 0) return 0;
  if (t <= keys[0][0]) return keys[0][1];
  for (let i = 1; i < keys.length; i += 1) {
    const key = keys[i];
    if (key[0] < t) continue;
    const before = keys[i - 1];
    const span = key[0] - before[0];
    const h = span > 0 ? (t - before[0]) / span : 0;
    const h2 = h * h;
    const h3 = h2 * h;
    return (
      (2 * h3 - 3 * h2 + 1) * before[1] +
      (h3 - 2 * h2 + h) * span * before[3] +
      (3 * h2 - 2 * h3) * key[1] +
      (h3 - h2) * span * key[2]
    );
  }
  return keys[keys.length - 1][1];
}

/** The value at a time from 0 to 1, for a particle with this lot. */
export function evalValue(value: Value, t: number, lot: number): number {
  if (typeof value === "number") return value;
  if (value[0] === "r") return value[1] + (value[2] - value[1]) * lot;
  const one = evalCurve(value[2] as Curve, t);
  if (value[0] === "c") return value[1] * one;
  return value[1] * (one + (evalCurve(value[3], t) - one) * lot);
}

/** The four channels, written into a list that is used again. */
export type Channels = [r: number, g: number, b: number, a: number];

/** Writes what a list of keys holds at a time into the channels from `first` on. */
function mixKeys(keys: readonly (readonly number[])[], t: number, out: Channels, first: number): void {
  let next = 0;
  while (next < keys.length && keys[next][0] < t) next += 1;
  const from = keys[Math.max(0, next - 1)];
  const to = keys[Math.min(next, keys.length - 1)];
  if (!from || !to) return;
  const span = to[0] - from[0];
  const part = span > 0 ? (t - from[0]) / span : 0;
  for (let i = 1; i < from.length; i += 1) out[first + i - 1] = from[i] + (to[i] - from[i]) * part;
}

function evalGradient(gradient: Gradient, t: number, out: Channels): Channels {
  mixKeys(gradient.c, t, out, 0);
  mixKeys(gradient.a, t, out, 3);
  return out;
}

const other: Channels = [1, 1, 1, 1];

function copyColour(colour: Rgba, out: Channels): Channels {
  for (let i = 0; i < 4; i += 1) out[i] = colour[i];
  return out;
}

export function evalColour(colour: ColourValue, t: number, lot: number, out: Channels): Channels {
  const [kind, one] = colour;
  if (kind === "k") return copyColour(one, out);
  if (kind === "g") return evalGradient(one, t, out);
  if (kind === "rk") {
    copyColour(one, out);
    copyColour(colour[2], other);
  } else {
    evalGradient(one, t, out);
    evalGradient(colour[2], t, other);
  }
  for (let i = 0; i < 4; i += 1) out[i] += (other[i] - out[i]) * lot;
  return out;
}
