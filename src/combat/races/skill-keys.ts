// The animation names for which each race has code. They stand apart from that code, so that the town can ask for them
// without loading any of it.

// biome-ignore format: a race a paragraph
export const skillKeys = {
  wlf: [
    "crusader", "powerBreak", "armorBreak", "crossBreak", "grandCross", "bladeFang", "bladeSong", "provoke", "artCancel",
    "artBreaker", "feralStrike", "thirdRend", "mirrorBlade", "dualBrand", "feralAssault", "twinResonance",
  ],
  bsn: [
    "instantRush", "slam", "trample", "knockDown", "farStun", "powerCleave", "warcry", "earthRupture", "earthSmasher",
    "onslaught", "prideCrusher", "magmaClutter", "calamityHammer",
  ],
  rab: [
    "maimShot", "gilShot", "diamondShot", "gorgonShot", "backpack", "fourShot", "circleShot", "shootingArray", "millionaire",
    "tenShot", "statScan", "truceTrading1", "extravagance", "bounce", "contract", "miracleBlend_cast", "miracleBlend",
    "medicalShot", "medicalShotRapid", "immuneShot", "boostShot", "heatShot", "lifeShot",
  ],
  bat: [
    "phantomBane_cast", "dissolute_cast", "corruption_cast", "curse_cast", "doom_cast", "blind_cast", "confusion_cast",
    "shame_cast", "nightmare_cast", "mirageOrb_cast", "shadowIllusion_cast", "shadowIllusion", "hateTransfer_cast",
    "swap_cast", "dreamDazzle_cast", "phantasmBlast_cast", "charm_cast", "paranoia_cast", "shatteringDream_cast",
    "mindControl_cast", "mimic_cast", "darkStalker_cast", "blackServant_cast", "nefariousWhip_cast", "shadowGaze", "echoes",
    "soulEater", "switch",
  ],
  mnk: [
    "fireBall_cast", "fireKeep_cast", "flashFire", "blazingArrow", "skyCrimson", "planetBreaker", "worldIgnition_cast",
    "groundLock_cast", "stoneHammer_cast", "earthPulse", "volcanicEruption_cast",
  ],
  pgn: [
    "manaMissile_cast", "manaArc", "manaBurn_cast", "fallingStars", "fallingComets_cast", "meteora_cast", "frozenBlast_cast",
    "arcticWind_cast", "iceBlock_cast", "snowMan_cast", "snowBall_cast", "tornado_cast", "absoluteZero_cast", "blizzard_cast",
    "arcticEmperor", "blink", "parallelShift", "cosmicFriday_cast",
  ],
  cat: [
    "luckyCard", "powerShuffle", "lifeGamble", "skillGamble", "luckyDice", "doubleDown", "twoPair", "copycat",
    "grandCasinoArcade", "flyingDagger", "forwardLunge", "reverseThrust", "backflip", "heartRipper1", "finishingBlow1",
    "disarm", "bleed", "moonBlade", "moonStorm", "deltaStrike", "swiftPace", "pillagePlunge", "supportFire",
  ],
  pnd: [
    "roll", "rollAround", "threeStep", "rushingFalcon", "qiStrike1", "qiStrike2", "pummel", "towerRush", "grab",
    "tigerToss", "climbingCliff", "crumblingMountain", "risingVortex", "risingDragons", "ashura", "drunkenFist",
    "waterMonkey", "waterCrane", "stasisBlow", "deathBlow", "windCloud", "rainStorm", "lotusPalm", "heavenPalm",
    "fuujinKen", "raijinKen",
  ],
  whl: [
    "sweep", "javelin", "shieldRush", "flyingShield", "peninsulaImpale", "peninsulaRound", "whaleWave", "malStorm",
    "heavyWeight_cast", "hydroBlast_cast", "megalodon_cast", "homingShield", "bowlingWhale", "grandTide", "swallow",
    "gobbleUp",
  ],
  shp: [
    "sleep_cast", "lightBind_cast", "overHeal_cast", "divinitySword_cast", "divinitySpear_cast", "divinityAxe_cast",
    "bookBash", "worldEncarta_cast", "worldEncarta",
  ],
  chm: [
    "quickFire", "needlePrison", "massShot", "poisonVolley", "venomShock", "rustyDecay", "finalEntrapment_cast",
    "tormentRain", "leftStride", "rightStride", "slayer", "slayer_fire", "allSlayer", "allSlayer_fire", "allSlain",
    "skinShift", "tent_cast", "markOfSlayer_cast", "zeroShot", "thunderDragon",
  ],
  mol: [
    "timeNuke", "advanceRepair", "mine", "stunMine", "mortarShot", "tnt", "stunGrenade", "fireBarrage", "bombardment",
    "megaPunch", "megaHammer", "megaDrill", "chopper", "missile", "napalm", "grenadeCluster", "flameCarnival",
    "sawMachine", "bazooka", "teslaCoil", "rollerMachine", "cartBomb",
  ],
} as const;

/**
 * Taken from the table itself, so there is no second list of races to keep in step. The registry
 * maps over this type: a race added above doesn't compile until it has a set there, and a set
 * whose race is removed above becomes an error as an unknown property. That link exists only while
 * compiling, because the registry imports nothing but types from here, and a string that comes in
 * at run time is not checked by it. This module in turn imports nothing, and must stay so if
 * asking for a name is to load no skill code.
 */
export type CodedRace = keyof typeof skillKeys;
/**
 * Indexing a race's list with `number` gives the union of its names, so SkillKey<"shp"> is
 * "sleep_cast", "lightBind_cast" and so on up to "worldEncarta". This rests on the `as const`
 * above: without it the names would widen to string, and a misspelt key would pass. Normal attacks
 * and channels are not part of it; the sheep's nAttack1, holyLight and lullaby are in her set but
 * not in her list. A skill that is renamed has to change both here and in its race's set, `_cast`
 * ending included, since worldEncarta and worldEncarta_cast are two names.
 */
export type SkillKey<Race extends CodedRace> = (typeof skillKeys)[Race][number];
