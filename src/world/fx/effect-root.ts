// The copy of a prefab that a live effect is made of. Most effects stand still, and little moves inside them, so the
// matrices of their nodes are worked out only when they change.
import { Object3D } from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { onMoveByHand } from "../scene/by-hand";
import { isSkinned } from "../scene/node-kinds";

/** A top node that looks only after what moves below it while it stands in the scene as it did in the last frame. */
export class EffectRoot extends Object3D {
  /** The nodes below it that `willMoveByHand` has named. */
  private readonly moving: Object3D[] = [];
  /** Something foreign hangs in it, which may do anything. */
  private hasGuests = false;
  /** Nothing of it will be seen again. */
  isSpent = false;
  /** The matrices below it were worked out for `pose`. */
  private isPlaced = false;
  private readonly pose = new Array<number>(10).fill(Number.NaN);

  constructor(private readonly scene: Object3D) {
    super();
    onMoveByHand(this, (node) => {
      if (!node.matrixAutoUpdate) this.moving.push(node);
      node.matrixAutoUpdate = true;
    });
  }

  /** From now on, whatever is added is none of its own. */
  watchForGuests(): void {
    const onGuest = (): void => {
      this.hasGuests = true;
      this.isPlaced = this.isSpent = false;
    };
    this.traverse((node) => node.addEventListener("childadded", onGuest));
  }

  /** For when its last part has ended. What hangs on a body or a script's object may be hidden only for a while. */
  checkSpent(): void {
    this.isSpent = this.parent === this.scene && !this.hasGuests && !this.children.some(showsSomething);
  }

  private rests(): boolean {
    if (!this.isPlaced || this.parent !== this.scene) return false;
    const { pose, position, quaternion, scale } = this;
    // biome-ignore format: one vector a line
    return (
      pose[0] === position.x && pose[1] === position.y && pose[2] === position.z &&
      pose[3] === scale.x && pose[4] === scale.y && pose[5] === scale.z &&
      pose[6] === quaternion.x && pose[7] === quaternion.y && pose[8] === quaternion.z && pose[9] === quaternion.w
    );
  }

  override updateMatrixWorld(): void {
    if (this.isSpent) return;
    if (this.rests()) {
      for (let i = 0; i < this.moving.length; i += 1) this.moving[i].updateMatrixWorld(true);
      return;
    }
    super.updateMatrixWorld(true);
    this.isPlaced = !this.hasGuests && this.parent === this.scene;
    if (!this.isPlaced) return;
    this.position.toArray(this.pose, 0);
    this.scale.toArray(this.pose, 3);
    this.quaternion.toArray(this.pose, 6);
  }

  override updateWorldMatrix(parents: boolean, children: boolean, force?: boolean): boolean {
    // Who measures a box asks each node alone, from the top down, and a frozen one doesn't know that its parent moved.
    const whole = children || !parents;
    if (!whole && this.rests()) return false;
    this.isPlaced = false;
    return super.updateWorldMatrix(parents, whole, force);
  }
}

const showsSomething = (node: Object3D): boolean =>
  node.visible && (isDrawn(node) || node.children.some(showsSomething));

/** Models, lights and the like, as against the nodes that only hold others. */
const isDrawn = (node: Object3D): boolean => node.type !== "Object3D" && node.type !== "Group";

/** A copy for the scene. One with a skeleton, or with a model at its top, is left as three.js makes it. */
export function copyPrefab(prefab: Object3D, scene: Object3D): Object3D {
  if (prefab.type !== "Object3D" || hasSkeleton(prefab)) return clone(prefab);
  const root = new EffectRoot(scene).copy(prefab);
  for (const child of root.children) child.traverse(freeze);
  return root;
}

const hasSkeleton = (node: Object3D): boolean => isSkinned(node) || node.children.some(hasSkeleton);

function freeze(node: Object3D): void {
  node.updateMatrix();
  node.matrixAutoUpdate = false;
}
