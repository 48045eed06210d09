// The panda's direct school: chains of blows, the stored strike, and what he does with a foe whom he has grabbed.
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { type Blow, beats, bonus, hitAt, hitFxAt, hitTimes, lives, standFirm, strike } from "../common";
import { pandaComboPlus, pandaHitAll, qiDamage } from "./blows";
import { passives } from "./passives";

/** Whoever stands within an arm's length. */
export const atArmsLength = (c: HeroApi, height: number): Foe[] => c.rect(0, c.rm, c.rm, c.rm, height * c.rm);

/**
 * Unlike rollAround below, this asks for the unlock a single time, 2 seconds for each skill level.
 */
const roll: SkillFn = (c) => c.unlock(2 * c.sLv);

const rollAround: SkillFn = (c) => {
  c.steer();
  c.unlock(5);
  for (const time of beats(0.5, 0.5, 11)) c.at(time, () => c.unlock(5));
};

// Chains --------------------------------------------------------------------------------------------------

/** With the passive each blow counts once more for each earlier one that found somebody. */
function pandaChain(
  c: CastContext,
  times: readonly number[],
  shape: (index: number) => Foe[],
  dmg: () => number,
  blow: Pick<Blow, "code" | "fx">,
): void {
  // The count belongs to one cast, so a new chain starts again at the single share.
  let chain = 0;
  for (const [index, time] of hitTimes(c, times).entries())
    c.at(time, () => {
      // With the passive, a blow worth 46 deals 46, 92 and 138 if somebody stands in each box. If
      // the second finds nobody, the third deals 92. The damage is worked out as the blow falls,
      // so SP gained on the way count.
      const met = pandaHitAll(c, shape(index), Math.floor(dmg()) * (1 + chain), {
        ...blow,
        force: c.ahead(0.5),
      });
      // Standing in the box is enough to raise the count, even if the blow doesn't land.
      if (!met || !c.has(passives.chainCount)) return;
      chain++;
      c.ramp("whiteRamp", "lineMask", [0, 0, 0.1, 0]);
    });
}

const threeStep: SkillFn = (c) =>
  pandaChain(
    c,
    [0.4, 0.7, 1.3],
    () => atArmsLength(c, 2),
    () => qiDamage(c, 0.4, 3 * c.sLv),
    { code: 200 + c.sLv, fx: ["threeStep", 1] },
  );

const rushingFalcon: SkillFn = (c) => {
  const { rm, sLv } = c;
  // The first blow reaches twice as far as the others and is wider, and the rest are at arm's
  // length.
  const shape = (index: number): Foe[] =>
    index === 0 ? c.rect(0.5, 1.6 * rm, rm, 2 * rm, 2 * rm) : atArmsLength(c, 2);
  pandaChain(c, [0.3, 0.5, 0.7], shape, () => qiDamage(c, 0.5, 5 * sLv), {
    code: 202 + sLv,
    fx: ["rushingFalcon", 1.5],
  });
};

const pummel: SkillFn = (c) => {
  const { sLv } = c;
  // Read once as the skill starts, so all its blows have the same shape. The heavy box has fixed
  // sizes and doesn't grow with his reach.
  const heavy = c.has(passives.heavyRush);
  for (const time of hitTimes(c, beats(0.2, 0.1, 5)))
    c.at(time, () =>
      pandaHitAll(
        c,
        heavy ? c.rect(0, 2, 2, 3, 3) : atArmsLength(c, 3),
        heavy ? qiDamage(c, 0.35, 5 * sLv + 5) : qiDamage(c, 0.25, 5 * sLv),
        {
          ko: sLv,
          code: 219 + 2 * sLv,
          fx: ["pummel", 0.6],
        },
      ),
    );
};

const towerRush: SkillFn = (c) => {
  // Its codes are even and those of pummel odd, 222 and 221 at level 1, so a new code in this
  // range must not fall on one of the other's.
  const { sLv } = c;
  const heavy = c.has(passives.heavyRush);
  c.at(hitAt(c, 0, 0.2), () =>
    pandaHitAll(
      c,
      heavy ? c.area(4, 6) : atArmsLength(c, 3),
      heavy ? qiDamage(c, 0.75, 15 * sLv + 15) : qiDamage(c, 0.5, 15 * sLv),
      {
        ko: 10 * sLv,
        code: 220 + 2 * sLv,
        fx: ["towerRush", 0.5],
      },
    ),
  );
};

