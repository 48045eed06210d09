// What the client uses of playing clips. three.js's own mixers and actions fit, and so do those of heroes, so
// that code which moves bodies need not know which kind it has.
import type { AnimationClip, LoopOnce, LoopRepeat } from "three";

export type LoopMode = typeof LoopOnce | typeof LoopRepeat;

export interface ClipAction {
  time: number;
  timeScale: number;
  weight: number;
  paused: boolean;
  enabled: boolean;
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

export interface ClipMixer {
  timeScale: number;
  update(dt: number): unknown;
  clipAction(clip: AnimationClip): ClipAction;
  stopAllAction(): unknown;
}

export interface PlayOptions {
  /** For ever (the default), or once and then holding the last pose. */
  readonly loop?: boolean;
  /** Seconds in which the clip before gives way. */
  readonly fade?: number;
}
