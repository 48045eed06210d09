// Why the server refuses something about a guild's members.
import { refusalTexts } from "../../../core/text";
import { windowRefusals } from "../../../net/window-refusals";

/**
 * One text for each named refusal of a guild member request; the codes behind the names come from
 * windowRefusals.
 */
const errorText = refusalTexts(windowRefusals.guildMember, {
  gone: "ไม่พบกิลด์นี้แล้ว",
  full: "กิลด์เต็มแล้ว",
  hasGuild: "ผู้เล่นนี้มีกิลด์อยู่แล้ว",
  rank: "เชิญได้เฉพาะหัวหน้าและรองหัวหน้ากิลด์",
  highest: "เลื่อนขั้นไม่ได้",
  lowest: "ลดขั้นไม่ได้",
});

/**
 * Takes null as well, so an answer without a code can be passed on as it is.
 */
export const guildErrorText = (code: number | null): string =>
  errorText(code, "ทำไม่ได้ (ผู้เล่นไม่ได้ออนไลน์ หรือคำเชิญหมดอายุ)");
