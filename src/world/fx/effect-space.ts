// The space that effects are written in, and the ways between it, a node and the camera. It is content space: z has the
// other sign than in the scene. Everything here changes the vector it is given and gives it back.
import { type Camera, Matrix4, type Object3D, Quaternion, Vector3 } from "three";

/** Half a turn about the up axis: a prefab's front is the other way than a body's. */
export const halfTurn: Readonly<Quaternion> = new Quaternion(0, 1, 0, 0);

/** The step between scene and effect space, which is its own inverse. */
export function flipZ(point: Vector3): Vector3 {
  point.z = -point.z;
  return point;
}

/** The rotation of an effect that looks where a body of this rotation looks. */
export const contentFacing = (rotation: Readonly<Quaternion>, out = new Quaternion()): Quaternion =>
  out.copy(rotation).multiply(halfTurn);

/** The camera as the emitters use it, in effect space. */
export class CameraFrame {
  readonly right = new Vector3(1, 0, 0);
  readonly up = new Vector3(0, 1, 0);
  readonly forward = new Vector3(0, 0, 1);
  readonly position = new Vector3();

  read(camera: Camera): this {
    camera.updateWorldMatrix(true, false);
    const { matrixWorld } = camera;
    flipZ(this.right.setFromMatrixColumn(matrixWorld, 0).normalize());
    flipZ(this.up.setFromMatrixColumn(matrixWorld, 1).normalize());
    flipZ(this.forward.setFromMatrixColumn(matrixWorld, 2).normalize().negate());
    flipZ(this.position.setFromMatrixPosition(matrixWorld));
    return this;
  }
}

/** A world matrix between effect spaces instead of scene spaces: what mixes z with another axis changes its sign. */
function turnMatrix({ elements }: Matrix4): void {
  for (const mixed of mixedWithZ) elements[mixed] = -elements[mixed];
}
const mixedWithZ = [2, 6, 8, 9, 11, 14] as const;

/**
 * The way between a node's own space and the world, as it is now. One is used again and again, and works out only what it
 * is asked for: most emitters ask for nothing in most frames.
 */
export class NodeSpace {
  private node: Object3D | null = null;
  private isDrawn = false;
  private readonly out = new Matrix4();
  private isOutKnown = false;
  private readonly back = new Matrix4();
  private isBackKnown = false;
  private readonly turn = new Quaternion();
  private readonly turnBack = new Quaternion();
  private isTurnKnown = false;
  private readonly place = new Vector3();
  private readonly upward = new Vector3();

  /** `isDrawn` when the node's place in the world is known to be the present one. */
  read(node: Object3D, isDrawn = false): void {
    this.node = node;
    this.isDrawn = isDrawn;
    this.isOutKnown = this.isBackKnown = this.isTurnKnown = false;
  }

  private findOut(): Matrix4 {
    if (this.isOutKnown || !this.node) return this.out;
    this.isOutKnown = true;
    if (!this.isDrawn) this.node.updateWorldMatrix(true, false);
    turnMatrix(this.out.copy(this.node.matrixWorld));
    return this.out;
  }

  private findTurn(): void {
    if (this.isTurnKnown || !this.node) return;
    this.isTurnKnown = true;
    this.findOut();
    const { x, y, z, w } = worldRotation(this.node, this.turn);
    this.turn.set(-x, -y, z, w);
    this.turnBack.copy(this.turn).conjugate();
  }

  /** The world's place of the node. */
  get position(): Vector3 {
    return this.place.setFromMatrixPosition(this.findOut());
  }

  /** Where the node's own up axis points. */
  get up(): Vector3 {
    return this.toWorldDir(this.upward.set(0, 1, 0));
  }

  toWorldPoint(point: Vector3): Vector3 {
    return point.applyMatrix4(this.findOut());
  }

  toLocalPoint(point: Vector3): Vector3 {
    if (!this.isBackKnown) {
      this.isBackKnown = true;
      this.back.copy(this.findOut()).invert();
    }
    return point.applyMatrix4(this.back);
  }

  /** Directions are turned, never scaled. */
  toWorldDir(direction: Vector3): Vector3 {
    this.findTurn();
    return direction.applyQuaternion(this.turn);
  }

  toLocalDir(direction: Vector3): Vector3 {
    this.findTurn();
    return direction.applyQuaternion(this.turnBack);
  }
}

const place = new Vector3();
const size = new Vector3();

/** The rotation of a node in the scene whose world matrix is up to date, also of one that is scaled to nothing. */
export function worldRotation(node: Object3D, out: Quaternion): Quaternion {
  if (node.matrixWorld.determinantAffine() !== 0) {
    node.matrixWorld.decompose(place, out, size);
    return out;
  }
  out.copy(node.quaternion);
  for (let above = node.parent; above; above = above.parent) out.premultiply(above.quaternion);
  return out;
}

/** The smallest scale of a node in the world, along any axis. */
export function smallestScale({ matrixWorld }: Object3D): number {
  let smallest = Number.POSITIVE_INFINITY;
  for (const column of [0, 1, 2])
    smallest = Math.min(smallest, place.setFromMatrixColumn(matrixWorld, column).length());
  return smallest;
}
