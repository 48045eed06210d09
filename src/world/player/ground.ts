// Feet and ground: walking onto it, staying on it, leaving it at a ledge, and falling.
import type { Flat } from "../space";
import type { PlayerController } from "./controller";

/** Fall acceleration in m/s². */
export const gravity = 9;
export const topFallSpeed = 18;
/** The vertical speed while standing, with which a fall begins. */
export const groundStickSpeed = -9;
const dropMargin = 0.05;
/** Whoever walks takes a stair down in his stride, however quickly the frames follow each other. */
const strideDown = 0.35;
/** Metres. */
const longestPart = 0.05;
/** How far above the feet the search for a moving floor begins, and how deep it reaches. */
const floorProbeRise = 0.3;
const floorProbeReach = 40;

/** How much lower the ground may be after a frame for the feet to stay on it. */
export const drop = (dt: number): number => gravity * dt + dropMargin;

export function leaveGround(player: PlayerController): void {
  player.air = true;
  player.vSpeed = groundStickSpeed;
}

export function land(player: PlayerController): void {
  player.air = false;
  player.vSpeed = groundStickSpeed;
}

const part = { x: 0, z: 0 };

/** A step over the collision world, in short parts: a long one would take the second step of a stair for a wall. */
export function walk(player: PlayerController, delta: Flat, dt: number, lift = 0): boolean {
  const parts = Math.max(1, Math.ceil(Math.hypot(delta.x, delta.z) / longestPart));
  part.x = delta.x / parts;
  part.z = delta.z / parts;
  let moved = false;
  for (let i = 0; i < parts; i++) {
    const wasInAir = player.air;
    if (!walkPart(player, dt, lift)) break;
    moved = true;
    if (player.air && !wasInAir) break;
  }
  return moved;
}

/** Off a ledge a step starts a fall instead of a snap. */
function walkPart(player: PlayerController, dt: number, lift: number): boolean {
  const { pos } = player;
  const before = pos.y;
  if (!player.nav.move(pos, part, lift)) return false;
  if (player.floating) return true;
  if (player.air) {
    if (pos.y >= before - 0.0001) land(player);
    else pos.y = before;
  } else if (pos.y < before - Math.max(strideDown, drop(dt))) {
    pos.y = before;
    leaveGround(player);
  }
  return true;
}

/** One frame of gravity. Answers whether the character was in the air. */
export function fall(player: PlayerController, dt: number): boolean {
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
export function dropWhereGroundEnds(player: PlayerController, dt: number): number | null {
  const { pos } = player;
  const ground = player.nav.groundAt(pos.x, pos.y, pos.z);
  if (ground !== null && ground < pos.y - drop(dt)) leaveGround(player);
  return ground;
}

/** Somebody who stands rides on a floor that rises or sinks, and drops when it is taken away. */
export function followGround(player: PlayerController, dt: number): void {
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
