// The bodies that a player can turn into: what their moves are written against, and what runs them. Types only.
import type { Object3D, Vector3 } from "three";
import type { Random } from "../../core/random";
import type { Stats } from "../../game/rules/characters/characters";
import type { CollisionWorld } from "../../world/collision/collision";
import type { Lifetime } from "../../world/engine/lifetime";
import type { EffectsManager } from "../../world/fx/manager";
import type { PlayerController } from "../../world/player/controller";
import type { Flat } from "../../world/space";
import type { SkillTimeline } from "../../world/timelines/timelines";
import type { MonsterRecord, PlayerVitals } from "../bodies";
import type { MonsterStatusPayload } from "../buffs/payloads";
import type { MonsterWorld } from "../monsters/types";
import type { BodyContext } from "./context";

type At = Readonly<Vector3>;

/** Where the player aims at the moment of a tap, a hold or a release. */
export interface BodyAim {
  readonly target: MonsterRecord | null;
  /** He has chosen himself. */
  readonly self: boolean;
  /** The target's middle, else 10 m ahead. The swimmer may shoot without one. */
  readonly point: At | null;
  /** Unit directions to the point: as it is, and along the ground. */
  readonly dir: At;
  readonly flat: At;
  /** The square of its distance along the ground. */
  readonly dist2: number;
}

export interface MoveAim {
  readonly target?: MonsterRecord | null;
  readonly point?: At | null;
}

interface BodyMove {
  readonly tl: SkillTimeline;
  /** An attached effect follows the body for as long as the move plays. */
  readonly fx?: readonly (readonly [at: number, name: string, attached: boolean])[];
  /** Only its clip is played, and the body goes on moving. */
  readonly light?: true;
  /** Seconds for which its last pose is kept. */
  readonly hold?: number;
  run?(c: BodyContext, aim: MoveAim): void;
}

/** What a body has of its own. `mp` is its maximum too, and `sp` what it starts with. */
export interface BodyStats extends Readonly<Record<"tal" | "cha" | "mp" | "sp" | "msp", number>> {
  readonly ko?: number;
}

export interface BodyEntry {
  readonly own: BodyStats;
  /** The key of its effects, when that is not "body:" and its code. */
  readonly group?: string;
  /** It is steered through the water, not walked. */
  readonly swims?: true;
  help(code: number, kaiserLv: number): string;
  /** A tap of the attack input, holding it, and letting go after that. */
  normal(c: BodyContext, aim: BodyAim): void;
  charge?(c: BodyContext, aim: BodyAim): void;
  release?(c: BodyContext): void;
  readonly moves: Readonly<Record<string, BodyMove>>;
}

/** One of the columns that the swimmer hunts. */
export interface March {
  readonly node: Object3D;
  readonly pos: Vector3;
  /** The path marker that it has reached, and the point that it makes for. */
  readonly pathIndex: number;
  readonly heading: Flat | null;
  readonly speed: number;
}

/** What bodies read of the stage's script, and ask of it. */
export interface BodyScript {
  marker(name: string): Vector3 | null;
  /** Null where nobody counts them. */
  tridents(): number | null;
  setTridents(count: number): void;
  /** The living ones, and the pick-ups that can be taken. */
  marches(): March[];
  pickUps(): Vector3[];
  hitAround(point: At): void;
}

export interface TransformBodyHost {
  /** The body ends with it at the latest. */
  readonly life: Lifetime;
  readonly player: PlayerController;
  readonly effects: Pick<EffectsManager, "scene" | "load" | "spawn" | "attach">;
  readonly me: PlayerVitals;
  /** The mission's. */
  readonly code: number;
  readonly kaiserLv: number;
  readonly random?: Random;
  stats(): Readonly<Stats>;
  getMonsters(): Pick<MonsterWorld, "byActor"> | null;
  getScript(): BodyScript | null;
  getNav(): CollisionWorld;
  /** The actors of the party, the player's own first. */
  party(): number[];
  target(): MonsterRecord | null;
  clearTarget(): void;
  /** Turns the player to his target. */
  aim(): void;
  /** He cannot act. */
  down(): boolean;
  lastAction(): void;
  say(text: string): void;
  sendHit(monster: MonsterRecord, damage: number, ko: number): void;
  effectHit(monster: MonsterRecord, amount: number, ko: number): void;
  applyStatus(monster: MonsterRecord, name: string, lv: number, time: number): void;
  hasDot(monster: MonsterRecord, name: string): boolean;
  mark(monster: MonsterRecord, payload: MonsterStatusPayload): void;
  hurtSelf(amount: number): void;
  /** Without the prefix that says that a body does it. */
  sendAction(name: string, clip: string | null, phase: 0 | 1, points?: readonly At[]): void;
  sendMove(speed?: number): void;
  sendEvent(code: number, value: number): void;
  ramp(name: string, timing: readonly [number, number, number, number]): void;
}
