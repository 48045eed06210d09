// A hero who shoots backs off from a foe that has come too close.
import { Vector3 } from "three";
import { yawOf } from "../../world/space";
import type { MonsterRecord } from "../bodies";
import { forward } from "../space/directions";
import { flatDist } from "../space/shapes";
import { isFairGame } from "./foes";
import { type Hunt, meleeReach } from "./hunt";
import { atSpot } from "./skills";

/** Seconds. */
const kiteGap = 1.5;
const kiteTime = 3;
const patience = 0.8;
const noKiteTime = 8;
/** Degrees from the line between foe and hero, in the order in which they are liked. */
const turns = [0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180];
const spotsChecked = 5;

/** A foe closer than this is backed off from; 0 for a hero who stands his ground. */
function kiteDistance(reach: number): number {
  const keep = Math.min(reach - 3, Math.max(0.4 * reach, 3.9));
  return keep > meleeReach ? keep : 0;
}

export function isTooClose(hunt: Hunt, foe: MonsterRecord, now: number): boolean {
  const { player, busy } = hunt.ctx;
  const isVain = hunt.quickFoes.has(foe.name) || (hunt.noKite.get(foe) ?? 0) > now;
  const rests = isVain || now - hunt.kiteEndedAt < kiteGap;
  return !rests && !busy() && player.speedMul > 0 && hunt.gapTo(foe) < kiteDistance(hunt.attackReach(foe));
}

/** False when he has nowhere to go. */
export function startBackingOff(hunt: Hunt, foe: MonsterRecord, now: number): boolean {
  const keep = kiteDistance(hunt.attackReach(foe));
  const lo = keep + 1.5;
  const spot = findKiteSpot(hunt, foe, keep, (lo + Math.max(lo + 0.5, hunt.raceReach - 0.3)) / 2);
  if (spot) {
    hunt.kite = { foe, spot, lo, until: now + kiteTime, best: Number.POSITIVE_INFINITY, at: now };
    hunt.walk.turn();
  } else hunt.noKite.set(foe, now + noKiteTime);
  return spot !== null;
}

function findKiteSpot(hunt: Hunt, foe: MonsterRecord, keep: number, gap: number): Vector3 | null {
  const { pos } = hunt.ctx.player;
  const others = hunt
    .living()
    .filter((other) => other !== foe && isFairGame(other) && flatDist(other.pos, pos) <= 30);
  const centre = new Vector3(foe.pos.x, pos.y, foe.pos.z);
  const away = yawOf(pos.x - centre.x, pos.z - centre.z);
  const spots = turns
    .flatMap((turn) => {
      const point = forward(away + (turn * Math.PI) / 180)
        .multiplyScalar(hunt.radiusOf(foe) + gap)
        .add(centre);
      const room = Math.min(15, ...others.map((other) => flatDist(other.pos, point)));
      return room < keep + 1 ? [] : { point, score: flatDist(point, pos) - 0.5 * room };
    })
    .sort((a, b) => a.score - b.score);
  for (const { point } of spots.slice(0, spotsChecked)) {
    const reached = hunt.walk.walkable(point);
    if (reached) return reached;
  }
  return null;
}

/** Ends a plan that is over. */
export function keepsBackingOff(hunt: Hunt, now: number): boolean {
  const { kite: plan } = hunt;
  if (!plan) return false;
  const { foe, spot } = plan;
  const left = flatDist(hunt.ctx.player.pos, spot);
  if (left < plan.best - 0.2) {
    plan.best = left;
    plan.at = now;
  }
  const gap = hunt.gapTo(foe);
  const hasGone = foe !== hunt.foe || foe.dead;
  const isOver = hasGone || gap >= plan.lo || left < atSpot;
  if (!isOver && now <= plan.until && now - plan.at <= patience) return true;
  if (!isOver) hunt.noKite.set(foe, now + noKiteTime);
  // From one who keeps up with him he would only take blows in the back.
  else if (!hasGone && gap < kiteDistance(hunt.attackReach(foe))) hunt.quickFoes.add(foe.name);
  hunt.kite = null;
  hunt.kiteEndedAt = now;
  hunt.walk.turn();
  hunt.owesBlow = true;
  return false;
}
