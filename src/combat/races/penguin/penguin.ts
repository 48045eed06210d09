// The penguin: a caster of mana and ice, whose spells may repeat themselves. Here are his cooldowns and his hooks.
import { ownValue } from "../../../core/read";
import type { CastBarSpec, HeroApi, IncomingHit, RaceSet } from "../../hero-api";
import { laterHere, lives, luckRoll, pointAhead } from "../common";
import type { SkillKey } from "../skill-keys";
import { penguinAttacks } from "./attacks";
import { frostOn, memoryOf } from "./casting";
import * as ice from "./ice";
import * as mana from "./mana";
import { passives } from "./passives";
import { tornado } from "./vortex";

/** Seconds, and more for each level, before agility shortens them. */
// biome-ignore format: a table
const cooldowns: Readonly<Record<string, readonly [seconds: number, perLevel?: number]>> = {
  manaMissile: [8, 2], manaBurn: [18, 6], fallingComets: [60], manaVortex: [120], meteora: [300], frozenBlast: [9, 3],
  arcticWind: [12, 3], iceShield: [30, 15], iceBlock: [90], snowMan: [90], tornado: [120], absoluteZero: [180],
  blizzard: [240], snowBall: [120], cosmicRift: [180], cosmicFriday: [300],
};

function penguinCast(hero: HeroApi, { spell = "", lv = 1 }: CastBarSpec): null {
  const memory = memoryOf(hero);
  const target = hero.lockedAny();
  // A spell missing from the table gets 15 s at any level. FrozenBlast at level 3 gets 9 + 3 * 3 =
  // 18 before agility.
  const [seconds, perLevel = 0] = ownValue(cooldowns, spell) ?? [15];
  hero.cooldown(spell, hero.agi(seconds + perLevel * lv));
  // Both are set before the skill runs: `fresh` tells a cast from a bar apart from a repeat, and
  // `casting` is read by penguinTick.
  memory.fresh = memory.casting = spell;
  if (spell === "meteora")
    memory.meteora = lives(target) ? target.pos.clone() : pointAhead(hero, mana.meteoraDistance);
  return null;
}

function penguinTick(hero: HeroApi): void {
  const bar = hero.castNow();
  const filling = bar && hero.now() >= bar.t0 && hero.now() <= bar.until;
  // He keeps turning to his target while the bar fills, except for the meteor, whose spot is
  // already fixed.
  const target = filling && memoryOf(hero).casting !== "meteora" && hero.lockedAny();
  if (target) hero.face(target);
  ice.watchSnows(hero);
}

/** A shield that holds may freeze those around him. */
function frostSpike(hero: HeroApi, hit: IncomingHit): IncomingHit {
  // Strictly more must be left than the hit takes. Without a shield 0 is compared, so even a hit
  // of 0 does not pass.
  const holds = (hero.mineBuff("iceShield")?.left ?? 0) > hit.dmg;
  if (!hero.has(passives.frostSpike) || !holds || !luckRoll(hero, 12)) return hit;
  // The frost spreads from where he was hit, even if he moves in the 0.1 s before it.
  const spot = hero.pos().clone();
  void hero.fxAt("frostSpike_ring", spot);
  laterHere(hero, 0.1, () => frostOn(hero, hero.area(5, 3, spot), () => hero.cha(2)));
  // The hit goes on unchanged on either path; this hook adds frost and lowers no damage.
  return hit;
}

export const PenguinSkillSet: RaceSet<SkillKey<"pgn">> = {
  skills: {
    manaMissile_cast: mana.manaMissile,
    manaArc: mana.manaArc,
    manaBurn_cast: mana.manaBurn,
    fallingStars: mana.fallingStars,
    fallingComets_cast: mana.fallingComets,
    meteora_cast: mana.meteora,
    frozenBlast_cast: ice.frozenBlast,
    arcticWind_cast: ice.arcticWind,
    iceBlock_cast: ice.iceBlock,
    snowMan_cast: ice.snowMan,
    snowBall_cast: ice.snowBall,
    tornado_cast: tornado,
    absoluteZero_cast: ice.absoluteZero,
    blizzard_cast: ice.blizzard,
    arcticEmperor: ice.arcticEmperor,
    blink: mana.blink,
    parallelShift: mana.parallelShift,
    cosmicFriday_cast: mana.cosmicFriday,
  },
  attacks: penguinAttacks,
  hooks: { intake: frostSpike, tick: penguinTick, cast: penguinCast },
};
