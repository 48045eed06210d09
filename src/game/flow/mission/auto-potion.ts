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
import { useBagItem } from "../character/item-use";
import type { Client } from "../client";

/** "later" when he has one and is too busy to drink it. */
export function autoPotion(client: Client, pool: Pool): "now" | "later" | "none" {
  const { game, state } = client;
  const items = game.data?.items ?? {};

  function serves(entry: BagEntry): boolean {
    const item = ownValue(items, entry.code);
    const effect = item && consumableEffect(entry.code, item);
    if (!item || !effect || isItemLocked(entry)) return false;
    if ((item.price ?? 0) < 0 && !Settings.autoJilItems) return false;
    if (isFoodKind(item.cType ?? "") && !Settings.autoFood) return false;
    const fills = pool === "ko" ? numberOr(item["ko"]) > 0 : effect[pool] || effect[`${pool}Pct`];
    const { ok, left } = state.mission?.itemCheck(entry.code, item) ?? { ok: false, left: 0 };
    return Boolean(fills && ok && left <= 0);
  }

  const entry = game.bag.find(serves);
  const item = entry && ownValue(items, entry.code);
  if (!item) return "none";
  if (!state.mission?.itemReady(entry.code, item)) return "later";
  useBagItem(client, entry);
  const used = { item: itemName(items, entry.code), pool: pool.toUpperCase() };
  client.chat?.system(translate("[ออโต้] ใช้ {item} ({pool})", used));
  return "now";
}
