// The rabbit: a gunner who fights from afar and with his purse. Here are his volleys and his leap.
import { MathUtils, type Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, RaceSet, SkillFn } from "../../hero-api";
import { type Blow, bonus, speedBlur, strike, zoomBackAfter } from "../common";
import type { SkillKey } from "../skill-keys";
import { bounceShot, memoryOf, rabbitAttack, rabbitReach } from "./gun";
import { passives } from "./passives";
import { diamondShot, gilShot, gorgonShot, maimShot, medicalShot, medicalShotRapid } from "./shots";
import { contract, extravagance, miracleBlend, statScan, truceTrading } from "./trades";
import { drawSecondGun, putGunAway, rabbitRemoteVisuals, weaponChangesAt } from "./weapon-looks";

const bulletDamage = (c: CastContext, talent: number): number => Math.floor(0.5 * c.s.atk + c.tal(talent));
const danceDamage = (c: CastContext): number =>
  bulletDamage(c, 15 * c.sLv + 10 * bonus(c, passives.gunDance));

function spray(c: CastContext, foes: Foe[], blow: Pick<Blow, "dmg" | "code" | "force">): void {
  strike(c, foes, { ...blow, ko: 1, fx: ["nAttack", 1] });
}

function fan(
  c: CastContext,
  dir: Vector3,
  range: number,
  height: number,
  blow: Pick<Blow, "dmg" | "code">,
): void {
  spray(c, c.wedge(c.pos(), dir, range, 70, height), { ...blow, force: (foe) => c.away3(foe, 0.5) });
}

/** He swings his bag, and it strikes by its weight. */
const backpack: SkillFn = (c) => {
  const full = bonus(c, passives.collector);
  c.at(weaponChangesAt, () => {
    const bringBack = putGunAway(c.myAvatar());
    const shown = (): boolean => {
      if (c.mine("invisible") > 0) return false;
      bringBack();
      return true;
    };
    c.onEnd(() => shown() || c.every(() => !shown()));
  });
  let dmg = 0;
  c.at(0.3, () => {
    const load = c.bag().map(({ weight, num }) => 0.5 * c.sLv * Math.max(0, weight) + 0.25 * full * num);
    dmg = Math.floor(load.reduce((sum, part) => sum + part, 0));
  });
  for (const time of [0.3, 0.5, 0.7])
    c.at(time, () =>
      strike(c, c.area((2 + full) * c.rm, 3), {
        dmg,
        ko: 10 * c.sLv,
        code: 320 + 2 * c.sLv,
        force: (foe) => c.away(foe, 0.3),
        fx: ["backpack", 1],
      }),
    );
};

/** The time of each shot, and its direction: to the right and ahead. */
// biome-ignore format: one row
const fourShots = [[0.4, 0, 1], [0.7, 0, -1], [1, -1, 0], [1.3, 1, 0]] as const;

const fourShot: SkillFn = (c) => {
  const blow = { dmg: () => danceDamage(c), code: 320 + c.sLv };
  for (const [time, right, ahead] of fourShots)
    c.at(time, () => fan(c, c.local(right, 0, ahead), 24 * c.rm, 2 * c.rm, blow));
};

const circleShot: SkillFn = (c) => {
  const distance = c.camDist();
  if (distance !== null && distance < 8) {
    c.autoZoom(8, 0.4);
    zoomBackAfter(c, 0.999, Math.ceil(distance));
  }
  c.at(0.4, () => speedBlur(c, 2, 1, [0, 0.2, 0.4, 0.2]));
  for (const time of [0.733, 0.866, 0.999])
    c.at(time, () =>
      spray(c, c.area(8 * c.rm, 3), {
        dmg: danceDamage(c),
        code: 332 + c.sLv,
        force: (foe) => c.away(foe, 0.3),
      }),
    );
};

const shootingArray: SkillFn = (c) => {
  if (!c.target) return;
  const { sLv } = c;
  const spot = c.target.pos.clone();
  const rain = (dmg: number): Foe[] => {
    const foes = c.area(6 * c.rm, 3, spot);
    strike(c, foes, { dmg, ko: 1, code: 350 + sLv });
    return foes;
  };
  for (const time of [0.5, 0.6, 0.7]) c.at(time, () => void c.fxAt("shootingArray", spot));
  for (const time of [0.6, 0.8, 1]) c.at(time, () => rain(bulletDamage(c, 15 * sLv)));
  c.at(1.3, () => {
    for (const foe of rain(c.s.atk + c.tal(30 * sLv))) void c.fxAt("shootingArray_finalhit", c.center(foe));
  });
};

