// A body that stands about with a hundred others: it is posed only when it is drawn, near ones for every frame and far
// ones less often. To everybody else it looks like an ordinary skinned model.
import {
  type AnimationMixer,
  type Bone,
  Box3,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  type SkinnedMesh,
  Sphere,
  Vector3,
} from "three";
import { onMoveByHand } from "../scene/by-hand";
import { isMesh, isSkinned } from "../scene/node-kinds";
import type { BodyMixer } from "./mixer";
import { Pose, type Skin } from "./pose";
import { PosedBone, PosedMesh, PosedPart } from "./posed-nodes";
import { Rig } from "./rig";
import { poseWait, reachInHeights, ViewedModel } from "./viewed-model";

/** What the bodies of one model file share. */
export interface BodyTemplate {
  /** All nodes below the file's scene, parents first. */
  readonly joints: readonly Object3D[];
  readonly rig: Rig;
  readonly skins: ReadonlyMap<Object3D, Skin>;
  /** The height of a body at rest, once one was measured. */
  top?: number;
}

export function bodyTemplate(scene: Object3D): BodyTemplate {
  const joints: Object3D[] = [];
  scene.traverse((node) => {
    if (node !== scene) joints.push(node);
  });
  const skins = new Map<Object3D, Skin>();
  for (const node of joints) {
    if (!isSkinned(node)) continue;
    const { bones, boneInverses } = node.skeleton;
    skins.set(node, {
      mesh: joints.indexOf(node),
      joints: Int16Array.from(bones, (bone) => joints.indexOf(bone)),
      inverses: Float32Array.from(boneInverses.flatMap(({ elements }) => elements)),
    });
  }
  return { joints, rig: Rig.of(joints), skins };
}

type Joint = PosedBone | PosedPart | PosedMesh;

// Loops that run for every body in every frame count by hand: walking a list makes garbage until it is compiled.

/** The root of a body: its model is a copy of the file's, all of whose nodes take their places from one pose. */
export class PosedBody extends ViewedModel {
  readonly mixer: BodyMixer;
  /** Mixers of what hangs on the body and moves by itself; they go on when somebody looks. */
  readonly followers: AnimationMixer[] = [];
  private readonly pose: Pose;
  private readonly joints: readonly Joint[];
  private readonly skins: readonly PosedMesh[];
  /** How many meshes it has, with those that don't bend. */
  private readonly meshes: number;
  /** The joints that need a place in the world: the meshes, and those that something hangs on. The model is -1. */
  private placed: number[] = [];
  /** What is worn, or hangs on the body for a while; null when that has changed. */
  private hung: Object3D[] | null = null;
  private readonly firstBone: Bone | undefined;
  private worn = 0;

  /** A copy of the file's model, all in one material or else in the file's own. */
  constructor(
    private readonly template: BodyTemplate,
    material?: Material,
  ) {
    super();
    const { joints, rig, skins } = template;
    this.pose = new Pose(rig);
    this.mixer = this.pose.mixer;
    this.joints = joints.map((node, joint) => copyJoint(node, joint, this.pose, skins.get(node)));
    const copyOf = (node: Object3D | null): Object3D =>
      this.joints[node ? joints.indexOf(node) : -1] ?? this.model;
    for (const node of joints) copyOf(node.parent).add(copyOf(node));
    const forgetHung = (): void => {
      this.hung = null;
    };
    for (const node of [this.model, ...this.joints] as Object3D[]) {
      node.addEventListener("childadded", forgetHung);
      node.addEventListener("childremoved", forgetHung);
    }
    onMoveByHand(this, (node) => {
      const joint = this.joints.indexOf(node as Joint);
      if (joint >= 0) this.pose.followNode(joint, node);
    });
    this.skins = this.joints.filter((node) => node instanceof PosedMesh);
    this.meshes = this.joints.filter(isMesh).length;
    for (const [source, skin] of skins) {
      const bones = Array.from(skin.joints, (joint) => this.joints[joint] as Bone);
      (copyOf(source) as PosedMesh).takeBones(bones, (source as SkinnedMesh).skeleton.boneInverses);
    }
    this.firstBone = this.skins[0]?.skeleton.bones[0];
    for (const node of this.joints) {
      if (node instanceof PosedBone) continue;
      if (material) node.material = material;
      node.castShadow = true;
      // A mesh that bends says itself whether it is drawn.
      node.frustumCulled = node instanceof PosedMesh;
    }
  }

