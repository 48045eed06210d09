// Films a movement: asks for its pose thirty times a second, lets ears and tail follow late, and keeps the frames that matter.
import { Quaternion, Vector3 } from "three";
import type { GlbClip, GlbTrack } from "../kit/glb";
import { type Pose, Poser } from "./pose";
import type { Bone, Joint } from "./skeleton";

export interface Movement {
  /** Seconds. */
  length: number;
  /** Ends as it begins. */
  loop?: boolean;
  /** The pose at a part (0 to 1) of the length, or two poses and how far it is from the first to the second. */
  pose(at: number): Pose | Between;
}

export interface Between {
  from: Pose;
  to: Pose;
  t: number;
}

interface Frame {
  turns: Map<Bone, Quaternion>;
  hips: Vector3;
}

interface Loose {
  bone: Bone;
  /** Where its end lies, seen from its joint. */
  tip: Vector3;
  /** How quickly it comes back (per s) and how much it keeps swinging. */
  pull: number;
  swing: number;
}

/** What may touch the ground: heels, toes, seat, back, chest, the back of the head, its face and crown, knees. */
const touching: readonly (readonly [Bone, number, number, number])[] = [
  ["Foot_L", 0, 0, -0.03], ["Foot_L", 0, 0, 0.1], ["Foot_R", 0, 0, -0.03], ["Foot_R", 0, 0, 0.1],
  ["Hips", 0, -0.095, 0], ["Hips", 0, 0, -0.115], ["Chest", 0, 0.04, -0.11], ["Chest", 0, 0.04, 0.11],
  ["Head", 0, 0.18, -0.19], ["Head", 0, 0.14, 0.2], ["Head", 0, 0.37, 0], ["Shin_L", 0, 0, 0.05], ["Shin_R", 0, 0, 0.05],
]; // biome-ignore format: a table of points

const rate = 30;
/** Degrees and metres that a dropped frame may be off. */
const tolerance = { turn: 2.1 * (Math.PI / 180), move: 0.005 };

export class Camera {
  private readonly poser: Poser;
  private readonly parents: Map<Bone, Bone | "">;
  private readonly places: Map<Bone, Vector3>;

  constructor(
    private readonly skeleton: readonly Joint[],
    /** Metres of the body of height 1. */
    private readonly scale: number,
  ) {
    this.poser = new Poser(skeleton);
    this.parents = new Map(skeleton.map(({ name, parent }) => [name, parent]));
    this.places = new Map(skeleton.map(({ name, at }) => [name, new Vector3(...at)]));
  }

  film(name: string, movement: Movement): GlbClip {
    const count = Math.max(2, Math.round(movement.length * rate)) + 1;
    const frames = Array.from({ length: count }, (_, i) => this.frame(movement.pose(i / (count - 1))));
    for (const loose of this.looseParts())
      this.follow(frames, loose, movement.length / (count - 1), movement.loop ?? false);
    return { name, tracks: this.tracks(frames, movement.length) };
  }

  private frame(pose: Pose | Between): Frame {
    if (!("from" in pose)) {
      const frame = { turns: this.poser.solve(pose), hips: new Vector3(...(pose.shift ?? [0, 0, 0])) };
      return this.ground(frame);
    }
    const [from, to] = [this.poser.solve(pose.from), this.poser.solve(pose.to)];
    const turns = new Map<Bone, Quaternion>();
    for (const bone of new Set([...from.keys(), ...to.keys()]))
      turns.set(
        bone,
        new Quaternion().slerpQuaternions(
          from.get(bone) ?? new Quaternion(),
          to.get(bone) ?? new Quaternion(),
          pose.t,
        ),
      );
    const hips = new Vector3(...(pose.from.shift ?? [0, 0, 0])).lerp(
      new Vector3(...(pose.to.shift ?? [0, 0, 0])),
      pose.t,
    );
    return this.ground({ turns, hips });
  }

  /** Puts the lowest part of the body on the ground; what the pose itself lifts comes on top. */
  private ground(frame: Frame): Frame {
    const place = (bone: Bone) => this.places.get(bone) ?? new Vector3();
    const point = new Vector3();
    let lowest = 1;
    for (const [bone, x, y, z] of touching) {
      const [at, turn] = this.world(frame, bone);
      // Soles lie on the ground at rest; the other points are given from the joint.
      point.set(x, bone.startsWith("Foot") ? -place(bone).y : y, z).applyQuaternion(turn);
      lowest = Math.min(lowest, at.y + point.y - frame.hips.y);
    }
    frame.hips.y -= lowest;
    return frame;
  }

  private looseParts(): Loose[] {
    return [
      { bone: "Ear_L", tip: new Vector3(0.03, 0.25, 0), pull: 260, swing: 0.9 },
      { bone: "Ear_R", tip: new Vector3(-0.03, 0.25, 0), pull: 230, swing: 0.9 },
      { bone: "Tail", tip: new Vector3(0, 0.02, -0.2), pull: 150, swing: 0.89 },
      { bone: "Tail2", tip: new Vector3(0, 0.06, -0.2), pull: 90, swing: 0.9 },
    ];
  }

