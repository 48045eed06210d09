// Characters and their eight stats: growth, points, creation rules, totals, and the records the server sends.
import { numberOr, numbersOr, ownValue, recordOr, textOr } from "../../core/read";
import { englishOn, translate } from "../../core/text";
import { type BagEntry, findBagItem, splitCodes } from "./items";
import { type RaceCode, RaceWeights, raceRow, type StatNumbers } from "./races";
import type { ItemTable } from "./static-data";

/** The order of stats everywhere: wire keys 105 to 112, meta letters, lists of eight. */
export const StatKeys = ["atk", "def", "agi", "vit", "mag", "cha", "tal", "lck"] as const;
export type StatKey = (typeof StatKeys)[number];
export type Stats = Record<StatKey, number>;

export const StatLabels: Readonly<Record<StatKey, string>> = {
  atk: translate("โจมตี"),
  def: translate("ป้องกัน"),
  agi: translate("ว่องไว"),
  vit: translate("พลังชีวิต"),
  mag: translate("เวทมนตร์"),
  cha: translate("เสน่ห์"),
  tal: translate("พรสวรรค์"),
  lck: translate("โชค"),
};

/** Makes a record of the eight stats. */
export const eachStat = (value: (key: StatKey, i: number) => number): Stats =>
  Object.fromEntries(StatKeys.map((key, i) => [key, value(key, i)])) as Stats;

/** A decoded reply of the server. */
export type Reply = ReadonlyMap<number, unknown>;

export interface CharacterSlot {
  /** 1 to 3. Never an index into the list of slots. */
  slot: number;
  cid: number;
  empty: boolean;
  name: string;
  race: string;
  skin: number;
  level: number;
  exp: number;
  equipment: string;
  pet: string;
  guild: number;
  fashion: string;
  fashionShow: boolean;
  stats: Stats;
  skills: number[];
  /** 30 command values. */
  hotbar: number[];
  /** The stat points the player has put into each stat. */
  bonus: number[];
  base: number[] | null;
}

export interface QuestReply {
  ok: boolean;
  list: number[];
  id: number;
  state: number;
  asked: number;
  total: number;
  board: number[];
  gil: number;
  exp: number;
  reward: string;
  owed: { code: string; qty: number }[];
  highest: number;
  /** Why the server refused, or null. */
  why: string | null;
}

export interface CreationRule {
  /** "move": points are moved between stats; "add": points come on top of the start. */
  mode: "move" | "add";
  points: number;
  min: number;
  max: number;
  start: number[];
}

// Records from the server -----------------------------------------------------------------------------------

const pairNumbers = (text: unknown, part: 0 | 1): number[] => {
  const pairs = textOr(text).split(",");
  return StatKeys.map((_, i) => numberOr(Number(pairs[i]?.split("%")[part] ?? 0)));
};

/** The bonus numbers of "base%bonus,..."; 0 for a pair that is missing or no number. */
export const statBonus = (text: unknown): number[] => pairNumbers(text, 1);

/** The base numbers of the same text, or null unless all eight are there. */
export function statBase(text: unknown): number[] | null {
  const base = pairNumbers(text, 0);
  return base.every((value) => value > 0) ? base : null;
}

/** Keys 105 to 112 of a reply. */
export const readStats = (reply: Reply): Stats => eachStat((_, i) => numberOr(reply.get(105 + i), 10));

export function readCharacterSlot(reply: Reply, account: number): CharacterSlot {
  const cid = numberOr(reply.get(71));
  const hotbar = numbersOr(reply.get(119));
  return {
    slot: cid - account * 10,
    cid,
    empty: reply.get(73) === "non",
    name: textOr(reply.get(72)),
    race: textOr(reply.get(73)),
    skin: numberOr(reply.get(74)),
    level: numberOr(reply.get(76)),
    exp: numberOr(reply.get(77)),
    equipment: textOr(reply.get(116)),
    pet: textOr(reply.get(160)),
    guild: numberOr(reply.get(162)),
    fashion: textOr(reply.get(166)),
    fashionShow: Boolean(reply.get(167) ?? true),
    stats: readStats(reply),
    skills: numbersOr(reply.get(118)).filter(Boolean),
    hotbar: hotbar.length > 0 ? hotbar : new Array<number>(30).fill(0),
    bonus: statBonus(reply.get(115)),
    base: statBase(reply.get(115)),
  };
}

