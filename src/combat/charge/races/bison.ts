// The bison winds up and spins once for each second held; a skilled one keeps the charge for his next tap.
import { clamp } from "../../../core/numbers";
import { passives } from "../../races/bison/passives";
import { sharedPassives } from "../../races/passives";
import { luckAdjustedChance, rollPercent } from "../../rules/formulas";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, looped, rootMove } from "../runner";
import { steer } from "../steering";
import type { ChargeRace } from "../types";
import { afterIdle, highest, strike } from "./common";

/**
 * The same cap serves twice: release cuts the seconds held down to it, and the cAttack2 entry
 * gives it as mostArg, so both change together.
 */
const mostSpins = 8;
const overSwingCost = 20;

/** Seconds of half a turn. */
const halfSpin = (c: ChargeMoveContext): number => 0.2 - 0.033 * c.pas("improvedSwing");

/**
 * The roll is made only for the player's own hero; everyone else keeps the plain stacks. Each move
 * calls this once, before its blows, so a lucky roll counts for the whole move. With 4 stacks the
 * spin's share is 0.5 + 0.1 = 0.6 of atk, and 0.5 + 0.5 = 1 when the roll succeeds.
 */
function rawStrengthRoll(c: ChargeMoveContext): number {
  const stacks = c.pas("bruteStrength");
  if (!c.mine || !c.has(passives.rawStrength) || !rollPercent(luckAdjustedChance(12, c.s.lck))) return stacks;
  c.say("Raw Strength!");
  return 5 * stacks;
}

function windUp(c: ChargeMoveContext): void {
  c.unbuff("holdCharge");
  c.at(2, () => {
    c.fx("cAttack1_dust", { up: 0.15 });
    if (c.has(sharedPassives.deepCharge)) c.fx("solidCharge_ring");
  });
}

function spin(c: ChargeMoveContext): void {
  const hacks = c.has(passives.spinHack);
  // A kept charge is used up as the spin starts, so it pays for one spin move only.
  if (c.buffOf("holdCharge")) {
    c.unbuff("holdCharge");
    c.fx("holdCharge_fire");
  }
  c.fx("cAttack2_dust", { up: 0.15 });
  if (hacks) c.fx("spinHack_ring");
  const step = halfSpin(c);
  const spins = c.count(2);
  const share = 0.5 + 0.025 * rawStrengthRoll(c) + (hacks ? 0.1 : 0);
  const blow = { amount: () => share * c.s.atk, ko: 1, force: 0.5, fx: "nAttack", up: 1.5 };
  // One turn lasts two steps: sound and steering at its start, the blow at its middle. With
  // improvedSwing at 0 a step is 0.2 seconds, so three spins strike at 0.2, 0.6 and 1.0 and stop
  // at 1.2, while spinTimeline runs on to 1.4.
  for (let i = 0; i < spins; i++) {
    c.at(2 * step * i, () => {
      c.sfx("Sounds/cAttack2");
      if (c.pas("controlledSwing") > 0) steer(c, 3);
    });
    c.at(2 * step * i + step, () => {
      c.sfx("Sounds/cAttack2");
      // A turn that hits earns one point however many foes it struck. Setting sp in the blow would
      // pay for each foe instead.
      if (strike(c, c.area(5 * c.rangeMod + (hacks ? 2 : 0), 3 * c.rangeMod), blow).length > 0) c.sp += 1;
    });
  }
  c.at(2 * step * spins, () => c.speed(0));
}

function overSwing(c: ChargeMoveContext): void {
  c.timeout("overSwing", 1);
  c.fx("overSwing_ring");
  c.at(0.5, () => c.blur(4, 2, 2, 0.5, 0.5, "speedMask", [0, 0.2, 0.2, 0.2]));
  const share = 1 + 0.05 * rawStrengthRoll(c);
  const amount = (): number => share * c.s.atk + c.tal(10 * c.statusLv("overPower"));
  // Gives back a function, so the area is measured when the blow falls and not when the move
  // starts. The second sweep is wider, and a foe near the bison is tried by both.
  const sweep = (radius: number) => () =>
    strike(c, c.area(radius * c.rangeMod, 3 * c.rangeMod), {
      amount,
      ko: 1,
      force: 0.5,
      fx: "nAttack",
      up: 1.5,
    });
  c.at(0.7, sweep(6));
  c.at(0.9, sweep(8));
}

function spinTimeline(c: ChargeMoveContext) {
  // The clamp keeps the name within cAttack3 to cAttack6; improvedSwing at 2 plays cAttack5.
  const clip = `cAttack${3 + clamp(c.pas("improvedSwing"), 0, 3)}`;
  return chargeTimeline(c.count(2) * 2 * halfSpin(c) + 0.2, [[0, clip, 0, looped]], [[0, 3]]);
}

export const bison: ChargeRace = {
  lv: (c) => highest(c, ...passives.charge),
  begin(c) {
    // Without the buff, the passive or a rested overSwing he falls back to the plain charge. Once
    // all three are there, too few skill points end in the message and the plain charge isn't
    // tried.
    if (!c.buffOf("overPower") || !c.has(passives.overSwing) || !c.ready("overSwing"))
      return afterIdle(c, 0.1);
    if (c.sp < overSwingCost) return c.say("Not enough sp");
    c.sp -= c.has(sharedPassives.lightBreath) ? overSwingCost / 2 : overSwingCost;
    return ["overSwing"];
  },
  release(c, held) {
    if (held < 2) return ["cAttack0"];
    // Whole seconds become spins: 5.7 held gives 5 with the second charge passive, but 4 without
    // it.
    const spins = Math.floor(clamp(held, 2, c.has(passives.charge[1]) ? mostSpins : 4));
    if (!c.has(passives.holdCharge)) return ["cAttack2", spins];
    // Seconds beyond the eighth lengthen the keeping time, up to 12 more: 15.5 held adds 7.
    const longer = c.has(sharedPassives.deepCharge) ? Math.floor(clamp(held - 8, 0, 12)) : 0;
    // The buff's value carries the number of spins to normal, which reads it at the next tap.
    c.buff({ name: "holdCharge", lv: 1, value: spins, time: c.cha(3 + c.pas("controlledSwing")) + longer });
    return ["cAttack0"];
  },
  normal(c) {
    const spins = c.buffOf("holdCharge")?.value ?? 0;
    return spins >= 2 ? ["cAttack2", spins] : null;
  },
  // biome-ignore format: one move a line
  moves: {
    cAttack0:  rootMove(),
    cAttack1:  { run: windUp, charge: true, tl: heldPose(0.8, 0.2) },
    cAttack2:  { run: spin, tl: spinTimeline, mostArg: mostSpins },
    overSwing: { run: overSwing, tl: chargeTimeline(1.1, [[0, "overSwing", 0.2, looped]], [[0, 0], [0.5, 3], [0.9, 0]]) },
  },
};
