// Tells what a node of a scene is. The library's own marks hold for its copies and for our own kinds of meshes, too.
import type { Bone, Mesh, Object3D, SkinnedMesh } from "three";

export const isMesh = (node: Object3D): node is Mesh => (node as Partial<Mesh>).isMesh === true;
export const isSkinned = (node: Object3D): node is SkinnedMesh =>
  (node as Partial<SkinnedMesh>).isSkinnedMesh === true;
export const isBone = (node: Object3D): node is Bone => (node as Partial<Bone>).isBone === true;
