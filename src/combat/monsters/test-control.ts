import { CombatControl } from "./brains/control";

/** For tests: what a monster is doing, without a script that could ask who it is. */
export class BareControl extends CombatControl {
  readonly gameObject = null as never;
  readonly ActorNr = null;

  getStatus(): null {
    return null;
  }
}
