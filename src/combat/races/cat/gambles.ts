// The cat's games of chance. Some of them turn on himself and on his friends.
import type { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { StatKeys } from "../../../game/rules/characters/characters";
import { isMate, isMonster } from "../../bodies";
import type { CastContext, Foe, SkillFn, StatusLine } from "../../hero-api";
import { makeStatus } from "../../rules/status-record";
import { negativeStatuses, statusSet } from "../../rules/status-sets";
import { inDisc, playerRadius } from "../../space/shapes";
import {
  beats,
  bodyKinds,
  bonus,
  hitAt,
  hitFxAt,
  laterHere,
  lives,
  luckRoll,
  randInt,
  speedBlur,
  standFirm,
  strike,
} from "../common";
import { catHideWeapon } from "./hidden-weapon";
import { memoryOf } from "./memory";
import { passives } from "./passives";

/**
 * Casts whose outcome hangs on a draw, on luck or on what another body carries. The two plain bets
 * share gamble, which draws once, lets catEvenOdds forgive a loss and only then settles. The dice
 * and the casino strike whatever stands in reach at the moment they fall, and doubleDown and a
 * losing spin also reach the cat and his friends. Work put off to a later moment looks its bodies
 * up at that moment, while places that must not move with a body are cloned beforehand.
 */
const powerShuffle: SkillFn = (c) => {
  for (const stat of StatKeys) for (const way of ["Up", "Down"]) c.unbuff(`${stat}${way}`);
  c.at(0.4, () => {
    const up = randInt(c, 8);
    const down = (up + 1 + randInt(c, 7)) % 8;
    const level = c.sLv + bonus(c, passives.evenOdds);
    const time = c.cha(30);
    for (const [stat, way] of [
      [StatKeys[up], "Up"],
      [StatKeys[down], "Down"],
    ] as const)
      c.buffSelf({ status: `${stat}${way}`, lv: 1, time, value: Math.floor(level * 0.2 * c.baseStat(stat)) });
  });
};

/** True when a lost bet is forgiven. */
function catEvenOdds(c: CastContext): boolean {
  const memory = memoryOf(c);
  // A true answer uses the pardon up and starts the wait for the next, so ask only once a bet is
  // lost. The remembered time starts at minus infinity, which leaves the first loss free to be
  // forgiven.
  if (!c.has(passives.evenOdds) || c.now() < memory.evenOddsAt) return false;
  memory.evenOddsAt = c.now() + c.agi(90);
  c.fxAt("evenOdds_hit", c.pos());
  return true;
}

/**
 * Makes a skill out of a name and a settlement. The name is also the stem of the effect shown, so
 * it has to match the effects lifeGamble_heal, lifeGamble_hit and their like.
 */
const gamble =
  (name: string, settle: (c: CastContext, won: boolean) => void): SkillFn =>
  (c) =>
    c.at(0.4, () => {
      const won = luckRoll(c, 50);
      // A forgiven bet ends here, with neither the settlement nor the effect of a loss.
      if (!won && catEvenOdds(c)) return;
      settle(c, won);
      c.fxAt(`${name}_${won ? "heal" : "hit"}`, c.pos());
    });

const lifeGamble = gamble("lifeGamble", (c, won) => {
  // Rounded down: 1000 HP stake 500, and a single hit point stakes 0.
  const stake = Math.floor(0.5 * c.hp);
  if (won) c.addHeal(stake);
  else c.addDamage(stake);
});

const skillGamble = gamble("skillGamble", (c, won) => {
  // Rounded against the cat on a win and in his favour on a loss: 81 becomes 121 or 41.
  const after = (pool: number): number => (won ? Math.floor(1.5 * pool) : Math.ceil(0.5 * pool));
  // useMana takes what is spent, so a win passes a negative number: 100 mana grow to 150 as a use
  // of -50. SP go the other way, as a gain, and are held to 100: 81 rise by 19, not by 40.
  c.useMana(c.mana() - after(c.mana()), true);
  c.sp(Math.min(after(c.curSp()), 100) - c.curSp());
});

// Dice ----------------------------------------------------------------------------------------------------

const luckyDice: SkillFn = (c) => {
  const { sLv, s } = c;
  // The dice burst around the place of the cast, even if he has moved by the time they land.
  const start = c.pos().clone();
  catHideWeapon(c, "luckyDice");
  c.at(hitAt(c, 0, 0.5), () => {
    // Drawn once, so all foes in the area take the same damage. At level 2 with 40 luck, a draw of
    // 0.5 gives 40, and the loaded dice add the 40 luck in full, 80 together.
    const dmg = Math.floor(c.random() * Math.max(0, sLv * s.lck)) + s.lck * bonus(c, passives.loadedDice);
    strike(c, c.area(6, 5, start), { dmg, ko: 1, code: 230 + sLv, force: c.ahead(1), sp: 1 });
  });
};

function dieFalls(c: CastContext, spot: Readonly<Vector3>): void {
  const loaded = bonus(c, passives.loadedDice);
  // Loaded dice double the radius from 1 to 2 and add 2 to the knock-out value, 7 in place of 5 at
  // level 1.
  const radius = 1 + loaded;
  const blow = { dmg: () => c.tal(5 * c.sLv + 5), ko: 3 * c.sLv + 2 + 2 * loaded, code: 232 + c.sLv };
  strike(c, [...c.area(radius, 2, spot), ...c.alliesNear(radius, spot)], { ...blow, sp: 1 });
  // The cat is not among the bodies struck above, so his own place is tested apart, by distance
  // and by height.
  if (inDisc(c.pos(), spot, radius, playerRadius) && Math.abs(c.pos().y - spot.y) < 2)
    c.selfHit(blow.dmg(), blow.ko, blow.code);
}

const doubleDown: SkillFn = (c) => {
  const range = 6 * c.sLv + 12;
  const drop = (): void => {
    // Dice still due when he dies are no longer thrown, but one already shown falls all the same.
    if (c.hp <= 0) return;
    // Gathered anew for each die. With nobody in sight the single lot is his own and the die falls
    // on him.
    const seen = [...c.area(range, 10), ...c.alliesNear(range)].filter((body) => c.onScreen(body));
    // The one lot more is the cat's own.
    const spot = (seen[randInt(c, seen.length + 1)]?.pos ?? c.pos()).clone();
    hitFxAt(c, "doubleDown", spot);
    // The spot was fixed when the die was shown. A body that leaves it within these 0.4 s is
    // missed, and one that walks in is hit.
    laterHere(c, 0.4, () => dieFalls(c, spot));
  };
  c.at(0.3, () => {
    for (const time of beats(0, 0.4, 3 * c.sLv + 2)) laterHere(c, time, drop);
  });
};

// Copies --------------------------------------------------------------------------------------------------

// biome-ignore format: a list
const twoPairExempt = statusSet(
  "noDamage", "noForce", "overPresence", "overLord", "lastHope", "swallow", "gobble", "charm", "mindControl", "nightmare",
  "mimic", "allMimic", "transform",
);

const showOnBoth = (c: CastContext, fx: string, target: Foe, height: number): void => {
  for (const pos of [c.pos(), target.pos]) c.fxAt(fx, c.up(height).add(pos));
};

const twoPair: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target } = c;
    if (!lives(target)) return;
    // What may be copied: at level 1, statuses up to level 2 that are not exempt. Times are cut to
    // whole seconds first, so one with less than a second left drops out.
    const dealt = (lines: readonly StatusLine[]): StatusLine[] =>
      lines
        .map((line) => ({ ...line, time: Math.trunc(line.time), value: Math.trunc(line.value) }))
        .filter(({ name, lv, time }) => lv <= 2 * c.sLv && time > 0 && !twoPairExempt.has(name));
    // Both hands are read first, or his own would come back to him.
    const [own, theirs] = [dealt(c.statusesOf()), dealt(c.statusesOf(target))];
    for (const { name, lv, time, value } of own) {
      // A friend gets the good ones as buffs and the bad ones as afflictions. A foe gets both
      // kinds as afflictions.
      if (isMate(target) && c.ally(target) && !negativeStatuses.has(name))
        c.giveAlly(target, { buff: makeStatus(name, lv, time, value) });
      else c.afflict(target, name, lv, time, value);
    }
    for (const { name, lv, time, value } of theirs) {
      if (negativeStatuses.has(name)) c.afflictSelf([[name, lv, time, value]]);
      else c.buffSelf({ status: name, lv, time, value });
    }
    showOnBoth(c, "twoPair_hit", target, 0.5);
  });

