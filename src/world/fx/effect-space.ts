// The space that effects are written in, and the ways between it, a node and the camera. It is content space: z has the
// other sign than in the scene. Everything here changes the vector it is given and gives it back.
import { type Camera, Matrix4, Object3D, Quaternion, Vector3 } from "three";

/** The step between scene and effect space, which is its own inverse. */
export function flipZ(point: Vector3): Vector3 {
  point.z = -point.z;
  return point;
}

/** The camera as the emitters use it, in effect space. */
export class CameraFrame {
  readonly right = new Vector3(1, 0, 0);
  readonly up = new Vector3(0, 1, 0);
  readonly forward = new Vector3(0, 0, 1);
  readonly position = new Vector3();
  /** How far off the player stands whom it follows; 0 when it follows nobody. */
  subject = 0;

  read(camera: Camera, subject: Readonly<Vector3> | null = null): this {
    camera.updateWorldMatrix(true, false);
    const { matrixWorld } = camera;
    flipZ(this.right.setFromMatrixColumn(matrixWorld, 0).normalize());
    flipZ(this.up.setFromMatrixColumn(matrixWorld, 1).normalize());
    flipZ(this.forward.setFromMatrixColumn(matrixWorld, 2).normalize().negate());
    this.position.setFromMatrixPosition(matrixWorld);
    this.subject = subject ? this.position.distanceTo(subject) : 0;
    flipZ(this.position);
    return this;
  }
}

/**
 * The way between a node's own space and the world, as it is now. One is used again and again, and works out only what it
 * is asked for: most emitters ask for nothing in most frames.
 */
export class NodeSpace {
  private node = new Object3D();
  private isPlaced = false;
  private readonly back = new Matrix4();
  private isBackKnown = false;
  /** The node's own axes in the scene, each of length 1. */
  private readonly axes = new Matrix4();
  private areAxesKnown = false;
  private readonly place = new Vector3();
  private readonly upward = new Vector3();

  /** `isDrawn` when the node's place in the world is known to be the present one. */
  read(node: Object3D, isDrawn = false): void {
    this.node = node;
    this.isPlaced = isDrawn;
    this.isBackKnown = this.areAxesKnown = false;
  }

  private findMatrix(): Matrix4 {
    if (!this.isPlaced) this.node.updateWorldMatrix(true, false);
    this.isPlaced = true;
    return this.node.matrixWorld;
  }

  private findAxes(): void {
    this.areAxesKnown = true;
    this.findMatrix();
    this.axes.makeRotationFromQuaternion(worldRotation(this.node, turn));
  }

  /** The world's place of the node. */
  get position(): Vector3 {
    return flipZ(this.place.setFromMatrixPosition(this.findMatrix()));
  }

  /** Where the node's own up axis points. */
  get up(): Vector3 {
    return this.toWorldDir(this.upward.set(0, 1, 0));
  }

  toWorldPoint(point: Vector3): Vector3 {
    return flipZ(flipZ(point).applyMatrix4(this.findMatrix()));
  }

  toLocalPoint(point: Vector3): Vector3 {
    if (!this.isBackKnown) this.back.copy(this.findMatrix()).invert();
    this.isBackKnown = true;
    return flipZ(flipZ(point).applyMatrix4(this.back));
  }

  /** Directions are turned, never scaled. */
  toWorldDir(direction: Vector3): Vector3 {
    if (!this.areAxesKnown) this.findAxes();
    const axes = this.axes.elements;
    const { x, y, z } = direction;
    direction.x = axes[0] * x + axes[4] * y - axes[8] * z;
    direction.y = axes[1] * x + axes[5] * y - axes[9] * z;
    direction.z = axes[10] * z - axes[2] * x - axes[6] * y;
    return direction;
  }

  toLocalDir(direction: Vector3, out = direction): Vector3 {
    if (!this.areAxesKnown) this.findAxes();
    const axes = this.axes.elements;
    const { x, y, z } = direction;
    out.x = axes[0] * x + axes[1] * y - axes[2] * z;
    out.y = axes[4] * x + axes[5] * y - axes[6] * z;
    out.z = axes[10] * z - axes[8] * x - axes[9] * y;
    return out;
  }
}

const turn = new Quaternion();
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
