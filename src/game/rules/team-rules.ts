// Who plays on which side in a match between players: it follows from the mission's code and a member's place.

export interface TeamRule {
  readonly teams: number;
  /** Points that win; 0 when only the time ends the match. */
  readonly goal: number;
  /** How many places in a row belong to one team; 0 when the teams take turns. */
  readonly block: number;
  /** The team, from 1, of a place, from 1. Team 0 watches. */
  team(place: number): number;
}

const roundRobin = (teams: number, goal = 0): TeamRule => ({
  teams,
  goal,
  block: 0,
  team: (place) => ((place - 1) % teams) + 1,
});

const ownSlot = (teams: number): TeamRule => ({
  teams,
  goal: 0,
  block: 0,
  team: (place) => (place <= teams ? place : 0),
});

const blocks = (block: number, teams: number, goal = 0): TeamRule => ({
  teams,
  goal,
  block,
  team: (place) => Math.floor((place - 1) / block) + 1,
});

// biome-ignore format: one rule a line
export const pvpTeamRules: ReadonlyMap<number, TeamRule> = new Map([
  ...[108, 208, 308, 608, 708, 967].map((code) => [code, roundRobin(2)] as const),
  [508, roundRobin(2, 6)],
  [908, roundRobin(2, 8)],
  [918, roundRobin(2, 3)],
  [928, roundRobin(4, 12)],
  [408, ownSlot(5)],
  [981, ownSlot(8)],
  [982, blocks(3, 2, 12)],
  [983, blocks(5, 2)],
  [984, blocks(3, 4, 450)],
  [985, blocks(7, 2, 2400)],
  [986, blocks(2, 9, 39)],
  [987, blocks(10, 2)],
  [988, blocks(12, 2, 6000)],
  [991, { ...roundRobin(2), team: (place) => (place === 1 ? 0 : ((place - 2) % 2) + 1) }],
]);

/** The team of a place among the members, both from 1; 0 for who only watches. */
export const pvpTeamOf = (code: number, place: number): number =>
  place < 1 ? 0 : (pvpTeamRules.get(code)?.team(place) ?? 0);
