// Writes icons of items where the client looks for them.
import sharp, { type Sharp } from "sharp";
import type { Output } from "../recipe";
import { svg } from "./draw";

const folders: Readonly<Record<string, string>> = {
  w: "weapon", a: "armor", c: "accessory", b: "boot", t: "trinket", p: "pet", o: "mount", r: "recipe",
  k: "key", m: "material", n: "coin", d: "food", s: "special",
}; // biome-ignore format: a table

/** Below assets/. The levels of a pet share one icon. */
export const iconPath = (code: string): string => {
  const name = /^p_(?!all)[a-z]+\d+$/.test(code) ? code.replace(/\d+$/, "") : code;
  return `assets/icons/items/${folders[code.charAt(0)] ?? "field"}/${name.slice(2)}.png`;
};

/** Flat colours need few shades, and dots between them would cost more than they give. */
export async function toPng(picture: Sharp): Promise<Buffer> {
  const file = await picture
    .png({ palette: true, quality: 25, dither: 0, effort: 10, compressionLevel: 9 })
    .toBuffer();
  // The size in print means nothing to a page, and there are thousands of icons.
  const at = file.indexOf("pHYs") - 4;
  return at < 0
    ? file
    : Buffer.concat([file.subarray(0, at), file.subarray(at + 12 + file.readUInt32BE(at))]);
}

/** Draws every code that the function knows. */
export async function saveIcons(
  out: Output,
  codes: readonly string[],
  draw: (code: string) => string | null,
): Promise<void> {
  const made = new Set<string>();
  await Promise.all(
    codes.map(async (code) => {
      const path = iconPath(code);
      if (made.has(path)) return;
      made.add(path);
      const body = draw(code);
      if (body !== null) out.write(path, await toPng(sharp(Buffer.from(svg(64, 64, body)))));
    }),
  );
}