// Qi ------------------------------------------------------------------------------------------------------

function pandaQiStrike(c: CastContext): void {
  // Both ways of letting the strike go end here. The skill level itself is the share, so level 3
  // deals three times the attack with its SP part, and farQi lengthens the box.
  const { rm, sLv } = c;
  pandaHitAll(c, c.rect(0, rm, rm, rm + 5 * bonus(c, passives.farQi), 2 * rm), qiDamage(c, sLv), {
    ko: 10 * sLv,
    code: 210 + sLv,
    fx: ["qiStrike", 1],
    force: c.ahead(3),
  });
}

const qiStrike1: SkillFn = (c) => {
  const { sLv } = c;
  // With the passive the strike is stored as a buff of the skill's level and nothing is hit yet.
  // At level 2 the buff comes after 3 seconds, where the plain strike would fall after 3.2.
  if (c.has(passives.delayQi))
    c.at(1 + sLv, () =>
      c.buffSelf({ status: "delayQi", lv: sLv, time: c.cha(3) + 3 * bonus(c, passives.farQi) }),
    );
  else c.at(1.2 + sLv, () => pandaQiStrike(c));
};

/** The attack button lets the stored strike go. */
const qiStrike2: SkillFn = (c) => {
  // The store is emptied at once and not with the blow 0.2 seconds later, so the same one can't be
  // let go twice.
  c.unbuff("delayQi");
  c.at(0.2, () => pandaQiStrike(c));
};

const ashura: SkillFn = (c) => c.at(0.8, () => c.buffSelf({ status: "ashura", lv: c.sLv, time: c.cha(24) }));

const risingVortex: SkillFn = (c) => {
  const { rm, sLv } = c;
  for (const [index, time] of hitTimes(c, [0.4, 0.6]).entries())
    c.at(time, () =>
      pandaHitAll(c, c.area(3 * rm, 3 * rm), qiDamage(c, 0.5, 10 * sLv), {
        code: 250 + sLv,
        fx: ["risingVortex", 1 + 0.5 * index],
        // The negative speed draws foes towards him.
        force: (foe) => c.away(foe, -1),
      }),
    );
};

const risingDragons: SkillFn = (c) => {
  const { rm, sLv } = c;
  // The 3 seconds outlast the closing blow at 2.1, so he holds his ground through the whole skill.
  standFirm(c, 3);
  // Locks those who are near at this moment. Whoever comes later is still hit, since the area is
  // looked up anew for each blow, but isn't locked.
  c.at(0.3, () => {
    for (const foe of c.area(3 * rm, 6 * rm)) c.status(foe, "lock", 1, 2);
  });
  for (const time of beats(0.6, 0.15, 8))
    c.at(time, () =>
      pandaHitAll(c, c.area(3 * rm, 6 * rm), qiDamage(c, 0.35, 5 * sLv), {
        code: 252 + sLv,
        fx: ["risingDragon", 1],
        force: c.up(2),
      }),
    );
  // The closing blow reaches wider but less high than those before, and throws foes outwards
  // instead of up.
  c.at(2.1, () => {
    c.shake(0.5);
    pandaHitAll(c, c.area(4 * rm, 3 * rm), qiDamage(c, 0.5, 40 * sLv), {
      code: 254 + sLv,
      force: (foe) => c.away(foe, 3),
    });
  });
};

// Grabs ---------------------------------------------------------------------------------------------------

/** The one skill of the hotbar, whose cooldown all that follows a grab shares. */
const grabSkill = "tigerToss";

const isTall = (hero: HeroApi, foe: Foe): boolean => hero.bodyHeight(foe) >= 3;
const isTooHeavy = (hero: HeroApi, foe: Foe): boolean => hero.weightOf(foe) >= 60 || hero.noForce(foe);

/** Whether a grab would come to anything. */
export function canGrab(hero: HeroApi): boolean {
  // Makes the same tests as grab in the same order, but does nothing about them. A change to one
  // belongs in the other too, or the answer given beforehand won't match what the grab does.
  const target = hero.locked();
  if (!lives(target) || !atArmsLength(hero, 3).includes(target)) return false;
  return isTall(hero, target) ? hero.has(passives.climbing) : !isTooHeavy(hero, target);
}

