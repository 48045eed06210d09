// The panda's soft school: stances in which he is hard to hit, palms that stop or kill, wind and thunder.
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { flatDist, flatDistanceSq } from "../../space/shapes";
import {
  beats,
  bonus,
  followed,
  hitAt,
  hitFxAt,
  hitTimes,
  laterHere,
  lives,
  passiveTier,
  randInt,
  scaledDamage,
  standFirm,
  strike,
  wholeDamage,
} from "../common";
import { pandaHitAll, pandaShadowStrike } from "./blows";
import { atArmsLength } from "./fists";
import { passives } from "./passives";

const wider = (c: CastContext): number => bonus(c, passives.wideShadow);

const drunkenFist: SkillFn = (c) => {
  const { sLv } = c;
  const drunken = passiveTier(c, passives.drunken);
  if (drunken > 0) c.buffSelf({ status: "drunken", lv: drunken, time: c.cha(12) });
  for (const [index, time] of hitTimes(c, [0.2, 0.5, 0.7, 0.86]).entries())
    c.at(time, () =>
      pandaHitAll(c, atArmsLength(c, 2), 0.4 * c.s.atk + c.tal(3 * sLv + (index === 0 ? 3 : 0)), {
        code: 300 + sLv,
        force: c.ahead(index < 2 ? 0.3 : 2),
        fx: ["nAttack1", 1.5],
        shadow: true,
        landed(foe) {
          // Foes who are already drunk are passed over, so a later blow, with its 6 instead of 12,
          // can't replace the longer time that the first one gave.
          if (c.has(passives.drunkFoes) && c.statusLv(foe, "drunk") === 0)
            c.status(foe, "drunk", 1, c.debuff(index === 0 ? 12 : 6, foe));
        },
      }),
    );
};

/**
 * deepWater raises only the part that comes from the skill. With 100 atk and a tal that doubles,
 * level 1 gives 50 + 20 = 70, and with the passive 50 + 30 = 80.
 */
const waterDamage = (c: CastContext): number =>
  0.5 * c.s.atk + c.tal(10 * c.sLv) * (1 + 0.5 * bonus(c, passives.deepWater));

const waterMonkey: SkillFn = (c) => {
  const size = 2 + wider(c);
  // The sign of the field's first argument moves it: in the tests the blow at 0.5 s takes a foe 1
  // m behind him, and the one at 0.7 s a foe 3.4 m ahead.
  for (const [index, time] of hitTimes(c, [0.5, 0.7]).entries())
    c.at(time, () =>
      pandaHitAll(c, c.rect(index === 0 ? 1 : -1, size, size, size, 3 * c.rm), waterDamage(c), {
        ko: 5 * c.sLv,
        code: 310 + c.sLv,
        force: c.ahead(1),
        fx: ["waterMonkey", 0.5],
        shadow: true,
      }),
    );
};

const waterCrane: SkillFn = (c) => {
  for (const time of hitTimes(c, [0.7, 0.9]))
    c.at(time, () =>
      pandaHitAll(c, c.area((4 + wider(c)) * c.rm, 5 * c.rm), waterDamage(c), {
        code: 312 + c.sLv,
        fx: ["waterCrane", 2],
        shadow: true,
      }),
    );
};

function dance(
  c: CastContext,
  times: readonly number[],
  radius: number,
  dmg: () => number,
  code: number,
): void {
  for (const time of hitTimes(c, times))
    c.at(time, () =>
      pandaHitAll(c, c.area((radius + wider(c)) * c.rm, 2 * c.rm), dmg(), { code, shadow: true }),
    );
}

const windCloud: SkillFn = (c) =>
  dance(c, [0.6, 0.9, 1.5, 1.7, 2.1, 2.5, 2.9, 3, 3.2], 3, scaledDamage(c, 0.4, 5 * c.sLv), 350 + c.sLv);
const rainStorm: SkillFn = (c) =>
  dance(c, [0.7, 1.3, 1.9, 2.2], 5, scaledDamage(c, 0.65, 15 * c.sLv), 352 + c.sLv);

// Palms ---------------------------------------------------------------------------------------------------

/** He comes up to 3 m from a far target. */
function closeIn(c: CastContext): void {
  const { target } = c;
  if (!lives(target) || flatDist(target.pos, c.pos()) === 0) return;
  // The point lies 3 m short of the target on the hero's side, and he warps only if it is more
  // than 6 m off: a target at 12 m brings him to 9 m, one at 9 m leaves him standing.
  const spot = c.away(target, -3).add(target.pos);
  if (spot.distanceTo(c.pos()) > 6) c.warp(spot);
}

/** Its second half works only on foes who are doing nothing. */
function pandaPalmStrike(
  c: CastContext,
  codeBase: number,
  dmg: () => number,
  onIdle: (foe: Foe) => void,
): void {
  const more = wider(c);
  // The warp has to come before the blow at 0.5 s, whose field is laid from where he stands by
  // then.
  if (c.has(passives.windWalker)) c.at(0.2, () => closeIn(c));
  c.at(hitAt(c, 0, 0.5), () =>
    strike(c, c.rect(2, 1 + more, 1 + more, (4 + more) * c.rm, 2 * c.rm), {
      dmg,
      ko: 1,
      code: codeBase + c.sLv,
      sp: 1,
      landed(foe) {
        if (c.idle(foe)) onIdle(foe);
        pandaShadowStrike(c, foe);
      },
    }),
  );
}

