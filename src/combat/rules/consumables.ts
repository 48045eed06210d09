// What using an item does: which pools it fills, and which status it gives.
import { numberOr } from "../../core/read";
import { eachStat } from "../../game/rules/characters/characters";
import type { ItemRecord } from "../../game/rules/static-data";
import type { StatusRecord } from "./status-record";

/** Kinds of items that act on the world, not on the player. */
const toolItemTypes: ReadonlySet<string> = new Set(["firework", "camera", "bucket", "krathong"]);

// biome-ignore format: a list of words
const usableKinds: ReadonlySet<string> = new Set([
  "potion", "drug", "boost", "elixir", "tonic", "salve", "bomb", "flag", "food", "drink", "desert", "prize",
  "special", "key",
]);

export interface ConsumableEffect {
  hp?: number;
  mp?: number;
  sp?: number;
  /** Per cent of the maximum. */
  hpPct?: number;
  mpPct?: number;
  spPct?: number;
  buff?: StatusRecord;
}

/** Each pool with its share of the maximum, which only the description tells. */
const pools = [
  ["hp", "hpPct", /\((\d+)% hp\)/i],
  ["mp", "mpPct", /\((\d+)% mp\)/i],
  ["sp", "spPct", /\((\d+)% sp\)/i],
] as const;

export const isUsableItem = (item: ItemRecord | null | undefined): item is ItemRecord =>
  typeof item?.cType === "string" && (usableKinds.has(item.cType) || toolItemTypes.has(item.cType));

/** The number that the pattern's first group finds in the text, or null. */
function matchNumber(pattern: RegExp, text: string | null | undefined): number | null {
  const found = pattern.exec(text ?? "")?.[1];
  return found === undefined ? null : Number(found);
}

/** Reads "name2%60": the name with its level, then fields of which the last is the time. */
function statusBuff(text: string): StatusRecord | null {
  const [name = "", ...fields] = text.split("%");
  const time = Number(fields.at(-1)) || 30;
  const level = matchNumber(/(\d+)$/, name) ?? (Number(fields[0]) || 1);
  switch (name.replace(/\d+$/, "")) {
    case "lifeBoost":
      return { name, time, maxHp: 400 * level };
    case "speedBoost":
      return { name, time, speedFloor: 4 + level };
    case "bless":
      return { name: "bless", time: 30, stats: eachStat(() => 4 + 4 * level) };
    case "invisible":
      return { name, time, hide: true };
    case "magicBoost":
    case "noKo":
    case "noHate":
      return { name, time };
    case "poison":
      return { name: "poison", time: 10, bad: true, regen: { hpPct: -2, every: 1 } };
    case "sleep":
      return { name: "sleep", time: 3, bad: true, root: true };
    default:
      return null;
  }
}

/** Items whose data does not tell what they do. */
const fullShare: ReadonlyMap<string, number> = new Map([
  ["f_exl1", 100],
  ["f_ton1", 30],
]);
const resilienceItems: ReadonlySet<string> = new Set(["f_exl2", "f_ton2"]);

/** What the item does, or null when it is not for use. */
export function consumableEffect(code: string, item: ItemRecord | null | undefined): ConsumableEffect | null {
  if (!isUsableItem(item)) return null;
  const { des_en: description, stats, status } = item;
  const effect: ConsumableEffect = {};
  for (const [pool, part, pattern] of pools) {
    const amount = numberOr(item[pool]);
    if (amount !== 0) effect[pool] = amount;
    const share = fullShare.get(code) ?? matchNumber(pattern, description);
    if (share) effect[part] = share;
  }
  if (stats) effect.buff = { name: "food", time: 180, stats: { ...stats } };
  const buff = typeof status === "string" ? statusBuff(status) : null;
  if (buff) effect.buff = buff;
  if (resilienceItems.has(code))
    effect.buff = { name: "resilient", time: matchNumber(/\((\d+) sec\)/i, description) ?? 30 };
  return effect;
}
