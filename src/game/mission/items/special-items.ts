// Bombs, flags, water balls and their kin in a mission: whom they find there, and what they may do to them.
import { DoubleSide, Object3D, Quaternion, Vector3 } from "three";
import type { Mate, MonsterRecord } from "../../../combat/bodies";
import { hitKinds } from "../../../combat/bodies";
import type { BuffRuntime } from "../../../combat/buffs/types";
import type { HeroApi } from "../../../combat/hero-api";
import { readItemAction, sendItemAction } from "../../../combat/items/item-action";
import type { ItemBody, ItemContext, ItemUser } from "../../../combat/items/item-world";
import { itemExtras, playSpecialItem } from "../../../combat/items/play-special";
import type { MonsterWorld } from "../../../combat/monsters/types";
import { flatDist, playerHeight, touchesBody } from "../../../combat/space/shapes";
import { pageSeconds } from "../../../core/clock";
import { browserKeyCodes, noKey } from "../../../script/host/keys";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { EffectsManager } from "../../../world/fx/manager";
import type { PlayerController } from "../../../world/player/controller";
import type { Payload } from "../../../world/remotes/remote-events";
import type { Point } from "../../../world/space";
import { layerOfTeam } from "../../rules/sides";
import type { Hits } from "../fight/types";
import type { StageScript } from "../stage/script";
import { waterFightCode } from "../stage/start-messages";
import type { MissionOptions } from "../types";
import type { MatesView, PhaseView, SidesView, StagesView } from "../views";

export interface SpecialItemParts {
  readonly options: Pick<MissionOptions, "engine" | "session" | "code">;
  readonly life: Lifetime;
  readonly line: { readonly myActor: number };
  readonly phase: Pick<PhaseView, "ended">;
  readonly sides: SidesView;
  readonly mates: MatesView;
  readonly stages: Pick<StagesView, "current">;
  readonly monsters: MonsterWorld | null;
  readonly effects: EffectsManager;
  readonly player: PlayerController;
  readonly fall: { readonly dead: boolean };
  readonly buffs: BuffRuntime;
  readonly api: Pick<HeroApi, "effect" | "afflict">;
  readonly hits: Pick<Hits, "sendPlayerHit">;
  readonly script: Pick<StageScript, "host" | "send">;
}

/** The own player is neither of the two. */
interface Found extends ItemBody {
  readonly monster?: MonsterRecord;
  readonly mate?: Mate;
}

const firstLayer = layerOfTeam(1);
const touchRadius = 0.4;
const waterBall = { id: 131, key: "KeyG", pause: 0.8 };
const waterKey = browserKeyCodes.get(waterBall.key) ?? noKey;

export class SpecialItems {
  constructor(private readonly parts: SpecialItemParts) {
    if (parts.options.code === waterFightCode) this.hearWaterKey();
  }

  /** The player's own, from where he stands. */
  play(id: number): void {
    const { player, line, buffs, options } = this.parts;
    const ahead = new Vector3(Math.sin(player.yaw), 0, Math.cos(player.yaw));
    const extra = itemExtras(id, buffs.stats());
    playSpecialItem(
      this.context({ me: true, actor: line.myActor, ally: true }),
      id,
      player.pos,
      ahead,
      true,
      extra,
    );
    sendItemAction(options.session, id, player.pos, ahead, extra);
  }

  /** Somebody has used one, perhaps the player himself. */
  heard(actor: number, action: Payload): void {
    const { line, phase, mates, sides } = this.parts;
    if (actor === line.myActor || phase.ended) return;
    const mate = mates.byActor.get(actor);
    const { id, pos, dir, extra } = readItemAction(action);
    playSpecialItem(
      this.context({ me: false, actor, ally: !mate || sides.isAlly(mate) }),
      id,
      pos,
      dir,
      false,
      extra,
    );
  }

  private get alive(): boolean {
    return !this.parts.fall.dead && !this.parts.phase.ended;
  }

  /** In the water fight the balls cost nothing. The key does nothing else there. */
  private hearWaterKey(): void {
    const { life, options, script } = this.parts;
    let readyAt = 0;
    const throwBall = (): void => {
      if (!this.alive || pageSeconds() < readyAt) return;
      readyAt = pageSeconds() + waterBall.pause;
      this.play(waterBall.id);
    };
    const take = (event: KeyboardEvent): boolean => {
      if (event.code !== waterBall.key || isTyping(event.target)) return false;
      throwBall();
      return true;
    };
    life.add(onKeyDown(keyRanks.steering, take));
    // A touch screen and a gamepad have a button for each key that is asked for among the script's. It is looked at
    // before the script's step, which forgets a short press.
    const takeButton = (): void => {
      const keys = script.host?.keys;
      if (keys?.downs.has(keys.ask(waterKey))) throwBall();
    };
    life.add(options.engine.onUpdate(takeButton));
  }

