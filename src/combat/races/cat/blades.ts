// The cat's blades: the normal attack and the close skills. They cut deepest from behind, and open old wounds.
import { MathUtils, type Vector3 } from "three";
import { roundDown } from "../../../core/numbers";
import { turnBetween, yawOf } from "../../../world/space";
import type { CastContext, Foe, HeroApi, SkillFn } from "../../hero-api";
import { forward } from "../../space/directions";
import {
  type Blow,
  beats,
  bodyKinds,
  bonus,
  ghostBetween,
  hitAt,
  hitTimes,
  lives,
  passiveTier,
  speedBlur,
  standFirm,
  strike,
  wholeDamage,
} from "../common";
import { memoryOf } from "./memory";
import { passives } from "./passives";

/** It strikes a quarter less, and gives twice the SP. */
const catHeavyWeapon = "w_cat59";

function catOpenWound(hero: HeroApi, foe: Foe): void {
  // The blow that leads here may have killed the foe, hence the check for life.
  if (!hero.has(passives.openWound) || !lives(foe)) return;
  // The levels of the two statuses are added: disarm 2 and bleed 1 make 90. With neither there is
  // no wound to open.
  const amount = 30 * (hero.statusLv(foe, "disarm") + hero.statusLv(foe, "bleed"));
  if (amount <= 0) return;
  hero.effect(foe, amount);
  const memory = memoryOf(hero);
  // The damage above has already been dealt by now. This limits only the flash and the shout to
  // one in 0.1 seconds, so that a sweep through many foes does not repeat them for each.
  if (hero.now() <= memory.woundAt) return;
  memory.woundAt = hero.now() + 0.1;
  hero.ramp("redRamp", "burstMask", [0, 0.1, 0, 0.1]);
  hero.say("OpenWound!");
}

/** A strike that opens a wound wherever it lands. */
export const wounding = (c: CastContext, foes: Iterable<Foe>, blow: Blow): number =>
  strike(c, foes, {
    ...blow,
    // This replaces the landed that came with the blow, so that one must be called by hand or it
    // would be lost. The wound opens first, and so does not count a status that the blow itself is
    // about to add.
    landed(foe, dealt) {
      catOpenWound(c, foe);
      blow.landed?.(foe, dealt);
    },
  });

/** In degrees: 0 when the foe looks the same way as the hero, and so shows him its back. */
const facingGap = (hero: HeroApi, foe: Foe): number =>
  Math.abs(MathUtils.radToDeg(turnBetween(foe.yaw, hero.yaw())));

/** These summons are round all over. */
const backless = /^(Buiten[1-4]|ManaVortex)$/;

/**
 * Structures never have a back. The round summons are left out only when byName is set, which the
 * stabs do throughout and the normal attack does only in its first step.
 */
const hasBack = (hero: HeroApi, foe: Foe, byName: boolean): boolean =>
  hero.raceOf(foe) !== bodyKinds.structure && !(byName && backless.test(foe.name));

// The normal attack ---------------------------------------------------------------------------------------

interface BladeStrike {
  readonly at: number;
  /** The share of the attack, and the half-width. */
  readonly k: number;
  readonly w?: number;
  /**
   * Sent for an ordinary hit; hiddenCode takes its place when the blade finds the back.
   */
  readonly code: number;
  readonly hiddenCode: number;
  readonly up: number;
  /** Beside ordinary hits that land: hidden blades that land open a wound too, or every blow does. */
  readonly wound?: "blade" | "all";
  /**
   * Handed to hasBack as byName: when true, the round summons cannot be struck by a hidden blade.
   */
  readonly buiten?: boolean;
  readonly push: number;
}

/**
 * A result of 0 tells catBladeStrike that no hidden blade is possible, so a missing passive needs
 * no flag of its own.
 */
function hiddenBladeExtra(c: CastContext): number {
  const hiddenBladeTier = passiveTier(c, passives.hiddenBlade);
  return hiddenBladeTier > 0 ? c.tal(10 * hiddenBladeTier) : 0;
}