const millionaire: SkillFn = (c) => {
  c.at(0.5, () => speedBlur(c, 2, 1, [0, 0.3, 3, 0.2]));
  for (const time of [1, 1.7, 2.2, 2.9, 3.4, 4])
    c.at(time, () => {
      const dmg = Math.ceil((c.sLv * clamp(c.gil + c.jil, 0, 99999)) / 200);
      spray(c, c.area(8 * c.rm, 3), { dmg, code: 370 + c.sLv });
    });
};

/** The time, the degrees to his left, and the muzzle: to the right, up and ahead. */
// biome-ignore format: a volley a line
const tenShots = [
  [0.8, 45,   -0.6, 0.5,  0.75], [0.8, -45, 0.6, 0.5,  0.75],
  [1.3, -135, -0.4, 0.6,  -0.5], [1.3, 135, 0.5, 0.6,  -0.5],
  [1.7, 90,   -1.2, 0.75, 0.1],  [1.7, -90, 1,   0.75, 0.1],
  [2.1, -180, -0.3, 0.9,  -0.7], [2.1, 180, 0.2, 0.8,  -0.7],
  [2.5, 0,    -0.3, 0.9,  1],    [2.5, 0,   0.1, 0.85, 1],
] as const;

const tenShot: SkillFn = (c) => {
  c.at(weaponChangesAt, () => c.onEnd(drawSecondGun(c.myAvatar())));
  for (const [time, degrees, right, up, ahead] of tenShots)
    c.at(time, () => {
      const angle = MathUtils.degToRad(degrees);
      const dir = c.local(-Math.sin(angle), 0, Math.cos(angle));
      c.shotFx("tenShot_fire", c.local(right, up, ahead).add(c.pos()), dir);
      fan(c, dir, 24, 3, { dmg: bulletDamage(c, 60), code: 433 });
    });
};

/** He leaps out of sight, and steers to where he will come down. */
const bounce: SkillFn = (c) => {
  const memory = memoryOf(c);
  const landing = 0.92 + 4 * c.sLv;
  const time = 4 * c.sLv + 1;
  let gone = false;
  const reappear = (): void => {
    if (!gone) return;
    gone = false;
    c.unbuff("hide");
    c.vanish(false);
    c.announce({ shown: true });
  };
  memory.bounce = { t0: c.now(), land: c.now() + landing };
  c.at(0.9, () => {
    gone = true;
    c.buffSelf({ status: "hide", lv: 1, time });
    c.announce({ buff: { name: "hide", lv: 1, time, hide: true, evade: true } });
    c.vanish(true);
    c.steer({ max: 3 });
  });
  c.at(landing, () => c.steer(null));
  c.at(landing + 0.6, reappear);
  if (c.has(passives.skyShot))
    c.at(landing + 1, () =>
      strike(c, c.area(3 * c.rm, 3), { dmg: c.s.atk, ko: 20, code: 421, force: (foe) => c.away(foe, 1) }),
    );
  c.onEnd(() => {
    reappear();
    memory.bounce = null;
  });
};

export const RabbitSkillSet: RaceSet<SkillKey<"rab">> = {
  skills: {
    maimShot,
    gilShot,
    diamondShot,
    gorgonShot,
    backpack,
    fourShot,
    circleShot,
    shootingArray,
    millionaire,
    tenShot,
    statScan,
    truceTrading1: truceTrading,
    extravagance,
    bounce,
    contract,
    miracleBlend_cast: miracleBlend,
    miracleBlend,
    medicalShot,
    medicalShotRapid,
    immuneShot: medicalShot,
    boostShot: medicalShot,
    heatShot: medicalShot,
    lifeShot: medicalShot,
  },
  attacks: { nAttack: rabbitAttack },
  hooks: { reach: rabbitReach, busyPress: bounceShot },
  remoteVisuals: rabbitRemoteVisuals,
};
