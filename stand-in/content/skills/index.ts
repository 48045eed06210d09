// The races that have a file of their own.

import { bat } from "./bat";
import { bison } from "./bison";
import { cat } from "./cat";
import { chameleon } from "./chameleon";
import { mole } from "./mole";
import { monkey } from "./monkey";
import { panda } from "./panda";
import { penguin } from "./penguin";
import { rabbit } from "./rabbit";
import type { RaceContent } from "./race-content";
import { sheep } from "./sheep";
import { whale } from "./whale";
import { wolf } from "./wolf";

/**
 * Keys are the short race codes, not the file names, so wlf leads to wolf. The type is Partial:
 * looking up a code with no entry gives undefined, and the caller has to allow for that.
 */
export const raceContent: Readonly<Partial<Record<string, RaceContent>>> = {
  wlf: wolf,
  bsn: bison,
  cat: cat,
  pnd: panda,
  whl: whale,
  shp: sheep,
  chm: chameleon,
  mol: mole,
  rab: rabbit,
  bat,
  mnk: monkey,
  pgn: penguin,
};
