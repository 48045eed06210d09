// What the cat throws and fires: a card, daggers, and the shells of his hired cannons.
import type { Vector3 } from "three";
import { isMonster } from "../../bodies";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { charmOf } from "../../hero-scaling";
import { charmScaledTime } from "../../rules/formulas";
import { bonus, hitFxAt, lives, luckRoll, randInt, strike, wholeDamage } from "../common";
import { sharedPassives } from "../passives";
import { wounding } from "./blades";
import { catHideWeapon, type ThrowSkill } from "./hidden-weapon";
import { passives } from "./passives";

/**
 * Throws a card or a dagger along a straight line, and fires shells from cannons set up behind the
 * cat. A throw fixes its line first and follows it 0.1 s later, so a target that moves in between
 * can be missed and another body hit instead. The first thing on the line ends the flight, and a
 * foe found there goes on to the strike, whose landed callback adds dooms, wounds and marks. The
 * cannons run on a tick of their own until he wants to move or his SP run low.
 */
interface ThrowLine {
  readonly origin: Vector3;
  readonly dir: Vector3;
}

const throwRange = 20;

function catThrowLine(c: CastContext, from: Readonly<Vector3>): ThrowLine {
  const origin = c.up(1.2).add(from);
  // Without a living target the line drops 1.2 m for each metre ahead, from a height of 1.2 m, and
  // so meets level ground one metre in front of him.
  const dir = lives(c.target) ? c.center(c.target).sub(origin) : c.fwd().setY(-1.2);
  return { origin, dir: dir.normalize() };
}

/** Shows where it ends, and gives the foe that it meets there, if any. */
function throwAlong(c: CastContext, fx: string, { origin, dir }: ThrowLine): Foe[] {
  // Ground or a wall also ends the throw: the effect is shown there and the list stays empty, as
  // it does when nothing is met within range.
  const met = c.ray(origin, dir, throwRange);
  if (met) hitFxAt(c, fx, met.point);
  return met?.foe ? [met.foe] : [];
}

function jokerCard(c: CastContext, foe: Foe): void {
  // Only monsters can be doomed, with a chance of 6, and a doom that is already running is left
  // alone.
  if (!isMonster(foe) || c.statusLv(foe, "doom") > 0 || !luckRoll(c, 6)) return;
  // A doom is the better the sooner it falls, so the two charms change places.
  c.afflict(foe, "doom", 1, charmScaledTime(30, charmOf(foe), c.s.cha), 0);
  c.say("Joker Card!");
}

const luckyCard: SkillFn = (c) => {
  const joker = c.has(passives.jokerCard);
  const damage = (foe: Foe): number => {
    const lead = c.s.lck - (c.statsOf(foe).lck ?? 0);
    // Level 3 with 100 attack and a lead of 30 in luck: 50, plus a draw of 0.5 from 60, makes 80,
    // and the joker adds half the lead for 95. A foe with more luck brings this draw down to 0,
    // not below.
    const drawn = Math.trunc(0.5 * c.s.atk + c.random() * Math.max((0.5 * c.sLv + 0.5) * lead, 0));
    return joker ? Math.trunc(drawn + 0.5 * lead) : drawn;
  };
  catHideWeapon(c, "luckyCard");
  c.at(0.4, () => {
    const line = catThrowLine(c, c.pos());
    c.at(0.1, () =>
      strike(c, throwAlong(c, "luckyCard", line), {
        dmg: damage,
        ko: 1,
        code: 200 + c.sLv,
        force: c.ahead(1),
        sp: 1,
        landed: (foe) => joker && jokerCard(c, foe),
      }),
    );
  });
};

/** A dagger is aimed from where he stood at the start, and arrives a moment later. */
function throwDagger(c: CastContext, skill: ThrowSkill, arrive: (line: ThrowLine) => void): void {
  // Tested before the weapon is hidden, so that a cast without a target leaves it in his hand.
  if (!c.target) return;
  const start = c.pos().clone();
  catHideWeapon(c, skill);
  c.at(0.5, () => {
    const line = catThrowLine(c, start);
    c.at(0.1, () => arrive(line));
  });
}

const flyingDagger: SkillFn = (c) =>
  throwDagger(c, "flyingDagger", ({ origin, dir }) => {
    const three = bonus(c, passives.threeDaggers);
    const fly = (from: Vector3, talent: number): number =>
      wounding(c, throwAlong(c, "flyingDagger", { origin: from, dir }), {
        dmg: wholeDamage(c, 0.5, talent),
        ko: 1,
        code: 300 + c.sLv,
        force: c.ahead(1),
        sp: 1,
      });
    fly(origin, 6 * c.sLv + 6 * three);
    // The side daggers fly parallel to the first, 0.6 m to either side and a little behind,
    // without its bonus. At level 2 the middle one does 86 and the others 74.
    if (three) for (const side of [-0.6, 0.6]) fly(c.local(side, 0, -0.3).add(origin), 6 * c.sLv);
  });

