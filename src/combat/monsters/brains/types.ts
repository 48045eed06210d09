// The brains as the rest of the game sees them, and what they keep on a monster. Types only.

import type { Object3D, Vector3 } from "three";
import type { ScriptValue } from "../../../script/core/values";
import type { LiveEffect } from "../../../world/fx/types";
import type { Point } from "../../../world/space";
import type { MonsterAttack } from "../../relay/hits";
import type { Formula } from "../../rules/formula-evaluator";
import type { MonsterRecord, MonsterStats } from "../record";
import type { MonsterWorld, PlayerEntry } from "../types";
import type { CombatControl, ScriptTarget } from "./control";
import type {
  BodyCapsule,
  BoneSpec,
  MonsterPrefab,
  MoveData,
  MoveShape,
  MoveTimeline,
  Triple,
} from "./move-data";
import type { PartRule } from "./move-tables";

/** A move that runs, or a timeline that one has called. */
export interface Act {
  /** The move's name, also in the timelines that it calls. */
  readonly name: string;
  /** The name that it was called by. */
  readonly sub?: string;
  readonly tl: MoveTimeline;
  readonly t0: number;
  /** How many rows of each list are done. */
  readonly i: Record<string, number>;
  /** Whom the monster is after, and whom the move was given to work on. */
  readonly target: number | null;
  readonly tid: number | null;
  /** How far away the target was at the start. */
  readonly reach: number;
  /** Where a warp leads. */
  readonly dest?: Readonly<Vector3> | null;
  /** Where the target stood when the timeline was called. */
  readonly at?: Readonly<Vector3> | null;
  readonly depth: number;
  /** This page drives it. */
  readonly mine: boolean;
  warped?: boolean;
  hid?: boolean;
  shown?: boolean;
  unseen?: "now" | "over";
  everyDone?: boolean;
  /** Effects that end with the move. */
  long?: LiveEffect[];
  healed?: boolean;
  picked?: Set<string>;
  nextDrain?: number;
}

export interface SelfStatus {
  readonly lv: number;
  value: number;
  readonly until: number;
}

/** A running AI script. Its host keeps the script's own objects in a record that extends this one. */
export interface Brain {
  /** The script's name. */
  readonly cls: string;
  readonly m: MonsterRecord;
  readonly cc: CombatControl;
  /** When it was stepped last. */
  last: number | null;
  /** The script's thinking between moves. It may throw. */
  update(): void;
  runCoroutines(): void;
  /** The monster has come to hate somebody. */
  hated(actor: number): void;
  /** The script's `AI_state`. */
  aiState: string | null;
  /** Calls a method of the script's main object. It may throw. */
  call(method: string, ...args: ScriptValue[]): ScriptValue;
  /** A summon stops being one: its script no longer knows a summoner. */
  setFree(): void;
}

/** The keys and the aim of a player who steers a monster, in script axes. */
export interface PilotSource {
  /** The wanted direction, of any length; whether he holds the key to stand still, and whether he types. */
  move(): { readonly x: number; readonly z: number; readonly still: boolean; readonly chat: boolean };
  aim(): [point: ScriptValue, target: ScriptTarget | null];
  say(text: string): void;
}

export type PilotPress = "doBeginCharge" | "doReleaseCharge" | "doNormalAttack";

export interface PilotState {
  readonly src: PilotSource;
  /** The brain was made for the steering, and goes with it. */
  readonly own: boolean;
  readonly presses: PilotPress[];
}

/** Runs the AI scripts of the asset server for one stage. */
export interface ScriptHost {
  /** Loads the script and starts it on the monster; null without one. A start that fails throws. */
  attach(monster: MonsterRecord, script: string): Promise<Brain | null>;
  /** Steps a monster whose `pilot` is set. */
  pilotStep(monster: MonsterRecord, dt: number, now: number, players: readonly PlayerEntry[] | null): void;
  /** False for a monster without a control script, and when it has died or the hold is over before that has come. */
  pilot(monster: MonsterRecord, source: PilotSource, isOver: () => boolean): Promise<boolean>;
  unpilot(monster: MonsterRecord): void;
  press(monster: MonsterRecord, name: PilotPress): void;
  /** The game objects by which scripts know a monster or a player. */
  goOf(monster: MonsterRecord): ScriptTarget;
  goOfActor(actor: number): ScriptTarget | null;
}

export interface BrainFields {
  /** Any other word than the first three keeps a script from ever being attached. */
  brainState?: "loading" | "ready" | "none" | "driven";
  brain?: Brain | null;
  /** Its class in the move data. */
  moveCls?: string | null;
  race?: number;
  act: Act | null;
  readonly subs: Act[];
  /** Statuses that it gave itself, or got from its side. */
  readonly selfStatus: Map<string, SelfStatus>;
  burrowed?: boolean;
  /** It has jumped, and the next position goes out whatever the budget. */
  teleported?: boolean;
  /** Where its script moved it last. */
  dir?: Vector3;
  /** Set while a player steers it. */
  pilot?: PilotState | null;
  /** Its size as scripts and strikes see it. */
  radius?: number;
  height?: number;
  /** The last hit was taken by a shell. */
  shellHit?: boolean;
  fireWallSound?: number;
}

export interface BreakablePart {
  readonly i: number;
  readonly bone: string;
  readonly node: Object3D;
  readonly r: number;
  readonly h: number;
  readonly c: Triple;
  hp: number;
  readonly mhp: number;
  ko: number;
  readonly mko: number;
  readonly def: number;
}

