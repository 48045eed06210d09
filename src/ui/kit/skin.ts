// Addresses of the skin pictures, and the style variables by which the style sheets use them.
import { paintWith } from "../../core/assets/pictures";
import { config } from "../../core/config";
import { skinImageTable } from "./skin-table";

/** The address of a skin picture; a new build asks for fresh ones. */
export const skinImage = (path: string): string =>
  `${config.assetBase}/ui/${path}.webp?v=${config.buildStamp}`;

/** Hands the pictures of the skin table to the style sheets as --i-<name>. */
export function publishSkinVariables(): void {
  for (const [name, path] of skinImageTable)
    paintWith(document.documentElement, `--i-${name}`, skinImage(path));
}
