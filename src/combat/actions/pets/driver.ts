// Lets the player's pet act in a mission: its ability every so often, and its guard when he is struck.
import type { Vector3 } from "three";
import { pageSeconds } from "../../../core/clock";
import { type Random, randomFloat } from "../../../core/random";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { petCodeLevel, petKind } from "../../../game/rules/items/pet-codes";
import {
  aimEffect,
  type ComingEffect,
  fadeEffect,
  keepEffect,
  withEffect,
} from "../../../world/fx/end-effect";
import type { EffectsManager } from "../../../world/fx/manager";
import type { MonsterRecord, PlayerVitals } from "../../bodies";
import type { BuffRuntime } from "../../buffs/types";
import type { MonsterWorld } from "../../monsters/types";
import { raised } from "../../space/directions";
import { type PetAbility, type PetGuard, type PetRaySpec, petAbilities, petGuards } from "./table";

/** Another player, or a summon of the owner's. */
export interface PetAlly {
  readonly pos: Readonly<Vector3>;
  hurt(damage: number): void;
}

export interface PetAbilityContext {
  readonly pet: { readonly code: string; readonly pos: Readonly<Vector3>; readonly root: object | null };
  readonly owner: { readonly pos: Readonly<Vector3> };
  readonly effects: Pick<EffectsManager, "spawn">;
  readonly support: Pick<BuffRuntime, "buffSelf" | "cleanse" | "mark">;
  readonly me: Pick<PlayerVitals, "hp" | "maxHp">;
  readonly chat: { system(text: string): void };
  readonly random?: Random;
  getMonsters(): Pick<MonsterWorld, "around" | "byActor"> | null;
  hit(monster: MonsterRecord, damage: number, ko: number): void;
  lck(): number;
  addMana(amount: number): void;
  allies(point: Readonly<Vector3>, radius: number): PetAlly[];
}

interface PetRay {
  readonly target: MonsterRecord;
  readonly spec: PetRaySpec;
  readonly effect: ComingEffect;
  readonly aim: Vector3;
  ticksLeft: number;
  /** Seconds until the next tick. */
  wait: number;
}

const kiteHeight = 2;
const revivedHp = 101;
const noGuard: PetGuard = {};

export class PetAbilityDriver {
  private code: string | null = null;
  private ability: PetAbility | undefined;
  private timer = 0;
  private revivedAt = 0;
  private readonly rays: PetRay[] = [];

  constructor(private readonly context: PetAbilityContext) {}

  /** Not active while the owner is dead or the mission is over. */
  update(dt: number, active: boolean): void {
    const { pet } = this.context;
    this.noticePet();
    for (let i = this.rays.length - 1; i >= 0; i -= 1)
      if (!this.stepRay(this.rays[i], dt)) this.rays.splice(i, 1);
    if (!this.ability || !active || !pet.root) return;
    this.timer += dt;
    if (this.timer < this.ability.every) return;
    this.timer = 0;
    this.fire(this.ability);
  }

  /** The damage that it leaves. */
  guard(damage: number): number {
    const { block, upTo = 0 } = this.guards();
    return damage >= 1 && damage <= upTo && this.happens(block) ? 0 : damage;
  }

  /** True when it has kept the owner on his feet. */
  noKo(): boolean {
    if (!this.happens(this.guards().noKo)) return false;
    this.context.chat.system(translate("ปลาโจรสลัดน้อยกันการล้มไว้ได้"));
    return true;
  }

  /** The hit points with which it brings the owner back, or 0. */
  revive(): number {
    const { revive, gap = 0 } = this.guards();
    if (pageSeconds() - this.revivedAt < gap || !this.happens(revive)) return 0;
    this.revivedAt = pageSeconds();
    this.context.chat.system(translate("สัตว์เลี้ยงชุบชีวิตคุณ"));
    return revivedHp;
  }

  private noticePet(): void {
    const { code } = this.context.pet;
    if (code === this.code) return;
    this.code = code;
    this.ability = ownValue(petAbilities, petKind(code) ?? "")?.(petCodeLevel(code));
    this.timer = 0;
    this.revivedAt = pageSeconds();
  }

