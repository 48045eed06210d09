// Every effect that the client asks for by name, by effect key. "1-4" at the end of a name stands for four names.

/** What is spawned by name, and the hits that skills show where they strike. */
export interface RaceNames {
  readonly plain: string;
  readonly hits: string;
}

export const raceEffects: Readonly<Record<string, RaceNames>> = {
  rab: {
    plain:
      "acidicField allHpDrug allKoDrug allMpDrug allSpDrug autoLife bouncingBullet bouncingBullet_hit castLight cAttack_charge cAttack_fire contract_create diamondShot_fire gilShot_fire gorgonShot_fire healingField hpPot1-4 hpPot_hit maimShot_fire mall1-5 medicalShot_fire mpPot_hit nAttack_fire randomPot1-6 replenishment_ring shootingArray shootingArray_finalhit shotgun_fire sniperCamera spPot1-3 spPot_hit statScan stickyGum tenShot_fire",
    hits: "backpack boostShot cAttack diamondShot gilShot gorgonShot heatShot immuneShot kneeShot lifeShot maimShot nAttack shotgun snipeShot",
  },
  wlf: {
    plain:
      "cAttack2 cAttack1_ring cAttack1_ring1-3 counter counter2 darkEdge doubleArt feralStrike feralStrike_ring grandCross_mark obsidianFang_hit skySlasher skySlasher_ring twinResonance",
    hits: "artBreaker artCancel bladeFang counter crusader darkEdge dualBrand feralAssault feralStrike mirrorBlade nAttack twinResonance",
  },
  cat: {
    plain:
      "assassinate_hit bleed copycat_hit damagePlus damagePlus_ring deltaStrike_cat evenOdds_hit grandCasinoArcade_hit1-3 grandCasinoArcade_hit7 lifeGamble_heal lifeGamble_hit skillGamble_heal skillGamble_hit supportFire_cannon supportFire_fire supportFire_smoke swiftPace_ring2 treasureHunt twoPair_hit",
    hits: "backStab bleed disarm doubleDown flyingDagger forwardLunge hiddenBlade luckyCard nAttack pillagePlunge reverseThrust supportFire",
  },
  mnk: {
    plain:
      "blazingForm_fire blazingForm_ring buitenLine earthRune_hit earthSoul_ring elementalBound_ring fireBall1-4 fireRune_hit fireSoul_ring gadinaArmor groundLock groundLock_hit hpTransfer instantCast lavu mikeBlink mikeCircle phoenixArmor runicFlame runicSand secondStone sentinalGuard_ring upheaval upheaval_ring volcanicEruption volcanicSoul_ring",
    hits: "earthPulse fireBall gadinaArmor nAttack worldIgnition",
  },
  pgn: {
    plain:
      "arcticEmperor astralShift_ring blink cAttack_ring cosmicFriday fallingComet fallingStar frostSpike_ring giantComet giantStar iceBlock manaField_ring manaMissile_fire ManaVortex meteora meteora_hit meteora_ring multiCast nAttack_fire parallelShift spreadShot_fire tornado1-3 tornado_ring typhoon1-3",
    hits: "manaMissile nAttack tornado",
  },
  shp: {
    plain:
      "blueSeal bookBash_ring1-3 cAttack cAttack_charge cAttack_ring cleanse divineChannel_ring divinitySpear divinitySpear_ring edenSanctuary freeCast heal holylight holylight_ring homingLight illuminate illuminate_hit lullaby_ring nAttack redSeal returnCast revert sealOfAttack sealOfDefense sealOfEarth sealOfHeaven sleep whiteBurst_hit",
    hits: "bookBash cAttack divinityAxe nAttack worldEncarta",
  },
  mol: {
    plain:
      "bazooka_fire bombardment_b bombardment_fire bombardment_g bombardment_hit bombardment_k bombardment_r bombardment_signal bombardment_w cartBomb_fire detonate detonate_ring dig_dirt dig_dust dig_hole fireBarrage_b fireBarrage_g fireBarrage_hit1-2 fireBarrage_k fireBarrage_r fireBarrage_signal fireBarrage_w flameCarnival flameCarnival_fire grenadeCluster_fire kingKaiser_create mine1-4 mineWalker_ring missile_fire missileBase mortarShot_fire napalm napalm_ring nAttack_fire skyDrill skyDrill_ring skyShaker_ring stunGrenade stunMine1-4 superDig_dust synchroMole timeNuke1-4 timeNuke_explosion warCapital warCapital_fire warMissile",
    hits: "bazooka cartBomb chopper grenadeCluster megaDrill megaPunch mine missile mortarShot napalm nAttack rollerMachine sawMachine skyDrill smartShell stunGrenade stunMine warMissile",
  },
  chm: {
    plain:
      "allBugSlayer_hit allElementalSlayer_hit allMachineSlayer_hit allSlain_hit allTailSlayer_hit blend bugSlayer_eye campFire1-2 cAttack_fire cAttack_ring1-2 clearArrow criticalPlus_hit doubleStrider_left doubleStrider_right elementalSlayer_eye finalEntrapment machineSlayer_eye markOfSlayer_hit nAttack nAttack_hit needlePrison needlePrison_arrow quickFire_fire rightStride_fire rustyDecay tailSlayer_eye tent_destroy tent_heal tormentRain_fire venomShock zephyrLore_ring",
    hits: "nAttack",
  },
  bat: {
    plain:
      "bloodCarnage_ring castEffect castEffect_illusion castRing_illusion charm_hit corruption_hit demonGaze_hit doom_hit drainLife drainLife_charge dreamDazzle_hit echoes echoes_hit guardian guardian_blade illusion_dust illusion_ring massCast mindControl_ring mirageOrb nAttack nefariousWhip_hit nightmare_ring paranoia_hit phantasmBlast_hit phantomBane_hit shadowGaze_hit shatteringDream_hit soulEater_hit swap_hit switch_hit",
    hits: "cAttack guardian nAttack",
  },
  pnd: {
    plain: "ashuraFist auraField_ring cAttack_ring heavenBreath_ring psalmOfEnergy_ring sacredSage_ring",
    hits: "climbingCliff crushingMonolith fuujinKen heavenPalm lotusPalm mysticSage nAttack nAttack1-2 pummel qiStrike raijinKen risingDragon risingVortex rushingFalcon safeGuard threeStep tigerPounce towerRush waterCrane waterMonkey",
  },
  bsn: {
    plain:
      "calamityHammer_fire cAttack1_dust cAttack2_dust holdCharge_fire overSwing_ring solidCharge_ring spinHack_ring stunningGround_ring",
    hits: "knockDown magmaClutter nAttack powerCleave powerHammer",
  },
  whl: {
    plain:
      "bubbleBurst flyingShield homingShield javelin kingdomKnight1-2 roundTable_ring seaAegis_ring shield shieldBash_ring shieldReflect",
    hits: "flyingShield gobbleUp nAttack shieldBash shieldRush swallow wallPuncture",
  },
};

