// A hero who shoots backs off from a foe that has come too close.
import { Vector3 } from "three";
import { translate } from "../../core/text";
import { yawOf } from "../../world/space";
import type { MonsterRecord } from "../bodies";
import { forward } from "../space/directions";
import { flatDist } from "../space/shapes";
import { isFairGame } from "./foes";
import { type Hunt, meleeReach, nameOf } from "./hunt";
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

/** True when he has begun to back off. */
export function startKite(hunt: Hunt, foe: MonsterRecord, now: number): boolean {
  const keep = kiteDistance(hunt.attackReach(foe));
  const rests = now - hunt.kiteEndedAt < kiteGap || (hunt.noKite.get(foe) ?? 0) > now;
  if (keep === 0 || hunt.gapTo(foe) >= keep || rests || hunt.ctx.busy()) return false;
  const lo = keep + 1.5;
  const spot = findKiteSpot(hunt, foe, keep, (lo + Math.max(lo + 0.5, hunt.raceReach - 0.3)) / 2);
  if (!spot) {
    hunt.noKite.set(foe, now + noKiteTime);
    return false;
  }
  hunt.kite = { foe, spot, lo, until: now + kiteTime, best: Number.POSITIVE_INFINITY, at: now };
  hunt.walk.turn();
  return kiteStep(hunt, now);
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

/** True when it has taken the think. */
export function kiteStep(hunt: Hunt, now: number): boolean {
  const { kite: plan } = hunt;
  if (!plan) return false;
  const { foe, spot } = plan;
  const left = flatDist(hunt.ctx.player.pos, spot);
  if (left < plan.best - 0.2) {
    plan.best = left;
    plan.at = now;
  }
  const isOver = foe !== hunt.foe || foe.dead || hunt.gapTo(foe) >= plan.lo || left < atSpot;
  const hasFailed = !isOver && (now > plan.until || now - plan.at > patience);
  if (hasFailed) hunt.noKite.set(foe, now + noKiteTime);
  if (isOver || hasFailed) {
    hunt.kite = null;
    hunt.kiteEndedAt = now;
    hunt.walk.turn();
    hunt.owesBlow = true;
    return false;
  }
  hunt.walk.moveTo(spot);
  hunt.setStatus(translate("ถอยออกจาก {name}", nameOf(foe)));
  return true;
}
