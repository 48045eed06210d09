// What each skill needs before it may be cast, and the words with which it is refused.
import type { Vector3 } from "three";
import { ownValue } from "../../core/read";
import { translate } from "../../core/text";
import type { BuffState } from "../buffs/types";
import { passives as bat } from "../races/bat/passives";
import { passives as chameleon } from "../races/chameleon/passives";
import { passives as panda } from "../races/panda/passives";
import { passives as rabbit } from "../races/rabbit/passives";
import { flatDist } from "../space/shapes";

/** The selected target, as the conditions see it. */
export interface TargetCheckContext {
  readonly self: boolean;
  readonly player: boolean;
  readonly hero: boolean;
  readonly ally: boolean;
  readonly dead: boolean;
  /** Knocked down. */
  readonly ko: boolean;
  readonly deadFor: number;
  /** 1 for players; 4 is a machine, 6 a structure. */
  readonly race: number;
  readonly flying: boolean;
  /** To the edge of its body. */
  readonly dist: number;
  readonly pos?: Readonly<Vector3>;
  readonly noForce?: boolean;
  status(name: string): boolean;
}

export interface SkillCheckContext extends BuffState {
  readonly hp: number;
  readonly maxHp: number;
  readonly mp: number;
  readonly sp: number;
  /** Of the skill that is cast. */
  readonly lv: number;
  readonly pos: Readonly<Vector3>;
  readonly now: number;
  readonly gil: number;
  readonly t: TargetCheckContext | null;
  readonly marks: {
    readonly grand: Readonly<Vector3> | null;
    readonly nuke: { readonly until: number } | null;
    readonly cage: (Readonly<Vector3> & { readonly until: number }) | null;
    readonly swallowUntil: number;
  };
  /** How many allies stand. */
  readonly allies: number;
  bag(code: string): number;
  has(skill: number): boolean;
  status(name: string): number;
  passive(name: string): number;
}

/** Refused, and the cost is taken all the same. */
interface PaidRefusal {
  readonly text: string | null;
  readonly pay: true;
}

export type Refusal = string | PaidRefusal | null;
/** Anything falsy allows the skill, so that a condition and its text can be joined by `&&`. */
type Check = (c: SkillCheckContext) => Refusal | false | undefined;

const machine = 4;
const structure = 6;

const paid = (text: string | null): PaidRefusal => ({ text, pay: true });

export const notEnoughMoneyText = translate("เงินไม่พอ");
const tooFar = translate("เป้าหมายอยู่ไกลเกินไป");
const notThisTarget = translate("ใช้กับเป้าหมายนี้ไม่ได้");
const playersOnly = translate("ใช้ได้กับผู้เล่นเท่านั้น");

/** A check that passes without a target, and when the player targets himself. */
const other =
  (check: (t: TargetCheckContext, c: SkillCheckContext) => ReturnType<Check>): Check =>
  (c) =>
    c.t && !c.t.self && check(c.t, c);

const distanceTo = (t: TargetCheckContext, c: SkillCheckContext): number =>
  t.pos ? flatDist(c.pos, t.pos) : t.dist;

const targetKindCheck =
  (name: string): Check =>
  ({ t }) =>
    t &&
    ((t.self && paid(translate("ใช้ {name} กับตัวเองไม่ได้", { name }))) ||
      (t.race === machine && paid(translate("ใช้ {name} กับเครื่องจักรไม่ได้", { name }))) ||
      (t.race === structure && paid(translate("ใช้ {name} กับสิ่งก่อสร้างไม่ได้", { name }))));

const tooFarCheck = (limit: number, perFarReach = 0, refusal: Refusal = tooFar): Check =>
  other((t, c) => distanceTo(t, c) >= limit + perFarReach * c.passive("farReach") && refusal);

const downedTargetCheck = other((t) => {
  if (t.race === structure || t.flying) return notThisTarget;
  return !t.ko && translate("ใช้ได้กับคู่ต่อสู้ที่ล้มอยู่เท่านั้น");
});

const summonedModelCheck =
  (wanted: string, text: string): Check =>
  (c) =>
    !c.summons.some(({ owned, hp, model }) => owned && hp > 0 && model === wanted) && text;

