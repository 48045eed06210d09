// The panda breathes skill points in; as an ashura he spends them all on one fist.
import { clamp } from "../../../core/numbers";
import { passives } from "../../races/panda/passives";
import { sharedPassives } from "../../races/passives";
import type { ChargeMoveContext } from "../context";
import { chargeTimeline, heldPose, rootMove } from "../runner";
import type { ChargeRace } from "../types";
import { backToRoot, rest, stanceLevel, strike, whenRested } from "./common";

const [sage, greatSage] = passives.sacredSage;
const fullSp = 100;

/** What would overflow his skill points heals him instead. */
function sageTechnique(c: ChargeMoveContext): void {
  const heaven = c.has(passives.heavenBreath);
  // Skill points are set and not reduced: whatever he had, he goes on with 0, or with 50 under
  // lightBreath.
  c.sp = c.has(sharedPassives.lightBreath) ? 50 : 0;
  // With greatSage and heavenBreath at level 40 this heals 50 + 100 + 80 = 230; with neither it is
  // 100.
  c.heal(50 + 50 * (c.has(greatSage) ? 2 : 1) + (heaven ? 2 * c.level : 0));
  if (heaven) c.mp += Math.floor(0.1 * c.level);
  c.say(heaven ? "Heaven Breath Technique!" : "Sacred Sage Technique!");
  c.fx(heaven ? "heavenBreath_ring" : "sacredSage_ring", { rot: false });
}

function breathe(c: ChargeMoveContext): void {
  const aura = c.pas("auraField") > 0;
  rest(c);
  c.at(0.7, () => {
    c.fx("cAttack_ring");
    if (aura) c.fx("auraField_ring");
  });
  const breath = (): void => {
    const { lv, s } = c;
    // At lv 2 with 140 atk, 5.6 is rounded up to 6, inside the bounds of 4 and 8. The share for
    // mates is 2 in the same case.
    const gain = clamp(Math.ceil(0.02 * lv * s.atk), 2 * lv, 4 * lv);
    if (aura) c.mate(8, { sp: clamp(Math.ceil(0.005 * lv * s.atk), 1, lv) });
    // The technique needs all three: an overflow, a wound and the passive. An unhurt panda just
    // adds the gain.
    if (c.sp + gain > fullSp && c.hp < c.maxHp && c.has(sage)) sageTechnique(c);
    else c.sp += gain;
  };
  c.each(1, breath, 1.7);
}

function ashuraFist(c: ChargeMoveContext): void {
  c.timeout("ashuraFist", 12);
  c.at(0.9, () => {
    // Taken once for both volleys, so points earned by the first don't strengthen the second. 80
    // skill points and a count of 2 give 40.
    const fuel = Math.trunc(0.25 * c.sp * c.count(1));
    const volley = (): void => {
      const bodies = c.area(3, 3);
      strike(c, bodies, { amount: () => Math.trunc(0.5 * c.s.atk + c.tal(fuel)), ko: 5, force: 1, sp: true });
      // Counts foes in reach, not those the blow really hit.
      if (bodies.length > 0) c.own?.stackComboPlus();
    };
    c.fx("ashuraFist", { rot: false });
    c.shake(0.5);
    volley();
    c.at(1.1, volley);
    // Comes after the second volley and just before the timeline's end at 1.3, so the points
    // earned by the hits are wiped out too.
    c.at(1.28, () => {
      c.sp = 0;
    });
  });
}

export const panda: ChargeRace = {
  lv: stanceLevel(passives.charge),
  // The ashura's level goes along as the fist's count. This way in skips the tests for rest and
  // standing still.
  begin: (c) => (c.statusLv("ashura") > 0 ? ["ashuraFist", c.statusLv("ashura")] : whenRested(c, 0.1)),
  release: backToRoot,
  // biome-ignore format: one move a line
  moves: {
    cAttack0:   rootMove(),
    cAttack1:   { run: breathe, charge: true, tl: heldPose(0.7) },
    ashuraFist: { run: ashuraFist, tl: chargeTimeline(1.3, [[0, "ashuraFist"]], [[0, 0], [0.3, 6], [0.9, 0]]) },
  },
};
