// The charged moves of all races.
import { ownValue } from "../../core/read";
import { bat } from "./races/bat";
import { bison } from "./races/bison";
import { cat } from "./races/cat";
import { chameleon } from "./races/chameleon";
import { mole } from "./races/mole";
import { monkey } from "./races/monkey";
import { panda } from "./races/panda";
import { penguin } from "./races/penguin";
import { rabbit } from "./races/rabbit";
import { sheep } from "./races/sheep";
import { whale } from "./races/whale";
import { wolf } from "./races/wolf";
import type { ChargeMove, ChargeRace } from "./types";

export const chargeMoves: ReadonlyMap<string, ChargeRace> = new Map([
  ["wlf", wolf],
  ["bsn", bison],
  ["pnd", panda],
  ["whl", whale],
  ["cat", cat],
  ["chm", chameleon],
  ["rab", rabbit],
  ["mol", mole],
  ["mnk", monkey],
  ["pgn", penguin],
  ["shp", sheep],
  ["bat", bat],
]);

export const moveOf = (race: string, name: string): ChargeMove | undefined =>
  ownValue(chargeMoves.get(race)?.moves ?? {}, name);
