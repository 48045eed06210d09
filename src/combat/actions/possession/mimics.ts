// One mimicry: the bat steers a copy of a monster while he hides in it, or is another player's double himself.
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import { tellPlace } from "../../../world/player/move-sync";
import type { MotionRun } from "../../../world/player/skill-motion";
import type { MonsterRecord } from "../../bodies";
import type { PressName } from "../../charge/types";
import type { MonsterWorld } from "../../monsters/types";
import type { PlayerLook } from "../../relay/hands";
import { mimicTint } from "../../summons/figure";
import type { OwnSummon } from "../../summons/types";
import { pilot } from "./steering";
import type { PossessionContext } from "./types";

export interface MimicOrder {
  /** Seconds. */
  readonly dur: number;
  /** His illusions mimic too. */
  readonly all: boolean;
}

/** Seconds by which the copies outlast the mimicry, which ends them itself. */
const copyMargin = 1;
const hideMargin = 12;
const bodyWait = 8;
const forEver = 1_000_000;

export class MonsterMimic {
  body: MonsterRecord | null = null;
  private readonly life: Lifetime;
  private readonly began = pageSeconds();
  private motion: MotionRun | null = null;
  private shownHp = 0;

  constructor(
    private readonly context: PossessionContext,
    private readonly world: MonsterWorld,
    private readonly target: MonsterRecord,
    private readonly order: MimicOrder,
  ) {
    const { summons } = context.support;
    this.life = context.life.child();
    context.hide(true, order.dur + hideMargin);
    this.standStill();
    this.summon(context.player, true);
    if (order.all) for (const illusion of summons.illusions()) this.summon(illusion, false);
    summons.vanishIllusions();
  }

  get over(): boolean {
    return this.life.disposed;
  }

  get piloting(): boolean {
    return !this.over && !!this.body?.pilot;
  }

  step(): void {
    const { body, context } = this;
    const { player, me } = context;
    const age = pageSeconds() - this.began;
    const isGone = body ? body.dead || body.hp <= 0 : age > bodyWait;
    // The script that steers the copy ends with its stage.
    if (isGone || age >= this.order.dur || me.ko || context.ended() || context.getMonsters() !== this.world) {
      this.end();
      return;
    }
    if (!player.motion.active) this.standStill();
    if (!body) return;
    player.pos.copy(body.pos);
    player.turnTo(body.yaw);
    const hp = this.hpBy(body);
    if (hp !== this.shownHp) me.setHp(hp, true);
    this.shownHp = hp;
  }

  press(press: PressName): void {
    if (this.body) this.world.brains.scripts.press(this.body, press);
  }

  /** With `fell` the player's own hit points have run out, and his death goes on. */
  end(fell = false): void {
    if (this.over) return;
    const { body, context } = this;
    const { player, me } = context;
    this.life.dispose();
    context.hide(false);
    if (player.motion.run === this.motion) player.stopSkill();
    tellPlace(player);
    if (!body || fell || context.ended()) return;
    if (body.hp > 0) me.setHp(this.hpBy(body), true);
    else context.perish();
  }

  /** He lives for as long as the copy does. */
  private hpBy({ hp, maxHp }: MonsterRecord): number {
    return Math.max(1, Math.floor((this.context.me.maxHp * hp) / maxHp));
  }

  private standStill(): void {
    const { player } = this.context;
    player.playSkill({ dur: 0 }, { hold: forEver });
    this.motion = player.motion.run;
  }

  private summon({ pos, yaw }: Pick<OwnSummon, "pos" | "yaw">, isHis: boolean): void {
    const { context, target, life } = this;
    const { me } = context;
    const { summons } = context.support;
    const maxHp = target.maxHp || target.hp || 1;
    const hp = Math.max(1, Math.ceil((maxHp * me.hp) / Math.max(1, me.maxHp)));
    const onBody = (body: MonsterRecord, summon: OwnSummon): void => {
      if (life.disposed) {
        summons.dropSummon(summon);
        return;
      }
      life.add(() => summons.dropSummon(summon));
      if (isHis) this.body = body;
      void pilot(context, body, life);
    };
    void summons.summon({
      name: "mimic",
      model: target.name,
      count: 1,
      time: this.order.dur + copyMargin,
      at: pos.clone(),
      yaw,
      stats: { ...target.stats },
      mimic: { hp, maxHp, worn: isHis, onBody },
    });
  }
}

const doubleName = "allMimic";

export class HeroMimic {
  over = false;
  private readonly until: number;

  constructor(
    private readonly context: PossessionContext,
    look: PlayerLook,
    order: MimicOrder,
  ) {
    this.until = pageSeconds() + order.dur;
    void this.begin(look, order);
  }

  step(): void {
    if (pageSeconds() >= this.until || this.context.ended()) this.end();
  }

  end(fell = false): void {
    if (this.over) return;
    const { summons } = this.context.support;
    this.over = true;
    for (const summon of summons.all) if (summon.spec.name === doubleName) summons.dropSummon(summon);
    this.context.mimicBack(fell);
  }

  private async begin(look: PlayerLook, { dur, all }: MimicOrder): Promise<void> {
    const { summons } = this.context.support;
    const sk = look.sk.filter((id) => id < (all ? 400 : 200));
    if (!(await this.context.mimicHero({ ...look, sk }, dur, () => !this.over))) this.over = true;
    if (this.over) return;
    const spots = all ? summons.illusions().map(({ pos, yaw }) => ({ at: pos.clone(), yaw })) : [];
    const double = { name: doubleName, hero: look.race, copy: true, illusion: true, tint: mimicTint };
    summons.vanishIllusions();
    for (const spot of spots) void summons.summon({ ...double, ...spot, time: dur + copyMargin });
  }
}
