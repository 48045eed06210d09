// How a body's projectiles move and look, alike for their owner and for those who watch.
import { Vector3 } from "three";
import type { Lifetime } from "../../world/engine/lifetime";
import type { Point } from "../../world/space";
import { type CarriedEffects, EffectNode } from "../space/flight";

export const tridentFlight = { speed: 30, life: 6 } as const;
export const missileFlight = { speed: 8, life: 5 } as const;

export interface Flying {
  readonly life: Lifetime;
  readonly effects: CarriedEffects;
  readonly group: string;
}

/** Carries an effect until the step gives false. The step gets the seconds flown so far. */
export function fly(
  { life, effects, group }: Flying,
  name: string,
  from: Readonly<Point>,
  step: (node: EffectNode, dt: number, flown: number) => boolean,
): EffectNode {
  const node = new EffectNode(effects, group, name, from).keep();
  const end = life.own(() => node.end());
  let flown = 0;
  life.every((dt) => {
    flown += dt;
    const goesOn = step(node, dt, flown);
    if (!goesOn) end();
    return goesOn;
  });
  return node;
}

const pull = new Vector3();

/** A twister gathers speed toward its prey, and keeps to its height. */
export function chase(pos: Vector3, velocity: Vector3, prey: Readonly<Point>, dt: number): void {
  velocity.addScaledVector(pull.subVectors(prey, pos).setY(0).normalize(), 10 * dt);
  velocity.multiplyScalar(Math.max(0, 1 - 2 * dt)).clampLength(0, 50);
  pos.addScaledVector(velocity, dt).setY(prey.y);
}
