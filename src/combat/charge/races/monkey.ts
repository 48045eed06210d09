// The monkey gives his own life to a friend. In fire he charges ahead, in stone he guards, and with a lavu he shakes
// the earth.
import { isMate, isMonster, isSelfTarget } from "../../bodies";
import { gainHp } from "../../monsters/hit-points";
import { passives } from "../../races/monkey/passives";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, looped, rootMove, untilReleased } from "../runner";
import type { ChargeRace, MoveChoice } from "../types";
import { fullRest, highest, rest, strike, whenRested } from "./common";

// biome-ignore format: one form a line
const forms = [
  { status: "fireAvatar", move: "blazingForm",   skill: passives.blazingFire,   least: 6,  unlearned: "Require BlazingFire Skill",    resting: "Blazing Form Timeout" },
  { status: "earthForm",  move: "sentinalGuard", skill: passives.stoneSentinel, least: 10, unlearned: "Require Stone Sentinal Skill", resting: "Sentinal Guard Timeout" },
] as const;

/**
 * Set when a form's move starts and again by its closing move, so the full rest counts from the
 * end of the form.
 */
const formRest = 6;
const transferReach = 30;

function blazingForm(c: ChargeMoveContext): void {
  c.timeout("blazingForm", formRest);
  c.fx("blazingForm_ring");
  c.at(0.6, () => {
    c.fx("blazingForm_fire", { bound: true });
    c.blur(8, 4, 4, 0.5, 0.5, "speedMask", [0, 0.2, 0.8, 1]);
  });
  c.at(0.8, () => c.ghost(true));
  // onEnd drops the ghost state however the move ends; without it an interrupted charge would
  // leave him a ghost.
  c.onEnd(() => c.ghost(false));
  const blaze = (): void => {
    // The gate asks for 3 of each even when lightBreath or clearMind lowers the price to 2. Going
    // to blazingForm0 also starts the rest anew.
    if (c.mp < 3 || c.sp < 3) {
      c.go("blazingForm0");
      return;
    }
    c.sp -= c.has(sharedPassives.lightBreath) ? 2 : 3;
    c.mp -= c.has(sharedPassives.clearMind) ? 2 : 3;
    // strike gives back only the foes it really hit, so nobody else is set on fire.
    for (const body of strike(c, c.rect(1, 2, 3, 3, 3, 0), { amount: () => c.tal(100), magic: true }))
      c.burn(body, 4, 8);
  };
  c.each(0.3, blaze, 1);
}

function sentinalGuard(c: ChargeMoveContext): void {
  c.timeout("sentinalGuard", formRest);
  c.at(0.5, () => c.fx("sentinalGuard_ring"));
  // Pays first, then heals a fifth of his full hit points, rounded up: 67 of 333. Below 10 mp the
  // guard ends, though clearMind lowers the price to 8.
  const mend = (): void => {
    if (c.mp < 10) {
      c.go("sentinalGuard0");
      return;
    }
    c.mp -= c.has(sharedPassives.clearMind) ? 8 : 10;
    c.heal(Math.ceil(0.2 * c.maxHp));
  };
  c.each(3, mend, 0.5);
}

/** With that passive his staff whirls round him while he casts. */
function damageCast(c: ChargeMoveContext, first: number): void {
  // At level 0 no timer is set at all. Level 2 strikes for half of atk every 0.4 seconds,
  // beginning at the time the caller gives.
  const level = c.pas("damageCast");
  const blow = { amount: () => 0.25 * level * c.s.atk, ko: 1, force: 0.5, fx: "nAttack", sp: true };
  if (level > 0) c.each(0.4, () => strike(c, c.area(2 * c.rangeMod, 2 * c.rangeMod), blow), first);
}

function upheaval(c: ChargeMoveContext): void {
  // Without the lavu passive the power is still 1. A power of 2 makes each quake 50 damage with a
  // ko of 5.
  const power = Math.max(1, c.pas("lavu"));
  c.timeout("upheaval", 60);
  c.fx("upheaval_ring", { rot: false });
  damageCast(c, 0.4);
  const quake = (): void => {
    c.fx("upheaval", { rot: false });
    c.sp -= c.has(sharedPassives.lightBreath) ? 1 : 2;
    strike(c, c.area(12 * c.rangeMod, 6 * c.rangeMod), {
      amount: () => 20 * power + 10,
      ko: 2 * power + 1,
      magic: true,
    });
    c.shake(0.3);
    // Checked after the quake, so the first one comes even with few skill points. Starting from 5
    // and paying 2 each time, he has 3 and then 1 left, and the second quake is the last.
    if (c.sp <= 1) c.go("upheaval0");
  };
  c.each(0.5, quake, 2);
}

