// What food, potions and their like give the player who uses them.
import { type Random, randomInt } from "../../core/random";
import { numberOr, textOr } from "../../core/read";
import { StatKeys } from "../../game/rules/characters/characters";
import type { ItemRecord } from "../../game/rules/static-data";
import type { SupportPayload } from "../buffs/payloads";
import { passives as whale } from "../races/whale/passives";
import { consumableEffect } from "../rules/consumables";
import { makeStatus, type StatusRecord } from "../rules/status-record";
import { statusModifiers } from "../rules/status-table";
import { codeFamily, lastDigit } from "./item-cooldowns";
import type { ItemUseState } from "./types";

export type ItemStatus = readonly [name: string, level: number, seconds: number, value: number];

/** The use effect of each kind of food. */
const foodUseEffects: ReadonlyMap<string, number> = new Map([
  ["food", 24],
  ["desert", 25],
  ["drink", 26],
]);

// biome-ignore format: an effect a line
const consumableUseEffects: ReadonlyMap<string, number> = new Map([
  ["f_hpp", 11], ["f_lbs", 11], ["f_hpb", 11], ["f_kob", 11],
  ["f_mpp", 12], ["f_mbs", 12], ["f_mpb", 12], ["f_htb", 12],
  ["f_spp", 13], ["f_sbs", 13], ["f_spb", 13], ["f_rmb", 13], ["f_stb", 13],
  ["f_qhp", 14],
  ["f_qmp", 15],
  ["f_qsp", 16],
]);

export const isFoodKind = (kind: string): boolean => foodUseEffects.has(kind);

export const consumableFx = (code: string, kind: string): number | undefined =>
  foodUseEffects.get(kind) ?? consumableUseEffects.get(codeFamily(code));

/** Food writes "name%level%seconds%value", everything else "name2%seconds%value". */
export function parseItemStatus(status: string | null | undefined, food: boolean): ItemStatus | null {
  if (!status || status === "none") return null;
  const [first = "", ...rest] = status.split("%");
  const field = (i: number, usual: number): number => numberOr(Number(rest[i])) || usual;
  if (food) return [first, field(0, 1), field(1, 60), field(2, 0)];
  return /\d$/.test(first) ? [first.slice(0, -1), lastDigit(first), field(0, 30), field(1, 0)] : null;
}

export function buffFromTuple(
  [name, lv, time, value]: ItemStatus,
  code = "",
  item: ItemRecord | null = null,
): StatusRecord | null {
  if (name === "hpRegen") return { name, lv, time, regen: { hp: value, every: 2, first: 0.5 } };
  if (name === "mpRegen") return { name, lv, time, regen: { mp: value, every: 2, first: 0.5 } };
  if (statusModifiers.has(name)) return makeStatus(name, lv, time, value);
  if (name === "immunity" || name === "cleanse") return { name, lv, time };
  const buff = consumableEffect(code, item)?.buff;
  return buff ? { ...buff, name, lv, time } : null;
}

const surprises = ["autoLife", "immunity", "boost", "heat"] as const;
const statBuffTime = 120;

/** HP, MP and SP of the item; three families count from the player's own pools. */
function poolsOf(code: string, item: ItemRecord, state: ItemUseState): [hp: number, mp: number, sp: number] {
  const family = codeFamily(code);
  const digit = lastDigit(code);
  return [
    family === "f_hpb" ? Math.floor(0.2 * digit * state.maxHp) : numberOr(item["hp"]),
    family === "f_mpb" ? Math.floor(0.2 * digit * state.maxMp) : numberOr(item["mp"]),
    family === "f_spb" ? Math.max(Math.floor(20 * digit - state.sp), 0) : numberOr(item["sp"]),
  ];
}

export function consumablePayload(
  code: string,
  item: ItemRecord,
  state: ItemUseState,
  random: Random,
): SupportPayload {
  const food = isFoodKind(item.cType ?? "");
  // A whale makes more of a meal.
  const relishes = (skill: number): boolean => food && state.race === "whl" && state.has(skill);
  const times = 1 + 0.5 * whale.bigEater.filter(relishes).length;
  const [moreHp, moreMp, moreSp] = relishes(whale.gourmet) ? [100, 40, 10] : [0, 0, 0];
  const scaled = (amount: number, more = 0): number => Math.trunc(times * amount + more);

  const [hp, mp, sp] = poolsOf(code, item, state);
  const ko = numberOr(item["ko"]);
  const status = parseItemStatus(textOr(item["status"]), food);
  const surprise = codeFamily(code) === "f_stb" && surprises[randomInt(0, surprises.length - 1, random)];
  const buffs = [
    ...StatKeys.map((key) => {
      const value = item.stats?.[key] ?? 0;
      return value > 0 && makeStatus(`${key}Up`, 1, scaled(statBuffTime), scaled(value));
    }),
    status && buffFromTuple(status, code, item),
    surprise && buffFromTuple([surprise, 2, 30, 0]),
  ].filter((buff) => !!buff);
  const cure = textOr(item["cure"]) || "none";
  return {
    ...(Math.max(hp, mp, sp, ko) > 0 && {
      heal: scaled(hp, moreHp),
      mp: scaled(mp, moreMp),
      sp: scaled(sp, moreSp),
      ko: scaled(ko),
    }),
    ...(buffs.length > 0 && { buffs }),
    ...(cure !== "none" && { cure }),
  };
}
