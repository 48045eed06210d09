// The bison: a heavy fighter who stamps and stuns, draws hate, and pays back what he has taken.
import { MathUtils } from "three";
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, RaceSet, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import {
  beats,
  bonus,
  centreBlur,
  hitAt,
  lives,
  passiveTier,
  pointAhead,
  scaledDamage,
  strike,
} from "../common";
import type { SkillKey } from "../skill-keys";
import { bisonAttacks } from "./attacks";
import { bisonHooks } from "./hooks";
import { passives } from "./passives";

/**
 * The element type allows null, so powerCleave can look up c.weapon without a check of its own. A
 * null weapon is simply not in the set, and the skill falls through to the cut.
 */
const bisonHeavyWeapons: ReadonlySet<string | null> = new Set(
  [5, 15, 19, 22, 24, 25, 32, 34, 35, 40, 41, 42, 45, 46, 49, 50, 51, 52, 59, 60, 61, 62].map(
    (n) => `w_bsn${n}`,
  ),
);

// Stamps --------------------------------------------------------------------------------------------------

function stamp(c: CastContext, foes: Foe[], share: number, ko: number, code: number): void {
  // The flat part grows with the skill level and with wideStamp. At sLv 3 with a bonus of 1 it is
  // 5 + 15 + 5 = 25, on top of the share that the caller names.
  const dmg = scaledDamage(c, share, 5 + 5 * c.sLv + 5 * bonus(c, passives.wideStamp));
  strike(c, foes, { dmg, ko, code, force: c.ahead(1), fx: ["nAttack", 1.5] });
}

/**
 * Both stamping skills call this inside their timed callbacks, so the foes are looked up anew at
 * each beat. Taken once at the cast, the list would miss whoever steps in later.
 */
function underfoot(c: CastContext): Foe[] {
  // A bonus of 1 widens the strip from 1 to 4. The width does not scale with rm, though the last
  // two measures do.
  const width = 1 + 3 * bonus(c, passives.wideStamp);
  return c.rect(0, width, width, 3 * c.rm, 2 * c.rm);
}

const slam: SkillFn = (c) => {
  c.unlock(2 * c.sLv + bonus(c, passives.wideStamp));
  // The level sets both the number of stamps and their ko. At sLv 3 there are five, from 0.2 to
  // 0.6, with a ko of 3 apiece.
  for (const time of beats(0.2, 0.1, 2 + c.sLv)) c.at(time, () => stamp(c, underfoot(c), 0.3, c.sLv, 99));
};

const trample: SkillFn = (c) => {
  const { rm, sLv } = c;
  // The steps ahead and the stamps underfoot share this one blow, so a change of share, ko or code
  // here alters both phases.
  const tread = (foes: Foe[]): void => stamp(c, foes, 0.4, 3, 212 + sLv);
  c.unlock(2 * sLv);
  for (const time of [0.3, 0.5, 0.7]) c.at(time, () => tread(c.rect(1, 2 * rm, 2 * rm, 4 * rm, 2 * rm)));
  // These follow the three steps ahead, the last of which falls at 0.7. At sLv 2 there are twelve,
  // from 0.9 to 3.1.
  for (const time of beats(0.9, 0.2, 2 + 5 * sLv)) c.at(time, () => tread(underfoot(c)));
};

// Stuns ---------------------------------------------------------------------------------------------------

const knockDown: SkillFn = (c) =>
  c.at(0.9, () => {
    const { rm, sLv } = c;
    const shock = bonus(c, passives.afterShock);
    const centre = pointAhead(c, 2);
    // Builds a rule that is asked per foe, since the distance decides. With afterShock a foe more
    // than 2 from the centre takes half, rounded down: 15 becomes 7. Without it there is no
    // fading, however large rm makes the area.
    const fading = (whole: number) => (foe: Foe) =>
      shock && foe.pos.distanceTo(centre) > 2 ? Math.floor(0.5 * whole) : whole;
    // A shock of 1 doubles the radius from 2 to 4 times rm and lifts the share of attack from 0.4
    // to 0.6. With an attack of 100 that is 60 near the centre and 30 beyond 2.
    strike(c, c.area((2 + 2 * shock) * rm, 2 * rm, centre), {
      dmg: fading(Math.floor((0.4 + 0.2 * shock) * c.s.atk)),
      ko: fading(10 * sLv + 10 * shock),
      code: 220 + sLv,
      force: c.up(1),
      fx: ["knockDown", 1.5],
      sp: 1,
      landed(foe) {
        if (shock) c.dot(foe, "afterShock", sLv, c.debuff(15, foe), { ko: sLv, every: 3, raw: true });
      },
    });
  });

