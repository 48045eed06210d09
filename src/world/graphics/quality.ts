// How much the picture may cost: a level from 0 to 5, which the player fixes or leaves to the page.
import { Settings } from "../../core/settings";

/** While nothing has measured what the machine can do. */
const usualLevel = 3;

export const qualityLevelNames = ["Fastest", "Fast", "Simple", "Good", "Beautiful", "Fantastic"] as const;

let autoLevel: number | null = null;
const qualityListeners = new Set<(level: number) => void>();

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
  for (const fn of qualityListeners) fn(level);
}

/** Calls fn after every change that the page makes; gives back what ends that. */
export function onQualityLevel(fn: (level: number) => void): () => void {
  qualityListeners.add(fn);
  return () => {
    qualityListeners.delete(fn);
  };
}
