// The wolf: a swordsman who breaks what a monster is good at, dashes through it, and leaves a mark to blow up later.
// His normal attack is the mission's own.
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, RaceSet, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import { beats, bonus, centreBlur, ghostBetween, lives, pointAhead, scaledDamage, strike } from "../common";
import type { SkillKey } from "../skill-keys";
import { passives } from "./passives";

const crusader: SkillFn = (c) => {
  const { rm, sLv } = c;
  c.at(1.4, () => {
    // The box and the attack value are both taken inside the callback, so they are those of 1.4 s
    // into the cast and not of its start.
    const largest = strike(c, c.rect(rm, 2 * rm, 2 * rm, 4 * rm, 2 * rm), {
      dmg: () => 0.4 * c.s.atk + c.tal(10 + 10 * sLv) + c.pas("lawBringer"),
      code: 210 + sLv,
      force: c.ahead(0.5),
      fx: ["crusader", 1.7],
    });
    // Each level gives back a quarter of what strike returns, rounded up: at level 2 a result of
    // 101 heals ceil(50.5) = 51. A result of 0 heals nothing.
    if (largest > 0) c.heal(Math.ceil(0.25 * sLv * largest));
  });
};

// Breaks --------------------------------------------------------------------------------------------------

/** Takes a tenth of one of the victim's stats for each level. */
function breakStat(c: CastContext, foe: Foe, status: string, stat: "atk" | "def"): void {
  // The tenth is rounded down and held to 15: a stat of 87 gives 8, one of 150 or more gives 15,
  // and a stat that is missing counts as 0.
  const value = clamp(Math.floor(0.1 * (c.statsOf(foe)[stat] ?? 0)), 0, 15);
  // The value is not multiplied by the level here; both are handed over side by side. thirdRend
  // asks for the level of these two statuses by the same names, so a renamed status must be
  // renamed there too.
  c.status(foe, status, c.sLv + bonus(c, passives.deepBreaks), c.debuff(15, foe), value);
}

const powerBreak: SkillFn = (c) => {
  const { rm, sLv } = c;
  // The fourth measure of the box grows by 2 rm a level, from 4 rm at level 1 to 6 rm at level 2.
  c.at(0.7, () =>
    strike(c, c.rect(rm, rm, rm, (2 * sLv + 2) * rm, 3 * rm), {
      dmg: scaledDamage(c, 0.5, 15 * sLv),
      code: 209 + 2 * sLv,
      force: c.ahead(0.5),
      fx: ["nAttack", 1.5],
      landed: (foe) => breakStat(c, foe, "powerBreak", "atk"),
    }),
  );
};

const armorBreak: SkillFn = (c) => {
  const { rm, sLv } = c;
  // Here the sides grow with the level as well, not just the length.
  c.at(0.7, () =>
    strike(c, c.rect(rm, sLv * rm, sLv * rm, (2 * sLv + 1) * rm, 3 * rm), {
      dmg: scaledDamage(c, 0.4, 20 * sLv),
      code: 210 + sLv,
      force: c.ahead(0.5),
      fx: ["nAttack", 1.5],
      landed: (foe) => breakStat(c, foe, "armorBreak", "def"),
    }),
  );
};

/** Cuts the deeper, the more is broken already. */
const thirdRend: SkillFn = (c) => {
  const { rm } = c;
  // Asked anew for each foe when his damage is worked out. Levels 3 and 2 add up to 5, so c.tal
  // gets 40 + 50 = 90; an unbroken foe leaves it at 40.
  const broken = (foe: Foe): number => c.statusLv(foe, "powerBreak") + c.statusLv(foe, "armorBreak");
  c.at(0.6, () =>
    strike(c, c.rect(0, 2 * rm, 2 * rm, 4 * rm, 3 * rm), {
      dmg: (foe) => 0.5 * c.s.atk + c.tal(40 + 10 * broken(foe)),
      code: 422,
      force: c.ahead(0.5),
      fx: ["nAttack", 1.5],
    }),
  );
};

