// The whale's lance: his normal attack and the skills whose thrusts may pass all defence.
import { roundDown } from "../../../core/numbers";
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import {
  type Blow,
  beats,
  bonus,
  faceLiving,
  hasLifeLeft,
  hitAt,
  hitTimes,
  lives,
  luckRoll,
  passiveTier,
  pointAhead,
  speedBlur,
  strike,
  wholeDamage,
} from "../common";
import { passives } from "./passives";

/** Without the passive the cooldown of the skill's data stands. */
export function whaleSetCooldown(hero: HeroApi, skill: string, base: number, cut: number): void {
  // `sweep` passes 30 and 10, so `agi` works on 20.
  if (hero.has(passives.roundTable)) hero.cooldown(skill, hero.agi(base - cut));
}

/** It reaches the target alone, from far off, and strikes a quarter less. */
const longPike = "w_whl59";

/** What most of his blows give when they land. */
export const usualLanding = { fx: ["nAttack", 1], sp: 1 } as const;

const wallPunctureLevel = (c: CastContext): number => passiveTier(c, passives.wallPuncture);

function wallPunctureRoll(c: CastContext): boolean {
  // The level is checked first, so without the passive no roll is made. Level 2 rolls with 20.
  const level = wallPunctureLevel(c);
  return level > 0 && luckRoll(c, 10 * level);
}

function puncture(c: CastContext, foe: Foe, damage: number): void {
  // Goes through `effect` and not `hit`, so it carries no knock-down, code or push.
  c.effect(foe, damage);
  c.status(foe, "puncture", wallPunctureLevel(c), 1, 0);
}

function wallPuncture(c: CastContext, foes: readonly Foe[], damage: number, spGain = 0): void {
  // Picked once, before any damage, so a foe that falls in the loop does not change who is struck.
  const struck = foes.filter(hasLifeLeft);
  for (const foe of struck) {
    puncture(c, foe, damage);
    c.hitFx("wallPuncture", foe, 1);
    // Given for each foe struck: three foes at a gain of 1 give 3.
    if (spGain !== 0) c.sp(spGain);
  }
  // Without a foe there is no shout and no blur, even though the roll succeeded.
  if (struck.length === 0) return;
  c.say("WallPuncture");
  speedBlur(c, 5, 2, [0, 0.1, 0.1, 0.2]);
}

/** One roll decides for the whole strike whether it punctures. */
function thrust(c: CastContext, foes: readonly Foe[], dmg: () => number, blow: Omit<Blow, "dmg">): void {
  // A puncture asks `dmg` once and gives every foe that number; `blow` is then unused and no sp is
  // gained. `strike` gets the function itself.
  if (wallPunctureRoll(c)) wallPuncture(c, foes, dmg());
  else strike(c, foes, { ...usualLanding, ...blow, dmg });
}

function normalBlow(c: CastContext, share: number, width: number, push: number): void {
  const { rm, target } = c;
  const more = 3 * bonus(c, passives.longLance);
  // Holds the target itself and not just true, so it serves below as the one foe. With the pike
  // but no target he strikes the usual area.
  const single = c.weapon === longPike && target;
  // With 100 attack and a share of 0.5 this is 50, or 37 with the pike, as 37.5 is cut down.
  const dmg = Math.floor((single ? 0.75 : 1) * roundDown(share * c.s.atk));
  const foes = single
    ? [single].filter((foe) => lives(foe) && foe.pos.distanceTo(c.pos()) < 9 + more)
    : c.rect(0, width * rm, width * rm, 4 + more, 2 * rm);
  // Unlike in `thrust`, a puncture here still gives 1 sp a foe. It deals `dmg` as it is, without
  // the `crit` of a usual blow.
  if (wallPunctureRoll(c)) wallPuncture(c, foes, dmg, 1);
  else
    strike(c, foes, {
      ...usualLanding,
      dmg: () => c.crit(dmg),
      ko: 1,
      code: 99,
      force: (foe) => c.away(foe, push),
      procs: true,
    });
}

const step =
  (times: readonly number[], share: number, width: number, push: number): SkillFn =>
  (c) => {
    // Foes are looked for when each blow falls, not when the step begins.
    for (const time of hitTimes(c, times)) c.at(time, () => normalBlow(c, share, width, push));
  };

// biome-ignore format: one step a line
export const whaleAttacks = {
  nAttack1: step([0.5],        0.5,  1.5, 0.5),
  nAttack2: step([0.42, 0.72], 0.35, 1.5, 0.3),
  nAttack3: step([0.52],       0.6,  2,   0.5),
};

