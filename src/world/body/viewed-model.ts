// A root whose model rests while no camera sees it: it isn't drawn, and its nodes stay where they were.
import { type Camera, Frustum, Group, LOD, Matrix4, Sphere, Vector3 } from "three";

/** Room for outstretched weapons and for the shadow, in heights and in metres. */
export const reachInHeights = 1.2;
const reachMargin = 2;

/** How long a pose may wait, in seconds times the body's share of the picture: far bodies hardly move in a frame. */
const poseDelay = 0.0036;
const longestDelay = 0.1;

/** The seconds after which a body of some share of the picture's height needs a new pose. */
export const poseWait = (share: number): number => Math.min(longestDelay, poseDelay / share);

export class ViewedModel extends LOD {
  /**
   * What is shown; switched off while the renderer has nothing to do in it. Hang things that must always count, such as
   * name tags, on the root itself.
   */
  readonly model = new Group();
  /** Metres from the feet to the top. */
  height = 1;
  /** Metres from the middle to the farthest part in any pose, for a body that is longer than high. */
  reach = 0;
  private isInView = true;

  constructor() {
    super();
    this.add(this.model);
  }

  override updateMatrixWorld(force?: boolean): void {
    if (this.matrixAutoUpdate) this.updateMatrix();
    if (this.matrixWorldNeedsUpdate || force) {
      if (this.matrixWorldAutoUpdate) {
        if (this.parent) this.matrixWorld.multiplyMatrices(this.parent.matrixWorld, this.matrix);
        else this.matrixWorld.copy(this.matrix);
      }
      this.matrixWorldNeedsUpdate = false;
    }
    // The model's nodes follow when they are drawn, or when somebody asks one for its place.
    for (let i = 0; i < this.children.length; i += 1)
      if (this.children[i] !== this.model) this.children[i].updateMatrixWorld(true);
  }

  /** Called by the renderer before it looks at the model, which is when there is something to decide. */
  override update(camera: Camera): void {
    const share = this.shareOfView(camera);
    this.model.visible = this.isInView = share > 0;
    if (share > 0) this.follow(share);
  }

  /** Rays pass a resting model, whose meshes are still where it was last seen. */
  override raycast(): boolean {
    return this.isInView;
  }

  /** An ordinary model as it is now. */
  override clone(recursive?: boolean): this {
    return new Group().copy(this as unknown as Group, recursive) as unknown as this;
  }

  /** Brings the model up to date for being drawn at a share of the picture's height. */
  protected follow(_share: number): void {
    this.model.updateMatrixWorld(true);
  }

  /** Whether something may be seen of the model although it is out of view itself. */
  protected reachesFar(): boolean {
    return false;
  }

  /** How much of the picture's height the model takes up; 0 out of view. */
  private shareOfView(camera: Camera): number {
    const size = this.matrixWorld.getMaxScaleOnAxis();
    ball.center.set(0, this.height / 2, 0).applyMatrix4(this.matrixWorld);
    ball.radius = size * (Math.max(this.height * reachInHeights, this.reach) + reachMargin);
    if (!viewOf(camera).intersectsSphere(ball) && !this.reachesFar()) return 0;
    const { elements } = camera.projectionMatrix;
    const isFlat = elements[15] === 1;
    const distance = isFlat ? 1 : ball.center.distanceTo(eye.setFromMatrixPosition(camera.matrixWorld));
    return (size * this.height * elements[5]) / Math.max(distance, 0.1);
  }
}

const ball = new Sphere();
const eye = new Vector3();
const frustum = new Frustum();
const frustumMatrix = new Matrix4();
const cameraMatrix = new Matrix4();

/** What a camera sees. All models ask for the same one, one after the other. */
function viewOf(camera: Camera): Frustum {
  cameraMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
  if (!cameraMatrix.equals(frustumMatrix)) {
    frustumMatrix.copy(cameraMatrix);
    frustum.setFromProjectionMatrix(cameraMatrix, camera.coordinateSystem, camera.reversedDepth);
  }
  return frustum;
}
