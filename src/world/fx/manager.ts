// The one entry to the effects: loads their files, spawns and attaches effects, plays the timed lists of skills, and
// ticks everything that lives. Each town and each mission owns one.
import type { Object3D, PerspectiveCamera, Quaternion, Scene, Vector3 } from "three";
import type { UpdateCallback } from "../frame-loop";
import type { EffectOwner, EffectStep, EffectWorld, LiveEffect, StepHold, StepLists } from "./types";

/** What the effects need of the render engine. */
export interface EffectsEngine {
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  readonly canvas: HTMLCanvasElement;
  onUpdate(fn: UpdateCallback): () => void;
}

export interface AttachOptions {
  /** The holder takes the prefab's own place and rotation. */
  readonly own?: boolean;
  readonly onEnd?: (() => void) | null;
  /** Without the flight that the effect has by itself. */
  readonly still?: boolean;
  /** Whose held item the effect copies. */
  readonly hand?: EffectOwner | null;
}

export interface PlayOptions {
  readonly lv?: number;
  readonly target?: Readonly<Vector3> | null;
  /** Names of effects, ramps and calls to leave out. */
  readonly skip?: ReadonlySet<string> | readonly string[] | null;
  readonly hold?: StepHold | null;
}

export interface ScheduleOptions extends PlayOptions {
  readonly from?: Readonly<Vector3> | null;
  readonly depth?: number;
  readonly t0?: number;
}

/** Lets the owner of the effects take part in some of them. */
export interface EffectHooks {
  onSpawn?: ((key: string, name: string, effect: LiveEffect, owner: EffectOwner | null) => void) | null;
  /** A colour ramp over the whole screen, for the local caster. */
  onRamp?: ((step: EffectStep) => void) | null;
  /** An effect that a step has placed. */
  onPlaced?:
    | ((key: string, name: string, effect: LiveEffect, level: number, caster: EffectOwner) => void)
    | null;
  onBareHit?: ((key: string, skill: string, points: readonly Readonly<Vector3>[]) => void) | null;
  onPotionHit?: ((points: readonly Readonly<Vector3>[], level: number) => void) | null;
}

export declare class EffectsManager implements EffectWorld, EffectHooks {
  constructor(engine: EffectsEngine, assets: string);
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  readonly canvas: HTMLCanvasElement;
  readonly assets: string;
  readonly live: Set<LiveEffect>;
  readonly random: () => number;
  readonly cam: EffectWorld["cam"];
  time: number;
  /** All skills' effect lists by effect key, once they have arrived. */
  table: Readonly<Record<string, StepLists>> | null;
  disposed: boolean;

  spawn(
    key: string,
    name: string,
    position: Readonly<Vector3>,
    rotation?: Readonly<Quaternion> | null,
    owner?: EffectOwner | null,
    target?: Readonly<Vector3> | null,
  ): Promise<LiveEffect | null>;
  attach(key: string, name: string, holder: Object3D, options?: AttachOptions): Promise<LiveEffect | null>;
  play(key: string, skill: string, caster: EffectOwner, options?: PlayOptions): Promise<boolean>;
  hit(
    key: string,
    skill: string,
    caster: EffectOwner,
    points: readonly Readonly<Vector3>[],
    options?: { readonly lv?: number },
  ): Promise<void>;
  schedule(
    key: string,
    steps: readonly EffectStep[],
    caster: EffectOwner,
    points: readonly Readonly<Vector3>[],
    options?: ScheduleOptions,
  ): void;
  gates(key: string, skill: string, caster: EffectOwner): string;
  dispose(): void;
}
