// What towers shoot. Every page shows the shots; they land only on the page that fired them.
import { Vector3 } from "three";
import type { Point } from "../../../world/space";
import { type CarriedEffects, EffectNode, sweep, turnToward } from "../../space/flight";
import { touchesBody } from "../../space/shapes";
import type { MonsterRecord } from "../record";
import type { MonsterWorld } from "../types";
import { type Character, type Characters, heightOf, middle, radiusOf } from "./characters";

export interface Landing {
  readonly point: Readonly<Vector3>;
  readonly dir: Readonly<Vector3>;
  /** None when it has hit the ground. */
  readonly t: Character | null;
}

interface ShotOptions {
  readonly speed: number;
  readonly life: number;
  readonly r: number;
  /** Whom it follows, by how many radians it may turn, and the seconds between turns. */
  readonly tid: number;
  readonly turn: number;
  readonly every: number;
  readonly mine: boolean;
  land(landing: Landing): void;
}

interface Shot extends ShotOptions {
  readonly m: MonsterRecord;
  readonly node: EffectNode;
  readonly dir: Vector3;
  t: number;
  turnAt: number;
}

const next = new Vector3();
const ahead = new Vector3();
const way = new Vector3();

export class StructureShots {
  private readonly flying: Shot[] = [];

  constructor(
    private readonly world: MonsterWorld,
    private readonly characters: Characters,
  ) {}

  shoot(
    m: MonsterRecord,
    effect: string,
    start: Readonly<Point>,
    dir: Readonly<Point>,
    options: ShotOptions,
  ): void {
    const { brains, options: stage } = this.world;
    const ofClass: CarriedEffects = {
      scene: stage.engine.scene,
      async attach(_key, name, holder, how) {
        const found = await brains.fxOf(m, name);
        return (found && stage.effects?.attach(...found, holder, how)) ?? null;
      },
    };
    const node = new EffectNode(ofClass, "", effect, start).aim(dir);
    this.flying.push({ ...options, m, node, dir: new Vector3().copy(dir).normalize(), t: 0, turnAt: 0 });
  }

  step(dt: number): void {
    const { flying } = this;
    for (let i = flying.length - 1; i >= 0; i -= 1) {
      const shot = flying[i];
      shot.t += dt;
      const isGone = shot.t >= shot.life || shot.m.dead;
      const landing = isGone ? null : this.fly(shot, dt);
      if (!isGone && !landing) continue;
      flying.splice(i, 1);
      shot.node.end();
      if (landing && shot.mine && this.world.master) shot.land(landing);
    }
  }

  private fly(shot: Shot, dt: number): Landing | null {
    const { node, dir } = shot;
    if (shot.tid !== 0 && shot.t >= shot.turnAt) {
      shot.turnAt = shot.t + shot.every;
      const target = this.characters.byActor(shot.tid);
      if (target) turnToward(dir, node.pos, middle(target, ahead), shot.turn);
    }
    way.copy(dir).multiplyScalar(shot.speed * dt);
    ahead.copy(node.pos).add(way).addScaledVector(dir, shot.r);
    const wall = this.world.nav.surfaceBetween(node.pos, ahead, null)?.point.clone();
    // Nobody behind a wall is struck.
    if (wall) way.clampLength(0, wall.distanceTo(node.pos));
    const t = sweep(next.copy(node.pos), way, () => this.touched(shot));
    const point = t ? next : wall;
    node.aim(dir).pos.copy(next);
    return point ? { point: point.clone(), dir, t } : null;
  }

  private touched({ m, r }: Shot): Character | null {
    for (const one of this.characters.all())
      if (touchesBody(next, r, one.pos, radiusOf(one), heightOf(one)) && this.characters.isEnemy(m, one))
        return one;
    return null;
  }

  dispose(): void {
    for (const { node } of this.flying.splice(0)) node.end();
  }
}
