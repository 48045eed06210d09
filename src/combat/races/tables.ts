// The small tables of the races' skills: levels that aren't the learned one, rapid forms, and the effects that a skill's
// code shows itself.
import { ownValue } from "../../core/read";

type ByRace<T> = Readonly<Record<string, Readonly<Record<string, T>>>>;

/** A race's entry for an animation; names from outside find nothing that isn't one. */
export function raceEntry<T>(table: ByRace<T>, race: string, anim: string): T | undefined {
  const entries = ownValue(table, race);
  return entries && ownValue(entries, anim);
}

export const SkillLevelPicks: ByRace<(hero: { readonly sp: number }) => number> = {
  rab: {
    immuneShot: () => 1,
    boostShot: () => 2,
    heatShot: () => 3,
    lifeShot: () => 4,
    contract: ({ sp }) => (sp < 35 ? 1 : sp < 65 ? 2 : 3),
  },
  mol: { tnt1: () => 1, tnt2: () => 2, tnt3: () => 3, tnt4: () => 4 },
};

const medicalShots = ["immuneShot", "boostShot", "heatShot", "lifeShot"];

/** In rapid mode these have no cast bar and no cooldown. */
export const RapidSkills: Readonly<Record<string, ReadonlySet<string>>> = {
  rab: new Set(["mix", "shake", "miracleBlend", "stickyGum", "acidicField", "healingField", ...medicalShots]),
};

export const RapidReplacements: ByRace<string> = {
  rab: Object.fromEntries(medicalShots.map((shot) => [shot, "medicalShotRapid"])),
};

const threeSteps = (effect: string) => ({ nAttack1: [effect], nAttack2: [effect], nAttack3: [effect] });

const monkeySkips = {
  volcanicEruption_cast: ["volcanicEruption"],
  phoenixArmor_cast: ["phoenixArmor"],
  gadinaArmor_cast: ["gadinaArmor"],
  fireBall_cast: ["fireBall_fire"],
  fireKeep_cast: ["fireBall_fire"],
  phoenixArmor_nAttack: ["fireBall_fire"],
  mikeBlink1: ["mikeBlink"],
};

/** What no client plays from a penguin's lists. */
const penguinSkips = {
  ...threeSteps("nAttack_fire"),
  manaMissile_cast: ["manaMissile_fire"],
  meteora_cast: ["meteora_ring", "meteora", "meteora_hit"],
  blink: ["blink"],
  parallelShift: ["parallelShift", "blink"],
  cosmicFriday_cast: ["cosmicFriday"],
  fallingComets_cast: ["fallingComets_fire", "giantComets_fire"],
  iceBlock_cast: ["iceBlock_fire"],
};

/** Left out of the effect list of the hero's own cast. */
const SkillFxSkip: ByRace<readonly string[]> = {
  pnd: { qiStrike1: ["delayQi_fire"], threeStep: ["whiteRamp"], rushingFalcon: ["whiteRamp"] },
  cat: {
    swiftPace: ["swiftPace_ring2"],
    supportFire: ["supportFire_cannon"],
    deltaStrike: ["deltaStrike_cat"],
  },
  shp: {
    ...threeSteps("nAttack_fire"),
    sleep_cast: ["sleep"],
    bookBash: ["bookBash_ring1", "bookBash_ring2", "bookBash_ring3"],
    holyLight: ["holylight_ring", "holylight"],
    lullaby: ["lullaby_ring"],
    allHeal_cast: ["heal"],
    allCleanse_cast: ["cleanse"],
    illuminate_cast: ["illuminate"],
    edenSanctuary: ["edenSanctuary"],
  },
  chm: {
    nAttack1: ["clearArrow_fire"],
    quickFire: ["quickFire_fire"],
    leftStride: ["nAttack_fire", "doubleStrider_left"],
    rightStride: ["rightStride_fire", "doubleStrider_right"],
    slayer: ["slayer_fire"],
    allSlayer: ["allSlayer_fire"],
    tormentRain: ["tormentRain_fire"],
    tent_cast: ["tent_destroy", "tent_heal"],
    markOfSlayer_cast: ["markOfSlayer_hit"],
  },
  mol: { cartBomb: ["cartBomb_fire"], missile: ["missileBase"], napalm: ["napalm_ring"] },
  bat: {
    ...threeSteps("nAttack_fire1"),
    echoes: ["echoes_fire"],
    mirageOrb_cast: ["mirageOrb_fire"],
    shadowGaze: ["demonGaze_hit", "shadowGaze_hit"],
    switch: ["switch_hit"],
  },
  mnk: monkeySkips,
  pgn: {
    ...penguinSkips,
    frozenBlast_cast: ["whiteRamp"],
    arcticWind_cast: ["whiteRamp"],
    tornado_cast: ["tornado_ring", "tornado1", "tornado2", "tornado3"],
  },
};

/** Left out of another player's cast, for the races whose lists differ there. */
const RemoteSkillFxSkip: ByRace<readonly string[]> = {
  mnk: monkeySkips,
  pgn: { ...penguinSkips, tornado_cast: ["tornado_fire"] },
};

export const fxSkipOf = (race: string, anim: string): readonly string[] | undefined =>
  raceEntry(SkillFxSkip, race, anim);

export const remoteFxSkipOf = (race: string, anim: string): readonly string[] | undefined =>
  raceEntry(Object.hasOwn(RemoteSkillFxSkip, race) ? RemoteSkillFxSkip : SkillFxSkip, race, anim);
