// The bot's think while he has a foe: back off, place something, close in, or strike.
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";
import type { MonsterRecord } from "../bodies";
import { hasLineOfSight } from "./foes";
import { type Hunt, meleeReach, nameOf } from "./hunt";
import { kiteStep, startKite } from "./kite";
import { buildStep, buildTime, pickSkill } from "./skills";

/** Metres. */
const rangedAbove = 4;
/** A large body may keep the hero off before he is in reach. He goes on to it when his blows don't land. */
const largeBodySlack = 4.5;
/** Seconds. */
const harmlessShots = 5;
const chargeRest = 3;

export function engage(hunt: Hunt, foe: MonsterRecord, now: number): void {
  const { ctx, walk } = hunt;
  if (kiteStep(hunt, now) || buildStep(hunt, now)) return;
  const { slot, reach, name, spot } = pickSkill(hunt, foe, now);
  if (spot && slot !== null) {
    hunt.build = { slot, spot, name, foe, until: now + buildTime, settle: 0 };
    walk.turn();
    buildStep(hunt, now);
    return;
  }
  const radius = hunt.radiusOf(foe);
  const ranged = reach > rangedAbove;
  const inReach =
    hunt.gapTo(foe) <= reach + (radius > 0 && !ranged && !hunt.outOfShot.has(foe) ? largeBodySlack : 0) &&
    Math.abs(foe.pos.y - ctx.player.pos.y) < 3 + radius &&
    (!ranged || hasLineOfSight(hunt, foe));
  if (!inReach) chase(hunt, foe);
  else if (!(ranged && startKite(hunt, foe, now))) {
    walk.stop();
    fight(hunt, foe, slot, now);
  }
}

function chase(hunt: Hunt, foe: MonsterRecord): void {
  hunt.walk.moveTo(foe.pos);
  const text = hunt.outOfShot.has(foe) ? "เข้าใกล้ {name} (ยิงจากไกลไม่โดน)" : "ไล่ตาม {name}";
  hunt.setStatus(translate(hunt.walk.route.planning ? "หาทางไป {name}" : text, nameOf(foe)));
}

function fight(hunt: Hunt, foe: MonsterRecord, slot: number | null, now: number): void {
  const { ctx } = hunt;
  hunt.aimAt(foe);
  hunt.setStatus(translate("ต่อสู้ {name}", nameOf(foe)));
  const unhurt = secondsUnhurt(hunt, foe, now);
  if (!ctx.busy()) hunt.casting = null;
  if (slot !== null) {
    if (ctx.busy()) return;
    if (ctx.useSkill(slot)) {
      hunt.casting = slot;
      hunt.owesBlow = false;
      return;
    }
    hunt.retrySlot(slot, now);
  } else if (
    unhurt > harmlessShots &&
    (hunt.raceReach > meleeReach || hunt.radiusOf(foe) > 0 || ctx.getBody())
  )
    hunt.outOfShot.add(foe);
  if (!charge(hunt, now)) strike(hunt);
}

function charge(hunt: Hunt, now: number): boolean {
  const { autoCharge } = Settings;
  if (autoCharge <= 0 || hunt.owesBlow || now < hunt.chargeAt || hunt.ctx.busy()) return false;
  if (!hunt.ctx.charge(autoCharge)) return false;
  hunt.chargeAt = now + autoCharge + chargeRest;
  return true;
}

function strike(hunt: Hunt): void {
  const { ctx } = hunt;
  const wasFree = !ctx.busy();
  ctx.attack();
  if (wasFree && ctx.busy()) hunt.owesBlow = false;
}

/** Counts only the time of unbroken fighting. */
function secondsUnhurt(hunt: Hunt, foe: MonsterRecord, now: number): number {
  const last = hunt.damage;
  const goesOn = last?.foe === foe && foe.hp >= last.hp && now - last.foughtAt <= 1;
  hunt.damage = { foe, hp: foe.hp, at: goesOn ? last.at : now, foughtAt: now };
  return now - hunt.damage.at;
}
