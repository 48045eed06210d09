// The chameleon blends in while he draws, and lets go two fans of arrows for each second held.
import { clamp } from "../../../core/numbers";
import type { Foe } from "../../hero-api";
import { passives } from "../../races/chameleon/passives";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, looped, rootMove } from "../runner";
import { silentWalk } from "../steering";
import type { ChargeRace } from "../types";
import { highest, rest, strike, whenRested } from "./common";

const shotGap = 0.2;

/**
 * The volley and its timeline both count shots through this, so the animation lasts as long as the
 * shooting. A count of 3 gives 6 shots, a timeline of 1.5 seconds and the closing clip at 1.0.
 */
const shotsOf = (c: ChargeMoveContext): number => 2 * c.count(1);

function blend(c: ChargeMoveContext): void {
  rest(c);
  c.at(0.8, () => {
    c.fx("blend", { up: 0.6 });
    c.buff({ name: "blend", lv: 4, time: c.cha(3 * c.lv + 3), hide: true, breakOnAttack: true });
    if (c.has(sharedPassives.deepCharge)) silentWalk(c);
  });
  // The second ring marks the full charge: at lv 2 ticks 1 to 5 show the first ring, tick 6 the
  // second, and later ones nothing. The limit 3 * lv is the same one release clamps to.
  const ring = (tick: number): void => {
    if (tick <= 3 * c.lv) c.fx(tick < 3 * c.lv ? "cAttack_ring1" : "cAttack_ring2");
  };
  c.each(1, ring, 0.82);
}

function volley(c: ChargeMoveContext): void {
  const venom = highest(c, ...passives.poisonBonus);
  // Worked out for each victim, since the poison part depends on the status of that foe: venom 2
  // against poison 3 adds 36.
  const amount = (body: Foe): number =>
    Math.floor(0.3 * c.s.atk) +
    (c.has(sharedPassives.deepCharge) ? Math.floor(0.1 * c.level) : 0) +
    6 * venom * c.targetStatusLv(body, "poison");
  c.push(-0.5);
  for (let i = 0; i < shotsOf(c); i++) {
    c.at(shotGap * i, () => c.fx("cAttack_fire"));
    // Each strike comes one gap after its own fire effect, so the last one falls 0.3 seconds
    // before the timeline ends.
    c.at(shotGap * (i + 1), () => {
      for (const body of strike(c, c.rect(0, 1, 8, 12, 4, 0), { amount, ko: 1, force: 0.2 })) c.slain(body);
    });
  }
}

const volleyTimeline = (c: ChargeMoveContext) =>
  chargeTimeline(shotGap * shotsOf(c) + 0.3, [
    c.count(1) > 1 ? [0, "cAttack3", 0, looped] : [0, "cAttack4"],
    [shotGap * (shotsOf(c) - 1), "cAttack4"],
  ]);

export const chameleon: ChargeRace = {
  lv: (c) => highest(c, ...passives.charge),
  begin: (c) => whenRested(c, 0.1),
  // Seconds count from 0.8, when the blend sets in: 1.9 held gives 1, and 5 held at lv 1 is cut to
  // 3. Math.max still leaves 1 when lv is 0.
  release: (c, held) =>
    held <= 1.8 ? ["cAttack0"] : ["cAttack2", Math.max(1, Math.floor(clamp(held - 0.8, 0, 3 * c.lv)))],
  moves: {
    cAttack0: rootMove(),
    cAttack1: { run: blend, charge: true, tl: heldPose(0.8) },
    cAttack2: { run: volley, tl: volleyTimeline, mostArg: 9 },
  },
};
