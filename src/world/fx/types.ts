// What the files of the effects share: the descriptions that effect files hold, who an effect belongs to, and the small
// interface of the world that its parts see. Types only.
import type { AnimationClip, Object3D, PerspectiveCamera, Quaternion, Vector3 } from "three";
import type { Random } from "../../core/random";
import type { CameraFrame } from "./effect-space";

export type Triple = readonly [x: number, y: number, z: number];
/** Red, green, blue (sRGB) and alpha, from 0 to 1. */
export type Rgba = readonly [r: number, g: number, b: number, a: number];

export interface MaterialSpec {
  readonly shader?: string;
  /** A picture below effects/tex/. */
  readonly tex?: string;
  readonly uv?: readonly [repeatU: number, repeatV: number, offsetU: number, offsetV: number];
  /** Stored at half strength. */
  readonly tint?: Rgba;
  readonly color?: Rgba;
  readonly emission?: Rgba;
}

/** How long an effect lives, and how it follows its owner. */
export interface EffectControl {
  readonly life: number;
  /** Seconds in which the parts play out after the life. */
  readonly afterLife: number;
  readonly followPosition: boolean;
  /** Ends when the owner starts another action. */
  readonly followState: boolean;
  /** 0 none, 1 turns with the owner, 2 to the camera, 3 flat along the camera's view. */
  readonly effectRotationMode: number;
  /** Effect space, metres per second. */
  readonly velocity: Triple;
}

/** A node of a prefab, with its components by name. */
export interface EffectNodeSpec {
  /** Matches `fx` in the properties of the prefab's node. */
  readonly i: number;
  readonly n?: string;
  /** False for a node that is off. */
  readonly a?: boolean;
  readonly m?: MaterialSpec;
  readonly c?: Readonly<Record<string, unknown>>;
  readonly k?: readonly EffectNodeSpec[];
}

export interface EffectSpec {
  readonly control?: EffectControl;
  readonly tree?: EffectNodeSpec;
}

/** One entry of a skill's effect list. Times are seconds, angles degrees, places metres. */
export interface EffectStep {
  readonly t: number;
  readonly dt?: number;
  readonly fx?: string;
  readonly at?: string;
  readonly bone?: string | null;
  readonly boneRot?: boolean;
  readonly rz?: readonly [min: number, max: number];
  readonly off?: Triple;
  readonly aheadLv?: number;
  readonly spread?: number;
  readonly disk?: number;
  readonly ring?: readonly [min: number, max: number];
  readonly yaw?: readonly number[];
  readonly ryaw?: boolean;
  readonly rot?: Triple;
  readonly abs?: Triple;
  readonly life?: number;
  readonly lvs?: readonly number[];
  readonly skill?: number;
  readonly noskill?: number;
  readonly pas?: number;
  readonly need?: string;
  readonly call?: string;
  readonly ramp?: string;
  readonly mask?: string;
  readonly v?: readonly [x: number, y: number, z: number, w: number];
}

/** The effect lists of one effect key, by name. */
export type StepLists = Record<string, EffectStep[]>;

/** Who casts or holds an effect. What he lacks, he cannot do. */
export interface EffectOwner {
  /** Its place and heading are the owner's. */
  readonly root?: Object3D | null;
  /** The player of this page. */
  readonly local?: boolean;
  /** Changes whenever the owner starts another action. */
  state?(): unknown;
  /** Whether a buff or status of that name is active. */
  has?(name: string): boolean;
  hasSkill?(skill: number): boolean;
  /** The level of a passive, 0 for none. */
  pas?(passive: number): number;
  /** The id of the skill motion that runs. */
  motionRun?(): unknown;
}

/** Steps that start later than `after` run only while `on` holds: a channelled skill that still goes on. */
export interface StepHold {
  readonly after: number;
  on(): boolean;
}

/** One moving or drawing part of a live effect. A dead part is no longer ticked. */
export interface EffectPart {
  dead?: boolean;
  /** The node that the part belongs to. */
  readonly node?: Object3D;
  /** Switched off when the effect's life ends. */
  emit?: boolean;
  /** Goes on from the start after each cycle. */
  repeats?: boolean;
  update(dt: number, world: EffectWorld): void;
  dispose?(): void;
}

/** A live effect, as those who started it see it. */
export interface LiveEffect {
  readonly name: string;
  /** The effect key that it was made under. */
  readonly rc: string;
  /** A holder may replace it, to change the life. */
  c: EffectControl;
  readonly root: Object3D;
  /** Seconds since the start. Infinity ends an effect that isn't persistent. */
  t: number;
  readonly parts: readonly EffectPart[];
  /** Hangs on a holder. */
  attached: boolean;
  /** Never ends by its age. */
  persist: boolean;
  readonly disposed: boolean;
  /** The radius of a ring of arrows, set by whoever started it. */
  cage?: number;
  onEnd: (() => void) | null;
  /** Plays a clip of the effect's file once, and holds its last pose. */
  playClip(clip: string): void;
  /** Stops its own clips and gives all that carry its name, for a holder who plays them himself. */
  handOverClips(): Map<string, AnimationClip>;
  /** Called by the manager alone; false when the effect has ended. */
  update(dt: number): boolean;
  /** For those who have taken the effect out of the manager's live ones; the others end by their time. */
  dispose(): void;
}

/** What the parts see of the world around them. */
export interface EffectWorld {
  /** Seconds on the effects' own clock. */
  readonly time: number;
  /** The camera of this frame, in effect space. */
  readonly cam: CameraFrame;
  readonly camera: PerspectiveCamera;
  readonly canvas: HTMLCanvasElement;
  readonly scene: Object3D;
  readonly assets: string;
  readonly random: Random;
  /** The height of the ground below a point of the scene, where there is any. */
  groundBelow?: ((point: Readonly<Vector3>) => number | null) | null;
  spawn(
    key: string,
    name: string,
    position: Readonly<Vector3>,
    rotation?: Readonly<Quaternion> | null,
    owner?: EffectOwner | null,
    target?: Readonly<Vector3> | null,
  ): Promise<LiveEffect | null>;
}
