// Which step of the normal attack may follow which, when it must be asked for, and when it starts.
import { type Random, random } from "../../core/random";
import { ownValue } from "../../core/read";
import { passives as bison } from "../races/bison/passives";
import { sharedPassives } from "../races/passives";
import { passives as wolf } from "../races/wolf/passives";

/** What the tables of the normal attack ask of the player. */
export interface ComboContext {
  has(skill: number): boolean;
  /**
   * The level of a passive by its name; `heavySwing` adds five points of chance for each level.
   */
  pas(name: string): number;
  /**
   * Takes and returns per cent, as the result is compared with a whole roll from 0 to 99.
   */
  lckAdjust(chance: number): number;
  say(text: string): void;
  /**
   * When absent, `heavySwing` falls back on the shared `random`; tests pass their own to fix the
   * roll.
   */
  readonly random?: Random;
}

/** `at` counts from the start of the chain. The chain goes on from the command, else from the clip. */
type ComboStep = readonly [clip: string, at: number, command?: string];

/**
 * A function is asked only once a press has been accepted, so a press outside the window costs no
 * roll.
 */
type NextClip = string | ((context: ComboContext) => string);

/** The press must come strictly between `after` and `before`. Skill 0 needs none. */
type ComboRow = readonly [
  from: string,
  skill: number,
  after: number,
  before: number,
  next: NextClip,
  at: number,
  command?: string,
];

/**
 * The order counts: the first skill brings the chance that grows with "improvedSwing", the second
 * a flat 15.
 */
const [heavy, heavier] = bison.heavySwing;

/**
 * Chooses the bison's third blow. The command that follows is the clip's own name, so the table
 * needs a row for "nAttack3" and one for "nAttack4".
 */
function heavySwing({ has, pas, lckAdjust, random: source = random }: ComboContext): string {
  const chance = (has(heavy) ? 25 + 5 * pas("improvedSwing") : 0) + (has(heavier) ? 15 : 0);
  // Without `chance > 0` a roll of 0 would pass `0 <= 0` and give the heavy swing to a player who
  // has neither skill. The comparison includes the chance itself: at 30, a roll of 30 still
  // succeeds.
  return chance > 0 && Math.floor(source() * 100) <= lckAdjust(chance) ? "nAttack4" : "nAttack3";
}

/**
 * With the strict comparisons in `chainOf`, an infinite bound leaves that side open: a press at 0
 * s is accepted where a row has `early`.
 */
const early = Number.NEGATIVE_INFINITY;
const late = Number.POSITIVE_INFINITY;

/** The passives that allow each blow. */
const [second, third, fourth, fifth] = sharedPassives.combo;

