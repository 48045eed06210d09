// Dates of the account, such as that of a deletion: always told in the server's time zone.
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

/** "1:05"; the minutes are not limited. */
export function formatMinSec(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, "0")}`;
}

/** "5 Jun". */
export const formatBangkokDay = (seconds: number): string =>
  new Date(seconds * 1000).toLocaleDateString(locale, { timeZone, day: "numeric", month: "short" });
