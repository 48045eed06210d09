// Effects that stand at a place until their time is over or their owner takes them away: mines, traps, signals.
import type { Mate } from "../../../combat/bodies";
import type { Angles, EffectApi, PlacedEffect, RemoteCaster } from "../../../combat/hero-api";
import { actionText } from "../../../combat/relay/action-text";
import { type ComingEffect, turnEffect, withEffect } from "../../../world/fx/end-effect";
import type { ApiNeeds } from "../api/parts";
import { type At, type Command, listFor, mateThingLife, nearestTo, tell } from "./common";

type Parts = ApiNeeds<"stages" | "phase" | "effects" | "form" | "action" | "mates">;

/** Points are rounded on their way, so another player's thing is looked for around the one that he names. */
const findWithin = 1.5;

export class PlacedEffects {
  private readonly remote = new Set<PlacedEffect & { readonly fx: string }>();

  constructor(private readonly parts: Parts) {}

  place: EffectApi["place"] = (name, pos, { abs = null, life: seconds = 60 } = {}) => {
    const { parts } = this;
    const at = pos.clone();
    const { life, clip } = this.stand(
      parts.effects.spawn(parts.form.race, name, at, null, parts.action.caster),
      abs,
    );
    const remove = (): void => life.dispose();
    tell(parts, actionText.place(name, seconds, abs), [at]);
    // Also when the stage ends: others may have been on the next one before he laid it.
    life.add(() => tell(parts, actionText.unplace(name), [at]));
    life.later(seconds, remove);
    return {
      at,
      remove,
      get gone() {
        return life.disposed;
      },
      clip(clipName) {
        if (life.disposed) return;
        clip(clipName);
        tell(parts, actionText.placeClip(name, clipName), [at]);
      },
    };
  };

  replay(
    mate: Mate,
    race: string,
    { fx, life: seconds, rotation }: Command<"place">,
    at: At,
    who: RemoteCaster,
  ): void {
    const { life, clip } = this.stand(this.parts.effects.spawn(race, fx, at, null, who), rotation, mate);
    const remove = (): void => life.dispose();
    listFor(life, this.remote, { fx, at, gone: false, clip, remove });
    life.later(seconds, remove);
  }

  remoteAt(fx: string, point: At): PlacedEffect | null {
    return nearestTo(
      [...this.remote].filter((one) => one.fx === fx),
      point,
      findWithin,
    );
  }

  private stand(effect: ComingEffect, angles: Angles | null, mate?: Mate) {
    if (angles) turnEffect(effect, angles);
    return {
      life: mateThingLife(this.parts, mate, effect),
      clip: (name: string): void => withEffect(effect, (live) => live.playClip(name)),
    };
  }
}
