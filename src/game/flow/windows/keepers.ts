// The windows of a town's keepers.
import { ShopWindow } from "../../../ui/windows/npc/shop/shop-window";
import type { Client } from "../client";
import { npcWindowContext } from "./npc-context";

export const openShop = (client: Client, npc: string, shop: string): ShopWindow =>
  new ShopWindow({ npc, shop, ctx: npcWindowContext(client) });
