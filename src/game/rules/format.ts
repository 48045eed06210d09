// Dates of the account, such as that of a deletion: always told in the server's time zone.
import { englishOn, translate } from "../../core/text";

/** A moment in seconds since 1970, with its day and its time. */
export function formatBangkokDateTime(seconds: number): string {
  const moment = new Date(seconds * 1000);
  const locale = englishOn ? "en-GB" : "th-TH";
  const timeZone = "Asia/Bangkok";
  return translate("{date} เวลา {time} น.", {
    date: moment.toLocaleDateString(locale, { timeZone, dateStyle: "long" }),
    time: moment.toLocaleTimeString(locale, { timeZone, hour: "2-digit", minute: "2-digit" }),
  });
}
