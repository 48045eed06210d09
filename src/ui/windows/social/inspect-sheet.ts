// What another player's stats, weight and speed come to, from what can be seen of him.
import { sum } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import { eachStat, type Stats } from "../../../game/rules/characters/characters";
import { isRaceCode, Races } from "../../../game/rules/characters/races";
import { splitCodes } from "../../../game/rules/items/items";
import type { ItemTable } from "../../../game/rules/static-data";
import type { InspectRecord } from "../../../net/session/session-social";

export function inspectSheet(
  record: Pick<InspectRecord, "race" | "stats" | "equipment" | "bag">,
  items: ItemTable,
): { gear: Stats; weight: number; speed: number } {
  const { race, stats } = record;
  // A code that the table lacks becomes an empty item, so it adds nothing to stats or weight
  // instead of failing.
  const worn = splitCodes(record.equipment).map((code) => ownValue(items, code) ?? {});
  const gear = eachStat((key) => sum(worn.map((item) => item.stats?.[key] ?? 0)));
  // An unknown race weighs as much as wlf.
  const weight =
    Races[isRaceCode(race) ? race : "wlf"].weight +
    sum(worn.map((item) => item.weight ?? 0)) +
    0.5 * record.bag;
  // Uses the weight before it is rounded down, and one below zero counts as zero. Agility 22 + 3
  // at weight 35 gives (400 + 50 - 140) / 10 = 31, so 3.1.
  const speed = Math.floor((400 + 2 * (stats.agi + gear.agi) - 4 * Math.max(weight, 0)) / 10) / 10;
  return { gear, weight: Math.floor(weight), speed };
}
