// What the encyclopedia's list and its pages share: what they are given, and how an item is named in both.

import type { NpcLists } from "../../../game/rules/economy/npc-lists";
import type { ItemSources, ShopPrices } from "../../../game/rules/items/item-sources";
import { itemIconUrl } from "../../../game/rules/items/items";
import type { PrizeOdds } from "../../../game/rules/items/prize-odds";
import type { MissionTable } from "../../../game/rules/mission-table";
import type { StaticData } from "../../../game/rules/static-data";
import type { GameSession } from "../../../net/session/session";
import { makeImage } from "../../kit/elements";
import { attachPetTooltip } from "../shared/pet-tips";

export interface BookOptions {
  readonly data: Pick<StaticData, "items" | "recipes"> & {
    readonly itemSources: ItemSources;
    readonly shopPrices: ShopPrices;
    readonly npcLists: NpcLists;
  };
  readonly missions: MissionTable;
  readonly session: Pick<GameSession, "itemInfo">;
  readonly race: string;
  /** An item to pick at once. */
  readonly code?: string | null;
  /** Undefined until somebody has asked for them, null while they are on their way. */
  prizeOdds(): PrizeOdds | null | undefined;
  loadPrizeOdds(): void;
  /** The item mall's state. */
  mall(): Promise<unknown>;
  /** What the bag and the storage box hold. */
  owned(): Promise<ReadonlySet<string>>;
}

export function itemIconWithTip(code: string): HTMLElement {
  const icon = makeImage("", "ecicon");
  icon.loading = "lazy";
  icon.src = itemIconUrl(code);
  return attachPetTooltip(icon, code);
}

export const requirementLabel = (lv = 0): string => (lv > 0 ? `Lv ${lv}` : lv < 0 ? `Rank ${-lv}` : "");
