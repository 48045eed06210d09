// The rabbit's potions on the ground. The thrower's page sees who steps on one, gives it to him and tells the party.
import type { SupportPayload } from "../../../combat/buffs/payloads";
import type { HeroApi } from "../../../combat/hero-api";
import { bonus, passivesLearned } from "../../../combat/races/common";
import { passives } from "../../../combat/races/rabbit/passives";
import { actionText } from "../../../combat/relay/action-text";
import { makeStatus } from "../../../combat/rules/status-record";
import { inDisc } from "../../../combat/space/shapes";
import { pageSeconds } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EffectOwner, LiveEffect } from "../../../world/fx/types";
import type { ApiNeeds } from "../api/parts";
import { type At, listFor, mateThingLife, nearestTo, ownerOf, tell } from "./common";

type Parts = ApiNeeds<
  "stages" | "phase" | "effects" | "form" | "action" | "line" | "mates" | "sides" | "buffs" | "fall" | "api"
>;

interface GroundPotion {
  readonly life: Lifetime;
  readonly at: At;
}

/** A potion's type is that of the first of its kind, counted on by the digit of its name. */
const firstTypes = { hp: 0, sp: 4, random: 7 };
const poisonType = 10;
const manaType = 11;
const statusTypes: Readonly<Record<number, string>> = {
  7: "invisible",
  8: "reduce",
  9: "enlarge",
  12: "miracleDrop",
};
const usualLife = 60;
/** Seconds until the others know who has come back. */
const settles = 1;

function potionPayload(type: number, hero: Pick<HeroApi, "has" | "cha" | "level">): SupportPayload | null {
  if (type < firstTypes.sp)
    return { heal: 20 * (type + 1) + Math.floor(0.3 * bonus(hero, passives.massMix) * hero.level) };
  if (type < firstTypes.random) return { sp: 4 * (type - 3) };
  const skill = passivesLearned(hero, passives.alchemy);
  if (type === manaType) return { mp: clamp(10 * skill, 10, 40) };
  const level = clamp(skill, 1, 4);
  const seconds = hero.cha(4 + 2 * skill);
  if (type === poisonType) return { afflict: [["poison", level, seconds, 0]] };
  const status = statusTypes[type];
  return status ? { buff: makeStatus(status, level, seconds, status === "miracleDrop" ? 50 : 0) } : null;
}

function takenEffect(type: number): string | null {
  if (type < firstTypes.sp) return "hpPot_hit";
  if (type < firstTypes.random) return "spPot_hit";
  return type === manaType ? "mpPot_hit" : null;
}

const stepsOn = (feet: At, potion: At): boolean =>
  inDisc(feet, potion, 0.8) && Math.abs(feet.y - potion.y) < 2;

export class Potions {
  private readonly lying = new Set<GroundPotion>();

  constructor(private readonly parts: Parts) {}

  spawned(name: string, effect: LiveEffect, owner: EffectOwner | null): void {
    const { parts } = this;
    const [, kind = "", digit] = /^(hp|sp|random)Pot(\d)$/.exec(name) ?? [];
    const first = ownValue(firstTypes, kind);
    if (first === undefined) return;
    const type = first + Number(digit) - 1;
    const mine = !!owner?.local;
    const until = pageSeconds() + (mine ? parts.api.cha(usualLife) : usualLife);
    const life = mateThingLife(parts, owner && ownerOf(parts, owner), effect);
    const { at } = listFor(life, this.lying, { life, at: effect.root.position });
    // His line was lost as he brewed it, and they have seen no more of that cast.
    if (mine && parts.action.toldAs !== parts.line.myActor)
      life.later(settles, () => tell(parts, actionText.fx(name), [at]));
    life.every(() => {
      if (pageSeconds() > until) return life.dispose();
      const picker = mine ? this.pickerAt(at) : null;
      if (picker === null) return true;
      const payload = potionPayload(type, parts.api);
      if (payload) parts.buffs.giveTo(picker, payload);
      life.dispose();
      this.showTaken(at, type);
      tell(parts, "potion", [at], type);
      return false;
    });
  }

  /** Another player's was picked up there. */
  taken(point: At, type: number): void {
    nearestTo(this.lying, point, 1)?.life.dispose();
    this.showTaken(point, type);
  }

  private showTaken(point: At, type: number): void {
    const name = takenEffect(type);
    if (name) void this.parts.effects.spawn("rab", name, point);
  }

  /** The actor of whoever stands on it. */
  private pickerAt(potion: At): number | null {
    const { api, line, mates, sides, fall } = this.parts;
    if (fall.dead) return null;
    if (stepsOn(api.pos(), potion)) return line.myActor;
    for (const mate of mates.all)
      if (!mate.ko && sides.isAlly(mate) && stepsOn(mate.pos, potion)) return mate.actor;
    return null;
  }
}
