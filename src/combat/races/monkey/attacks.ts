// The monkey's normal attacks: with his weapon, with it blinked to a far foe, and in his two armours.
import { MathUtils } from "three";
import type { CastContext, Foe, Force, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import { bonus, hitAt, lives, pointAhead, strike } from "../common";
import { fireBolt } from "./fire";
import { fireRune, memoryOf } from "./memory";
import { passives } from "./passives";

/** It knocks harder, and strikes a quarter less. */
const heavyWeapon = "w_mnk59";

/**
 * Strikes for tenths of the attack, rounded down at each step: 5 tenths of 105 are 52, and 39 with
 * the heavy weapon, which adds 2 to the knock.
 */
function swing(c: CastContext, foes: Foe[], tenths: number, ko: number, code: number): void {
  const heavy = c.weapon === heavyWeapon;
  const whole = Math.floor((tenths * c.s.atk) / 10);
  strike(c, foes, {
    dmg: () => c.crit(heavy ? Math.floor(0.75 * whole) : whole),
    ko: heavy ? ko + 2 : ko,
    code,
    force: c.ahead(0.5),
    fx: ["nAttack", 0.9],
    procs: true,
    sp: 1,
    landed: () => fireRune(c),
  });
}

const plainSwing = (c: CastContext, foes: Foe[], code: number): void =>
  swing(c, foes, 5 + bonus(c, passives.mikeBlink), 1 + bonus(c, passives.heavyMike), code);

// The blink outlasts its first motion, so it goes by the command and not by the cast.
const mikeBlink1: SkillFn = (c) => {
  // The point is kept in memory because mikeBlink2 strikes at the same place.
  const memory = memoryOf(c);
  const point = lives(c.target) ? c.target.pos.clone() : pointAhead(c, 10);
  const way = point.clone().sub(c.pos());
  const distance = flatDist(c.pos(), point);
  // True while he stands and still has a command. Both the blink and its blow ask again at their
  // own time.
  const goesOn = (): boolean => c.standing && c.command() !== "none";
  const strikeAt = hitAt(c, 0, 0.5);
  memory.mike = point;
  // A weapon still out from an earlier blink is called back before a new one is sent.
  memory.mikeOut?.back();
  c.later(0.3, () => {
    const yaw = MathUtils.radToDeg(Math.atan2(way.x, -way.z));
    if (goesOn()) memory.mikeOut = c.weaponTo("mikeBlink", point, [270, yaw + 90, 0]);
  });
  c.later(strikeAt, () =>
    goesOn() ? swing(c, c.rect(3 - distance, 1, 1, 4, 2), 6, 1, 401) : memory.mikeOut?.back(),
  );
  // When the second blink has been ordered the weapon stays out, and mikeBlink2 calls it back
  // after its own blow. Otherwise it returns now.
  c.later(strikeAt + 0.2, () => c.command() === "mikeBlink2" || memory.mikeOut?.back());
};

const mikeBlink2: SkillFn = (c) => {
  const memory = memoryOf(c);
  const strikeAt = hitAt(c, 0, 0.3);
  // Without a stored point there is no blow.
  c.at(strikeAt, () => memory.mike && swing(c, c.area(1, 3, memory.mike), 6, 1, 2));
  c.later(strikeAt + 0.2, () => memory.mikeOut?.back());
};

/** The longer he has rested, the larger the ball. */
const phoenixShot: SkillFn = (c) => {
  // The limits are strict: after 7 s the level is 3, after exactly 6 s still 2. It cannot pass 4.
  const idle = c.now() - memoryOf(c).actAt;
  const level = 1 + [3, 6, 9].filter((seconds) => idle > seconds).length;
  const aim = c.aimAt(c.target);
  c.at(hitAt(c, 0, 0.4), () => {
    // An offset from his position, not a world point. That is why it is added for the start and
    // taken off the way for the direction.
    const beak = c.local(0.2, 1.5, 1.5);
    const way = aim.sub(c.pos());
    // The beak is 1.5 m ahead of him, so a target nearer than that would send the ball backwards.
    // The way is therefore flattened, stretched to 3 m and lifted by 1 m.
    if (way.length() < 3) way.setY(0).setLength(3).setY(1);
    fireBolt(c, c.pos().clone().add(beak), way.sub(beak), level);
  });
  c.at(0.75, () => fireRune(c));
};

/**
 * Unlike swing it takes the damage as given, without crit or procs. Foes are pushed away from him
 * unless a force is named.
 */
function stoneFist(c: CastContext, foes: Foe[], dmg: number, ko: number, code: number, force?: Force): void {
  strike(c, foes, {
    dmg,
    ko,
    code,
    force: force ?? ((foe) => c.away3(foe, 0.5)),
    fx: ["gadinaArmor", 1],
    // The hate grows by the damage asked for, not by what the foe lost.
    landed: (foe) => c.addHate(foe, dmg),
  });
}

export const monkeyAttacks: Readonly<Record<string, SkillFn>> = {
  nAttack1: (c) => c.at(hitAt(c, 0, 0.4), () => plainSwing(c, c.rect(0, 1, 1, 7, 2), 99)),
  nAttack2: (c) =>
    c.at(hitAt(c, 0, 0.3), () => plainSwing(c, c.rect(-3.5, 1.5 * c.rm, 1.5 * c.rm, 4 * c.rm, 2 * c.rm), 2)),
  mikeBlink1,
  mikeBlink2,
  phoenixArmor_nAttack: phoenixShot,
  gadinaArmor_nAttack1(c) {
    // Strikes a circle 1.5 m ahead, half a metre to one side. The two punches take opposite sides.
    const punch = (side: number, code: number): void =>
      stoneFist(c, c.area(2, 3, c.local(side, 0, 1.5).add(c.pos())), c.s.atk, 5, code, c.ahead(0.5));
    c.at(hitAt(c, 0, 0.3), () => punch(0.5, 1));
    c.at(hitAt(c, 1, 0.6), () => punch(-0.5, 4331));
    c.at(0.95, () => fireRune(c));
  },
  gadinaArmor_nAttack2(c) {
    // Both blows go all round him, and the foes are looked up again for the second.
    for (const time of [hitAt(c, 0, 0.42), hitAt(c, 1, 0.62)])
      c.at(time, () => stoneFist(c, c.area(4, 3), c.s.atk, 3, 4332));
    c.at(0.77, () => fireRune(c));
  },
  gadinaArmor_nAttack3(c) {
    c.at(hitAt(c, 0, 0.42), () => {
      // The slowest of the three moves has one blow at twice the attack, centred 3 m ahead.
      c.shake(0.5);
      stoneFist(c, c.area(3, 3, pointAhead(c, 3)), 2 * c.s.atk, 20, 4333);
    });
    c.at(0.77, () => fireRune(c));
  },
};
