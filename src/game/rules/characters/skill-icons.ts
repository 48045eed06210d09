// Where the picture of a skill, a support skill or an emote lies.
import { config } from "../../../core/config";
import type { SkillRecord } from "../static-data";
import { raceWord } from "./races";

/** Codes have a prefix of four characters that the file names leave out. */
const prefixLength = 4;

function folderOf(race: string, code: string): string {
  if (code.startsWith("sup")) return "support";
  if (code.startsWith("emo")) return "emotion";
  return raceWord(race);
}

export function skillIconUrl(race: string, { code, icon }: Pick<SkillRecord, "code" | "icon">): string {
  if (icon) return icon;
  return `${config.assetBase}/icons/skills/${folderOf(race, code)}/${code.slice(prefixLength).toLowerCase()}.png`;
}
