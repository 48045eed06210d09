// Finishes photographs: an ink line round the figure, and the size that is asked for.
import sharp, { type Sharp } from "sharp";
import { palette } from "../kit/palette";

export interface Photo {
  width: number;
  height: number;
  /** Red, green, blue and alpha. */
  pixels: Uint8Array;
}

/** Draws a line of so many pixels round what is there. */
export function outlined({ width, height, pixels }: Photo, line: number, tone = palette.Ink): Photo {
  const distance = distances(width, height, pixels, line + 2);
  const out = new Uint8Array(pixels);
  const ink = tone.map((part) => Math.round(part * 255));
  for (let i = 0; i < width * height; i++) {
    if ((pixels[i * 4 + 3] ?? 0) > 127) continue;
    const cover = Math.min(1, Math.max(0, line + 0.5 - (distance[i] ?? 0)));
    if (cover === 0) continue;
    for (let part = 0; part < 3; part++) out[i * 4 + part] = ink[part] ?? 0;
    out[i * 4 + 3] = Math.round(cover * 255);
  }
  return { width, height, pixels: out };
}

/** Pixels to the nearest covered one, by two walks over the picture. */
function distances(width: number, height: number, pixels: Uint8Array, most: number): Float32Array {
  const out = new Float32Array(width * height);
  for (let i = 0; i < out.length; i++) out[i] = (pixels[i * 4 + 3] ?? 0) > 127 ? 0 : most;
  const take = (i: number, x: number, y: number, far: number): void => {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    out[i] = Math.min(out[i] ?? most, (out[y * width + x] ?? most) + far);
  };
  const steps = [[-1, 0, 1], [0, -1, 1], [-1, -1, 1.41], [1, -1, 1.41], [-1, -2, 2.236], [1, -2, 2.236], [-2, -1, 2.236], [2, -1, 2.236]] as const; // biome-ignore format: a table
  for (const way of [1, -1])
    for (let k = 0; k < out.length; k++) {
      const i = way > 0 ? k : out.length - 1 - k;
      if (out[i] === 0) continue;
      const x = i % width;
      const y = (i - x) / width;
      for (const [dx, dy, far] of steps) take(i, x + dx * way, y + dy * way, far);
    }
  return out;
}

export const printed = ({ width, height, pixels }: Photo, toWidth = width, toHeight = height): Sharp => {
  const print = sharp(pixels, { raw: { width, height, channels: 4 } });
  return toWidth === width && toHeight === height
    ? print
    : print.resize(toWidth, toHeight, { fit: "fill", kernel: "mitchell" });
};