// Crosses -------------------------------------------------------------------------------------------------

function quake(c: CastContext, blur: number): void {
  c.shake(0.4);
  centreBlur(c, blur, 4, "speedMask", [0, 0.1, 0.2, 0.2]);
}

const crossBreak: SkillFn = (c) => {
  const { rm, sLv } = c;
  c.at(1.2, () => {
    // The mark keeps this cast's level, which grandCross later turns into damage. Without the
    // passive no mark is left, and grandCross then has nothing to blow up.
    if (c.has(passives.grandMark)) c.markGrand(pointAhead(c, 0.6), sLv);
    quake(c, 4);
    strike(c, c.area(5 * rm, 8 * rm), { dmg: scaledDamage(c, 0.4, 45 * sLv), ko: 5 * sLv, code: 260 + sLv });
  });
};

const grandCross: SkillFn = (c) => {
  // Held in a local, because the blast 0.6 s later still needs the place and level after the mark
  // has been taken off.
  const mark = c.grand;
  if (!mark) return;
  // Taken off at once and not with the blast, so a second cast in between can't use the same mark
  // again.
  c.unmarkGrand();
  c.at(0.6, () => {
    quake(c, 6);
    // The blast is centred on the mark, wherever he stands by now. A mark of level 3 passes 60 +
    // 180 = 240 to c.tal.
    strike(c, c.area(6, 8, mark.pos), { dmg: () => c.tal(60 + 60 * mark.lv), ko: 10, code: 264 });
  });
};

// Blades --------------------------------------------------------------------------------------------------

const bladeFang: SkillFn = (c) => {
  const { rm, sLv } = c;
  // One number feeds the sides, the length and the damage. With a bonus of 1 at level 3 the talent
  // part is 6 + 18 + 6 = 30.
  const great = bonus(c, passives.greatFang);
  // One strike for each time in c.hits. The index alternates the push: up for bites 0 and 2, down
  // for 1 and 3.
  for (const [bite, time] of c.hits.entries())
    c.at(time, () =>
      strike(c, c.rect(rm, 1 + great, 1 + great, 4 + great, 2 * rm), {
        dmg: scaledDamage(c, 0.5, 6 + 6 * sLv + 6 * great),
        code: 300 + sLv,
        force: c.up(bite % 2 === 0 ? 0.5 : -0.5),
        fx: ["bladeFang", 1.7],
        sp: 1,
      }),
    );
};

const bladeSong: SkillFn = (c) => {
  const { rm, sLv } = c;
  // 7 waves at level 1, 15 at level 5.
  const waves = 5 + 2 * sLv;
  // A function and not a list, so that every wave looks for foes in front of him as he stands at
  // that moment.
  const fan = (length: number): Foe[] => c.rect(0, rm, 2 * rm, length * rm, 3 * rm);
  let heard = 0;
  for (const time of beats(0.9, 0.2, waves))
    c.at(time, () => {
      // Counts waves that found somebody, not foes: three foes in one wave still add 1.
      const foes = fan(6);
      if (foes.length > 0) heard++;
      strike(c, foes, { dmg: scaledDamage(c, 0.5, 3 * sLv), ko: 1, code: 351, force: c.ahead(0.2) });
    });
  // Leaves only after the waves are set up, so they sound with or without the passive.
  if (!c.has(passives.songFinisher)) return;
  // 0.3 s after the last wave, when the count is final: at level 5 that is 0.9 + 2.8 + 0.3 = 4 s.
  // With all 15 waves heard the talent part is 45 + 75 = 120. A change to the beats above has to
  // be made here too.
  c.at(0.9 + 0.2 * (waves - 1) + 0.3, () => {
    centreBlur(c, 4, 2, "speedMask", [0, 0.1, 0.1, 0.2]);
    strike(c, fan(10), { dmg: scaledDamage(c, 0.6, 45 + 5 * heard), ko: 5, code: 354, force: c.ahead(0.2) });
  });
};

