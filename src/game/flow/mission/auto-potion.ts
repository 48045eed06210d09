// The auto battle drinks: the first thing in the bag that fills the pool and that the player lets it have.
import { isFoodKind } from "../../../combat/items/item-payloads";
import { consumableEffect } from "../../../combat/rules/consumables";
import { numberOr, ownValue } from "../../../core/read";
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { isItemLocked } from "../../../net/lists/item-locks";
import type { Pool } from "../../mission/types";
import { itemName } from "../../rules/items/item-traits";
import type { BagEntry } from "../../rules/items/items";
import type { ItemRecord } from "../../rules/static-data";
import { useBagItem } from "../character/use-bag-item";
import type { Client } from "../client";

/** "later" when he has one and is too busy to drink it. */
export function autoPotion(client: Client, pool: Pool): "now" | "later" | "none" {
  const { game, state } = client;
  const items = game.data?.items ?? {};

  function serves(entry: BagEntry, item: ItemRecord, wanted: Pool): boolean {
    const effect = consumableEffect(entry.code, item);
    if (!effect || isItemLocked(entry)) return false;
    if ((item.price ?? 0) < 0 && !Settings.autoJilItems) return false;
    if (isFoodKind(item.cType ?? "") && !Settings.autoFood) return false;
    return Boolean(wanted === "ko" ? numberOr(item["ko"]) > 0 : effect[wanted] || effect[`${wanted}Pct`]);
  }

  /** Also what still has to cool down. A tonic is only for a friend who is selected, and he has his foe. */
  const listFor = (wanted: Pool) =>
    game.bag.flatMap((entry) => {
      const item = ownValue(items, entry.code);
      if (!item || !serves(entry, item, wanted)) return [];
      const check = state.mission?.itemCheck(entry.code, item);
      return check?.suits ? { entry, item, left: check.left } : [];
    });

  // Items of a kind share one cooldown, and a wound doesn't wait for it. That of salves is over at once.
  const heals = pool !== "hp" && Settings.autoHp > 0 ? listFor("hp") : [];
  const kept = new Set(heals.map(({ item }) => item.cType));
  kept.delete("salve");
  const choices = listFor(pool).filter(({ item, left }) => left <= 0 && !kept.has(item.cType));
  const entry = choices.find((one) => state.mission?.itemReady(one.entry.code, one.item))?.entry;
  if (!entry) return choices.length > 0 ? "later" : "none";
  useBagItem(client, entry);
  const used = { item: itemName(items, entry.code), pool: pool.toUpperCase() };
  client.chat?.system(translate("[ออโต้] ใช้ {item} ({pool})", used));
  return "now";
}
