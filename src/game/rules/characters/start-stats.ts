// The stats of a new character: the server's rules for them, what may be spread, and the builds that are suggested.
import { clamp, sum } from "../../../core/numbers";
import { numberOr, numbersOr, ownValue, recordOr } from "../../../core/read";
import { englishOn, translate } from "../../../core/text";
import { StatKeys } from "./characters";
import { type RaceCode, raceRow, type StatNumbers } from "./races";

export interface CreationRule {
  /** "move": points are moved between stats; "add": points come on top of the start. */
  mode: "move" | "add";
  points: number;
  min: number;
  max: number;
  start: number[];
}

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

// Suggested builds ------------------------------------------------------------------------------------------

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
