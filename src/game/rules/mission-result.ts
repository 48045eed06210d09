// How a mission ended, as the run tells it and the result window shows it.

interface ResultMember {
  readonly uid: number;
  readonly name: string;
  /** The word of his race. */
  readonly folder: string;
  readonly skin: number;
  readonly level: number;
  /** Before this mission. */
  readonly exp: number;
  readonly gained: number;
}

export interface MatchResult {
  readonly pvp: true;
  readonly win: boolean;
  readonly team: number;
  /** One number a team. */
  readonly score: readonly number[];
}

export interface MissionFailure {
  readonly pvp?: false;
  readonly win: false;
  readonly reason: string;
  readonly who: string;
}

export interface MissionSuccess {
  readonly pvp?: false;
  readonly win: true;
  readonly gil: number;
  readonly exp: number;
  readonly rp: number;
  readonly grades: readonly number[];
  /** The loot as the server lists it: "code%nQUANTITY%s0" by commas, or "0". */
  readonly items: string;
  readonly kills: number;
  /** What a loot pick names this result by. */
  readonly key: number;
  readonly deal: number;
  readonly slot: number;
  readonly players: number;
  readonly members: readonly ResultMember[];
}

export type MissionResult = MatchResult | MissionFailure | MissionSuccess;

/** The most cells of loot that a mission leaves. */
export const mostLoot = 21;
/** The most cells of loot that one player takes. */
export const mostPicks = 7;
/** So long a dealt cell of loot belongs to one member. */
export const dealSeconds = 12;

/** Grades by their number: the best comes first. */
export const boardGrades = ["S", "A", "B", "C", "D"] as const;

// biome-ignore format: one range of codes a line
const guildFees: readonly (readonly [above: number, below: number, gil: number])[] = [
  [300, 500, 10],
  [500, 700, 20],
  [700, 900, 40],
  [900, 920, 70],
  [920, 940, 100],
  [970, 972, 40],
  [971, 973, 20],
];

/** The Gil that the way from a mission straight to the guild's town costs. */
export const returnToGuildFee = (code: number): number =>
  guildFees.find(([above, below]) => code > above && code < below)?.[2] ?? 0;
