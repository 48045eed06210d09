// The local player's skills in a mission: the views and verbs of those who keep their books.
import type { Vector3 } from "three";
import type { SkillStore } from "../../../combat/hero-api";
import type { FormulaEnvironment } from "../../../combat/rules/formula-evaluator";
import type { PassiveCounts } from "../../../combat/rules/formulas";
import type { CommandSlot } from "../../../ui/hud/hud-records";
import type { SkillTimeline } from "../../../world/timelines/timelines";
import type { Stats } from "../../rules/characters/characters";

/** What a stage script may do with the player's skills. */
export interface SkillLending {
  has(id: number): boolean;
  add(id: number): void;
  remove(id: number): void;
  command(slot: number, id: number): void;
  uncommand(id: number): void;
  restore(): void;
}

/** What the formulas of a skill are worked out with: a copy of the stats, and more. */
export type SkillEnv = Stats & FormulaEnvironment & { readonly sLv: number };

export interface Book {
  /** With the lent ones. */
  readonly learned: ReadonlySet<number>;
  readonly lending: SkillLending;
  /** Of the character's own skills, and of the learned set. Counted when learning changes. */
  readonly ownPassives: PassiveCounts;
  readonly passives: PassiveCounts;
  has(id: number): boolean;
  /** How often the learned set holds a passive. */
  pas(name: string): number;
  upgradeOf(id: number): number;
  env(level: number): SkillEnv;
  /** The hotbar without what a script has put on it: the one to save. */
  ownHotbar(): number[];
  /** The character's skills and the lent ones again; a mimicry gives its own list. */
  relearn(ids?: readonly number[]): void;
}

/** All ready times: of skills by animation name, of items and borrowed skills by keys of their users' own. */
export interface Cooldowns {
  normalAttackReadyAt: number;
  /** A skill's: shortened by the passive that does so. */
  set(anim: string, seconds: number): void;
  /** As long as it is told. */
  start(key: string, seconds: number): void;
  /** Seconds to go, 0 when ready. */
  left(key: string): number;
  /** The last length set; 0 for none. */
  length(key: string): number;
  /** Those, or all of his own skills. Nothing shortens the wait for a borrowed one. */
  reset(keys?: readonly string[] | null): void;
  resetItems(): void;
  /** The cooldown of a use in seconds; 0 for none. */
  skillTimeout(anim: string, level: number): number;
  /** What still runs, for a snapshot: key, seconds left, length. */
  save(): [key: string, left: number, length: number][];
  load(rows: readonly (readonly [key: string, left: number, length: number])[]): void;
}

export type TimedPoint = Vector3 & { until: number };

/** What skills have left in the world. All but `mem` end with the stage. */
export interface Marks {
  readonly grand: (Vector3 & { readonly lv: number }) | null;
  cage: TimedPoint | null;
  nuke: TimedPoint | null;
  swallowUntil: number;
  readonly mem: SkillStore;
  placeGrandMark(position: Readonly<Vector3>, level: number): void;
  clearGrand(): void;
  newStage(): void;
}

export interface ChannelSpec {
  readonly secs: number;
  readonly lead?: number;
  readonly method?: string;
  readonly own?: boolean;
  readonly quiet?: boolean;
  readonly face?: boolean;
  readonly tl?: SkillTimeline | null;
  readonly spell?: string;
  readonly lv?: number;
  readonly release?: string;
}

/** The cast bar and its two users. */
export interface Channel {
  /** The cast that runs. */
  readonly state: { readonly t0: number; readonly until: number } | null;
  /** A script icon is channelled. */
  readonly icon: boolean;
  /** `then` runs when the bar is full, and not when the cast is cut. */
  cast(spec: ChannelSpec, then: () => void): void;
  /** Only the bar, for as long as the motion plays; 0 closes it. */
  showBar(seconds: number): void;
  activateIcon(id: number): void;
}

export interface SkillUse {
  /** False when refused. */
  use(slot: number | null, id?: number, options?: { readonly quiet?: boolean }): boolean;
  slotState(slot: number): Partial<CommandSlot>;
  /** Gives back what the last use has cost, once. */
  refund(): void;
}
