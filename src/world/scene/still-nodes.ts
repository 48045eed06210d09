// Nearly all nodes of a map never move. Only those that may are brought up to date in each frame.
import { Matrix4, type Object3D, PropertyBinding } from "three";
import { onMoveByHand } from "./by-hand";
import type { LoadedScene } from "./scene";

const isUnder = (node: Object3D | null, above: Object3D): boolean =>
  node !== null && (node === above || isUnder(node.parent, above));

/** Nodes move with the map's clips, with its root, when `willMoveByHand` names them, and when they come later. */
export function keepStill<Loaded extends Pick<LoadedScene, "root" | "animations">>(map: Loaded): Loaded {
  const { root, animations } = map;
  const animated = new Set(
    animations.flatMap(({ tracks }) =>
      tracks.map(({ name }) => PropertyBinding.parseTrackName(name).nodeName),
    ),
  );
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
    if (animated.has(node.name || node.uuid)) add(node);
    node.addEventListener("childadded", onAdded);
    node.addEventListener("childremoved", onRemoved);
  });

  root.updateMatrixWorld = () => {
    root.updateWorldMatrix(false, false, true);
    const nodes = placedAt.equals(root.matrixWorld) ? moving : root.children;
    if (nodes !== moving) placedAt.copy(root.matrixWorld);
    for (let i = 0; i < nodes.length; i += 1) nodes[i].updateMatrixWorld(true);
  };
  return map;
}
