// Counts that begin anew each day, week or month. Periods begin at midnight UTC+7, weeks on Monday.
import { ownValue } from "../../../src/core/read";

export type Period = "day" | "week" | "month" | "ever";

/** By what is counted: the number of the period, and the count in it. */
export type Counters = Record<string, [period: number, count: number]>;

const hour = 3_600_000;
const zone = 7 * hour;
/** The first day of Unix time was a Thursday. */
const daysSinceMonday = 3;

/** The number of the period in which a time (Unix ms) lies. */
export function periodAt(per: Period, time: number): number {
  const local = new Date(time + zone);
  const day = Math.floor(local.getTime() / (24 * hour));
  if (per === "day") return day;
  if (per === "week") return Math.floor((day + daysSinceMonday) / 7);
  return per === "month" ? local.getUTCFullYear() * 12 + local.getUTCMonth() : 0;
}

export const secondsOfDayLeft = (time: number): number =>
  Math.ceil((24 * hour - ((time + zone) % (24 * hour))) / 1000);

export function counted(counters: Counters, what: string, per: Period, time: number): number {
  const [period, count = 0] = ownValue(counters, what) ?? [];
  return period === periodAt(per, time) ? count : 0;
}

export function addCount(counters: Counters, what: string, per: Period, time: number, more = 1): void {
  counters[what] = [periodAt(per, time), Math.max(0, counted(counters, what, per, time) + more)];
}

/** So many days after the midnight at which a time's day began. */
export const midnightAfter = (time: number, days: number): number =>
  (periodAt("day", time) + days) * 24 * hour - zone;
