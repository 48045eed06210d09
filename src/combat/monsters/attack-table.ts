// What each class of monsters deals with each of its moves, as the asset server's table has it.
import { loadTableIfThere } from "../../core/assets/load-table";
import { type Random, random } from "../../core/random";
import { listOr, mapOf, numberOr, numbersOr, type Outside, recordOr, textOr } from "../../core/read";
import type { Formula } from "../rules/formula-evaluator";
import { luckAdjustedChance } from "../rules/formulas";

export interface AttackRow {
  /** A negative number makes the row a pure push. */
  readonly dmg?: Formula;
  readonly ko?: Formula;
  readonly status?: string;
  readonly lv?: Formula;
  readonly time?: Formula;
  readonly value?: Formula;
  readonly heal?: Formula;
  /** Metres forward, up, to the side, away from the monster, away from where the strike came from. */
  readonly force?: readonly number[];
  readonly forceWorld?: readonly number[];
  readonly forceSide?: number;
  readonly forceLine?: number;
  readonly forceAlt?: boolean;
  readonly sink?: "raw" | "effect";
}

/** How often a move's statuses land, in per cent. */
export interface StatusChance {
  readonly c: number;
  readonly lck: boolean;
}

export interface AttackMove {
  /** Its name, which is its clip's too. */
  readonly anim: string;
  readonly rows: readonly AttackRow[];
  /** The rows with damage, and those with a status. */
  readonly hits: readonly AttackRow[];
  readonly statuses: readonly AttackRow[];
  readonly chance: StatusChance | null;
}

export interface AttackTable {
  readonly classes: ReadonlyMap<string, ReadonlyMap<string, AttackMove>>;
  /** Classes that don't attack on sight unless they have moves. */
  readonly passive: ReadonlySet<string>;
  readonly cooldowns: ReadonlyMap<string, ReadonlyMap<string, number>>;
  /** All classes, by their names in small letters. */
  readonly lower: ReadonlyMap<string, string>;
}

/** The evaluator stands up to any shape. */
export const formulaIn = (value: Outside): Formula | undefined => (value ?? undefined) as Formula | undefined;

function readRow(value: Outside): AttackRow {
  const row = recordOr(value);
  const vector = (key: string) => (Array.isArray(row[key]) ? numbersOr(row[key]) : undefined);
  const sink = row["sink"];
  return {
    dmg: formulaIn(row["dmg"]),
    ko: formulaIn(row["ko"]),
    status: textOr(row["status"]) || undefined,
    lv: formulaIn(row["lv"]),
    time: formulaIn(row["time"]),
    value: formulaIn(row["value"]),
    heal: formulaIn(row["heal"]),
    force: vector("force"),
    forceWorld: vector("forceWorld"),
    forceSide: numberOr(row["forceSide"]),
    forceLine: numberOr(row["forceLine"]),
    forceAlt: Boolean(row["forceAlt"]),
    sink: sink === "raw" || sink === "effect" ? sink : undefined,
  };
}

const readChance = (value: Outside): StatusChance => ({
  c: numberOr(recordOr(value)["c"], 100),
  lck: Boolean(recordOr(value)["lck"]),
});

export function readAttackTable(file: Outside): AttackTable {
  const table = recordOr(file);
  const chances = mapOf(table["_chance"], (moves) => mapOf(moves, readChance));
  const classes = mapOf(table, (moves, cls) =>
    mapOf(moves, (list, anim): AttackMove => {
      const rows = listOr(list).map(readRow);
      return {
        anim,
        rows,
        hits: rows.filter(({ dmg }) => dmg !== undefined),
        statuses: rows.filter(({ status }) => status !== undefined),
        chance: chances.get(cls)?.get(anim) ?? null,
      };
    }),
  );
  for (const key of classes.keys()) if (key.startsWith("_")) classes.delete(key);
  const passive = new Set(listOr(table["_passive"]).map((name) => textOr(name)));
  return {
    classes,
    passive,
    cooldowns: mapOf(table["_cooldown"], (moves) => mapOf(moves, (seconds) => numberOr(seconds))),
    lower: new Map([...passive, ...classes.keys()].map((name) => [name.toLowerCase(), name])),
  };
}

export const loadAttackTable = (assets?: string): Promise<AttackTable> =>
  loadTableIfThere("data/monsterAttacks.json", readAttackTable, assets);

/** Finds a name among classes, shortening it by its "_x" and then by its digits until one fits. */
export function classAmong(lower: ReadonlyMap<string, string>, name: string): string | null {
  for (let tried = name.toLowerCase(); ; ) {
    const found = lower.get(tried);
    if (found !== undefined) return found;
    const shorter = tried.replace(tried.includes("_") ? /_[^_]*$/ : /\d+$/, "");
    if (shorter === tried) return null;
    tried = shorter;
  }
}

export const attackClassOf = (table: AttackTable, name: string): string | null =>
  classAmong(table.lower, name);

/** The statuses that come with one attack: none when the roll fails, and one of several. */
export function rollStatuses(
  statuses: readonly AttackRow[],
  chance: StatusChance | null,
  luck: number,
  source: Random = random,
): readonly AttackRow[] {
  if (chance && source() * 100 >= (chance.lck ? luckAdjustedChance(chance.c, luck) : chance.c)) return [];
  return statuses.length > 1 ? [statuses[Math.floor(source() * statuses.length)]] : statuses;
}
