// Everything that the local player's modules may name in their options. Each picks what it uses, and asks for a
// part when it needs it: several of them need each other.

import type { MountActions } from "../../../combat/actions/mounts/mount-actions";
import type { PetAbilityDriver } from "../../../combat/actions/pets/driver";
import type { PossessionController } from "../../../combat/actions/possession/controller";
import type { Mate, PlayerVitals } from "../../../combat/bodies";
import type { BuffRuntime } from "../../../combat/buffs/types";
import type { ChargeController } from "../../../combat/charge/controller";
import type { StatusApi } from "../../../combat/hero-api";
import type { UseEffectBroadcaster } from "../../../combat/items/use-effects";
import type { MonsterWorld } from "../../../combat/monsters/types";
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
import type { CatchUp } from "../party/catch-up";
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
  /** Seconds that the account's first character (1), or another, has to wait before he may come back. */
  respawnWait(place: number): number;
}

/** Skills that go on after their fire step. */
export interface LongRuns {
  flameTurret(env: SkillEnv): void;
  kingKaiser(): void;
  stall(): void;
  nightmare: StatusApi["nightmare"];
  openRemoteStall(mate: Mate, run: MotionRun): void;
  hasRemoteStall(actor: number): boolean;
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
  readonly catchUp: CatchUp;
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
  readonly petAbilities: Pick<PetAbilityDriver, "guard" | "noKo" | "revive">;
  readonly possession: PossessionController;
  /** Shows an item's effect on somebody, to the party too. */
  readonly itemFx: UseEffectBroadcaster;
  readonly longRuns: LongRuns;
  /** True when the player is that character now. */
  changeCharacter(slot: CharacterSlot): Promise<boolean>;
  /** Shows what another player does in the body that he wears. */
  replayBody(replayed: Replayed, action: string): void;
  relook(): Promise<void>;
}

export type Needs<Names extends keyof HeroParts> = Pick<HeroParts, Names>;
