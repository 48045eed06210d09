// A cart that its owner drives along the ground. The others hear where it is five times a second, and drive it on.
import { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { EffectApi } from "../../../combat/hero-api";
import { actionText } from "../../../combat/relay/action-text";
import { EffectNode } from "../../../combat/space/flight";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { ApiNeeds } from "../api/parts";
import { type At, type Command, isPresent, keyFor, tell, thingLife } from "./common";

type Parts = ApiNeeds<"stages" | "phase" | "effects" | "form" | "action" | "mates">;

interface RemoteCart {
  readonly life: Lifetime;
  /** As last heard; the direction is flat, of length 1. */
  readonly point: Vector3;
  readonly dir: Vector3;
}

const tellEvery = 0.2;
const remoteLife = 3;
const cartSpeed = 6;
/** Metres off the told point beyond which a cart jumps there. */
const jumpBeyond = 4;

const flatUnit = (dir: At, out = new Vector3()): Vector3 => out.copy(dir).setY(0).normalize();
const step = new Vector3();

export class Carts {
  private readonly remote = new Map<number, RemoteCart>();

  constructor(private readonly parts: Parts) {}

  carry: EffectApi["carry"] = (name, from, dir, { share = false } = {}) => {
    const { parts } = this;
    const facing = flatUnit(dir);
    const node = new EffectNode(parts.effects, parts.form.race, name, from).aim(facing);
    const life = thingLife(parts);
    life.add(() => node.end());
    const { pos } = node;
    const announce = (off = false): void => {
      if (share) tell(parts, actionText.cart(name, off), [pos, pos.clone().add(facing)]);
    };
    let toldAt: number | null = null;
    announce();
    return {
      pos,
      move(way, heading) {
        if (life.disposed) return;
        parts.stages.current.nav.move(pos, way);
        if (heading.length() > 0.00003) node.aim(flatUnit(heading, facing));
        toldAt ??= pageSeconds();
        if (pageSeconds() - toldAt < tellEvery) return;
        toldAt = pageSeconds();
        announce();
      },
      remove() {
        if (life.disposed) return;
        life.dispose();
        announce(true);
      },
    };
  };

  replay(mate: Mate, race: string, { fx, off }: Command<"cart">, point: At, dir: At): void {
    const known = this.remote.get(mate.actor);
    if (off) known?.life.dispose();
    else if (known) {
      known.point.copy(point);
      flatUnit(dir, known.dir);
    } else
      this.start(mate, race, fx, { life: thingLife(this.parts), point: point.clone(), dir: flatUnit(dir) });
  }

  private start(mate: Mate, race: string, fx: string, cart: RemoteCart): void {
    const { parts } = this;
    const { life, point, dir } = cart;
    const node = new EffectNode(parts.effects, race, fx, point).aim(dir);
    const born = pageSeconds();
    keyFor(this.remote, mate.actor, cart);
    life.add(() => node.end());
    life.every((dt) => {
      const age = pageSeconds() - born;
      if (age > remoteLife || !isPresent(parts, mate)) return life.dispose();
      if (age < tellEvery) return true;
      if (node.pos.distanceTo(point) > jumpBeyond) node.pos.copy(point);
      // It heads for where the driver's will be in a second, so that it neither lags nor jerks.
      flatUnit(step.copy(point).addScaledVector(dir, cartSpeed).sub(node.pos), step);
      node.aim(step);
      parts.stages.current.nav.move(node.pos, step.multiplyScalar(cartSpeed * Math.min(dt, 0.1)));
      return true;
    });
  }
}
