// The joints that the bodies of one kind share, and their clips: sampled once, then played by all of them.
import {
  type AnimationClip,
  type Interpolant,
  type KeyframeTrack,
  type Object3D,
  PropertyBinding,
} from "three";

/** Numbers that place one joint: position, rotation, scale. */
export const partsPerJoint = 10;
export const rotationAt = 3;
export const scaleAt = 7;

/** Where the numbers of an animated property stand, and how many they are. */
const properties: ReadonlyMap<string, readonly [at: number, size: number]> = new Map([
  ["position", [0, 3]],
  ["quaternion", [rotationAt, 4]],
  ["scale", [scaleAt, 3]],
]);

/** Where the property starts that a number of a pose belongs to. */
function propertyOf(at: number): number {
  const part = at % partsPerJoint;
  return at - part + (part >= scaleAt ? scaleAt : part >= rotationAt ? rotationAt : 0);
}

/** Poses a second. Between two of them a body moves in a straight line, which nobody sees at this rate. */
const posesPerSecond = 30;

export interface SampledClip {
  readonly duration: number;
  /** The last pose's index. */
  readonly last: number;
  /** The first pose. Most of its numbers hold for the whole clip. */
  readonly first: Float32Array;
  /** Where those stand that don't, and what they are in the first pose, in the second, and so on. */
  readonly changing: Uint32Array;
  readonly values: Float32Array;
  /** Where in a pose the properties start that change while it plays. */
  readonly moved: ReadonlySet<number>;
}

export class Rig {
  readonly count: number;
  /** Each joint's parent, which stands before it; -1 below the body itself. */
  readonly parents: Int16Array;
  /** 1 for the joints that a clip or a hand has ever moved in the body; the others are placed only once. */
  readonly moving: Uint8Array;
  private readonly sampled = new WeakMap<AnimationClip, SampledClip>();

  private constructor(
    private readonly names: readonly string[],
    parents: readonly number[],
    readonly rest: Float32Array,
  ) {
    this.count = names.length;
    this.parents = Int16Array.from(parents);
    this.moving = new Uint8Array(this.count);
  }

  private static readonly known = new Map<string, Rig>();

  /** The rig of a model's nodes. Models whose nodes have equal names and places share one, and so its clips. */
  static of(nodes: readonly Object3D[]): Rig {
    const names = nodes.map(({ name }) => name);
    const parents = nodes.map(({ parent }) => (parent ? nodes.indexOf(parent) : -1));
    const rest = new Float32Array(nodes.length * partsPerJoint);
    nodes.forEach((node, i) => {
      node.position.toArray(rest, i * partsPerJoint);
      node.quaternion.toArray(rest, i * partsPerJoint + rotationAt);
      node.scale.toArray(rest, i * partsPerJoint + scaleAt);
    });
    const key = [names, parents, [...rest].map((value) => value.toFixed(4))].join("|");
    let rig = Rig.known.get(key);
    if (!rig) {
      rig = new Rig(names, parents, rest);
      Rig.known.set(key, rig);
    }
    return rig;
  }

  /** A joint moves from now on, and so do all below it. */
  letMove(joint: number): void {
    this.moving[joint] = 1;
    for (let i = joint + 1; i < this.count; i += 1) if (this.moving[this.parents[i]]) this.moving[i] = 1;
  }

  sample(clip: AnimationClip): SampledClip {
    let sampled = this.sampled.get(clip);
    if (!sampled) {
      sampled = this.sampleAll(clip);
      this.sampled.set(clip, sampled);
    }
    return sampled;
  }

  private sampleAll({ tracks, duration }: AnimationClip): SampledClip {
    // A length that is a hair too long must not put the poses between the clip's own keys.
    const last = Math.max(1, Math.ceil(duration * posesPerSecond - 0.001));
    const size = this.rest.length;
    const poses = new Float32Array((last + 1) * size);
    for (let pose = 0; pose <= last; pose += 1) poses.set(this.rest, pose * size);
    for (const track of tracks) {
      const { nodeName, propertyName } = PropertyBinding.parseTrackName(track.name);
      const joint = this.names.indexOf(nodeName ?? "");
      const property = properties.get(propertyName);
      if (joint < 0 || !property) continue;
      const curve = curveOf(track);
      const at = joint * partsPerJoint + property[0];
      this.letMove(joint);
      for (let pose = 0; pose <= last; pose += 1)
        poses.set(curve.evaluate((pose / last) * duration), pose * size + at);
    }
    for (let pose = 1; pose <= last; pose += 1) alignRotations(poses, pose * size, (pose - 1) * size, size);
    const packed = packPoses(poses, size);
    return { duration, last, moved: new Set(Array.from(packed.changing, propertyOf)), ...packed };
  }
}

function packPoses(poses: Float32Array, size: number): Pick<SampledClip, "first" | "changing" | "values"> {
  const first = poses.slice(0, size);
  const changes = new Uint8Array(size);
  for (let i = size; i < poses.length; i += 1) if (poses[i] !== first[i % size]) changes[i % size] = 1;
  const changing = Uint32Array.from(changes.keys()).filter((at) => changes[at]);
  return { first, changing, values: poses.filter((_, i) => changes[i % size]) };
}

/** three.js gives each track this function, but doesn't tell the types of it. */
const curveOf = (track: KeyframeTrack): Interpolant =>
  (track as KeyframeTrack & { createInterpolant(): Interpolant }).createInterpolant();

/** A rotation has two opposite forms. Taking the one nearer to the pose before lets poses be blended as numbers. */
function alignRotations(poses: Float32Array, at: number, before: number, size: number): void {
  for (let i = rotationAt; i < size; i += partsPerJoint) {
    if (likeness(poses, at + i, poses, before + i) >= 0) continue;
    for (let part = 0; part < 4; part += 1) poses[at + i + part] *= -1;
  }
}

/** Above 0 for two rotations in like forms, below 0 in opposite ones. */
const likeness = (a: Float32Array, aAt: number, b: Float32Array, bAt: number): number =>
  a[aAt] * b[bAt] + a[aAt + 1] * b[bAt + 1] + a[aAt + 2] * b[bAt + 2] + a[aAt + 3] * b[bAt + 3];

/** Writes the pose of a clip at a time, in place of what was there. */
export function writePose(clip: SampledClip, time: number, out: Float32Array): void {
  const { duration, last, changing, values } = clip;
  const size = changing.length;
  const at = duration > 0 ? Math.min(1, Math.max(0, time / duration)) * last : 0;
  const from = Math.min(last - 1, Math.floor(at));
  const share = at - from;
  const a = from * size;
  const b = a + size;
  out.set(clip.first);
  for (let i = 0; i < size; i += 1)
    out[changing[i]] = values[a + i] + (values[b + i] - values[a + i]) * share;
}

/** Moves a pose towards another by a share of the way. */
export function blendPose(out: Float32Array, towards: Float32Array, share: number): void {
  for (let joint = 0; joint < out.length; joint += partsPerJoint) {
    const r = joint + rotationAt;
    const sign = likeness(out, r, towards, r) < 0 ? -1 : 1;
    for (let i = joint; i < joint + partsPerJoint; i += 1) {
      const turned = i >= r && i < joint + scaleAt ? sign : 1;
      out[i] += (towards[i] * turned - out[i]) * share;
    }
  }
}
