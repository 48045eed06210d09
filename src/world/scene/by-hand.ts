// Maps and posed bodies don't look at all their nodes in every frame. Whoever will move one by hand says so here.
// The matrices of the others may be old, so ask a node for its place with `getWorldPosition`.
import type { Object3D } from "three";

const listeners = new WeakMap<Object3D, (node: Object3D) => void>();

/** Lets a root hear of the nodes below it that are moved by hand. */
export function onMoveByHand(root: Object3D, listener: (node: Object3D) => void): void {
  listeners.set(root, listener);
}

/** From now on, what is written into the node's position, rotation and scale is seen. */
export function willMoveByHand(node: Object3D): void {
  for (let above: Object3D | null = node; above; above = above.parent) listeners.get(above)?.(node);
}
