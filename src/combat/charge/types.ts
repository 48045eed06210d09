// Charged moves: what a race says about them, and what their controller is given by the mission. Types only.
import type { Camera, Vector3 } from "three";
import type { Lifetime } from "../../world/engine/lifetime";
import type { EffectsManager } from "../../world/fx/manager";
import type { EffectOwner } from "../../world/fx/types";
import type { PlayerController } from "../../world/player/controller";
import type { MotionRun } from "../../world/player/skill-motion";
import type { SkillTimeline } from "../../world/timelines/timelines";
import type { Arena } from "../arena/arena";
import type { HitKind, Mate, MonsterRecord, PlayerVitals, Stats, Target } from "../bodies";
import type { BuffRuntime, HurtOptions } from "../buffs/types";
import type { ScreenApi } from "../hero-api";
import type { MonsterWorld } from "../monsters/types";
import type { MoveArgument } from "../relay/charge";
import type { ChargeMoveContext } from "./context";

export type MoveChoice = readonly [name: string, arg?: MoveArgument];

export interface ChargeMove {
  /** It runs until it is released. */
  readonly charge?: boolean;
  /** The largest argument that an honest player reaches, where the argument counts repetitions. */
  readonly mostArg?: number;
  readonly tl: SkillTimeline | ((c: ChargeMoveContext) => SkillTimeline | null);
  /** Schedules the move's steps. The same body runs for the player and for a peer's replay. */
  run?(c: ChargeMoveContext): void;
}

export interface ChargeRace {
  lv(c: ChargeMoveContext): number;
  /** His charge begins only after a second of rest. The auto battle pauses for it. */
  readonly rests?: true;
  /** A hold has turned into a charge. */
  begin(c: ChargeMoveContext): MoveChoice | null;
  /** `c` is the charging move's own context. */
  release(c: ChargeMoveContext, held: number): MoveChoice | null;
  /** A tap; without an answer it is a normal attack. */
  normal?(c: ChargeMoveContext): MoveChoice | null;
  readonly moves: Readonly<Record<string, ChargeMove>>;
}

/** What the attack button means to whoever is steered or ridden with it. */
export type PressName = "doNormalAttack" | "doBeginCharge" | "doReleaseCharge";

export interface PagePoint {
  readonly clientX: number;
  readonly clientY: number;
}

/** The picture of the sniper scope. */
export interface Sight {
  /** The metres to what it is on, and how full the bar of a dead shot is; null for neither. */
  show(distance: number | null, deadShot: number | null): void;
  dispose(): void;
}

/** An action of another player, with what is known of him. */
export interface PeerAction {
  readonly mate: Mate;
  readonly race: string;
  readonly who: EffectOwner;
  readonly action: string;
  readonly clip: string;
  readonly points: readonly Vector3[];
  readonly arg: number | string | null;
  /** Counts as a new action of his, and plays the timeline on his body. */
  perform(timeline: SkillTimeline): MotionRun | null;
}

export interface ChargeHost {
  readonly life: Lifetime;
  readonly engine: { readonly camera: Camera; readonly canvas: HTMLElement };
  readonly player: PlayerController;
  readonly effects: Pick<EffectsManager, "scene" | "spawn" | "attach" | "hit">;
  readonly caster: EffectOwner;
  readonly arena: Arena;
  readonly support: BuffRuntime;
  readonly me: PlayerVitals;

  // The character
  race(): string;
  level(): number;
  learned(id: number): boolean;
  passive(name: string): number;
  stats(): Readonly<Stats>;
  myActor(): number;
  /** The stage allows charged attacks. */
  allowed(): boolean;
  bodyOrMount(): boolean;
  busy(): boolean;
  idleSince(): number;
  /** Marks a new action. */
  bump(): void;
  ghost(on: boolean): void;
  normalAttack(): void;

  // The others
  monsters(): MonsterWorld | null;
  target(): Target;
  foes(radius: number): Mate[];
  hurt(monster: MonsterRecord, amount: number, options: HurtOptions): void;
  hitFoe(mate: Mate, damage: number, force: Vector3 | null, blow: { ko: number; kind: HitKind }): void;
  monsterStatus(monster: MonsterRecord, name: string): number;
  statusOn(monster: MonsterRecord, name: string, lv: number, seconds: number): void;
  /** What the chameleon's and the panda's skills keep count of too. */
  noteSlain(monster: MonsterRecord): void;
  stackComboPlus(): void;
  sendAction(
    name: string,
    clip: string | null,
    phase: 0 | 1,
    points?: readonly Readonly<Vector3>[],
    level?: number,
  ): void;

  // The screen
  /** Where the pointer was last, on the page. */
  pointer(): Readonly<{ x: number; y: number }> | null;
  /** What lies under a point of the page: a monster's chest, else the map. */
  aimUnder(point: PagePoint): Vector3 | null;
  say(text: string): void;
  showDamage(at: Readonly<Vector3>, value: number | string, kind?: "heal"): void;
  setGems(count: number): void;
  readonly blur: ScreenApi["blur"];
  openSight(): Sight;
}
