// A boss that takes to the air and follows the waypoints of its map, until it tires or is shot down.
import { Vector3 } from "three";
import { lerp } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import type { Point } from "../../../world/space";
import { flatDist, flatDistanceSq } from "../../space/shapes";
import { play } from "../clips";
import { face, isSendDue, sendPosition, takeToken } from "../drive";
import type { MonsterRecord } from "../record";
import type { MonsterDirectorOptions, MonsterWorld, PlayerEntry } from "../types";
import type { Flight } from "./types";

const flightMission = 946;
const mostWaypoints = 150;
const flightSeconds = 90;
export const flightCooldown = 120;

export async function flightPathOf({ code, markers }: MonsterDirectorOptions): Promise<Point[]> {
  const found = code === flightMission ? await markers?.catch(() => null) : null;
  if (!found) return [];
  return Array.from({ length: mostWaypoints }, (_, i) => ownValue(found, `waypoint_(${i + 1})`)).flatMap(
    (marker) => (marker ? [{ x: marker[0], y: marker[1], z: marker[2] }] : []),
  );
}

export function giveFlight(world: MonsterWorld, monster: MonsterRecord): void {
  if (world.options.code !== flightMission) return;
  const from = new Vector3();
  monster.flight = { on: false, at: 0, from, speed: 0, hp: 0, until: 0, checkAt: 0, readyAt: 0, since: null };
}

export function flierSees({ pos, yaw }: MonsterRecord, player: PlayerEntry): boolean {
  const distance = pos.distanceTo(player.pos);
  if (Math.abs(player.pos.y - pos.y) >= 3 || distance >= 32) return false;
  const ahead = (player.pos.x - pos.x) * Math.sin(yaw) + (player.pos.z - pos.z) * Math.cos(yaw);
  return distance < 12 || ahead > 0.5 * distance;
}

export function takeOff(
  { flightPath }: MonsterWorld,
  monster: MonsterRecord,
  flight: Flight,
  now: number,
): void {
  const distances = flightPath.map((point) => monster.pos.distanceToSquared(point));
  flight.at = distances.indexOf(Math.min(...distances));
  flight.from.copy(monster.pos);
  flight.speed = 0;
  flight.hp = monster.hp;
  flight.until = now + flightSeconds;
  flight.checkAt = now + 0.1;
  flight.readyAt = now + flightCooldown;
  flight.since = null;
  flight.on = true;
  monster.flying = true;
  monster.stroll = null;
  play(monster, "fly");
}

/** A flier without a script takes off after two seconds with a target, while it is healthy enough. */
export function takesOff(
  world: MonsterWorld,
  monster: MonsterRecord,
  hasTarget: boolean,
  now: number,
): boolean {
  const { flight } = monster;
  if (!flight || world.flightPath.length === 0) return false;
  flight.since = hasTarget && monster.aggressive ? (flight.since ?? now) : null;
  if (flight.since === null || flight.since + 2 > now) return false;
  if (monster.hp <= 0.35 * monster.maxHp || now < flight.readyAt) return false;
  takeOff(world, monster, flight, now);
  return true;
}

export function land(
  world: MonsterWorld,
  monster: MonsterRecord,
  now: number,
  why: "time" | "hurt" | "ko",
): void {
  const { flight, pos } = monster;
  if (!flight) return;
  const control = monster.brain?.cc;
  flight.on = false;
  monster.flying = false;
  control?.setAction("standby", "none");
  if (why === "hurt") {
    flight.readyAt = now + flightCooldown;
    control?.addTimeOut("fly", flightCooldown);
  } else if (why === "time") {
    monster.unalert = true;
    if (control) {
      control.isAlert = 0;
      control.myAttackTarget = null;
    }
  }
  pos.y = world.nav.standAt(pos.x, pos.y, pos.z);
  monster.root.position.copy(monster.home.copy(pos));
  monster.stroll = null;
  monster.restUntil = now + 1;
  monster.moving = false;
  play(monster, "root");
  sendPosition(world, monster, 0);
}

/** A snapshot has put it somewhere. It stays up only while another page is heard to fly it. */
export function breakFlight({ nav }: MonsterWorld, monster: MonsterRecord, flight: Flight): void {
  const { pos, brain } = monster;
  const ground = nav.standAt(pos.x, pos.y, pos.z);
  // Its script waits for the end of the flight.
  if (flight.on) brain?.cc.setAction("standby", "none");
  monster.flying &&= !flight.on && pos.y > ground + 1;
  flight.on = false;
  if (monster.flying) return;
  monster.aiClip = null;
  pos.y = ground;
}

function flyToward(
  world: MonsterWorld,
  monster: MonsterRecord,
  flight: Flight,
  to: Readonly<Point>,
  dt: number,
) {
  const { pos } = monster;
  face(monster, to);
  flight.speed = lerp(flight.speed, 2 * (monster.stats.runSpeed ?? 5), 4 * dt);
  const share = (flight.speed * dt) / flatDist(pos, to);
  pos.x = lerp(pos.x, to.x, share);
  pos.z = lerp(pos.z, to.z, share);
  const leg = flatDist(flight.from, to);
  const path = leg > 0 ? lerp(flight.from.y, to.y, 1 - flatDist(pos, to) / leg) : to.y;
  const ground =
    world.nav.surfaceAt(pos.x, pos.z, Math.max(path, pos.y) + 1.5, 40) ?? Number.NEGATIVE_INFINITY;
  pos.y = Math.max(ground, lerp(pos.y, Math.max(path, ground), 6 * dt));
}

export function fly(world: MonsterWorld, monster: MonsterRecord, dt: number, now: number): void {
  const { flight } = monster;
  if (!flight) return;
  const waypoint = world.flightPath[flight.at];
  if (flatDistanceSq(monster.pos, waypoint) < 2) {
    flight.from.copy(waypoint);
    flight.at = (flight.at + 1) % world.flightPath.length;
  } else flyToward(world, monster, flight, waypoint, dt);
  play(monster, "fly");
  const checks = now > flight.checkAt;
  if (checks) flight.checkAt = now + 1;
  if (now > flight.until) land(world, monster, now, "time");
  else if (checks && monster.hp <= flight.hp - 0.05 * monster.maxHp) land(world, monster, now, "hurt");
  else if (isSendDue(world, monster, now) && takeToken(world, monster, now))
    sendPosition(world, monster, flight.speed);
}
