// What happens to the cat without his doing: lucky digits, dodges, the roulette, his nine lives, and bleeding foes.
import type { HeroApi, HitSource, IncomingHit, IntakeAnswer, RaceHookSet } from "../../hero-api";
import { helplessStatuses, luckRoll, passivesLearned, passiveTier, randInt } from "../common";
import { showWeapon } from "./hidden-weapon";
import { memoryOf } from "./memory";
import { passives } from "./passives";

/** By the last digit of his hit points: the passive that makes it count. */
const luckyDigits: Readonly<Partial<Record<number, number>>> = {
  1: passives.powerNumber[0],
  2: passives.powerNumber[1],
  3: passives.powerNumber[2],
  7: passives.powerNumber[3],
};

/** The digit of his hit points that raises a hit by as many tenths; 0 for none. */
function luckyDigit(hero: HeroApi): number {
  const hp = Math.max(0, Math.trunc(hero.hp));
  // Looks at the last four digits and goes before the single digit: with both passives, 1273
  // counts as 7 and not as 3.
  if (hero.has(passives.superSeven) && String(hp % 10_000).includes("7")) {
    hero.say("SuperSeven!");
    return 7;
  }
  const digit = hp % 10;
  // A digit without a passive asks for number 0, which is never learned, and so counts for
  // nothing.
  if (!hero.has(luckyDigits[digit] ?? 0)) return 0;
  if (digit === 7) hero.say("PowerSeven!");
  return digit;
}

const catOutgoing: RaceHookSet["outgoing"] = (hero, target, dmg, code) => {
  const digit = target ? luckyDigit(hero) : 0;
  // Single precision decides some whole points.
  const raised = digit > 0 ? Math.floor(dmg * Math.fround(1 + digit / 10)) : dmg;
  // The extra hit is added after the raise and is not multiplied by it.
  return { dmg: raised + hero.extraHit(), lucky: code < 10 && hero.has(passives.luckyBlows) };
};

/**
 * A source may be the cat himself, whose statuses are read in another way. A blow without a source
 * is never held.
 */
const isHeld = (hero: HeroApi, from: HitSource | null): boolean =>
  !!from &&
  helplessStatuses.some((name) => ("self" in from ? hero.mine(name) : hero.statusLv(from, name)) > 0);

function catDodge(hero: HeroApi, { from }: Pick<IncomingHit, "from">): string | null {
  // The backflip dodges without a draw and even from a helpless striker; any other moment needs a
  // passive and luck.
  if (hero.command() !== "backflip") {
    const evasion = passivesLearned(hero, passives.evasion);
    if (evasion === 0 || isHeld(hero, from) || !luckRoll(hero, evasion * (hero.running() ? 8 : 4)))
      return null;
  }
  if (hero.has(passives.dodgeSp) && hero.mine("provoke") === 0) hero.sp(10);
  return "EVADE";
}

function catDeflect(hero: HeroApi, { dmg }: IncomingHit): IntakeAnswer | null {
  const level = hero.mine("damageRoulette");
  if (level === 0 || dmg <= 0 || hero.mine("salvation") > 0 || !luckRoll(hero, 10 * level + 10)) return null;
  // Friends are in the draw too, and one who is drawn takes the damage.
  const bodies = [...hero.area(24, 12), ...hero.alliesNear(24)];
  // One lot is a blank.
  const drawn = bodies[randInt(hero, bodies.length + 1)];
  if (!drawn) return null;
  hero.effect(drawn, dmg);
  return { dmg: 0, ko: 0, word: "DEFLECT" };
}

function catNineLives(hero: HeroApi): number {
  const tier = passiveTier(hero, passives.nineLives);
  // The chance is 6 for a tier, and a cat under death never gets the draw.
  if (tier === 0 || hero.mine("death") > 0 || !luckRoll(hero, 6 * tier)) return 0;
  const shelter = (): void => hero.buffSelf({ status: "noDamage", lv: 1, time: 3 });
  hero.perform("nineLives", tier);
  shelter();
  hero.later(3, () => {
    // He may have died again in the three seconds; the rise must not bring him back then.
    if (hero.hp <= 0) return;
    hero.rise(99);
    shelter();
  });
  return 1;
}

function catTick(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const veiled = hero.mine("invisible") > 0 || hero.mine("blend") > 0;
  // A weapon schedule that ends while he is invisible leaves the hand empty. The frame in which he
  // is seen again gives the weapon back, so the old state is compared before it is overwritten.
  if (memory.veiled && !veiled) showWeapon(hero.myAvatar());
  memory.veiled = veiled;

  for (const wound of hero.held("bleed")) {
    const due = memory.bleedAt.get(wound);
    if (due !== undefined && hero.now() < due) continue;
    // Counted on from the due time and not from now, which keeps the bites a second apart whatever
    // the frame rate. It moves on for a foe at rest as well, so standing still saves up no bites.
    memory.bleedAt.set(wound, (due ?? hero.now()) + 1);
    const { m, lv } = wound;
    // The first sight of a wound only starts its clock; the first bite comes a second later at the
    // earliest.
    if (due === undefined || !hero.running(m)) continue;
    hero.effect(m, 5 * lv);
    hero.fxAt("bleed", hero.center(m));
    hero.markFoes([m], { drainMp: 3 * lv, drainSp: lv, time: 0 });
  }
}

export const catHooks: RaceHookSet = {
  outgoing: catOutgoing,
  dodge: catDodge,
  intake: catDeflect,
  dying: catNineLives,
  tick: catTick,
};