  private guards(): PetGuard {
    const { pet, lck } = this.context;
    this.noticePet();
    return ownValue(petGuards, petKind(pet.code) ?? "")?.(petCodeLevel(pet.code), lck()) ?? noGuard;
  }

  private happens(percent: number | undefined): boolean {
    return percent !== undefined && randomFloat(0, 100, this.context.random) < percent;
  }

  private fire(ability: PetAbility): void {
    const { me, chat, addMana, support } = this.context;
    const { chance, below, mana, buff, radius } = ability;
    if (chance !== undefined && !this.happens(chance)) return;
    if (below !== undefined && me.hp >= below * me.maxHp) return;
    if (ability.chat) chat.system(ability.chat);
    if (mana) addMana(mana);
    if (buff) support.buffSelf({ ...buff });
    if (ability.cleanse) support.cleanse();
    if (radius) this.attack(ability, radius);
  }

  private attack(ability: PetAbility, radius: number): void {
    const { pet, owner, allies } = this.context;
    const { from, all, max = 1, lift = 0 } = ability;
    const centre = from ? raised(pet.pos, from === "kite" ? kiteHeight : 0) : owner.pos;
    const near = this.around(centre, radius);
    const targets = all ? near : near.slice(0, max);
    if (targets.length === 0 && ability.mad) {
      const ally = allies(centre, radius).at(0);
      if (ally) this.show(ability, raised(ally.pos, 1), raised(ally.pos, 1));
      ally?.hurt(ability.dmg ?? ability.effectDmg ?? 0);
      return;
    }
    const showsOnce = ability.fxAt === "pet" || from === "kite";
    // A ray starts at the pet anyway. A second one, without an aim, would reach for the middle of the map.
    if (showsOnce && !ability.ray) this.show(ability, from === "kite" ? centre : pet.pos);
    for (const [i, target] of targets.entries()) {
      if (!showsOnce) this.show(ability, raised(target.pos, lift), raised(target.pos, 1));
      this.strike(ability, target, i + 1);
    }
  }

  private strike(ability: PetAbility, target: MonsterRecord, rank: number): void {
    const { hit, support, pet } = this.context;
    const { ko = 0, effectDmg, mark, splash, ray } = ability;
    const damage = ability.dmgN?.(rank) ?? ability.dmg;
    if (damage) hit(target, damage, ko);
    if (effectDmg) hit(target, effectDmg, 0);
    if (mark) support.mark([target], mark);
    if (splash) for (const other of this.around(target.pos, splash.radius)) hit(other, splash.dmg, 0);
    if (!ray) return;
    const aim = raised(target.pos, 1);
    const effect = this.show(ability, raised(pet.pos, 1), aim);
    keepEffect(effect);
    aimEffect(effect, aim);
    this.rays.push({ target, spec: ray, effect, aim, ticksLeft: ray.ticks, wait: 0 });
  }

  /** False when the ray is over. */
  private stepRay(ray: PetRay, dt: number): boolean {
    const { hit, pet, getMonsters } = this.context;
    const { target, spec, effect } = ray;
    ray.wait -= dt;
    if (ray.wait > 0) return true;
    ray.wait = spec.every;
    // A monster that was left behind on another stage isn't dead.
    if (target.dead || ray.ticksLeft === 0 || getMonsters()?.byActor.get(target.nr) !== target) {
      fadeEffect(effect);
      return false;
    }
    ray.ticksLeft -= 1;
    hit(target, spec.dmg, 0);
    ray.aim.copy(target.pos).y += 1;
    withEffect(effect, ({ root }) => void root.position.copy(raised(pet.pos, 1)));
    return true;
  }

  private around(point: Readonly<Vector3>, radius: number): MonsterRecord[] {
    return this.context.getMonsters()?.around(point, radius) ?? [];
  }

  private show({ fx }: PetAbility, at: Readonly<Vector3>, aim: Vector3 | null = null): ComingEffect {
    return fx ? this.context.effects.spawn("pet", fx, at, null, null, aim) : null;
  }
}
