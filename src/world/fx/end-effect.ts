// Ending an effect before its time, and changing its time or its turn, also while its file is still on the way.
import type { Vector3 } from "three";
import { contentAnglesToQuat } from "../space";
import { Bolt } from "./bolt";
import type { LiveEffect, Triple } from "./types";

/** An effect, or what `spawn` and `attach` answer. */
export type ComingEffect = LiveEffect | Promise<LiveEffect | null> | null | undefined;

/** Acts on an effect now, or when it arrives. One that cannot be made is no error. */
export function withEffect(effect: ComingEffect, act: (effect: LiveEffect) => void): void {
  if (effect instanceof Promise)
    effect.then(
      (arrived) => arrived && act(arrived),
      () => {},
    );
  else if (effect) act(effect);
}

/** The manager drops it at its next tick. */
export const endEffect = (effect: ComingEffect): void =>
  withEffect(effect, (live) => {
    live.persist = false;
    live.t = Number.POSITIVE_INFINITY;
  });

/** Its life is over, and its parts play out. */
export const fadeEffect = (effect: ComingEffect): void =>
  withEffect(effect, (live) => {
    live.persist = false;
    live.t = Math.max(live.t, live.c.life);
  });

/** Its bolts reach for this very vector from now on, wherever it is moved. */
export const aimEffect = (effect: ComingEffect, aim: Readonly<Vector3>): void =>
  withEffect(effect, ({ parts }) => {
    for (const part of parts) if (part instanceof Bolt) part.target = aim;
  });

/** It stays until it is ended. */
export const keepEffect = (effect: ComingEffect): void =>
  withEffect(effect, (live) => {
    live.persist = true;
  });

export const setEffectLife = (effect: ComingEffect, life: number): void =>
  withEffect(effect, (live) => {
    live.c = { ...live.c, life };
  });

/** By the content's angles, in degrees. */
export const turnEffect = (effect: ComingEffect, angles: Triple): void =>
  withEffect(effect, ({ root }) => void contentAnglesToQuat(...angles, root.quaternion));
