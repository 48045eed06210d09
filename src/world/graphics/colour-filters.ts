// Brightness, vivid colours and help for colour-blind players: filters of the page, laid over the 3D picture.
import { ownValue } from "../../core/read";
import type { SettingsRecord } from "../../core/settings";
import { filterHolder, svg } from "./canvas-looks";

/** Rows for red, green, blue and alpha; columns for the same and an offset. */
const colorBlindMatrices = {
  protanopia: "0.567 0.433 0 0 0  0.558 0.442 0 0 0  0 0.242 0.758 0 0  0 0 0 1 0",
  deuteranopia: "0.625 0.375 0 0 0  0.7 0.3 0 0 0  0 0.3 0.7 0 0  0 0 0 1 0",
  tritanopia: "0.95 0.05 0 0 0  0 0.433 0.567 0 0  0 0.475 0.525 0 0  0 0 0 1 0",
} as const;
const filterId = (mode: string): string => `brm-cb-${mode}`;

let added = false;

function addMatrices(): void {
  if (added) return;
  added = true;
  const filters = Object.entries(colorBlindMatrices).map(([mode, values]) =>
    svg(
      "filter",
      { id: filterId(mode), "color-interpolation-filters": "linearRGB" },
      svg("feColorMatrix", { type: "matrix", values }),
    ),
  );
  filterHolder().append(...filters);
}

export function colourFilters({
  brightness,
  vivid,
  colorBlind,
}: Pick<SettingsRecord, "brightness" | "vivid" | "colorBlind">): string {
  const filters: string[] = [];
  if (brightness !== 100) filters.push(`brightness(${brightness / 100})`);
  if (vivid) filters.push("saturate(1.22) contrast(1.05)");
  if (ownValue(colorBlindMatrices, colorBlind)) {
    addMatrices();
    filters.push(`url(#${filterId(colorBlind)})`);
  }
  return filters.join(" ");
}