/** The farther, the harder, and he feels it himself. */
const farStun: SkillFn = (c) =>
  c.at(0.7, () => {
    const { target, sLv } = c;
    // The target is judged when the blow falls, not when the cast begins. If it is gone, the
    // return also skips the recoil.
    if (!lives(target)) return;
    const wide = c.has(passives.wideStun);
    // The distance is rounded up before it is multiplied: at sLv 3 and 7.2 away, 0.5 * 3 * 8 gives
    // 12. At no distance the power is 0.
    const power = Math.floor(0.5 * sLv * Math.ceil(flatDist(c.pos(), target.pos)));
    strike(c, c.area(wide ? 5 : 1, 3, target.pos), {
      dmg: () => c.tal(power),
      ko: power + (wide ? Math.floor(0.5 * c.level) : 0),
      code: (wide ? 4420 : 240) + sLv,
      force: c.up(1),
    });
    // The recoil uses the bare power, without the level bonus that wideStun adds to the ko, and is
    // dealt whether or not the strike landed.
    c.recoil(c.tal(power));
  });

/** A heavy weapon makes a stunning blow of it; any other a cut that draws hate. */
const powerCleave: SkillFn = (c) => {
  const { rm, sLv } = c;
  const pull = bonus(c, passives.pullCleave);
  const might = 1 + 0.5 * pull;
  // The heavy weapon alone is not enough: without heavyCleave the tier is 0 and the cut is used.
  // The skill level also caps it, so tier 2 at sLv 1 counts as 1.
  const heavy = bisonHeavyWeapons.has(c.weapon) ? Math.min(sLv, passiveTier(c, passives.heavyCleave)) : 0;
  // The pulls come before the blow, listed at 0.7, to draw foes from a radius of 8 into its
  // shorter reach. The negative distance given to away turns the push into a pull.
  for (const time of pull ? [0, 0.2, 0.4] : [])
    c.at(time, () => {
      for (const foe of c.area(8, 5)) c.push(foe, c.away(foe, -2));
    });
  c.at(hitAt(c, 0, 0.7), () => {
    const foes = c.rect(rm, 2 * rm, 2 * rm, 5 * rm, 2 * rm);
    if (heavy > 0)
      strike(c, foes, {
        dmg: might * c.s.atk,
        ko: 10 * (heavy + pull),
        code: 301 + sLv,
        force: c.ahead(3),
        fx: ["powerHammer", 1.5],
        sp: 1,
      });
    else
      strike(c, foes, {
        // A function here, unlike the fixed number of the stunning blow, so that the talent part
        // can be worked out separately for each foe.
        dmg: () => might * (c.s.atk + c.tal(15 * sLv)),
        ko: 1,
        code: 300 + sLv,
        force: c.ahead(1),
        fx: ["powerCleave", 1.5],
        sp: 1,
        // Hate and the cut status hang on the hit landing. At sLv 3 with a pull of 1 the hate is
        // worked from 15 * 4 = 60.
        landed(foe) {
          c.addHate(foe, c.tal(15 * (sLv + pull)));
          if (pull) c.status(foe, "cut", 5, 1);
        },
      });
  });
};

// Hate ----------------------------------------------------------------------------------------------------

const warcry: SkillFn = (c) =>
  c.at(0.6, () => {
    // The radius is 24 at sLv 1 and 30 at sLv 2. The strength of the fear comes from the foe's own
    // attack, a tenth rounded up, so 95 gives 10; a foe without that stat counts as 0.
    for (const foe of c.area(18 + 6 * c.sLv, 6)) {
      c.addHate(foe, c.tal(15 * c.sLv));
      c.status(foe, "fear", c.sLv, c.cha(15), Math.ceil(0.1 * (c.statsOf(foe).atk ?? 0)));
    }
  });

const onslaught: SkillFn = (c) =>
  c.at(0.6, () => {
    // The hate is spent before any foe is looked for, so it is gone even when nobody is within 30.
    // The sum is capped at 1999 and not divided: two foes in reach are each dealt the full amount.
    const owed = clamp(c.spendHate(), 0, 1999);
    if (owed > 0) for (const foe of c.area(30, 6)) c.raw(foe, owed);
  });

const prideCrusher: SkillFn = (c) =>
  c.at(0.6, () => {
    const { rm } = c;
    c.shake(0.2);
    strike(c, c.rect(0, rm, rm, 8 * rm, 3 * rm), {
      // Hate is read per foe here, where onslaught spends it. A fifth of it is added: 2000 gives
      // 400, and the cap of 999 is reached at 4995.
      dmg: (foe) => c.s.atk + c.tal(30) + clamp(0.2 * c.hateOf(foe), 0, 999),
      ko: 10,
      code: 422,
      force: c.up(0.5),
    });
  });

