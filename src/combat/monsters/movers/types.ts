// What the monsters keep that move by rules of their own. Types only.
import type { BufferGeometry, Mesh, MeshBasicMaterial, Object3D, Quaternion, Vector3 } from "three";

export interface Serpent {
  /** The body's nodes from the neck on, each with its turn at rest as seen from the root. */
  readonly parts: readonly { readonly node: Object3D; readonly rest: Quaternion }[];
  /** Where the head has been, newest first. */
  readonly trail: Vector3[];
  next: number;
  readonly dir: Vector3;
  readonly aim: Vector3;
  lungeUntil: number;
  lungeReady: number;
  readonly lungeTo: Vector3;
  /** When each part of it may hit each player again. */
  readonly touched: Map<number, number>;
  readonly last: Vector3;
}

export interface Flight {
  on: boolean;
  /** The next waypoint, and where this leg began. */
  at: number;
  readonly from: Vector3;
  speed: number;
  /** The hit points at take-off. */
  hp: number;
  until: number;
  checkAt: number;
  readyAt: number;
  /** Since when it has had a target. */
  since: number | null;
}

export interface MoverFields {
  serpent?: Serpent;
  flight?: Flight;
  ball?: { readonly v: Vector3; goalAt: number };
  melt?: { readonly parts: readonly (Object3D | undefined)[]; stage: number };
  swallow?: { readonly by: number; readonly until: number } | null;
  /** A steam pipe bursts at this time. */
  fuseAt?: number;
  fuseShown?: number;
  steam?: Mesh<BufferGeometry, MeshBasicMaterial>;
  steamAt?: number;
  exploded?: boolean;
}
