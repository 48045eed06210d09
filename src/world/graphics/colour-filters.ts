// Brightness, vivid colours and help for colour-blind players, laid over the 3D picture.
import { Matrix3 } from "three";
import { ownValue } from "../../core/read";
import type { SettingsRecord } from "../../core/settings";
import type { ColourLook } from "./colour-looks";

/** Rows and columns for the light of red, green and blue. */
const colorBlindMatrices = {
  protanopia: new Matrix3(0.567, 0.433, 0, 0.558, 0.442, 0, 0, 0.242, 0.758),
  deuteranopia: new Matrix3(0.625, 0.375, 0, 0.7, 0.3, 0, 0, 0.3, 0.7),
  tritanopia: new Matrix3(0.95, 0.05, 0, 0, 0.433, 0.567, 0, 0.475, 0.525),
} as const;

export function colourFilters({
  brightness,
  vivid,
  colorBlind,
}: Pick<SettingsRecord, "brightness" | "vivid" | "colorBlind">): ColourLook[] {
  const looks: ColourLook[] = [];
  if (brightness !== 100) looks.push(`brightness(${brightness / 100})`);
  if (vivid) looks.push("saturate(1.22) contrast(1.05)");
  const sight = ownValue<Matrix3>(colorBlindMatrices, colorBlind);
  if (sight) looks.push({ sight });
  return looks;
}
