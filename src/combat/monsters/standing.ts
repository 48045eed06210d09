// How a monster stands: all that decides what the next blow does to it. Each part has a cell, which takes it from a
// monster for a row of a snapshot, reads it there, and lays it on the same monster of another page or another day.
import { lowerStats, rebuildStats } from "../buffs/stat-downs";
import {
  aFlag,
  aListOf,
  aNumber,
  aRecordOf,
  aText,
  aTime,
  type Reader,
  type Readers,
} from "../relay/records";
import { statReaders } from "../relay/status-reader";
import { rounded } from "../relay/values";
import { type Hold, recomputeHolds } from "../rules/monster-holds";
import { layParts, scaleParts } from "./brains/parts";
import { layOwnStatuses } from "./brains/statuses";
import { setHp } from "./hit-points";
import { setHidden } from "./looks";
import { melt } from "./movers/melt";
import { swallow } from "./movers/swallow";
import { lasts, type MonsterEffects, type MonsterRecord } from "./record";
import { charm, mindControl, uncharm, unMindControl } from "./sides";
import type { MonsterWorld } from "./types";

type Down = Required<MonsterEffects>["downs"] extends Map<string, infer Value> ? Value : never;
type Shell = NonNullable<MonsterEffects["shell"]>;

/** What the holds and the downs are worked out from is told; the rest follows from it. */
type Derived =
  | "lockUntil"
  | "rootUntil"
  | "slowUntil"
  | "slow"
  | "zeroForceUntil"
  | "flatForceUntil"
  | "sleepUntil"
  | "reholdAt"
  | "base8";

/** The marks of the players, with their times as seconds that are left. */
export type Marks = Omit<MonsterEffects, Derived | "held" | "downs" | "shell"> & {
  shell?: Shell;
  held?: (Hold & { key: string })[];
  downs?: (Down & { key: string })[];
};

export interface OwnStatus {
  readonly name: string;
  readonly lv: number;
  readonly value: number;
  readonly left: number;
}

interface Turned {
  readonly by: number;
  readonly team: number;
  readonly lv: number;
  readonly left: number;
}

export interface Standing {
  hp: number;
  gauge: number;
  /** Seconds until it gets up. */
  down: number;
  /** Seconds in which it ignores attacks. */
  shield: number;
  fx: Marks;
  /** What it has given itself. */
  own: OwnStatus[];
  charm: Turned;
  mind: Turned;
  swallow: Pick<Turned, "by" | "left">;
  burrowed: boolean;
  parts: { hp: number; ko: number }[];
  /** What a structure has counted, or a fuse. */
  counts: Readonly<Record<string, number>>;
  /** It has left without a death. */
  gone: true;
}

interface Cell<Value> {
  /** Undefined for what is as it was at the spawn. */
  take(monster: MonsterRecord, world: MonsterWorld): Value | undefined;
  readonly read: Reader<Value>;
  lay(monster: MonsterRecord, value: Value | undefined, world: MonsterWorld): void;
}

const left = (until: number | undefined, now: number): number =>
  until !== undefined && until > now ? rounded(until - now, 2) : 0;

const aTurned: Reader<Turned> = aRecordOf<Turned>(
  { by: aNumber, team: aNumber, lv: aNumber, left: aNumber },
  "by",
  "team",
  "lv",
  "left",
);

// The marks of the players ---------------------------------------------------------------------------------

const aHold = aRecordOf<Required<Marks>["held"][number]>(
  {
    key: aText,
    lv: aNumber,
    until: aNumber,
    lock: aFlag,
    root: aFlag,
    slow: aNumber,
    force: (value) => (value === "all" || value === "flat" ? value : undefined),
    sleep: aFlag,
  },
  "key",
  "until",
);
const aDown = aRecordOf<Required<Marks>["downs"][number]>(
  { key: aText, by: aRecordOf(statReaders), until: aNumber },
  "key",
  "by",
  "until",
);
const aShell = aRecordOf<Shell>(
  { kind: aText, lv: aNumber, value: aNumber, until: aNumber, by: aNumber },
  "kind",
  "lv",
  "value",
  "until",
);

