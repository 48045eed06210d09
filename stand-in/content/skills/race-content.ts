// What a race's own file may say about its skills. What it leaves out is made by rule, from the skill's name.
import type { Effects } from "../fx/parts";
import type { Vec3 } from "../kit/mesh";

type ClipRow = readonly [at: number, clip: string, fade: number, loop: 1 | 2, pace: number];
export type MoveRow = readonly [at: number, speed: number, direction: "f" | "b" | "l" | "r"];

export interface Timeline {
  readonly dur: number;
  readonly clips: readonly ClipRow[];
  readonly move?: readonly MoveRow[];
  readonly hits?: readonly number[];
  /** When a helpful skill works. */
  readonly apply?: number;
  readonly cd?: number;
  readonly open?: boolean;
  readonly lv?: Readonly<Record<number, Timeline>>;
}

/** One entry of a skill's effect list. */
export interface Step {
  readonly t: number;
  readonly fx?: string;
  readonly at?: "self" | "target" | "hit" | "bone";
  /** To the caster's right, up and ahead. */
  readonly off?: Vec3;
  /** One effect for each of these turns, in degrees. */
  readonly yaw?: readonly number[];
  /** Only at these levels; only with this passive; only without this one. */
  readonly lvs?: readonly number[];
  readonly skill?: number;
  readonly noskill?: number;
  readonly [rarer: string]: unknown;
}

type Texts = readonly [thai: string, english: string];

export interface RaceContent {
  /** What each skill does, by its animation. */
  readonly texts: Readonly<Record<string, Texts>>;
  /** All passives of the race's own: "131-134" are the levels of one. Rules count some of them by their name. */
  readonly passives: readonly (readonly [ids: string, name: string, ...Texts])[];
  readonly motions: Readonly<Record<string, Timeline>>;
  readonly effects: Effects;
  readonly lists: Readonly<Record<string, readonly Step[]>>;
}

export const levels = [1, 2, 3, 4, 5] as const;

const tidy = (seconds: number): number => Math.round(seconds * 100) / 100;

export const beats = (first: number, step: number, count: number): number[] =>
  Array.from({ length: count }, (_, i) => tidy(first + step * i));

// Motions -------------------------------------------------------------------------------------------------

/** Seconds from the start of each clip that all races have to the moment at which it strikes. */
const strikesAfter = {
  swing: 0.36,
  swingBack: 0.36,
  thrust: 0.36,
  throw: 0.36,
  crouch: 0.36,
  raise: 0.46,
  spin: 0.44,
  leap: 0.58,
} as const;

export type Blow = readonly [at: number, clip: keyof typeof strikesAfter];

/** A motion whose clips strike at the given moments, as slowly as a third under their pace or as fast as it takes. */
export function motion(blows: readonly Blow[], more: Partial<Timeline> = {}): Timeline {
  let free = 0;
  const clips = blows.map(([at, clip]): ClipRow => {
    const start = Math.max(free, at - 1.5 * strikesAfter[clip]);
    free = at + 0.03;
    return [tidy(start), clip, 0.06, 1, tidy(strikesAfter[clip] / (at - start))];
  });
  const waiting: ClipRow[] = clips[0]?.[0] === 0 ? [] : [[0, "battle", 0.1, 2, 1]];
  return { dur: tidy(free + 0.32), clips: [...waiting, ...clips], ...more };
}

/** The clips take turns. */
export const flurry = (times: readonly number[], ...clips: Blow[1][]): Blow[] =>
  times.map((at, i) => [at, clips[i % clips.length] ?? "swing"]);

/** A helpful skill's motion, which works when its last clip strikes. */
export const helping = (...blows: Blow[]): Timeline => motion(blows, { apply: blows.at(-1)?.[0] });

export const byLevel = (make: (level: number) => Timeline): Timeline => ({
  ...make(1),
  lv: Object.fromEntries(levels.slice(1).map((level) => [level, make(level)])),
});

export const dash = (speed: number, from = 0.2, to = 0.5, direction: MoveRow[2] = "f"): MoveRow[] => [
  [from, speed, direction],
  [to, 0, direction],
];

// Effect lists --------------------------------------------------------------------------------------------

/** Steps that play an effect at the caster, once for each time. */
export const play = (fx: string, times: number | readonly number[], more: Partial<Step> = {}): Step[] =>
  [times].flat().map((t) => ({ t: tidy(t), fx, at: "self", ...more }));

/** The same at the target, and where a hit is shown. */
export const playAtTarget = (
  fx: string,
  times: number | readonly number[],
  more: Partial<Step> = {},
): Step[] => play(fx, times, { at: "target", ...more });
export const playAtHit = (
  fx: string,
  times: number | readonly number[] = 0,
  more: Partial<Step> = {},
): Step[] => play(fx, times, { at: "hit", ...more });

/** One effect without a passive, and another with it. */
export const playEither = (
  passive: number,
  plain: string,
  better: string,
  times: number | readonly number[],
  more: Partial<Step> = {},
): Step[] => [
  ...play(plain, times, { noskill: passive, ...more }),
  ...play(better, times, { skill: passive, ...more }),
];

export const eachLevel = (steps: (level: number) => readonly Step[]): Step[] =>
  levels.flatMap((level) => steps(level).map((step) => ({ ...step, lvs: [level] })));

/** An effect for each level, named by it: "name1" to "name5". */
export const perLevel = (name: string, make: (level: number) => Effects[string]): Effects =>
  Object.fromEntries(levels.map((level) => [`${name}${level}`, make(level)]));
