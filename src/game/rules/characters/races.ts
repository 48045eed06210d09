// The twelve races: everything that is one value per race stands in this one table.
import { ownValue } from "../../../core/read";
import { type TextKey, translate } from "../../../core/text";

/** Eight numbers in the order atk, def, agi, vit, mag, cha, tal, lck. */
export type StatNumbers = readonly [number, number, number, number, number, number, number, number];

export interface Race {
  /** The shown name: Thai, shown through translate. */
  readonly label: TextKey;
  /** The name that scripts and skill data know; in lower case it is the race word of picture names. */
  readonly name: string;
  /** Which of the "fem" and "mal" trinkets fit. */
  readonly sex: "f" | "m";
  /** The load that a character of the race carries without any gear. */
  readonly weight: number;
  readonly stats: StatNumbers;
}

// In the order of the wire's race numbers. Stats: atk, def, agi, vit, mag, cha, tal, lck.
const races = {
  rab: { label: "กระต่าย", name: "Rabbit", sex: "f", weight: 11, stats: [6, 4, 7, 7, 5, 6, 5, 8] },
  wlf: { label: "หมาป่า", name: "Wolf", sex: "m", weight: 18, stats: [7, 8, 7, 7, 6, 5, 5, 3] },
  cat: { label: "แมว", name: "Cat", sex: "f", weight: 14, stats: [8, 4, 9, 5, 3, 4, 6, 9] },
  mnk: { label: "ลิง", name: "Monkey", sex: "m", weight: 12, stats: [5, 5, 4, 8, 8, 8, 6, 5] },
  pgn: { label: "เพนกวิน", name: "Penguin", sex: "m", weight: 14, stats: [3, 6, 5, 3, 9, 7, 9, 6] },
  shp: { label: "แกะ", name: "Sheep", sex: "f", weight: 11, stats: [4, 5, 4, 4, 8, 8, 8, 4] },
  mol: { label: "ตุ่น", name: "Mole", sex: "m", weight: 16, stats: [5, 7, 5, 6, 5, 5, 8, 7] },
  chm: { label: "กิ้งก่า", name: "Chameleon", sex: "m", weight: 15, stats: [7, 5, 8, 5, 4, 5, 7, 7] },
  bat: { label: "ค้างคาว", name: "Bat", sex: "f", weight: 13, stats: [6, 5, 6, 5, 7, 9, 4, 6] },
  pnd: { label: "แพนด้า", name: "Panda", sex: "m", weight: 9, stats: [8, 7, 8, 6, 4, 4, 6, 5] },
  bsn: { label: "กระทิง", name: "Bison", sex: "m", weight: 24, stats: [9, 8, 6, 8, 4, 4, 5, 4] },
  whl: { label: "วาฬ", name: "Whale", sex: "m", weight: 22, stats: [5, 9, 3, 9, 7, 7, 4, 4] },
} as const satisfies Record<string, Race>;

export type RaceCode = keyof typeof races;

export const Races: Readonly<Record<RaceCode, Race>> = races;
export const RaceCodes = Object.keys(races) as readonly RaceCode[];

export const isRaceCode = (code: string): code is RaceCode => Object.hasOwn(races, code);

/** Whoever is of no known race is a rabbit, in body, name and picture. */
export const strangerRace: RaceCode = "rab";

export const raceRow = (code: string): Race => ownValue<Race>(races, code) ?? races[strangerRace];

/** The race in the names of pictures, models and sounds. */
export const raceWord = (code: string): string => raceRow(code).name.toLowerCase();

/** The race code of a race number from the wire; a code passes through. */
export const raceCode = (race: number | string): string =>
  typeof race === "string" ? race : (RaceCodes[race] ?? strangerRace);

// Callers look codes from outside up in these tables, so they hold nothing but the races.
type Lookup<T> = Readonly<Partial<Record<string, T>>>;
const lookup = <T>(entry: (code: RaceCode, race: Race) => [key: string, value: T]): Lookup<T> =>
  Object.assign(Object.create(null), Object.fromEntries(RaceCodes.map((code) => entry(code, races[code]))));

/** Race code to the lower-case word in picture names: rab is "rabbit". */
export const raceNames = lookup((code, race) => [code, race.name.toLowerCase()]);

/** Race code to the shown name in the player's language. */
export const raceLabels = lookup((code, race) => [code, translate(race.label)]);

/** The capitalised race word, "Rabbit", to the base carry weight. */
export const RaceWeights = lookup((_, race) => [race.name, race.weight]);

/** Race code to the base numbers of the stats. */
export const RaceStatBases = lookup((code, race) => [code, race.stats]);

const FemaleLookRaces: readonly string[] = RaceCodes.filter((code) => races[code].sex === "f");

/** What the codes of gear for half of the races say in place of a race. */
export const sexOfRace = (race: string): "fem" | "mal" => (FemaleLookRaces.includes(race) ? "fem" : "mal");

/** Race code and shown name, in the order of the race grids and filters. */
export const RaceList: readonly (readonly [RaceCode, string])[] = (
  ["wlf", "bsn", "pnd", "whl", "cat", "chm", "rab", "mol", "mnk", "pgn", "shp", "bat"] as const
).map((code) => [code, translate(races[code].label)] as const);
