// Small rules that many support skills share.
import { clamp, percentOf } from "../../core/numbers";
import type { RaceCode } from "../../game/rules/characters/races";
import { passives as bison } from "../races/bison/passives";
import { sharedPassives } from "../races/passives";
import { passives as sheep } from "../races/sheep/passives";
import type { StatusRecord } from "../rules/status-record";
import type { SupportCastContext, SupportRule } from "./types";

export const defaultSupportRange = 12;

/** The mole's machines by animation name. Reloading makes more tiers ready the better it is learnt. */
// biome-ignore format: one tier a group
export const machineTiers: readonly (readonly string[])[] = [
  [
    "mine", "mortarShot", "bunker", "tnt1", "tnt2", "tnt3", "tnt4", "stunMine", "stunGrenade", "autoGyroGun", "barrelBot",
    "megaPunch", "megaHammer",
  ],
  ["flameTurret", "fireBarrage", "bombardment", "timeNuke", "detonate", "chopper", "missile", "synchroMole", "kingKaiser"],
  ["advanceRepair", "grenadeCluster", "napalm", "flameCarnival", "megaDrill", "barrelCannon", "warFactory", "warCapital"],
];

/** What a summon's boost multiplies. */
// biome-ignore format: a list of words
export const boostableStatKeys = ["hp", "mhp", "mp", "mmp", "atk", "def", "agi", "vit", "mag", "cha", "tal", "lck"] as const;

/** What a summon in a hero's shape is called among the monsters. */
export const summonHeroNames: Readonly<Partial<Record<RaceCode, string>>> = { bat: "Bat", whl: "Whale" };

/** For skills that the mission runs by itself, and that have a rule only to count as support. */
export const handledElsewhere = (who: SupportRule["who"]): SupportRule => ({ who, run: () => true });

/** The place, from 1, of the last of the passives that is learnt; 0 for none. */
export const passiveTier = (hero: { has(id: number): boolean }, ids: readonly number[]): number =>
  ids.findLastIndex((id) => hero.has(id)) + 1;

/** What a passive adds when it is learnt. */
export const bonus = ({ has }: Pick<SupportCastContext, "has">, id: number, amount = 1): number =>
  has(id) ? amount : 0;

/** A miss that costs what a use would. It fails the cast. */
export function payCost({ me, cost, mpCost, has }: SupportCastContext): false {
  me.setSp(me.sp - (has(sharedPassives.lightBreath) ? Math.floor(cost / 2) : cost));
  me.setMp(me.mp - (has(sharedPassives.clearMind) ? Math.ceil(0.8 * mpCost) : mpCost));
  return false;
}

/** The step is dropped when the skill's motion is cut off at its very start. */
export function runIfStillCasting(ctx: SupportCastContext, name: string, step: () => void): true {
  ctx.after(0.3, () => {
    if (ctx.command() === name) step();
  });
  return true;
}

/** The sheep's chance to cast for nothing. The mana comes first, and the cost is taken afterwards. */
export function freeCastRoll(ctx: SupportCastContext): void {
  const { me, mpCost, has } = ctx;
  const tier = passiveTier(ctx, sheep.freeCast);
  if (tier === 0 || !ctx.luck(12 * tier)) return;
  if (!ctx.provoked()) me.setMp(me.mp + (has(sheep.returnCast) ? Math.floor(1.25 * mpCost) : mpCost), true);
  ctx.fxAt(has(sheep.returnCast) ? "returnCast" : "freeCast", ctx.here(), "f");
}

/** Spends all skill points above the skill's cost, and gives the seconds that they buy. */
export function spendRestSp({ me, cost }: SupportCastContext): number {
  const rest = Math.max(0, me.sp - cost);
  me.setSp(cost, true);
  return Math.max(1, Math.floor(0.2 * rest));
}

export const cleanseSpec = ({ has }: SupportCastContext): StatusRecord =>
  has(sheep.pureWater) ? { name: "cleanse", lv: 5, time: 6 } : { name: "cleanse", lv: 4, time: 1 };

export const healPower = (ctx: SupportCastContext, amount: number): number =>
  ctx.tal(Math.trunc(percentOf(amount, 100 + 15 * passiveTier(ctx, sheep.healPower))));

/** What a gentle healer takes off the hate that his heal draws. */
export const healHate = (ctx: SupportCastContext, heal: number): number =>
  0 - Math.ceil(0.15 * heal * passiveTier(ctx, sheep.gentle));

/** The bison's two shields together make a better one. */
export function shieldUpgrade({ mine, has }: SupportCastContext, other: string): string | null {
  if (mine(other) <= 0) return null;
  return has(bison.greatFarGuard) ? "perfectArmor" : "perfectShield";
}

/** The numbers that the player reads in a description. Quoted names and level marks hold none. */
export function descriptionNumbers(text = ""): number[] {
  const plain = text.replace(/'[^']*'/g, "").replace(/lv\.?\s*\d+/gi, "");
  return (plain.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
}

/** The mana left after a fraction of the maximum is taken. Single precision decides some whole points. */
export function mpSapAmount(mp: number, maxMp: number, fraction: number): number {
  const { fround } = Math;
  return Math.trunc(clamp(fround(fround(mp) - fround(fround(fraction) * fround(maxMp))), 0, maxMp));
}