const sweep: SkillFn = (c) => {
  const { rm, sLv } = c;
  const heavy = bonus(c, passives.heavyLance);
  // Each of the two turns looks for foes and rolls anew, so one may puncture and the other not. At
  // level 3 without the passive the added damage is 5 + 15 = 20.
  const turn = (radius: number): void =>
    thrust(c, c.area(radius, 3 * rm), wholeDamage(c, 0.5, 5 + 5 * sLv + 20 * heavy), {
      ko: 2,
      code: 200 + sLv,
      force: (foe) => c.away(foe, 0.5),
    });
  whaleSetCooldown(c, "sweep", 30, 10);
  c.at(hitAt(c, 0, 1.1), () => turn(4 + 2 * heavy));
  c.at(hitAt(c, 1, 1.4), () => turn(5 * rm));
};

const javelinSpeed = 24;
/** Metres within which he throws it straight at a foe. Its arc would end in the ground before him. */
const straightThrow = 6;

const javelin: SkillFn = (c) => {
  const { sLv, target } = c;
  whaleSetCooldown(c, "javelin", 30, 10);
  c.at(0.5, () => {
    const from = c.local(1.2, 2.2, 1).add(c.pos());
    // Aimed at the moment of the throw, so it follows a target that moved in the first half
    // second.
    const near = c.aimAt(target);
    const isNear = flatDist(near, c.pos()) < straightThrow;
    // Without a living target he throws at a point 20 m ahead.
    const far = lives(target) ? near : pointAhead(c, 20);
    const dir = isNear ? near.clone().sub(from).normalize() : c.throwDir(from, far, javelinSpeed);
    // Must come before `fly`, where `multiplyScalar` changes `dir` itself. The push is 2 long and,
    // for a far throw, level.
    const force = isNear ? c.away({ pos: near }, 2) : dir.clone().setY(0).setLength(2);
    const dmg = wholeDamage(c, 0.5, 10 * sLv + 10 * bonus(c, passives.heavyLance));
    c.fly({
      from,
      vel: dir.multiplyScalar(javelinSpeed),
      life: 3 * c.rm,
      gravity: true,
      walls: true,
      onTouch(foe) {
        // Rolls for each foe touched, where `thrust` rolls once for all.
        if (!wallPunctureRoll(c)) c.hit(foe, dmg(), 5, 202 + sLv, force);
        else if (hasLifeLeft(foe)) puncture(c, foe, wholeDamage(c, 0.5, 10 * sLv)());
      },
    });
  });
};

const peninsulaImpale: SkillFn = (c) => {
  const { sLv } = c;
  const far = bonus(c, passives.peninsula);
  const width = 1 + 0.5 * far;
  whaleSetCooldown(c, "peninsulaImpale", 90, 30);
  // Level 1 gives 6 thrusts and level 2 gives 10.
  for (const time of hitTimes(c, beats(1, 0.3, 2 + 4 * sLv))) {
    // He turns 0.2 s before each thrust, since its area is laid along his facing when it falls.
    if (far) c.at(time - 0.2, () => faceLiving(c));
    c.at(time, () =>
      thrust(c, c.rect(0, width, width, 6 + 6 * far, 3), wholeDamage(c, 0.5, 5 * sLv + 5 + 10 * far), {
        ko: 1,
        code: 240 + sLv,
        force: (foe) => c.away(foe, 0.35),
      }),
    );
  }
};

/** While it runs, the intake hook throws blows back. */
const peninsulaRound: SkillFn = (c) => {
  const { sLv } = c;
  // A function, so that each beat finds the foes who stand there then.
  const foes = (): Foe[] => (c.has(passives.peninsula) ? c.rect(1, 3, 3, 5, 3) : c.rect(0, 1.5, 1.5, 4, 3));
  whaleSetCooldown(c, "peninsulaRound", 120, 40);
  // The long part of the blur lasts as long as the beats: level 1 has 5 beats of 0.4 s, and 1.2 +
  // 0.8 is 2 s as well.
  c.at(1, () => speedBlur(c, 4, 2, [0, 0.2, 1.2 + 0.8 * sLv, 0.2]));
  // Uses `strike` directly, so these blows never puncture.
  for (const time of beats(1, 0.4, 3 + 2 * sLv))
    c.at(time, () =>
      strike(c, foes(), { ...usualLanding, dmg: wholeDamage(c, 0.5, 5 * sLv + 5), ko: 1, code: 240 + sLv }),
    );
};

export const lanceSkills = { sweep, javelin, peninsulaImpale, peninsulaRound };
