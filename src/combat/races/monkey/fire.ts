// The monkey's fire: balls that burn, flashes round him, an arrow made of his phoenix, and a fuse that blows set off.
import type { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { isMonster } from "../../bodies";
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { flyBolt } from "../bolts";
import { bonus, hitAt, hitFxAt, laterHere, lives, luckRoll, passiveTier, speedBlur, strike } from "../common";
import { fireRune, type IgnitionWatch, memoryOf } from "./memory";
import { passives } from "./passives";

/**
 * Only monsters get damage numbers here, 4 a level each second, so 12 at level 3. Other foes just
 * receive the status.
 */
function burnOn(c: CastContext, foe: Foe, lv: number, seconds: number): void {
  if (isMonster(foe)) c.dot(foe, "burn", lv, seconds, { dmg: 4 * lv, every: 1 });
  else c.status(foe, "burn", lv, seconds);
}

export function fireBolt(c: CastContext, from: Vector3, dir: Vector3, lv: number): void {
  // whiteFire sets burn level 5 whatever intenseFire gives. At 0 the ball does not burn.
  const burn = c.has(passives.whiteFire) ? 5 : passiveTier(c, passives.intenseFire);
  flyBolt(c, {
    race: "mnk",
    fx: `fireBall${clamp(lv, 1, 4)}`,
    hitFx: "fireBall",
    from,
    dir,
    speed: 30,
    life: 2 * c.rm,
    onFoe(foe, heading) {
      // Level 2 with fireKeep makes tal(80). The picture stops at level 4, while the damage goes
      // by the level as given.
      const dmg = c.tal(20 * (lv + 1 + bonus(c, passives.fireKeep)));
      // A blow without damage brings no burn, no rune and no sp.
      if (c.hit(foe, dmg, 1, 200 + lv, heading.multiplyScalar(0.3)) <= 0) return;
      if (burn > 0) burnOn(c, foe, burn, c.debuff(4, foe));
      fireRune(c);
      c.sp(1);
    },
  });
}

/**
 * The direction is asked for only at 0.4 s, from the point where the ball really starts, so it
 * meets a target that has moved since the cast began.
 */
function throwFire(c: CastContext, dirFrom: (from: Vector3) => Vector3): void {
  c.at(0.4, () => {
    const from = c.local(0, 1, 1).add(c.pos());
    fireBolt(c, from, dirFrom(from), c.sLv);
  });
  c.at(0.75, () => fireRune(c));
}

/** A second ball of the same level joins the one that he holds. */
function keepFire(c: CastContext): void {
  // Only a ball of the same level joins. Another level starts again with a value of 1, and the
  // value never goes above 2.
  const second = c.mine("fireKeep") === c.sLv;
  c.buffSelf({ status: "fireKeep", lv: c.sLv, time: c.cha(second ? 30 : 24), value: second ? 2 : 1 });
  c.endMove();
}

export const fireBall: SkillFn = (c) => {
  const { target } = c;
  const memory = memoryOf(c);
  // The flag picks between keeping and throwing and is cleared afterwards in both cases, so it
  // holds for a single cast.
  if (memory.fireKeep) keepFire(c);
  else throwFire(c, (from) => (lives(target) ? c.center(target).sub(from) : c.fwd()));
  memory.fireKeep = false;
};

export const keptFireBall: SkillFn = (c) => throwFire(c, (from) => c.aimAt(c.target).sub(from));

export const flashFire: SkillFn = (c) => {
  const { sLv, rm } = c;
  c.at(0.3, () => speedBlur(c, 8, 4, [0, 0.2 + 0.2 * sLv, 0.4 * sLv, 0.2]));
  // Two pulses a level: level 3 asks for six, from 0.6 s to 2.1 s. Each finds its foes anew round
  // him.
  for (let pulse = 0; pulse < 2 * sLv; pulse++)
    c.at(hitAt(c, pulse, 0.6 + 0.3 * pulse), () =>
      strike(c, c.area(5 * rm, 3 * rm), {
        dmg: () => c.tal(8 + 8 * sLv + 10 * bonus(c, passives.blazingFire)),
        code: 240 + sLv,
        sp: 1,
        landed: () => fireRune(c),
      }),
    );
};

/**
 * The loop and the test for the last strike both use it, so the phoenix still comes at the end if
 * it changes.
 */
const arrowStrikes = 12;

function phoenixRises(c: CastContext, spot: Vector3): void {
  // blazingArrow has dropped the old summon seconds before. If he has one again by now, no luck is
  // rolled.
  if (c.ownSummon() || !luckRoll(c, 24)) return;
  c.summon({
    name: "phoenix",
    at: c.ground(spot) ?? spot,
    model: "Phoenix4",
    owned: true,
    time: Number.POSITIVE_INFINITY,
    every: 1.5,
    range: 10,
    lv: 4,
    mind: true,
  });
}

export const blazingArrow: SkillFn = (c) => {
  c.dropSummon();
  c.at(1, () => c.blur(4, 2, 2, 0.5, 0.5, "zoomMask", [0, 0.3, 0.2, 1]));
  c.at(3, () => {
    // Start and direction are fixed here, so the strikes run along one line even if he moves or
    // turns.
    const start = c.pos().clone();
    const dir = c.fwd();
    const along = (metres: number): Vector3 => start.clone().addScaledVector(dir, metres);
    speedBlur(c, 8, 4, [0, 0.2, 0.3, 0.5]);
    for (let step = 0; step < arrowStrikes; step++)
      laterHere(c, 0.15 * (step + 1), () => {
        // The strikes go from 2 m after 0.15 s to 35 m after 1.8 s. Each reaches 3.5 m and they
        // lie 3 m apart, so they overlap and a foe can be struck more than once.
        strike(c, c.area(3.5, 3, along(3 * step + 2)), {
          dmg: () => c.tal(120),
          code: 234,
          sp: 1,
          landed(foe) {
            // A foe who already burns keeps his burn, so the overlapping strikes do not renew it.
            if (c.statusLv(foe, "burn") === 0) burnOn(c, foe, 4, c.debuff(8, foe));
            fireRune(c);
          },
        });
        // With the last strike a phoenix may rise, 2 m behind where the arrow started.
        if (step === arrowStrikes - 1) phoenixRises(c, along(-2));
      });
  });
};

// World ignition ------------------------------------------------------------------------------------------

const ignitionDamage = (lv: number): number => 400 * lv + 400;

export const worldIgnition: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target: monster, sLv: lv } = c;
    if (!isMonster(monster) || monster.dead) return;
    const time = c.debuff(60, monster);
    // The damage that must be dealt to set it off, and also what the explosion deals: 1200 at
    // level 2.
    const left = ignitionDamage(lv);
    // If the status does not take, nothing is marked or watched. The watch then starts from the
    // blows taken so far, so earlier ones do not count.
    if (!c.status(monster, "ignite", lv, time, left)) return;
    c.markFoes([monster], { ignite: lv, time });
    memoryOf(c).ignite.add({ monster, lv, left, took: monster.blowsTaken, until: c.now() + time });
  });

