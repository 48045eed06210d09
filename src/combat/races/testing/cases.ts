// For tests: runs a race's table of cases. Each case is worked out by hand from the rules of its skill. It is played facing
// three ways, and then cut after each of its moments.
import { describe, expect, it } from "vitest";
import { RaceAttacks, RaceChannels, RaceSkills } from "../registry";
import { type CastPlan, type Line, Recorder, type Setup } from "./recorder";

export interface SkillCase extends Setup, CastPlan {
  readonly skill: string;
  /** What sets it apart from the skill's other cases. */
  readonly note?: string;
  /**
   * A line for each thing done: times, the verb, its arguments. Times are "0.5", "0.5,0.8" or "0.9+0.2x7" (seven, 0.2
   * apart); "~" stands for any one time, as of a missile's arrival. An argument "*" matches any one, "..." all the rest.
   * All harm must be listed, and of the other verbs each line of those that the log names.
   */
  readonly log: string;
  /** What happens to the hero or the field meanwhile, by time. */
  readonly meanwhile?: Readonly<Record<number, (recorder: Recorder) => unknown>>;
  /** From this time on it needs its motion no more. True: only some of it goes on without, such as missiles under way. */
  readonly outlasts?: number | true;
  /** How long to watch; 25 s when absent. */
  readonly seconds?: number;
  /** For a skill that goes by the compass: the only facing to try. */
  readonly yaw?: number;
  /** Looks at anything that the log does not tell. */
  readonly after?: (recorder: Recorder) => void;
}

// biome-ignore format: a list
const harm = new Set([
  "hit", "effect", "raw", "defHit", "kill", "push", "thorns", "allyBlow", "summonBlow", "copyHit", "status", "afflict", "dot",
  "markFoes", "selfHit", "selfBlow", "selfRaw", "recoil", "addDamage",
]);

/** What a hidden page makes of a second: ten steps. */
const slowFrame = 0.1;

/** The moments of "0.5,0.9+0.2x3"; null for any. */
const momentsOf = (text: string): (number | null)[] =>
  text.split(",").flatMap((part): (number | null)[] => {
    if (part === "~") return [null];
    const [first = 0, step = 0, count = 1] = part.split(/[+x]/).map(Number);
    return Array.from({ length: count }, (_, i) => Number((first + step * i).toFixed(3)));
  });

function fits(wanted: readonly string[], text: string): boolean {
  const words = text.split(" ");
  const rest = wanted.at(-1) === "...";
  const fixed = rest ? wanted.slice(0, -1) : wanted;
  return (
    (rest || words.length === fixed.length) && fixed.every((word, at) => word === "*" || word === words[at])
  );
}

/** What a log asks for in vain, and what was done beside it. */
function compareLog(log: string, lines: readonly Line[], anyTime = false) {
  const rows = log.split("\n").flatMap((row) => {
    const [times, ...words] = row.trim().split(/\s+/);
    return times ? momentsOf(times).map((time) => ({ time: anyTime ? null : time, words })) : [];
  });
  const named = new Set(rows.map(({ words }) => words[0]));
  const left = lines.filter(({ verb }) => harm.has(verb) || named.has(verb));
  const missing: string[] = [];
  // Exact times choose first.
  for (const { time, words } of rows.sort((a, b) => Number(a.time === null) - Number(b.time === null))) {
    const found = left.findIndex((line) => (time === null || line.time === time) && fits(words, line.text));
    if (found < 0) missing.push(`${time ?? "~"} ${words.join(" ")}`);
    else left.splice(found, 1);
  }
  return { missing, extra: left.map(({ time, text }) => `${time} ${text}`) };
}

export function expectLog(recorder: Recorder, log: string): void {
  expect(compareLog(log, recorder.lines)).toEqual({ missing: [], extra: [] });
}

type Step = readonly [time: number, act: (recorder: Recorder) => unknown];

function play(race: string, row: SkillCase, yaw: number, ...more: Step[]): Recorder {
  const recorder = new Recorder(race, { ...row, yaw });
  const given = Object.entries(row.meanwhile ?? {}).map(([time, act]): Step => [Number(time), act]);
  const steps = [...given, ...more].sort(([a], [b]) => a - b);
  // What happens before time 0 prepares the cast.
  for (const [time, act] of steps) if (time < 0) act(recorder);
  recorder.cast(row.skill, row);
  for (const [time, act] of steps) if (time >= 0) act(recorder.pass(time - recorder.time));
  return recorder.pass((row.seconds ?? 25) - recorder.time);
}

const harmAfter = ({ lines }: Recorder, moment: number): Line[] =>
  lines.filter(({ verb, time }) => harm.has(verb) && time > moment);

function cutEverywhere(race: string, row: SkillCase): void {
  const yaw = row.yaw ?? 0;
  const whole = play(race, row, yaw);
  for (const time of new Set([0, ...whole.lines.map((line) => line.time)])) {
    const moment = time + 0.001;
    const cut = play(race, row, yaw, [moment, (recorder) => recorder.cut()]);
    const said = `cut at ${time}`;
    if (row.outlasts !== true) {
      const free = row.outlasts !== undefined && time >= row.outlasts;
      expect(harmAfter(cut, moment), said).toEqual(free ? harmAfter(whole, moment) : []);
    }
    expect([...cut.open], said).toEqual([]);
    const ended = play(race, row, yaw, [moment, (recorder) => recorder.finish()]);
    expect(harmAfter(ended, moment), `finished at ${time}`).toEqual([]);
  }
}

export function raceCases(race: string, cases: readonly SkillCase[]): void {
  it("has a case for every skill and step", () => {
    const names = [RaceSkills, RaceAttacks, RaceChannels].flatMap((table) => [
      ...(table.get(race)?.keys() ?? []),
    ]);
    expect(names.filter((name) => !cases.some(({ skill }) => skill === name))).toEqual([]);
  });
  for (const row of cases)
    describe(row.note ? `${row.skill} ${row.note}` : row.skill, () => {
      it("does what its rules say, whichever way the hero faces", () => {
        for (const yaw of row.yaw === undefined ? [0, 90, 200] : [row.yaw]) {
          const recorder = play(race, row, yaw);
          expect(compareLog(row.log, recorder.lines), `facing ${yaw}`).toEqual({ missing: [], extra: [] });
          row.after?.(recorder);
        }
      });
      it("does no less on a slow page", () => {
        const { lines } = play(race, { ...row, frame: slowFrame }, row.yaw ?? 0);
        expect(compareLog(row.log, lines, true)).toEqual({ missing: [], extra: [] });
      });
      it("leaves nothing behind when it is cut", () => cutEverywhere(race, row));
    });
}
