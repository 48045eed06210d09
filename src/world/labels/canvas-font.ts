// The typefaces of what is written on a canvas. The page's own one stands in where a machine has no Thai letters.

export const canvasFonts = '"Segoe UI", Tahoma, "Leelawadee UI", "Noto Sans Thai", Mali, sans-serif';

/** A canvas waits for no typeface: whoever keeps what he has written, writes it again when this has settled. */
export function canvasFontsLoaded(): Promise<unknown> {
  const loads = ["500", "700"].map((weight) => document.fonts?.load(`${weight} 16px Mali`, "Aก"));
  return Promise.allSettled(loads);
}
