// One thing of the map that rays can hit, and the rays themselves. Casting makes no garbage.
import {
  BackSide,
  Box3,
  type BufferGeometry,
  DoubleSide,
  FrontSide,
  type Intersection,
  type Material,
  Matrix4,
  type Mesh,
  Raycaster,
  type Side,
  type SkinnedMesh,
  Triangle,
  Vector3,
} from "three";
import { LocalRay, TriangleTree } from "./triangle-tree";

/** What a ray hit; reused by the next question. */
export interface RayHit {
  readonly object: Mesh;
  readonly distance: number;
  readonly point: Readonly<Vector3>;
  readonly normal: Readonly<Vector3>;
}

/** A ray through the world with a unit direction, and the nearest hit on it so far. */
export class Probe implements RayHit {
  readonly from = new Vector3();
  readonly direction = new Vector3();
  near = 0;
  /** The reach, then the distance of the nearest hit. */
  distance = 0;
  /** Which sides of the surfaces count; null for those that are drawn. */
  side: Side | null = null;
  object!: Mesh;
  hit = false;
  readonly point = new Vector3();
  readonly normal = new Vector3();
}

const trees = new WeakMap<BufferGeometry, TriangleTree>();

/** One tree for each geometry, however many meshes use it. */
function treeOf(geometry: BufferGeometry): TriangleTree {
  let tree = trees.get(geometry);
  if (!tree) {
    tree = new TriangleTree(geometry);
    trees.set(geometry, tree);
  }
  return tree;
}

const localRay = new LocalRay();
const localBox = new Box3();
const localReach = new Vector3();
const shared = new Box3();
const inWorld = new Triangle();

const colliders = new WeakMap<Mesh, Collider>();

/** A mesh that bodies can stand on or bump into. */
export class Collider {
  /** How many colliders have ever moved: who has sorted some by their places sees by it when to look again. */
  static movers = 0;

  readonly box = new Box3();
  /** Lifts and doors move. */
  hasMoved = false;
  private readonly tree: TriangleTree;
  /** The world matrix that the inverse and the box belong to. */
  private readonly seen = new Matrix4();
  private readonly inverse = new Matrix4();

  /** The one collider of a mesh, however many worlds are built on its map. */
  static of(mesh: Mesh): Collider {
    const collider = colliders.get(mesh) ?? new Collider(mesh);
    colliders.set(mesh, collider);
    return collider;
  }

  private constructor(readonly mesh: Mesh) {
    this.tree = treeOf(mesh.geometry);
    this.follow();
    // The mesh tells of its moves, since asking every mesh before every ray costs more than the rays.
    const { updateMatrixWorld, updateWorldMatrix } = mesh;
    mesh.updateMatrixWorld = (force) => {
      updateMatrixWorld.call(mesh, force);
      this.refresh();
    };
    mesh.updateWorldMatrix = (parents, children, force) => {
      const changed = updateWorldMatrix.call(mesh, parents, children, force);
      this.refresh();
      return changed;
    };
  }

  private refresh(): void {
    if (this.mesh.matrixWorld.equals(this.seen)) return;
    if (!this.hasMoved) Collider.movers++;
    this.hasMoved = true;
    this.follow();
  }

  cast(probe: Probe): void {
    const { from, direction, distance } = probe;
    const { min, max } = this.box;
    if (
      apart(from.x, direction.x * distance, min.x, max.x) ||
      apart(from.y, direction.y * distance, min.y, max.y) ||
      apart(from.z, direction.z * distance, min.z, max.z)
    )
      return;
    const side = this.aim(probe);
    const triangle = side === null ? -1 : this.tree.cast(localRay, side);
    if (triangle >= 0) this.takeHit(triangle, probe);
  }

  /** Casts at one triangle alone. */
  castAt(triangle: number, probe: Probe): void {
    const side = this.aim(probe);
    if (side !== null && this.tree.castAt(triangle, localRay, side)) this.takeHit(triangle, probe);
  }

  /** Brings a ray into the mesh's frame, and gives the sides that it can hit. */
  private aim(probe: Probe): Side | null {
    // The direction keeps its length in the mesh's frame, so that distances along the ray stay those of the world.
    localRay.set(probe, this.inverse);
    const { side } = materialOf(this.mesh);
    return probe.side === FrontSide && side === BackSide ? null : (probe.side ?? side);
  }

