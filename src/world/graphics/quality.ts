// How much the picture may cost: a level from 0 to 5, which the player fixes or leaves to the page.
import { Listeners } from "../../core/listeners";
import { Settings } from "../../core/settings";

/** While nothing has measured what the machine can do. */
const usualLevel = 3;
/** More is not asked of any display. */
const sharpest = 2;
const lowPowerScale = 0.75;

export const qualityLevelNames = ["Fastest", "Fast", "Simple", "Good", "Beautiful", "Fantastic"] as const;
/** Drawn pixels for each of the display's, along a side, when the page picks the level. */
const qualityPixelRatios = [0.5, 0.6, 0.75, 1, 1.5, 2] as const;

let autoLevel: number | null = null;
const qualityListeners = new Listeners<[level: number]>();

/** The graphics quality in use. */
export const qualityLevel = (): number =>
  typeof Settings.quality === "number" ? Settings.quality : (autoLevel ?? usualLevel);

/** What the page has picked, and null until it has. */
export const autoQualityLevel = (): number | null => autoLevel;

/** The first pick, before anybody listens. */
export function startAutoLevel(level: number): void {
  autoLevel = level;
}

export function changeAutoLevel(level: number): void {
  autoLevel = level;
  qualityListeners.call(level);
}

/** Calls fn after every change that the page makes; gives back what ends that. */
export function onQualityLevel(fn: (level: number) => void): () => void {
  return qualityListeners.add(fn);
}

/** The least of what the player wants, what saves power, and what the picked level draws. */
export function renderScale(): number {
  const { renderScale: wanted, lowPower, quality } = Settings;
  const picked = quality === "auto" ? (qualityPixelRatios[autoLevel ?? -1] ?? 1) : 4;
  return Math.min(wanted || 1, lowPower ? lowPowerScale : 4, picked);
}

/** Drawn pixels for each of the page's, along a side. */
export const pixelRatio = (): number => Math.min(devicePixelRatio, sharpest) * renderScale();
