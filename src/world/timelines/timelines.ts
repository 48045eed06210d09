// Skill timelines: which clips a body plays, how it moves and when its hits land, from effects/anims.json.

import type { AnimationClip } from "three";
import { loadTableIfThere } from "../../core/assets/load-table";
import { type Outside, ownValue, recordOr } from "../../core/read";
import { correctTimelines } from "./timeline-fixes";

/** Played once, or for ever when `loop` is 2. */
export type ClipRow = [at: number, clip: string, fade?: number, loop?: number, timeScale?: number];
/** The speed is in m/s, or a text such as "run+1"; the directions are f, b, r, l and t. */
export type MoveRow = [
  at: number,
  speed: number | string,
  direction?: string,
  ease?: number,
  perMod?: string,
];

/** Other keys of the file are carried along, and callers may add their own. */
export interface SkillTimeline {
  dur?: number;
  clips?: ClipRow[];
  move?: MoveRow[];
  hits?: number[];
  /** Goes on at this offset with another entry. */
  next?: [offset: number, name: string];
  /** Variants for a skill level, under a double art, and with a learned skill. */
  lv?: Record<string, SkillTimeline>;
  da?: SkillTimeline;
  sk?: Record<string, SkillTimeline>;
  /** Movement input cancels it. */
  open?: boolean;
  cd?: number;
  apply?: number;
  [other: string]: unknown;
}

/** A cast bar before a skill. */
export interface CastRecord {
  release?: string;
  lead?: number;
  time?: number[];
  tl?: SkillTimeline;
  own?: boolean;
  method?: string;
  /** The skill's cooldown in seconds by level, where no cooldown row states one. */
  cd?: number[];
  [other: string]: unknown;
}

/** Seconds by level; with `agi` the character's agility shortens them. */
interface CooldownRow {
  readonly s?: readonly number[];
  readonly agi?: boolean;
}

export interface RaceTimelines {
  readonly skills: Map<string, SkillTimeline>;
  readonly casts: Map<string, CastRecord>;
  /** After a use of a skill, and at the start of a mission. */
  readonly cooldowns: ReadonlyMap<string, CooldownRow>;
  readonly startCooldowns: ReadonlyMap<string, CooldownRow>;
}

/** Race code to its timelines. */
export type TimelineTable = ReadonlyMap<string, RaceTimelines>;

export interface ResolveOptions {
  readonly lv?: number;
  readonly doubleArt?: boolean;
  readonly learned?: ReadonlySet<number> | null;
}

const longestChain = 3;

/** The corrected table, fetched once a page; an empty one when there is none. */
export function loadAnims(assetBase: string): Promise<TimelineTable> {
  return loadTableIfThere("effects/anims.json", readTimelines, assetBase);
}

/** The file may say null for what a timeline hasn't. */
function withoutNulls(value: Outside): Outside {
  if (recordOr(value) !== value) return value;
  const stated = Object.entries(recordOr(value)).filter(([, part]) => part !== null);
  return Object.fromEntries(stated.map(([key, part]) => [key, withoutNulls(part)]));
}

/** The table as the client uses it, from the file's content. */
export function readTimelines(file: Outside): TimelineTable {
  const rows = <T>(part: Outside) => new Map(Object.entries(recordOr(part)) as [string, T][]);
  const table = new Map<string, RaceTimelines>();
  for (const [race, entries] of Object.entries(recordOr(file))) {
    const { _cast, _cd, _cdStart, ...skills } = recordOr(withoutNulls(entries));
    table.set(race, {
      skills: rows<SkillTimeline>(skills),
      casts: rows<CastRecord>(_cast),
      cooldowns: rows<CooldownRow>(_cd),
      startCooldowns: rows<CooldownRow>(_cdStart),
    });
  }
  correctTimelines(table);
  return table;
}

/** The timeline of a skill for a level, a double art or a learned skill, joined with what follows it. */
export function resolveSkillTimeline(
  table: TimelineTable,
  race: string,
  name: string,
  options: ResolveOptions = {},
  depth = 0,
): SkillTimeline | null {
  const entry = table.get(race)?.skills.get(name);
  if (!entry) return null;
  const own = variantOf(entry, options);
  const follower =
    own.next && depth < longestChain
      ? resolveSkillTimeline(table, race, own.next[1], options, depth + 1)
      : null;
  return own.next && follower ? joined(own, own.next[0], follower) : own;
}

function variantOf(entry: SkillTimeline, { lv = 1, doubleArt = false, learned }: ResolveOptions) {
  const skill = learned && entry.sk && Object.keys(entry.sk).find((key) => learned.has(Number(key)));
  const base = (skill && entry.sk?.[skill]) || entry;
  return (base.lv && ownValue(base.lv, lv)) ?? (doubleArt ? base.da : undefined) ?? base;
}

function joined(first: SkillTimeline, offset: number, second: SkillTimeline): SkillTimeline {
  const rows = <T extends [number, ...unknown[]]>(before?: T[], after?: T[]): T[] | undefined =>
    before || after
      ? [
          ...(before ?? []).filter(([at]) => at <= offset),
          ...(after ?? []).map(([at, ...rest]) => [at + offset, ...rest] as T),
        ]
      : undefined;
  const hits = rows(
    first.hits?.map((at): [number] => [at]),
    second.hits?.map((at): [number] => [at]),
  );
  const clips = rows(first.clips, second.clips);
  const move = rows(first.move, second.move);
  return {
    ...first,
    dur: offset + (second.dur ?? 0),
    ...(clips && { clips }),
    ...(move && { move }),
    ...(hits && { hits: hits.map(([at]) => at) }),
  };
}

/** A skill's cast record with the seconds of the cast at a level; null for a skill without a cast bar. */
export function castTiming(
  table: TimelineTable,
  race: string,
  name: string,
  lv = 1,
): (CastRecord & { secs: number }) | null {
  const cast = table.get(race)?.casts.get(name);
  if (!cast) return null;
  const times = cast.time ?? [];
  return { ...cast, secs: times[Math.min(times.length, Math.max(1, lv)) - 1] ?? 0 };
}

/** A timeline of one clip for something that has none of its own; null when the model lacks the clip. */
export function singleClipTimeline(
  model: { readonly clips: ReadonlyMap<string, Pick<AnimationClip, "duration">> },
  clip: string,
  least = 0.5,
): SkillTimeline | null {
  const found = model.clips.get(clip);
  return found ? { dur: Math.max(least, found.duration), clips: [[0, clip, 0.2, 1, 1]] } : null;
}
