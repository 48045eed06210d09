// How much the picture may cost.
import { Settings } from "../../core/settings";

/** While nothing has measured what the machine can do. */
const usualLevel = 3;

/** The graphics quality in use, from 0 to 5. */
export const qualityLevel = (): number =>
  typeof Settings.quality === "number" ? Settings.quality : usualLevel;
