// Answers the questions of walking on a map: how high the ground is, where a step ends, what a ray hits.

import {
  Box3,
  type DoubleSide,
  FrontSide,
  type Intersection,
  type Mesh,
  type Object3D,
  type Raycaster,
  type SkinnedMesh,
  Vector3,
} from "three";
import { isMesh, isSkinned } from "../scene/node-kinds";
import type { Flat } from "../space";
import { Collider, castSkinned, Probe, type RayHit } from "./collider";
import { anyMayTouch, ColliderGrid } from "./collider-grid";
import { collides, hidesThings, isMarked, isShown, isUnder, wallNormalLimit } from "./collision-rules";

export type { RayHit } from "./collider";

/** Bodies are moved in steps of this many seconds. */
export const fixedStep = 1 / 60;
export const stepHeight = 0.6;
export const heroBodyRadius = 0.35;
export const wallRayHeights = [0.5, 1.4] as const;
export const wallSideOffset = 0.28;

/** Rays to the left and right of the way ahead find walls that run along it, from side to side of this slant. */
const shoulderReach = heroBodyRadius * Math.SQRT2;
const leastBrush = 0.0001;
const mostBrush = 0.9;
const wallRunsOn = 0.5;

/** What is drawn may stick out of its unseen collider by so much. */
const seenWithin = 0.5;
const mostUnseen = 4;

const probeReach = stepHeight + 30;
const groundProbes = [
  [heroBodyRadius / 2, 0],
  [-heroBodyRadius / 2, 0],
  [0, heroBodyRadius / 2],
  [0, -heroBodyRadius / 2],
] as const;

/** Without `Math.hypot`, which makes garbage. */
const lengthOf = ({ x, z }: Readonly<Flat>): number => Math.sqrt(x * x + z * z);

const ifWall = (hit: RayHit | null): RayHit | null =>
  hit && Math.abs(hit.normal.y) < wallNormalLimit ? hit : null;

export class CollisionWorld {
  /** True after a `move` in which a wall changed the step. */
  slid = false;
  private readonly still = new ColliderGrid();
  private skinned: SkinnedMesh[] = [];
  private walls: Collider[] = [];
  /** What is seen but has something else to bump into, or nothing. */
  private readonly scenery = new ColliderGrid();
  private readonly switchedOff = new Map<Object3D, { still: Collider[]; skinned: SkinnedMesh[] }>();
  private readonly probe = new Probe();
  private readonly sight = new Probe();
  private readonly rest: Flat = { x: 0, z: 0 };

  constructor(root: Object3D) {
    this.add(root);
  }

  /** The meshes that ground and wall questions test. */
  get colliders(): Mesh[] {
    return [...this.still.all.map(({ mesh }) => mesh), ...this.skinned];
  }

  add(root: Object3D): void {
    root.updateWorldMatrix(true, true);
    const still = [...this.still.all];
    const scenery = [...this.scenery.all];
    root.traverse((mesh) => {
      if (!isMesh(mesh)) return;
      if (!collides(mesh)) {
        if (!isSkinned(mesh) && hidesThings(mesh)) scenery.push(Collider.of(mesh));
      } else if (isSkinned(mesh) && !isMarked(mesh, "collider")) this.skinned.push(mesh);
      else still.push(Collider.of(mesh));
    });
    this.still.all = still;
    this.scenery.all = scenery;
  }

  /** Adds a mesh that only walkers bump into; returns what takes it away again. */
  addWall(mesh: Mesh): () => void {
    mesh.updateWorldMatrix(true, false);
    const wall = Collider.of(mesh);
    this.walls.push(wall);
    return () => {
      this.walls = this.walls.filter((other) => other !== wall);
    };
  }

  /** Switches the colliders of a door, gate or destroyed thing off and on again. */
  setSolid(node: Object3D, on: boolean): void {
    if (on) {
      const kept = this.switchedOff.get(node);
      this.switchedOff.delete(node);
      this.still.all = [...this.still.all, ...(kept?.still ?? [])];
      this.skinned.push(...(kept?.skinned ?? []));
      return;
    }
    const under = (mesh: Object3D): boolean => isUnder(mesh, node);
    const still = this.still.all.filter(({ mesh }) => under(mesh));
    const skinned = this.skinned.filter(under);
    if (still.length + skinned.length === 0) return;
    const before = this.switchedOff.get(node);
    this.switchedOff.set(node, {
      still: [...(before?.still ?? []), ...still],
      skinned: [...(before?.skinned ?? []), ...skinned],
    });
    this.still.all = this.still.all.filter(({ mesh }) => !under(mesh));
    this.skinned = this.skinned.filter((mesh) => !under(mesh));
  }

  /** Takes the colliders under a node away for good. */
  remove(node: Object3D): void {
    this.setSolid(node, false);
    this.switchedOff.delete(node);
  }

