// Dates that the server sets, such as that of a deletion: always told in its time zone.
import { englishOn, translate } from "../../core/text";

const locale = englishOn ? "en-GB" : "th-TH";
const timeZone = "Asia/Bangkok";

/** A moment in seconds since 1970, with its day and its time. */
export function formatBangkokDateTime(seconds: number): string {
  const moment = new Date(seconds * 1000);
  return translate("{date} เวลา {time} น.", {
    date: moment.toLocaleDateString(locale, { timeZone, dateStyle: "long" }),
    time: moment.toLocaleTimeString(locale, { timeZone, hour: "2-digit", minute: "2-digit" }),
  });
}

/** "5 Jun 2026, 14:30". */
export const formatBangkokMoment = (seconds: number): string =>
  new Date(seconds * 1000).toLocaleString(locale, { timeZone, dateStyle: "medium", timeStyle: "short" });

/** "1:05"; the minutes are not limited. */
export function formatMinSec(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, "0")}`;
}

/** "5 Jun". */
export const formatBangkokDay = (seconds: number): string =>
  new Date(seconds * 1000).toLocaleDateString(locale, { timeZone, day: "numeric", month: "short" });

/** Whole days, hours or minutes, whichever is the largest; never less than a minute. No line ends within it. */
export const formatDurationShort = (seconds: number): string =>
  shortDuration(seconds).replaceAll(" ", "\u00a0");

function shortDuration(seconds: number): string {
  if (seconds >= 86_400) return translate("{d} วัน", { d: Math.floor(seconds / 86_400) });
  if (seconds >= 3600) return translate("{h} ชม.", { h: Math.floor(seconds / 3600) });
  return translate("{m} นาที", { m: Math.max(1, Math.floor(seconds / 60)) });
}

/** What is left of a long wait: days and hours, or hours and minutes. */
export function formatWait(seconds: number): string {
  const d = Math.floor(seconds / 86_400);
  const h = Math.floor((seconds % 86_400) / 3600);
  const m = Math.max(1, Math.ceil((seconds % 3600) / 60));
  return [
    d > 0 && translate("{d} วัน", { d }),
    h > 0 && translate("{h} ชั่วโมง", { h }),
    d <= 0 && translate("{m} นาที", { m }),
  ]
    .filter(Boolean)
    .join(" ");
}
