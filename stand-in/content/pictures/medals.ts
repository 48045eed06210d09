// Heads that look out of a round frame, for targets, the map and lists.
import sharp, { type Sharp } from "sharp";
import { box, circle, dark, glow, light, n, stroke, svg, type Tone } from "./draw";
import { type Photo, printed } from "./post-processing";

interface MedalOptions {
  size: number;
  rim: Tone;
  ground?: Tone;
  /** Width of the rim, and size of the head, as parts of the whole. */
  wide?: number;
  head?: number;
}

/** The ears may stand out above the rim; the chest ends behind it. */
export async function medal(
  photo: Photo,
  { size, rim, ground = "Cream", wide = 0.07, head = 0.94 }: MedalOptions,
): Promise<Sharp> {
  const half = size / 2;
  const low = size * 0.06;
  const r = half - low;
  const [x, y] = [half, half + low * 0.8];
  const line = Math.max(1.5, size * 0.02);
  const ring = (clip: string): string =>
    `<clipPath id="c"><path d="${clip}"/></clipPath><g clip-path="url(#c)">${stroke(circle(x, y, r - (wide * size) / 2), "Ink", wide * size + line * 2)}${stroke(circle(x, y, r - (wide * size) / 2), rim, wide * size)}${stroke(circle(x, y, r - wide * size * 0.25), light(rim, 0.6), size * 0.012, 0.6)}</g>`;
  const back = svg(
    size,
    size,
    glow(x, y, r - line, [
      [0, light(ground, 0.5)],
      [0.75, ground],
      [1, dark(ground, 0.16)],
    ]) + ring(box(0, 0, size, size)),
  );
  const mask = svg(
    size,
    size,
    `<path fill="#fff" d="${box(0, 0, size, y + r * 0.3)}"/><path fill="#fff" d="${circle(x, y, r - wide * size * 0.6)}"/>`,
  );
  const wanted = Math.round(size * head);
  const place = {
    left: Math.round((size - wanted) / 2),
    top: Math.round(size * 0.5 - wanted / 2 + size * 0.012),
  };
  const cut = await sharp({ create: { width: size, height: size, channels: 4, background: "#0000" } })
    .composite([
      { input: await printed(photo, wanted, wanted).png({ compressionLevel: 1 }).toBuffer(), ...place },
      { input: Buffer.from(mask), blend: "dest-in" },
    ])
    .png({ compressionLevel: 1 })
    .toBuffer();
  const front = svg(size, size, ring(box(0, y + r * 0.3, size, size)));
  return sharp(Buffer.from(back)).composite([{ input: cut }, { input: Buffer.from(front) }]);
}

/** A soft shadow on the ground. */
export const groundShadow = (x: number, y: number, rx: number, ry: number): string =>
  `<g transform="translate(${n(x)} ${n(y)}) scale(1 ${n(ry / rx)})">${glow(0, 0, rx, [
    [0, "Night", 0.5],
    [0.6, "Night", 0.3],
    [1, "Night", 0],
  ])}</g>`;
