// Which skill the bot uses next, and the walk to a spot for one that can't be placed where he stands.
import { Vector3 } from "three";
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";
import { autoSkillOrder } from "../../game/rules/characters/commands";
import type { MonsterRecord } from "../bodies";
import { forward } from "../space/directions";
import { flatDist } from "../space/shapes";
import type { BuildPlan, Hunt } from "./hunt";

export interface SkillChoice {
  /** Null for the normal attack. */
  readonly slot: number | null;
  readonly reach: number;
  readonly name: string;
  readonly spot?: Vector3;
}

/** Metres. Skills might hurt somebody who is to be protected. */
const allyDistance = 8;
const aimedReach = 9;
const closeReach = 2.5;
const rings = [0.8, 0.55, 0.3];
const directions = 16;
const spotsChecked = 6;
export const atSpot = 0.7;
/** Seconds. */
export const buildTime = 8;
const settleTime = 0.4;
const badSpotTime = 20;

export function pickSkill(hunt: Hunt, foe: MonsterRecord, now: number): SkillChoice {
  const { ctx } = hunt;
  const plain = { slot: null, reach: hunt.attackReach(foe), name: "" };
  const isAllyNear = ({ ally, pos }: MonsterRecord) => ally && flatDist(pos, ctx.player.pos) < allyDistance;
  if (!Settings.autoSkills || ctx.getBody() || hunt.living().some(isAllyNear)) return plain;
  for (const slot of autoSkillOrder(Settings.autoOrder)) {
    const pick =
      !Settings.autoOff.includes(slot) && (hunt.slotsAt.get(slot) ?? 0) <= now && ctx.autoSkill(slot);
    if (!pick) continue;
    const { name, fits } = pick;
    const reach = pick.reach ?? (pick.build ? plain.reach : pick.mode === 2 ? aimedReach : closeReach);
    if (!fits) return { slot, reach, name };
    hunt.badSpots = hunt.badSpots.filter(({ until }) => until > now);
    const spot = findBuildSpot(hunt, foe, reach, fits);
    if (spot) return { slot, reach, name, spot };
    hunt.retrySlot(slot, now);
  }
  return plain;
}

function findBuildSpot(
  hunt: Hunt,
  foe: MonsterRecord,
  reach: number,
  fits: (position: Vector3) => boolean,
): Vector3 | null {
  const { pos } = hunt.ctx.player;
  const centre = new Vector3(foe.pos.x, pos.y, foe.pos.z);
  const points = rings
    .map((part) => hunt.radiusOf(foe) + Math.max(1.5, reach * part))
    .flatMap((radius) =>
      Array.from({ length: directions }, (_, i) =>
        forward((2 * Math.PI * i) / directions)
          .multiplyScalar(radius)
          .add(centre),
      ),
    )
    .filter((point) => !hunt.badSpots.some((bad) => flatDist(bad.pos, point) < 1.5) && fits(point))
    .sort((a, b) => flatDist(a, pos) - flatDist(b, pos));
  for (const point of points.slice(0, spotsChecked)) {
    const reached = hunt.walk.walkable(point);
    if (reached && fits(reached)) return reached;
  }
  return points.at(0) ?? null;
}

export function giveUpBuild(hunt: Hunt, { spot, slot }: BuildPlan, now: number): false {
  hunt.badSpots.push({ pos: spot, until: now + badSpotTime });
  hunt.retrySlot(slot, now);
  hunt.build = null;
  return false;
}

/** True when it has taken the think. */
export function buildStep(hunt: Hunt, now: number): boolean {
  const { ctx, walk, build: plan } = hunt;
  if (!plan || plan.foe !== hunt.foe || plan.foe.dead) {
    hunt.build = null;
    return false;
  }
  if (now > plan.until) return giveUpBuild(hunt, plan, now);
  if (flatDist(ctx.player.pos, plan.spot) > atSpot) {
    walk.moveTo(plan.spot);
    hunt.setStatus(translate("เดินไปหาที่วาง {name}", { name: plan.name }));
    return true;
  }
  if (Math.abs(ctx.player.pos.y - plan.spot.y) > 1.5) return giveUpBuild(hunt, plan, now);
  walk.stop();
  plan.settle ||= now + settleTime;
  if (now < plan.settle || ctx.busy()) return true;
  hunt.aimAt(plan.foe);
  if (!ctx.useSkill(plan.slot)) hunt.retrySlot(plan.slot, now);
  hunt.build = null;
  return true;
}