const catThrowStrike = (
  c: CastContext,
  skill: ThrowSkill,
  talent: number,
  landed: (foe: Foe) => void,
): void =>
  throwDagger(c, skill, (line) =>
    wounding(c, throwAlong(c, skill, line), {
      dmg: wholeDamage(c, 0.5, talent),
      ko: 1,
      code: 99,
      force: c.ahead(1),
      sp: 1,
      landed,
    }),
  );

/**
 * The three extra seconds are added before the scaling and grow with it: where debuff doubles, 6 s
 * become 18 and not 15.
 */
const woundTime = (c: CastContext, seconds: number, foe: Foe): number =>
  c.debuff(seconds + 3 * bonus(c, passives.openWound), foe);

const disarm: SkillFn = (c) =>
  catThrowStrike(c, "disarm", 10 * c.sLv, (foe) => {
    const [time, drain] = [woundTime(c, 6, foe), 10 * c.sLv];
    // The mark goes only to a foe on whom the status took hold.
    if (c.status(foe, "disarm", c.sLv, time, drain))
      c.markFoes([foe], { disarm: time, drainMp: drain, drainSp: drain, time });
  });

/** The tick makes it bite. */
const bleed: SkillFn = (c) =>
  catThrowStrike(c, "bleed", 10 * c.sLv + 5, (foe) =>
    c.status(foe, "bleed", c.sLv, woundTime(c, 12, foe), 0),
  );

// The cannons ---------------------------------------------------------------------------------------------

const shellSpeed = 30;

function fireCannon(c: CastContext, cannon: Readonly<Vector3>, yaw: number): void {
  const from = c.local(0, 1, 3, yaw).add(cannon);
  // Aims 24 to 47 m beyond the muzzle, in whole metres.
  const aim = c.local(0, 0, 24 + randInt(c, 24), yaw).add(from);
  c.fxAt("supportFire_smoke", from);
  c.shell({
    from,
    vel: c.throwDir(from, aim, shellSpeed).multiplyScalar(shellSpeed),
    life: 10,
    fx: "supportFire_fire",
    onBurst(point) {
      hitFxAt(c, "supportFire", point);
      // Foes are looked up where and when the shell bursts, not where it was aimed.
      strike(c, c.area(8, 3, point), { dmg: () => c.tal(50) + 200, ko: 3, code: 444 });
    },
  });
  c.shake(0.1);
}

const supportFire: SkillFn = (c) => {
  // The direction is kept from the start, so the shells do not follow him if he turns.
  const [began, yaw] = [c.now(), c.yaw()];
  // Each cannon stands where a ray down from 2 m above and behind him meets the ground. A place
  // without ground within 4 m gives an empty list, and flatMap leaves that cannon out.
  const cannons = [-7.5, -4.5, -1.5, 1.5, 4.5, 7.5].flatMap(
    (side) => c.ray(c.local(side, 2, -2).add(c.pos()), c.up(-1), 4, { bodies: false })?.point ?? [],
  );
  let due = 1.25;
  let shots = 0;
  c.hold();
  for (const cannon of cannons) c.fxTurned("supportFire_cannon", cannon);
  c.tick(() => {
    const time = c.now() - began;
    // Nothing can break the skill off in its first second. True keeps the tick going, false ends
    // it.
    if (time < 1) return true;
    if (c.wantsMove() || c.curSp() < 6) {
      c.endMove();
      c.perform("supportFire0", 1);
      return false;
    }
    if (time < due) return true;
    // The next shot follows 0.24 to 0.35 s after this one.
    due = time + 0.01 * (24 + randInt(c, 12));
    const cannon = cannons[randInt(c, cannons.length)];
    // With no cannon standing, the skill runs on without firing until he moves or his SP fail.
    if (!cannon) return true;
    fireCannon(c, cannon, yaw);
    // Paid after each sixth shot, not before the first. With 17 SP he fires six, drops to 5 and is
    // stopped by the test for 6 above.
    if (++shots % 6 === 0) c.sp(c.has(sharedPassives.lightBreath) ? -6 : -12);
    return true;
  });
};

export const throwSkills = { luckyCard, flyingDagger, disarm, bleed, supportFire };
