// The sheep gathers a ball of light over her head, which grows with each second, and throws it.
import { clamp, roundDown } from "../../../core/numbers";
import { passives } from "../../races/sheep/passives";
import { throwBall } from "../ball";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, looped, untilReleased } from "../runner";
import type { ChargeRace } from "../types";
import { learned, rest, whenRested } from "./common";

function gather(c: ChargeMoveContext): void {
  rest(c);
  c.at(0.8, () => {
    c.fx("cAttack_charge", { up: 2.7, rot: false });
    c.fx("cAttack_ring", { rot: false });
  });
}

function letGo(c: ChargeMoveContext): void {
  c.at(0.5, () => {
    const { atk } = c.s;
    // Time is credited from 0.8 seconds on, when the ball appears, and cut to whole seconds: 4
    // held gives 3, and 2 held gives 1.
    const seconds = Math.floor(c.count(2) + 0.5 - 1.3);
    const most = 100 * c.lv * (c.has(passives.greatOrb) ? 2 : 1);
    // The damage lies between one atk and the cap. With benediction at 5, 50 atk and 3 seconds it
    // would be 300, but at lv 2 the cap is 200, or 400 with greatOrb.
    throwBall(c, roundDown(clamp((1 + 0.2 * c.pas("benediction")) * seconds * atk, atk, most)));
  });
}

export const sheep: ChargeRace = {
  lv: (c) => learned(c, ...passives.charge),
  begin: (c) => whenRested(c, 0.1),
  // The held time is passed on unrounded, because letGo does its own rounding.
  release: (_, held) => (held < 2 ? ["cAttack0"] : ["cAttack2", held]),
  // biome-ignore format: one move a line
  moves: {
    cAttack0: { tl: chargeTimeline(1, []) },
    cAttack1: { run: gather, charge: true, tl: chargeTimeline(untilReleased, [[0, "cAttack1", 0.2], [0.8, "cAttack0", 0.2, looped]]) },
    cAttack2: { run: letGo, tl: chargeTimeline(1, [[0, "cAttack2"]]) },
  },
};
