// What the server tells of check-in, online time, wheel, schedule, mini-games and duels, read into checked records.
import { listOr, numberOr, numbersOr, type Outside, recordOr, shapedLike } from "../../../core/read";
import { readRewards } from "../economy/rewards";
import { whackScores } from "../games/mini-games";

/** The highest multiplier in percent, where the server names none. */
export const usualCap = 300;

/** What everybody gets while no event runs. */
export const noBonus = { exp: 100, gil: 100, drop: 100, gp: 100 };
/** In percent. */
export type Multipliers = typeof noBonus;

/**
 * Each entry goes through recordOr before `read` gets it, so the readers below can destructure
 * their argument at once.
 */
const listOf = <T>(value: Outside, read: (entry: Record<string, unknown>) => T): T[] =>
  listOr(value).map(recordOr).map(read);

/**
 * Template for shapedLike and source of the TimedEvent type, so a field added here reaches both
 * the reader and the type.
 */
const timedEvent = {
  name: "",
  kind: "",
  pct: 100,
  days: "",
  start: "",
  minutes: 0,
  on: false,
  enabled: true,
  endsAt: 0,
  nextAt: 0,
};
export type TimedEvent = typeof timedEvent;

/**
 * `value` serves twice: shapedLike takes the flat `on` and `cap` from it, and the nested parts get
 * readers of their own. `gm` stays null when the server sends none, which keeps it apart from a
 * set of plain 100s.
 */
export function readSchedule(value: Outside) {
  const { pct, gm, events, festival } = recordOr(value);
  return {
    ...shapedLike({ on: false, cap: usualCap }, value),
    pct: shapedLike(noBonus, pct),
    gm: gm ? shapedLike({ ...noBonus, replace: false, until: 0 }, gm) : null,
    events: listOf(events, (event) => shapedLike(timedEvent, event)),
    festival: listOr(festival).map(String),
  };
}
export type Schedule = ReturnType<typeof readSchedule>;

/**
 * The slices are left out because readEventsState reads them entry by entry.
 */
const noWheel = {
  on: false,
  free: 0,
  freeLeft: 0,
  paid: 0,
  paidLeft: 0,
  ticket: "",
  tickets: 0,
  cost: 0,
  bound: false,
};

/**
 * Each section spreads its flat fields first and then adds its lists, whose entries need their own
 * readers. recordOr stands before each list lookup because a section may be absent. `reset` is
 * null unless a number came, so an unknown reset differs from 0 seconds. A wheel slice holds a
 * single reward, hence the wrapping in a list and the [0] to reuse readRewards.
 */
export function readEventsState(value: Outside) {
  const { day, reset, jil, checkin, online, wheel, schedule } = recordOr(value);
  return {
    day: String(day),
    /** Seconds until the next day. */
    reset: typeof reset === "number" ? reset : null,
    jil: numberOr(jil),
    checkin: {
      ...shapedLike({ on: false, can: false, claimed: 0, round: 0, total: 0 }, checkin),
      days: listOr(recordOr(checkin)["days"]).map(readRewards),
      /** The milestones among the days. */
      ms: numbersOr(recordOr(checkin)["ms"]),
    },
    online: {
      ...shapedLike({ on: false, secs: 0, idle: false, idleMin: 0 }, online),
      steps: listOf(recordOr(online)["steps"], ({ min, got, r }) => ({
        min: numberOr(min),
        got: !!got,
        r: readRewards(r),
      })),
    },
    wheel: {
      ...shapedLike(noWheel, wheel),
      slices: listOf(recordOr(wheel)["slices"], ({ r, rare, pct }) => ({
        r: readRewards([r])[0],
        rare: !!rare,
        pct: numberOr(pct),
      })),
    },
    schedule: readSchedule(schedule),
  };
}
/**
 * Derived from the reader, so a change to what it returns shows up in the code that uses the type.
 */
export type EventsState = ReturnType<typeof readEventsState>;
export type OnlineStep = EventsState["online"]["steps"][number];

/**
 * `min` is in minutes and `secs` in seconds: a step of 30 is ready from exactly 1800 seconds on,
 * until it has been got.
 */
export const isStepReady = ({ online }: EventsState, { got, min }: OnlineStep): boolean =>
  !got && online.secs >= min * 60;

/**
 * The flat fields lie beside `stars`, `points` and `tiers` on one record. `stars` is null when
 * none are sent, while `points` always has the shape of whackScores.
 */
export function readMiniGameRules(value: Outside) {
  const { stars, points, tiers } = recordOr(value);
  return {
    ...shapedLike({ on: false, seconds: 0, left: 0, plays: 0, best: 0, bound: false }, value),
    /** The most moves and seconds for three and for two stars; 0 seconds is no limit. */
    stars: stars ? shapedLike({ m3: 0, s3: 0, m2: 0, s2: 0 }, stars) : null,
    points: shapedLike(whackScores, points),
    tiers: listOf(tiers, ({ min, r }) => ({ min: numberOr(min), r: readRewards(r) })),
  };
}
export type MiniGameRules = ReturnType<typeof readMiniGameRules>;

/**
 * readDuelState spreads this and duelRules into one flat template, so their field names must
 * differ from each other and from the keys it adds after them.
 */
const duelHours = {
  open: false,
  hours: false,
  closesAt: 0,
  disabled: false,
  opensAt: 0,
  seasonEnds: 0,
};
const duelRules = { minLv: 0, minMatches: 0, start: 0, newMatches: 0, pairDaily: 0 };
/**
 * Shared by the rows of `top` and, through ownStanding, by the player's own record; a field added
 * here appears in both.
 */
const duellist = { name: "", rating: 0, tier: "", wins: 0, losses: 0 };
const ownStanding = {
  ...duellist,
  draws: 0,
  best: 0,
  streak: 0,
  place: 0,
  matches: 0,
  prizePlace: 0,
  prizeJil: 0,
};
/**
 * Has no `season`, since readDuelState adds it through seasonOf.
 */
const lastSeason = { eligible: false, place: 0, tier: "", jil: 0, paid: false, matches: 0 };

/** 202510 reads "10/2025". */
const seasonOf = (record: Outside): string =>
  String(recordOr(record)["season"] ?? "").replace(/(\d{4})(\d{2})/, "$2/$1");

/**
 * The running season's fields come straight from `value`, whereas `last` is a record with a season
 * of its own. `last` is null when the server sends none; `me` and `queue` get their templates'
 * shape either way.
 */
export function readDuelState(value: Outside) {
  const { me, queue, top, prizes, last } = recordOr(value);
  return {
    ...shapedLike({ ...duelHours, ...duelRules }, value),
    season: seasonOf(value),
    me: shapedLike(ownStanding, me),
    queue: shapedLike({ in: false, since: 0, size: 0 }, queue),
    top: listOf(top, (row) => shapedLike(duellist, row)),
    prizes: {
      ...shapedLike({ top1: 0, top3: 0, top10: 0 }, prizes),
      tiers: listOf(recordOr(prizes)["tiers"], (tier) => shapedLike({ name: "", rating: 0, jil: 0 }, tier)),
    },
    last: last ? { ...shapedLike(lastSeason, last), season: seasonOf(last) } : null,
  };
}
export type DuelState = ReturnType<typeof readDuelState>;
