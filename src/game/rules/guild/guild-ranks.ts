// The ranks of a guild's members, and what they are called.
import { englishOn, translate } from "../../../core/text";

export const GuildRank = { leader: 1, subLeader: 2, officer: 3, member: 4 } as const;

const byRank = (names: readonly string[]): ReadonlyMap<number, string> =>
  new Map(names.map((name, i) => [i + 1, name]));

export const guildRankNames = byRank([
  translate("หัวหน้ากิลด์"),
  translate("รองหัวหน้า"),
  translate("เจ้าหน้าที่"),
  // In Thai one word names one and many.
  englishOn ? "Member" : translate("สมาชิก"),
]);

/** The character window shows these in both languages. */
export const guildRankNamesEnglish = byRank(["Leader", "Sub-Leader", "Officer", "Member"]);

/** And the guild window these. */
export const guildRankLabels: readonly string[] = ["", "Leader", "SubLeader", "Officer", "Member"];

/** The name in a player's guild tag, "name%icon%rank"; empty for none. */
export function guildNameOfTag(tag: string): string {
  const name = tag.split("%")[0].trim();
  return name === "none" ? "" : name;
}
