// What the bag and the hotbar ask of features that may be absent from the flow. Types only.
import type { ItemUseResult } from "../../../combat/items/types";
import type { BagEntry } from "../../rules/items/items";
import type { ItemRecord } from "../../rules/static-data";

/** Of a running mission. */
export interface MissionItems {
  useItem(code: string, item: ItemRecord): ItemUseResult;
  /** Not ok for an item that can't be used in this mission at all; the seconds of its cooldown. */
  itemCheck(code: string, item: ItemRecord): { readonly ok: boolean; readonly left: number };
}

/** Each is there once its feature has been wired in. Until then the player is told that it isn't open yet. */
export interface PlayFlow {
  /** False when no emote can be shown now. */
  playEmote(emote: number): boolean;
  /** Plays a use effect on a player of the town, for everybody to see. */
  playItemEffect(effect: number, actor: number): void;
  /** Throws, lights or lets fly the own special item in the town, and tells the others. */
  playSpecialItem(id: number): void;
  useCameraFilter(code: string): void;
  /** Sets the rabbit's stall up. */
  openStall(skill: number): void;

  /** Gets on that mount, or off when it is the one that is ridden. Without a bag entry the ride is free. */
  ride(code: string, entry: BagEntry | null): void;
  /** What the attack button does to a rider in a town. */
  stepDown(): void;
  /** The player is getting on a mount. */
  isMounting(): boolean;
  /** False when the code isn't that of the town's fishing rod. */
  useRod(code: string): boolean;

  /** The four sets, each as its item codes. */
  gearSets(): readonly (readonly string[])[];
  /** From 0; -1 when no set is saved. */
  nextGearSet(): number;
  /** Gives what there is to say about it. */
  equipSet(set: number): Promise<string | null>;
  swapToNextSet(): void;

  toggleSettings(): void;
  isSettingsOpen(): boolean;
  /** Offered a pressed key or a mouse button's binding code before the hotbar is; true when it took it. */
  runHotkey(input: KeyboardEvent | string): boolean;

  openRename(what: "character" | "guild"): void;
  openRaceChange(): void;
  openItemBook(code: string): void;
  openShopMarket(tab: "market" | "mall", options: { sell?: number; focus?: string }): void;
  openMailWriter(slot: number): void;
}
