// Turns drawings into the files of the interface.
import sharp, { type Sharp } from "sharp";
import type { Output } from "../recipe";
import { svg } from "./draw";

/** Path below ui/, size in design pixels, and what is drawn there. */
export type Picture = readonly [path: string, width: number, height: number, body: string];

/** A picture, and its look under the pointer. */
export const both = (
  path: string,
  w: number,
  h: number,
  draw: (over: boolean) => string,
): readonly Picture[] => [
  [path, w, h, draw(false)],
  [`${path}_h`, w, h, draw(true)],
];

/** Icons are drawn twice as fine, except those that the client draws at their own size. */
const ownSize = /^map\/(treasurebox|lifealtar|manapillar)$|^common\/tooltip_common$|^damagenum\//;
const fineness = (path: string, width: number, height: number): number =>
  width <= 64 && height <= 64 && !ownSize.test(path) ? 2 : 1;

export const toWebp = (input: Sharp, quality = 73): Promise<Buffer> =>
  input.webp({ quality, alphaQuality: 76, effort: 6, smartSubsample: true }).toBuffer();

export async function hang(out: Output, pictures: readonly Picture[], quality?: number): Promise<void> {
  await Promise.all(
    pictures.map(async ([path, width, height, body]) => {
      const fine = fineness(path, width, height);
      const drawing = sharp(Buffer.from(svg(width, height, body)), { density: 72 * fine });
      out.write(`assets/ui/${path}.webp`, await toWebp(drawing, quality));
    }),
  );
}
