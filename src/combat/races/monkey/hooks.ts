// What happens round the monkey's casts and presses: cast times and cooldowns, instant casts, kept fire and armours.
import { ownValue } from "../../../core/read";
import type { ClipRow, SkillTimeline } from "../../../world/timelines/timelines";
import type { CastBarChanges, CastBarSpec, HeroApi, RaceHookSet } from "../../hero-api";
import {
  isHostileTo,
  lives,
  luckRoll,
  passiveTier,
  pointAhead,
  speedBlur,
  spendLevel,
  strike,
} from "../common";
import { volcanoDistance } from "./earth";
import { watchIgnitions } from "./fire";
import { earthRune, memoryOf } from "./memory";
import { passives } from "./passives";
import { runicTrails } from "./trails";

/** Seconds, before agility shortens them. */
// biome-ignore format: a table
const cooldowns: Readonly<Record<string, number>> = {
  phoenix: 45, ja: 90, worldIgnition: 300, gadina: 45, stoneHammer: 60, buiten: 120, lavu: 600,
  fireAvatar: 600, earthForm: 600, volcanicEruption: 240, summonGaos: 300,
};

/**
 * A fireball rests longer with its level and shorter with the rapidFire tier: level 1 with tier 3
 * gives 18 + 3 * (1 - 3) = 12 seconds. A spell that the table doesn't list rests 15.
 */
function cooldownOf(spell: string, lv: number, rapid: number): number {
  if (spell === "fireBall") return 18 + 3 * (lv - rapid);
  return spell === "groundLock" ? 18 + 3 * lv : (ownValue(cooldowns, spell) ?? 15);
}

/** Only the passive makes these instant. */
const greatSpells = new Set(["fireAvatar", "earthForm", "volcanicEruption", "summonGaos"]);
/**
 * While one of these is cast, the tick leaves him facing as he stands instead of turning him to
 * his locked target.
 */
const unaimedSpells = new Set([
  "volcanicEruption",
  "phoenix",
  "ja",
  "gadina",
  "buiten",
  "lavu",
  "summonGaos",
]);

/**
 * The great spells are turned down before the buff is looked at, so casting one without the
 * passive doesn't use the buff up. With the buff on him no luck is rolled.
 */
function castsInstantly(hero: HeroApi, spell: string): boolean {
  const gifted = hero.has(passives.instantCast);
  if (greatSpells.has(spell) && !gifted) return false;
  if (hero.mine("instantCast") === 0) return gifted && luckRoll(hero, 12);
  spendLevel(hero, "instantCast", (left) => left);
  return true;
}

/**
 * Gives a copy in which a clip such as "cast2" becomes "damageCast2". Clips that don't begin with
 * "cast" keep their names, and the timeline handed in stays as it was.
 */
const damaging = (tl: SkillTimeline): SkillTimeline => ({
  ...tl,
  clips: tl.clips?.map(([at, clip, ...rest]): ClipRow => [at, clip.replace(/^cast/, "damageCast"), ...rest]),
});

function monkeyCast(
  hero: HeroApi,
  { spell = "", lv = 1, secs, lead = 0.7, tl }: CastBarSpec,
): CastBarChanges {
  const memory = memoryOf(hero);
  const target = hero.lockedAny();
  const rapid = passiveTier(hero, passives.rapidFire);
  const cooldown = cooldownOf(spell, lv, rapid);
  // A fireball is kept only if nobody is locked when the cast begins. The flag has to be set
  // before the cooldown, which it halves: 21 seconds become 11, rounded up, before agility.
  memory.fireKeep = spell === "fireBall" && hero.has(passives.fireKeep) && !target;
  memory.noFace = unaimedSpells.has(spell);
  hero.cooldown(spell, hero.agi(memory.fireKeep ? Math.ceil(cooldown / 2) : cooldown));
  // The place is fixed as the cast begins. Without the clone the eruption would follow a target
  // that walks on.
  if (spell === "volcanicEruption")
    memory.volcano = lives(target) ? target.pos.clone() : pointAhead(hero, volcanoDistance);

  // Asked once and remembered, because asking may spend the buff or roll the dice.
  const instant = castsInstantly(hero, spell);
  if (instant)
    hero.later(lead, () => {
      void hero.fxAt("instantCast", hero.pos());
      speedBlur(hero, 3, 2, [0, 0.2, 0.2, 0.2]);
    });
  // Level 1 with tier 3 fills its bar in 4 + 1 - 3 = 2 seconds. Other spells keep the time they
  // came with.
  const usual = spell === "fireBall" ? Math.max(0, 4 + lv - rapid) : secs;
  const changes = { secs: instant ? 0 : usual, skip: ["instantCast"] };
  if (passiveTier(hero, passives.damageCast) === 0) return changes;
  return { ...changes, clip: "damageCast1", tl: tl && damaging(tl) };
}

