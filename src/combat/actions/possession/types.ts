// What mind control, mimicry and the black servant are given by a mission. Types only.
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EffectsManager } from "../../../world/fx/manager";
import type { EffectOwner } from "../../../world/fx/types";
import type { PlayerController } from "../../../world/player/controller";
import type { Flat } from "../../../world/space";
import type { Mate, PlayerVitals, Target } from "../../bodies";
import type { BuffRuntime } from "../../buffs/types";
import type { ChargeController } from "../../charge/controller";
import type { PressName } from "../../charge/types";
import type { StatusApi } from "../../hero-api";
import type { MonsterWorld, PlayerEntry } from "../../monsters/types";
import type { PlayerLook } from "../../relay/hands";
import type { PartyLine } from "../../relay/types";

/** The player's own character, for the script that drives him as a servant. */
export interface ServantAiContext {
  readonly assets: string;
  readonly player: Pick<PlayerController, "pos" | "yaw" | "turnTo" | "face" | "avatar">;
  readonly me: Pick<PlayerVitals, "hp" | "maxHp" | "sp" | "mp" | "maxMp">;
  race(): string;
  level(): number;
  myActor(): number;
  side(): number;
  runSpeed(): number;
  /** "ko" is knocked down; "attack" is any motion, cast or charge. */
  state(): "dead" | "ko" | "attack" | "free";
  command(): string;
  /** Seconds until the skill, or "nAttack", is ready. */
  timeout(name: string): number;
  status(name: string): { readonly lv: number; readonly left: number } | null;
  learned(skill: number): boolean;
  gameState(): number;
  /** Those who stand, himself too, each with his side as `team`. */
  players(): readonly PlayerEntry[];
  /** The facing is in script axes. */
  aiSkill(name: string, level: number, actor: number, cast: boolean, facing: Readonly<Flat> | null): void;
  grandMark(): boolean;
}

export interface PossessionContext extends Pick<StatusApi, "markFoes" | "endStatus"> {
  readonly life: Lifetime;
  readonly line: PartyLine;
  readonly player: PlayerController;
  readonly effects: Pick<EffectsManager, "spawn">;
  readonly caster: EffectOwner;
  readonly support: Pick<BuffRuntime, "find" | "afflict" | "unbuff" | "summons">;
  readonly charge: Pick<ChargeController, "drive" | "cancel">;
  readonly me: PlayerVitals;
  readonly remotes: { readonly byActor: ReadonlyMap<number, Mate>; readonly all: readonly Mate[] };
  getMonsters(): MonsterWorld | null;
  name(): string;
  ended(): boolean;
  say(text: string): void;
  sendAction(action: string, clip: string): void;
  /** Whether another player is known to carry the status. */
  carries(mate: Mate, status: string): boolean;

  // The player's hands
  /** The chosen target while it can be one. */
  target(): Target;
  lockOn(actor: number): void;
  /** A text field has the keys. */
  typing(): boolean;
  /** The attack button; while it is on, nobody else gets it. */
  takeButton(send: (press: PressName) => void): { on: boolean };

  // Mimicry
  /** Hides his body from everybody for so many seconds, or shows it again. */
  hide(on: boolean, seconds?: number): void;
  /** His hit points are gone: he dies, unless something saves him. */
  perish(): void;
  myLook(): PlayerLook | null;
  mimicHero(look: PlayerLook, seconds: number, wanted: () => boolean): Promise<boolean>;
  mimicBack(fell: boolean): void;

  readonly servant: {
    raise(): void;
    /** He is dead again, and is offered what the fallen are offered. */
    fall(): void;
    readonly ai: ServantAiContext;
  };
}
