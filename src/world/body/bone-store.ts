// The bone matrices of all posed bodies, in one texture: a single upload a frame, however many bodies there are.
import { type Bone, DataTexture, FloatType, type Matrix4, RGBAFormat, ShaderChunk, Skeleton } from "three";

const floatsPerTexel = 4;
const floatsPerBone = 16;
/** Texels a row; a matrix takes four, and none may run over the edge. */
const width = 128;
const firstRows = 32;

// three.js gives each skeleton a texture of its own, so its shader reads from the start. Ours starts at the texel
// that stands in the bind matrix's last row, which skinning multiplies into nothing and which is 0 for all others. In a
// crowd each body has a number for it.
const fromStart = "int j = int( i ) * 4;";
const fromOwnStart = `
  #ifdef USE_INSTANCING
    int j = int( i ) * 4 + int( firstTexel );
  #else
    int j = int( i ) * 4 + int( bindMatrixInverse[ 0 ][ 3 ] );
  #endif`;
const bones = "uniform highp sampler2D boneTexture;";
const firstTexel = `
  #ifdef USE_INSTANCING
    attribute float firstTexel;
  #endif`;
const { skinning_pars_vertex: usual } = ShaderChunk;
if (!usual.includes(fromStart) || !usual.includes(bones)) throw new Error("the skinning shader has changed");
ShaderChunk.skinning_pars_vertex = usual.replace(fromStart, fromOwnStart).replace(bones, bones + firstTexel);

let matrices = new Float32Array(width * firstRows * floatsPerTexel);
let texture = makeTexture();
let used = 0;
/** Places given back, by their size. */
const vacant = new Map<number, number[]>();
const living = new Set<StoredSkeleton>();

function makeTexture(): DataTexture {
  const rows = matrices.length / width / floatsPerTexel;
  return new DataTexture(matrices, width, rows, RGBAFormat, FloatType);
}

function takePlace(size: number): number {
  const known = vacant.get(size)?.pop();
  if (known !== undefined) return known;
  const place = used;
  used += size;
  if (used > matrices.length) {
    const larger = new Float32Array(matrices.length * 2);
    larger.set(matrices);
    matrices = larger;
    texture.dispose();
    texture = makeTexture();
    for (const skeleton of living) skeleton.move();
  }
  return place;
}

export class StoredSkeleton extends Skeleton {
  /** -1 while it has none. */
  private place = -1;

  constructor(bones: Bone[], boneInverses: Matrix4[]) {
    super(bones, boneInverses);
    this.settle();
  }

  /** Takes a place unless it has one; true when it did. A body that was put aside and comes back has lost its old one. */
  settle(): boolean {
    if (this.place >= 0) return false;
    this.place = takePlace(this.bones.length * floatsPerBone);
    living.add(this);
    this.move();
    return true;
  }

  /** Where its matrices start in the texture. */
  get firstTexel(): number {
    return this.place / floatsPerTexel;
  }

  /** Takes its part of the texture, which is a new one whenever the old one has become too small. */
  move(): void {
    this.boneTexture = texture;
    this.boneMatrices = matrices.subarray(this.place, this.place + this.bones.length * floatsPerBone);
    texture.needsUpdate = true;
  }

  /** To be told after the matrices were written. */
  written(): void {
    texture.needsUpdate = true;
  }

  /** The matrices are written with the pose, not gathered from the bones before each drawing. */
  override update(): void {}

  /** Leaves its place to others. */
  override dispose(): void {
    if (!living.delete(this)) return;
    const size = this.bones.length * floatsPerBone;
    vacant.set(size, [...(vacant.get(size) ?? []), this.place]);
    this.place = -1;
  }
}
