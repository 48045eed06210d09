// The machines that the mole works by hand: his arms, what the war factory builds, and his repair kit.
import { Vector3 } from "three";
import { isMonster } from "../../bodies";
import type { CarriedEffect, CastContext, Foe, SkillFn } from "../../hero-api";
import { gainHp } from "../../monsters/hit-points";
import { localOffset } from "../../space/directions";
import { flatDist } from "../../space/shapes";
import {
  beats,
  hitFxAt,
  laterHere,
  lives,
  pointAhead,
  sameStage,
  scaledDamage,
  strike,
  wholeDamage,
} from "../common";
import { type At, blastTier, falloff } from "./blasts";
import { passives } from "./passives";

/** Half as much again with the passive. */
const heavier = (c: CastContext, amount: number): number =>
  c.has(passives.heavyArms) ? Math.floor(1.5 * amount) : amount;

const megaPunch: SkillFn = (c) => {
  const { rm, sLv } = c;
  const dmg = wholeDamage(c, 0.5, 10 * sLv);
  c.at(0.3, () =>
    strike(c, c.rect(0, rm, rm, 3 * rm, 3 * rm), {
      dmg: () => heavier(c, dmg()),
      ko: heavier(c, 5),
      code: 330 + sLv,
      force: (foe) => c.away(foe, 2),
      fx: ["megaPunch", 1.5],
      sp: 1,
    }),
  );
};

const megaHammer: SkillFn = (c) => {
  const { rm, sLv } = c;
  const dmg = wholeDamage(c, 0.5, 12 * sLv);
  c.at(0.4, () => {
    c.shake(0.3);
    strike(c, c.rect(0, 1.5 * rm, 1.5 * rm, 3 * rm, 3 * rm), {
      dmg: () => heavier(c, dmg()),
      ko: heavier(c, 10 * sLv),
      code: 332 + sLv,
      force: (foe) => c.away(foe, 1, 0, pointAhead(c, 1)),
      sp: 1,
    });
  });
};

const megaDrill: SkillFn = (c) => {
  for (const time of beats(0.4, 0.1, 4))
    c.at(time, () =>
      strike(c, c.rect(0, 1, 1, 3, 2), {
        dmg: scaledDamage(c, 1, 45),
        ko: 2,
        code: 2,
        force: c.ahead(1),
        fx: ["megaDrill", 1.5],
        sp: 1,
      }),
    );
};

const chopper: SkillFn = (c) => {
  const { rm, sLv } = c;
  const dmg = wholeDamage(c, 0.3, 5 * sLv)();
  for (const time of beats(1.3, 0.4, 10))
    c.at(time, () => {
      strike(c, c.rect(0, rm, rm, 3 * rm, 2 * rm), {
        dmg,
        ko: 1,
        code: 340 + sLv,
        force: (foe) => c.away(foe, 1),
        fx: ["chopper", 1.5],
        sp: 1,
      });
      if (c.has(passives.fullArsenal)) strike(c, c.area(5, 1), { dmg: () => c.tal(20), code: 443 });
    });
};

// The war factory -----------------------------------------------------------------------------------------

/** All of its machines share its cooldown. */
const built =
  (cooldown: number, run: SkillFn): SkillFn =>
  (c) => {
    c.cooldown("warFactory", c.agi(cooldown));
    run(c);
  };

// biome-ignore format: a table
const sawCuts = [[0.4, 4, 3, true], [0.6, 4, 2, false], [0.8, 2, 3, false], [1, 4, 2, false]] as const;

const sawMachine = built(3, (c) => {
  for (const [time, width, length, reverse] of sawCuts)
    c.at(time, () =>
      strike(c, c.rect(0, width, width, length, 2, { reverse }), {
        dmg: wholeDamage(c, 1.5, 15),
        code: 4341,
        fx: ["sawMachine", 1.5],
      }),
    );
});

