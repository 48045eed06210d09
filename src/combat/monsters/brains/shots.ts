// What monsters throw and spit. Every page shows the shots; they hit only on the page that drives the shooter.
import {
  AdditiveBlending,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  SphereGeometry,
  Vector3,
} from "three";
import { ownValue } from "../../../core/read";
import { type ComingEffect, endEffect } from "../../../world/fx/end-effect";
import { forward, localOffset, upAxis } from "../../space/directions";
import { sweep } from "../../space/flight";
import type { MonsterRecord } from "../record";
import { isFoePlayer, onPlayersSide } from "../sides";
import { scriptRadius } from "../sizes";
import { attackRows, positionOf } from "./look-ups";
import type { MonsterProjectileSpec } from "./move-data";
import { type Blow, land } from "./strikes";
import type { Act, Brains } from "./types";
import { relationTo, type Victim } from "./victims";

/**
 * Sends out what monsters shoot, moves it frame by frame and lets it strike. A call to fire works
 * out start and direction and gives them to launch, which puts a node in the scene and a record in
 * the flying list. From then on fly ages and moves each record, asks victimOf for somebody within
 * reach and hands the stored blow to land. The shots share one geometry and one material, so
 * ending a shot only takes away its node and effect, and dispose frees the shared pair last.
 */
interface Shot {
  readonly shooter: MonsterRecord;
  readonly node: Object3D;
  readonly velocity: Vector3;
  readonly mine: boolean;
  readonly blow: Blow;
  readonly effect: ComingEffect;
  life: number;
}

const stretch = 3;
const playerReach = 0.9;
const monsterReach = 0.6;
/**
 * Scratch vectors, overwritten by each use. While way carries the step into sweep, the callback
 * writes to aimed, so the two cannot be one.
 */
const aimed = new Vector3();
const way = new Vector3();

export class Shots {
  private readonly flying: Shot[] = [];
  private readonly ball = new SphereGeometry(0.16, 10, 8);
  private readonly glow = new MeshBasicMaterial({
    color: 0xffe2a0,
    blending: AdditiveBlending,
    transparent: true,
    opacity: 0.95,
    depthWrite: false,
  });

  constructor(private readonly brains: Brains) {}

  /**
   * A single shot starts 1.2 up and 0.6 ahead and aims 0.9 above the target's position, the height
   * at which victimOf looks for players. Without a target, or with one closer than 0.1, it goes
   * where the monster faces.
   */
  fire(monster: MonsterRecord, act: Act, call: string, spec: MonsterProjectileSpec): void {
    const { pos, yaw } = monster;
    const start = localOffset(0, 1.2, 0.6, yaw).add(pos);
    const target = positionOf(this.brains, act.target);
    const toTarget = target?.clone().addScaledVector(upAxis, 0.9).sub(start);
    const dir = toTarget && toTarget.length() > 0.1 ? toTarget.normalize() : forward(yaw);
    if (!spec.fan) {
      this.launch(monster, act, call, spec, start, dir);
      return;
    }
    const [count, degrees] = spec.fan;
    dir.setY(0).normalize();
    for (let i = 0; i < count; i += 1) {
      // Turns add up from the aim to one side: a fan of [3, 20] flies at 0, -20 and -40 degrees.
      const turned = dir.clone().applyAxisAngle(upAxis, MathUtils.degToRad(-degrees * i));
      this.launch(monster, act, call, spec, turned.clone().add(pos).add(upAxis), turned);
    }
  }

  /**
   * Takes over dir, which is scaled in place to become the velocity, so each call needs a vector
   * of its own; start is only copied.
   */
  private launch(
    shooter: MonsterRecord,
    act: Act,
    call: string,
    spec: MonsterProjectileSpec,
    start: Vector3,
    dir: Vector3,
  ): void {
    const { brains } = this;
    const first = attackRows(brains, shooter, act.name).hits[0];
    const own = ownValue(shooter.shotAs ?? {}, call);
    // The shooter's own entry for this call replaces both values. Otherwise each one comes from
    // the spec, then from the move's first hit row, then from the default; a 0 in the spec counts
    // as given.
    const row = own ?? { dmg: spec.dmg ?? first?.dmg ?? "atk", ko: spec.ko ?? first?.ko ?? 1 };
    const sphere = new Mesh(this.ball, this.glow);
    sphere.scale.set(1, 1, stretch).multiplyScalar(own?.scale ?? 1);
    const node = new Object3D().add(sphere);
    node.position.copy(start);
    // Effects look along -z.
    node.lookAt(aimed.subVectors(start, dir));
    brains.monsters.options.engine.scene.add(node);
    this.flying.push({
      shooter,
      node,
      velocity: dir.multiplyScalar(spec.speed),
      life: spec.life,
      mine: act.mine,
      blow: { row, move: "", effectMove: call.replace(/_fire\d*$/, ""), index: 0 },
      effect: spec.field ? this.dress(shooter, spec.field, node, sphere) : null,
    });
  }

  /** The plain glow flies until the shot's own effect is there. */
  private async dress(shooter: MonsterRecord, field: string, node: Object3D, sphere: Object3D) {
    const found = await this.brains.fxOf(shooter, field.startsWith("@") ? field : `@${field}`);
    const effect =
      found && (await this.brains.monsters.options.effects?.attach(...found, node, { still: true }));
    if (effect) sphere.visible = false;
    return effect ?? null;
  }

  /**
   * Returns the first match, not the nearest, and tries players before monsters. A monster of
   * radius 1.5 is reached within 0.6 + 1.5 = 2.1 of the point 1 above its position.
   */
  private victimOf({ shooter, node }: Shot): Victim | null {
    const world = this.brains.monsters;
    const from = node.position;
    const reaches = (pos: Readonly<Vector3>, up: number, reach: number): boolean =>
      aimed.copy(pos).addScaledVector(upAxis, up).distanceTo(from) <= reach;
    if (!onPlayersSide(world, shooter))
      for (const player of world.players())
        if (isFoePlayer(world, shooter, player) && reaches(player.pos, 0.9, playerReach))
          return { as: "player", actor: player.actor, pos: player.pos, from };
    for (const monster of world.byActor.values()) {
      const as = relationTo(world, shooter, monster);
      if (as && reaches(monster.pos, 1, monsterReach + scriptRadius(monster)))
        return { as, actor: monster.nr, pos: monster.pos, monster, from };
    }
    return null;
  }

  fly(dt: number): void {
    const { flying } = this;
    let kept = 0;
    for (let i = 0; i < flying.length; i += 1) {
      const shot = flying[i];
      shot.life -= dt;
      const { shooter } = shot;
      // Asked anew each frame, since the shooter may die or pass to another page while the shot
      // flies. A shot whose life runs out in this frame no longer hurts.
      const hurts = shot.life > 0 && shot.mine && !shooter.dead && this.brains.drivenHere(shooter);
      const victim = sweep(shot.node.position, way.copy(shot.velocity).multiplyScalar(dt), () =>
        hurts ? this.victimOf(shot) : null,
      );
      if (victim) land(this.brains, shot.shooter, shot.blow, victim);
      if (victim || shot.life <= 0) end(shot);
      else flying[kept++] = shot;
    }
    flying.length = kept;
  }

  dispose(): void {
    this.flying.splice(0).forEach(end);
    this.ball.dispose();
    this.glow.dispose();
  }
}

function end({ node, effect }: Shot): void {
  node.removeFromParent();
  endEffect(effect);
}