// biome-ignore format: a line for each group
const markReaders: Readers<Marks> = {
  shell: aShell, held: aListOf(aHold), downs: aListOf(aDown),
  awakeUntil: aTime, sleepLv: aNumber, calmUntil: aTime, provokeUntil: aTime, sanctuaryUntil: aTime,
  weak: aNumber, weakUntil: aTime, weakTal: aNumber, weakTalUntil: aTime, tauntBy: aNumber, tauntUntil: aTime,
  ignite: aNumber, igniteUntil: aTime, presence: aNumber, presenceUntil: aTime, amp: aNumber, ampUntil: aTime,
  blind: aNumber, blindUntil: aTime, dissolve: aNumber, dissolveUntil: aTime, pillaged: aNumber,
};
const plainMarks = Object.keys(markReaders).filter(
  (key) => key !== "shell" && key !== "held" && key !== "downs",
) as Exclude<keyof Marks, "shell" | "held" | "downs">[];
const isTime = (key: keyof Marks): boolean => markReaders[key] === aTime;

/** Without what is false or null, which is what a missing field reads as. */
const given = (hold: Hold): Hold =>
  Object.fromEntries(Object.entries(hold).filter(([, value]) => value)) as unknown as Hold;

function takeMarks({ fx }: MonsterRecord, { now }: MonsterWorld): Marks | undefined {
  const marks: Marks = {};
  let lasting = (fx.pillaged ?? 0) > 0;
  for (const key of plainMarks) {
    const value = fx[key];
    if (value === undefined) continue;
    const told = isTime(key) ? left(value, now) : value;
    if (told === 0) continue;
    marks[key] = told;
    lasting ||= isTime(key);
  }
  if (fx.shell && lasts(fx.shell.until, now)) marks.shell = { ...fx.shell, until: left(fx.shell.until, now) };
  const held = [...(fx.held ?? [])].filter(([, { until }]) => until > now);
  if (held.length > 0)
    marks.held = held.map(([key, hold]) => ({ key, ...given(hold), until: left(hold.until, now) }));
  const downs = [...(fx.downs ?? [])].filter(([, { until }]) => until > now);
  if (downs.length > 0)
    marks.downs = downs.map(([key, { by, until }]) => ({ key, by, until: left(until, now) }));
  return lasting || marks.shell || marks.held || marks.downs ? marks : undefined;
}

function layMarks(monster: MonsterRecord, marks: Marks = {}, { now }: MonsterWorld): void {
  const { stats } = monster;
  const pillagedHere = monster.fx.pillaged ?? 0;
  rebuildStats(monster, Number.POSITIVE_INFINITY);
  const { shell, held = [], downs = [], ...plain } = marks;
  const fx: MonsterEffects = { ...plain };
  monster.fx = fx;
  for (const key of plainMarks) {
    const value = fx[key];
    if (isTime(key) && value !== undefined) fx[key] = now + value;
  }
  const pillaged = (fx.pillaged ?? 0) - pillagedHere;
  if (pillaged !== 0) stats.def = Math.max(1, stats.def - pillaged);
  if (shell) fx.shell = { ...shell, until: now + shell.until };
  if (held.length > 0) {
    // No dispell reaches a hold whose level can't be told.
    fx.held = new Map(
      held.map(({ key, lv = Number.POSITIVE_INFINITY, until, ...hold }) => [
        key,
        { ...hold, lv, until: now + until },
      ]),
    );
    recomputeHolds(fx, now);
  }
  for (const { key, by, until } of downs) lowerStats(monster, key, by, now + until, now);
}

// The cells ------------------------------------------------------------------------------------------------

