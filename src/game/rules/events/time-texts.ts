// How the events show their multipliers, clocks and waits.
import { translate } from "../../../core/text";

const two = (value: number): string => String(value).padStart(2, "0");

/**
 * Fractions are dropped and negative times count as 0. Hours do not wrap at 24, so callers that
 * want days must divide further.
 */
function split(seconds: number): { h: number; m: number; s: number } {
  const whole = Math.floor(Math.max(0, seconds));
  return { h: Math.floor(whole / 3600), m: Math.floor(whole / 60) % 60, s: whole % 60 };
}

/** 150 reads "1.5". */
export const formatHundredths = (value: number): string => String(Number((value / 100).toFixed(2)));

/** "25:01:01". */
export function formatClock(seconds: number): string {
  const { h, m, s } = split(seconds);
  return `${h}:${two(m)}:${two(s)}`;
}

/**
 * 90,061 seconds read as 1 day and 1:01:01; anything below a full day is the bare clock.
 */
export function formatDaysClock(seconds: number): string {
  const d = Math.floor(seconds / 86_400);
  return d >= 1
    ? translate("{d} วัน {time}", { d, time: formatClock(seconds % 86_400) })
    : formatClock(seconds);
}

export function formatHoursMinutes(seconds: number): string {
  const { h, m, s } = split(seconds);
  // Up to 47 hours are told as hours and minutes. From 48 on the minutes are dropped: 180,000
  // seconds are 50 hours, so 2 days and 2 hours.
  if (h >= 48) return translate("{d} วัน {h} ชม.", { d: Math.floor(h / 24), h: h % 24 });
  return h > 0 ? translate("{h} ชม. {m} นาที", { h, m }) : translate("{m} นาที {s} วิ", { m, s });
}

/**
 * Only whole hours are told as hours: 120 gives 2 hours, but 90 stays 90 minutes.
 */
export const formatMinutesOrHours = (m: number): string =>
  m % 60 === 0 ? translate("{h} ชั่วโมง", { h: m / 60 }) : translate("{m} นาที", { m });

/** How long a timed event lasts. */
export function formatEventLength(minutes: number): string {
  // split takes seconds. 90 minutes become 5400, then 1 hour and 30 minutes.
  const { h, m } = split(minutes * 60);
  if (h === 0) return translate("{m} นาที", { m });
  return m === 0 ? translate("{h} ชม.", { h }) : translate("{h} ชม. {m} นาที", { h, m });
}

const weekdayShortNames = ["อา.", "จ.", "อ.", "พ.", "พฤ.", "ศ.", "ส."] as const;

/** Weekday and time of a moment in Unix seconds, in Thailand, wherever the device is. */
export function formatThaiWeekTime(seconds: number): string {
  // Thailand is 25,200 seconds, or seven hours, ahead of UTC. The moment is shifted by that and
  // then read with the UTC getters, which keeps the device's own zone out of it.
  const moment = new Date((seconds + 25_200) * 1000);
  return translate("{day} {time} น.", {
    day: translate(weekdayShortNames[moment.getUTCDay() || 0]),
    time: `${two(moment.getUTCHours())}:${two(moment.getUTCMinutes())}`,
  });
}
