// The chameleon's arrows and the poison that they carry: his normal attack, his volleys, and what sets the poison off.
import type { Vector3 } from "three";
import { clamp, percentOf, roundDown, sum } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import {
  beats,
  bodyKinds,
  bonus,
  faceLiving,
  laterHere,
  lives,
  luckRoll,
  passiveTier,
  pointAhead,
  scaledDamage,
  speedBlur,
  strike,
  wholeDamage,
  zoomBackAfter,
} from "../common";
import { passives } from "./passives";

type At = Readonly<Vector3>;

/** Its arrows push. */
const heavyBow = "w_chm59";

/** Points of critical chance. */
// biome-ignore format: a table
const chameleonGearCrit: Readonly<Record<string, number>> = {
  w_chm43: 4, w_chm44: 4, w_chm48: 5, a_chm43: 3, a_chm48: 4, c_chm43: 2, c_chm48: 3,
};

/** Notes a foe for the skill that strikes all whom he has struck. */
export function noteSlain(hero: HeroApi, foe: Foe): void {
  hero.mem.chmSlain ??= [];
  if (hero.raceOf(foe) !== bodyKinds.structure && !hero.mem.chmSlain.includes(foe))
    hero.mem.chmSlain.push(foe);
}

export const rangeTier = (hero: HeroApi): number => passiveTier(hero, passives.range);
const poisonCapTier = (hero: HeroApi): number =>
  hero.has(passives.deadlyVenom) ? 5 : passiveTier(hero, passives.poisonCap);
export const rayLength = (hero: HeroApi): number => 20 + 4 * rangeTier(hero);
const poisonTime = (c: CastContext, foe: Foe): number => c.debuff(8 + 2 * poisonCapTier(c), foe);
const stacked = (c: CastContext, foe: Foe, status: string, more: number): number =>
  clamp(c.statusLv(foe, status) + more, 0, poisonCapTier(c) + 1);

function poisonOnHit(c: CastContext, foe: Foe): void {
  const tier = passiveTier(c, passives.poisonArrow);
  if (tier === 0 || !luckRoll(c, 8 + 4 * tier)) return;
  const machine = c.raceOf(foe) === bodyKinds.machine;
  if (machine && !c.has(passives.rust)) return;
  const [status, word] = machine ? ["rust", "Rust"] : ["poison", "Poison"];
  const lv = stacked(c, foe, status, 1 + bonus(c, passives.rust));
  c.afflict(foe, status, lv, poisonTime(c, foe));
  c.say(`${word}${lv}`);
}

/** Uses up one of the arrows of a fatal strike, and gives its level. */
function spendFatalStrike(c: CastContext): number {
  const buff = c.mineBuff("fatalStrike");
  if (!buff) return 0;
  buff.value = (buff.value ?? 0) - 1;
  if (buff.value <= 0) c.unbuff("fatalStrike");
  return buff.lv ?? 1;
}

/** The factor of a critical arrow; 0 when the roll fails. */
function criticalFactor(c: CastContext): number {
  const tier = passiveTier(c, passives.critical);
  const { weapon, armor, accessory } = c.worn();
  const gear = sum([weapon, armor, accessory].map((code) => ownValue(chameleonGearCrit, code ?? "") ?? 0));
  const chance = gear + (tier > 0 ? 4 * tier + 4 : 0);
  return chance > 0 && luckRoll(c, chance) ? 1.8 + 0.15 * tier * bonus(c, passives.deepCrit) : 0;
}

export function shootArrow(c: CastContext, from: At, dir: At, by?: At): void {
  const fatal = spendFatalStrike(c);
  const swift = bonus(c, passives.swiftArrow);
  const speedTier = passiveTier(c, passives.attackSpeed);
  c.shot({
    fx: c.has(passives.clearArrow) && c.mine("invisible") > 0 ? "clearArrow" : "nAttack",
    by,
    from,
    dir,
    speed: 30 + 10 * swift,
    life: (0.4 + 0.1 * rangeTier(c)) * c.rm,
    r: 0.2,
    onGround: (pos) => c.fxAt("nAttack_hit", pos),
    onFoe(foe, pos, heading) {
      const poison = passiveTier(c, passives.poisonBonus) * c.statusLv(foe, "poison");
      const plain =
        Math.floor(percentOf(c.s.atk, 45 - 2.5 * speedTier)) +
        6 * (fatal + poison) +
        swift * Math.floor(0.1 * c.level);
      const critical = criticalFactor(c);
      c.fxAt("nAttack_hit", pos);
      if (critical) c.fxAt("criticalPlus_hit", pos);
      strike(c, [foe], {
        dmg: critical ? Math.ceil(plain * critical) : plain,
        ko: 1,
        code: 1 + speedTier,
        force: heading.clone().setLength(c.weapon === heavyBow ? 1.5 : 0.15),
        procs: true,
        sp: 1,
        landed() {
          poisonOnHit(c, foe);
          if (c.has(passives.slainArrows)) noteSlain(c, foe);
        },
      });
    },
  });
}

/** Seconds from one arrow to the next, by the tier of his speed. */
const drawTimes = [1.5, 1.2, 0.9, 0.6, 0.3];

export const nAttack1: SkillFn = (c) => {
  c.nAttackTimeout(drawTimes[passiveTier(c, passives.attackSpeed)]);
  faceLiving(c);
  const from = c.ahead(1, 1.5).add(c.pos());
  c.at(0.2, () => shootArrow(c, from, c.aimAt(c.target).sub(from)));
};