  private takeHit(triangle: number, probe: Probe): void {
    probe.hit = true;
    probe.distance = localRay.far;
    probe.object = this.mesh;
    const { x, y, z } = this.tree.normal(triangle, probe.normal);
    // Through the transposed inverse, so that the normal stays upright on stretched meshes.
    const m = this.inverse.elements;
    const nx = m[0] * x + m[1] * y + m[2] * z;
    const ny = m[4] * x + m[5] * y + m[6] * z;
    const nz = m[8] * x + m[9] * y + m[10] * z;
    const length = Math.sqrt(nx * nx + ny * ny + nz * nz);
    probe.normal.set(nx / length, ny / length, nz / length);
  }

  /** Whether a test holds for one of the triangles in or near a box. Box and triangles are those of the world. */
  someNear(box: Box3, test: (number: number, triangle: Triangle) => boolean): boolean {
    if (!this.box.intersectsBox(box)) return false;
    const { tree, seen } = this;
    return tree.someNear(boxThrough(shared.copy(box).intersect(this.box), this.inverse), (number) => {
      inWorld.a.fromArray(tree.corners, number * 9).applyMatrix4(seen);
      inWorld.b.fromArray(tree.corners, number * 9 + 3).applyMatrix4(seen);
      inWorld.c.fromArray(tree.corners, number * 9 + 6).applyMatrix4(seen);
      return test(number, inWorld);
    });
  }

  /** False when nothing of the mesh reaches into a box of the world. */
  mayTouch(box: Box3): boolean {
    return this.box.intersectsBox(box) && this.tree.mayTouch(boxThrough(box, this.inverse));
  }

  private follow(): void {
    this.seen.copy(this.mesh.matrixWorld);
    this.inverse.copy(this.seen).invert();
    this.box.copy(this.tree.bounds).applyMatrix4(this.seen);
  }
}

/** The box round a box that has gone through a matrix. By its middle and its reach, which is quicker than by corners. */
function boxThrough({ min, max }: Box3, matrix: Matrix4): Box3 {
  const m = matrix.elements;
  const x = (max.x - min.x) / 2;
  const y = (max.y - min.y) / 2;
  const z = (max.z - min.z) / 2;
  localReach.x = Math.abs(m[0]) * x + Math.abs(m[4]) * y + Math.abs(m[8]) * z;
  localReach.y = Math.abs(m[1]) * x + Math.abs(m[5]) * y + Math.abs(m[9]) * z;
  localReach.z = Math.abs(m[2]) * x + Math.abs(m[6]) * y + Math.abs(m[10]) * z;
  localBox.max.copy(localBox.min.addVectors(min, max).multiplyScalar(0.5).applyMatrix4(matrix));
  return localBox.expandByVector(localReach);
}

/** Whether a stretch from `from` over `way` lies wholly on one side of a range. */
const apart = (from: number, way: number, low: number, high: number): boolean =>
  way > 0 ? from > high || from + way < low : from < low || from + way > high;

export const materialOf = (mesh: Mesh): Material =>
  Array.isArray(mesh.material) ? mesh.material[0] : (mesh.material as Material);

/** Skinned scenery changes its shape, so three.js casts against it as it is now. */
const skinnedCaster = new Raycaster();
const skinnedHits: Intersection[] = [];
const skinnedNormal = new Vector3();

export function castSkinned(meshes: readonly SkinnedMesh[], probe: Probe): void {
  skinnedCaster.ray.origin.copy(probe.from);
  skinnedCaster.ray.direction.copy(probe.direction);
  skinnedCaster.near = probe.near;
  for (const mesh of meshes) {
    skinnedCaster.far = probe.distance;
    skinnedHits.length = 0;
    const material = materialOf(mesh);
    const { side } = material;
    // three.js asks the material which sides count.
    if (probe.side === DoubleSide) material.side = DoubleSide;
    mesh.raycast(skinnedCaster, skinnedHits);
    material.side = side;
    for (const hit of skinnedHits) {
      if (hit.distance > probe.distance || !hit.face) continue;
      skinnedNormal.copy(hit.face.normal).transformDirection(mesh.matrixWorld);
      if (probe.side === FrontSide && skinnedNormal.dot(probe.direction) >= 0) continue;
      probe.hit = true;
      probe.distance = hit.distance;
      probe.object = mesh;
      probe.normal.copy(skinnedNormal);
    }
  }
}
