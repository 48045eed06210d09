// The whale stands behind his shield for as long as his skill points last, and may end with a bash.

import { random } from "../../../core/random";
import { Settings } from "../../../core/settings";
import { isMonster } from "../../bodies";
import type { HitSource } from "../../hero-api";
import { attackerOf } from "../../races/common";
import { sharedPassives } from "../../races/passives";
import { passives } from "../../races/whale/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, rootMove } from "../runner";
import type { ChargeRace } from "../types";
import { fullRest, rest, stanceLevel, strike, whenRested } from "./common";

/** What gets past the raised shield. A master's throws some of it back. */
export function shieldedDamage(
  c: ChargeMoveContext,
  shield: number,
  damage: number,
  from: HitSource | null,
): number {
  const place = { off: [0, 1, 0.7] } as const;
  // A shield of 2 takes 30 off, so 50 damage leaves 20. Small blows stop at 0 and can't heal.
  const left = Math.max(0, damage - 10 - 10 * shield);
  if (!c.has(sharedPassives.deepCharge)) {
    c.fx("shield", place);
    return left;
  }
  const attacker = attackerOf(from);
  // Never more than came in. With shield 2 at level 40 it is 40 of a blow of 50, and a blow of 0
  // throws nothing back.
  const reflected = Math.min(damage, Math.floor(10 + 10 * shield + 0.25 * c.level));
  if (reflected > 0 && isMonster(attacker) && c.hit(attacker, reflected, { magic: true }))
    c.fx("shieldReflect", place);
  // The master's further reduction applies whether or not anything was thrown back: at level 40
  // the 20 left over become 10.
  return Math.trunc(Math.max(0, left - 0.25 * c.level));
}

/** His knights strike all round while he guards. */
function roundTable(c: ChargeMoveContext): void {
  if (c.knights() === 0) return;
  c.fx("roundTable_ring");
  if (Settings.playerVoice) c.sfx(random() < 0.5 ? "roundTable1" : "roundTable2", c.mine ? 1 : 0.75);
}

function knightsStrike(c: ChargeMoveContext): void {
  const knights = c.knights();
  // Without knights there is neither a blow nor a cost. With them each round costs a skill point
  // even if nobody stands near; 2 knights and 50 atk strike for 40.
  if (knights === 0) return;
  strike(c, c.area(4, 3), { amount: () => Math.floor(0.2 * c.s.atk + 15 * knights), ko: 1 });
  c.sp -= 1;
}

function guard(c: ChargeMoveContext): void {
  const { driver } = c;
  rest(c);
  if (c.has(passives.roundTable)) {
    c.at(0.7, () => roundTable(c));
    c.each(0.5, () => knightsStrike(c), 1.2);
  }
  // The knights are set up before this return, so they fight for a hero without a driver too. The
  // shield, its buff and the tiring need one.
  if (!driver) return;
  c.at(0.7, () => {
    driver.shield = c.lv;
    c.buff({ name: "shield", lv: c.lv, time: 1200 });
  });
  const tire = (): void => {
    // The knights draw on the same skill points, but only this tick looks whether they are used
    // up, so the guard can outlast them by up to a second.
    c.sp -= 1;
    if (c.sp <= 0) c.go("cAttack2");
  };
  c.each(1, tire, 1.7);
  // This is what lowers the shield, however the guard ends. The buff's own time is far too long to
  // do it.
  c.onEnd(() => {
    driver.shield = 0;
    c.unbuff("shield");
  });
}

function shieldBash(c: ChargeMoveContext): void {
  c.at(0.2, () => {
    const reach = 3 * c.rangeMod;
    c.fx("shieldBash_ring");
    strike(c, c.area(reach, reach), { amount: () => c.s.def, ko: 10, force: 3, fx: "shieldBash", sp: true });
  });
}

export const whale: ChargeRace = {
  lv: stanceLevel(passives.charge),
  // The message is only for those who have learned the charge; without it whenRested gives
  // nothing, quietly.
  begin: (c) =>
    c.has(sharedPassives.firstCharge) && c.buffOf("noShield")
      ? c.say("Whale has no shield!")
      : whenRested(c, fullRest),
  release(c, held) {
    if (!c.has(sharedPassives.firstCharge)) return null;
    if (held < 1) return ["cAttack0"];
    // The bash needs 3 seconds and its passive; a shorter guard, or one without it, ends in the
    // plain cAttack2.
    return held >= 3 && c.has(passives.shieldBash) ? ["shieldBash", 1] : ["cAttack2"];
  },
  // biome-ignore format: one move a line
  moves: {
    cAttack0:   rootMove(),
    cAttack1:   { run: guard, charge: true, tl: heldPose(0.7) },
    cAttack2:   rootMove(),
    shieldBash: { run: shieldBash, tl: chargeTimeline(0.6, [[0, "shieldBash", 0.2]], [[0, 0], [0.2, 2], [0.4, 0]]) },
  },
};
