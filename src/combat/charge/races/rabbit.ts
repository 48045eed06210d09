// The rabbit kneels, looks through his scope after a second, and shoots when the button is let go.
import { passives } from "../../races/rabbit/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, rootMove } from "../runner";
import type { ChargeRace } from "../types";
import { afterIdle, highest } from "./common";

function aim(c: ChargeMoveContext): void {
  const scope = c.driver?.scope;
  c.fx("cAttack_charge");
  c.at(1, () => scope?.show());
  c.onEnd(() => {
    if (c.next !== "cAttack2") scope?.close();
  });
}

function shoot(c: ChargeMoveContext): void {
  const scope = c.driver?.scope;
  c.fx("cAttack_fire", { up: 1, dir: scope?.shoot(c) });
  c.at(0.2, () => scope?.close());
  // A shot that is cut short must not leave him looking through it.
  c.onEnd(() => scope?.close());
}

export const rabbit: ChargeRace = {
  lv: (c) => highest(c, ...passives.charge),
  begin: (c) => (c.driver?.scope.open ? null : afterIdle(c, 0.1)),
  release: (c) => [c.driver?.scope.open ? "cAttack2" : "cAttack0"],
  // biome-ignore format: one move a line
  moves: {
    cAttack0: rootMove(),
    cAttack1: { run: aim, charge: true, tl: heldPose(1) },
    cAttack2: { run: shoot, tl: chargeTimeline(0.7, [[0, "cAttack3"]], [[0, -2], [0.2, 0]]) },
  },
};
