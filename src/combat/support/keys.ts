// Which skills are cast by a support rule. The town's hotbar asks too, so the rules themselves are not in here.
import { ownValue } from "../../core/read";
import type { SkillRecord } from "../../game/rules/static-data";

/** By race, the skills' animation names. */
// biome-ignore format: one race a line
export const supportAnims = {
  rab: ["mix", "shake", "stickyGum", "acidicField", "rapidTrance", "mall", "healingField"],
  wlf: ["braveSpirit", "secondWind", "massResurrection", "darkEdge", "lunarEclipse", "holySword", "holyArmor"],
  cat: ["awareness", "fateDraw", "damageRoulette"],
  mnk: [
    "summonDefense", "summonAttack", "unsummon", "summonRelease", "instantCast", "phoenix", "ja", "runicFlame", "gadina",
    "buiten", "runicSand", "lavu", "instantBlaze", "earthGuard", "summonSoul", "fireAvatar", "earthForm", "summonGaos",
  ],
  pgn: [
    "doubleCast", "tripleCast", "dispell", "mpTransfer", "manaVortex", "novaFlare", "iceShield", "focusIntellect",
    "cosmicRift",
  ],
  shp: [
    "heal", "bless", "quickHeal", "allHeal", "pacify", "clear", "cleanse", "allCleanse", "revive", "revert", "illuminate",
    "feather", "allFeather", "seal", "repel", "reverse", "purifyingTear", "edenSanctuary",
  ],
  mol: [
    "reload", "bunker", "flameTurret", "synchroMole", "kingKaiser", "barrelBot", "autoGyroGun", "warCapital",
    "barrelCannon",
  ],
  chm: ["immunity", "perfectBlend", "trueInvisibility", "massInvisibility", "fatalStrike", "campFire", "bloodBurn"],
  bat: ["massCast", "guardianOfTheNight", "shadowSacrifice"],
  pnd: ["spTransfer", "comboLink"],
  bsn: ["enrage", "overPower", "ironShield", "diamondShield", "titanForm"],
  whl: [
    "honor", "12thKingdomKnight", "bubbleShield", "rejuvenate", "revitalize", "callToArm", "salvation", "bubbleBurst",
  ],
} as const;

/**
 * Both fields may be absent, so a partly filled record can be asked about; the functions below put
 * an empty string in place of a missing one.
 */
type Keyed = Pick<Partial<SkillRecord>, "code" | "anim">;

/**
 * The race is the part of the code before the first underscore: "pgn_dis2" gives "pgn". A code
 * without an underscore comes back whole.
 */
const raceOf = ({ code = "" }: Keyed): string => code.split("_")[0];

/**
 * Joins race and animation name with a colon, as in "pgn:dispell". The race is needed because a
 * name is listed under its race, and a record without an animation gives "pgn:".
 */
export const supportKey = (skill: Keyed): string => `${raceOf(skill)}:${skill.anim ?? ""}`;

/**
 * A missing mode counts as 0 and fails, which keeps out a passive that shares its animation name
 * with a cast skill. The name is looked up only in the list of the skill's own race, and a race
 * without a list gives false.
 */
export const isSupportSkill = (skill: Partial<SkillRecord> | null | undefined): boolean =>
  !!skill &&
  (skill.mode ?? 0) > 0 &&
  !!ownValue<readonly string[]>(supportAnims, raceOf(skill))?.includes(skill.anim ?? "");