  /** The first thing straight below a point. Mind the order: the height comes last. */
  hitBelow(x: number, z: number, y: number, far: number): RayHit | null {
    return this.castDown(x, z, y, far);
  }

  surfaceAt(x: number, z: number, y: number, far: number): number | null {
    return this.hitBelow(x, z, y, far)?.point.y ?? null;
  }

  /** The ground under a body; none over a hole. */
  groundAt(x: number, y: number, z: number): number | null {
    foot.set(x, y, z);
    return this.putFootDown() ? foot.y : null;
  }

  /** The height to stand at, wherever the nearest ground is. */
  standAt(x: number, y: number, z: number): number {
    return (
      this.groundAt(x, y + 2, z) ??
      this.castDown(x, z, y, 300)?.point.y ??
      this.castDown(x, z, y + 300, 600)?.point.y ??
      y
    );
  }

  /**
   * Moves a body by a step on the ground, sliding along walls; false when it didn't move. A lift raises the wall rays
   * and the search for ground, for jumps; with `keepHeight` the body stays at its height.
   */
  move(position: Vector3, step: Readonly<Flat>, lift = 0, keepHeight = false): boolean {
    this.slid = false;
    if (step.x * step.x + step.z * step.z < 1e-12) return false;
    const { rest } = this;
    rest.x = step.x;
    rest.z = step.z;
    const passes = this.isInTheOpen(position, rest, lift) ? 0 : 3;
    for (let pass = 0; pass < passes; pass += 1) {
      const turned = this.slideAlongWalls(position, rest, lift);
      if (turned === "stuck") return false;
      if (turned === "free") break;
    }
    foot.set(position.x + rest.x, position.y + (keepHeight ? 0 : lift), position.z + rest.z);
    if (!keepHeight && !this.putFootDown()) return false;
    position.set(foot.x, foot.y, foot.z);
    return true;
  }

  /** The first surface from one point to another: of those turned toward the start, of all, or of those drawn. */
  surfaceBetween(
    from: Vector3,
    to: Vector3,
    side: typeof FrontSide | typeof DoubleSide | null,
  ): RayHit | null {
    rayDirection.subVectors(to, from);
    const far = rayDirection.length();
    if (far < 0.001) return null;
    this.probe.side = side;
    const hit = this.cast(from, rayDirection.divideScalar(far), far, false);
    this.probe.side = null;
    return hit;
  }

  /** The first wall that hides one point from another. The borders of a map are walls that nobody sees. */
  wallInView(from: Vector3, to: Vector3): RayHit | null {
    const { probe } = this;
    viewFrom.copy(from);
    for (let i = 0; i < mostUnseen && this.surfaceBetween(viewFrom, to, FrontSide); i += 1) {
      if (isShown(probe.object) || this.isDrawn(probe, to)) {
        probe.distance = probe.point.distanceTo(from);
        return probe;
      }
      viewFrom.copy(probe.point).addScaledVector(probe.direction, 0.01);
    }
    return null;
  }

  /** Whether something is drawn between an unseen collider that a ray has hit and the ray's end. */
  private isDrawn({ point, direction }: Probe, end: Vector3): boolean {
    const { sight } = this;
    sight.from.copy(point).addScaledVector(direction, -seenWithin);
    sight.direction.copy(direction);
    sight.distance = point.distanceTo(end) + 2 * seenWithin;
    sight.side = FrontSide;
    sight.hit = false;
    this.scenery.cast(sight);
    return sight.hit;
  }

  /** The first collider that a ray caster's ray hits, between its near and far. */
  pick(rayCaster: Raycaster): Intersection | null {
    const { ray, near, far } = rayCaster;
    const hit = this.cast(ray.origin, ray.direction, Math.min(far, 1e6), false, near);
    return (
      hit && {
        distance: hit.distance,
        point: hit.point.clone(),
        normal: hit.normal.clone(),
        object: hit.object,
      }
    );
  }

  /** Whether no ray for walls could hit anything in this step. Mostly so, and one question spares eight rays. */
  private isInTheOpen({ x, y, z }: Vector3, step: Readonly<Flat>, lift: number): boolean {
    const reach = Math.abs(step.x) + Math.abs(step.z) + heroBodyRadius + wallSideOffset;
    const { min, max } = surroundings;
    min.set(x - reach, y + lift + wallRayHeights[0] - 0.01, z - reach);
    max.set(x + reach, y + lift + wallRayHeights[1] + 0.01, z + reach);
    return (
      this.skinned.length === 0 &&
      !anyMayTouch(this.walls, surroundings) &&
      !this.still.mayHaveWall(surroundings)
    );
  }

