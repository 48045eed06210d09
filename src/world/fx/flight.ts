// The straight flight of arrows, balls and blades.
import { type Object3D, Vector3 } from "three";
import { type Outside, ownValue } from "../../core/read";
import { willMoveByHand } from "../scene/by-hand";
import { flipZ } from "./effect-space";
import { readParams } from "./params";
import type { EffectPart, Triple } from "./types";

const defaults = { velocity: [0, 0, 0] as [number, number, number], life: 0 };

/** Some scripts fly at a speed of their own, in metres per second. */
const velocityOverrides: Readonly<Record<string, Triple>> = {
  Whale_javelin: [0, 0, 24],
  Sheep_homingLight: [0, 0, 12],
  Mole_nAttack: [0, 0, 15],
  Monkey_fireBall: [0, 0, 30],
  Monkey_earthPulse: [0, 0, 15],
  Penguin_nAttack: [0, 0, 14],
};

export class ProjectileMotion implements EffectPart {
  dead = false;
  /** Seconds of flight, when a skill's step sets them; 0 for no end. */
  flightTime: number | null = null;
  private readonly velocity: Triple;
  private readonly life: number;
  private clock = 0;
  /** In the space of the node's parent, from the first move on. */
  private way: Vector3 | null = null;

  constructor(
    readonly node: Object3D,
    component: Outside,
    scripts: readonly string[],
  ) {
    const { velocity, life } = readParams(defaults, component);
    willMoveByHand(node);
    this.life = life;
    this.velocity =
      scripts.map((script) => ownValue(velocityOverrides, script)).find((found) => found) ?? velocity;
  }

  update(dt: number): void {
    const { node } = this;
    const life = this.flightTime ?? this.life;
    this.clock += dt;
    if (life > 0 && this.clock > life) {
      node.visible = false;
      this.dead = true;
      return;
    }
    this.way ??= flipZ(new Vector3(...this.velocity)).applyQuaternion(node.quaternion);
    node.position.addScaledVector(this.way, dt);
  }
}
