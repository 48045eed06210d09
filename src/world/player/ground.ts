// Feet and ground: walking onto it, staying on it, leaving it at a ledge, and falling.
import { Vector3 } from "three";
import type { Flat } from "../space";
import type { OwnState } from "./controller";

/** Fall acceleration in m/s². */
export const gravity = 9;
export const topFallSpeed = 18;
/** The vertical speed while standing, with which a fall begins. */
export const groundStickSpeed = -9;
const dropMargin = 0.05;
/** Whoever walks takes a stair down in his stride, however quickly the frames follow each other. */
const strideDown = 0.35;
/** Metres. Nobody gets farther in one step, whatever another page asks for. */
const longestStep = 100;
const longestPart = 0.05;
/** How far above the feet the search for a moving floor begins, and how deep it reaches. */
const floorProbeRise = 0.3;
const floorProbeReach = 40;

/** How much lower the ground may be after a frame for the feet to stay on it. */
export const drop = (dt: number): number => gravity * dt + dropMargin;

function leaveGround(player: OwnState): void {
  player.air = true;
  player.vSpeed = groundStickSpeed;
}

export function land(player: OwnState): void {
  player.air = false;
  player.vSpeed = groundStickSpeed;
}

const whole = { x: 0, z: 0 };
const part = { x: 0, z: 0 };
const start = new Vector3();

/**
 * A step over the collision world. One that meets something is taken again in short parts: as a whole it would take the
 * second step of a stair for a wall, or for a ledge.
 */
export function walk(player: OwnState, delta: Flat, dt: number, lift = 0): boolean {
  const { pos, nav } = player;
  const length = Math.hypot(delta.x, delta.z);
  const share = length > longestStep ? longestStep / length : 1;
  whole.x = share * delta.x;
  whole.z = share * delta.z;
  const parts = Math.max(1, Math.ceil((share * length) / longestPart));
  if (parts > 1) {
    start.copy(pos);
    const free = nav.move(pos, whole, lift) && !nav.slid && pos.y > start.y - strideDown;
    if (free) {
      takeHeight(player, start.y, dt);
      return true;
    }
    pos.copy(start);
  }
  part.x = whole.x / parts;
  part.z = whole.z / parts;
  let moved = false;
  for (let i = 0; i < parts; i++) {
    const { air } = player;
    const before = pos.y;
    if (!nav.move(pos, part, lift)) break;
    moved = true;
    takeHeight(player, before, dt);
    if (player.air && !air) break;
  }
  return moved;
}

/** After a step the feet are on the ground there. Off a ledge it starts a fall instead of a snap. */
function takeHeight(player: OwnState, before: number, dt: number): void {
  const { pos } = player;
  if (player.floating) return;
  if (player.air) {
    if (pos.y >= before - 0.0001) land(player);
    else pos.y = before;
  } else if (pos.y < before - Math.max(strideDown, drop(dt))) {
    pos.y = before;
    leaveGround(player);
  }
}

/** One frame of gravity. Answers whether the character was in the air. */
export function fall(player: OwnState, dt: number): boolean {
  if (!player.air) return false;
  if (player.floating || player.thrown > 0) {
    land(player);
    return false;
  }
  const { pos } = player;
  player.vSpeed = Math.max(-topFallSpeed, player.vSpeed - gravity * dt);
  const ground = player.nav.groundAt(pos.x, pos.y, pos.z);
  const next = pos.y + player.vSpeed * dt;
  if (ground === null) land(player);
  else if (next <= ground) {
    pos.y = ground;
    land(player);
  } else pos.y = next;
  return true;
}

/** Leaves the ground when it is gone from under the feet. */
export function dropWhereGroundEnds(player: OwnState, dt: number): number | null {
  const { pos } = player;
  const ground = player.nav.groundAt(pos.x, pos.y, pos.z);
  if (ground !== null && ground < pos.y - drop(dt)) leaveGround(player);
  return ground;
}

/** Somebody who stands rides on a floor that rises or sinks, and drops when it is taken away. */
export function followGround(player: OwnState, dt: number): void {
  const { pos } = player;
  const hit = player.nav.hitBelow(pos.x, pos.z, pos.y + floorProbeRise, floorProbeReach);
  const floor = hit?.object ?? null;
  const height = floor ? (floor.matrixWorld.elements[13] ?? 0) : 0;
  if (hit && floor === player.floorObj && Math.abs(height - player.floorAt) > 0.0001) {
    player.from.y += hit.point.y - pos.y;
    pos.y = hit.point.y;
  } else {
    const ground = dropWhereGroundEnds(player, dt);
    if (ground !== null && !player.air && ground < pos.y - 0.005) {
      pos.y = ground;
    }
  }
  player.floorObj = floor;
  player.floorAt = height;
}
