// The cat: a gambler who stabs from behind.
import type { RaceSet } from "../../hero-api";
import type { SkillKey } from "../skill-keys";
import { bladeSkills, catAttacks } from "./blades";
import { gambleSkills } from "./gambles";
import { catRemoteSkill } from "./hidden-weapon";
import { catHooks } from "./hooks";
import { throwSkills } from "./throws";

/**
 * Joins the three groups of skills into one table and sets the basic attacks, the hooks and the
 * handler for other players' casts beside it.
 */
export const CatSkillSet: RaceSet<SkillKey<"cat">> = {
  skills: { ...bladeSkills, ...throwSkills, ...gambleSkills },
  attacks: catAttacks,
  hooks: catHooks,
  remote: catRemoteSkill,
};
