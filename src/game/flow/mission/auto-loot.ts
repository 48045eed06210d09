// What the auto battle picks from a mission's loot, and in what order.
import { ownValue } from "../../../core/read";
import { Settings } from "../../../core/settings";
import { isLootKept, isLootSkipped } from "../../../net/lists/loot-filter";
import type { AutoPickRules } from "../../../ui/windows/result/types";
import { questItems } from "../../rules/quests/quest-records";
import type { GameRecord } from "../client";

type Holder = Pick<GameRecord, "data"> & { readonly quest?: { readonly id: number } };

const questRank = 1e9;
const keptRank = 1e8;
const gilPerJil = 10;

function isQuestRequestItem({ data, quest }: Holder, code: string): boolean {
  const record = ownValue(data?.quests ?? {}, Math.abs(quest?.id ?? 0));
  return [record?.["request"], record?.["request2"]].flatMap(questItems).some((item) => item.code === code);
}

/** Why an item is left lying; null when it isn't. */
export function lootRule(game: Holder, code: string): ReturnType<AutoPickRules["why"]> {
  if (isQuestRequestItem(game, code)) return null;
  if (isLootSkipped(code)) return "never";
  if (isLootKept(code)) return null;
  if (Settings.lootOnly) return "only";
  const kind = ownValue(game.data?.items ?? {}, code)?.cType ?? "";
  return Settings.autoValuable && !/^(equip|recipe|mount)/.test(kind) ? "valuable" : null;
}

export function lootRank(game: Holder, code: string): number | null {
  if (isQuestRequestItem(game, code)) return questRank;
  if (lootRule(game, code)) return null;
  const price = ownValue(game.data?.items ?? {}, code)?.price ?? 0;
  return (isLootKept(code) ? keptRank : 0) + (price < 0 ? -gilPerJil * price : price);
}
