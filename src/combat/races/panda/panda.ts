// The panda: a martial artist whose blows grow with the SP that he holds, and who slips past blows in his stances.
import type { HeroApi, RaceSet } from "../../hero-api";
import { hitFxAt, luckRoll, raceMemory } from "../common";
import type { SkillKey } from "../skill-keys";
import { pandaAttacks } from "./blows";
import { fistSkills } from "./fists";
import { passives } from "./passives";
import { stanceSkills } from "./stances";

/**
 * The time from which a blow may heal again. Minus infinity lets the first one through at whatever
 * time it falls.
 */
const memoryOf = raceMemory("pnd", () => ({ mysticAt: Number.NEGATIVE_INFINITY }));

function slipsPast(hero: HeroApi): boolean {
  const drunken = hero.mine("drunken");
  // The drunken chance, 10 at level 2, is rolled first and by itself; when it fails, the stance
  // below still gets its own roll.
  if (drunken > 0 && luckRoll(hero, 5 * drunken)) return true;
  switch (hero.command()) {
    case "roll":
    case "rollAround":
      return true;
    case "waterMonkey":
    case "waterCrane":
      return luckRoll(hero, hero.has(passives.deepWater) ? 100 : 50);
    case "windCloud":
    case "rainStorm":
      return luckRoll(hero, 30);
    default:
      return false;
  }
}

const pandaDodge = (hero: HeroApi): string | null => (slipsPast(hero) ? "EVADE" : null);

function pandaPress(hero: HeroApi): boolean {
  const stored = hero.mine("delayQi");
  if (stored > 0) hero.perform("qiStrike2", stored);
  return stored > 0;
}

const unconscious = ["sleep", "snowMan", "petrify", "paralysis"];

/** While he is rested, half of a heavy blow heals again. */
function pandaMysticSage(hero: HeroApi, loss: number): void {
  const memory = memoryOf(hero);
  // A loss of exactly 100 heals nothing, and neither does a blow that leaves him without HP.
  if (!hero.has(passives.mysticSage) || loss <= 100 || hero.hp <= 0 || hero.curSp() < hero.restSp()) return;
  if (hero.now() < memory.mysticAt || unconscious.some((name) => hero.mine(name) > 0)) return;
  // The wait starts with the blow and not with the heal, so blows in the second before the heal
  // lands can't earn another. With quickSage, a blow at 0 s blocks until 12 s.
  memory.mysticAt = hero.now() + (hero.has(passives.quickSage) ? 12 : 18);
  hero.say("Mystic Sage!");
  hitFxAt(hero, "mysticSage", hero.pos());
  hero.later(1, () => hero.addHeal(Math.ceil(0.5 * loss)));
}

export const PandaSkillSet: RaceSet<SkillKey<"pnd">> = {
  skills: { ...fistSkills, ...stanceSkills },
  attacks: pandaAttacks,
  hooks: { dodge: pandaDodge, press: pandaPress, damaged: pandaMysticSage },
};