const dualBrand: SkillFn = (c) => {
  const brand = (foes: Foe[]): number =>
    strike(c, foes, {
      dmg: scaledDamage(c, 1, 24),
      code: 434,
      force: c.ahead(0.5),
      fx: ["dualBrand", 1.5],
      sp: 1,
    });
  // The same blow lands four times: twice in a circle ahead of him, then twice in a box. Foes are
  // gathered at each blow, so one who walks in late is hit by the rest.
  for (const time of [0.5, 0.8]) c.at(time, () => brand(c.area(5, 3, pointAhead(c, 0.5))));
  for (const time of [1, 1.3]) c.at(time, () => brand(c.rect(0, 2, 2, 5, 4)));
};

/** A half ring that widens for 16 s, long after the motion. */
const twinResonance: SkillFn = (c) =>
  c.at(2, () => {
    // Cloned, so that the ring stays where it began while he walks on.
    const centre = c.pos().clone();
    const facing = c.fwd();
    // Kept for comparison: once c.nav is another one, the ring ends.
    const { nav } = c;
    let stopped = false;
    // In the effects of his motion it would also begin after he has been cut short.
    c.fxAt("twinResonance", centre, "f");
    centreBlur(c, 9, 6, "speedMask", [0, 0.1, 0, 0.2]);
    for (const [step, time] of beats(0, 0.4, 40).entries())
      c.later(time, () => {
        // A latch: once he has fallen or c.nav has changed, the remaining steps do nothing, even
        // if he stands again later.
        stopped ||= !c.standing || c.nav !== nav;
        if (stopped) return;
        // The band is 2 deep and moves out by 0.8 a step, from 1 to 3 at step 0 up to 32.2 to 34.2
        // at step 39. Bands overlap, so a foe who stays at 10 is struck at steps 9, 10 and 11.
        const inner = 0.8 * step + 1;
        const band = c
          .wedge(centre, facing, inner + 2, 190, 2)
          .filter(({ pos }) => flatDist(pos, centre) > inner);
        strike(c, band, {
          dmg: scaledDamage(c, 0.75, 50),
          ko: 2,
          code: 444,
          landed: (foe) => c.hitFx("twinResonance", foe, 1, centre),
        });
      });
  });

// Answers to a foe ----------------------------------------------------------------------------------------

const provoke: SkillFn = (c) =>
  c.at(0.8, () => {
    // Target and level are read when the shout comes, 0.8 s in; if the target no longer lives by
    // then, nothing happens.
    const { target, sLv } = c;
    if (!lives(target)) return;
    // The passive adds to length and strength but not to the status level. Level 3 with 2 from the
    // passive makes 5, so 6 + 15 = 21 goes to c.debuff and 300 to c.tal.
    const power = sLv + c.pas("wildHeart");
    c.status(target, "provoke", sLv, c.debuff(6 + 3 * power, target), c.tal(60 * power));
  });

/**
 * The last argument is a plain 1, where the breaks and provoke pass theirs through c.debuff.
 */
const cancelArt = (c: CastContext, foe: Foe): boolean => c.status(foe, "artCancel", 1, 1);

const artCancel: SkillFn = (c) => {
  const { rm, sLv } = c;
  const firm = bonus(c, passives.firmCancel);
  // The passive counts once here and once in the damage: at level 3 with a bonus of 1 this is 7,
  // and the talent part below is 20 + 5 * 4 = 40.
  c.unlock(2 * sLv + firm);
  centreBlur(c, 5, 2, "speedMask", [0, 0.1, 0, 0.4]);
  c.at(0.6, () =>
    strike(c, c.rect(rm, 3 * rm, 3 * rm, 3 * rm, 2 * rm), {
      dmg: scaledDamage(c, 0.4, 20 + 5 * (sLv + firm)),
      code: 321 + sLv,
      force: c.ahead(0.5),
      fx: ["artCancel", 1.5],
      sp: 1,
      landed: (foe) => cancelArt(c, foe),
    }),
  );
};

