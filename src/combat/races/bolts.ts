// A bolt that a skill flies by its own rules. It carries its effect here, and the party is told of a plain shot like it.
import type { Vector3 } from "three";
import type { FlySpec, Foe, HeroApi } from "../hero-api";
import { actionText, type ShotText } from "../relay/action-text";
import { hitFxAt } from "./common";

export interface Bolt extends ShotText, Pick<FlySpec, "reach" | "steer"> {
  readonly race: string;
  readonly from: Readonly<Vector3>;
  readonly dir: Readonly<Vector3>;
  /** Shown where it meets a body or the map. */
  readonly hitFx: string;
  /** Neither ground nor walls stop it. */
  readonly floats?: boolean;
  /** For the first body that it touches, with the unit direction of its flight. */
  onFoe(foe: Foe, heading: Vector3): void;
}

export function flyBolt(hero: HeroApi, bolt: Bolt): void {
  const { from, life, reach, steer, floats } = bolt;
  const heading = bolt.dir.clone().normalize();
  const look = hero.carryFx(bolt.race, bolt.fx, from);
  look.aim(heading);
  hero.toOthers(actionText.shot(bolt), [from, from.clone().add(heading)]);
  hero.fly({
    from,
    vel: heading.clone().multiplyScalar(bolt.speed),
    life,
    reach,
    steer,
    ground: !floats,
    walls: !floats,
    onMove(pos, velocity) {
      look.pos.copy(pos);
      if (steer) look.aim(heading.copy(velocity).normalize());
    },
    onGround: (pos) => hitFxAt(hero, bolt.hitFx, pos),
    onTouch(foe, pos) {
      hitFxAt(hero, bolt.hitFx, pos);
      bolt.onFoe(foe, heading);
      return false;
    },
    onEnd: () => look.end(),
  });
}
