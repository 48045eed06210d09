// The town's time of day: lights, sun colour, fog and sky follow the hour that the player picked in the settings.
import { Color, type DirectionalLight, type HemisphereLight } from "three";
import { Settings } from "../../core/settings";
import { applyDayNightSky, dayBrightness, type SkyEngine } from "./sky";

interface Tints {
  readonly night: Color;
  readonly dusk: Color;
  readonly day: Color;
}

const tints = (night: number, dusk: number, day: number): Tints => ({
  night: new Color(night),
  dusk: new Color(dusk),
  day: new Color(day),
});

const skyTints = tints(0x1c2744, 0xe7a27a, 0x9fc4e8);
const sunColors = tints(0x9fb4ff, 0xffc08a, 0xffffff);

const noon = 12;

/** 1 at noon, 0 at midnight. */
const dayShare = (hour: number): number => 0.5 + 0.5 * Math.cos(((hour - noon) / 12) * Math.PI);
/** Above 0 between day and night only. */
const duskShare = (day: number): number => Math.max(0, 1 - Math.abs(day - 0.45) / 0.3) * 0.8;

export interface LitEngine extends SkyEngine {
  readonly hemi: HemisphereLight;
  readonly sun: DirectionalLight;
}

export class DayNight {
  /** How much of the day there is, for what glows at night. */
  day = 1;
  private readonly hemiBase: number;
  private readonly sunBase: number;
  private world: unknown;
  private hour = Number.NaN;

  constructor(private readonly engine: LitEngine) {
    this.hemiBase = engine.hemi.intensity;
    this.sunBase = engine.sun.intensity;
  }

  /** To be asked every frame; `town` is null anywhere else, where it is always noon. True when the light changed. */
  step(town: object | null): boolean {
    const hour = town ? Settings.townTime : noon;
    if (town === this.world && hour === this.hour) return false;
    this.world = town;
    this.hour = hour;
    const day = dayShare(hour);
    const dusk = duskShare(day);
    this.day = day;
    const { hemi, sun } = this.engine;
    hemi.intensity = this.hemiBase * dayBrightness(day);
    sun.intensity = this.sunBase * (0.12 + 0.88 * day);
    if (town) {
      sun.color.copy(sunColors.night).lerp(sunColors.day, day).lerp(sunColors.dusk, dusk);
      applyDayNightSky(this.engine, day, dusk, skyTints.night, skyTints.dusk);
    } else {
      sun.color.copy(sunColors.day);
    }
    return true;
  }
}
