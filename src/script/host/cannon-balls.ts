// The balls of a pirate cannon: the only thing that scripts leave to physics.
import { Vector3 } from "three";
import type { MonsterRecord } from "../../combat/bodies";
import type { ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";
import { gameStates } from "./statics";

/** The effect that is a ball. */
export const cannonShot = "PirateCannon_fire";

const muzzleSpeed = 20;
const gravity = 9.81;
/** The ship sails on, so the balls drift. */
const drift = 5;
const seaLevel = 52;
const touchGap = 0.5;
const blast = { damage: 800, radius: 12 };
/** Large monsters reach far from where they stand. */
const lookout = { touch: 60, blast: 80 };

interface Ball {
  readonly go: ScriptGameObject;
  readonly pos: Vector3;
  readonly velocity: Vector3;
}

const blastDamage = (distance: number): number =>
  Math.floor(blast.damage * (1 - (0.5 * Math.max(0, distance)) / blast.radius));

const behind = new Vector3();

export class CannonBalls {
  private readonly balls = new Set<Ball>();

  constructor(private readonly host: ScriptHost) {}

  fire(go: ScriptGameObject): void {
    const { node } = go;
    if (!node) return;
    const velocity = new Vector3(0, 0, -muzzleSpeed).applyQuaternion(node.quaternion);
    this.balls.add({ go, pos: node.position, velocity });
  }

  flyBalls(dt: number): void {
    if (this.balls.size === 0) return;
    for (const ball of this.balls) {
      const { go, pos, velocity } = ball;
      velocity.y -= gravity * dt;
      pos.addScaledVector(velocity, dt).z += drift * dt;
      go.node?.lookAt(behind.copy(pos).sub(velocity));
      const touches = this.around(pos, lookout.touch).some((monster) => this.reach(monster, pos) < touchGap);
      if (pos.y >= seaLevel && !touches) continue;
      this.balls.delete(ball);
      this.host.spawner.destroy(go);
      if (this.host.state === gameStates.running) this.explode(pos);
    }
  }

  private around(point: Vector3, range: number): readonly MonsterRecord[] {
    return this.host.objects.director?.around(point, range) ?? [];
  }

  private reach(monster: MonsterRecord, point: Vector3): number {
    return this.host.objects.director?.nearest(monster, point).d ?? Number.POSITIVE_INFINITY;
  }

  private explode(point: Vector3): void {
    const { ctx } = this.host;
    // The ball flies on every page, and must hurt a monster only once.
    for (const monster of ctx.isMaster?.() === false ? [] : [...this.around(point, lookout.blast)]) {
      const gap = this.reach(monster, point);
      if (gap < blast.radius) ctx.hitMonster?.(monster, blastDamage(gap), 0);
    }
    const distance = ctx.player.pos.distanceTo(point);
    if (distance < blast.radius) ctx.hurt?.(blastDamage(distance));
  }
}
