// The bison's normal attack: five wide swings that grow with his passives, stun now and then, and splash.
import { percentOf, roundDown } from "../../../core/numbers";
import type { CastContext, Foe, Force, SkillFn } from "../../hero-api";
import { hasLifeLeft, hitAt, luckRoll, passiveRunLength, pointAhead, randInt, strike } from "../common";
import { passives } from "./passives";

/** It pulls foes in before each swing, and strikes a quarter less. */
const pullingHammer = "w_bsn59";

/** What is drawn once for a step. */
interface Draw {
  readonly stacks: number;
  readonly stun: number;
}

function bisonPowerStacks(c: CastContext): number {
  const stacks = passiveRunLength(c, passives.power);
  if (!c.has(passives.rawStrength) || !luckRoll(c, 12)) return stacks;
  c.say("Raw Strength!");
  return 5 * stacks;
}

/** Unlike other rolls, this one succeeds on the chance itself too. */
function bisonStunBonus(c: CastContext): number {
  const stun = passiveRunLength(c, passives.stun);
  return stun > 0 && randInt(c, 100) <= c.lck(20) ? stun : 0;
}

const draw = (c: CastContext): Draw => ({ stacks: bisonPowerStacks(c), stun: bisonStunBonus(c) });

/** The share of the attack, and what each power stack adds to it. */
type Share = readonly [base: number, perStack: number];

interface Swing {
  readonly share: Share;
  /** A critical roll for each victim instead of one for all. */
  readonly each?: boolean;
  readonly ko: number;
  readonly code: number;
  readonly height: number;
  readonly sp?: number;
  force(foe: Foe): Force;
}

/** Gives the largest damage dealt. */
function bisonHitAll(c: CastContext, foes: readonly Foe[], stacks: number, swing: Swing): number {
  const { share, each, height, ...blow } = swing;
  const plain = roundDown((share[0] + share[1] * stacks) * c.s.atk);
  const rolled = each ? plain : c.crit(plain);
  const dmg = c.weapon === pullingHammer ? Math.floor(0.75 * rolled) : rolled;
  return strike(c, foes, {
    ...blow,
    dmg: each ? () => c.crit(dmg) : dmg,
    fx: ["nAttack", height],
    procs: true,
  });
}

function bisonHitFollowUp(
  c: CastContext,
  dealt: number,
  stun: number,
  foes: readonly Foe[],
  { sp = true, h = 4 } = {},
): void {
  if (dealt <= 0) return;
  if (sp) c.sp(1);
  if (stun !== 0) c.say("OverPride");
  const rush = c.mine("berserkerRush");
  if (rush > 0) c.heal(Math.ceil(Math.min(percentOf(dealt, 4 * rush + 4), 8 * rush)));
  const splash = passiveRunLength(c, passives.splash);
  if (splash === 0) return;
  for (const foe of c.area(8, h, pointAhead(c, 1)))
    if (!foes.includes(foe) && hasLifeLeft(foe)) c.effect(foe, Math.ceil(percentOf(dealt, 20 * splash)));
}

function bisonHammerPull(c: CastContext): void {
  if (c.weapon !== pullingHammer) return;
  c.at(hitAt(c, 0, 0.3), () => {
    for (const foe of c.area(6, 3)) c.push(foe, c.away(foe, -5));
  });
}

function swingOnce(c: CastContext, time: number, shape: () => Foe[], swing: Omit<Swing, "ko">): void {
  bisonHammerPull(c);
  c.at(hitAt(c, 1, time), () => {
    const { stacks, stun } = draw(c);
    const foes = shape();
    bisonHitFollowUp(c, bisonHitAll(c, foes, stacks, { ...swing, ko: 1 + stun }), stun, foes);
  });
}

/** Two turns all round. The second keeps the first one's draw and its best damage. */
function bisonSlam(c: CastContext, first: number, second: number, each: boolean): void {
  const { rm } = c;
  const force = (foe: Foe): Force => c.away(foe, 0.5);
  let drawn: Draw = { stacks: 0, stun: 0 };
  let best = 0;
  bisonHammerPull(c);
  c.at(hitAt(c, 1, first), () => {
    drawn = draw(c);
    const { stacks, stun } = drawn;
    const foes = c.area(5 * rm, 3 * rm);
    best = bisonHitAll(c, foes, stacks, { share: [0.4, 0.02], each, ko: stun, code: 4, height: 1.5, force });
    bisonHitFollowUp(c, best, stun, foes, { h: 6 });
  });
  c.at(hitAt(c, 2, second), () => {
    const { stacks, stun } = drawn;
    const foes = c.area(6 * rm, 3 * rm);
    const swing: Swing = {
      share: [0.5, 0.025],
      each: true,
      ko: 1 + stun,
      code: 99,
      height: 1.5,
      sp: 1,
      force,
    };
    best = Math.max(best, bisonHitAll(c, foes, stacks, swing));
    bisonHitFollowUp(c, best, stun, foes, { sp: false, h: 6 });
  });
}

export const bisonAttacks: Readonly<Record<string, SkillFn>> = {
  nAttack1: (c) =>
    swingOnce(c, 0.5, () => c.wedge(pointAhead(c, -0.5), c.fwd(), 5 * c.rm, 35, 2 * c.rm), {
      share: [0.5, 0.025],
      code: 1,
      height: 1.2,
      force: (foe) => c.away(foe, 0.5),
    }),
  nAttack2: (c) =>
    swingOnce(c, 0.52, () => c.rect(0.5 * c.rm, c.rm, 2 * c.rm, 5 * c.rm, 2 * c.rm), {
      share: [0.5, 0.025],
      code: 2,
      height: 1.2,
      force: () => c.ahead(0.5),
    }),
  nAttack3: (c) =>
    swingOnce(c, 0.62, () => c.rect(0.5 * c.rm, c.rm, 1.5 * c.rm, 4 * c.rm, 3 * c.rm), {
      share: [0.6, 0.03],
      code: 3,
      height: 1.5,
      force: () => c.ahead(0.5),
    }),
  nAttack4: (c) => bisonSlam(c, 0.72, 1.02, false),
  nAttack5: (c) => bisonSlam(c, 0.52, 0.82, true),
};