// Volleys -------------------------------------------------------------------------------------------------

const quickFire: SkillFn = (c) => {
  const { sLv, target } = c;
  if (!lives(target)) return;
  const long = c.has(passives.longFire);
  const middle = (long ? 4 : 2) * sLv;
  const shoot = (share: number): void => {
    const from = c.local(0, 1.5, 1).add(c.pos());
    const dir = c.center(target).sub(from).normalize();
    c.shotFx("quickFire_fire", from, dir);
    laterHere(c, 0.1, () => {
      const met = c.ray(from, dir, rayLength(c));
      if (met) c.fxAt("nAttack_hit", met.point);
      if (met?.foe)
        strike(c, [met.foe], {
          dmg: roundDown(share * c.s.atk),
          code: 200 + sLv,
          force: c.ahead(0.2),
          sp: 1,
          landed: (foe) => noteSlain(c, foe),
        });
    });
  };
  c.blur(3, 0, 0, 0.5, 0.5, "none", [0, 0.4, 0.2 + 0.1 * sLv, 0.1]);
  for (const time of [0.4, 0.7 + 0.1 * middle]) c.at(time, () => shoot(0.25));
  for (const time of beats(0.6, 0.1, middle))
    c.at(time, () => {
      c.face(target);
      shoot(long ? 0.35 : 0.25);
    });
};

const needlePrison: SkillFn = (c) => {
  const { sLv, target } = c;
  if (!lives(target)) return;
  const wide = bonus(c, passives.wideShots);
  c.face(target);
  c.at(0.8, () => {
    for (const foe of wide ? c.area(6, 3, target.pos) : [target])
      c.status(foe, "needlePrison", sLv, c.debuff(1 + sLv, foe) + 2 * wide);
  });
};

const massShot: SkillFn = (c) => {
  const more = c.has(passives.wideShots) ? 1.5 : 1;
  const dmg = wholeDamage(c, 0.5, 8 * c.sLv + 8);
  const distance = c.camDist();
  if (distance !== null) {
    c.zoom(distance + 5, 0.3);
    zoomBackAfter(c, 0.8, distance);
  }
  c.at(0.8, () =>
    strike(c, c.area(6 * more, 3 * c.rm), {
      dmg: () => Math.trunc(more * dmg()),
      ko: 1,
      code: 220 + 2 * c.sLv,
      force: (foe) => c.away3(foe, 0.5),
      landed(foe) {
        c.fxAt("nAttack_hit", c.center(foe));
        noteSlain(c, foe);
      },
    }),
  );
};

const poisonVolley: SkillFn = (c) => {
  const { sLv } = c;
  faceLiving(c);
  c.at(0.3, () => c.screenWarp(0.1, "zoomMask", 1, [0, 0.05, 0, 0.2]));
  c.at(0.5, () =>
    strike(c, c.rect(0, 1, 8, 12, 4), {
      dmg: Math.trunc(0.5 * c.s.atk),
      ko: 1,
      code: 252 + sLv,
      force: (foe) => c.away3(foe, 0.5),
      landed(foe) {
        c.afflict(foe, "poison", Math.max(sLv, stacked(c, foe, "poison", sLv)), poisonTime(c, foe));
        noteSlain(c, foe);
      },
    }),
  );
};

/** He draws foes to the tip of the arrow, and shoots from no distance at all. */
const zeroShot: SkillFn = (c) => {
  faceLiving(c);
  c.at(0.5, () => speedBlur(c, 3, -6, [0, 0.5, 0, 0.5], 3));
  for (const time of beats(0.5, 0.1, 5))
    c.at(time, () => {
      const tip = pointAhead(c, 2);
      for (const foe of c.area(6, 3, tip))
        if (flatDist(foe.pos, tip) > 1) c.push(foe, c.away(foe, -1, 0, tip));
    });
  c.at(1, () =>
    strike(c, c.rect(-0.5, 2, 2, 3, 3), {
      dmg: scaledDamage(c, 3, 100),
      ko: 10,
      code: 434,
      force: (foe) => c.away3(foe, 6, pointAhead(c, 2)),
    }),
  );
};

// Detonations ---------------------------------------------------------------------------------------------

/** What is left of his poison or rust on the target hurts at once. */
function detonation(
  c: CastContext,
  status: string,
  lv: number,
  held: string,
  factor: (level: number) => number,
): void {
  const { target } = c;
  c.at(0.2, () => {
    if (!lives(target)) return;
    c.status(target, status, lv, 12);
    const entry = c.held(held).find(({ m }) => m === target);
    const left = entry ? entry.until - c.now() : 0;
    if (!entry || left <= 1) return;
    c.fxAt(status, c.center(target));
    c.effect(target, Math.ceil(0.25 * (0.5 * lv + 0.5) * factor(entry.lv) * left));
    c.undot(target, held);
  });
}

const venomShock: SkillFn = (c) => detonation(c, "venomShock", c.sLv, "poison", (level) => 10 * level - 1);
const rustyDecay: SkillFn = (c) => detonation(c, "rustyDecay", 2, "rust", (level) => 15 * level);

export const arrowSkills = {
  quickFire,
  needlePrison,
  massShot,
  poisonVolley,
  zeroShot,
  venomShock,
  rustyDecay,
};