const artBreaker: SkillFn = (c) =>
  c.at(1, () => {
    const { target } = c;
    if (!lives(target)) return;
    // Squares are compared to spare the root. Exactly 30 still reaches, and a difference in height
    // counts too.
    if (target.pos.distanceToSquared(c.pos()) > 30 ** 2) {
      c.word(target, "MISS");
      c.say("Target too far");
      return;
    }
    strike(c, [target], {
      dmg: scaledDamage(c, 1, 30),
      code: 423,
      fx: ["artBreaker", 1.5],
      sp: 1,
      landed: (foe) => cancelArt(c, foe),
    });
  });

/** What he loses while he holds the blade up comes back at the target. */
const mirrorBlade: SkillFn = (c) => {
  // Set at the cast and again at 0.2 s, so only what he loses between 0.2 and 1.4 s counts.
  let before = c.hp;
  c.at(0.2, () => {
    before = c.hp;
  });
  c.at(1.4, () => {
    if (!lives(c.target)) return;
    // Falling from 1000 to 850 sends 150. If he was healed above where he began, the difference is
    // negative and becomes 0; 1999 is the most.
    c.effect(c.target, clamp(before - c.hp, 0, 1999));
    c.hitFx("mirrorBlade", c.target, 1.5);
  });
};

// Dashes --------------------------------------------------------------------------------------------------

const feralStrike: SkillFn = (c) => {
  const { rm, sLv } = c;
  c.unlock(sLv);
  // The ghost ends at 0.6 s, the moment of the strike below.
  ghostBetween(c, 0.3, 0.6);
  c.at(0.3, () => centreBlur(c, 1, 4, "zoomMask", [0, 0.3, 0, 0.2]));
  // He has passed them by then: the box lies mostly behind him.
  c.at(0.6, () =>
    strike(c, c.rect(6 * rm, 2 * rm, 2 * rm, 8 * rm, 3 * rm), {
      dmg: scaledDamage(c, 0.5, 15 * sLv),
      code: 340 + sLv,
      force: c.ahead(0.5),
      fx: ["feralStrike", 1.5],
      sp: 1,
    }),
  );
};

const feralAssault: SkillFn = (c) => {
  // Shared by the four claws and the last blow: the claws fill it, the blow empties nothing and
  // only reads it.
  const passed = new Set<Foe>();
  const claw = (foes: Iterable<Foe>, share: number, talent: number, fx: string): number =>
    strike(c, foes, {
      dmg: scaledDamage(c, share, talent),
      ko: 6,
      code: 443,
      force: c.ahead(0.5),
      fx: [fx, 1.5],
    });
  c.unlock(5);
  ghostBetween(c, 0.9, 2.1);
  c.at(0.9, () => centreBlur(c, 1, 4, "speedMask", [0, 0.3, 0.9, 0.2]));
  for (const time of [0.9, 1.2, 1.5, 1.8])
    c.at(time, () => {
      // One list serves both the claw and the record, so exactly those who were in the box are
      // remembered, whatever the claw did to them.
      const foes = c.rect(-2, 3, 6, 8, 3, { reverse: true });
      claw(foes, 0.5, 60, "feralStrike");
      for (const foe of foes) passed.add(foe);
    });
  // Strikes everybody from the earlier boxes, however far away he is now, and those around him.
  // The set keeps a foe who is in both from being struck twice.
  c.at(2.1, () => claw(new Set([...passed, ...c.area(6, 3)]), 1, 90, "feralAssault"));
};

/**
 * The shorthand makes each constant's name its skill key, so renaming a constant above changes the
 * key as well.
 */
export const WolfSkillSet: RaceSet<SkillKey<"wlf">> = {
  skills: {
    crusader,
    powerBreak,
    armorBreak,
    crossBreak,
    grandCross,
    bladeFang,
    bladeSong,
    provoke,
    artCancel,
    artBreaker,
    feralStrike,
    thirdRend,
    mirrorBlade,
    dualBrand,
    feralAssault,
    twinResonance,
  },
};
