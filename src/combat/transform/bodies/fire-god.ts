// The god of fire: a slam, a line of blasts, a storm, a bomb on one foe, and meteors that spare nobody.
import { inputName } from "../../../core/input-names";
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import type { MonsterRecord } from "../../bodies";
import { baseDamage, charmScaledTime } from "../../rules/formulas";
import { flatDist } from "../../space/shapes";
import type { BodyContext } from "../context";
import type { BodyEntry } from "../types";
import { falloff, oneClip } from "./common";

/**
 * Runs a body that fights with area blasts. The normal attack chooses between a bomb on the
 * target, a line of blasts and a slam, while the held one chooses between a storm and a field of
 * meteors. Each move starts a cooldown, plans its hits in time and looks for monsters when a hit
 * falls due, so those who have left are spared. The meteors also hurt the caster.
 */
const slamRange = 6;
const meteorRadius = 12;

const burn = (c: BodyContext, monster: MonsterRecord): void =>
  c.status(monster, "burn", 9, c.debuff(8, monster));

/**
 * The spot is chosen and shown 0.6 seconds before the blast, which leaves time to get away.
 */
function meteor(c: BodyContext): void {
  const spot = c.randomSpot(18);
  c.fxAt("fieldOfFire_hit", [spot]);
  c.later(0.6, () => {
    // The damage falls in a straight line from the centre: 6 metres off, half the radius, leaves
    // 0.6 of it, and the rim 0.2. The caster's share uses the same curve.
    const damageAt = (distance: number): number => falloff(distance, meteorRadius) * c.tal(45);
    for (const monster of c.area(spot, meteorRadius))
      c.effectHit(monster, damageAt(flatDist(monster.pos, spot)), 0);
    const own = flatDist(c.pos, spot);
    // The caster's distance is taken when the blast lands. Outside the radius he must be left out,
    // since the falloff would go on sinking and turn negative from 15 metres.
    if (own < meteorRadius) c.hurtSelf(baseDamage(Math.floor(damageAt(own)), c.s.lck, 1, c.random));
  });
}

export const fireGod: BodyEntry = {
  own: { tal: 630, cha: 520, mp: 6000, sp: 100, msp: 100 },
  help: () =>
    translate(
      "ร่างเทพไฟ: แตะ = ตี (ใกล้ 6 ม.) / ฟีนิกซ์ (ไกล) / อินเฟอร์โน (ล็อกเป้าไว้), กดค้าง = พายุไฟ, {self} = เลือกตัวเอง แล้วกดค้าง = ทุ่งเพลิง (HP ต่ำกว่า 50%)",
      { self: inputName("ally") },
    ),

  // A target comes first as long as inferno is ready, however far off it is. One that already has
  // it brings just a message. With inferno on cooldown the distance decides, and the squares are
  // compared: 7 metres is 49 against 36, so the line of blasts.
  normal(c, { target, flat, dist2 }) {
    if (target && c.ready("inferno")) {
      if (c.hasStatus(target, "inferno")) c.say("Target already has inferno.");
      else c.start("inferno", flat, { target });
    } else if (dist2 > slamRange ** 2) c.start("phoenixStrike", flat);
    else if (dist2 < slamRange ** 2 && c.ready("nAttack")) c.start("nAttack", flat);
  },
  // With himself selected he needs hp of half or less, and this is checked before the cooldown.
  // The time left is rounded up, so 12.2 seconds reads 13.
  charge(c, { self }) {
    if (!self) {
      if (c.ready("fireStorm")) c.start("fireStorm");
    } else if (c.hp > 0.5 * c.mhp) c.say("FieldOfFire needs hp to be below 50%");
    else if (c.ready("fieldOfFire")) c.start("fieldOfFire");
    else c.say(`FieldOfFire timeout: ${Math.ceil(c.left("fieldOfFire"))}`);
  },

  moves: {
    nAttack: {
      tl: oneClip("nAttack1", 2, 0.2),
      run(c) {
        c.timeout("nAttack", 2);
        c.at(1.6, () => {
          for (const monster of c.area(c.pos, slamRange, 5)) {
            // A tenth of the monster's def, but 15 at most: 87 gives 8, and 200 gives 15.
            c.mark(monster, {
              defDown: clamp(Math.floor(0.1 * monster.stats.def), 0, 15),
              time: c.debuff(8, monster),
            });
            c.hit(monster, 0.75 * c.s.atk, 10);
            c.fxAt("nAttack_hit", [c.mid(monster, 3)]);
          }
        });
      },
    },
    phoenixStrike: {
      tl: oneClip("nAttack2", 2, 0.2),
      fx: [[0, "phoenixStrike_ring", true]],
      run(c) {
        // Uses the slam's timer, so a slam near by must also wait two seconds after this.
        c.timeout("nAttack", 2);
        c.at(0.5, () => {
          c.fxAt("phoenixStrike_fire", [c.pos]);
          for (let k = 0; k < 8; k += 1) {
            // The centres lie 2, 5, 8 and so on up to 23 metres ahead. They are fixed here, before
            // the delays, so the line stays straight even if he moves or turns while it runs.
            const centre = c.local(0, 0, 3 * k + 2);
            c.later(0.15 * (k + 1), () => {
              for (const monster of c.area(centre, 4)) {
                c.hit(monster, c.tal(30), 0);
                // The circles have a radius of 4 but stand 3 apart, so a monster can be hit more
                // than once. The check keeps a burn that is already there from being put on again.
                if (!c.hasStatus(monster, "burn")) burn(c, monster);
              }
            });
          }
        });
      },
    },
    fireStorm: {
      tl: oneClip("fireStorm", 5, 0.2),
      fx: [[0, "fireStorm_ring", true]],
      run(c) {
        c.timeout("fireStorm", 12);
        // Ten waves, from 1.3 to 4 seconds, all within the clip of 5. Each is centred on where he
        // stands at that time.
        for (let k = 1; k <= 10; k += 1)
          c.at(1 + 0.3 * k, () => {
            for (const monster of c.area(c.pos, 12)) {
              c.hit(monster, c.tal(45), 0);
              burn(c, monster);
            }
          });
      },
    },
    inferno: {
      tl: oneClip("cast", 1, 0.1),
      fx: [[0, "inferno_ring", true]],
      // The cooldown of a minute starts with the move, even if the target dies in the half second
      // before the bomb is set.
      run(c, { target }) {
        c.timeout("inferno", 60);
        // The more charm the god has over his victim, the sooner it bursts.
        c.at(
          0.5,
          () =>
            target && !target.dead && c.inferno(target, charmScaledTime(600, target.stats.cha ?? 0, c.s.cha)),
        );
      },
    },
    fieldOfFire: {
      tl: oneClip("cast", 1, 0.2),
      fx: [[0, "fieldOfFire_ring", false]],
      run(c) {
        c.timeout("fieldOfFire", 30);
        c.at(0.5, () => {
          // The meteors start 0.3 seconds apart over 14.4 seconds, long after the clip of one
          // second has ended. Each picks its spot when its turn comes.
          for (let k = 1; k <= 48; k += 1) c.later(0.3 * k, () => meteor(c));
        });
      },
    },
  },
};