/** A master's beam ends in a ring that strikes whoever comes near his friend. */
function mikeCircle(c: ChargeMoveContext): void {
  const { t } = c;
  if (!t) return;
  const blow = { amount: () => 0.5 * c.s.atk, ko: 1, force: 0.5, from: t.pos, fx: "nAttack", sp: true };
  // setY changes the vector it is called on, so the clone keeps the friend himself from being
  // lifted.
  c.live.push(c.fxAtPos("mikeCircle", t.pos.clone().setY(t.pos.y + 0.85)));
  // The area is centred on the friend's position at each tick, and a tick without a living target
  // strikes nobody.
  c.each(0.5, () => c.liveTarget() && strike(c, c.area(3 * c.rangeMod, 2 * c.rangeMod, t.pos), blow), 1.2);
}

function hpTransfer(c: ChargeMoveContext): void {
  // At lv 2 with 50 atk each tick costs him 3 and the gift is (1 + 1) * 4 = 8.
  const cost = 2 * c.lv - 1;
  const gift = Math.floor((1 + 0.02 * c.s.atk) * 2 * c.lv);
  rest(c);
  c.at(0.7, () => {
    c.beam("hpTransfer", [0, 0.82, 0.88]);
    if (c.has(sharedPassives.deepCharge)) mikeCircle(c);
  });
  // Checked every frame, so a friend who walks out of reach ends the charge at once. With no
  // target left the distance test is skipped.
  c.frame(() => {
    c.faceTarget();
    if (!c.t || c.distTo(c.t) <= transferReach) return;
    c.say("Target is too far");
    c.go("cAttack0");
  });
  const give = (): void => {
    // Only the player's own hero gives, and only while he has more than the cost, so the gift
    // can't bring him down to 0.
    const friend = c.mine && c.hp > cost ? c.liveTarget() : null;
    // A mate's hit points lie in his vitals, another target's on itself. A friend who is already
    // full costs nothing; where vitals are absent the check is passed over and he gives anyway.
    const pools = isMate(friend) ? friend.vitals : friend;
    if (!friend || (pools && pools.hp >= pools.maxHp)) return;
    c.selfHurt(cost);
    // Monsters get double the gift, added directly together with its number; other friends get the
    // single gift through giveTarget.
    if (isMonster(friend)) {
      gainHp(friend, 2 * gift);
      c.healNumber(friend, 2 * gift);
    } else c.giveTarget({ heal: gift });
  };
  c.each(1, give, 1.7);
  damageCast(c, 0.9);
}

function begin(c: ChargeMoveContext): MoveChoice | null {
  // A form comes before everything else, and each path in this block returns: while its buff lasts
  // neither the upheaval nor the transfer can start. If both buffs were on, the first row of the
  // table would win.
  const form = forms.find(({ status }) => c.buffOf(status));
  if (form) {
    if (!c.has(form.skill)) return c.say(form.unlearned);
    if (c.mp < form.least || c.sp < form.least) return c.say("Not enough mp/sp");
    return c.ready(form.move) ? [form.move] : c.say(form.resting);
  }
  if (c.summons("lavu").length > 0) return c.idle() >= fullRest ? ["upheaval"] : null;
  const { target } = c;
  if (!target) return null;
  if (isSelfTarget(target)) return c.say("Cannot use hpTransfer on self");
  // A monster counts as a friend only when it is both extern and his own; anyone else has to be an
  // ally.
  if (isMonster(target) ? !(target.extern && target.mine) : !c.ally(target))
    return c.say("Cannot use hpTransfer on enemy");
  return c.hp > 1 ? whenRested(c, fullRest) : null;
}

const resting = (move: string) => (c: ChargeMoveContext) => c.timeout(move, formRest);

export const monkey: ChargeRace = {
  lv: (c) => highest(c, ...passives.charge),
  begin,
  // Closing moves are found by name: blazingForm ends in blazingForm0. A new charged move needs a
  // partner with that ending in moves, except cAttack1, which ends in cAttack0.
  release: ({ name }) => [name === "cAttack1" ? "cAttack0" : `${name}0`],
  // biome-ignore format: one move a line
  moves: {
    cAttack0:       rootMove(0.35, 0.35),
    cAttack1:       { run: hpTransfer, charge: true, tl: heldPose(0.7) },
    blazingForm:    { run: blazingForm, charge: true, tl: chargeTimeline(untilReleased, [[0, "root", 0.2, 0]], [[0, 0], [0.8, 3]]) },
    blazingForm0:   { ...rootMove(0.35), run: resting("blazingForm") },
    sentinalGuard:  { run: sentinalGuard, charge: true, tl: chargeTimeline(untilReleased, [[0, "sentinalGuard1", 0.1], [0.5, "sentinalGuard2", 0, looped]]) },
    sentinalGuard0: { run: resting("sentinalGuard"), tl: chargeTimeline(0.3, [[0, "sentinalGuard0"]]) },
    upheaval:       { run: upheaval, charge: true, tl: chargeTimeline(untilReleased, [[0, "upheaval", 0.2, looped]]) },
    upheaval0:      rootMove(0.35, 0.35),
  },
};