/** His weapon whirls round him for as long as the bar fills. */
function damageCast(hero: HeroApi, bar: { readonly t0: number; readonly until: number }): void {
  const memory = memoryOf(hero);
  const tier = passiveTier(hero, passives.damageCast);
  const now = hero.now();
  // The first blow waits 0.2 seconds into the bar, and later ones keep 0.4 seconds apart through
  // dcAt, which the tick sets back to 0 once no bar is left.
  if (tier === 0 || now < bar.t0 + 0.2 || now > bar.until || now < memory.dcAt) return;
  memory.dcAt = now + 0.4;
  strike(hero, hero.area(2 * hero.rm, 2 * hero.rm), {
    dmg: () => hero.crit(Math.floor(0.25 * tier * hero.s.atk)),
    ko: 1,
    code: 2 + tier,
    force: (foe) => hero.away3(foe, 0.5),
    fx: ["nAttack", 1],
    sp: 1,
  });
}

function monkeyTick(hero: HeroApi): void {
  const memory = memoryOf(hero);
  const bar = hero.castNow();
  // Casting, a command or charging moves actAt on, so the time since then is how long he has
  // rested.
  if (bar || hero.command() !== "none" || hero.charging()) memory.actAt = hero.now();
  if (bar) {
    const target = hero.lockedAny();
    if (target && !memory.noFace) hero.face(target);
    damageCast(hero, bar);
  } else memory.dcAt = 0;
  runicTrails(hero);
  watchIgnitions(hero);
}

/**
 * A string names the step that begins the chain, true means that the press is used up, and false
 * that nothing here took it. The armours come first, so kept fireballs stay unspent while one is
 * worn.
 */
function monkeyPress(hero: HeroApi): boolean | string {
  if (hero.mine("fireAvatar") > 0) return "phoenixArmor_nAttack";
  if (hero.mine("earthForm") > 0) return "gadinaArmor_nAttack1";
  const kept = hero.mineBuff("fireKeep");
  if (kept) {
    hero.perform("fireKeep_cast", kept.lv);
    // The value counts the kept fireballs: the first press turns 2 into 1, and the next takes the
    // buff away.
    if (kept.value === 2) kept.value = 1;
    else hero.unbuff("fireKeep");
    return true;
  }
  const target = hero.locked();
  if (!hero.has(passives.mikeBlink) || !lives(target) || !isHostileTo(hero, target)) return false;
  // 144 is 12 squared: up to 12 metres he doesn't blink his weapon.
  if (target.pos.distanceToSquared(hero.pos()) <= 144) return false;
  hero.face(target);
  return "mikeBlink1";
}

const armours = ["fireAvatar", "earthForm"];

export const monkeyHooks: RaceHookSet = {
  intake(hero, hit) {
    if (armours.some((armour) => hero.mine(armour) > 0)) hit.ko = 0;
    return hit;
  },
  hurt: earthRune,
  tick: monkeyTick,
  press: monkeyPress,
  cast: monkeyCast,
  knocked(hero) {
    for (const armour of armours) hero.unbuff(armour);
  },
};
