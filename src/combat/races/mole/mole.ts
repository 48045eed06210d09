// The mole: an engineer with shells, mines, planes and machines. His blasts do not always spare his friends.
import type { RaceSet } from "../../hero-api";
import type { SkillKey } from "../skill-keys";
import { barrageSkills } from "./barrages";
import { machineSkills } from "./machines";
import { moleAttacks, shellSkills } from "./shells";
import { trapSkills } from "./traps";

export const MoleSkillSet: RaceSet<SkillKey<"mol">> = {
  skills: {
    ...shellSkills,
    ...trapSkills,
    ...barrageSkills,
    ...machineSkills,
    // The mission arms the nuke that its effect list lays down. Without an entry it would deal plain hits too.
    timeNuke: () => {},
  },
  attacks: moleAttacks,
};
