// The wolf gathers a slash that runs thirty metres; under a lunar eclipse he dashes through his foes instead.
import { clamp } from "../../../core/numbers";
import { sharedPassives } from "../../races/passives";
import { passives } from "../../races/wolf/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, looped, rootMove, untilReleased } from "../runner";
import type { ChargeRace } from "../types";
import { fullRest, highest, rest, strike, whenRested } from "./common";

/** Seconds of charge. */
const skyFrom = 12;

function lane(c: ChargeMoveContext) {
  const r = c.rangeMod;
  return c.rect(r, 2 * r, 6 * r, 30 * r, 6 * r, 2);
}

function gather(c: ChargeMoveContext): void {
  rest(c);
  c.at(0.8, () => c.sfx("Sounds/cAttack1"));
  const pulse = (tick: number): void => {
    // Shows that the sky slasher is ready. A lv of 4 or more comes from having its passive on top
    // of the third charge passive.
    const big = tick >= skyFrom && c.lv >= 4;
    // The ring grows every second tick up to the level: tick 1 shows none, tick 4 the second at lv
    // 2, tick 6 the third at lv 3. Math.max lets lv 0 still see the first.
    const ring = Math.min(3, Math.floor(tick / 2), Math.max(1, c.lv));
    if (!big) c.sfx(tick < 2 ? "Sounds/cAttack2" : "Sounds/cAttack3");
    c.fx("cAttack1_ring", { rot: false });
    if (big) c.fx("skySlasher_ring", { rot: false });
    else if (ring > 0) c.fx(`cAttack1_ring${ring}`, { up: 0.15, rot: false });
  };
  c.each(1, pulse, 0.8);
}

function slash(c: ChargeMoveContext): void {
  c.blur(5, 3, 0, 0.5, 0.6, "none", [0, 0.2, 0, 0.2]);
  c.at(0.2, () => c.fx("cAttack2"));
  c.at(0.5, () => {
    // Chosen once for all the cuts, so foes pushed out of the lane by the first are still struck
    // by the later ones.
    const targets = lane(c);
    const cut = (push: number) => () =>
      strike(c, targets, { amount: () => c.s.atk, force: c.ahead(push), fx: "nAttack" });
    cut(0.5)();
    // A count of 4 adds a second cut and 6 a third, each pushing less than the one before.
    if (c.count(0) >= 4) c.at(0.6, cut(0.3));
    if (c.count(0) >= 6) c.at(0.7, cut(0.1));
  });
}

function skySlasher(c: ChargeMoveContext): void {
  c.blur(8, 4, 4, 0.5, 0.6, "none", [0, 0.2, 0, 0.2]);
  c.at(0.2, () => c.fx("skySlasher"));
  c.at(0.6, () => strike(c, lane(c), { amount: () => 5 * c.s.atk, force: c.ahead(1) }));
}

function feralStrike(c: ChargeMoveContext): void {
  const power = c.count(1);
  c.fx("feralStrike_ring");
  // The count handed over by begin is twice the eclipse level; it serves here and again in the
  // damage, where 4 adds tal(60).
  c.unlock(power);
  c.at(0.3, () => {
    c.ghost(true);
    c.fx("feralStrike");
    c.blur(1, 4, -4, 0.5, 0.5, "zoomMask", [0, 0.3, 0, 0.2]);
  });
  c.at(0.6, () => {
    const r = c.rangeMod;
    c.ghost(false);
    strike(c, c.rect(6 * r, 2 * r, 2 * r, 8 * r, 3 * r, 0), {
      amount: () => 0.5 * c.s.atk + c.tal(15 * power),
      force: c.ahead(0.5),
      fx: "feralStrike",
      sp: true,
    });
  });
  // The dash normally ends the ghost state at 0.6; this covers a move cut short before that.
  c.onEnd(() => c.ghost(false));
}

export const wolf: ChargeRace = {
  rests: true,
  // The third charge passive gives 3 whatever else is learned, and skySlasher counts on top: at 1
  // it makes 4.
  lv: (c) => (c.has(passives.charge[2]) ? 3 + c.pas("skySlasher") : highest(c, ...passives.charge)),
  begin(c) {
    const eclipse = c.statusLv("lunarEclipse");
    // An eclipse of 2 asks for 4 skill points. lightBreath lowers what is paid to 2, but neither
    // the points he must have nor the strike's power.
    if (!c.has(passives.moonHunt) || eclipse <= 0 || c.sp < 2 * eclipse) return whenRested(c, fullRest);
    c.sp -= c.has(sharedPassives.lightBreath) ? eclipse : 2 * eclipse;
    return ["feralStrike", 2 * eclipse];
  },
  release(c, held) {
    if (held < 3) return ["cAttack0"];
    // Tested first, because a charge this long would also pass as an ordinary slash.
    if (c.pas("skySlasher") > 0 && held >= skyFrom) return ["skySlasher"];
    // 5.3 seconds held give 5, but lv 2 cuts that to 4. So the second cut in slash needs lv 2 and
    // the third lv 3.
    return ["cAttack2", clamp(Math.ceil(held - 0.8), 0, 2 * c.lv)];
  },
  // biome-ignore format: one move a line
  moves: {
    cAttack0:    rootMove(),
    cAttack1:    { run: gather, charge: true, tl: chargeTimeline(untilReleased, [[0, "cAttack1", 0.2], [0.8, "cAttack2", 0.2, looped]]) },
    cAttack2:    { run: slash, tl: chargeTimeline(1.5, [[0, "cAttack3"]]) },
    skySlasher:  { run: skySlasher, tl: chargeTimeline(1.4, [[0, "cAttack3"]]) },
    feralStrike: { run: feralStrike, tl: chargeTimeline(1, [[0, "feralStrike"]], [[0, 0], [0.3, 16], [0.6, 5], [0.8, 0]]) },
  },
};