export interface PartFields {
  parts?: readonly BreakablePart[];
  partRule?: PartRule;
  /** How much of a hit on a part becomes hate. */
  partHate?: number;
  body?: BodyCapsule | null;
}

/** Written by the buff runtime, for the summons and fields of players. */
export interface SummonFields {
  extern?: boolean;
  /** The hero owns it. */
  mine?: boolean;
  owner?: number;
  /** The player in whose name it strikes. */
  hitAs?: number;
  /** Multiplies what monsters deal to it. */
  hitMod?: number;
  /** The fields for its script; only summons with a brain have them. */
  summon?: Readonly<Record<string, unknown>>;
  released?: boolean;
  hasSkill?(id: number): boolean;
  /** By call: what its shots deal instead. */
  shotAs?: Readonly<Record<string, { scale?: number; dmg: Formula | (() => number); ko?: number }>>;
  /** By move: what its strikes do instead. */
  strikeAs?: Readonly<Record<string, (act: Act, shape: MoveShape | null, index: number) => void>>;
  onHit?(foe: MonsterRecord, move: string): void;
  onMove?(move: string): void;
}

/** The closest point of a body, and how far its surface is. */
export interface NearestPoint {
  readonly at: Readonly<Vector3>;
  readonly d: number;
  readonly part?: BreakablePart | null;
}

export interface LayOptions {
  readonly target?: Readonly<Point> | null;
  readonly point?: Readonly<Point> | null;
  /** Stands in for the monster's position. */
  readonly base?: Readonly<Point> | null;
  readonly bone?: BoneSpec | null;
}

/** A script's arguments to a move, in scene space. */
export interface MoveOrder {
  readonly dest?: Readonly<Point> | null;
  readonly facing?: Readonly<Point> | null;
  readonly tid?: number | null;
}

export interface MonsterStatusInfo {
  readonly lv: number;
  readonly value: number;
  readonly left: number;
}

/** What a body that moves by timelines needs, on the page that drives it and on all others. */
export interface Brains {
  readonly monsters: MonsterWorld;
  /** Seconds on the page's clock, and the frame's time step. */
  readonly now: number;
  readonly dt: number;
  /** Of the latest step; empty on a page that steps nobody. */
  players: readonly PlayerEntry[];
  /** Settles when `data` is there. */
  readonly ready: Promise<void>;
  readonly data: MoveData | null;
  readonly scripts: ScriptHost;
  readonly disposed: boolean;

  // Classes and prefabs.
  classOf(name: string): string | null;
  prefabKey(name: string, cls?: string | null): string | null;
  prefabOf(name: string, cls?: string | null): MonsterPrefab | null;
  fieldsOf(name: string, cls?: string | null): Readonly<Record<string, unknown>>;
  raceOf(monster: MonsterRecord): number;
  receivesNoForce(monster: MonsterRecord): boolean;
  timeline(monster: MonsterRecord, move: string): MoveTimeline | null;

  // Stepping.
  drivenHere(monster: MonsterRecord): boolean;
  /** Starts its script now; else its first step does. */
  attach(monster: MonsterRecord): Promise<void>;
  /** False when the monster has no script that runs. */
  step(monster: MonsterRecord, dt: number, now: number, players: readonly PlayerEntry[]): boolean;
  tick(dt: number): void;
  /** Starts a move of a monster with a brain, and tells the party. */
  perform(monster: MonsterRecord, move: string, order?: MoveOrder): void;
  cancel(monster: MonsterRecord): void;
  interrupted(monster: MonsterRecord): void;
  endAct(monster: MonsterRecord, interrupted: boolean): void;
  sendPos(monster: MonsterRecord, moving: boolean, now: number, forced?: boolean, speed?: number): void;
  /** The actor or number of whom it hates most. */
  hateTarget(
    monster: MonsterRecord,
    preferred: number,
    range: number,
    mode: "score" | "closest" | "random",
  ): number | null;

  // Statuses and hiding.
  statusOf(monster: MonsterRecord, name: string): MonsterStatusInfo | null;
  addSelf(monster: MonsterRecord, status: string, level: number, seconds: number, value?: number): void;
  reveal(monster: MonsterRecord): void;
  setHidden(monster: MonsterRecord, hidden: boolean): void;
  /** Takes it away without a death. */
  vanish(monster: MonsterRecord): void;

  // Hits and parts.
  incoming(monster: MonsterRecord, damage: number, attacker: number | null): number;
  /** What some monsters do to a summon that strikes them; gives the damage that is left. */
  struckBy(attacker: MonsterRecord, monster: MonsterRecord, damage: number): number;
  nearestPart(monster: MonsterRecord, point: Readonly<Point>): NearestPoint;
  /** Its stats for a blow from there: parts have a defence of their own. */
  statsAt(monster: MonsterRecord, point: Readonly<Point>): MonsterStats;
  /** The nearest part's index, -1 for the body, null for a monster without parts. */
  partAt(monster: MonsterRecord, point: Readonly<Point>): number | null;

  // Effects.
  fxOf(monster: MonsterRecord, name: string): Promise<readonly [key: string, name: string] | null>;
  layFx(
    monster: MonsterRecord,
    name: string,
    anchor?: string,
    offset?: Triple | null,
    options?: LayOptions,
  ): Promise<LiveEffect | null>;
  hitFx(monster: MonsterRecord, attack: MonsterAttack): void;
  bodyFx(monster: MonsterRecord, entry: "_dead" | "_ko"): void;
  fireWall(monster: MonsterRecord, toward: Readonly<Point>, send: boolean): void;

  /** Tells the console, once for each text. */
  warn(text: string): void;
}
