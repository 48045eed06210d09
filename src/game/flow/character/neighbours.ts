// What the bag and the hotbar ask of features that may be absent from the flow. Types only.

import type { ItemUseResult } from "../../../combat/items/types";
import type { ItemRecord } from "../../rules/static-data";

/** Of a running mission. */
export interface MissionItems {
  useItem(code: string, item: ItemRecord): ItemUseResult;
  /** Not ok for an item that can't be used in this mission at all; the seconds of its cooldown. */
  itemCheck(code: string, item: ItemRecord): { readonly ok: boolean; readonly left: number };
}

/** Each is there once its feature has been wired in. Until then the player is told that it isn't open yet. */
export interface PlayFlow {
  /** False when the code isn't that of the town's fishing rod. */
  useRod(code: string): boolean;

  openPadSettings(): void;
  showTouchGuide(): void;

  openShopMarket(tab: "market" | "mall", options: { sell?: number; focus?: string }): void;
}
