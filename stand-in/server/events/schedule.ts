// The timed events of the week, and the multipliers that they and the staff's buff give everybody.
import { ownValue } from "../../../src/core/read";
import { type Multipliers, noBonus } from "../../../src/game/rules/events/records";
import { events, keys } from "../../../src/net/codes";
import { midnightAfter, periodAt } from "../game/periods";
import type { Realm } from "../realm";
import type { LineLanguage } from "../texts";
import type { TimedEventSeed } from "./seed";

const weekdays = ["Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"];
const thaiDays = ["อา.", "จ.", "อ.", "พ.", "พฤ.", "ศ.", "ส."];
const daily = "Daily";
/** The first day of Unix time was a Thursday. */
const firstWeekday = 4;

const raisedBy: Readonly<Record<string, readonly (keyof Multipliers)[]>> = {
  exp: ["exp"],
  gil: ["gil"],
  drop: ["drop"],
  golden: ["exp", "gil"],
  guildboss: ["gp"],
};

const bonusKinds = Object.keys(noBonus) as (keyof Multipliers)[];

export const serverSeconds = (realm: Realm): number => Math.floor(realm.now() / 1000);

const runsOn = (days: string, weekday: number): boolean =>
  days === daily ||
  days.split(",").some((range) => {
    const [first, last = first] = range.split("-").map((day) => weekdays.indexOf(day.trim()));
    return first >= 0 && (weekday - first + 7) % 7 <= (last - first + 7) % 7;
  });

export const neverPauses = ({ days, minutes }: TimedEventSeed): boolean => days === daily && minutes >= 1440;

/** In Unix seconds, each 0 when there is none. A run may go on past midnight. */
export function timesOf(event: TimedEventSeed, now: number): { endsAt: number; nextAt: number } {
  const times = { endsAt: 0, nextAt: 0 };
  if (event.enabled === false) return times;
  const [hour = 0, minute = 0] = event.start.split(":").map(Number);
  for (let day = -Math.ceil(event.minutes / 1440); day <= 7 && times.nextAt === 0; day++) {
    if (!runsOn(event.days, (periodAt("day", now) + day + firstWeekday) % 7)) continue;
    const start = midnightAfter(now, day) / 1000 + hour * 3600 + minute * 60;
    const end = start + event.minutes * 60;
    if (start * 1000 > now) times.nextAt = start;
    else if (end * 1000 > now) times.endsAt = end;
  }
  return times;
}

export const runningEvents = (realm: Realm): TimedEventSeed[] =>
  realm.tables.events.schedule.events.filter((event) => timesOf(event, realm.now()).endsAt > 0);

export function staffBuff(realm: Realm): Realm["events"]["buff"] {
  const { buff } = realm.events;
  return buff && buff.until > serverSeconds(realm) ? buff : null;
}

export function multipliersOf(realm: Realm): Multipliers {
  const { cap, buffReplaces } = realm.tables.events.schedule;
  const buff = staffBuff(realm);
  const pct = { ...noBonus };
  for (const event of buff && buffReplaces ? [] : runningEvents(realm))
    for (const kind of ownValue(raisedBy, event.kind) ?? []) pct[kind] *= event.pct / 100;
  for (const kind of bonusKinds)
    pct[kind] = Math.round((Math.min(cap, pct[kind]) * (buff?.[kind] ?? 100)) / 100);
  return pct;
}

export const eventName = ({ name, nameTh }: TimedEventSeed, language: LineLanguage): string =>
  (language === "th" && nameTh) || name;

const daysInThai = (days: string): string =>
  days === daily ? "ทุกวัน" : days.replace(/\w+/g, (day) => thaiDays[weekdays.indexOf(day)] ?? day);

export function scheduleOf(realm: Realm, language: LineLanguage) {
  const { on, cap, festival, festivalTh, events, buffReplaces = false } = realm.tables.events.schedule;
  const buff = staffBuff(realm);
  return {
    on,
    cap,
    now: serverSeconds(realm),
    pct: multipliersOf(realm),
    gm: buff && { ...buff, replace: buffReplaces },
    festival: (language === "th" && festivalTh) || festival,
    events: events.map((event) => {
      const { kind, pct, start, minutes, enabled = true } = event;
      const times = timesOf(event, realm.now());
      const days = language === "th" ? daysInThai(event.days) : event.days;
      return {
        name: eventName(event, language),
        kind,
        pct,
        days,
        start,
        minutes,
        enabled,
        on: times.endsAt > 0,
        ...times,
      };
    }),
  };
}

export function tellSchedule(realm: Realm): void {
  for (const session of realm.sessions) {
    const language = session.player?.account.language;
    if (language)
      session.push(events.schedule, { [keys.reply.state]: JSON.stringify(scheduleOf(realm, language)) });
  }
}