function catBladeStrike(c: CastContext, row: BladeStrike, extra: number): void {
  const { rm } = c;
  const { w = 1, up, wound, buiten = false } = row;
  const heavy = c.weapon === catHeavyWeapon;
  // The share is rounded before the heavy weapon takes its quarter off. With an attack of 203 and
  // k 0.5, 101 becomes 75; rounding once at the end would give 76.
  const plain = Math.floor((heavy ? 0.75 : 1) * roundDown(row.k * c.s.atk));
  const angle = c.has(passives.wideBlade) ? 75 : 45;
  const blow = { ko: 1, force: c.ahead(row.push) };
  for (const foe of c.rect(rm, w * rm, w * rm, 3 * rm, 2 * rm)) {
    // Decided per foe, so one sweep can deal hidden blades to some and ordinary hits to others. A
    // hidden blade adds the extra but forgoes the crit, the procs and the double SP of the heavy
    // weapon.
    const hidden = extra > 0 && hasBack(c, foe, buiten) && facingGap(c, foe) < angle;
    const dealt = hidden
      ? strike(c, [foe], {
          ...blow,
          dmg: plain + extra,
          code: row.hiddenCode,
          fx: ["hiddenBlade", up],
          sp: 1,
        })
      : strike(c, [foe], {
          ...blow,
          dmg: c.crit(plain),
          code: row.code,
          fx: ["nAttack", up],
          procs: true,
          sp: heavy ? 2 : 1,
        });
    if (hidden && dealt > 0) c.say("HiddenBlade!");
    // With "all" a wound opens even if the blow dealt nothing. Otherwise damage is needed, and a
    // hidden blade also needs "blade"; in nAttack2, which sets neither, only ordinary hits open
    // wounds.
    if (wound === "all" || (dealt > 0 && (!hidden || wound === "blade"))) catOpenWound(c, foe);
  }
}

/** All blows of a step share one roll for the hidden blade. */
const step =
  (...rows: BladeStrike[]): SkillFn =>
  (c) => {
    const extra = hiddenBladeExtra(c);
    for (const [index, row] of rows.entries())
      c.at(hitAt(c, index, row.at), () => catBladeStrike(c, row, extra));
  };

// biome-ignore format: one blow a line
export const catAttacks = {
  nAttack1: step({ at: 0.4,  k: 0.5,       code: 1, hiddenCode: 331, up: 1,   push: 0.5, wound: "blade", buiten: true }),
  nAttack2: step({ at: 0.42, k: 0.5,       code: 2, hiddenCode: 332, up: 1,   push: 0.5 }),
  nAttack3: step({ at: 0.32, k: 0.3,       code: 3, hiddenCode: 333, up: 1.2, push: 0.3, wound: "blade" },
                 { at: 0.52, k: 0.4,       code: 3, hiddenCode: 333, up: 0.8, push: 0.3, wound: "blade" }),
  nAttack4: step({ at: 0.32, k: 0.2, w: 2, code: 3, hiddenCode: 334, up: 1,   push: 0.3, wound: "all" },
                 { at: 0.52, k: 0.6, w: 2, code: 4, hiddenCode: 334, up: 1,   push: 0.3, wound: "all" }),
};

// Stabs ---------------------------------------------------------------------------------------------------

interface Stab extends Pick<Blow, "ko" | "code" | "force"> {
  /**
   * A function, called once for each foe struck, so that each gets its own figure before any
   * doubling.
   */
  readonly dmg: () => number;
  readonly fx: string;
  /** Whether it finds the back at that facing gap. */
  behind(gap: number): boolean;
}

function catBackstabHits(c: CastContext, foes: readonly Foe[], { dmg, fx, behind, ...blow }: Stab): void {
  for (const foe of foes) {
    // Three things must agree: the passive is learned, the angle suits the skill, and the foe has
    // a back. They are tested as the stab falls, so a foe that turns in time escapes the doubling,
    // which would make 80 into 160.
    const backstab = c.has(passives.backstab) && behind(facingGap(c, foe)) && hasBack(c, foe, true);
    const dealt = wounding(c, [foe], {
      ...blow,
      dmg: dmg() * (backstab ? 2 : 1),
      fx: [backstab ? "backStab" : fx, 1],
      sp: 1,
    });
    if (backstab && dealt > 0) c.say("BackStab!");
  }
}

const forwardLunge: SkillFn = (c) => {
  const { rm, sLv } = c;
  // Shared by the four quick stabs and the last one. He strikes forward, so he is at the foe's
  // back when both look nearly the same way.
  const stab = { fx: "forwardLunge", behind: (gap: number) => gap < 45 };
  for (const time of hitTimes(c, [0.3, 0.4, 0.5, 0.6]))
    c.at(time, () =>
      catBackstabHits(c, c.rect(0, rm, rm, 3 * rm, 2 * rm), {
        ...stab,
        dmg: wholeDamage(c, 0.3, 4 * sLv),
        ko: 1,
        code: 309 + 2 * sLv,
        force: c.ahead(0.5),
      }),
    );
  // Index 4 carries on from the four stabs above, which hold 0 to 3. Adding a stab there means
  // moving this index too.
  c.at(hitAt(c, 4, 0.7), () =>
    catBackstabHits(c, c.rect(0, rm, rm, 4 * rm, 2 * rm), {
      ...stab,
      dmg: wholeDamage(c, 0.5, 5 * sLv),
      ko: 3,
      code: 99,
      force: c.ahead(1),
    }),
  );
};

