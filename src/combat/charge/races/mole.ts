// The mole digs himself in and travels under the ground; with a sky drill he comes up as a blow.
import { Vector3 } from "three";
import { passives } from "../../races/mole/passives";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, rootMove, untilReleased } from "../runner";
import { dig } from "../steering";
import type { ChargeRace } from "../types";
import { highest, rest, strike, whenRested } from "./common";

function goUnder(c: ChargeMoveContext): void {
  const heave = (): void => {
    c.unlock(2 * c.lv - 1);
    c.fx("dig_dirt", { spin: true });
  };
  // Heals one hundredth of his full hit points, rounded up, and does nothing while he is unhurt.
  const mend = (): void => {
    if (c.hp < c.maxHp) c.heal(Math.ceil(0.01 * c.maxHp));
  };
  c.hide();
  c.each(0.2, heave, 0);
  if (c.has(sharedPassives.deepCharge)) c.each(2, mend);
  dig(c, 2 + 1.5 * c.pas("speedDrill"));
}

function burrow(c: ChargeMoveContext): void {
  const quick = c.has(sharedPassives.deepCharge);
  const drill = c.pas("speedDrill");
  // Seconds until he is under. With speedDrill at 2 that is 0.6 for the quick dig and 0.9 for the
  // plain one.
  const under = quick ? 1 - 0.2 * drill : 1.9 - 0.5 * drill;
  const dust = (): void => {
    // The repeating timer isn't stopped when he goes under, so this check is what ends the dust.
    if (c.time() < under) c.fx(quick ? "superDig_dust" : "dig_dust");
  };
  rest(c);
  c.fx("dig_hole", { up: 0.05 });
  c.each(quick ? 0.2 : 0.1, dust, 0.1);
  c.at(under, () => goUnder(c));
  // Staying under has a limit of 4 seconds for each level. When it runs out he goes straight to
  // cAttack0, so the sky drill isn't chosen on this way up.
  c.at(4 * c.lv, () => c.go("cAttack0"));
}

function skyDrill(c: ChargeMoveContext): void {
  // release passes a pair, the skill's level and the whole seconds held. With any other argument
  // the count serves as power and the held time is 0.
  const [power, held] = typeof c.arg === "object" ? c.arg : [c.count(1), 0];
  const shakes = c.has(passives.skyShaker);
  const height = 5 * c.rangeMod;
  c.fx("skyDrill", { euler: [270, 90, 0] });
  c.blur(4, 2, 4, 0.5, 0.6, "speedMask", [0, 0.2, 0.1, 0.1]);
  c.fx(shakes ? "skyShaker_ring" : "skyDrill_ring");
  // This first blow grows with the time under ground: 6 seconds held give 14 damage and a ko of
  // 14. The force is a vector, which strike hands on unchanged, so all victims are thrown straight
  // up.
  if (shakes)
    strike(c, c.area(5, height), { amount: () => 8 + held, ko: 8 + held, force: new Vector3(0, 1, 0) });
  c.shake(1);
  const amount = (): number => 0.5 * c.s.atk + c.tal(10 + 10 * power);
  // Two blows, at 0.1 and 0.2 seconds, the second with twice the radius. A foe close by is tried
  // by both, and each hit earns a skill point.
  for (const turn of [1, 2])
    c.at(0.1 * turn, () =>
      strike(c, c.area(turn * c.rangeMod, height), {
        amount,
        ko: 4 * power,
        force: 1,
        fx: "skyDrill",
        sp: true,
      }),
    );
}

function comeUp(c: ChargeMoveContext): void {
  for (let i = 0; i < 3; i++) c.fx("dig_dust");
}

export const mole: ChargeRace = {
  lv: (c) => highest(c, ...passives.charge),
  begin: (c) => whenRested(c, 0.1),
  // Held for 6.4 seconds with skyDrill at 2, this gives the pair [2, 6]. At 3 seconds or less, or
  // without the skill, he just comes up.
  release: (c, held) =>
    c.pas("skyDrill") > 0 && held > 3 ? ["skyDrill", [c.pas("skyDrill"), Math.floor(held)]] : ["cAttack0"],
  // biome-ignore format: one move a line
  moves: {
    cAttack0: { ...rootMove(), run: comeUp },
    cAttack1: { run: burrow, charge: true, tl: (c) => chargeTimeline(untilReleased, [[0, c.has(sharedPassives.deepCharge) ? "superDig" : "dig1"]]) },
    skyDrill: { run: skyDrill, tl: chargeTimeline(1, [[0, "skyDrill"]]) },
  },
};
