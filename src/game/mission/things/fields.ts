// The looks of the rabbit's fields. Each player has at most one of a kind, and it stays as long as its field does.
import type { RemoteCaster } from "../../../combat/hero-api";
import { pageSeconds } from "../../../core/clock";
import { numberOr } from "../../../core/read";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { LiveEffect } from "../../../world/fx/types";
import type { ApiNeeds } from "../api/parts";
import { keyFor, mateThingLife, ownerOf } from "./common";

/** By effect: the name of its field. */
const fieldNames: ReadonlyMap<string, string> = new Map([
  ["stickyGum", "sticky"],
  ["acidicField", "acid"],
  ["healingField", "healingField"],
]);
const usualLife = 12;

export class FieldEffects {
  private readonly shown = new Map<string, { readonly life: Lifetime }>();

  constructor(
    private readonly parts: ApiNeeds<"stages" | "phase" | "form" | "mates" | "buffs" | "fall" | "api">,
  ) {}

  placed(name: string, effect: LiveEffect, size: number, caster: RemoteCaster): void {
    const { parts } = this;
    const fieldName = fieldNames.get(name);
    if (!fieldName) return;
    const isGum = name === "stickyGum";
    const life = mateThingLife(parts, ownerOf(parts, caster), effect);
    keyFor(this.shown, caster.local ? name : `${name} ${caster.root?.id}`, { life });
    if (isGum) effect.root.scale.set(size + 0.5, 1, size + 0.5);
    const field = caster.local ? parts.buffs.fieldOf(fieldName) : null;
    const isOver = field ? () => field.gone : this.timed(caster, isGum ? 0 : 2);
    life.every(() => (parts.phase.ended || !effect.persist || isOver() ? life.dispose() : true));
  }

  /** For a field that is known only by its look. It is looked at on the beat of its ticks. */
  private timed(caster: RemoteCaster, beat: number): () => boolean {
    const { api, fall } = this.parts;
    const until = pageSeconds() + (caster.local ? api.cha(usualLife) : numberOr(caster.arg, usualLife));
    let next = pageSeconds() + beat;
    return () => {
      const now = pageSeconds();
      if (now < next) return false;
      next += beat;
      return now >= until || (caster.local ? fall.dead : !!caster.fell);
    };
  }
}
