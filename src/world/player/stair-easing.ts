// The feet take a step of a stair at once; the drawn body and the camera rise and sink smoothly.
import type { OwnState } from "./controller";
import { topFallSpeed } from "./ground";

/** Slopes up to this rise for each metre ahead are followed exactly. */
const slopeShare = 0.8;
/** Otherwise the body makes up for a step at this rate per second, but no faster than in a fall. */
const easeRate = 15;
/** The feet sink no deeper than this into a steep slope. */
const deepest = 0.35;

/** The next height of a drawn body on its way to the ground, after some way ahead. */
export function easeHeight(drawn: number, ground: number, ahead: number, dt: number, most = deepest): number {
  const gap = Math.abs(ground - drawn);
  const eased = Math.min(gap * (1 - Math.exp(-easeRate * dt)), topFallSpeed * dt);
  const reach = Math.max(slopeShare * ahead, eased, gap - most);
  return gap <= reach || gap < 0.001 ? ground : drawn + Math.sign(ground - drawn) * reach;
}

/** Settles the player's body after the move of a frame. In the air his height changes smoothly by itself. */
export function settleBody(player: OwnState, dt: number): void {
  const { pos, from, air, jumping } = player;
  const base = air ? pos.y : from.y;
  const ahead = air ? 0 : Math.hypot(pos.x - from.x, pos.z - from.z);
  // A jump may come down on a roof, or far below.
  const most = jumping ? Number.POSITIVE_INFINITY : deepest;
  player.settle = easeHeight(base + player.settle, pos.y, ahead, dt, most) - pos.y;
}
