// Nearly all nodes of a map never move. Only those that may are brought up to date in each frame.
import { Matrix4, type Object3D } from "three";
import { onMoveByHand } from "./by-hand";

const isUnder = (node: Object3D | null, above: Object3D): boolean =>
  node !== null && (node === above || isUnder(node.parent, above));

/** Nodes move when they are hung into the map later, when `willMoveByHand` names them, and with the root. */
export function keepStill(root: Object3D): void {
  /** None of them is below another. */
  let moving: Object3D[] = [];
  /** Where the root was when all nodes were last placed. */
  const placedAt = new Matrix4().makeScale(0, 0, 0);

  const add = (node: Object3D): void => {
    if (node === root || moving.some((other) => isUnder(node, other))) return;
    moving = [...moving.filter((other) => !isUnder(other, node)), node];
  };
  const onAdded = ({ child }: { child: Object3D }): void => add(child);
  const onRemoved = ({ child }: { child: Object3D }): void => {
    moving = moving.filter((other) => !isUnder(other, child));
  };
  onMoveByHand(root, add);
  root.traverse((node) => {
    node.addEventListener("childadded", onAdded);
    node.addEventListener("childremoved", onRemoved);
  });

  root.updateMatrixWorld = () => {
    root.updateWorldMatrix(false, false, true);
    const nodes = placedAt.equals(root.matrixWorld) ? moving : root.children;
    if (nodes !== moving) placedAt.copy(root.matrixWorld);
    for (let i = 0; i < nodes.length; i += 1) nodes[i].updateMatrixWorld(true);
  };
}
