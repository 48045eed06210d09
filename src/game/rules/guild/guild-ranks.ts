// The ranks of a guild's members, what they are called, and why the server refuses something about them.
import { englishOn, type TextKey, translate } from "../../../core/text";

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

export const notAllowedToInvite = -4;

const guildErrors: ReadonlyMap<number | null, TextKey> = new Map<number, TextKey>([
  [-1, "ไม่พบกิลด์นี้แล้ว"],
  [-2, "กิลด์เต็มแล้ว"],
  [-3, "ผู้เล่นนี้มีกิลด์อยู่แล้ว"],
  [notAllowedToInvite, "เชิญได้เฉพาะหัวหน้าและรองหัวหน้ากิลด์"],
  [-6, "เลื่อนขั้นไม่ได้"],
  [-7, "ลดขั้นไม่ได้"],
]);

export const guildErrorText = (code: number | null): string =>
  translate(guildErrors.get(code) ?? "ทำไม่ได้ (ผู้เล่นไม่ได้ออนไลน์ หรือคำเชิญหมดอายุ)");

/** The name in a player's guild tag, "name%icon%rank"; empty for none. */
export function guildNameOfTag(tag: string): string {
  const name = tag.split("%")[0].trim();
  return name === "none" ? "" : name;
}
