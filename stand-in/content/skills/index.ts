// The races that have a file of their own.
import { bat } from "./bat";
import { bison } from "./bison";
import { monkey } from "./monkey";
import { penguin } from "./penguin";
import { rabbit } from "./rabbit";
import type { RaceContent } from "./race-content";
import { wolf } from "./wolf";

export const raceContent: Readonly<Partial<Record<string, RaceContent>>> = {
  wlf: wolf,
  bsn: bison,
  rab: rabbit,
  bat,
  mnk: monkey,
  pgn: penguin,
};
