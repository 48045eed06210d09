// The one place where a mission finds the code of a race. A race or a name that isn't here has none.

import type { RaceSet } from "../hero-api";
import { BatSkillSet } from "./bat/bat";
import { BisonSkillSet } from "./bison/bison";
import { CatSkillSet } from "./cat/cat";
import { ChameleonSkillSet } from "./chameleon/chameleon";
import { MoleSkillSet } from "./mole/mole";
import { MonkeySkillSet } from "./monkey/monkey";
import { PandaSkillSet } from "./panda/panda";
import { PenguinSkillSet } from "./penguin/penguin";
import { RabbitSkillSet } from "./rabbit/rabbit";
import { SheepSkillSet } from "./sheep/sheep";
import type { CodedRace, SkillKey } from "./skill-keys";
import { WhaleSkillSet } from "./whale/whale";
import { WolfSkillSet } from "./wolf/wolf";

/**
 * Turns the sets of the races inside out. Each set is filed here under its race's code, and
 * `gathered` then builds one map per kind of member, keyed by race. The mapped type asks for every
 * CodedRace, so a race added to skillKeys without a set here fails to compile. The maps are built
 * once, as the module loads.
 */
const sets: { readonly [Race in CodedRace]: RaceSet<SkillKey<Race>> } = {
  wlf: WolfSkillSet,
  bsn: BisonSkillSet,
  cat: CatSkillSet,
  pnd: PandaSkillSet,
  whl: WhaleSkillSet,
  shp: SheepSkillSet,
  chm: ChameleonSkillSet,
  mol: MoleSkillSet,
  rab: RabbitSkillSet,
  bat: BatSkillSet,
  mnk: MonkeySkillSet,
  pgn: PenguinSkillSet,
};

/** One member of all sets, by race. */
function gathered<T>(member: (set: RaceSet) => T | undefined): ReadonlyMap<string, T> {
  const table = new Map<string, T>();
  for (const [race, set] of Object.entries<RaceSet>(sets)) {
    const found = member(set);
    // A race that lacks the member gets no entry, so a lookup gives undefined.
    if (found) table.set(race, found);
  }
  return table;
}

/**
 * A Map answers only for names put in it; a plain object would also answer for inherited ones such
 * as "constructor".
 */
const byName = <T>(entries: Readonly<Record<string, T>> | undefined): ReadonlyMap<string, T> | undefined =>
  entries && new Map(Object.entries(entries));

export const RaceSkills = gathered(({ skills }) => byName(skills));
export const RaceAttacks = gathered(({ attacks }) => byName(attacks));
export const RaceChannels = gathered(({ channels }) => byName(channels));
export const RaceHooks = gathered(({ hooks }) => hooks);
export const RemoteSkillHandlers = gathered(({ remote }) => remote);
export const RemoteSkillVisuals = gathered(({ remoteVisuals }) => remoteVisuals);