const titanFormBlock =
  (name: string): Check =>
  (c) =>
    c.status("titanForm") > 0 && translate("ใช้ {name} ระหว่าง Titan Form ไม่ได้", { name });

const needsItem =
  (code: string, text: string): Check =>
  (c) =>
    c.bag(code) < 1 && text;

const needsIllusion =
  (text: string): Check =>
  (c) =>
    !c.summons.some(({ name }) => name === "illusion") && text;

const livingOnly = (text: string): Check =>
  other((t) => (t.race === structure || t.race === machine) && text);

export const shotDiscountSteps = (has: (skill: number) => boolean): number =>
  has(rabbit.haggler) ? rabbit.bargain.filter((id) => has(id)).length : 0;

const spTier = (sp: number): 0 | 1 | 2 => (sp < 35 ? 0 : sp < 65 ? 1 : 2);

/** In whole numbers: 1000 x (1 - 0.4) would round up to 601. */
const lacksGil = (c: SkillCheckContext, price: number): string | false =>
  c.gil < Math.ceil((price * (10 - shotDiscountSteps(c.has))) / 10) && notEnoughMoneyText;

const diamondShot: Check = (c) => {
  if (!c.t) return paid(null);
  return lacksGil(c, 1000) || (!c.t.self && c.t.player && translate("ใช้ Diamond Shot กับผู้เล่นไม่ได้"));
};

const contract: Check = (c) => {
  let contracts = 0;
  for (const { name, model } of c.summons)
    if (name === "contract") contracts += model === "LightGolem" ? 2 : 1;
  if (contracts > 6) return paid(translate("ทำสัญญามากเกินไป"));
  const price = ([400, 1200, 6000] as const)[spTier(c.sp)];
  return c.gil < (c.has(rabbit.haggler) ? (price * 6) / 10 : price) && notEnoughMoneyText;
};

const grandCross: Check = ({ marks: { grand }, pos }) => {
  if (!grand) return translate("ต้องใช้ Cross Break ก่อน (ไม่พบเครื่องหมาย Grand Cross)");
  return flatDist(pos, grand) > 30 && translate("อยู่ไกลจากเครื่องหมาย Grand Cross เกินไป");
};

const summonSoul: Check = ({ t, summons }) => {
  if (!t) return null;
  if (!summons.some(({ owned }) => owned)) return translate("สกิลนี้ต้องมีสัตว์อัญเชิญ");
  return !t.player && playersOnly;
};

const revive: Check = ({ t }) => {
  if (!t) return null;
  if (t.self || !t.dead) return translate("ชุบชีวิตได้เฉพาะเป้าหมายที่ตายแล้ว");
  if (!t.player) return translate("ชุบชีวิตได้เฉพาะผู้เล่น");
  if (t.deadFor < 5) return translate("ต้องรอ 5 วินาทีก่อนชุบชีวิต");
  return !t.ally && translate("ชุบชีวิตศัตรูไม่ได้");
};

const sealSpacing: Check = (c) =>
  c.seals.slice(-3).some((seal) => seal.distanceTo(c.pos) < 12) && translate("วางตราใกล้ตราอื่นเกินไป");

const gyroSpacing: Check = (c) =>
  c.summons.some(
    ({ hp, model, pos }) => hp > 0 && /^AutoGyroGun\d/.test(model ?? "") && flatDist(pos, c.pos) < 5,
  ) && "Cannot create close to another AutoGyroGun";

const advanceRepair: Check = ({ t }) => {
  if (!t) return null;
  if (t.race !== machine && t.race !== structure) return "Can only target robot and structure.";
  return t.dist >= 2 && "Target too far";
};

const tormentRain: Check = ({ marks: { cage }, now, pos }) => {
  if (!cage || cage.until <= now) return translate("ต้องใช้ Final Entrapment ก่อน");
  return flatDist(pos, cage) >= 40 && translate("อยู่ไกลจาก Final Entrapment เกินไป");
};

const campFire: Check = (c) => {
  if (c.bag("m_flt1") < 1) return translate("ต้องมี Flint Kit");
  const near = c.fields.some(({ name, pos }) => name === "campFire" && flatDist(pos, c.pos) < 14);
  return near && translate("สร้างใกล้กองไฟอื่นเกินไป");
};

