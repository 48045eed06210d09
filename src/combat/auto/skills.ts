// Which skill the bot uses next, and the walk to a spot for one that can't be placed where he stands.
import { Vector3 } from "three";
import { Settings } from "../../core/settings";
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
const buildTime = 8;
const settleTime = 0.4;
const badSpotTime = 20;

export const plainBlow = (hunt: Hunt, foe: MonsterRecord): SkillChoice => ({
  slot: null,
  reach: hunt.attackReach(foe),
  name: "",
});

/** One that wants a better place becomes a plan. */
export function pickSkill(hunt: Hunt, foe: MonsterRecord, now: number): SkillChoice {
  const { ctx } = hunt;
  const plain = plainBlow(hunt, foe);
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
    if (spot) {
      hunt.build = { slot, spot, name, foe, until: now + buildTime, settle: 0 };
      hunt.walk.turn();
      return { slot, reach, name };
    }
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

const isAtSpot = (pos: Readonly<Vector3>, { spot }: BuildPlan): boolean => flatDist(pos, spot) <= atSpot;

export function giveUpBuild(hunt: Hunt, { spot, slot }: BuildPlan, now: number): void {
  hunt.badSpots.push({ pos: spot, until: now + badSpotTime });
  hunt.retrySlot(slot, now);
  hunt.build = null;
}

/** Ends a plan that is over. */
export function keepsPlacing(hunt: Hunt, now: number): boolean {
  const { build: plan } = hunt;
  if (!plan) return false;
  const { pos } = hunt.ctx.player;
  if (plan.foe !== hunt.foe || plan.foe.dead) hunt.build = null;
  else if (now > plan.until || (isAtSpot(pos, plan) && Math.abs(pos.y - plan.spot.y) > 1.5))
    giveUpBuild(hunt, plan, now);
  return hunt.build !== null;
}

export function goToSpot(hunt: Hunt, plan: BuildPlan, now: number): void {
  const { ctx, walk } = hunt;
  if (!isAtSpot(ctx.player.pos, plan)) {
    walk.moveTo(plan.spot);
    return;
  }
  walk.stop();
  plan.settle ||= now + settleTime;
  if (now < plan.settle || ctx.busy()) return;
  hunt.aimAt(plan.foe);
  if (!ctx.useSkill(plan.slot)) hunt.retrySlot(plan.slot, now);
  hunt.build = null;
}
