// Puts the owner's own body on a mount: his meshes and gear, moved by the mount's rider skeleton.
import { type Bone, type Object3D, Skeleton, SkinnedMesh } from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { isBone, isSkinned } from "./node-kinds";

/** Names are unique in a file, so each race's bones carry a number there. */
const bareName = (name: string): string => name.replace(/_\d+$/, "");

/** A copy of a body's mesh that the rider's bones move; null when they lack one of its bones. */
function bindCopy(mesh: SkinnedMesh, bones: ReadonlyMap<string, Bone>): SkinnedMesh | null {
  const own: Bone[] = [];
  for (const { name } of mesh.skeleton.bones) {
    const bone = bones.get(name);
    if (!bone) return null;
    own.push(bone);
  }
  const copy = new SkinnedMesh(mesh.geometry, mesh.material);
  copy.frustumCulled = false;
  copy.castShadow = mesh.castShadow;
  copy.bind(new Skeleton(own, mesh.skeleton.boneInverses), mesh.bindMatrix);
  return copy;
}

/** Seats the body of an avatar. Answers what it added to the mount; nothing when the bones don't fit. */
export function bindRiderToOwnerSkeleton(rider: SkinnedMesh, avatarRoot: Object3D): Object3D[] {
  const bones = new Map(rider.skeleton.bones.map((bone) => [bareName(bone.name), bone]));
  const bodies: SkinnedMesh[] = [];
  const gear: [Bone, Object3D][] = [];
  avatarRoot.traverse((node) => {
    if (isSkinned(node)) {
      const copy = bindCopy(node, bones);
      if (copy) bodies.push(copy);
    }
    const seat = isBone(node) && bones.get(node.name);
    if (seat) for (const child of node.children) if (!isBone(child)) gear.push([seat, child]);
  });
  if (bodies.length === 0) return [];
  const added: Object3D[] = [...bodies];
  for (const body of bodies) rider.parent?.add(body);
  for (const [seat, child] of gear) {
    const copy = clone(child);
    seat.add(copy);
    added.push(copy);
  }
  return added;
}

/**
 * A mount's file may bring a skeleton for a rider of each race, on a mesh that shows nothing. Those of the other races
 * would only cost time in every frame.
 */
export function dropIdleRiders(mount: Object3D, riders: readonly SkinnedMesh[]): void {
  const idle: SkinnedMesh[] = [];
  mount.traverse((node) => {
    if (isSkinned(node) && !riders.includes(node) && showsNothing(node)) idle.push(node);
  });
  for (const mesh of idle) {
    const { bones } = mesh.skeleton;
    mesh.removeFromParent();
    for (const bone of bones) if (!isBone(bone.parent ?? mount)) bone.removeFromParent();
  }
}

const showsNothing = ({ geometry }: SkinnedMesh): boolean =>
  (geometry.index?.count ?? geometry.getAttribute("position")?.count ?? 0) <= 3;