const mirageOrb: Check = (c) => {
  const spot = (c.has(bat.distantOrb) && c.t && !c.t.self && c.t.pos) || c.pos;
  const near = c.fields.some(({ name, pos }) => name === "mirageOrb" && pos.distanceTo(spot) < 6);
  return near && translate("สร้างใกล้ Mirage Orb อื่นเกินไป");
};

const swap = other((t, c) => {
  if (t.noForce) return translate("สลับที่กับเป้าหมายนี้ไม่ได้");
  return t.pos && flatDist(c.pos, t.pos) >= 32 && tooFar;
});

const windWalker = other(
  (t, c) =>
    c.has(panda.windWalker) &&
    (t.pos?.distanceTo(c.pos) ?? t.dist) > 16 &&
    translate("ไกลเกินกว่าจะใช้ Wind Walker"),
);

const phoenix = summonedModelCheck("Phoenix4", translate("สกิลนี้ต้องมี Phoenix ระดับ 4"));
const gadina = summonedModelCheck("Gadina4", translate("สกิลนี้ต้องมี Gadina ระดับ 4"));
const stride = tooFarCheck(18, 4, paid("Target too far"));
const needsShield: Check = (c) => c.status("noShield") > 0 && "Whale has no shield!";

/** By the skill's code without the digits at its end. */
// biome-ignore format: one skill a line
const skillChecks: Readonly<Record<string, Check>> = {
  rab_immuneShot:        targetKindCheck("Immune Shot"),
  rab_boostShot:         targetKindCheck("Boost Shot"),
  rab_heatShot:          targetKindCheck("Heat Shot"),
  rab_lifeShot:          targetKindCheck("Life Shot"),
  rab_gilShot:           (c) => c.t && lacksGil(c, c.lv),
  rab_millionaire:       (c) => lacksGil(c, 250 * c.lv),
  rab_diamondShot:       diamondShot,
  rab_contract:          contract,
  "rab_truceTrading&Co": other((t) => (t.player && translate("ใช้ Truce Trading กับผู้เล่นไม่ได้")) || (t.race === structure && translate("ใช้ Truce Trading กับสิ่งก่อสร้างไม่ได้"))),
  rab_shootingArray:     tooFarCheck(20),

  wlf_secondWind:        (c) => c.hp >= 0.25 * c.maxHp && translate("ใช้ Second Wind ได้เมื่อ HP ต่ำกว่า 1/4"),
  wlf_grandCross:        grandCross,
  wlf_artBreaker:        other((t) => t.dist > 30 && tooFar),

  cat_luckyCard:         tooFarCheck(20),
  cat_flyingDagger:      tooFarCheck(20),
  cat_disarm:            tooFarCheck(20),
  cat_bleed:             tooFarCheck(20),
  cat_twoPair:           ({ t }) => t?.self && translate("ใช้กับตัวเองไม่ได้"),
  cat_heartRipper:       downedTargetCheck,
  cat_finishingBlow:     downedTargetCheck,
  cat_swiftPace:         other((t) => (t.race === structure || t.flying) && notThisTarget),

  mnk_skyCrimson:        phoenix,
  mnk_blazingArrow:      phoenix,
  mnk_instantBlaze:      phoenix,
  mnk_fireAvatar:        phoenix,
  mnk_planetBreaker:     gadina,
  mnk_titanicEarthPulse: gadina,
  mnk_earthGuard:        gadina,
  mnk_earthForm:         gadina,
  mnk_lavu:              (c) => !c.summons.some(({ owned, name }) => owned && (name === "gadina" || name === "buiten")) && translate("Lavu ต้องสังเวย Gadina หรือ Buiten"),
  mnk_summonSoul:        summonSoul,
  mnk_volcanicEruption:  other((t) => t.race !== structure && t.flying && translate("ใช้ได้กับเป้าหมายบนพื้นเท่านั้น")),
  mnk_summonGaos:        needsItem("m_spo5", translate("ต้องมี Volcanic Heart")),

  pgn_snowBall:          other((t) => !t.status("snowMan") && translate("ใช้ได้กับตุ๊กตาหิมะเท่านั้น")),

  shp_revive:            revive,
  shp_sealOfDefense:     sealSpacing,
  shp_sealOfAttack:      sealSpacing,
  shp_edenSanctuary:     (c) => !c.combo && translate("ต้องวางตราก่อน"),

  mol_detonate:          ({ marks: { nuke }, now }) => (!nuke || nuke.until <= now) && "Cannot find TimeNuke to detonate",
  mol_autoGyroGun:       gyroSpacing,
  mol_kingKaiser:        needsItem("m_kbt1", translate("ต้องมี Kaiser Battery")),
  mol_advanceRepair:     advanceRepair,

  chm_quickFire:         tooFarCheck(18, 4),
  chm_leftStride:        stride,
  chm_rightStride:       stride,
  chm_venomShock:        ({ t }) => !t && paid(null),
  chm_machineSlayer:     tooFarCheck(24, 4),
  chm_elementalSlayer:   tooFarCheck(24, 4),
  chm_tailSlayer:        tooFarCheck(24, 4),
  chm_bugSlayer:         tooFarCheck(24, 4),
  chm_perfectBlend:      (c) => c.status("immunity") > 0 && translate("ใช้ Perfect Blend ระหว่างอมตะไม่ได้"),
  chm_fatalStrike:       (c) => c.status("immunity") >= c.lv + (c.has(chameleon.deadlyAim) ? 1 : 0) && translate("ใส่ Fatal Strike ระหว่างอมตะไม่ได้"),
  chm_tormentRain:       tormentRain,
  chm_campFire:          campFire,
  chm_tent:              needsItem("m_fab14", translate("ต้องมี Canvas")),

  bat_mirageOrb:         mirageOrb,
  bat_switch:            needsIllusion(translate("ไม่มีร่างแยกให้สลับที่")),
  bat_shadowSacrifice:   needsIllusion(translate("ต้องมีร่างแยกเงา")),
  bat_swap:              swap,
  bat_charm:             livingOnly(translate("เป้าหมายนี้ถูกยั่วยวนไม่ได้")),
  bat_mindControl:       livingOnly(translate("เป้าหมายนี้ถูกควบคุมจิตไม่ได้")),
  bat_mimic:             other((t) => t.race === structure && translate("เลียนแบบสิ่งก่อสร้างไม่ได้")),
  bat_darkStalker:       other((t) => !t.hero && playersOnly),
  bat_blackServant:      other((t) => !(t.hero && t.player && t.dead) && translate("ใช้ได้กับผู้เล่นที่ตายแล้วเท่านั้น")),

  pnd_stasisBlow:        windWalker,
  pnd_deathBlow:         windWalker,
  pnd_spTransfer:        ({ t }) => t?.self && translate("ใช้ SP Transfer กับตัวเองไม่ได้"),

  bsn_enrage:            titanFormBlock("Enrage"),
  bsn_overPower:         titanFormBlock("Over Power"),
  bsn_titanForm:         (c) => c.status("overPower") > 0 && translate("ใช้ Titan Form ระหว่าง Over Power ไม่ได้"),
  bsn_instantRush:       other((t, c) => distanceTo(t, c) <= 12 && translate("เป้าหมายอยู่ใกล้เกินไป")),

  whl_swallow:           other((_, c) => c.marks.swallowUntil > c.now && "Cannot use swallow: mouth is full!"),
  whl_gobbleUp:          (c) => c.marks.swallowUntil <= c.now && "Cannot use gobbleUp: mouth is empty!",
  whl_callToArm:         (c) => c.allies === 0 && "Cannot find ally target",
  whl_shieldRush:        needsShield,
  whl_flyingShield:      needsShield,
};

/** Forms in which a race casts nothing. */
const blockingForms = [
  ["mnk_", "fireAvatar", "Cannot use skill with Phoenix Armor"],
  ["mnk_", "earthForm", "Cannot use skill with Gadina Armor"],
  ["pgn_", "cosmicRift", "Cannot use skill with cosmicRift"],
] as const;

export const codeStem = (code: string): string => code.replace(/\d+$/, "");

/** Null when the skill may be cast. */
export function skillRefusal(code: string, context: SkillCheckContext): Refusal {
  for (const [prefix, status, text] of blockingForms)
    if (code.startsWith(prefix) && context.status(status) > 0) return text;
  const refusal = ownValue(skillChecks, codeStem(code))?.(context) || null;
  return typeof refusal === "string" && code.startsWith("bsn_") ? paid(refusal) : refusal;
}
