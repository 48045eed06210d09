// What happens to the bison without his doing: guards by distance, rage when he is hurt, and his lordship over allies.
import { percentOf } from "../../../core/numbers";
import type { HeroApi, IncomingHit, RaceHookSet } from "../../hero-api";
import { bonus, luckRoll, passiveRunLength, raceMemory } from "../common";
import { sharedPassives } from "../passives";
import { passives } from "./passives";

/** The times from which each rule may act again. */
const memoryOf = raceMemory("bsn", () => ({ bloodAt: Number.NEGATIVE_INFINITY, furyAt: 0, lordAt: 0 }));

/** A guard takes 16 or 24 per cent off, and with its shield everything. */
function guard(hero: HeroApi, hit: IncomingHit, ids: readonly number[], shield: string): void {
  // The run is tested before the shield, so a shield status without the matching guard passive
  // does nothing. A run of 1 turns 100 into 84 and a run of 2 into 76; rounding up keeps a hit of
  // 1 at 1.
  const run = passiveRunLength(hero, ids);
  if (run === 0) return;
  hit.dmg = Math.ceil(hit.dmg * (1 - 0.08 * (run + 1)));
  if (hero.mine(shield) > 0) hit.dmg = hit.ko = 0;
}

function bisonIntake(hero: HeroApi, hit: IncomingHit): IncomingHit {
  const thorns = passiveRunLength(hero, passives.thorns);
  // Thorns answer first, while the damage is still untouched. Placed after the guards, they would
  // fail against a hit that a shield had brought to 0.
  if (hit.dmg > 0 && thorns > 0) hero.thorns(hit.from, thorns);
  if (hero.has(sharedPassives.deepCharge) && hero.chargeMove() === "cAttack1") hit.ko = 0;
  // The order matters: perfectArmor also clears the ko, while perfectShield leaves it standing.
  // The distance guards come last and need a source to measure from.
  if (hero.mine("perfectArmor") > 0) hit.dmg = hit.ko = 0;
  else if (hero.mine("perfectShield") > 0) hit.dmg = 0;
  else if (hit.from) {
    // Limits are squared distances: near is under 4, or 9 with greatNearGuard; far is over 12, or
    // 9 with greatFarGuard. No hit can meet both guards, as even with both passives a rounded
    // square of exactly 81 meets neither.
    const squared = Math.ceil(hit.from.pos.distanceToSquared(hero.pos()));
    if (squared < (hero.has(passives.greatNearGuard) ? 81 : 16))
      guard(hero, hit, passives.nearGuard, "ironShield");
    if (squared > (hero.has(passives.greatFarGuard) ? 81 : 144))
      guard(hero, hit, passives.farGuard, "diamondShield");
  }
  return hit;
}

function bisonHurt(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const blood = passiveRunLength(hero, passives.bloodSp);
  // The roll comes last, so none is made during the one-second rest. A failed roll starts no rest,
  // and the next hurt may try again.
  if (blood > 0 && hero.now() > memory.bloodAt && luckRoll(hero, 20 * blood)) {
    memory.bloodAt = hero.now() + 1;
    // With both bloodSp passives this gives 4, or 8 with doubleBlood.
    hero.sp(blood * (hero.has(passives.doubleBlood) ? 4 : 2));
  }
  const berserk = passiveRunLength(hero, passives.berserk);
  if (berserk > 0 && luckRoll(hero, 4 * berserk)) {
    // longRage adds to level and length alike: a full berserk run of 4 with a bonus of 1 gives
    // level 5, with the time worked from 6 instead of 3.
    const long = bonus(hero, passives.longRage);
    hero.say("BerserkerRush!");
    hero.buffSelf({ status: "berserkerRush", lv: berserk + long, time: hero.cha(3 + 3 * long) });
  }
}

function bisonDeathHeal(hero: HeroApi): void {
  if (hero.has(passives.lastGift)) hero.toAllies(null, { heal: Math.floor(percentOf(hero.mhp, 35)) });
}

/** The highest learned level whose share of the hit points he is below: 60, 40 and 20 per cent. */
function furyLevel(hero: HeroApi): number {
  // Tried from the strongest down, so the first match wins. At 350 of 1000 hit points level 3
  // fails, as 1750 is not below 1000, and level 2 passes, as it is below 2000. An unlearned level
  // is passed over for a lower one.
  for (let level = 3; level > 0; level--)
    if (hero.has(passives.fury[level - 1] ?? 0) && 5 * hero.hp < (4 - level) * hero.mhp) return level;
  return 0;
}

function bisonFuryTrance(hero: HeroApi): void {
  const memory = memoryOf(hero);
  if (hero.hp <= 0 || hero.now() < memory.furyAt) return;
  const level = furyLevel(hero);
  const running = hero.mine("furyTrance");
  if (level === 0 && running > 0) hero.unbuff("furyTrance");
  // A running trance is replaced only by a stronger one, so partial healing does not weaken it.
  // This also ends the case of level 0, after the status has been taken off above.
  if (level <= running) return;
  hero.say(`FuryTrance Lv.${level}`);
  hero.buffSelf({ status: "furyTrance", lv: level, time: hero.cha(12) });
  // The rest starts only when a trance is given. Until it is over the early return also holds back
  // the removal above.
  memory.furyAt = hero.now() + 3;
}

function bisonOverLord(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const lv = passiveRunLength(hero, passives.overLord);
  if (lv === 0 || hero.now() < memory.lordAt) return;
  memory.lordAt = hero.now() + 1;
  const running = hero.mineBuff("overLord");
  // Taking off what the status already gives keeps the value steady. With lv 2 and a base of 1000
  // it is 100; the next pass sees 1100, subtracts 100 and finds 100 again, so no new buff is
  // needed.
  const carried = running?.stats?.def ?? 0;
  // What the status itself gives must not feed it.
  const def = Math.ceil(percentOf(hero.s.def - carried, 5 * lv));
  if (running?.lv !== lv || carried !== def) hero.buffSelf({ status: "overLord", lv, time: 999, value: def });
  // Allies get it afresh about once a second with a time of 2, so it does not lapse between passes
  // and fades soon after they leave his reach.
  hero.toAllies(10, { buff: { name: "overLord", lv, time: 2, stats: { def } } });
}

export const bisonHooks: RaceHookSet = {
  intake: bisonIntake,
  hurt: bisonHurt,
  dead: bisonDeathHeal,
  // Both rules run on each tick and keep their own clocks in the shared memory, so neither one's
  // rest delays the other.
  tick(hero) {
    bisonFuryTrance(hero);
    bisonOverLord(hero);
  },
};
