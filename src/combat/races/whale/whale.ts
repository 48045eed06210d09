// The whale: a knight who blocks, hardens under blows, weighs on the foes around him and digests what he has swallowed.
import { percentOf } from "../../../core/numbers";
import { isMonster } from "../../bodies";
import type { Foe, HeroApi, IncomingHit, IntakeAnswer, RaceSet } from "../../hero-api";
import { bonus, helplessStatuses, lives, luckRoll, passivesLearned, raceMemory } from "../common";
import type { SkillKey } from "../skill-keys";
import { lanceSkills, whaleAttacks } from "./lance";
import { passives } from "./passives";
import { seaSkills } from "./sea";
import { shieldSkills } from "./shield";

/** The times from which each rule acts again, and the monsters that feel his presence. */
const memoryOf = raceMemory("whl", () => ({
  skinAt: 0,
  hopeAt: 0,
  presenceAt: 0,
  bellyAt: 0,
  presence: new Set<Foe>(),
}));

function shieldBlock(hero: HeroApi, hit: IncomingHit): void {
  const block = passivesLearned(hero, passives.block);
  // A raised shield has its own rule.
  if (block === 0 || hero.mine("shield") > 0 || helplessStatuses.some((name) => hero.mine(name) > 0)) return;
  if (!luckRoll(hero, 6 * block + 6)) return;
  hero.sp(2 * block);
  hit.dmg = Math.max(0, hit.dmg - 10 - 10 * passivesLearned(hero, passives.charge));
  hero.fxAt("shield", (hit.from ? hero.away(hit.from, 1, 1) : hero.ahead(1, 1)).add(hero.pos()));
}

function intake(hero: HeroApi, hit: IncomingHit): IntakeAnswer {
  const whirling = hero.command() === "peninsulaRound";
  const nearest = whirling && hero.nearestFoe(20);
  if (nearest) {
    if (hit.dmg > 0) hero.effect(nearest, hit.dmg);
    return { dmg: 0, ko: 0, word: "DEFLECT" };
  }
  if (!whirling) shieldBlock(hero, hit);
  const honor = hero.has(passives.firmHonor) ? hero.mine("honor") : 0;
  if (honor > 0 && hit.ko > 0) hit.ko = Math.floor(percentOf(hit.ko, 100 - 10 * honor));
  return hit;
}

function hurt(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const lv = passivesLearned(hero, passives.hardenSkin);
  if (lv === 0 || hero.now() < memory.skinAt) return;
  memory.skinAt = hero.now() + 0.5;
  const running = hero.mineBuff("hardenSkin");
  const value = running?.lv === lv ? Math.min((running.value ?? 0) + lv, 15 * lv) : 0;
  hero.buffSelf({ status: "hardenSkin", lv, time: hero.cha(5), value });
}

function lastHope(hero: HeroApi): void {
  const memory = memoryOf(hero);
  if (!hero.has(passives.lastHope) || hero.now() < memory.hopeAt) return;
  memory.hopeAt = hero.now() + 6;
  const fallen = hero.fallen();
  if (fallen.length > 0) hero.buffSelf({ status: "lastHope", lv: Math.min(4, fallen.length), time: 12 });
  for (const { deadAt } of fallen) if (deadAt > hero.now() - 6) hero.addHeal(400);
}

function presence(hero: HeroApi): void {
  const memory = memoryOf(hero);
  if (!hero.has(passives.presence) || hero.now() < memory.presenceAt) return;
  memory.presenceAt = hero.now() + 0.5;
  const level = 1 + bonus(hero, passives.deepPresence) + bonus(hero, passives.greatWeight);
  const near = new Set<Foe>(hero.area(6, 3).filter(isMonster));
  const come = [...near].filter((one) => !memory.presence.has(one));
  const gone = [...memory.presence].filter((one) => !near.has(one) && lives(one) && hero.there(one));
  if (come.length > 0) hero.markFoes(come, { presence: 1 - 0.1 * level, time: 60 });
  if (gone.length > 0) hero.markFoes(gone, { presence: 1, time: 0 });
  memory.presence = near;
}

function digest(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const prey = hero.has(passives.belly) && hero.swallowed();
  if (!prey) memory.bellyAt = 0;
  else if (hero.now() >= memory.bellyAt) {
    if (memory.bellyAt > 0) hero.defHit(prey, Math.floor(0.05 * hero.mhp));
    memory.bellyAt = hero.now() + 5;
  }
}

function spitOut(hero: HeroApi): void {
  if (hero.swallowed()) hero.spit();
}

export const WhaleSkillSet: RaceSet<SkillKey<"whl">> = {
  skills: { ...lanceSkills, ...shieldSkills, ...seaSkills },
  attacks: whaleAttacks,
  hooks: {
    intake,
    hurt,
    tick(hero) {
      lastHope(hero);
      presence(hero);
      digest(hero);
    },
    castTime: (hero, secs) => (hero.has(passives.quickCast) ? Math.floor(0.5 * secs) : secs),
    knocked: spitOut,
    dead: spitOut,
  },
};
