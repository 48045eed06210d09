// What the whale does with his weight, with water and with his mouth.
import { isMate, isMonster, type MonsterRecord } from "../../bodies";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import {
  beats,
  bonus,
  hitAt,
  hitFxAt,
  hitTimes,
  laterHere,
  lives,
  pointAhead,
  speedBlur,
  strike,
  wholeDamage,
} from "../common";
import { sharedPassives } from "../passives";
import { usualLanding } from "./lance";
import { passives } from "./passives";

const { fx } = usualLanding;

/** Half as much again with the passive. */
const atHighTide = (c: CastContext, amount: number): number =>
  c.has(passives.highTide) ? Math.floor(1.5 * amount) : amount;

const whaleWave: SkillFn = (c) =>
  c.at(hitAt(c, 0, 0.7), () => {
    const { sLv } = c;
    const weight = Math.floor(c.weight * (0.5 + 0.5 * sLv));
    c.shake(1);
    strike(c, c.area(atHighTide(c, 6), 3 * c.rm), {
      dmg: (foe) => atHighTide(c, Math.ceil(c.tal(weight) * (1 - 0.05 * foe.pos.distanceTo(c.pos())))),
      ko: atHighTide(c, 5 * sLv),
      code: 340 + sLv,
      force: (foe) => c.away(foe, 0.35),
      sp: 1,
    });
  });

const malStorm: SkillFn = (c) => {
  c.at(0.7, () => c.shake(1));
  for (const time of hitTimes(c, beats(0.7, 0.3, 4)))
    c.at(time, () =>
      strike(c, c.area(atHighTide(c, 8), 5 * c.rm), {
        dmg: atHighTide(c, c.tal(20 * c.sLv + 10)),
        ko: 1 + bonus(c, passives.highTide),
        code: 342 + c.sLv,
        fx,
      }),
    );
};

function weighDown(c: CastContext, foe: Foe, lv: number): void {
  const time = c.debuff(15, foe);
  if (!c.status(foe, "heavy", lv, time, 0) || !isMonster(foe)) return;
  const speed = c.statsOf(foe).runSpeed ?? 5;
  // What does not run cannot be slowed by a share of its speed.
  if (speed > 0) c.markFoes([foe], { slow: Math.max(0, speed - lv) / speed, time, of: "heavy", lv });
}

const heavyWeight_cast: SkillFn = (c) =>
  c.at(0.3, () => {
    const { target } = c;
    const lv = c.sLv + bonus(c, passives.greatWeight);
    if (c.selfLock) c.afflictSelf([["heavy", lv, c.cha(15), 0]]);
    else if (isMate(target) && c.ally(target)) c.giveAlly(target, { afflict: [["heavy", lv, c.cha(15), 0]] });
    else if (lives(target)) weighDown(c, target, lv);
  });

const hydroBlast_cast: SkillFn = (c) => {
  const { sLv, target } = c;
  const washes = bonus(c, passives.washOut);
  if (!lives(target)) return;
  c.at(0.6, () =>
    strike(c, c.area(1 + washes, 6, target.pos), {
      dmg: (foe) => c.tal(10 * sLv + 10 + 20 * washes) + c.weightOf(foe),
      ko: sLv,
      code: 320 + sLv,
      force: c.up(5),
      sp: 1,
      landed: (foe) => washes && c.status(foe, "wash", sLv, 1, 0),
    }),
  );
};

/** A whirlpool draws foes together, and then a shark comes up twice. */
const megalodon_cast: SkillFn = (c) => {
  const { sLv, target } = c;
  if (!lives(target)) return;
  const pool = target.pos.clone();
  speedBlur(c, 4, 2, [0.3, 0.2, 0.1, 0.1]);
  for (const time of [0, 1, 2, 3])
    laterHere(c, time, () => {
      for (const foe of c.area(5, 5, pool))
        c.effect(foe, 5 * sLv, 0, pool.clone().sub(foe.pos).clampLength(0, 1));
    });
  laterHere(c, 4, () => c.shake(1));
  for (const time of [4, 5.5])
    laterHere(c, time, () =>
      strike(c, c.area(2 * sLv + 3, 10, pool), {
        dmg: () => c.tal(100 * sLv + 100),
        ko: 1,
        code: 370 + sLv,
        force: c.up(2),
        fx,
      }),
    );
};

