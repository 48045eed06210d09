// The rules of events and games as the sample content gives them. What it leaves out is closed.
import type { RewardRecord } from "../../../src/game/rules/economy/rewards";
import { whackScores } from "../../../src/game/rules/games/mini-games";

export interface TimedEventSeed {
  name: string;
  nameTh?: string;
  /** "exp", "gil", "drop", "golden", "guildboss", "festival" or "duel". */
  kind: string;
  pct: number;
  /** "Daily", or days and ranges such as "Mon-Wed, Sat". */
  days: string;
  /** "19:00", in UTC+7. */
  start: string;
  minutes: number;
  enabled?: boolean;
}

const miniGame = {
  on: false,
  seconds: 0,
  plays: 0,
  bound: false,
  /** Rising. */
  tiers: [] as [least: number, prizes: RewardRecord[]][],
};

export const closedEvents = {
  checkin: {
    on: false,
    days: 0,
    ms: [] as number[],
    /** What a day gives: its own prizes, else those of a milestone, else those of every day. */
    own: {} as Record<string, RewardRecord[]>,
    atMs: [] as RewardRecord[],
    every: [] as RewardRecord[],
  },
  online: { on: false, idleMin: 10, steps: [] as [minutes: number, jil: number][] },
  wheel: {
    on: false,
    free: 0,
    paid: 0,
    ticket: "",
    cost: 0,
    bound: false,
    slices: [] as [prize: RewardRecord, weight: number, rare?: "rare"][],
  },
  cards: { ...miniGame, stars: { m3: 0, s3: 0, m2: 0, s2: 0 } },
  whack: { ...miniGame, points: whackScores },
  schedule: { on: false, cap: 300, festival: [] as string[], events: [] as TimedEventSeed[] } as {
    on: boolean;
    cap: number;
    festival: string[];
    festivalTh?: string[];
    events: TimedEventSeed[];
    /** A buff of the staff takes the place of the timed events; else it comes on top. */
    buffReplaces?: boolean;
  },
  duel: {
    minLv: 1,
    minMatches: 10,
    start: 1000,
    newMatches: 10,
    pairDaily: 3,
    code: 208,
    /** Rising. */
    tiers: [] as [name: string, rating: number, jil: number][],
    /** Jil for the first place, up to the third and up to the tenth. */
    top: [0, 0, 0],
  },
};

export type EventsSeed = typeof closedEvents;