const reverseThrust: SkillFn = (c) => {
  const { rm, sLv, target } = c;
  // Turns his back on the target, because the strips below reach out behind him. Without a living
  // target he keeps his heading and still strikes.
  if (lives(target)) c.turnTo(yawOf(target.pos.x - c.pos().x, target.pos.z - c.pos().z) + Math.PI);
  for (const time of hitTimes(c, [0.3, 0.7]))
    c.at(time, () =>
      catBackstabHits(c, c.rect(0, rm, rm, 3 * rm, 2 * rm, { reverse: true }), {
        dmg: wholeDamage(c, 0.5, 10 * sLv),
        ko: 5 * sLv,
        code: 312 + sLv,
        fx: "reverseThrust",
        // The reverse of the lunge's test. Standing behind the foe with his own back to it, he
        // looks the opposite way, so the gap is near 180 and not near 0.
        behind: (gap) => gap > 135,
      }),
    );
};

// Leaps ---------------------------------------------------------------------------------------------------

const backflip: SkillFn = (c) => {
  c.turnTo(c.yaw() + Math.PI);
  c.unlock(2 * c.sLv + bonus(c, passives.freeFlip));
  ghostBetween(c, hitAt(c, 0, 0.4), 0.8);
};

function catWarpTo(c: CastContext, target: Foe): void {
  // No farther off than his blows reach, which knows nothing of the width of most bodies.
  c.warp(c.ahead(-Math.min(c.bodyRadius(target), 0.9 * c.rm)).add(target.pos));
  c.face(target);
}

/** He lands on the target, and stays on top of it until then. */
function pounce(c: CastContext, until: number): void {
  // The target is read at 0.4, not at the cast. If it is dead by then he does not leap, and the
  // blows that follow fall around where he stands.
  c.at(0.4, () => lives(c.target) && catWarpTo(c, c.target));
  ghostBetween(c, 0.4, until);
}

const heartRipper1: SkillFn = (c) => {
  const { rm, sLv } = c;
  pounce(c, 1.2);
  // The leap at 0.4 comes before the first listed time, so the area is centred on his new place.
  // The first blow is the heavier: at sLv 3 the flat parts are 70 and then 40.
  for (const [index, time] of hitTimes(c, [0.6, 1]).entries())
    c.at(time, () =>
      wounding(c, c.area(rm, 5), {
        dmg: wholeDamage(c, 0.5, (index === 0 ? 20 : 10) * sLv + 10),
        code: 322 + sLv,
        fx: ["nAttack", 1],
        sp: 1,
      }),
    );
};

const finishingBlow1: SkillFn = (c) => {
  pounce(c, 2);
  // The damage is fixed and ignores his attack: three blows of 799 and one of 199, or 2596 if all
  // land in full. Only the third, index 2, opens wounds.
  for (const [index, time] of hitTimes(c, [0.7, 1, 1.5, 1.8]).entries())
    c.at(time, () =>
      (index === 2 ? wounding : strike)(c, c.area(c.rm, 5), { dmg: index < 3 ? 799 : 199, code: 423 }),
    );
};

const swiftPace: SkillFn = (c) =>
  c.at(0.3, () => {
    const { target } = c;
    if (!lives(target)) return;
    // The spot lies behind the target by its own heading: the body radius plus 0.5, so 1 for a
    // radius of 0.5. Only his place changes here; he is not turned.
    c.warp(
      forward(target.yaw)
        .multiplyScalar(-c.bodyRadius(target) - 0.5)
        .add(target.pos),
    );
    c.fxAt("swiftPace_ring2", c.pos());
  });

const pillagePlunge: SkillFn = (c) => {
  ghostBetween(c, hitAt(c, 0, 0.7), 0.9);
  // Index 1 is the blow; index 0 marks the start of the ghost phase just before it.
  c.at(hitAt(c, 1, 0.8), () =>
    strike(c, c.rect(2, 2, 2, 4, 2), {
      dmg: wholeDamage(c, 1.5, 45),
      code: 434,
      force: c.up(0.5),
      fx: ["pillagePlunge", 1],
      landed(foe) {
        // Worked out once, so that the status and its mark last equally long. The mark is set only
        // if the status took hold.
        const time = c.debuff(30, foe);
        if (c.status(foe, "pillage", 5, time, 0)) c.markFoes([foe], { pillage: 5, time });
      },
    }),
  );
};

// Moons and the triangle ----------------------------------------------------------------------------------

