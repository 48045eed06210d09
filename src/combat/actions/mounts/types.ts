// What the mounts' actions are given by the mission. Types only.
import type { Vector3 } from "three";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EffectsManager } from "../../../world/fx/manager";
import type { Mount } from "../../../world/mounts/mounts";
import type { PlayerController } from "../../../world/player/controller";
import type { Arena } from "../../arena/arena";
import type { LobBodies } from "../../arena/lobs";
import type { Mate } from "../../bodies";
import type { SupportPayload } from "../../buffs/payloads";
import type { Foe } from "../../hero-api";

/** The player or another one, with whatever he rides. */
export interface Rider {
  readonly pos: Vector3;
  readonly yaw: number;
  readonly ride: Mount | null;
}

export interface MountContext {
  readonly life: Lifetime;
  readonly player: PlayerController;
  readonly ride: Mount;
  readonly effects: Pick<EffectsManager, "assets" | "disposed" | "spawn" | "resolve">;
  readonly arena: Arena;
  send(name: string, points?: readonly Readonly<Vector3>[], arg?: number | string | null): void;
  say(text: string): void;
  /** Normal attacks are allowed, and the mission has not ended. */
  playing(): boolean;
  /** The player may act now. */
  free(): boolean;
  alive(): boolean;
  jump(): void;
  /** Without an actor it is for the player himself. */
  heal(actor: number | null, payload: SupportPayload): void;
  area(radius: number, height: number, centre: Readonly<Vector3>): Foe[];
  hit(target: Foe, damage: number, ko: number): void;
  /** What another player's shell can strike. */
  bodiesOf(mate: Mate): LobBodies;
}
