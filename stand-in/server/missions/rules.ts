// What ends a mission and what it pays, as the seed folder's missions.json says for each code.
import { listOr, numberOr, ownValue, recordOr, textOr } from "../../../src/core/read";

interface Drop {
  readonly code: string;
  readonly least: number;
  readonly most: number;
  /** In hundredths of a per cent. */
  readonly chance: number;
}

export interface MissionRules {
  /** Kills that win; 0 for none. */
  readonly goal: number;
  /** The monsters that count: names, or "prefix*". Empty for all. */
  readonly targets: readonly string[];
  /** Seconds; 0 for none. */
  readonly limit: number;
  /** Reaching the limit wins. */
  readonly survive: boolean;
  /** Whose death fails the run. */
  readonly protect: readonly string[];
  /** It trades with nobody; "" for none. */
  readonly boss: string;
  /** What an event of the mission's script causes: "win", "fail", "over" or "score". Only a match can be over undecided. */
  readonly on: ReadonlyMap<string, string>;
  /** The points of a knock-out in a match. */
  readonly fall: number;
  /** The master asks for monsters, so a stage without any has gone wrong. */
  readonly spawns: boolean;
  /** By monster name; "*" for all others. */
  readonly exp: ReadonlyMap<string, number>;
  readonly reward: { readonly gil: number; readonly exp: number; readonly rp: number };
  readonly drops: readonly Drop[];
}

export const certain = 10_000;

const names = (value: unknown): string[] => listOr(value).map(String);

const mapOf = <T>(value: unknown, read: (entry: unknown) => T): Map<string, T> =>
  new Map(Object.entries(recordOr(value)).map(([name, entry]) => [name, read(entry)]));

function readDrop(row: unknown): Drop {
  const [code, least, most, chance] = listOr(row);
  return {
    code: textOr(code),
    least: numberOr(least, 1),
    most: numberOr(most, numberOr(least, 1)),
    chance: numberOr(chance, certain),
  };
}

/** A code without a row runs until everybody has left. */
export function rulesOf(table: Readonly<Record<string, unknown>>, code: number): MissionRules {
  const { goal, targets, limit, survive, protect, boss, on, fall, spawns, exp, reward, drops } = recordOr(
    ownValue(table, code),
  );
  const pay = mapOf(reward, numberOr);
  return {
    goal: numberOr(goal),
    targets: names(targets),
    limit: numberOr(limit),
    survive: survive === true,
    protect: names(protect),
    boss: textOr(boss),
    on: mapOf(on, textOr),
    fall: numberOr(fall, 1),
    spawns: spawns === true,
    exp: mapOf(exp, numberOr),
    reward: { gil: pay.get("gil") ?? 0, exp: pay.get("exp") ?? 0, rp: pay.get("rp") ?? 0 },
    drops: listOr(drops).map(readDrop),
  };
}

/** Whether a monster's name is in a list of names and "prefix*". */
export const isNamed = (list: readonly string[], name: string): boolean =>
  list.some((entry) => (entry.endsWith("*") ? name.startsWith(entry.slice(0, -1)) : entry === name));
