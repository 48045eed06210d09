// Colours of effects: written in sRGB, drawn in linear light.
import type { Rgba } from "./types";

export const white: Rgba = [1, 1, 1, 1];

/** Tints are doubled, so a channel may lie above 1. */
export function srgbToLinear(channel: number): number {
  if (channel <= 0.04045) return channel / 12.92;
  return channel <= 1 ? ((channel + 0.055) / 1.055) ** 2.4 : channel ** 2.2;
}

const steps = 4096;
const linearTable = Float32Array.from({ length: steps + 1 }, (_, i) => srgbToLinear(i / steps));

/** The same for every particle of every frame: powers are slow. */
export const linearChannel = (channel: number): number =>
  channel >= 0 && channel <= 1 ? linearTable[(channel * steps + 0.5) | 0] : srgbToLinear(channel);

/** The quarter of a life, from 0 to 3. */
export const quarterOf = (part: number): number => Math.min(3, Math.max(0, Math.floor(4 * part)));