/**
 * Called by watchIgnitions after the watch has left the set, so one fuse goes off once.
 */
function explode(hero: HeroApi, { monster, lv }: IgnitionWatch): void {
  hero.dot(monster, "ignite", lv, 0.01);
  hero.markFoes([monster], { ignite: 0 });
  hitFxAt(hero, "worldIgnition", hero.center(monster));
  hero.later(0.3, () => {
    hero.say("World Ignition!");
    hero.shake(2);
  });
  // Half a second has passed, so the monster may have died or gone, and both are asked again.
  hero.later(0.5, () => !monster.dead && hero.there(monster) && hero.effect(monster, ignitionDamage(lv)));
}

/** Each frame. */
export function watchIgnitions(hero: HeroApi): void {
  const { ignite } = memoryOf(hero);
  if (ignite.size === 0) return;
  // A Set may lose entries during its own loop; the rest are still visited.
  for (const watch of ignite) {
    const { monster } = watch;
    const over = monster.dead || !hero.there(monster) || hero.now() >= watch.until;
    // Only what came since the last frame is taken off: with 800 left and blowsTaken up from 100
    // to 350, 550 remain.
    watch.left -= monster.blowsTaken - watch.took;
    watch.took = monster.blowsTaken;
    if (over || watch.left <= 0) ignite.delete(watch);
    // The end wins over the fuse: a monster that dies from the very blow that uses it up, or whose
    // time runs out in that frame, does not explode.
    if (!over && watch.left <= 0) explode(hero, watch);
  }
}
