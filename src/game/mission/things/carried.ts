// Effects that a skill moves by itself, such as a tornado. The others hear where it is, and let theirs drift there.
import { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { EffectApi } from "../../../combat/hero-api";
import { actionText } from "../../../combat/relay/action-text";
import { EffectNode } from "../../../combat/space/flight";
import { flatDistanceSq } from "../../../combat/space/shapes";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { ApiNeeds } from "../api/parts";
import { type At, type Command, endMateMotion, isPresent, keyFor, tell, thingLife } from "./common";

type Parts = ApiNeeds<"stages" | "phase" | "effects" | "action" | "mates">;

interface CarryReplay {
  readonly life: Lifetime;
  readonly to: Vector3;
  heard: number;
}

/** Seconds without a word after which another player's is dropped. */
const silence = 1.5;
const nearEnoughSq = 0.1;
const step = new Vector3();
const keyOf = (mate: Mate, id: number): string => `${mate.actor}:${id}`;

export class CarriedEffects {
  private lastId = 0;
  private readonly remote = new Map<string, CarryReplay>();

  constructor(private readonly parts: Parts) {}

  carryFx: EffectApi["carryFx"] = (key, name, pos) => {
    const { parts } = this;
    const node = new EffectNode(parts.effects, key, name, pos);
    const life = thingLife(parts);
    life.add(() => node.end());
    // A skill's own frames stop with the mission, and would leave it hanging in the air.
    life.every(() => (node.ended || parts.phase.ended ? life.dispose() : true));
    return node;
  };

  told: EffectApi["told"] = (name, pos, vel, { force = 0, follow = false, held = false } = {}) => {
    const id = ++this.lastId;
    const send = (text: string, at: At, velocity: At | null): void =>
      tell(this.parts, text, [at, velocity ? at.clone().add(velocity) : at]);
    let ended = false;
    send(actionText.carry(name, id, force, follow, held), pos, vel);
    return {
      tell(at, velocity) {
        if (!ended) send(actionText.carryMove(id), at, velocity);
      },
      end: () => {
        if (!ended) tell(this.parts, actionText.carryEnd(id));
        ended = true;
      },
    };
  };

  replay(
    mate: Mate,
    race: string,
    { fx, id, force, follow, hold }: Command<"carry">,
    from: At,
    way: At | null,
  ): void {
    const { parts } = this;
    const life = thingLife(parts);
    const carry = { life, to: from.clone(), heard: pageSeconds() };
    keyFor(this.remote, keyOf(mate, id), carry);
    const node = new EffectNode(parts.effects, race, fx, from);
    const { pos } = node;
    const velocity = way?.clone() ?? new Vector3();
    life.add(() => node.end());
    if (hold) holdPose(mate, life);
    life.every((dt) => {
      if (parts.phase.ended || !isPresent(parts, mate) || pageSeconds() - carry.heard > silence)
        return life.dispose();
      if (follow) return pos.copy(mate.pos);
      if (flatDistanceSq(pos, carry.to) > nearEnoughSq)
        velocity.addScaledVector(step.subVectors(carry.to, pos).setY(0).normalize(), force * dt);
      velocity.divideScalar(1 + 2 * dt);
      parts.stages.current.nav.move(pos, step.copy(velocity).multiplyScalar(dt));
      return true;
    });
  }

  heard(mate: Mate, id: number, point: At | undefined): void {
    const carry = this.remote.get(keyOf(mate, id));
    if (!carry) return;
    if (point) carry.to.copy(point);
    carry.heard = pageSeconds();
  }

  drop(mate: Mate, id: number): void {
    this.remote.get(keyOf(mate, id))?.life.dispose();
  }
}

/** The carrier keeps the pose of his motion for as long. */
function holdPose(mate: Mate, life: Lifetime): void {
  const run = mate.motion?.run;
  if (!run) return;
  run.end = Number.POSITIVE_INFINITY;
  life.add(() => endMateMotion(mate, run));
}
