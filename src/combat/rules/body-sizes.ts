// How large the hero of each race is, in metres.
import { ownValue } from "../../core/read";
import type { RaceCode } from "../../game/rules/characters/races";

export interface HeroSize {
  readonly radius: number;
  readonly height: number;
  /** The height of the body's middle. */
  readonly centre: number;
}

// biome-ignore format: one race a line
export const raceBodySizes: Readonly<Record<RaceCode, HeroSize>> = {
  wlf: { radius: 0.3, height: 1.7, centre: 0.95 },
  bsn: { radius: 0.6, height: 1.9, centre: 1 },
  pnd: { radius: 0.2, height: 0.8, centre: 0.49 },
  whl: { radius: 0.8, height: 2.4, centre: 1.3 },
  cat: { radius: 0.2, height: 1.6, centre: 0.89 },
  chm: { radius: 0.3, height: 1.8, centre: 0.98 },
  rab: { radius: 0.3, height: 1.2, centre: 0.7 },
  mol: { radius: 0.3, height: 0.9, centre: 0.54 },
  mnk: { radius: 0.2, height: 1.3, centre: 0.7 },
  pgn: { radius: 0.3, height: 1,   centre: 0.6 },
  shp: { radius: 0.3, height: 1.5, centre: 0.8 },
  bat: { radius: 0.3, height: 1.7, centre: 0.9 },
};

export const bodySizeOf = (race: string | null | undefined): HeroSize | undefined =>
  race ? ownValue<HeroSize>(raceBodySizes, race) : undefined;
