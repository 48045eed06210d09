// The numbers by which the server names the recipes in a character's book, and the scrolls that teach them.
import { RaceList } from "../characters/races";

/** What is no race's own: upgrades and stat coins, by the word in the scroll's code. */
const services: ReadonlyMap<string, number> = new Map([
  ["rnw", 131],
  ["rsl", 132],
  ["asl", 133],
  ["rpc", 134],
  ["srd", 140],
  ["atk", 141],
  ["def", 142],
  ["agi", 143],
  ["vit", 144],
  ["mag", 145],
  ["cha", 146],
  ["tal", 147],
  ["lck", 148],
  ["all", 150],
]);

/** The number of the recipe that a scroll such as r_wlf5 teaches; null for any other item. */
export function recipeNumber(code: string): number | null {
  const [, word = "", digits = ""] = /^r_([a-z]{3})(\d{1,2})$/.exec(code) ?? [];
  const race = RaceList.findIndex(([name]) => name === word);
  if (race >= 0) return 100 * (race + 1) + Number(digits);
  const service = services.get(word);
  return service !== undefined && digits.length === 1 ? 10 * service + Number(digits) : null;
}

/** The scroll of a recipe in the book; null for a number that names none. */
export function recipeItemCode(id: number): string | null {
  const race = RaceList[Math.floor(id / 100) - 1];
  if (race) return `r_${race[0]}${id % 100}`;
  const word = [...services].find(([, number]) => number === Math.floor(id / 10))?.[0];
  return word ? `r_${word}${id % 10}` : null;
}
