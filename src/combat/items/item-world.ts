// What a special item finds where it plays: a mission, or a town, in which there is nobody to hit. Types only.
import type { Object3D, Scene, Vector3 } from "three";
import type { UpdateCallback } from "../../world/engine/frame-loop";
import type { LiveEffect } from "../../world/fx/types";
import type { Affliction, SupportPayload } from "../buffs/payloads";

/** Whose item plays. */
export interface ItemUser {
  readonly me: boolean;
  readonly actor: number;
  readonly ally: boolean;
}

/** A player or a monster. */
export interface ItemBody {
  readonly pos: Readonly<Vector3>;
  /** The player of this page. */
  readonly me?: boolean;
  /** A player's team as scripts count it. */
  readonly layer?: number;
  readonly hp?: number | null;
  readonly maxHp?: number | null;
}

type At = Readonly<Vector3>;

export interface ItemContext<Body extends ItemBody = ItemBody> {
  /** Spawns an effect; turned about the vertical when a yaw is given. */
  fx(key: string, name: string, position: At, yaw?: number | null): void;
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
  /** Those who stand in an upright cylinder: enemies, the own side, and the players of all sides. */
  foes(centre: At, radius: number, height: number): readonly Body[];
  ours(centre: At, radius: number, height: number): readonly Body[];
  players(centre: At, radius: number, height: number): readonly Body[];
  hit(body: Body, damage: number, ko: number, push?: Vector3): void;
  status(body: Body, status: Affliction): void;
  give(body: Body, payload: SupportPayload): void;
  /** To the stage's script. */
  message(name: string, value: number): void;
  /** The first point of ground or wall on a ray. */
  ray(origin: At, direction: At, far: number): Vector3 | null;
  /** Somebody other than the user whom a point touches. */
  touch(point: At, radius: number, user: ItemUser): object | null;
  readonly rangeMod: number;
  readonly stats: { readonly atk?: number; readonly tal?: number };
  readonly user: ItemUser;
  /** The mission's code or the town's number. */
  readonly code: number;
}
