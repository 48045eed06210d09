// Colour ramps over the whole view: their table, and their pictures and masks.
import { LinearFilter, type Texture } from "three";
import { config } from "../../core/config";
import type { TintLook } from "./colour-looks";
import { fileTexture } from "./file-texture";

/** What a ramp is where it is not taken from its picture: a colour to lay through a mask, or a filter. */
export type ScreenRamp =
  { readonly colour: string; readonly blend: TintLook["blend"] } | { readonly filter: string };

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

const textures = new Map<string, Texture>();

/** Has no image until the picture has come, and never one when it can't be had. */
export function screenTexture(name: string): Texture {
  let texture = textures.get(name);
  if (!texture) {
    texture = fileTexture(screenPicture(name));
    Object.assign(texture, { minFilter: LinearFilter, generateMipmaps: false });
    textures.set(name, texture);
  }
  return texture;
}
