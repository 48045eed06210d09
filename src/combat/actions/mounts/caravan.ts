// The caravan throws three potions, which lie on the ground until somebody of the party walks over them.
import { MathUtils, type Vector3 } from "three";
import { pageSeconds } from "../../../core/clock";
import { randomInt } from "../../../core/random";
import type { Lifetime } from "../../../world/engine/lifetime";
import { endEffect, keepEffect } from "../../../world/fx/end-effect";
import type { Point } from "../../../world/space";
import type { SupportPayload } from "../../buffs/payloads";
import { forward, yawTurn } from "../../space/directions";
import { playerHeight, playerRadius } from "../../space/shapes";
import { MountLooks, type TouchBox } from "./looks";
import type { MountContext, Rider } from "./types";

export const caravanModel = "caravanmount";

/** By the type that a potion's effect states. */
const mountPotions: readonly SupportPayload[] = [
  { heal: 120 },
  { heal: 180 },
  { mp: 10 },
  { mp: 15 },
  { sp: 6 },
  { sp: 9 },
];
const mountPotionHitFx = [
  "hpPotion_hit",
  "hpPotion_hit",
  "mpPotion_hit",
  "mpPotion_hit",
  "spPotion_hit",
  "spPotion_hit",
];
const thrown = ["potion_hpPotion", "potion_mpPotion", "potion_spPotion"];

/** Seconds. */
const times = { between: 3, landing: 0.4, lying: 12 };
const throwReach = 2;
const riderHeight = 2.6;

interface PotionDrop {
  readonly owner: Rider;
  readonly id: number;
  readonly at: Vector3;
  readonly life: Lifetime;
  type: number;
}

function touches({ x, y, z }: Readonly<Point>, height: number, at: Readonly<Point>, box: TouchBox): boolean {
  const [wide = 0, high = 0, deep = 0] = box.size;
  const [across = 0, up = 0, along = 0] = box.offset;
  return (
    Math.abs(x - at.x - across) < wide / 2 + playerRadius &&
    Math.abs(z - at.z - along) < deep / 2 + playerRadius &&
    y < at.y + up + high / 2 &&
    y + height > at.y + up - high / 2
  );
}

export class Caravan {
  private readonly looks: MountLooks;
  private readonly drops = new Set<PotionDrop>();
  private nextId = 0;
  private readyAt = 0;

  constructor(
    private readonly context: MountContext,
    private readonly me: Rider,
    private readonly modelOf: (rider: Rider) => string | undefined,
  ) {
    this.looks = new MountLooks(context.effects, "mount:CaravanMupoMount");
  }

  mounted(): void {
    this.nextId = 0;
    this.readyAt = 0;
  }

  throw(): void {
    const { me, nextId } = this;
    if (pageSeconds() < this.readyAt) return;
    this.readyAt = pageSeconds() + times.between;
    this.nextId += thrown.length;
    const yaw = me.yaw + MathUtils.degToRad(randomInt(0, 359));
    this.context.send("ride:potion", [me.pos, forward(yaw).add(me.pos)], nextId);
    this.drop(me, me.pos.clone(), yaw, nextId);
  }

  drop(owner: Rider, from: Readonly<Vector3>, yaw: number, firstId: number): void {
    void this.looks.spawn("potion_ring", from, yawTurn(yaw));
    this.context.arena.stage.later(times.landing, () => {
      if (this.modelOf(owner) !== caravanModel) return;
      for (const [i, field] of thrown.entries()) {
        const at = forward(yaw + (i * 2 * Math.PI) / thrown.length)
          .multiplyScalar(throwReach)
          .add(from);
        this.place(owner, firstId + i, this.looks.name(field, `${field}1`), at);
      }
    });
  }

  burst(owner: Rider, id: number): void {
    const potion = this.find(owner, id);
    if (!potion) return;
    void this.looks.spawn(mountPotionHitFx[potion.type] ?? "hpPotion_hit", potion.at);
    potion.life.dispose();
  }

  private find(owner: Rider, id: number): PotionDrop | undefined {
    return [...this.drops].find((potion) => potion.owner === owner && potion.id === id);
  }

  private place(owner: Rider, id: number, name: string, at: Vector3): void {
    const { arena, effects } = this.context;
    this.find(owner, id)?.life.dispose();
    const life = arena.stage.child();
    const potion: PotionDrop = { owner, id, at, life, type: 0 };
    const effect = effects.spawn(this.looks.key, name, at);
    const box = this.looks.box(name);
    keepEffect(effect);
    void this.looks.potionType(name).then((type) => {
      potion.type = type;
    });
    this.drops.add(potion);
    life.add(() => {
      this.drops.delete(potion);
      endEffect(effect);
    });
    life.later(times.lying, () => life.dispose());
    life.every(() => {
      if (this.modelOf(owner) !== caravanModel) life.dispose();
      else if (owner === this.me) this.offer(potion, box);
      return true;
    });
  }

  /** Only the thrower's page decides who gets a potion. */
  private offer(potion: PotionDrop, box: TouchBox): void {
    const { arena, alive } = this.context;
    if (alive() && touches(this.me.pos, riderHeight, potion.at, box)) {
      this.give(potion, null);
      return;
    }
    for (const mate of arena.mates.values()) {
      if (!mate.avatar || mate.ko || !arena.isAlly(mate) || !touches(mate.pos, playerHeight, potion.at, box))
        continue;
      this.give(potion, mate.actor);
      return;
    }
  }

  private give({ type, at, id }: PotionDrop, actor: number | null): void {
    this.context.heal(actor, { ...(mountPotions[type] ?? mountPotions[0]) });
    this.context.send("ride:potion_hit", [at], id);
    this.burst(this.me, id);
  }
}
