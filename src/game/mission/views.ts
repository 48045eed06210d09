// What the owners of a run's party and stages show to the other modules, and the verbs by which they are changed.
// A module's options name only the views that it uses. Never keep what a view gives: ask when needed.
import type { Vector3 } from "three";
import type { Mate, MonsterRecord, SelfTarget, Target } from "../../combat/bodies";
import type { Scope } from "../../core/scope";
import type { CollisionWorld } from "../../world/collision/collision";
import type { Lifetime } from "../../world/engine/lifetime";
import type { SceneEffects } from "../../world/fx/scene-effects";
import type { LoadedScene } from "../../world/scene/scene";
import type { Point } from "../../world/space";

/** A short message in the middle of the screen. */
export type Say = (text: string) => void;

export interface PhaseView {
  /** False until everything of the first stage stands. */
  readonly setUpDone: boolean;
  /** The server has told the result or the failure. */
  readonly finished: boolean;
  readonly hasLeft: boolean;
  /** Finished or left. */
  readonly ended: boolean;
  /** The line is lost, and the run waits for it. */
  readonly held: boolean;
  /** Entered with a resume record, until the first stage's monsters are set up. */
  readonly resuming: boolean;
}

export interface SidesView {
  readonly pvp: boolean;
  readonly teamCount: number;
  /** From 0; -1 for somebody without a team, who in a match only watches. */
  readonly myTeam: number;
  /** The score that wins a match; 0 for none. */
  readonly pvpGoal: number;
  /** Account numbers in slot order, "0" for an empty slot. */
  readonly members: readonly string[];
  /** Whether an account has a place in the game. */
  isMember(uid: number): boolean;
  /** The own side, from 1: the team, unless a status has moved the player. */
  mySide(): number;
  sideOf(mate: Mate): number;
  /** From 0; -1 for none. */
  teamIndexOf(uid: number | string): number;
  isAlly(mate: Mate): boolean;
  /** May be hit: on another side of a match, or marked as everybody's foe. */
  isFoe(mate: Mate): boolean;
}

/** The other players of the game, allies and foes alike. */
export interface MatesView {
  readonly byActor: ReadonlyMap<number, Mate>;
  /** The same players; the list is made anew only when somebody comes or goes. */
  readonly all: readonly Mate[];
  byUid(uid: number | string): Mate | undefined;
  /** The level of a status as last heard: 0 when it isn't on, null without vitals that came after `since` (seconds). */
  heardLevel(mate: Mate, status: string, since?: number): number | null;
  hasStatus(mate: Mate, status: string): boolean;
  onRadar(mate: Mate): boolean;
  /** He has left his knock-down by a skill, and will tell of one more fall that belongs to it. */
  noteSkinShift(mate: Mate): void;
  /** Hears that a script has put another player onto the field. */
  onPlaced(fn: (mate: Mate) => void, life: Scope): void;
}

export interface ElectionView {
  /** This client runs the monsters. */
  readonly master: boolean;
}

/** One stage of a run. What belongs to it is added to its life. */
export interface Stage {
  /** From 0. */
  readonly index: number;
  /** What markers, emitters, interactables and the script are listed under. */
  readonly scene: string;
  /** What the map, the sky and the music are named by. */
  readonly mapName: string;
  readonly map: LoadedScene;
  readonly nav: CollisionWorld;
  readonly emitters: SceneEffects;
  readonly start: Readonly<Vector3>;
  readonly camYaw: number;
  readonly life: Lifetime;
}

export interface StagesView {
  readonly count: number;
  readonly current: Stage;
  /** The next stage is on its way; the current one still stands. */
  readonly loading: boolean;
  /** The party is on another stage, or this client is on its way. */
  readonly behind: boolean;
  /** Asks the whole party, this client too, to go to a stage. */
  announce(index: number, back: boolean): void;
}

export interface ObjectiveView {
  readonly kills: number;
  readonly goal: number;
  /** Names of the monsters that count; "*" at the end matches any rest. Empty when all do. */
  readonly targets: readonly string[];
  readonly protect: readonly string[];
  /** The tier of the monsters. */
  readonly chapter: number;
  /** Counts a monster's death, on every client. */
  countKill(name: string): void;
  /** Shows vitals, score and objective anew. */
  reportStatus(): void;
}

/** The foe players, as the fight's modules ask for them. Every list is a new one. */
export interface FoesView {
  /** `includeDown` keeps those who are knocked down but alive. */
  foePlayers(range: number, front?: boolean, includeDown?: boolean): Mate[];
  /** Those in a trapezoid ahead of the origin; the widths are to each side. */
  rectPlayers(
    origin: Readonly<Point>,
    yaw: number,
    nearWidth: number,
    farWidth: number,
    length: number,
    height: number,
    includeDown?: boolean,
  ): Mate[];
  /** The flat distance from the player, less a monster's radius. */
  gapToPlayer(body: Mate | MonsterRecord): number;
}

export interface TargetView {
  /** May have died since the last frame: see `valid`. */
  readonly current: Target;
  /** The target when it still can be one, else null. */
  readonly valid: Target;
  /** The record that stands for the player as his own target. */
  readonly selfTarget: SelfTarget;
  /** Where the pointer was last, on the page. */
  readonly pointer: Readonly<{ x: number; y: number }> | null;
  setTarget(target: Target): void;
  /** Acts as if that were the target, without showing it. */
  pinned(target: Target, act: () => void): void;
  nextEnemy(): void;
  nextAlly(): void;
  /** Turns to the target in range or, with `pick`, to the nearest enemy. Gives whom the player faces. */
  faceTarget(range: number, pick?: boolean): Mate | MonsterRecord | null;
  /** The yaw that `faceTarget` would turn to. */
  aimYaw(range: number, pick?: boolean): number;
  /** Turns to the target before a skill, for players who have asked for that. */
  autoAim(): void;
}