const stasisBlow: SkillFn = (c) =>
  pandaPalmStrike(c, 320, wholeDamage(c, 0.4, 5 + 5 * c.sLv), (foe) =>
    c.status(foe, "paralysis", 1, c.debuff(1 + 2 * c.sLv, foe)),
  );

const deathBlow: SkillFn = (c) =>
  pandaPalmStrike(c, 322, wholeDamage(c, 0.4, 5 + 10 * c.sLv), (foe) => {
    // The roll runs up to the foe's life, so the weaker it is, the surer it dies: in the tests one
    // with 20 HP falls and one with 21 does not. Unknown or spent life counts as 1.
    if (c.lck(20 * c.sLv) > randInt(c, Math.max(1, foe.hp ?? 1))) c.kill(foe);
  });

const lotusPalm: SkillFn = (c) => {
  const { sLv, target } = c;
  standFirm(c, 2);
  c.at(1.4, () => {
    if (!lives(target)) return;
    c.hitFx("lotusPalm", target, 1);
    pandaHitAll(c, [target], 0.5 * c.s.atk + c.tal(10 + 20 * sLv), {
      ko: 5,
      code: 360 + sLv,
      force: c.ahead(1),
      shadow: true,
    });
  });
};

const heavenPalm: SkillFn = (c) => {
  const { rm, sLv, target } = c;
  standFirm(c, 4);
  if (!target) return;
  // The spot moves with the target up to the last blow, and each blow lays its field round it
  // anew. A target that goes from 20 m to 30 m after the first blow is still struck by the rest.
  const spot = followed(c, target, 2.6);
  for (const time of [1.2, 1.8, 2.2, 2.6])
    c.at(time, () => {
      c.shake(0.2);
      hitFxAt(c, "heavenPalm", spot);
      pandaHitAll(
        c,
        c.area((2 * sLv + 2 + wider(c)) * rm, 2 * rm, spot),
        0.5 * c.s.atk + c.tal(15 * sLv + 10),
        { code: 362 + sLv, shadow: true },
      );
    });
};

// Wind and thunder ----------------------------------------------------------------------------------------

/** A whirlwind that draws foes in, and lifts those in its eye. */
const fuujinKen: SkillFn = (c) => {
  const squared = (foe: Foe): number => flatDistanceSq(foe.pos, c.pos());
  standFirm(c, 9);
  for (const time of beats(1, 0.4, 20))
    c.at(time, () =>
      strike(c, c.area(12, 9), {
        // The share falls with the square of the distance. With 100 atk and tal(15) = 30, a foe at
        // 1.5 m takes 0.891 of 130, which is 115, and one at 9.5 m takes 0.539, which is 70.
        dmg: (foe) => Math.floor(clamp(0.004 * (225 - squared(foe)), 0.25, 1) * (c.s.atk + c.tal(15))),
        code: 434,
        // Beyond 2 m a foe is drawn in by half its distance, 4.75 m from 9.5 m. Nearer ones are
        // lifted, so no direction is asked for at distance 0.
        force: (foe) => (squared(foe) <= 4 ? c.up(1) : c.away(foe, -0.5 * Math.sqrt(squared(foe)))),
        landed: (foe) => squared(foe) < 4 && c.hitFx("fuujinKen", foe, 1),
      }),
    );
};

/** He is gone for a second, and comes down as lightning. */
const raijinKen: SkillFn = (c) => {
  const { target } = c;
  if (!target) return;
  const pos = followed(c, target, 5.5);
  c.at(5.5, () => {
    c.buffSelf({ status: "hide", lv: 1, time: 1 });
    c.announce({ buff: { name: "hide", lv: 1, time: 1, hide: true, evade: true } });
    c.vanish(true);
    c.later(1, () => {
      c.vanish(false);
      c.announce({ shown: true });
    });
    // The lightning shows on the near side of the target's body: at 19.5 m for one of radius 0.5
    // at 20 m. If the hero stands on the spot itself there is no near side, and the centre is
    // used.
    const nearer = flatDist(pos, c.pos()) > 0 ? c.bodyRadius(target) : 0;
    const point = c.away({ pos }, -nearer, 0.5 * c.bodyHeight(target)).add(pos);
    hitFxAt(c, "raijinKen", point);
    laterHere(c, 0.4, () =>
      strike(c, c.area(8, 8, point), { dmg: scaledDamage(c, 4, 180), ko: 60, code: 444 }),
    );
  });
};

export const stanceSkills = {
  drunkenFist,
  waterMonkey,
  waterCrane,
  windCloud,
  rainStorm,
  stasisBlow,
  deathBlow,
  lotusPalm,
  heavenPalm,
  fuujinKen,
  raijinKen,
};