  /** Those who stand, the own player first. */
  private players(wanted: (mate: Mate) => boolean): Found[] {
    const { player, mates, sides } = this.parts;
    const others = mates.all
      .filter((mate) => !mate.ko && !mate.benched && wanted(mate))
      .map((mate) => ({
        mate,
        pos: mate.pos,
        hp: mate.vitals?.hp,
        maxHp: mate.vitals?.maxHp,
        layer: sides.teamIndexOf(mate.uid) + firstLayer,
      }));
    return this.alive ? [{ me: true, pos: player.pos, layer: sides.myTeam + firstLayer }, ...others] : others;
  }

  private monsters(): MonsterRecord[] {
    return [...(this.parts.monsters?.byActor.values() ?? [])].filter(({ dead }) => !dead);
  }

  private foes(): Found[] {
    const { sides } = this.parts;
    const monsters = this.monsters()
      .filter(({ friendly, ally, hidden }) => !friendly && !ally && !hidden)
      .map((monster) => ({ monster, pos: monster.pos, hp: monster.hp, maxHp: monster.maxHp }));
    return [...monsters, ...this.players((mate) => sides.pvp && !sides.isAlly(mate)).filter(({ me }) => !me)];
  }

  private within(bodies: readonly Found[], centre: Readonly<Point>, radius: number, height: number): Found[] {
    return bodies.filter(({ pos, monster }) => {
      const margin = (monster && this.parts.monsters?.bodyRadius(monster)) ?? 0;
      return flatDist(pos, centre) - margin <= radius && Math.abs(pos.y - centre.y) <= height + 1;
    });
  }

  private touched(point: Readonly<Vector3>, radius: number, user: ItemUser): object | null {
    const { monsters: world } = this.parts;
    const monster = this.monsters().find(
      (one) => world && touchesBody(point, radius, one.pos, world.bodyRadius(one), world.bodyHeight(one)),
    );
    const others = this.players(({ actor }) => actor !== user.actor).filter(({ me }) => !(me && user.me));
    return (
      monster ?? others.find(({ pos }) => touchesBody(point, radius, pos, touchRadius, playerHeight)) ?? null
    );
  }

  private context(user: ItemUser): ItemContext<Found> {
    const { options, life, phase, sides, stages, effects, buffs, api, hits, script } = this.parts;
    const { engine } = options;
    const stage = stages.current;
    const gone = (): boolean => phase.ended || stage.life.disposed;
    return {
      user,
      gone,
      mission: true,
      code: options.code,
      scene: engine.scene,
      rangeMod: buffs.out.rangeMul(),
      stats: { ...buffs.stats() },
      now: pageSeconds,
      alive: () => this.alive,
      onFrame: (fn) => engine.onUpdate(fn),
      later: (seconds, fn) => void life.later(seconds, () => gone() || fn()),
      fx(key, name, position, yaw = null) {
        const turned = yaw === null ? null : new Quaternion().setFromAxisAngle(Object3D.DEFAULT_UP, yaw);
        void effects.spawn(key, name, position, turned);
      },
      body: (key, name, holder) => effects.attach(key, name, holder, { still: true }),
      foes: (...shape) => this.within(this.foes(), ...shape),
      ours: (...shape) =>
        this.within(
          this.players((mate) => sides.isAlly(mate)),
          ...shape,
        ),
      players: (...shape) =>
        this.within(
          this.players(() => true),
          ...shape,
        ),
      touch: (point, radius, by) => this.touched(point, radius, by),
      ray(origin, direction, far) {
        const from = new Vector3().copy(origin);
        const to = new Vector3().copy(direction).setLength(far).add(from);
        return stage.nav.surfaceBetween(from, to, DoubleSide)?.point.clone() ?? null;
      },
      hit({ monster, mate }, damage, ko, push) {
        const whole = Math.max(1, Math.floor(damage));
        if (mate) hits.sendPlayerHit(mate, whole, { push, ko, kind: hitKinds.raw });
        else api.effect(monster, whole, ko, push, false);
      },
      status({ monster, mate }, [name, level = 1, time = 0, value]) {
        if (monster && name === "awareness") buffs.mark([monster], { reveal: true, time });
        else api.afflict(monster ?? mate, name, level, time, value);
      },
      give({ me, mate }, payload) {
        if (me) buffs.receive(payload, user.actor);
        else if (mate) buffs.giveTo(mate.actor, payload);
      },
      message: (name, value) => script.send(name, value),
    };
  }
}
