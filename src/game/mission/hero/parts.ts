// Everything that the local player's modules may name in their options. Each picks what it uses, and asks for a
// part when it needs it: several of them need each other.

import type { Vector3 } from "three";
import type { MountActions } from "../../../combat/actions/mounts/mount-actions";
import type { Mate, PlayerVitals } from "../../../combat/bodies";
import type { BuffRuntime } from "../../../combat/buffs/types";
import type { ChargeController } from "../../../combat/charge/controller";
import type { StatusApi } from "../../../combat/hero-api";
import type { MonsterWorld } from "../../../combat/monsters/types";
import type { PlayerHitHeard } from "../../../combat/relay/party";
import type { PartyLine } from "../../../combat/relay/types";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EffectsManager } from "../../../world/fx/manager";
import type { Mount } from "../../../world/mounts/mounts";
import type { PlayerController } from "../../../world/player/controller";
import type { MotionRun } from "../../../world/player/skill-motion";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Casts } from "../api/casts";
import type { MissionData } from "../data";
import type { MonsterStatuses } from "../fight/monster-statuses";
import type { RaceHookCalls } from "../fight/race-hooks";
import type { Hits, Intake, NormalAttack, Procs } from "../fight/types";
import type { Gates } from "../gates";
import type { Replayed } from "../party/replay";
import type { StatusSync } from "../party/status-sync";
import type { Book, Channel, Cooldowns, Marks, SkillEnv } from "../skills/types";
import type { Things } from "../things/things";
import type { MissionOptions } from "../types";
import type {
  FoesView,
  MatesView,
  ObjectiveView,
  PhaseView,
  Say,
  SidesView,
  StagesView,
  TargetView,
} from "../views";
import type { Action, Controls, Fall, Form, Purse, Respawn, Vitals } from "./types";

/** The running stage script, as far as the player's state concerns it. */
export interface HeroScript {
  send(message: string, argument?: number): void;
  defines(method: string): boolean;
  /** Seconds that the character of a slot number has to wait before he may come back. */
  respawnWait(slot: number): number;
}

/** What takes part in the player's fight, but has a life of its own. Each is absent until somebody provides it. */
export interface Partners {
  pet?: {
    noKo(): boolean;
    /** The damage that it leaves. */
    guard(damage: number): number;
    /** The hit points with which it brings the player back, or 0. */
    revive(): number;
  };
  possession?: {
    hurt(attacker: number, amount: number): void;
    /** True when it takes a hit on the dead player, or his fall, over. */
    heardDead(hit: PlayerHitHeard): boolean;
    falling(): boolean;
    /** The attack button of somebody who steers a monster. */
    press(): void;
    holdMind: StatusApi["holdMind"];
    takeMimic: StatusApi["takeMimic"];
  };
  /** Shows the hidden boxes around a point, for so many seconds. */
  treasure?: { awareness(from: Vector3, radius: number, seconds: number): void };
  changeCharacter?(slot: CharacterSlot): Promise<boolean>;
  /** Shows an item's effect on the player, to the party too. */
  itemEffect?(id: number): void;
  rumble?(strong: number, weak: number, milliseconds: number): void;
}

/** Skills that go on after their fire step. */
export interface LongRuns {
  flameTurret(env: SkillEnv): void;
  kingKaiser(): void;
  stall(): void;
  nightmare: StatusApi["nightmare"];
  openRemoteStall(mate: Mate, run: MotionRun): void;
  closeRemoteStall(actor: number): void;
}

export interface HeroParts {
  readonly options: MissionOptions;
  readonly life: Lifetime;
  readonly say: Say;
  readonly data: MissionData;
  readonly phase: PhaseView;
  readonly line: PartyLine;
  readonly sides: SidesView;
  readonly mates: MatesView;
  readonly stages: StagesView;
  readonly objective: ObjectiveView;
  readonly effects: EffectsManager;
  readonly player: PlayerController;
  readonly ride: Mount;
  readonly target: TargetView;
  readonly foes: FoesView;
  readonly buffs: BuffRuntime;
  readonly monsters: MonsterWorld | null;
  readonly statusSync: StatusSync;
  readonly heroScript: HeroScript | null;
  readonly partners: Partners;
  readonly hooks: RaceHookCalls;
  readonly casts: Casts;
  readonly things: Things;
  readonly statuses: MonsterStatuses;

  readonly gates: Gates;
  readonly purse: Purse;
  readonly form: Form;
  readonly book: Book;
  readonly cooldowns: Cooldowns;
  readonly marks: Marks;
  readonly action: Action;
  readonly controls: Controls;
  readonly vitals: Vitals;
  readonly me: PlayerVitals;
  readonly fall: Fall;
  readonly respawn: Respawn;
  readonly channel: Channel;
  readonly hits: Hits;
  readonly intake: Intake;
  readonly procs: Procs;
  readonly attack: NormalAttack;
  readonly charge: ChargeController;
  readonly mountActions: MountActions;
  readonly longRuns: LongRuns;
  /** Shows what another player does in the body that he wears. */
  replayBody(replayed: Replayed, action: string): void;
  relook(): Promise<void>;
}

export type Needs<Names extends keyof HeroParts> = Pick<HeroParts, Names>;