/** He throws what is small and light, and climbs what is tall. */
const grab: SkillFn = (c) =>
  c.at(hitAt(c, 0, 0.2), () => {
    // The target is tested as the hand closes and not as the skill starts, because he may have
    // died or stepped away in between.
    const { target } = c;
    const fail = (text?: string): void => {
      if (text) c.say(text);
      // A grab that comes to nothing gives its cooldown back.
      c.cooldown(grabSkill, 0);
    };
    if (!lives(target) || !atArmsLength(c, 3).includes(target)) fail();
    else if (!isTall(c, target)) {
      if (isTooHeavy(c, target)) fail("Target too heavy!");
      else c.perform("tigerToss", 1);
    } else if (!c.has(passives.climbing)) fail("Target too large!");
    else c.perform(c.curSp() >= 40 && c.has(passives.crumbling) ? "crumblingMountain" : "climbingCliff", 1);
  });

/** A blow on the one whom he holds. */
function strikeHeld(c: CastContext, dmg: () => number, blow: Omit<Blow, "dmg">): void {
  // Asked again for each blow, so a climb goes on without harm once the target is dead. Here a
  // blow has to land to feed the combo, while pandaHitAll is content with somebody standing there.
  if (lives(c.target))
    strike(c, [c.target], { ...blow, dmg: Math.floor(dmg()), sp: 1, landed: () => pandaComboPlus(c) });
}

const tigerToss: SkillFn = (c) => {
  const { rm, sLv, target } = c;
  standFirm(c, 1);
  if (!lives(target)) return;
  // The hold lasts 0.6 seconds, just until the throw below.
  c.status(target, "grab", 1, 0.6);
  c.at(0.6, () =>
    strikeHeld(c, () => qiDamage(c, 0.5, 15 * sLv), { ko: 5, code: 230 + sLv, force: c.ahead(5, 2) }),
  );
  if (!c.has(passives.tigerPounce)) return;
  c.at(0.7, () => {
    // A target killed by the throw may still be there, and then the pounce goes off at the place
    // where he is by now.
    if (!c.there(target)) return;
    const foes = c.area(3 * rm, 6 * rm, target.pos);
    hitFxAt(c, "tigerPounce", target.pos);
    c.say("TigerPounce");
    // The weight of the one thrown serves as the talent part, so a heavier body hurts those around
    // it more.
    strike(c, foes, { dmg: Math.floor(qiDamage(c, 0.5, c.weightOf(target))), ko: 10, code: 233 });
    if (foes.length > 0) pandaComboPlus(c);
  });
};

function beginClimb(c: CastContext, seconds: number, cooldown: number): void {
  standFirm(c, seconds);
  // Takes the place of the cooldown of the hotbar's grab skill, as the climb has no cooldown of
  // its own.
  c.cooldown(grabSkill, c.agi(cooldown));
  c.say("ClimbingCliff!");
}

const climbingCliff: SkillFn = (c) => {
  beginClimb(c, 2, 240);
  for (const time of beats(0.1, 0.2, 8))
    c.at(time, () =>
      strikeHeld(c, () => qiDamage(c, 0.3, 10), { ko: 1, code: 260 + c.sLv, fx: ["climbingCliff", 1.5] }),
    );
};

const crumblingMountain: SkillFn = (c) => {
  const monolith = c.has(passives.monolith);
  // A function, so that the height is asked for only after strikeHeld has found the target alive.
  // A body 4.25 metres high adds the talent part for 42.
  const dmg = (): number =>
    qiDamage(c, 0.3, 10) + (monolith ? c.tal(Math.floor(10 * c.bodyHeight(c.target))) : 0);
  beginClimb(c, 3, 300);
  for (const time of [0.2, 0.5, 0.9, 1, 1.1, ...beats(1.5, 0.1, 8)])
    c.at(time, () =>
      strikeHeld(c, dmg, {
        ko: 1,
        code: monolith ? 432 : 262 + c.sLv,
        fx: [monolith ? "crushingMonolith" : "climbingCliff", 1.5],
      }),
    );
  c.at(1.6, () => c.say("Crumbling Mountain!"));
};

export const fistSkills = {
  roll,
  rollAround,
  threeStep,
  rushingFalcon,
  pummel,
  towerRush,
  qiStrike1,
  qiStrike2,
  ashura,
  risingVortex,
  risingDragons,
  grab,
  tigerToss,
  climbingCliff,
  crumblingMountain,
};