const copycat: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target } = c;
    if (!lives(target)) return;
    // Only a monster has a last damage to read; a player as target ends in the message below.
    const last = isMonster(target) ? target.lastDamage : 0;
    if (last <= 0) {
      c.say("Copycat fail: no damage to copy");
      return;
    }
    // Three quarters at level 1: a last damage of 201 gives 150.
    c.effect(target, Math.trunc((0.25 * c.sLv + 0.5) * last));
    showOnBoth(c, "copycat_hit", target, 1);
  });

// The casino ----------------------------------------------------------------------------------------------

const casinoRange = 24;

/** What a roll below his luck wins. */
const prizeOf = (roll: number): number => (roll < 5 ? 0 : roll < 50 ? 1 : roll < 90 ? 2 : roll < 120 ? 3 : 7);

function spin(c: CastContext): void {
  // Luck caps the roll, and so the prize. The 777 needs a roll of 120, which takes a luck of at
  // least 121, and with a luck of 5 or less each spin loses.
  const tier = prizeOf(randInt(c, clamp(c.s.lck, 0, 255)));
  if (tier > 0) {
    const foes = c.area(casinoRange, 12).filter((foe) => c.raceOf(foe) !== bodyKinds.structure);
    c.fxAt(`grandCasinoArcade_hit${tier}`, c.up(4.5).add(c.pos()));
    strike(c, foes, { dmg: 111 * tier, ko: 1, code: 270 + tier });
  } else {
    // Each losing spin adds a level to the doom already there and sets 60 s again, for him and for
    // each friend in range.
    c.afflictSelf([["doom", c.mine("doom") + 1, 60, 0]]);
    for (const ally of c.alliesNear(casinoRange))
      c.giveAlly(ally, { afflict: [["doom", (c.statusOn(ally, "doom") ?? 0) + 1, 60, 0]] });
  }
  speedBlur(c, 6, 4, [0, 0.1, 0.1, 0.3]);
}

const grandCasinoArcade: SkillFn = (c) => {
  const time = 5 * c.sLv + 7;
  // Times given with the cast come first. Without them level 1 spins at 3.7, 6.4 and 9.1 s, within
  // the 12 s for which he takes no damage.
  const spins = c.hits.length > 0 ? c.hits : beats(3.7, 2.7, 2 * c.sLv + 1);
  c.faceCamera();
  c.buffSelf({ status: "noDamage", lv: 1, time });
  standFirm(c, time);
  c.at(0.4, () => {
    c.shake(2);
    speedBlur(c, 6, 4, [0, 0.3, 0.5, 1.2]);
  });
  for (const moment of spins) c.at(moment, () => spin(c));
  c.at(Math.max(...spins) + 0.7, () => c.shake(2));
};

export const gambleSkills = {
  powerShuffle,
  lifeGamble,
  skillGamble,
  luckyDice,
  doubleDown,
  twoPair,
  copycat,
  grandCasinoArcade,
};