const bazooka = built(3, (c) => {
  const onHit = (point: At, _body: Foe | null, dir: At): void => {
    hitFxAt(c, "bazooka", point);
    strike(c, c.area(1, 1, point), {
      dmg: scaledDamage(c, 1, 50),
      ko: 5,
      code: 3442,
      force: dir.clone().setLength(0.5),
    });
  };
  for (const time of [0.9, 1.2, 1.5])
    c.at(time, () =>
      c.lob({
        fx: "bazooka_fire",
        from: c.local(-0.25, 1, 1).add(c.pos()),
        vel: c.ahead(24),
        gravity: false,
        life: 2 * c.rm,
        onHit,
      }),
    );
});

const teslaCoil = built(3, (c) => {
  for (const time of beats(1, 0.2, 7))
    c.at(time, () =>
      strike(c, c.area(5, 3), {
        dmg: () => c.tal(30),
        code: 4343,
        landed: (foe) => c.idle(foe) && c.status(foe, "paralysis", 2, 3),
      }),
    );
});

const rollerMachine = built(3, (c) => {
  c.at(0.6, () => c.shake(0.3));
  for (const time of [0.6, ...beats(1, 0.2, 10)])
    c.at(time, () =>
      strike(c, c.rect(0, 1.5, 1.5, 2, 2), { dmg: 3 * c.s.atk, code: 4344, fx: ["rollerMachine", 1.5] }),
    );
});

function cartExplodes(c: CastContext, point: At): void {
  const radius = 6 + 1.5 * blastTier(c);
  hitFxAt(c, "cartBomb", point);
  strike(c, c.area(radius, radius, point), {
    dmg: (foe) => Math.trunc(falloff(flatDist(foe.pos, point), radius) * c.tal(150)),
    ko: 30,
    code: 3445,
    force: (foe) => c.away3(foe, 2, point),
  });
}

/** The keys that would move the mole steer the cart. */
function drive(c: CastContext, cart: CarriedEffect, dir: Vector3): void {
  const [began, here, step] = [c.now(), sameStage(c), new Vector3()];
  let gone = false;
  const explode = (): void => {
    if (gone) return;
    gone = true;
    cart.remove();
    // A cast also ends with the mission, and then nothing more may happen.
    if (here()) laterHere(c, 0, () => cartExplodes(c, cart.pos));
  };
  c.tick((dt) => {
    if (gone || c.now() - began < 0.2) return !gone;
    const { v, h } = c.axis();
    if (v !== 0 || h !== 0) localOffset(v === 0 ? h : 0, 0, v, c.yaw(), dir);
    cart.move(step.copy(dir).multiplyScalar(6 * dt), dir);
    return true;
  });
  c.at(3, explode);
  c.at(3.2, () => c.endMove());
  c.onEnd(explode);
}

const cartBomb = built(180, (c) => {
  c.hold();
  c.at(0.3, () => {
    const start = c.ground(pointAhead(c, 0.5));
    if (start) drive(c, c.carry("cartBomb_fire", start, c.fwd(), { share: true }), c.fwd());
    else c.at(0.5, () => c.endMove());
  });
});

// Repair --------------------------------------------------------------------------------------------------

const repairStep = 150;

const advanceRepair: SkillFn = (c) => {
  const { target } = c;
  let next = c.now() + 1;
  c.hold();
  c.tick(() => {
    const there = lives(target) && c.there(target);
    const tooFar = there && target.pos.distanceTo(c.pos()) - c.bodyRadius(target) >= 2;
    if (!there || tooFar || c.curSp() < 5 || c.wantsMove()) {
      if (tooFar) c.say("Target too far");
      c.endMove();
      c.perform("advanceRepair0", 1);
      return false;
    }
    if (c.now() < next) return true;
    next += 1;
    c.sp(-1);
    // Only his own machines' hit points are kept by this page: any other's would differ from the party's.
    if (!isMonster(target) || !target.mine || target.hp <= 0) return true;
    gainHp(target, repairStep);
    c.healNumber(target, repairStep);
    return true;
  });
};

export const machineSkills = {
  megaPunch,
  megaHammer,
  megaDrill,
  chopper,
  sawMachine,
  bazooka,
  teslaCoil,
  rollerMachine,
  cartBomb,
  advanceRepair,
};
