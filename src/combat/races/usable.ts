// Whether this client can use a skill.
import { ownValue } from "../../core/read";
import type { SkillRecord } from "../../game/rules/static-data";
import { isSupportSkill } from "../support/keys";
import { skillKeys } from "./skill-keys";

/** Whether the skill's race has code for it, or for the release of its cast bar. */
function hasRaceSkill({ code = "", anim }: Partial<SkillRecord>): boolean {
  const keys = ownValue<readonly string[]>(skillKeys, code.slice(0, 3));
  return !!keys && anim !== undefined && (keys.includes(anim) || keys.includes(`${anim}_cast`));
}

/** A skill that aims at foes needs no code: its hits can be worked out from its data. */
export const skillUsable = (skill: SkillRecord | null | undefined): skill is SkillRecord =>
  !!skill &&
  (skill.mode ?? 0) > 0 &&
  ((skill.target ?? 0) >= 2 || isSupportSkill(skill) || hasRaceSkill(skill));
