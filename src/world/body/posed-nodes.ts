// The nodes of a posed body. To the rest of the client they are bones and skinned meshes like any others: asked for
// their place they give the present one, and a copy of them is an ordinary skeleton.
import { Bone, Matrix4, Mesh, SkinnedMesh, type Vector3, Vector4 } from "three";
import { StoredSkeleton } from "./bone-store";
import { joinCrowd } from "./crowd";
import type { Pose, Skin } from "./pose";

export class PosedBone extends Bone {
  constructor(
    private readonly body: Pose,
    private readonly joint: number,
  ) {
    super();
  }

  override updateMatrix(): void {
    this.body.readParts(this.joint, this);
    super.updateMatrix();
  }

  override clone(recursive?: boolean): this {
    this.updateMatrix();
    return new Bone().copy(this, recursive) as this;
  }
}

/** A mesh without bones of its own: it moves as a whole. */
export class PosedPart extends Mesh {
  constructor(
    source: Mesh,
    private readonly body: Pose,
    private readonly joint: number,
  ) {
    super(source.geometry, source.material);
  }

  override updateMatrix(): void {
    this.body.readParts(this.joint, this);
    super.updateMatrix();
  }

  override clone(recursive?: boolean): this {
    this.updateMatrix();
    return new Mesh().copy(this, recursive) as this;
  }
}

/** A mesh that bends with its bones. */
export class PosedMesh extends SkinnedMesh {
  declare skeleton: StoredSkeleton;
  /** The pose that the mesh is bent to, -1 before the first; null when it follows bones that somebody else moves. */
  private bent: number | null = -1;
  private isInCrowd = false;

  constructor(
    private readonly source: SkinnedMesh,
    private readonly body: Pose,
    private readonly skin: Skin,
  ) {
    super(source.geometry, source.material);
    this.bindMatrix.copy(source.bindMatrix);
    this.boundingSphere = source.boundingSphere;
  }

  override updateMatrix(): void {
    this.body.readParts(this.skin.mesh, this);
    super.updateMatrix();
  }

  /** Takes the bones, once all of them are made. */
  takeBones(bones: Bone[], inverses: Matrix4[]): void {
    this.skeleton = new StoredSkeleton(bones, inverses);
    this.bend();
  }

  /** Brings the skin to the present pose. */
  bend(): void {
    const { body, skeleton, skin } = this;
    const isNew = skeleton.settle() || this.bent === -1;
    if (!isNew && this.bent === body.version) return;
    this.bent = body.version;
    if (skeleton.boneMatrices) body.writeBones(skin, skeleton.boneMatrices);
    skeleton.written();
    if (!isNew && !body.isMoving(skin.mesh)) return;
    // The bones' matrices lead into the body, and drawing wants the mesh's own frame.
    body.readPlace(skin.mesh, this.bindMatrixInverse).invert();
    this.bindMatrixInverse.elements[3] = skeleton.firstTexel;
  }

  /** Follows bones that somebody else moves through the world. */
  bendToLedBones(body: Matrix4): void {
    if (this.skeleton.settle()) this.bindMatrixInverse.elements[3] = this.skeleton.firstTexel;
    const { bones, boneInverses, boneMatrices } = this.skeleton;
    if (!boneMatrices) return;
    fromWorld.copy(body).invert();
    bones.forEach((bone, i) => {
      bent
        .multiplyMatrices(fromWorld, bone.matrixWorld)
        .multiply(boneInverses[i])
        .toArray(boneMatrices, i * 16);
    });
    this.bent = null;
    this.skeleton.written();
  }

  /** Lets the mesh be drawn with others of its kind; false when it must be drawn by itself. To be told for each picture. */
  gather(body: Matrix4): boolean {
    this.isInCrowd = joinCrowd(this.source, this, this.skeleton, body);
    return this.isInCrowd;
  }

  /** What the renderer asks before it draws the mesh by itself. */
  override intersectsFrustum(): boolean {
    return !this.isInCrowd;
  }

  override updateMatrixWorld(force?: boolean): void {
    const { bindMatrixInverse } = this;
    kept.copy(bindMatrixInverse);
    super.updateMatrixWorld(force);
    bindMatrixInverse.copy(kept);
  }

  override applyBoneTransform(index: number, target: Vector3): Vector3;
  override applyBoneTransform(index: number, target: Vector4): Vector4;
  override applyBoneTransform(index: number, target: Vector3 | Vector4): Vector3 | Vector4 {
    if (this.bent !== null) {
      this.body.refresh();
      this.bend();
    }
    const { skinIndex, skinWeight } = this.geometry.attributes;
    const isDirection = target instanceof Vector4;
    point.set(target.x, target.y, target.z, isDirection ? target.w : 1).applyMatrix4(this.bindMatrix);
    sum.set(0, 0, 0, 0);
    const bones = this.skeleton.boneMatrices ?? [];
    for (let i = 0; i < 4; i += 1) {
      const weight = skinWeight.getComponent(index, i);
      if (weight === 0) continue;
      bent.fromArray(bones, skinIndex.getComponent(index, i) * 16);
      sum.addScaledVector(part.copy(point).applyMatrix4(bent), weight);
    }
    sum.applyMatrix4(this.bindMatrixInverse);
    return isDirection ? target.copy(sum) : target.set(sum.x, sum.y, sum.z);
  }

  override clone(recursive?: boolean): this {
    return new SkinnedMesh().copy(this, recursive) as this;
  }
}

const fromWorld = new Matrix4();
const bent = new Matrix4();
const kept = new Matrix4();
const point = new Vector4();
const part = new Vector4();
const sum = new Vector4();