export const otherEffects: Readonly<Record<string, string>> = {
  special:
    "bomb1-6 boostEraser boostEraser_hit fireCracker fireSeal firework1-4 firework5_oskerin frostBucket heal1 iceBucket krathong1-3 krathongCoin paperPlane partyPopper skyLantern1-2 useDesert useDrink useElixir1-3 useFood usePotion1-3 useRaffle1-4 useSalve1-3 useTonic1-3 warFlag1-4 waterBall waterBall_hit whiteDove windSeal",
  status:
    "bless burn coma enrage1-5 flameOfReggu frost giantLock inferno_hit nemesisLarva plague poison sleep spiritOfWind",
  pet: "miniBubble_hit miniChaosRay miniCrystalDrop miniEarthQuake miniFan_hit miniLightning miniMeteora miniMultiStrike miniPunch_hit miniThornStrike smallAwareness smallIceField",
  "mount:KrathongMount": "wave_ring",
  "mount:DiduVizezu": "create_ring nAttack_fire nAttack_fx nAttack_hit",
  "mount:DeathMount": "float_ring jump_ring",
  "mount:CaravanMupoMount":
    "hpPotion_hit mpPotion_hit potion_hpPotion1 potion_mpPotion1 potion_ring potion_spPotion1 spPotion_hit",
  "body:GallonBot": "drill drill_hit gallonMissile_fire gallonMissile_hit nAttack_hit",
  "body:Annonite": "nAttack_fire nAttack_hit swimBoost",
  "body:FireGod_gm":
    "fieldOfFire_hit fieldOfFire_ring fireStorm_ring inferno_ring nAttack_hit phoenixStrike_fire phoenixStrike_ring",
  "body:WindGod_gm": "cyclone_ring spiritOfWind_ring windTwister windWarp_hit windWarp_ring",
  missions: "millDust leverSpark PirateCannon_fire",
};

/** Fields that monsters' data names, by monster class; all of them show the same few effects. */
export const monsterFields: Readonly<Record<string, string>> = {
  GuardTower:
    "towerLight1 towerLight2 towerStrike towerPowerStrike towerPower_ring towerBreak_ring towerBarrier_ring towerFreeze_ring",
  FrostTower: "frostStrike_fire frostStrike_hit",
  VictoryTower: "victoryStrike_fire victoryStrike_hit",
  VictoryCore: "deadEffect",
  StingDune: "deadEffect",
  LightGate: "auraOfLight",
  GenesisSeed: "create_ring explode_ring destroy_ring",
  ShadowCrystal: "createEffect destroyEffect",
  AutoGallonGun: "nAttack",
  HammerStone: "stoneHammer",
  FireBot: "fireWall",
  Phoenix: "summon_ring skyCrimson_dust",
  Ja: "summon_ring",
  Gaos: "summon_ring",
  Gadina: "summonEffect planetBreaker1 planetBreaker2",
  YardBug: "biteFx spitFx",
  PebblitKing: "slam_ring warning_ring",
  KingRodinia: "stoneHammer",
};

/** The same classes' effects that are asked for by plain name. */
export const monsterEffects: Readonly<Record<string, string>> = {
  KingKaiser: "kaiser_box kaiserBeam kaiserBeam_charge kaiserMissile kaiserMissile_hit nAttack_hit",
  Phoenix: "skyCrimson_hit fireball_fire",
  Gadina: "nAttack_hit4",
  Ja: "suicideBomb_hit",
};

/** "mine1-4 bleed" gives mine1, mine2, mine3, mine4 and bleed. */
export const expand = (text: string): string[] =>
  text.split(" ").flatMap((word) => {
    const [, stem = "", from, to] = /^(.*?)(\d+)-(\d+)$/.exec(word) ?? [];
    if (!from || !to) return word ? [word] : [];
    return Array.from({ length: Number(to) - Number(from) + 1 }, (_, i) => `${stem}${Number(from) + i}`);
  });
