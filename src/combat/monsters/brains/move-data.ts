// The moves of scripted monsters as data: what happens at which second, and the records of their models.
import { loadOptionalTable } from "../../../core/assets/load-table";
import { listOr, mapOf, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import type { Formula } from "../../rules/formula-evaluator";
import { formulaIn } from "../attack-table";
import { builtInMoves, extraMoveCalls } from "./move-tables";

export type Triple = readonly [x: number, y: number, z: number];

/** Seconds from the start of the move. */
export interface Timed {
  readonly t: number;
}

/** Metres ahead, [side, up, ahead], the target, or so far beyond the target. */
type ShapeAnchor = number | Triple | "target" | { readonly aim: number } | null;

interface ShapeBase extends Timed {
  readonly anchor: ShapeAnchor;
  readonly height: number;
  /** Degrees. */
  readonly yaw: number;
  /** Further shapes, whose victims are added. */
  readonly or: readonly MoveShape[];
  /** How far it reaches for the monster's own side. */
  readonly friendRadius: number;
}

export type MoveShape = ShapeBase &
  (
    | { readonly kind: "area"; readonly radius: number }
    | { readonly kind: "angle"; readonly radius: number; readonly degrees: number }
    | { readonly kind: "rec" | "recb"; readonly near: number; readonly far: number; readonly length: number }
  );

/** Hangs an effect under a node: its place, its turn in degrees, its scale. */
export interface BoneSpec {
  readonly bone: string | null;
  readonly lp: Triple | null;
  readonly lr: Triple | null;
  readonly ls: Triple | null;
}

export interface FxRow extends Timed {
  readonly name: string;
  readonly anchor: string;
  readonly offset: Triple | null;
  readonly bone: BoneSpec | null;
}

export interface HealRow extends Timed {
  readonly who: string;
  readonly amount: Formula | undefined;
  readonly radius: number;
  /** Only those below this share of their hit points. */
  readonly below: number;
  readonly nearestOnly: boolean;
}

export interface StatusRow extends Timed {
  /** One of them is picked. */
  readonly statuses: readonly string[];
  readonly lv: number;
  readonly seconds: number;
  readonly value: number;
}

export interface CurseRow extends Timed {
  readonly unlessHealed: boolean;
  readonly statuses: readonly string[];
  readonly lv: Formula | undefined;
  readonly seconds: Formula | undefined;
}

export interface Drain {
  readonly reach: number;
  readonly from: number;
  readonly until: number;
  readonly every: number;
}

type Rows<Row = unknown> = readonly (Timed & Row)[];

export interface MoveTimeline {
  /** Infinite for a move that never ends by itself. */
  readonly dur: number;
  readonly mp: number;
  readonly state: string | null;
  readonly clips: Rows<{ readonly clip: string; readonly once: boolean }>;
  readonly move: Rows<{ readonly speed: number; readonly direction: string }>;
  readonly to: Rows<{ readonly name: string; readonly min: number; readonly max: number }>;
  readonly shapes: readonly MoveShape[];
  /** Strikes without a shape; none in a timeline that has shapes. */
  readonly hits: Rows;
  readonly ray: number | null;
  readonly msg: Rows<{ readonly name: string; readonly value: unknown }>;
  readonly pos: Rows<{ readonly point: Triple | null }>;
  readonly heal: readonly HealRow[];
  readonly curse: readonly CurseRow[];
  readonly drain: Drain | null;
  readonly warp: number | null;
  readonly dash: Rows<{ readonly metres: number }>;
  readonly calls: Rows<{ readonly name: string }>;
  readonly fx: readonly FxRow[];
  readonly self: readonly StatusRow[];
  readonly fshapes: readonly MoveShape[];
  readonly give: readonly StatusRow[];
  readonly gone: number | null;
  readonly hide: number | null;
  readonly show: number | null;
  readonly unseen: readonly [from: number, to: number] | null;
}

export interface MonsterProjectileSpec {
  readonly speed: number;
  readonly life: number;
  readonly dmg: Formula | undefined;
  readonly ko: Formula | undefined;
  readonly fan: readonly [count: number, degrees: number] | null;
  /** The effect that flies instead of the plain glow. */
  readonly field: string | null;
}

export interface BodyCapsule {
  readonly c: Triple;
  readonly r: number | null;
  readonly h: number | null;
}

interface PartSpec {
  readonly bone: string;
  readonly r: number;
  readonly h: number;
  readonly c: Triple;
  readonly st: Readonly<Record<"hp" | "mhp" | "ko" | "mko" | "def", number>>;
}

export interface MonsterPrefab {
  readonly cls: string | null;
  readonly race: number | null;
  /** The script's pools, and the hit points and defence that the parts were made for. */
  readonly cc: Readonly<Record<string, number | undefined>> | null;
  readonly fields: Readonly<Record<string, unknown>>;
  readonly parts: readonly PartSpec[];
  readonly body: BodyCapsule | null;
}

/** How a class's script begins. */
export interface ScriptStart {
  readonly state: string;
  readonly to: ReadonlyMap<string, number>;
}

type ByName<T> = ReadonlyMap<string, T>;

export interface MoveData {
  /** The script of each class, and the classes by their names in small letters. */
  readonly ai: ByName<string>;
  readonly lower: ByName<string>;
  readonly structures: ReadonlySet<string>;
  readonly moves: ByName<ByName<MoveTimeline>>;
  readonly projectiles: ByName<ByName<MonsterProjectileSpec>>;
  readonly prefabs: ByName<MonsterPrefab>;
  readonly init: ByName<ScriptStart>;
  readonly combine: ByName<number>;
  // These are by names in small letters.
  readonly robots: ReadonlySet<string>;
  readonly noForce: ReadonlySet<string>;
  readonly weight: ByName<number>;
  readonly refuse: ByName<ReadonlySet<string>>;
  readonly tal: ByName<number>;
  readonly cha: ByName<number>;
}

const origin: Triple = [0, 0, 0];
const isRecord = (value: Outside): boolean => recordOr(value) === value;
const numberOrNull = (value: Outside): number | null => (Number.isFinite(value) ? numberOr(value) : null);
const textsOf = (value: Outside): string[] => [value].flat().filter((text) => typeof text === "string");
const tripleOr = (value: Outside): Triple | null =>
  Array.isArray(value) ? [numberOr(value[0]), numberOr(value[1]), numberOr(value[2])] : null;

function readAnchor(value: Outside): ShapeAnchor {
  if (value === "target") return value;
  const aim = numberOrNull(recordOr(value)["aim"]);
  return aim === null ? (tripleOr(value) ?? numberOrNull(value)) : { aim };
}

/** A row without its time. */
export function readShape(t: number, [kind, anchor, ...rest]: readonly Outside[]): MoveShape {
  const options = recordOr(rest.at(-1));
  const [p1, p2, p3, p4] = rest;
  const base = {
    t,
    anchor: readAnchor(anchor),
    yaw: numberOr(options["yaw"]),
    or: listOr(options["or"]).map((more) => readShape(t, listOr(more))),
  };
  const radius = numberOr(p1, 3);
  if (kind === "area") return { ...base, kind, radius, friendRadius: radius, height: numberOr(p2, 3) };
  if (kind === "angle")
    return {
      ...base,
      kind,
      radius,
      friendRadius: radius,
      degrees: numberOr(p2, 90),
      height: numberOr(p3, 2),
    };
  return {
    ...base,
    kind: kind === "recb" ? kind : "rec",
    near: numberOr(p1, 1),
    far: numberOr(p2, 1),
    length: numberOr(p3, 2),
    friendRadius: numberOr(p3, 3),
    height: numberOr(p4, 2),
  };
}

function readBone(value: Outside): BoneSpec | null {
  if (!isRecord(value)) return null;
  const { bone, lp, lr, ls } = recordOr(value);
  return { bone: textOr(bone) || null, lp: tripleOr(lp), lr: tripleOr(lr), ls: tripleOr(ls) };
}

function readDrain(value: Outside): Drain | null {
  if (!isRecord(value)) return null;
  const { reach, from, until, every } = recordOr(value);
  const endless = Number.POSITIVE_INFINITY;
  return {
    reach: numberOr(reach, endless),
    from: numberOr(from),
    until: numberOr(until, endless),
    every: numberOr(every, endless),
  };
}

const readStatusRow = ([status, lv, seconds, value]: readonly Outside[]) => ({
  statuses: textsOf(status),
  lv: numberOr(lv, 1),
  seconds: numberOr(seconds),
  value: numberOr(value),
});

export function readTimeline(value: Outside): MoveTimeline {
  const move = recordOr(value);
  const rows = <Row>(key: string, read: (cells: readonly Outside[], t: number) => Row): (Timed & Row)[] =>
    listOr(move[key]).map((row) => {
      const [time, ...cells] = Array.isArray(row) ? row : [row];
      const t = numberOr(time);
      return { t, ...read(cells, t) };
    });
  const shapes = (key: string) => rows(key, (cells, t) => readShape(t, cells));
  const unseen = tripleOr(move["unseen"]);
  return {
    dur: numberOr(move["dur"], Number.POSITIVE_INFINITY),
    mp: numberOr(move["mp"]),
    state: textOr(move["state"]) || null,
    clips: rows("clips", ([clip, , loop]) => ({ clip: textOr(clip), once: loop === 1 })),
    move: rows("move", ([speed, direction]) => ({ speed: numberOr(speed), direction: String(direction) })),
    to: rows("to", ([name, seconds]) => {
      const [min, max] = Array.isArray(seconds) ? seconds : [seconds];
      return { name: textOr(name), min: numberOr(min), max: numberOr(max) };
    }),
    shapes: shapes("shapes"),
    hits: Array.isArray(move["shapes"]) ? [] : rows("hits", () => ({})),
    ray: numberOrNull(move["ray"]),
    msg: rows("msg", ([name, given]) => ({ name: textOr(name), value: given ?? undefined })),
    pos: rows("pos", ([point]) => ({ point: tripleOr(point) })),
    heal: rows("heal", ([who, amount, radius, below, nearestOnly]) => ({
      who: textOr(who),
      amount: formulaIn(amount),
      radius: numberOr(radius),
      below: numberOr(below, 1),
      nearestOnly: Boolean(nearestOnly),
    })),
    curse: rows("curse", ([unlessHealed, statuses, lv, seconds]) => ({
      unlessHealed: Boolean(unlessHealed),
      statuses: textsOf(statuses),
      lv: formulaIn(lv),
      seconds: formulaIn(seconds),
    })),
    drain: readDrain(move["drain"]),
    warp: numberOrNull(move["warp"]),
    dash: rows("dash", ([metres]) => ({ metres: numberOr(metres) })),
    calls: rows("calls", ([name]) => ({ name: textOr(name) })),
    fx: rows("fx", ([name, anchor, offset, bone]) => ({
      name: textOr(name),
      anchor: textOr(anchor, "self"),
      offset: tripleOr(offset),
      bone: readBone(bone),
    })),
    self: rows("self", readStatusRow),
    fshapes: shapes("fshapes"),
    give: rows("give", readStatusRow),
    gone: numberOrNull(move["gone"]),
    hide: numberOrNull(move["hide"]),
    show: numberOrNull(move["show"]),
    unseen: unseen && [unseen[0], unseen[1]],
  };
}

function readProjectile(value: Outside): MonsterProjectileSpec {
  const { speed, life, dmg, ko, fan, field } = recordOr(value);
  return {
    speed: numberOr(speed, 15),
    life: numberOr(life, 2),
    dmg: formulaIn(dmg),
    ko: formulaIn(ko),
    fan: Array.isArray(fan) ? [numberOr(fan[0], 1), numberOr(fan[1])] : null,
    field: textOr(field) || null,
  };
}

function readPart(value: Outside): PartSpec {
  const { bone, r, h, c, st } = recordOr(value);
  const { hp, mhp, ko, mko, def } = recordOr(st);
  return {
    bone: textOr(bone),
    r: numberOr(r, 1.5),
    h: numberOr(h, 2),
    c: tripleOr(c) ?? origin,
    st: { hp: numberOr(hp), mhp: numberOr(mhp), ko: numberOr(ko), mko: numberOr(mko), def: numberOr(def) },
  };
}

function readPrefab(value: Outside): MonsterPrefab {
  const { cls, race, cc, fields, parts, body } = recordOr(value);
  const { c, r, h } = recordOr(body);
  return {
    cls: textOr(cls) || null,
    race: numberOrNull(race),
    cc: isRecord(cc) ? Object.fromEntries(mapOf(cc, (pool) => numberOrNull(pool) ?? undefined)) : null,
    fields: recordOr(fields),
    parts: listOr(parts).map(readPart),
    body: isRecord(body) ? { c: tripleOr(c) ?? origin, r: numberOrNull(r), h: numberOrNull(h) } : null,
  };
}

/** The file's moves over the page's own, with the calls that the page adds to some. */
function readMoves(value: Outside): Map<string, Map<string, MoveTimeline>> {
  const moves = mapOf(value, (ofClass) => mapOf(ofClass, readTimeline));
  for (const [cls, own] of Object.entries(builtInMoves))
    moves.set(cls, new Map([...mapOf(own, readTimeline), ...(moves.get(cls) ?? [])]));
  for (const { cls, move, calls } of extraMoveCalls) {
    const timeline = moves.get(cls)?.get(move);
    if (timeline)
      moves
        .get(cls)
        ?.set(move, { ...timeline, calls: [...timeline.calls, ...calls].sort((a, b) => a.t - b.t) });
  }
  return moves;
}

export function readMoveData(value: Outside): MoveData {
  const file = recordOr(value);
  const numbers = (table: Outside) => mapOf(table, (number) => numberOr(number));
  const lowered = <T>(table: Map<string, T>) =>
    new Map([...table].map(([name, entry]) => [name.toLowerCase(), entry]));
  const names = (list: Outside) => new Set(textsOf(list).map((name) => name.toLowerCase()));
  const ai = mapOf(file["ai"], (script) => textOr(script));
  return {
    ai,
    lower: lowered(mapOf(file["ai"], (_, cls) => cls)),
    structures: new Set(textsOf(file["structures"])),
    // Without the file there are no moves at all.
    moves: Object.keys(file).length > 0 ? readMoves(file["moves"]) : new Map(),
    projectiles: mapOf(file["projectiles"], (ofClass) => mapOf(ofClass, readProjectile)),
    prefabs: mapOf(file["prefabs"], readPrefab),
    init: mapOf(file["init"], (start) => ({
      state: textOr(recordOr(start)["state"]),
      to: numbers(recordOr(start)["to"]),
    })),
    combine: numbers(file["combine"]),
    robots: names(file["robots"]),
    noForce: names(file["noForce"]),
    weight: lowered(numbers(file["weight"])),
    refuse: lowered(mapOf(file["refuse"], (words) => new Set(textsOf(words)))),
    tal: lowered(numbers(file["tal"])),
    cha: lowered(numbers(file["cha"])),
  };
}

export const loadMonsterMoves = (assets?: string): Promise<MoveData> =>
  loadOptionalTable("data/monsterMoves.json", readMoveData, assets);