  /** Where a bone is in the world of one frame. */
  private world(frame: Frame, bone: Bone): [Vector3, Quaternion] {
    const parent = this.parents.get(bone);
    const own = frame.turns.get(bone) ?? new Quaternion();
    const place = this.places.get(bone) ?? new Vector3();
    if (!parent) return [place.clone().add(frame.hips), own.clone()];
    const [at, turn] = this.world(frame, parent);
    const offset = place.clone().sub(this.places.get(parent) ?? new Vector3());
    return [at.add(offset.applyQuaternion(turn)), turn.multiply(own)];
  }

  /** The end of the part is a weight on a spring: it comes after, overshoots a little and settles. */
  private follow(
    frames: readonly Frame[],
    { bone, tip, pull, swing }: Loose,
    step: number,
    loop: boolean,
  ): void {
    const rigid = frames.map((frame) => {
      const [at, turn] = this.world(frame, bone);
      return { at, turn, tip: at.clone().add(tip.clone().applyQuaternion(turn)) };
    });
    const first = rigid[0];
    if (!first) return;
    const now = first.tip.clone();
    const speed = new Vector3();
    const rest = tip.clone().normalize();
    const found: Quaternion[] = [];
    // A loop is run until the end fits the beginning.
    for (let round = loop ? 4 : 1; round > 0; round--) {
      for (let i = round === 4 || !loop ? 0 : 1; i < rigid.length; i++) {
        const frame = rigid[i];
        if (!frame) continue;
        for (let k = 0; k < 3; k++) {
          speed.addScaledVector(frame.tip.clone().sub(now), (pull * step) / 3).multiplyScalar(swing);
          now.addScaledVector(speed, step / 3);
        }
        const way = now.clone().sub(frame.at).applyQuaternion(frame.turn.clone().invert()).normalize();
        const turn = new Quaternion().setFromUnitVectors(rest, way);
        const angle = turn.angleTo(new Quaternion());
        if (angle > 0.6) turn.slerpQuaternions(new Quaternion(), turn.clone(), 0.6 / angle);
        found[i] = turn;
      }
    }
    const last = found.at(-1);
    if (loop && last) found[0] = last;
    frames.forEach(({ turns }, i) => {
      turns.set(bone, (turns.get(bone) ?? new Quaternion()).clone().multiply(found[i] ?? new Quaternion()));
    });
  }

  private tracks(frames: readonly Frame[], length: number): GlbTrack[] {
    const bones = this.skeleton
      .map(({ name }) => name)
      .filter((name) => frames.some(({ turns }) => moved(turns.get(name))));
    const keys = this.keep(frames, bones);
    const times = keys.map((i) => round((i / (frames.length - 1)) * length));
    const out: GlbTrack[] = [];
    for (const bone of bones) {
      const turns = keys.map((i) => frames[i]?.turns.get(bone) ?? new Quaternion());
      const first = turns[0] ?? new Quaternion();
      const still = turns.every((turn) => turn.angleTo(first) < tolerance.turn * 0.6);
      out.push({
        node: bone,
        path: "rotation",
        times: still ? [0] : times,
        values: (still ? [first] : alike(turns)).flatMap((turn) => turn.toArray()),
      });
    }
    if (frames.some(({ hips }) => hips.lengthSq() > 1e-7)) {
      const rest = this.places.get("Hips") ?? new Vector3();
      out.push({
        node: "Hips",
        path: "translation",
        times,
        values: keys.flatMap((i) => {
          const { x, y, z } = rest.clone().add(frames[i]?.hips ?? new Vector3());
          return [x, y, z].map((value) => round(value * this.scale));
        }),
      });
    }
    return out;
  }

  /** The frames from which all others follow closely enough; one list for the whole clip, so that tracks share it. */
  private keep(frames: readonly Frame[], bones: readonly Bone[]): number[] {
    const between = new Quaternion();
    const place = new Vector3();
    const split = (from: number, to: number): number[] => {
      let worst = 1;
      let at = -1;
      for (let i = from + 1; i < to; i++) {
        const t = (i - from) / (to - from);
        for (const bone of bones) {
          const a = frames[from]?.turns.get(bone);
          const b = frames[to]?.turns.get(bone);
          const own = frames[i]?.turns.get(bone);
          if (!a || !b || !own) continue;
          // Ears and tails may be rougher than hands.
          const loose = bone.startsWith("Ear") || bone.startsWith("Tail") ? 2.5 : 1;
          const off = between.slerpQuaternions(a, b, t).angleTo(own) / tolerance.turn / loose;
          if (off > worst) [worst, at] = [off, i];
        }
        place.lerpVectors(frames[from]?.hips ?? place, frames[to]?.hips ?? place, t);
        const off = place.distanceTo(frames[i]?.hips ?? place) / tolerance.move;
        if (off > worst) [worst, at] = [off, i];
      }
      return at === -1 ? [] : [...split(from, at), at, ...split(at, to)];
    };
    return [0, ...split(0, frames.length - 1), frames.length - 1];
  }
}

const moved = (turn: Quaternion | undefined): boolean => turn !== undefined && Math.abs(turn.w) < 0.99995;

const round = (value: number): number => Math.round(value * 1e4) / 1e4;

/** Neighbouring keys on the same side of the sphere, so that players take the short way. */
function alike(turns: readonly Quaternion[]): Quaternion[] {
  const out: Quaternion[] = [];
  for (const turn of turns) {
    const before = out.at(-1);
    const flip = before && before.dot(turn) < 0;
    out.push(flip ? new Quaternion(-turn.x, -turn.y, -turn.z, -turn.w) : turn);
  }
  return out;
}
