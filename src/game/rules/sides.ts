// The sides of a mission, by number. In a match the teams count from 1, and monsters come after them.
// Scripts of the content take in the whole file, so it holds nothing else.

/** The side of the players outside PvP, and that of monsters which nobody gave one. */
export const playersTeam = 1;
export const monstersTeam = 5;

/** Scripts and structures tell sides apart by layers. Those up to 7 are the scenery's. */
export const layerOfTeam = (team: number): number => team + 7;
