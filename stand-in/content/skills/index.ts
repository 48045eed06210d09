// The races that have a file of their own.
import { bison } from "./bison";
import type { RaceContent } from "./race-content";
import { wolf } from "./wolf";

export const raceContent: Readonly<Partial<Record<string, RaceContent>>> = {
  wlf: wolf,
  bsn: bison,
};