export function parseQuestReply(reply: Reply): QuestReply {
  const list = numbersOr(reply.get(58));
  const asked = numberOr(reply.get(50));
  const gilOrWhy = reply.get(33);
  return {
    ok: reply.get(31) === 1,
    list,
    id: list[0] ?? asked,
    state: list[1] ?? (list.length > 0 ? 0 : numberOr(reply.get(51))),
    asked,
    total: list[2] ?? 0,
    board: list.slice(3),
    gil: numberOr(gilOrWhy),
    exp: numberOr(reply.get(32)),
    reward: textOr(reply.get(34)),
    owed: splitCodes(textOr(reply.get(150))).map((part) => {
      const [code = "", qty] = part.split("%");
      return { code, qty: Number(qty) || 1 };
    }),
    highest: numberOr(reply.get(152)),
    why: typeof gilOrWhy === "string" ? gilOrWhy : null,
  };
}

// Growth, load and speed ------------------------------------------------------------------------------------

/** What the levels above 1 have added to each stat. */
export const levelStatGrowth = (race: string, level: number): Stats =>
  eachStat((_, i) => Math.floor((Math.max(1, level) - 1) * ((raceRow(race).stats[i] ?? 0) + 3) * 0.083));

const sum = (numbers: readonly number[]): number => numbers.reduce((total, value) => total + value, 0);

/** Each level above 1 gives two points. */
export const freeStatPoints = (level: number, spent: readonly number[]): number =>
  2 * (Math.max(1, level) - 1) - sum(spent);

/** No stat takes more points than the level. */
export const canRaiseStat = (level: number, spent: readonly number[], i: number): boolean =>
  freeStatPoints(level, spent) > 0 && (spent[i] ?? 0) < Math.max(1, level);

const countOf = (skills: readonly number[], ids: readonly number[]): number =>
  ids.filter((id) => skills.includes(id)).length;

/** The carried load. raceName is the capitalised race word; weights are those of the worn gear. */
export function carryWeight(
  raceName: string,
  skills: readonly number[],
  weights: readonly number[],
  bagSize: number,
): number {
  const perEntry = 0.5 - (raceName === "Rabbit" ? 0.25 * countOf(skills, [322, 324]) : 0);
  const load = sum(weights.filter((weight) => weight > 0)) + perEntry * bagSize;
  const weight = (ownValue(RaceWeights, raceName) ?? 10) + Math.floor(load);
  const learnt = countOf(skills, [131, 132, 133, 134]);
  if (raceName === "Whale") return weight + 2 * learnt + (skills.includes(431) ? 10 : 0);
  return raceName === "Cat" ? weight - 3 * learnt : weight;
}

/** Light gear lightens the load for the run only. */
export function runSpeedAndWeight(
  raceName: string,
  agi: number,
  skills: readonly number[],
  weights: readonly number[],
  bagSize: number,
): { run: number; weight: number } {
  const weight = carryWeight(raceName, skills, weights, bagSize);
  const felt = Math.max(weight + sum(weights.filter((value) => value < 0)), 0);
  return { run: 0.01 * (400 + 2 * agi - 4 * felt), weight };
}

export const restSp = (stats: Partial<Stats>): number => Math.floor((stats.tal ?? 0) / 5) + 10;
export const maxKo = (stats: Partial<Stats>): number => Math.floor((stats.agi ?? 0) / 3) + 10;

// Creation rules --------------------------------------------------------------------------------------------

const attack = translate("โจมตี");
const tank = translate("แทงก์");
const tough = translate("อึด");
const skill = translate("สกิล");
const magic = translate("เวท");
const shoot = englishOn ? "Shooter" : "ยิง";

type Build = readonly [label: string, stats: StatNumbers];

