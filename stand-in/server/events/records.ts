// What the server keeps of events: with each account, and for as long as it runs.
import type { BoostPart } from "../../../src/game/rules/events/boosts";
import type { Multipliers } from "../../../src/game/rules/events/records";
import type { Account } from "../accounts/records";
import type { Player } from "../game/places";

export interface CheckIn {
  /** Days taken in this round. */
  claimed: number;
  round: number;
  total: number;
  /** The day on which it was last taken. */
  day: number;
}

export interface OnlineTime {
  day: number;
  secs: number;
  /** The steps taken, from 1. */
  got: number[];
}

/** Highest first, as they stood at a time in Unix ms. */
export interface Boosts {
  at: number;
  exp: BoostPart[];
  gil: BoostPart[];
}

export interface DuelRecord {
  /** Year and month, such as 202510. */
  readonly season: number;
  /** Of the hero who fought last. */
  name: string;
  rating: number;
  best: number;
  wins: number;
  losses: number;
  draws: number;
  streak: number;
}

export interface SeasonResult {
  readonly season: number;
  readonly eligible: boolean;
  readonly place: number;
  readonly tier: string;
  readonly jil: number;
  readonly paid: boolean;
  readonly matches: number;
}

export interface OpenPlay {
  readonly seed: number;
  /** By the server's clock. */
  readonly startedAt: number;
}

export class RunningEvents {
  /** Of the staff; its end is in Unix seconds. */
  buff: (Multipliers & { readonly until: number }) | null = null;
  /** Mini-games that have begun, by "account/kind". */
  readonly plays = new Map<string, OpenPlay>();
  /** Who waits for a duel and since when (Unix seconds), the longest wait first. */
  readonly queue = new Map<Account, { readonly player: Player; readonly since: number }>();
  /** All seasons before this one are paid. */
  season = 0;
}