/** In the order in which they are laid. */
const cells: { readonly [Key in keyof Standing]: Cell<Standing[Key]> } = {
  hp: {
    take: ({ hp }) => Math.round(hp),
    read: aNumber,
    lay(monster, hp = 0) {
      if (hp <= 0 || hp === monster.hp) return;
      // A player may have grown weaker since his shadow was made.
      const most = monster.copy ? Math.max(monster.maxHp, hp) : monster.maxHp;
      setHp(monster, Math.min(most, hp), most);
      scaleParts(monster);
      melt(monster);
    },
  },
  gauge: {
    take: ({ gauge }) => Math.round(gauge),
    read: aNumber,
    lay(monster, gauge = monster.gauge) {
      monster.gauge = gauge;
    },
  },
  down: {
    take: ({ downUntil }, { now }) => (downUntil === 0 ? undefined : rounded(downUntil - now, 2)),
    read: aNumber,
    lay(monster, seconds, { now }) {
      monster.downUntil = seconds === undefined ? 0 : now + seconds;
    },
  },
  shield: {
    take: ({ shieldUntil }, { now }) => left(shieldUntil, now) || undefined,
    read: aNumber,
    lay(monster, seconds = 0, { now }) {
      monster.shieldUntil = seconds === 0 ? 0 : now + seconds;
    },
  },
  fx: { take: takeMarks, read: aRecordOf(markReaders), lay: layMarks },
  own: {
    take({ selfStatus }, { now }) {
      const own = [...selfStatus].filter(([, { until }]) => until > now);
      if (own.length === 0) return undefined;
      return own.map(([name, { lv, value, until }]) => ({ name, lv, value, left: left(until, now) }));
    },
    read: aListOf(
      aRecordOf<OwnStatus>(
        { name: aText, lv: aNumber, value: aNumber, left: aNumber },
        "name",
        "lv",
        "value",
        "left",
      ),
    ),
    lay: (monster, own = [], { brains }) => layOwnStatuses(brains, monster, own),
  },
  charm: {
    take: ({ charm: state, team }, { now }) =>
      state ? { by: 0, team, lv: state.lv, left: left(state.until, now) } : undefined,
    read: aTurned,
    lay(monster, told, world) {
      if (told) charm(world, monster, told.team, told.lv, world.now + told.left);
      else uncharm(monster);
    },
  },
  mind: {
    take: ({ mind, team }, { now }) =>
      mind ? { by: mind.by, team, lv: mind.lv, left: left(mind.until, now) } : undefined,
    read: aTurned,
    lay(monster, told, world) {
      if (!told) unMindControl(world, monster);
      else if (monster.mind?.by !== told.by) {
        const mine = told.by === world.myActor;
        mindControl(world, monster, { ...told, until: world.now + told.left, mine });
      }
    },
  },
  swallow: {
    take: ({ swallow: state }, { now }) =>
      state && lasts(state.until, now) ? { by: state.by, left: left(state.until, now) } : undefined,
    read: aRecordOf<Standing["swallow"]>({ by: aNumber, left: aNumber }, "by", "left"),
    lay: (monster, told, { now }) => swallow(monster, told?.by ?? null, now + (told?.left ?? 0)),
  },
  burrowed: {
    take: ({ burrowed }) => burrowed || undefined,
    read: aFlag,
    lay(monster, burrowed = false) {
      if (Boolean(monster.burrowed) === burrowed) return;
      monster.burrowed = burrowed;
      setHidden(monster, burrowed);
    },
  },
  parts: {
    take: ({ parts }) => parts?.map(({ hp, ko }) => ({ hp, ko })),
    read: aListOf(aRecordOf<Standing["parts"][number]>({ hp: aNumber, ko: aNumber }, "hp", "ko")),
    lay: (monster, parts) => parts && layParts(monster, parts),
  },
  counts: {
    take: (monster, { structures, now }) =>
      monster.fuseAt === undefined ? structures.counts(monster) : { fuse: rounded(monster.fuseAt - now, 2) },
    read: (value) => {
      const counts: Record<string, number> = {};
      for (const [key, count] of Object.entries(value ?? {}).slice(0, 16)) counts[key] = aNumber(count) ?? 0;
      return counts;
    },
    lay(monster, counts, { structures, now }) {
      if (counts?.["fuse"] !== undefined && monster.fuseAt !== undefined)
        monster.fuseAt = now + counts["fuse"];
      else if (counts) structures.recount(monster, counts);
    },
  },
  gone: { take: () => undefined, read: aFlag, lay() {} },
};

const keys = Object.keys(cells) as (keyof Standing)[];

function take<Key extends keyof Standing>(
  key: Key,
  into: Partial<Standing>,
  ...from: [MonsterRecord, MonsterWorld]
) {
  const value = cells[key].take(...from);
  if (value !== undefined) into[key] = value;
}

export function standingOf(monster: MonsterRecord, world: MonsterWorld): Partial<Standing> {
  const standing: Partial<Standing> = {};
  for (const key of keys) take(key, standing, monster, world);
  return standing;
}

function lay<Key extends keyof Standing>(
  key: Key,
  told: unknown,
  monster: MonsterRecord,
  world: MonsterWorld,
) {
  const { read, lay: layCell } = cells[key];
  layCell(monster, told === undefined ? undefined : read(told), world);
}

/** `told` may have come from anywhere. What it doesn't name is as it was at the spawn. */
export function layStanding(
  monster: MonsterRecord,
  told: Readonly<Record<string, unknown>>,
  world: MonsterWorld,
): void {
  for (const key of keys) lay(key, told[key], monster, world);
}