/** Two stat spreads for each race, offered at creation: the label, then atk, def, agi, vit, mag, cha, tal, lck. */
export const SuggestedBuilds: Readonly<Record<RaceCode, readonly [Build, Build]>> = {
  wlf: [
    [attack, [11, 9, 9, 8, 5, 4, 6, 4]],
    [tank, [8, 11, 8, 10, 5, 4, 6, 4]],
  ],
  bsn: [
    [attack, [12, 9, 9, 9, 3, 3, 6, 5]],
    [tank, [10, 11, 7, 11, 3, 3, 6, 5]],
  ],
  pnd: [
    [attack, [11, 8, 9, 7, 3, 3, 9, 6]],
    [tank, [9, 10, 9, 9, 3, 3, 7, 6]],
  ],
  whl: [
    [tank, [6, 12, 3, 12, 6, 7, 5, 5]],
    [attack, [8, 10, 4, 10, 6, 6, 7, 5]],
  ],
  cat: [
    [attack, [11, 4, 10, 6, 3, 3, 7, 12]],
    [tough, [9, 7, 10, 8, 3, 3, 7, 9]],
  ],
  chm: [
    [attack, [10, 6, 11, 6, 3, 4, 8, 8]],
    [skill, [8, 6, 9, 6, 3, 4, 10, 10]],
  ],
  rab: [
    [shoot, [9, 3, 8, 8, 4, 7, 6, 11]],
    [skill, [7, 3, 8, 8, 4, 7, 8, 11]],
  ],
  mol: [
    [translate("ช่างกล"), [6, 8, 4, 7, 7, 4, 12, 8]],
    [tank, [6, 10, 4, 9, 6, 4, 9, 8]],
  ],
  mnk: [
    [attack, [9, 4, 5, 9, 9, 9, 8, 4]],
    [magic, [4, 4, 5, 9, 11, 9, 9, 6]],
  ],
  pgn: [
    [magic, [3, 4, 6, 4, 12, 8, 12, 7]],
    [tough, [3, 8, 6, 7, 10, 8, 10, 4]],
  ],
  shp: [
    [translate("ฮีล"), [3, 6, 3, 5, 11, 11, 9, 5]],
    [translate("แสง"), [3, 6, 3, 5, 10, 9, 12, 5]],
  ],
  bat: [
    [translate("คำสาป"), [7, 4, 5, 6, 10, 12, 5, 7]],
    [attack, [9, 4, 5, 6, 8, 10, 7, 7]],
  ],
};

let keptRules: Readonly<Record<string, unknown>> = {};

/** Keeps the server's creation rules and tells for which races they changed. Anything unreadable changes nothing. */
export function applyCreationRules(json: unknown): string[] {
  let rules = json;
  if (typeof json === "string") {
    try {
      rules = JSON.parse(json);
    } catch {
      return [];
    }
  }
  const given = recordOr(rules)["races"];
  if (typeof given !== "object" || given === null || Array.isArray(given)) return [];
  const races = recordOr(given);
  const old = keptRules;
  keptRules = races;
  const codes = new Set([...Object.keys(old), ...Object.keys(races)]);
  return [...codes].filter(
    (code) => JSON.stringify(ownValue(old, code)) !== JSON.stringify(ownValue(races, code)),
  );
}

const clamp = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value));

/** The server's rule for a new character's stats, or the usual one. */
export function raceCreationRule(race: string): CreationRule {
  const kept = recordOr(ownValue(keptRules, race));
  const start = numbersOr(kept["start"]);
  const min = numberOr(kept["min"], 3);
  const max = numberOr(kept["max"], 12);
  if (start.length === StatKeys.length)
    return {
      mode: kept["mode"] === "add" ? "add" : "move",
      points: numberOr(kept["points"]),
      min,
      max,
      start,
    };
  return {
    mode: "move",
    points: 4,
    min: 3,
    max: 12,
    start: raceRow(race).stats.map((base) => clamp(base + 1, 3, 12)),
  };
}

export const raceStartStats = (race: string): number[] => [...raceCreationRule(race).start];

/** How many points the stats stand above and below the race's start. */
export function statMoves(race: string, stats: readonly number[]): { up: number; down: number } {
  const moves = raceStartStats(race).map((start, i) => (stats[i] ?? start) - start);
  return { up: sum(moves.filter((move) => move > 0)), down: -sum(moves.filter((move) => move < 0)) };
}

export function validStatSpread(race: string, stats: readonly number[]): boolean {
  const { mode, points, min, max } = raceCreationRule(race);
  if (stats.length !== StatKeys.length || !stats.every((stat) => stat >= min && stat <= max)) return false;
  const { up, down } = statMoves(race, stats);
  return mode === "add" ? down === 0 && up === points : up === down && up <= points;
}

