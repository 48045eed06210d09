// The record of all modules of one run. It is filled in the order of `run-mission.ts`, so a module reaches one that is
// built after it only from a callback. Only `run-mission`, `handle`, `frame` and `wiring/` know this record.

import type { MonsterWorld } from "../../combat/monsters/types";
import type { Listeners } from "../../core/listeners";
import type { Lifetime } from "../../world/engine/lifetime";
import type { EffectsManager } from "../../world/fx/manager";
import type { Mount } from "../../world/mounts/mounts";
import type { PetFollower } from "../../world/pets";
import type { PlayerController } from "../../world/player/controller";
import type { RemotePlayers } from "../../world/remotes/remotes";
import type { MissionData } from "./data";
import type { Election } from "./party/election";
import type { Line } from "./party/line";
import type { Mates } from "./party/mates";
import type { Sides } from "./party/sides";
import type { Phase } from "./phase";
import type { EarlyEvents } from "./stage/early-events";
import type { Objective } from "./stage/objective";
import type { Stages } from "./stage/stages";
import type { Targeting } from "./target/target";
import type { MissionOptions } from "./types";
import type { FoesView, Say } from "./views";

export interface Run {
  readonly options: MissionOptions;
  readonly life: Lifetime;
  readonly say: Say;
  data: MissionData;

  // The party
  phase: Phase;
  line: Line;
  sides: Sides;
  remotes: RemotePlayers;
  mates: Mates;
  election: Election;
  /** Called when this client takes the monsters over. */
  readonly onMaster: Listeners;

  // The place
  stages: Stages;
  early: EarlyEvents;
  /** The director of the present stage; none before the first. */
  monsters: MonsterWorld | null;
  objective: Objective;
  effects: EffectsManager;

  // The hero
  player: PlayerController;
  pet: PetFollower;
  ride: Mount;
  target: Targeting;

  // The fight
  foes: FoesView;
}
