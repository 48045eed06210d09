// What an account's rank is called.

// biome-ignore format: a list of words
const rankTitles = [
  "Novice", "Rookie", "Soldier", "Sergeant", "Lieutenant", "Captain", "Colonel", "Major", "Chancellor", "Admiral", "General",
  "Marshal", "Grand Marshal", "Champion", "Grand Champion", "Legendary", "Grand Legendary", "God-Like", "Demi-God",
  "GameMaster", "Admin",
];

const ranksPerTitle = 5;

export const rankTitle = (rank: number): string =>
  rankTitles.at(Math.floor(Math.max(0, rank) / ranksPerTitle)) ?? String(rank);