/** Whether stat i may go up (+1) or down (-1). The way back to the start is always free. */
export function canStepStat(race: string, stats: readonly number[], i: number, step: 1 | -1): boolean {
  const { mode, points, min, max, start } = raceCreationRule(race);
  const from = stats[i] ?? 0;
  const home = start[i] ?? 0;
  if (from + step < min || from + step > max) return false;
  if (step > 0 ? from < home : from > home) return true;
  const { up, down } = statMoves(race, stats);
  if (mode === "add") return step > 0 && up < points;
  return (step > 0 ? up : down) < points;
}

/** The spread for a race change: the new race's points go where the old stats had been raised. */
export function autoSpreadStats(fromRace: string, stats: readonly number[], toRace: string): number[] {
  const { mode, points, max, start } = raceCreationRule(toRace);
  const result = [...start];
  if (mode !== "add" || points <= 0) return result;
  let weights = raceStartStats(fromRace).map((old, i) => Math.max(0, numberOr(stats[i], old) - old));
  if (sum(weights) === 0) weights = weights.map(() => 1);
  const total = sum(weights);
  for (let left = points; left > 0; left--) {
    let best = -1;
    let most = Number.NEGATIVE_INFINITY;
    result.forEach((stat, i) => {
      const claim = (weights[i] ?? 0) * points - (stat - (start[i] ?? 0)) * total;
      if (stat < max && claim > most) {
        best = i;
        most = claim;
      }
    });
    if (best < 0) break;
    result[best] = (result[best] ?? 0) + 1;
  }
  return result;
}

// Totals ----------------------------------------------------------------------------------------------------

/** Gives the stats of the worn piece in a gear slot, or null. */
export type GearOf = (letter: string) => Stats | null;

/** What learnt passive skills add. */
export function setBonusStats(race: string, skills: Iterable<number | string>, gearOf: GearOf): Stats {
  const learnt = new Set(Array.from(skills, Number));
  const count = (...ids: number[]): number => ids.filter((id) => learnt.has(id)).length;
  const all = 2 * count(141, 142, 143, 144) + 10 * count(441);
  const bonus = eachStat(() => all);
  if (race === "wlf") {
    const ranks: [letter: string, ids: number[]][] = [
      ["w", [231, 232, 233, 234]],
      ["a", [241, 242, 243, 244]],
    ];
    for (const [letter, ids] of ranks) {
      const tier = ids.findLastIndex((id) => learnt.has(id)) + 1;
      const piece = tier > 0 ? gearOf(letter) : null;
      if (piece) for (const key of StatKeys) bonus[key] += Math.floor(0.1 * tier * piece[key]);
    }
  }
  if (race === "whl") bonus.vit += 15 * count(131, 132, 133, 134) + 40 * count(431);
  if (race === "cat") bonus.agi += 5 * count(131, 132, 133, 134);
  if (race === "pgn") {
    bonus.mag += 10 * count(121, 122, 123, 124);
    bonus.tal += 10 * count(261, 262, 263, 264);
  }
  return bonus;
}

/** The character's stats with everything worn and learnt. */
export function totalStats(
  stats: Partial<Stats> | null,
  equipment: string,
  items: ItemTable,
  skills: Iterable<number | string> | null = null,
  race: string | null = null,
  bag: readonly BagEntry[] | null = null,
  pet: string | null = null,
): Stats {
  const pieceStats = (code: string): Stats => {
    const item = ownValue(items, code)?.stats;
    const att = findBagItem(bag, code)?.meta?.att;
    return eachStat((key, i) => (item?.[key] ?? 0) + (att?.[i] ?? 0));
  };
  const worn = splitCodes(equipment);
  const total = eachStat((key) => stats?.[key] ?? 10);
  const add = (more: Stats): void => {
    for (const key of StatKeys) total[key] += more[key];
  };
  for (const code of pet ? [...worn, pet] : worn) add(pieceStats(code));
  if (skills && race) {
    const gearOf: GearOf = (letter) => {
      const code = worn.find((item) => item.startsWith(letter));
      return code ? pieceStats(code) : null;
    };
    add(setBonusStats(race, skills, gearOf));
  }
  return total;
}
