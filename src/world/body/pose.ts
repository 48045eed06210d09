// Where the joints of one body are now, as plain numbers: a town full of players is posed through here.
import { Matrix4, type Object3D } from "three";
import { BodyMixer } from "./mixer";
import { partsPerJoint, type Rig, rotationAt, scaleAt } from "./rig";

/** How a mesh hangs on its joints; shared by all bodies of one model file. */
export interface Skin {
  /** The mesh's own joint and those that bend it. */
  readonly mesh: number;
  readonly joints: Int16Array;
  /** From the mesh to each joint as the mesh was skinned. */
  readonly inverses: Float32Array;
}

/** A joint that somebody may move by hand. */
interface HeldJoint {
  readonly node: Object3D;
  /** Its parts where no clip moves them: what the hand or a clip that holds them still has written last. */
  readonly own: Float32Array;
  /** What the clips held them at when they were last asked. */
  readonly given: Float32Array;
  /** What the node held when it was last looked at. That may have come from a clip. */
  readonly seen: Float32Array;
}

export class Pose {
  readonly mixer: BodyMixer;
  /** Counts the poses, so that meshes know when to bend. */
  version = 0;
  private readonly parts: Float32Array;
  private readonly scratch: Float32Array;
  /** The nodes that somebody moves by hand, by their joints; null for most bodies. */
  private byHand: Map<number, HeldJoint> | null = null;
  /** One matrix a joint, from the joint to the body. */
  private readonly places: Float32Array;

  constructor(private readonly rig: Rig) {
    this.mixer = new BodyMixer(rig);
    this.parts = rig.rest.slice();
    this.scratch = new Float32Array(this.parts.length);
    this.places = new Float32Array(rig.count * 16);
    for (let joint = 0; joint < rig.count; joint += 1) this.place(joint);
  }

  /** Works the present pose out, unless nothing has moved since the last one. */
  refresh(): void {
    const { mixer, byHand } = this;
    let moved = false;
    if (mixer.stale) {
      mixer.stale = false;
      mixer.waited = 0;
      moved = mixer.writePose(this.parts, this.scratch);
    }
    const isFresh = moved;
    if (byHand) for (const [joint, held] of byHand) moved = this.takeParts(joint, held, isFresh) || moved;
    if (!moved) return;
    const { moving } = this.rig;
    for (let joint = 0; joint < moving.length; joint += 1) if (moving[joint]) this.place(joint);
    this.version += 1;
  }

  /** From now on what is written into the node counts for those of its joint's parts that no clip moves. */
  followNode(joint: number, node: Object3D): void {
    this.byHand ??= new Map();
    if (this.byHand.has(joint)) return;
    this.readParts(joint, node);
    this.rig.letMove(joint);
    const own = this.parts.slice(joint * partsPerJoint, (joint + 1) * partsPerJoint);
    const seen = partsOf(node, new Float32Array(partsPerJoint));
    this.byHand.set(joint, { node, own, given: own.slice(), seen });
  }

  /** True when that has changed the pose. */
  private takeParts(joint: number, { node, own, given, seen }: HeldJoint, isFresh: boolean): boolean {
    const { mixer, parts } = this;
    const at = joint * partsPerJoint;
    let changed = false;
    partsOf(node, written);
    for (let from = 0; from < partsPerJoint; from = nextProperty(from)) {
      if (mixer.moves(at + from)) continue;
      const to = nextProperty(from);
      if (isFresh) takeGiven(parts, at, given, own, from, to);
      let isWritten = false;
      for (let i = from; i < to; i += 1) isWritten ||= written[i] !== seen[i];
      for (let i = from; i < to; i += 1) {
        if (isWritten) own[i] = written[i];
        changed ||= parts[at + i] !== own[i];
        parts[at + i] = own[i];
      }
    }
    seen.set(written);
    return changed;
  }

  /** Gives a node the present place of its joint on the parent. */
  readParts(joint: number, node: Object3D): void {
    this.refresh();
    const at = joint * partsPerJoint;
    node.position.fromArray(this.parts, at);
    node.quaternion.fromArray(this.parts, at + rotationAt).normalize();
    node.scale.fromArray(this.parts, at + scaleAt);
    const held = this.byHand?.get(joint);
    if (held) partsOf(node, held.seen);
  }

  /** A joint's place in the body. */
  readPlace(joint: number, out: Matrix4): Matrix4 {
    return out.fromArray(this.places, joint * 16);
  }

