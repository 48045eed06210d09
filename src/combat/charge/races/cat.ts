// The cat whets her blades: each second of the charge makes one more of her next blows cut deeper.
import { passives } from "../../races/cat/passives";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import { heldPose, rootMove } from "../runner";
import type { ChargeRace } from "../types";
import { backToRoot, learned, rest, whenRested } from "./common";

function whet(c: ChargeMoveContext): void {
  const time = c.cha(12);
  rest(c);
  c.each(1, () => {
    const { lv } = c;
    // Builds on the hits still left in the buff, so blows used up meanwhile can be won back. At lv
    // 3 with 2 hits left a tick gives 3, or 4 with deepCharge, and 4 is also the cap.
    const count = Math.min(
      (c.buffOf("damagePlus")?.hits ?? 0) + 1 + learned(c, sharedPassives.deepCharge),
      lv + 1,
    );
    c.driver?.handFx("damagePlus", "damagePlus");
    c.fx("damagePlus_ring");
    c.say(`DamagePlus${lv}: ${count}/${lv + 1}`);
    // Given anew each second, with the new count and the full time.
    c.buff({ name: "damagePlus", lv, time, extraHit: { dmg: 10 * lv, count } });
  });
}

export const cat: ChargeRace = {
  // deepCharge weighs as much as two charge passives: two of those and deepCharge make 4, which
  // allows 5 sharpened blows.
  lv: (c) => learned(c, ...passives.charge) + 2 * learned(c, sharedPassives.deepCharge),
  begin: (c) => whenRested(c, 0.1),
  release: backToRoot,
  moves: {
    cAttack0: rootMove(),
    cAttack1: { run: whet, charge: true, tl: heldPose(0.5) },
  },
};