  /** One pass of a move: takes the part of the step that leads into walls out of it. */
  private slideAlongWalls(position: Vector3, rest: Flat, lift: number): "free" | "slid" | "stuck" {
    let slid = false;
    stride.length = lengthOf(rest);
    stride.ux = rest.x / stride.length;
    stride.uz = rest.z / stride.length;
    for (let i = 0; i < wallRayHeights.length; i += 1) {
      stride.at.set(position.x, position.y + (wallRayHeights[i] + lift), position.z);
      const hit = this.wallAhead() ?? this.wallBeside();
      if (!hit) continue;
      const flat = lengthOf(hit.normal);
      const nx = hit.normal.x / flat;
      const nz = hit.normal.z / flat;
      const into = rest.x * nx + rest.z * nz;
      if (into >= 0) continue;
      rest.x -= into * nx;
      rest.z -= into * nz;
      const gap = (position.x + rest.x - hit.point.x) * nx + (position.z + rest.z - hit.point.z) * nz;
      if (gap < heroBodyRadius) {
        rest.x += (heroBodyRadius - gap) * nx;
        rest.z += (heroBodyRadius - gap) * nz;
      }
      this.slid = slid = true;
      if (lengthOf(rest) < 1e-4) return "stuck";
    }
    return slid ? "slid" : "free";
  }

  /** The wall before a body: what the middle ray hits, else what both side rays hit. */
  private wallAhead(): RayHit | null {
    // The second answer overwrites the first, and the one that counts is that of the positive side.
    return this.wallHit(0) ?? (this.wallHit(-1) && this.wallHit(1));
  }

  /**
   * The wall that a body would brush with its shoulder in this step. Rays ahead meet such a wall too late, and the body
   * would sink into it and jump out again. One may still squeeze past a post, which doesn't go on ahead.
   */
  private wallBeside(): RayHit | null {
    const { at, ux, uz, length } = stride;
    for (let side = 1; side >= -1; side -= 2) {
      const hit = this.shoulderHit(side);
      if (!hit) continue;
      const { normal, point } = hit;
      const flat = lengthOf(normal);
      const nx = normal.x / flat;
      const nz = normal.z / flat;
      const into = -(ux * nx + uz * nz);
      const gap = (at.x - point.x) * nx + (at.z - point.z) * nz;
      if (into < leastBrush || into > mostBrush || gap - into * length > heroBodyRadius) continue;
      rayFrom.set(at.x + (ux + into * nx) * wallRunsOn, at.y, at.z + (uz + into * nz) * wallRunsOn);
      if (this.cast(rayFrom, rayDirection.set(-nx, 0, -nz), gap + 0.1, true)) return this.shoulderHit(side);
    }
    return null;
  }

  private shoulderHit(side: number): RayHit | null {
    const { at, ux, uz, length } = stride;
    rayDirection.set((ux - side * uz) * Math.SQRT1_2, 0, (uz + side * ux) * Math.SQRT1_2);
    return ifWall(this.cast(at, rayDirection, length + shoulderReach, true));
  }

  private wallHit(side: number): RayHit | null {
    const { at, ux, uz, length } = stride;
    rayFrom.set(at.x - uz * side * wallSideOffset, at.y, at.z + ux * side * wallSideOffset);
    return ifWall(this.cast(rayFrom, rayDirection.set(ux, 0, uz), length + heroBodyRadius, true));
  }

  /** Brings `foot` to the height of the ground under it; false over a hole. */
  private putFootDown(): boolean {
    const { x, y, z } = foot;
    let found = this.cast(rayFrom.set(x, y + stepHeight, z), down, probeReach, false) !== null;
    if (found) foot.y = this.probe.point.y;
    if (found && foot.y >= y - stepHeight) return true;
    for (const [dx, dz] of groundProbes) {
      const hit = this.castDown(x + dx, z + dz, y + stepHeight, probeReach);
      if (!hit || (found && hit.point.y <= foot.y)) continue;
      foot.y = hit.point.y;
      found = true;
    }
    return found;
  }

  private castDown(x: number, z: number, y: number, far: number): RayHit | null {
    return this.cast(rayFrom.set(x, y, z), down, far, false);
  }

  private cast(from: Vector3, direction: Vector3, far: number, withWalls: boolean, near = 0): RayHit | null {
    const { probe } = this;
    probe.from.set(from.x, from.y, from.z);
    probe.direction.set(direction.x, direction.y, direction.z);
    probe.near = near;
    probe.distance = far;
    probe.hit = false;
    this.still.cast(probe);
    if (withWalls) for (const wall of this.walls) wall.cast(probe);
    if (this.skinned.length > 0) castSkinned(this.skinned, probe);
    if (!probe.hit) return null;
    const { distance } = probe;
    probe.point.set(
      direction.x * distance + from.x,
      direction.y * distance + from.y,
      direction.z * distance + from.z,
    );
    return probe;
  }
}

const surroundings = new Box3();
/** The step that the rays for walls are cast for: where they start, its unit direction and its length. */
const stride = { at: new Vector3(), ux: 0, uz: 0, length: 0 };
const foot = new Vector3();
const viewFrom = new Vector3();
const rayFrom = new Vector3();
const rayDirection = new Vector3();
const down = new Vector3(0, -1, 0);
