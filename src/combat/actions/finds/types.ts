// What herbs and treasure boxes are given by a mission. Types only.
import type { Vector3 } from "three";
import type { Random } from "../../../core/random";
import type { CollisionWorld } from "../../../world/collision/collision";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { LoadedScene } from "../../../world/scene/scene";

/** The stage on whose map they stand. */
export interface FindGround {
  readonly map: Pick<LoadedScene, "root" | "useProp">;
  readonly nav: Pick<CollisionWorld, "setSolid">;
  readonly life: Lifetime;
}

export interface FindButton {
  /** Null hides it. */
  showOver(point: Readonly<Vector3> | null): void;
  dispose(): void;
}

export interface FindContext {
  readonly player: { readonly pos: Readonly<Vector3> };
  readonly random?: Random;
  /** No cut scene runs. */
  playing(): boolean;
  makeButton(onClick: () => void): FindButton;
  /** Asks the server, which decides what the player gets. */
  send(code: number, position: Vector3, direction: Vector3): void;
}

export interface HerbContext extends FindContext {
  /** He is a rabbit in his own body. */
  rabbit(): boolean;
  has(skill: number): boolean;
  /** The chance as his luck raises it. */
  lck(chance: number): number;
  say(text: string): void;
}

export interface TreasureContext extends FindContext {
  /** He is a cat in his own body. */
  isCat(): boolean;
  fxAt(name: string, position: Vector3): void;
}