  /** To be told once everything worn is in its place, while the body stands at the world's origin. */
  dressed(): void {
    this.updateWorldMatrix(false, true);
    this.template.top ??= Math.max(...this.joints.map(topOf));
    this.height = this.template.top;
    const worn = this.findHung();
    for (const node of worn) this.height = Math.max(this.height, measured.setFromObject(node, true).max.y);
    this.worn = worn.length;
    const sphere = new Sphere(new Vector3(0, this.height / 2, 0), this.height * reachInHeights);
    // Rays are tested against it in the mesh's own frame, which may count in other units.
    for (const mesh of this.skins)
      mesh.boundingSphere = sphere.clone().applyMatrix4(intoMesh.copy(mesh.matrixWorld).invert());
  }

  protected override follow(share: number): void {
    const { mixer, pose, joints, skins, matrixWorld } = this;
    const led = this.isLed();
    if (mixer.waited >= poseWait(share)) {
      pose.refresh();
      for (let i = 0; i < this.followers.length; i += 1) this.followers[i].setTime(mixer.seconds);
    }
    /** The meshes that the renderer needn't look at: hidden ones, and those that are drawn with their kin. */
    let settled = 0;
    for (let i = 0; i < skins.length; i += 1) {
      if (led) skins[i].bendToLedBones(matrixWorld);
      else if (skins[i].visible) skins[i].bend();
      if (!this.shows(skins[i]) || skins[i].gather(matrixWorld)) settled += 1;
    }
    const hung = this.hung ?? this.findHung();
    for (let i = 0; i < this.placed.length; i += 1) {
      const joint = this.placed[i];
      if (joint < 0) this.model.matrixWorld.copy(matrixWorld);
      else if (!led || !(joints[joint] instanceof PosedBone))
        pose.readWorldPlace(joint, matrixWorld, joints[joint].matrixWorld);
    }
    for (let i = 0; i < hung.length; i += 1) hung[i].updateMatrixWorld(true);
    // Else the renderer would look at every joint, once for the picture and once for the shadows.
    this.model.visible = hung.length > 0 || settled < this.meshes;
  }

  /** Whether nothing from a node up to the model is switched off. */
  private shows(node: Object3D): boolean {
    for (let at: Object3D | null = node; at && at !== this.model; at = at.parent)
      if (!at.visible) return false;
    return true;
  }

  private findHung(): Object3D[] {
    const own = new Set<Object3D>(this.joints);
    const hung: Object3D[] = [];
    this.placed = [];
    [this.model, ...this.joints].forEach((node, i) => {
      const others = node.children.filter((child) => !own.has(child));
      hung.push(...others);
      if (others.length > 0 || isMesh(node)) this.placed.push(i - 1);
    });
    this.hung = hung;
    return hung;
  }

  /** Whether somebody else moves the bones through the world, and wants them left alone. */
  private isLed(): boolean {
    return this.firstBone !== undefined && !this.firstBone.matrixWorldAutoUpdate;
  }

  /** An effect that hangs on the body may reach far beyond it, and led bones are anywhere. */
  protected override reachesFar(): boolean {
    return this.isLed() || (this.hung ?? this.findHung()).length > this.worn;
  }
}

const measured = new Box3();
const intoMesh = new Matrix4();

/** The top of a mesh in its present pose; of no height for a joint that isn't drawn. */
function topOf(joint: Joint): number {
  if (joint instanceof PosedBone) return 0;
  if (joint instanceof PosedPart) return measured.copy(boxOf(joint)).applyMatrix4(joint.matrixWorld).max.y;
  joint.computeBoundingBox();
  const top = measured.copy(joint.boundingBox ?? boxOf(joint)).applyMatrix4(joint.matrixWorld).max.y;
  // Other poses have other boxes, and rays would be tested against this one.
  joint.boundingBox = null;
  return top;
}

function boxOf({ geometry }: Mesh): Box3 {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  return geometry.boundingBox ?? new Box3();
}

function copyJoint(node: Object3D, joint: number, pose: Pose, skin: Skin | undefined): Joint {
  const copy = skin
    ? new PosedMesh(node as SkinnedMesh, pose, skin)
    : isMesh(node)
      ? new PosedPart(node, pose, joint)
      : new PosedBone(pose, joint);
  copy.name = node.name;
  copy.visible = node.visible;
  copy.receiveShadow = node.receiveShadow;
  copy.userData = { ...node.userData };
  copy.position.copy(node.position);
  copy.quaternion.copy(node.quaternion);
  copy.scale.copy(node.scale);
  return copy;
}