function catMoonCut(c: CastContext, foes: readonly Foe[], talent: number): void {
  // Used for both the status and its mark, so the two agree: level 3 cuts at 6. The status lasts 1
  // second, and a later cut can set it again.
  const cut = 2 * c.sLv;
  wounding(c, foes, {
    dmg: wholeDamage(c, 0.5, talent),
    ko: 1,
    code: 350 + c.sLv,
    sp: 1,
    landed: (foe) => c.status(foe, "cut", cut, 1, 0) && c.markFoes([foe], { cut, time: 1 }),
  });
}

const moonBlade: SkillFn = (c) => {
  c.at(0.2, () => speedBlur(c, 4, 2, [0, 0.1, 0.3, 0.2]));
  // The second cut reaches one rm farther than the first, so a foe within 3 * rm can be struck by
  // both and one in the outer ring only by the second.
  for (const [index, time] of hitTimes(c, [0.3, 0.4]).entries())
    c.at(time, () => catMoonCut(c, c.area((3 + index) * c.rm, 3), 15 + 10 * c.sLv));
};

const moonStorm: SkillFn = (c) => {
  // A copy, so that the storm runs on from where he cast it even if he is moved. The heading is
  // still read at each cut.
  const start = c.pos().clone();
  c.blur(4, 0, 2, 0.5, 0.5, "none", [0.2, 0.2, 0.6, 0.2]);
  for (const [index, time] of hitTimes(c, beats(0.3, 0.1, 8)).entries()) {
    // Six cuts of radius 2 walk outward in steps of 1.5, from 0 to 7.5; the last two, of radius 3,
    // both fall at 12.
    const [radius, metres] = index < 6 ? [2, 1.5 * index] : [3, 12];
    c.at(time, () => catMoonCut(c, c.area(radius, 2, c.ahead(metres).add(start)), 10 * c.sLv + 5));
  }
};

/** His two doubles at the far corners of the triangle. */
function catDeltaMarks(c: CastContext, start: Readonly<Vector3>, yaw: number): void {
  const side = 1.5 * c.sLv + 1.5;
  // Start and yaw come from the cast, so the marks ignore any later turn. At sLv 3 the apex is 6
  // ahead and the corners are 10 ahead and 6 to either side.
  const apex = c.local(0, 0, side, yaw).add(start);
  for (const offset of [side, -side]) {
    const spot = c.local(offset, 0, 2 * c.sLv + 4, yaw).add(start);
    // Looks for the ground from 2 above the spot to 2 below it, past any bodies. Where the ray
    // meets nothing, the spot itself serves.
    const corner = c.ray(c.up(2).add(spot), c.up(-1), 4, { bodies: false })?.point ?? spot;
    // Must be a unit vector: asin below takes y as a sine, and a longer vector could give NaN.
    const { x, y, z } = corner.clone().sub(apex).normalize();
    c.fxAt("deltaStrike_cat", corner, [
      MathUtils.radToDeg(-Math.asin(y)),
      MathUtils.radToDeg(Math.atan2(x, -z)),
      0,
    ]);
  }
}

const deltaStrike: SkillFn = (c) => {
  const { sLv } = c;
  const [start, yaw] = [c.pos().clone(), c.yaw()];
  // A function, so that each phase finds whoever is in the field at that moment. Its 2 * sLv + 4
  // is also the distance of the far corners in catDeltaMarks, and the two should change together.
  const caught = (): Foe[] => c.rect(0, 1, 3 * sLv + 3, 2 * sLv + 4, 6);
  const blow = { ko: 1, force: c.up(1) };
  standFirm(c, 3);
  // The place in this list decides the role: 0 to 2 lock, 3 to 8 are the six quick cuts, and 9 is
  // the final blow. Adding or removing a time shifts the tests below. By the listed times, the
  // lock of 3 seconds set at 1.3 outlasts the final blow at 2.9.
  for (const [index, time] of hitTimes(c, [0.3, 0.8, 1.3, ...beats(2.1, 0.1, 6), 2.9]).entries())
    c.at(time, () => {
      if (index < 3) for (const foe of caught()) c.status(foe, "lock", 1, 3, 0);
      else if (index < 9) wounding(c, caught(), { ...blow, dmg: Math.trunc(0.5 * c.s.atk), code: 370 + sLv });
      else wounding(c, caught(), { ...blow, dmg: wholeDamage(c, 0.5, 90 * sLv + 90), code: 372 + sLv });
      // The doubles appear with the last lock, before the cuts begin, and use the start and yaw
      // kept from the cast.
      if (index === 2) catDeltaMarks(c, start, yaw);
      if (index === 9) speedBlur(c, 4, 4, [0, 0.2, 0.2, 0.2]);
    });
};

export const bladeSkills = {
  forwardLunge,
  reverseThrust,
  backflip,
  heartRipper1,
  finishingBlow1,
  swiftPace,
  pillagePlunge,
  moonBlade,
  moonStorm,
  deltaStrike,
};
