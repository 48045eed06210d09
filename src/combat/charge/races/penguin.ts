// The penguin gathers mana; a master's field shares it with his friends.
import { clamp } from "../../../core/numbers";
import { sharedPassives } from "../../races/passives";
import { passives } from "../../races/penguin/passives";
import type { ChargeMoveContext } from "../context";
import { heldPose, rootMove } from "../runner";
import type { ChargeRace } from "../types";
import { backToRoot, fullRest, highest, rest, whenRested } from "./common";

function gather(c: ChargeMoveContext): void {
  const field = c.has(sharedPassives.deepCharge);
  rest(c);
  c.at(0.7, () => c.fx(field ? "manaField_ring" : "cAttack_ring"));
  const gain = (): void => {
    const { lv } = c;
    // At lv 2 with 110 atk, 6.6 is rounded up to 7 and the field adds 2: 9 mana, inside the bounds
    // of 6 and 12. healOk holds back only his own gain; the friends' share below is given
    // regardless.
    if (c.healOk()) c.mp += clamp(Math.ceil(0.03 * lv * c.s.atk) + (field ? lv : 0), 3 * lv, 6 * lv);
    if (field) c.mate(8, { mp: lv });
  };
  c.each(1, gain, 1.7);
}

export const penguin: ChargeRace = {
  rests: true,
  lv: (c) => highest(c, ...passives.charge),
  // He must have stood still for a full second, and the rest that gather starts must be over.
  begin: (c) => whenRested(c, fullRest),
  release: backToRoot,
  moves: {
    cAttack0: rootMove(0.35, 0.35),
    cAttack1: { run: gather, charge: true, tl: heldPose(0.7, 0.2) },
  },
};
