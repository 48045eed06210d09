// Player characters: a body from race, look and skin, with its weapons, hat, trinket and clips.
import type { AnimationClip, LoopOnce, LoopPingPong, LoopRepeat, Material, Object3D } from "three";

export type LoopMode = typeof LoopOnce | typeof LoopRepeat | typeof LoopPingPong;

/** What the client uses of a playing clip. The 3D library's own actions fit too, so that any body can be meant. */
export interface ClipAction {
  time: number;
  timeScale: number;
  weight: number;
  paused: boolean;
  enabled: boolean;
  loop: LoopMode;
  clampWhenFinished: boolean;
  getClip(): AnimationClip;
  isRunning(): boolean;
  play(): ClipAction;
  stop(): ClipAction;
  reset(): ClipAction;
  setLoop(mode: LoopMode, repetitions: number): ClipAction;
  fadeIn(seconds: number): ClipAction;
  fadeOut(seconds: number): ClipAction;
  crossFadeFrom(from: ClipAction, seconds: number, warp?: boolean): ClipAction;
}

/** What the client uses of an animation mixer; the 3D library's own fits too. */
export interface ClipMixer {
  timeScale: number;
  update(dt: number): unknown;
  clipAction(clip: AnimationClip): ClipAction;
  stopAllAction(): unknown;
}

export interface PlayOptions {
  readonly loop?: boolean;
  readonly fade?: number;
}

export interface HeroModel {
  /** Holds the armour model as its first child. Ask bones for their place with getWorldPosition and its like. */
  readonly root: Object3D;
  readonly mixer: ClipMixer;
  readonly clips: ReadonlyMap<string, AnimationClip>;
  readonly race: string;
  readonly armor: string;
  readonly skin: number;
  readonly weapon: string | null;
  readonly accessory: string | null;
  readonly trinket: string | null;
  readonly trinketRoot: Object3D | null;
  readonly accRoot: Object3D | null;
  readonly accDefault: Object3D | null;
  /** Metres from the root to the top of the armour. */
  readonly height: number;
  /** What `play` started last. */
  readonly action: ClipAction | null;
  /** Plays a clip by name; null when the model has none of that name. */
  play(name: string, options?: PlayOptions): ClipAction | null;
}

export declare function buildHeroModel(
  assetBase: string,
  race: string | number,
  armor: string,
  skin: number,
  weapon?: string | null,
  accessory?: string | null,
  trinket?: string | null,
): Promise<HeroModel>;
export declare function buildHeroFromLook(
  assetBase: string,
  race: string | number,
  look: string,
  skin: number,
  fashion?: string,
): Promise<HeroModel>;
/** The race's default suit in a skin, for riders; null when it cannot be made. */
export declare function heroSkinMaterial(
  assetBase: string,
  race: string | number,
  skin: number,
): Promise<Material | null>;
export declare function weaponNodes(root: Object3D): Object3D[];
export declare function applyAccessoryVisibility(model: HeroModel, mine: boolean): void;