  /** A joint's place in the world, by that of the body. */
  readWorldPlace(joint: number, body: Matrix4, out: Matrix4): void {
    out.multiplyMatrices(body, this.readPlace(joint, inBody));
  }

  /** The matrices that take a mesh's points into the body, for the graphics card. */
  writeBones({ joints, inverses }: Skin, out: Float32Array): void {
    for (let i = 0; i < joints.length; i += 1)
      multiplyPlaces(this.places, joints[i] * 16, inverses, i * 16, out, i * 16);
  }

  isMoving(joint: number): boolean {
    return this.rig.moving[joint] === 1;
  }

  private place(joint: number): void {
    const { parts, places } = this;
    const parent = this.rig.parents[joint];
    writePlace(parts, joint * partsPerJoint, local);
    if (parent < 0) places.set(local, joint * 16);
    else multiplyPlaces(places, parent * 16, local, 0, places, joint * 16);
  }
}

const inBody = new Matrix4();
const local = new Float32Array(16);
const written = new Float32Array(partsPerJoint);

/** A clip that holds a property still gives its value when it starts, and leaves the property alone then. */
function takeGiven(
  parts: Float32Array,
  at: number,
  given: Float32Array,
  own: Float32Array,
  from: number,
  to: number,
): void {
  let isNew = false;
  for (let i = from; i < to; i += 1) isNew ||= given[i] !== parts[at + i];
  if (isNew) for (let i = from; i < to; i += 1) own[i] = given[i] = parts[at + i];
}

const nextProperty = (at: number): number => at + (at === rotationAt ? 4 : 3);

function partsOf({ position, quaternion, scale }: Object3D, out: Float32Array): Float32Array {
  position.toArray(out, 0);
  quaternion.toArray(out, rotationAt);
  scale.toArray(out, scaleAt);
  return out;
}

/** A matrix from position, rotation (of any length) and scale. */
function writePlace(parts: Float32Array, at: number, out: Float32Array): void {
  const x = parts[at + rotationAt];
  const y = parts[at + rotationAt + 1];
  const z = parts[at + rotationAt + 2];
  const w = parts[at + rotationAt + 3];
  const twice = 2 / (x * x + y * y + z * z + w * w);
  const xx = x * x * twice;
  const yy = y * y * twice;
  const zz = z * z * twice;
  const xy = x * y * twice;
  const xz = x * z * twice;
  const yz = y * z * twice;
  const wx = w * x * twice;
  const wy = w * y * twice;
  const wz = w * z * twice;
  const sx = parts[at + scaleAt];
  const sy = parts[at + scaleAt + 1];
  const sz = parts[at + scaleAt + 2];
  out[0] = (1 - yy - zz) * sx;
  out[1] = (xy + wz) * sx;
  out[2] = (xz - wy) * sx;
  out[3] = 0;
  out[4] = (xy - wz) * sy;
  out[5] = (1 - xx - zz) * sy;
  out[6] = (yz + wx) * sy;
  out[7] = 0;
  out[8] = (xz + wy) * sz;
  out[9] = (yz - wx) * sz;
  out[10] = (1 - xx - yy) * sz;
  out[11] = 0;
  out[12] = parts[at];
  out[13] = parts[at + 1];
  out[14] = parts[at + 2];
  out[15] = 1;
}

/** The product of two matrices whose last row is 0 0 0 1. `out` may not be one of the factors' places. */
function multiplyPlaces(
  a: Float32Array,
  aAt: number,
  b: Float32Array,
  bAt: number,
  out: Float32Array,
  outAt: number,
): void {
  const a0 = a[aAt];
  const a1 = a[aAt + 1];
  const a2 = a[aAt + 2];
  const a4 = a[aAt + 4];
  const a5 = a[aAt + 5];
  const a6 = a[aAt + 6];
  const a8 = a[aAt + 8];
  const a9 = a[aAt + 9];
  const a10 = a[aAt + 10];
  for (let column = 0; column < 16; column += 4) {
    const x = b[bAt + column];
    const y = b[bAt + column + 1];
    const z = b[bAt + column + 2];
    out[outAt + column] = a0 * x + a4 * y + a8 * z;
    out[outAt + column + 1] = a1 * x + a5 * y + a9 * z;
    out[outAt + column + 2] = a2 * x + a6 * y + a10 * z;
    out[outAt + column + 3] = 0;
  }
  out[outAt + 12] += a[aAt + 12];
  out[outAt + 13] += a[aAt + 13];
  out[outAt + 14] += a[aAt + 14];
  out[outAt + 15] = 1;
}
