// How skills, borrowed skills and emotes become commands of the hotbar, and back.
import { comboPredecessor } from "../../../../combat/rules/formulas";
import { ownValue } from "../../../../core/read";
import type { CharacterSlot } from "../../../../game/rules/characters/characters";
import { isEmote, isLentSkill } from "../../../../game/rules/characters/commands";
import { type LentSkill, type SkillState, supportSkills } from "../../../../game/rules/characters/skill-tree";
import type { SkillRecord, SkillTable, StaticData } from "../../../../game/rules/static-data";
import { skinImage } from "../../../kit/skin";

/** Emotes that the data tables don't know. */
const ownEmotes: SkillTable = {
  581: {
    code: "emo_disarm",
    name: "Disarm",
    name_th: "เก็บอาวุธ",
    name_en: "Disarm",
    icon: skinImage("emotion/disarm"),
  },
};

export const emoteTable = (data: StaticData | null): SkillTable => ({
  ...data?.skills["_emotion"],
  ...ownEmotes,
});

export const raceSkills = (data: StaticData | null, race: string): SkillTable =>
  ownValue(data?.skills ?? {}, race) ?? {};

export const lentSkills = (
  data: StaticData | null,
  ch: CharacterSlot,
  slots: readonly CharacterSlot[],
): Record<string, LentSkill> => supportSkills(ch, slots, data?.skills["_support"]);

export const isActiveSkill = (skill: SkillRecord): boolean => (skill.mode ?? 0) > 0;

/** What the bar holds for a skill: a chain stands there as its first skill. Null for one that can't go there. */
export function commandOf(
  id: number,
  skill: SkillRecord,
  state: SkillState,
  tree: SkillTable,
): number | null {
  if (isEmote(id) || isLentSkill(id)) return id;
  if (state !== "learnt" || !isActiveSkill(skill)) return null;
  const before = (later: number): number => {
    const earlier = comboPredecessor(tree, later);
    return earlier === null ? later : before(earlier);
  };
  return before(id);
}

/** "Provoke II". */
export const skillTitle = ({ name = "", step = "" }: SkillRecord): string => `${name} ${step}`.trim();
