// Answers the questions of walking: how high the ground is, where a step ends, what a ray hits.
import type { Intersection, Mesh, Object3D, Raycaster, Vector3 } from "three";
import type { Flat } from "./space";

export const fixedStep = 1 / 60;
export const stepHeight = 0.6;
export const heroBodyRadius = 0.35;

export declare class CollisionWorld {
  /** True after a `move` in which a wall changed the step. */
  slid: boolean;
  constructor(root: Object3D);
  add(root: Object3D): void;
  addWall(mesh: Mesh): () => void;
  setSolid(node: Object3D, on: boolean): void;
  hitBelow(x: number, z: number, y: number, far: number): Intersection | null;
  surfaceAt(x: number, z: number, y: number, far: number): number | null;
  groundAt(x: number, y: number, z: number): number | null;
  standAt(x: number, y: number, z: number): number;
  move(position: Vector3, step: Readonly<Flat>, lift?: number, keepHeight?: boolean): boolean;
  pick(rayCaster: Raycaster): Intersection | null;
}