const bowlingWhale: SkillFn = (c) => {
  c.at(1, () => c.steer({ turn: 2 }));
  for (const time of beats(1.25, 0.25, 24))
    c.at(time, () =>
      strike(c, c.area(3, 3), { dmg: wholeDamage(c, 0.7, 35), ko: 1, code: 434, force: c.ahead(0.5) }),
    );
  for (const time of beats(1.5, 0.5, 12)) c.at(time, () => c.unlock(5));
};

/** For each second. */
export const grandTideCost = { sp: 20, mp: 10 } as const;

/** He rides a wave for as long as he can pay for it. */
const grandTide: SkillFn = (c) => {
  let next = 0;
  const ride = (): boolean => {
    if (c.wantsMove() || c.mana() < grandTideCost.mp || c.curSp() < grandTideCost.sp) {
      c.ghost(false);
      c.endMove();
      c.perform("grandTide0", 1);
      return false;
    }
    if (c.now() < next) return true;
    next = c.now() + 1;
    c.sp(-grandTideCost.sp * (c.has(sharedPassives.lightBreath) ? 0.5 : 1));
    c.useMana(grandTideCost.mp * (c.has(sharedPassives.clearMind) ? 0.8 : 1));
    strike(c, c.rect(4, 8, 8, 7, 4), { dmg: wholeDamage(c, 1, 200), code: 444, force: c.ahead(1), fx });
    return true;
  };
  c.at(1, () => c.ghost(true));
  c.onEnd(() => c.ghost(false));
  c.at(2, () => {
    c.hold();
    c.tick(ride);
  });
};

// The mouth -----------------------------------------------------------------------------------------------

function gulp(c: CastContext, prey: MonsterRecord): void {
  if (!c.rect(0, 1, 1, 2, 3).includes(prey)) return;
  if (c.noForce(prey)) c.word(prey, "IMMUNE");
  else if (c.bodyHeight(prey) >= c.myHeight()) c.word(prey, "RESIST");
  else {
    const time = c.debuff(12 + 3 * bonus(c, passives.belly), prey);
    c.swallow(prey, time);
    c.hitFx("swallow", prey, 1);
    c.buffSelf({ status: "gobble", lv: c.sLv, time, value: Math.ceil(0.5 * (c.statsOf(prey).weight ?? 0)) });
  }
}

const swallow: SkillFn = (c) => {
  const { target } = c;
  if (!isMonster(target)) return;
  const hungry = (): boolean => !target.dead && !c.swallowed();
  const pull = (): void => {
    const way = pointAhead(c, 1).sub(target.pos);
    c.push(target, way.length() > 1 ? way.setLength(c.sLv + bonus(c, passives.belly)) : way);
  };
  for (const time of beats(1, 0.1, 9)) c.at(time, () => hungry() && pull());
  if (c.has(passives.bigMouth)) c.at(1.9, () => hungry() && gulp(c, target));
};

const gobbleUp: SkillFn = (c) => {
  const prey = c.swallowed();
  if (!prey) return;
  c.at(0.5, () => {
    c.unbuff("gobble");
    c.spit();
    c.push(prey, c.ahead(10));
  });
  c.at(0.6, () => {
    const spot = prey.pos.clone();
    hitFxAt(c, "gobbleUp", spot);
    strike(c, c.area(3, 3, spot), {
      dmg: () => c.tal(30),
      ko: 15,
      code: 233,
      force: (foe) => c.away(foe, 0.5, 0, spot),
      fx,
    });
  });
};

export const seaSkills = {
  whaleWave,
  malStorm,
  heavyWeight_cast,
  hydroBlast_cast,
  megalodon_cast,
  bowlingWhale,
  grandTide,
  swallow,
  gobbleUp,
};