// biome-ignore format: one step a line
const rows: Readonly<Record<string, readonly ComboRow[]>> = {
  wlf: [
    ["nAttack1", second,            0.3,   0.8,  "nAttack2", 0.8],
    ["nAttack2", third,             1,     1.44, "nAttack3", 1.44],
    ["nAttack3", fourth,            1.6,   late, "nAttack4", 1.97],
    ["nAttack4", wolf.endlessChain, 2,     late, "nAttack1", 3.1, "nAttack5"],
  ],
  bsn: [
    ["nAttack1", second,          0.3,   0.7,  "nAttack2", 0.7],
    ["nAttack2", third,           1,     late, heavySwing, 1.4],
    ["nAttack3", bison.fifthBlow, 2,     late, "nAttack5", 2.2],
    ["nAttack4", bison.fifthBlow, 2,     late, "nAttack5", 2.7],
  ],
  pnd: [
    ["nAttack1", second, 0.3,   0.8,  "nAttack2", 0.6],
    ["nAttack2", third,  1,     1.44, "nAttack3", 1.5],
    ["nAttack3", fourth, 1.7,   late, "nAttack4", 2.4],
    ["nAttack4", fifth,  2.6,   late, "nAttack5", 3],
  ],
  whl: [
    ["nAttack1", second, 0.3,   0.8,  "nAttack2", 0.8],
    ["nAttack2", third,  1,     late, "nAttack3", 1.8],
  ],
  cat: [
    ["nAttack1", second, 0.3,   0.6,  "nAttack2", 0.6],
    ["nAttack2", third,  0.9,   1.2,  "nAttack3", 1.2],
    ["nAttack3", fourth, 1.7,   late, "nAttack4", 1.7],
  ],
  mol: [
    ["nAttack1", second, early, 0.5,  "nAttack2", 0.7],
    ["nAttack2", third,  early, 0.8,  "nAttack2", 1.2, "nAttack3"],
    ["nAttack3", fourth, early, 1.1,  "nAttack2", 1.7, "nAttack4"],
    ["nAttack4", fifth,  early, 1.4,  "nAttack2", 2.2, "nAttack5"],
  ],
  mnk: [
    ["nAttack1",             second, early, 0.5, "nAttack2",             0.5],
    ["mikeBlink1",           second, early, 0.5, "mikeBlink2",           0.5],
    ["gadinaArmor_nAttack1", 0,      0.3,   0.8, "gadinaArmor_nAttack2", 0.9],
    ["gadinaArmor_nAttack2", 0,      1.1,   1.7, "gadinaArmor_nAttack3", 1.7],
  ],
  pgn: [
    ["nAttack1", second, 0.3,   0.5,  "nAttack2", 0.5],
    ["nAttack2", third,  0.8,   late, "nAttack3", 1],
  ],
  shp: [
    ["nAttack1", second, 0.3,   0.7,  "nAttack2", 0.7],
    ["nAttack2", third,  1,     late, "nAttack3", 1.5],
  ],
  bat: [
    ["nAttack1", second, 0.3,   0.6,  "nAttack2", 0.6],
    ["nAttack2", third,  0.9,   late, "nAttack3", 1.2],
  ],
  chm: [],
  rab: [],
};

/**
 * Null means that this press leads to no step: the command has no row, the skill is missing, or
 * `t` is outside the window. `t` counts from the same start as the row's times.
 */
export type ComboChain = (context: ComboContext, command: string, t: number) => ComboStep | null;

const chainOf =
  (steps: readonly ComboRow[]): ComboChain =>
  (context, command, t) => {
    // Rows are found by command, not by the clip that plays. For mol, "nAttack2" at 0.5 s gives
    // the clip "nAttack2" with the command "nAttack3", and that command finds the next row. Only
    // the first row of a command counts, so a second one would never be reached.
    const row = steps.find(([from]) => from === command);
    if (!row) return null;
    const [, skill, after, before, next, at, nextCommand] = row;
    // Both bounds are excluded: with 0.3 and 0.8, a press at exactly 0.8 is refused. The start
    // isn't compared with the press, so it can already be past: the first pnd row accepts 0.7 but
    // starts its step at 0.6.
    if ((skill > 0 && !context.has(skill)) || t <= after || t >= before) return null;
    const clip = typeof next === "string" ? next : next(context);
    return nextCommand ? [clip, at, nextCommand] : [clip, at];
  };

/**
 * A race with an empty list gets a chain that always answers null; a race missing from the table
 * has no chain at all, so callers must allow for undefined.
 */
export const comboChains: Readonly<Record<string, ComboChain>> = Object.fromEntries(
  Object.entries(rows).map(([race, steps]) => [race, chainOf(steps)]),
);

const never = (): boolean => false;

/** Whether a queued step turns to the target. A race without an entry always does. */
const comboReaims: Readonly<Record<string, (context: ComboContext) => boolean>> = {
  // The same skill lets the wolf's fourth blow lead back to the command "nAttack1".
  wlf: ({ has }) => has(wolf.endlessChain),
  bsn: never,
  whl: never,
  mnk: never,
};

/**
 * `??` replaces only a missing answer, so the false of an entry stands.
 */
export const reaims = (race: string, context: ComboContext): boolean =>
  ownValue(comboReaims, race)?.(context) ?? true;
