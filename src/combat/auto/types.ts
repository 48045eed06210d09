// What the auto battle is given by its mission, and what it tells. Times are seconds of the page clock.
import type { Vector3 } from "three";
import type { CollisionWorld } from "../../world/collision/collision";
import type { PlayerController } from "../../world/player/controller";
import type { Point } from "../../world/space";
import type { MonsterRecord } from "../bodies";
import type { MonsterWorld } from "../monsters/types";
import type { TransformBodyHandle } from "../transform/controller";
import type { Busy } from "./decide";

export interface HoldReason {
  readonly why: string;
  /** The bot doesn't go on by itself afterwards. */
  readonly pause: boolean;
}

export interface AutoSkillPick {
  readonly mode: number | undefined;
  readonly name: string;
  /** It has a rule of its own: something is placed or summoned. */
  readonly build: boolean;
  readonly reach: number | undefined;
  /** Of a skill that can't be used where the hero stands: whether it could at a place. */
  readonly fits?: (position: Vector3) => boolean;
}

/** Somebody to talk to, or a place to go, for the mission to go on. */
export interface MissionStep {
  readonly key: object;
  readonly pos: Vector3;
  readonly range: number;
  readonly label: string;
  /** The mission's goal is reached. */
  readonly done: boolean;
  use(): void;
  skip(): void;
}

export interface HerdSpec {
  readonly center: Readonly<Point>;
  readonly r: number;
  readonly mupos: readonly MonsterRecord[];
}

export type StatusKind = "" | "wait" | "pause";

export interface AutoReport {
  readonly on: boolean;
  readonly paused: string | null;
  readonly status: string;
  readonly kind: StatusKind;
}

type Vital = "hp" | "mp" | "sp" | "ko";

export interface AutoHuntContext {
  readonly player: Pick<PlayerController, "pos" | "speedMul" | "face" | "send">;
  getNav(): Pick<CollisionWorld, "move" | "surfaceBetween">;
  getMonsters(): Pick<MonsterWorld, "byActor" | "around" | "bodyRadius"> | null;
  getRace(): string;
  getBody(): Pick<TransformBodyHandle, "ownAuto" | "autoStep" | "setGoal"> | null;
  /** Its death counts for the mission. */
  isTarget(name: string): boolean;
  /** How the names of the monsters to take first begin. */
  prefer(): readonly string[];
  hold(): HoldReason | null;
  busy(): Busy | null;
  attack(): void;
  /** False when it is refused; nothing is said then. */
  useSkill(slot: number): boolean;
  autoSkill(slot: number): AutoSkillPick | null;
  /** True when a charged attack has begun. */
  charge(seconds: number): boolean;
  /** Whether he has rested for the next charge; null when it needs no rest, or there is none. */
  hasRested(): boolean | null;
  setTarget(monster: MonsterRecord): void;
  vitals(): Readonly<Record<Vital, readonly [value: number, most: number]>>;
  /** Drinks one; "later" when he is too busy for one that he has. */
  potion(vital: Vital): "now" | "later" | "none";
  /** When a monster last struck him. */
  struckAt(monster: number): number;
  missionStep(now: number): MissionStep | null;
  herd(): HerdSpec | null;
  onState(report: AutoReport): void;
}
