// What goes on after a body's move: healing over time, the inferno's fuse, twisters and missiles.
import { Vector3 } from "three";
import type { MonsterRecord } from "../bodies";
import { reduceByDefence } from "../rules/formulas";
import { raised } from "../space/directions";
import { turnToward } from "../space/flight";
import { flatDist } from "../space/shapes";
import { falloff } from "./bodies/common";
import type { BodyContext } from "./context";
import { chase, type Flying, fly, missileFlight } from "./flying";

const infernoRadius = 8;
/** Metres from the player beyond which a twister is drawn back. */
const twisterLeash = 30;
const offset = new Vector3();

export const flyingOf = ({ life, host, kind }: BodyContext): Flying => ({
  life,
  effects: host.effects,
  group: kind.group,
});

/** A monster of an earlier stage never dies. */
const lives = ({ host }: BodyContext, monster: MonsterRecord): boolean =>
  !monster.dead && host.getMonsters()?.byActor.get(monster.nr) === monster;

function blast(c: BodyContext, monster: MonsterRecord, damage: number, ko: number): void {
  const { def, lck } = monster.stats;
  c.host.sendHit(monster, reduceByDefence(damage, def, lck, c.random), ko);
}

export function regen(c: BodyContext, duration: number, every: number, lv: number): void {
  const { me } = c.host;
  const until = c.clock + duration;
  let next = c.clock + every;
  c.life.every(() => {
    if (c.clock >= until || me.ko) return false;
    if (c.clock < next) return true;
    next += every;
    me.setHp(me.hp + 100 * lv);
    me.setMp(me.mp + 30 * lv);
    me.setSp(me.sp + 10 * lv);
    return true;
  });
}

export function inferno(c: BodyContext, victim: MonsterRecord, time: number): void {
  const burstAt = c.clock + time;
  c.infernos.add(victim);
  void c.host.effects.spawn(c.kind.group, "inferno_ring", victim.pos);
  c.life.every(() => {
    if (lives(c, victim) && c.clock < burstAt) return true;
    c.infernos.delete(victim);
    if (!lives(c, victim)) return false;
    const centre = victim.pos;
    c.fxAt("fieldOfFire_hit", [centre]);
    for (const monster of c.area(centre, infernoRadius, 5))
      blast(c, monster, Math.floor(9000 * falloff(flatDist(monster.pos, centre), infernoRadius)), 0);
    return false;
  });
}

export function twister(c: BodyContext, prey: MonsterRecord, time: number): void {
  const velocity = new Vector3();
  let hitAt = 0.35;
  c.host.sendAction(`windTwister@${prey.nr}`, null, 1, [prey.pos]);
  fly(flyingOf(c), "windTwister", prey.pos, ({ pos }, dt, flown) => {
    if (c.spent || flown >= time || !lives(c, prey)) return false;
    offset.subVectors(pos, c.host.player.pos).setY(0);
    if (offset.length() > twisterLeash) velocity.addScaledVector(offset, -10 * dt);
    chase(pos, velocity, prey.pos, dt);
    if (flown < hitAt) return true;
    hitAt += 0.35;
    for (const monster of c.area(pos, 2, 6)) c.hit(monster, c.tal(20), 2);
    return true;
  });
}

export function missile(c: BodyContext, prey: MonsterRecord | null, dir: Readonly<Vector3>): void {
  const from = raised(c.host.player.pos, 1.5);
  const velocity = new Vector3().copy(dir).setLength(missileFlight.speed);
  let turnAt = 0.2;
  c.host.sendAction(`gallonMissile_fire@${prey?.nr ?? 0}`, null, 1, [from]);
  fly(flyingOf(c), "gallonMissile_fire", from, (node, dt, flown) => {
    const { pos } = node;
    if (c.spent || flown >= missileFlight.life) return false;
    if (flown >= turnAt) {
      turnAt += 0.2;
      if (prey && lives(c, prey)) turnToward(velocity, pos, c.mid(prey, 1), 0.3);
    }
    node.aim(velocity).pos.addScaledVector(velocity, dt);
    const [struck] = c.area(pos, 0.6, 1.5);
    if (!struck) return true;
    blast(c, struck, c.tal(30), 3);
    c.fxAt("gallonMissile_hit", [pos]);
    return false;
  }).aim(velocity);
}
