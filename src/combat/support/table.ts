// All support rules, by race code and animation name.
import type { SkillRecord } from "../../game/rules/static-data";
import { isSupportSkill, supportKey } from "./keys";
import { bat } from "./rules/bat";
import { bison } from "./rules/bison";
import { cat } from "./rules/cat";
import { chameleon } from "./rules/chameleon";
import { mole } from "./rules/mole";
import { monkey } from "./rules/monkey";
import { panda } from "./rules/panda";
import { penguin } from "./rules/penguin";
import { rabbit } from "./rules/rabbit";
import { sheep } from "./rules/sheep";
import { whale } from "./rules/whale";
import { wolf } from "./rules/wolf";
import type { SupportRule } from "./types";

// biome-ignore format: a list of races
const byRace: Readonly<Record<string, Readonly<Record<string, SupportRule>>>> = {
  rab: rabbit, wlf: wolf, cat, mnk: monkey, pgn: penguin, shp: sheep,
  mol: mole, chm: chameleon, bat, pnd: panda, bsn: bison, whl: whale,
};

export const SupportSkillTable: ReadonlyMap<string, SupportRule> = new Map(
  Object.entries(byRace).flatMap(([race, rules]) =>
    Object.entries(rules).map(([anim, rule]) => [`${race}:${anim}`, rule] as const),
  ),
);

/** The effects of a support skill that its rule shows by itself, and that its own list must leave out. */
export const supportOwnFx = (skill: SkillRecord | null | undefined): readonly string[] | undefined =>
  skill && isSupportSkill(skill) ? SupportSkillTable.get(supportKey(skill))?.ownFx : undefined;