// Earth ---------------------------------------------------------------------------------------------------

function bisonWave(c: CastContext, yaw: number): void {
  c.wave({
    from: c.local(0, 0.2, 0.4).add(c.pos()),
    yaw,
    speed: 12,
    life: 2,
    r: 1,
    h: 2,
    // The wave reports one foe at a time, so strike gets a list of one. At speed 12 for a life of
    // 2 the wave covers at most 24.
    onHit: (foe) =>
      strike(c, [foe], { dmg: scaledDamage(c, 0.5, 30), ko: 5, code: 203, fx: ["nAttack", 1.5] }),
  });
}

const earthRupture: SkillFn = (c) =>
  c.at(0.8, () => {
    // From sLv 2 on, three waves fan out 25 degrees apart; the level changes nothing else about
    // them. The yaw is read as the blow falls, in radians, hence the conversion.
    for (const degrees of c.sLv >= 2 ? [-25, 0, 25] : [0])
      bisonWave(c, c.yaw() + MathUtils.degToRad(degrees));
  });

const earthSmasher: SkillFn = (c) =>
  c.at(1.4, () => {
    const { rm, sLv } = c;
    c.shake(3);
    centreBlur(c, 4, 1, "zoomMask", [0, 0.1, 0, 0.2]);
    // Share, flat part and ko climb together: sLv 1 gives 1, 50 and 40, and sLv 3 gives 2, 150 and
    // 80.
    strike(c, c.area(7 * rm, 2 * rm), {
      dmg: scaledDamage(c, 0.5 * sLv + 0.5, 50 * sLv),
      ko: 20 + 20 * sLv,
      code: 332 + sLv,
      force: c.up(3),
      fx: ["nAttack", 1.5],
      sp: 1,
    });
  });

/** Throws foes up, the light ones hardest, and strikes them as they come down. */
const magmaClutter: SkillFn = (c) => {
  const { rm } = c;
  c.at(0.3, () => {
    c.shake(0.3);
    for (const foe of c.area(2 * rm, 3 * rm, pointAhead(c, 1))) {
      // The lighter the foe, the larger the talent part: a weight of 30 leaves 70, a weight of 100
      // leaves nothing. The ko is a tenth of the result, so 120 damage brings 12.
      const dmg = Math.floor(0.5 * c.s.atk + c.tal(100 - c.weightOf(foe)));
      c.hit(foe, dmg, Math.floor(0.1 * dmg), 434, c.up(4));
    }
  });
  // Foes are looked up again, in a strip instead of a circle, so one thrown up at 0.3 can escape
  // this blow and a newcomer can be caught by it.
  c.at(1, () =>
    strike(c, c.rect(0, 2, 2, 2 * rm, 3 * rm), {
      dmg: scaledDamage(c, 1.5, 50),
      ko: 5,
      code: 434,
      force: (foe) => c.away(foe, 1),
      fx: ["magmaClutter", 1.5],
      sp: 1,
    }),
  );
};

/** One blow, and then the ground bursts under the target ten times, wherever it goes. */
const calamityHammer: SkillFn = (c) =>
  c.at(2.1, () => {
    const { target } = c;
    // Shared by the first strike and the ten bursts. The bursts spread it into a new object to add
    // their upward force, which leaves the first blow without one.
    const blow = { dmg: scaledDamage(c, 1, 45), ko: 10, code: 444 };
    c.blur(6, 6, 6, 0.5, 0.6, "burstMask", [0, 0, 0.1, 0.3]);
    strike(c, c.area(3, 3, pointAhead(c, 3.5)), blow);
    for (const time of beats(0, 1.5, 10))
      c.later(time, () => {
        // A monster that has vanished with its stage is not dead.
        if (c.hp <= 0 || !lives(target) || !c.there(target)) return;
        // The copy fixes the place where the fire is shown. The strike lands there 0.3 later, so a
        // target that keeps moving can leave the radius of 1 in time.
        const spot = target.pos.clone();
        void c.fxAt("calamityHammer_fire", spot);
        c.later(0.3, () => strike(c, c.area(1, 3, spot), { ...blow, force: c.up(1) }));
      });
  });

export const BisonSkillSet: RaceSet<SkillKey<"bsn">> = {
  skills: {
    // Its motion does it all.
    instantRush: () => {},
    slam,
    trample,
    knockDown,
    farStun,
    powerCleave,
    warcry,
    earthRupture,
    earthSmasher,
    onslaught,
    prideCrusher,
    magmaClutter,
    calamityHammer,
  },
  attacks: bisonAttacks,
  hooks: bisonHooks,
};
