// The visual effects of a town, and the town as special items see it while they play in it.
import { DoubleSide, Object3D, Quaternion, type Scene, Vector3 } from "three";
import { pageClock } from "../../../core/clock";
import { config } from "../../../core/config";
import type { UpdateCallback } from "../../../world/engine/frame-loop";
import { EffectsManager } from "../../../world/fx/manager";
import type { LiveEffect } from "../../../world/fx/types";
import { mountFxHooks } from "../../../world/mounts/mounts";
import { PlayerController } from "../../../world/player/controller";
import type { Client, TownRecord } from "../client";
import type { Entry } from "../place-entry";

/** Farther from the camera, nobody feels a mount land. */
const shakeReach = 20;

/** Gives the effects of the town that is being built. Most visits need none, so they are made on first use. */
export function townEffects({ engine }: Client, { scope }: Entry): () => EffectsManager {
  let effects: EffectsManager | null = null;
  return () => {
    if (effects) return effects;
    const made = new EffectsManager(engine, config.assetBase);
    scope.add(() => made.dispose());
    effects = made;
    return made;
  };
}

/** Lets mounts show their effects in whatever place is shown, and shake the player's camera. */
export function hookMountEffects({ engine, state }: Client): void {
  mountFxHooks.get = () => state.mission?.effects ?? state.town?.effects() ?? null;
  mountFxHooks.shake = (amount, point) => {
    if (engine.camera.position.distanceTo(point) < shakeReach) PlayerController.current?.shake(amount);
  };
}

/** Whose item plays. */
export interface ItemUser {
  readonly me: boolean;
  readonly actor: number;
  readonly ally: boolean;
}

/** What a special item finds where it plays. In a town there is nobody to hit and nothing to win. */
export interface ItemWorld {
  /** Spawns an effect; turned about the vertical when a yaw is given. */
  fx(key: string, name: string, position: Readonly<Vector3>, yaw?: number | null): void;
  /** Hangs an effect on an object that moves by itself. */
  body(key: string, name: string, holder: Object3D): Promise<LiveEffect | null>;
  readonly scene: Scene;
  onFrame(fn: UpdateCallback): () => void;
  /** The world that the item plays in has ended. */
  gone(): boolean;
  later(seconds: number, fn: () => void): void;
  /** Seconds. */
  now(): number;
  /** Whether the item has consequences. */
  readonly mission: boolean;
  alive(): boolean;
  foes(): readonly never[];
  ours(): readonly never[];
  players(): readonly never[];
  hit(): void;
  status(): void;
  give(): void;
  message(): void;
  /** The first point of ground or wall on a ray. */
  ray(origin: Readonly<Vector3>, direction: Readonly<Vector3>, far: number): Vector3 | null;
  touch(): null;
  readonly rangeMod: number;
  readonly stats: Readonly<Record<string, number>>;
  readonly user: ItemUser;
  /** The town's number. */
  readonly code: number;
}

const nobody = (): readonly never[] => [];
const nothing = (): void => {};

export function townSkillContext({ engine, state }: Client, town: TownRecord, user: ItemUser): ItemWorld {
  const gone = (): boolean => state.town !== town;
  return {
    fx(key, name, position, yaw = null) {
      const turned = yaw === null ? null : new Quaternion().setFromAxisAngle(Object3D.DEFAULT_UP, yaw);
      void town.effects().spawn(key, name, position, turned);
    },
    body: (key, name, holder) => town.effects().attach(key, name, holder, { still: true }),
    scene: engine.scene,
    onFrame: (fn) => engine.onUpdate(fn),
    gone,
    later(seconds, fn) {
      pageClock.setTimeout(() => {
        if (!gone()) fn();
      }, seconds * 1000);
    },
    now: () => pageClock.now() / 1000,
    mission: false,
    alive: () => true,
    foes: nobody,
    ours: nobody,
    players: nobody,
    hit: nothing,
    status: nothing,
    give: nothing,
    message: nothing,
    ray(origin, direction, far) {
      const from = new Vector3().copy(origin);
      const to = new Vector3().copy(direction).setLength(far).add(from);
      return town.nav.surfaceBetween(from, to, DoubleSide)?.point.clone() ?? null;
    },
    touch: () => null,
    rangeMod: 1,
    stats: {},
    user,
    code: town.id,
  };
}
