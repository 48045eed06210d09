// What all of the panda's blows share: the combo that they feed, the shadow that follows them, and his normal attack.
import type { CastContext, Foe, Force, HeroApi, SkillFn } from "../../hero-api";
import { type Blow, bonus, hasLifeLeft, hitAt, passivesLearned, passiveTier, strike } from "../common";
import { passives } from "./passives";

/** It strikes all round, and a quarter less. */
const pandaHeavyWeapon = "w_pnd59";

const pandaAttackSp = (c: HeroApi): number => 0.3 * c.curSp() * passiveTier(c, passives.attackSp);
const pandaSkillSp = (c: HeroApi): number => 0.5 * c.curSp() * passiveTier(c, passives.skillSp);

/** A share of the attack, which the SP that he holds raise, and a part that talent raises. */
export const qiDamage = (c: HeroApi, share: number, talent = 0): number =>
  share * (c.s.atk + pandaSkillSp(c)) + (talent && c.tal(talent));

export function pandaComboPlus(c: HeroApi): void {
  if (!c.has(passives.comboPlus)) return;
  const lv = 1 + passivesLearned(c, passives.comboLevels);
  const running = c.mineBuff("comboPlus");
  const value = running && (running.lv ?? 1) === lv ? Math.min((running.value ?? 0) + lv, 10 * lv) : 0;
  c.buffSelf({ status: "comboPlus", lv, time: c.cha(6), value });
}

export function pandaShadowStrike(c: HeroApi, foe: Foe): void {
  const pandaShadowTier = passiveTier(c, passives.shadow);
  if (pandaShadowTier === 0) return;
  const amount = 3 * pandaShadowTier + bonus(c, passives.wideShadow) * Math.floor(0.16 * c.level);
  c.later(0.2, () => hasLifeLeft(foe) && c.there(foe) && c.effect(foe, amount));
}

interface SkillBlow extends Omit<Blow, "dmg" | "sp" | "procs"> {
  /** A shadow follows it, and it feeds no combo. */
  readonly shadow?: boolean;
}

/** One blow of a skill. Gives whether anybody stood in it: that feeds the combo, even if nothing lands. */
export function pandaHitAll(
  c: CastContext,
  foes: readonly Foe[],
  dmg: number,
  { shadow, landed, ...blow }: SkillBlow,
): boolean {
  strike(c, foes, {
    ko: 1,
    ...blow,
    dmg: Math.floor(dmg),
    sp: 1,
    landed(foe, dealt) {
      if (shadow) pandaShadowStrike(c, foe);
      landed?.(foe, dealt);
    },
  });
  if (!shadow && foes.length > 0) pandaComboPlus(c);
  return foes.length > 0;
}

// The normal attack ---------------------------------------------------------------------------------------

function pandaComboHits(
  c: CastContext,
  foes: readonly Foe[],
  blow: Pick<Blow, "dmg" | "code" | "fx" | "force">,
): void {
  strike(c, foes, {
    ...blow,
    ko: 1,
    procs: true,
    sp: 1,
    landed(foe) {
      pandaComboPlus(c);
      pandaShadowStrike(c, foe);
    },
  });
}

interface Step {
  readonly share: number;
  readonly code: number;
  /** In units of reach. */
  readonly box: readonly [back: number, near: number, far: number, length: number, height: number];
  /** With the heavy weapon. */
  readonly radius: number;
  readonly fx: string;
  readonly blows: readonly (readonly [time: number, fxHeight: number, circleHeight: number, crit?: false])[];
  force(c: CastContext, foe: Foe): Force;
}

const step =
  ({ share, code, box: [back, near, far, length, height], radius, fx, blows, force }: Step): SkillFn =>
  (c) => {
    const { rm, s } = c;
    for (const [index, [time, fxHeight, circleHeight, crit = true]] of blows.entries())
      c.at(hitAt(c, index, time), () => {
        const heavy = c.weapon === pandaHeavyWeapon;
        const dmg = Math.floor(share * ((crit ? c.crit(s.atk) : s.atk) + pandaAttackSp(c)));
        const foes = heavy
          ? c.area(radius, circleHeight)
          : c.rect(back * rm, near * rm, far * rm, length * rm, height * rm);
        pandaComboHits(c, foes, {
          dmg: heavy ? Math.floor(0.75 * dmg) : dmg,
          code,
          fx: [fx, fxHeight],
          force: (foe) => force(c, foe),
        });
      });
  };

const ahead =
  (speed: number) =>
  (c: CastContext): Force =>
    c.ahead(speed);

// biome-ignore format: one row
const lastKick = step({ share: 0.85, code: 5, box: [1, 3, 1.6, 4, 3], radius: 4, fx: "nAttack2", force: (c, foe) => c.away3(foe, 2), blows: [[0.32, 0.5, 3]] });

const closeSpin: SkillFn = (c) =>
  c.at(hitAt(c, 0, 0.32) + 0.2, () =>
    pandaComboHits(c, c.area(2, 3), {
      dmg: Math.floor(c.crit(Math.floor(1.25 * c.s.atk)) + pandaAttackSp(c)),
      code: 5,
      force: (foe) => c.away3(foe, 0.3),
    }),
  );

// biome-ignore format: one step a line
export const pandaAttacks: Readonly<Record<string, SkillFn>> = {
  nAttack1: step({ share: 0.2,  code: 1, box: [0, 1, 1, 2, 1], radius: 3, fx: "nAttack1", force: ahead(0.3), blows: [[0.1, 0.45, 2], [0.3, 0.55, 2, false]] }),
  nAttack2: step({ share: 0.3,  code: 2, box: [0, 1, 1, 2, 1], radius: 3, fx: "nAttack1", force: ahead(0.3), blows: [[0.22, 0.55, 2], [0.42, 0.55, 2]] }),
  nAttack3: step({ share: 0.25, code: 3, box: [1, 1, 1, 3, 3], radius: 4, fx: "nAttack1", force: ahead(0.3), blows: [[0.22, 1, 2], [0.42, 1.5, 3], [0.62, 1, 3]] }),
  nAttack4: step({ share: 0.65, code: 4, box: [1, 1, 1, 2, 2], radius: 3, fx: "nAttack2", force: ahead(0.5), blows: [[0.52, 0.5, 3]] }),
  nAttack5: (c) => (c.has(passives.closeSpin) ? closeSpin : lastKick)(c),
};
