// The rabbit's aimed shots: those that lame, pay and petrify a foe, and those that do a friend good.
import type { Vector3 } from "three";
import { isMonster } from "../../bodies";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { bonus, hitFxAt, isStanding, luckRoll, passiveTier, speedBlur } from "../common";
import { aimOf, fireShot, flatPush, muzzleOf, rabbitShotRange, showShot } from "./gun";
import { passives } from "./passives";

const usualRunSpeed = 5;

function maim(c: CastContext, foe: Foe): void {
  const time = c.debuff(3, foe);
  const speed = Math.max(0.5, 4 - 0.5 * c.sLv);
  const run = c.statsOf(foe).runSpeed ?? usualRunSpeed;
  c.status(foe, "maim", c.sLv, time, 0);
  if (isMonster(foe) && speed < run) c.markFoes([foe], { slow: Math.max(0.1, speed / run), time });
}

export const maimShot: SkillFn = (c) =>
  c.at(0.5, () => {
    const from = muzzleOf(c);
    const dir = aimOf(c, c.target);
    showShot(c, "maimShot_fire", from, dir);
    c.at(0.1, () => {
      const met = c.bodyRay(from, dir, rabbitShotRange(c));
      if (met) hitFxAt(c, "nAttack", met.point);
      if (!met?.t) return;
      const trained = bonus(c, passives.kneeShot);
      const knee = trained > 0 && luckRoll(c, 20);
      const dmg = Math.floor(0.5 * c.s.atk + c.tal(5 * c.sLv + 20 * trained));
      if (c.hit(met.t, dmg, knee ? 40 : 1, 99, flatPush(dir)) <= 0) return;
      hitFxAt(c, knee ? "kneeShot" : "maimShot", met.point);
      maim(c, met.t);
      c.sp(1);
    });
  });

/** He shoots his own money. */
const paidShot = (c: CastContext, name: string, onFoe: (foe: Foe, dir: Vector3) => void): void =>
  c.at(1, () => {
    const dir = aimOf(c, c.target);
    const met = fireShot(c, `${name}_fire`, muzzleOf(c), dir);
    if (met) hitFxAt(c, name, met.point);
    if (met?.t) onFoe(met.t, dir);
  });

export const gilShot: SkillFn = (c) =>
  paidShot(c, "gilShot", (foe, dir) => {
    const { sLv } = c;
    const dmg = Math.floor(((6 + sLv) * c.s.atk) / 10 + c.tal(10 * sLv + 20 * bonus(c, passives.heavyCoin)));
    if (c.hit(foe, dmg, sLv + 1, 300 + sLv, flatPush(dir)) > 0) c.sp(1);
  });

export const diamondShot: SkillFn = (c) =>
  paidShot(c, "diamondShot", (foe, dir) => {
    if (isMonster(foe)) c.effect(foe, 1000, 0, dir.multiplyScalar(2));
  });

export const gorgonShot: SkillFn = (c) => {
  const { sLv } = c;
  c.blur(1, 1, 1, 0.5, 0.5, "none", [0.2, 0.4, 0.4, 0.2]);
  c.at(1.3, () => {
    const from = muzzleOf(c, 1);
    const dir = aimOf(c, c.target);
    c.at(0.1, () => {
      c.shotFx("gorgonShot_fire", from, dir);
      for (const { t: foe, point } of c.bodyRay(from, dir, 36, { r: 1 })) {
        if (c.hit(foe, c.tal(50 * sLv), 0, 270 + sLv, flatPush(dir)) <= 0) continue;
        const time = c.debuff(3 * sLv + 3, foe);
        hitFxAt(c, "gorgonShot", point);
        if (c.status(foe, "petrify", sLv, time, 0) && isMonster(foe))
          c.markFoes([foe], { defDown: 20 * sLv + 20, time });
        c.sp(1);
      }
    });
  });
};

/** By the level of the cast. */
// biome-ignore format: one kind a line
const medicalKinds = [
  { status: "immunity", fx: "immuneShot", time: 15 },
  { status: "boost",    fx: "boostShot",  time: 30 },
  { status: "heat",     fx: "heatShot",   time: 30 },
  { status: "autoLife", fx: "lifeShot",   time: 60 },
] as const;

function releaseMedicine(c: CastContext): void {
  const from = muzzleOf(c);
  const dir = aimOf(c, c.target);
  const other = fireShot(c, "medicalShot_fire", from, dir);
  const patient = c.friendRay(from, dir, rabbitShotRange(c));
  if (!patient || (other && other.d < patient.d)) {
    if (other) hitFxAt(c, "nAttack", other.point);
    return;
  }
  const { status, fx, time } = medicalKinds[c.sLv - 1] ?? medicalKinds[0];
  const upTo = 1 + passiveTier(c, passives.medical);
  hitFxAt(c, fx, patient.point);
  c.giveAlly(patient.friend, { shot: { status, upTo, time: c.cha(time + 5 * upTo) } });
  speedBlur(c, 4, 3, [0, 0.2, 0, 0.3]);
  c.sp(1);
}

export const medicalShot: SkillFn = (c) => {
  const { target } = c;
  const aimedUntil = c.now() + 1.38;
  c.at(0.3, () =>
    c.tick(() => {
      if (c.now() > aimedUntil) return false;
      if (isStanding(target)) c.face(target);
      return true;
    }),
  );
  c.at(1.4, () => releaseMedicine(c));
};

export const medicalShotRapid: SkillFn = (c) => c.at(1, () => releaseMedicine(c));
